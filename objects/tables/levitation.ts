/*
 * Describes a round table by its texts, palettes and measures, and by functions that draw on the
 * cloth, build the stand and build the ornament on top. They take most colours from the palette
 * passed in, so another palette recolours the table. Stand and ornament hand back their still
 * parts apart from the moving ones, which are groups paired with a speed in radians a second.
 */
import { css } from '../kit/canvas';
import { metal } from './feet';
import type { TableModel } from './look';
import { circle, polar } from './painting';

/** A small sun holds the top in the air, and its planets go around underneath. */
export const levitation: TableModel = {
  number: 6,
  name: 'Table à Lévitation Magnétique Orbitale',
  description:
    "Le plateau flotte d'un doigt au-dessus de trois anneaux ; rien ne le touche, et pourtant rien ne tremble.",
  style: 'Sci-Fi',
  complexity: '75% Sci-Fi',
  materials: ['Céramique ivoire', 'Anneaux aimantés', 'Feutre indigo', 'Titane brossé'],
  palette: { wood: 0xe9e2d0, accent: 0xf7b733, metal: 0x9aa8bf, stone: 0x243b86, light: 0xcfe3ff },
  otherPalettes: [
    { wood: 0xf2dfc8, accent: 0xffa04a, metal: 0xc8a088, stone: 0x8a3324, light: 0xffdcb8 },
    { wood: 0xdfe4ea, accent: 0x9fe0ff, metal: 0xb8c4d0, stone: 0x22303f, light: 0xd8ecff },
  ],
  top: 'round',
  width: 1.7,
  depth: 1.7,
  cover: 'felt',
  rim: 'slim',
  lacquered: true,

  inlay(ink, { x, palette, random }) {
    ink.lineWidth = 0.005;
    for (const [orbit, angle, size, colour] of [
      [0.42, 2.4, 0.022, palette.metal],
      [0.56, 5.3, 0.034, palette.accent],
      [0.72, 0.9, 0.03, palette.light],
      [0.92, 3.9, 0.062, palette.wood],
    ] as const) {
      // The orbit line is faint and its planet opaque, so the alpha has to be set again on each
      // pass.
      ink.globalAlpha = 0.55;
      circle(ink, x * orbit);
      ink.globalAlpha = 1;
      ink.fillStyle = css(colour);
      const at = polar(angle, x * orbit);
      circle(ink, size, at, true);
      // Just the outermost planet, on orbit 0.92, gets a ring. Its stroke colour and width stay
      // set afterwards, so an orbit added after it would be drawn with them.
      if (orbit < 0.9) continue;
      ink.strokeStyle = css(palette.accent);
      ink.lineWidth = 0.011;
      ink.beginPath();
      ink.ellipse(...at, size * 1.8, size * 0.55, -0.4, 0, Math.PI * 2);
      ink.stroke();
    }
    // Between the planets, the stones that never became one.
    ink.fillStyle = css(palette.light);
    // The stones lie in a belt from 0.8 to 0.85 of x, between the orbits at 0.72 and 0.92. Angles
    // run up to 7, a little more than a full turn of 6.28, so no gap is left.
    for (let stone = 0; stone < 190; stone++) {
      ink.globalAlpha = 0.3 + random() * 0.6;
      circle(ink, 0.002 + random() * 0.005, polar(random() * 7, x * (0.8 + random() * 0.05)), true);
    }
  },

  feet(shop, { width }, palette, height) {
    const { mesh, pole, ball, ring, paint, part } = shop;
    const shell = paint(palette.wood, { rough: 0.35 });
    const night = paint(palette.stone, { rough: 0.4 });
    const light = paint(palette.accent, { glow: 0.9 });
    const middle = 0.29;
    // Ring and planets are children of one group, so they share its tilt and move together when it
    // turns. A planet's angle is measured in the plane of the ring, at the ring's own radius,
    // which keeps it on the line.
    const orbit = (reach: number, tilt: number, planets: [angle: number, size: number, colour: number][]) => {
      const made = part('');
      made.position.y = middle;
      made.rotation.set(tilt, 0, tilt * 0.7);
      made.add(
        mesh(ring(reach, 0.011), metal(shop, palette), [0, 0, 0], [Math.PI / 2, 0, 0]),
        ...planets.map(([angle, size, colour]) =>
          mesh(ball(size, 14), paint(colour, { rough: 0.4 }), [
            Math.sin(angle) * reach,
            0,
            Math.cos(angle) * reach,
          ]),
        ),
      );
      return made;
    };
    const near = orbit(width * 0.25, 0.2, [[2.4, 0.04, palette.light]]);
    const far = orbit(width * 0.36, -0.1, [
      [0.2, 0.062, palette.wood],
      [3.4, 0.035, 0xc8553d],
    ]);
    // The top plate and the lamp below it are placed from the height passed in, while the base and
    // the sun keep fixed heights. Nothing joins the two halves.
    return {
      parts: [
        mesh(pole(width * 0.25, 0.03, width * 0.25, 36), shell),
        mesh(pole(width * 0.235, 0.022, width * 0.12, 36), night, [0, 0.03, 0]),
        mesh(ball(0.15, 22), light, [0, middle, 0]),
        // The sun keeps the top in the air, and lights its underside.
        mesh(pole(width * 0.12, 0.05, width * 0.3, 36), shell, [0, height - 0.05, 0]),
        mesh(pole(width * 0.1, 0.012, width * 0.115, 28), light, [0, height - 0.062, 0]),
      ],
      turning: [
        [near, 0.5],
        [far, 0.22],
      ],
    };
  },

  // The palette's metal is taken under the name colour, since metal is already the imported
  // function in this module.
  pieces({ mesh, THREE, ball, paint, pole, part }, { metal: colour, accent, light, stone }) {
    const brass = paint(colour, { rough: 0.28, metal: 0.8 });
    const planets = part('');
    planets.position.y = 0.15;
    planets.add(
      ...[0.06, 0.095, 0.13].flatMap((radius, index) => {
        // Steps of 2.2 radians put the planets at 0, 2.2 and 4.4, spread around the sun instead of
        // in one row.
        const angle = index * 2.2;
        return [
          mesh(new THREE.TorusGeometry(radius, 0.003, 4, 28), brass, [0, 0, 0], [Math.PI / 2, 0, 0]),
          mesh(ball(0.013 + index * 0.004), paint([accent, light, stone][index]!, { rough: 0.35 }), [
            Math.cos(angle) * radius,
            0,
            Math.sin(angle) * radius,
          ]),
        ];
      }),
    );
    return {
      parts: [
        mesh(pole(0.05, 0.012, 0.045), brass),
        mesh(pole(0.005, 0.15), brass),
        mesh(ball(0.028), paint(0xf7b733, { glow: 0.8 }), [0, 0.15, 0]),
      ],
      turning: [[planets, 0.6]],
    };
  },
};
