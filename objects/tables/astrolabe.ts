/*
 * Describes a round table carried by a celestial sphere, through an embroidered star chart, the
 * supporting rings and a small telescope for the tabletop. The chart scales with x, the reach of
 * the field, and is made by drawing one mark and repeating it around the centre. The sphere is
 * kept apart from the fixed parts, because it is handed back as the piece that turns.
 */
import { around, type Point } from '../kit/workshop';
import { metal } from './feet';
import type { TableModel } from './look';
import { circle, type Dot, line, polar, turning } from './painting';

/** Stars of a made-up zodiac, in a field of one by one; each joined to the one before. */
const SIGNS: Dot[][] = [
  [
    [0, 0.9],
    [0.3, 0.5],
    [0.7, 0.6],
    [1, 0.1],
  ],
  [
    [0.1, 0.1],
    [0.4, 0.5],
    [0.2, 0.9],
    [0.8, 0.8],
    [0.9, 0.3],
  ],
  [
    [0, 0.4],
    [0.35, 0.2],
    [0.6, 0.7],
    [1, 0.5],
  ],
  [
    [0.2, 0],
    [0.5, 0.4],
    [0.8, 0],
    [0.5, 0.4],
    [0.5, 1],
  ],
];

/** The top rests on the sky itself: an armillary sphere with its rings. */
export const astrolabe: TableModel = {
  number: 2,
  name: "Table-Astrolabe de l'Archimage Astral",
  description:
    'Une sphère céleste tourne lentement sous un tapis de nuit où les constellations sont brodées au fil ivoire.',
  style: 'Fantasy',
  complexity: '95% Fantasy',
  materials: ['Laiton gravé', 'Noyer bleui', 'Feutre de nuit brodé', 'Perles de verre soufflé'],
  palette: { wood: 0x3b2a4a, accent: 0x5b8def, metal: 0xd9a441, stone: 0x17245c, light: 0xfbe2a6 },
  otherPalettes: [
    { wood: 0x5a2d3e, accent: 0xf08a6a, metal: 0xe0b070, stone: 0x5b2442, light: 0xffe0c0 },
    { wood: 0x2c3b44, accent: 0x7fc8c0, metal: 0xccd6da, stone: 0x1d4450, light: 0xe6f6f4 },
  ],
  top: 'round',
  width: 1.7,
  depth: 1.7,
  cover: 'felt',
  unsewn: true,
  rim: 'band',

  inlay(ink, { x, random }) {
    ink.lineWidth = 0.006;
    for (const share of [0.97, 0.88, 0.6]) circle(ink, x * share);
    // Every sixth of the 72 marks starts further in, at 0.89 instead of 0.94, which gives twelve
    // long marks, one for each sector.
    turning(ink, 72, (index) => line(ink, [polar(0, x * (index % 6 ? 0.94 : 0.89)), polar(0, x * 0.97)]));
    turning(ink, 12, () => line(ink, [polar(0, x * 0.6), polar(0, x * 0.88)]));
    turning(
      ink,
      12,
      (index) => {
        // Maps the unit field of a sign into its sector. Across becomes 0.12 of x to either side
        // and down moves toward the centre: the star 0, 0.9 lands at -0.12 x, -0.668 x. This keeps
        // the signs between the circles at 0.6 and 0.88. Four signs over twelve sectors appear
        // three times each, and the half-sector turn centres them between the dividing lines.
        const stars = SIGNS[index % SIGNS.length]!.map(
          ([across, down]): Dot => [(across - 0.5) * x * 0.24, -x * (0.83 - down * 0.18)],
        );
        // Faint thread first, then full strength for the stars, so they cover the line's corners.
        ink.globalAlpha = 0.5;
        line(ink, stars);
        ink.globalAlpha = 1;
        for (const star of stars) circle(ink, 0.007 + random() * 0.008, star, true);
      },
      Math.PI / 12,
    );
    // The moon grows and wanes around the cards.
    turning(ink, 8, (index) => {
      const [, y] = polar(0, x * 0.49);
      ink.globalAlpha = 0.85;
      circle(ink, x * 0.06, [0, y]);
      ink.beginPath();
      ink.arc(0, y, x * 0.06, -Math.PI / 2, Math.PI / 2);
      // The right half disc goes down and this ellipse leads back up. Until index 4 it returns on
      // the right and cuts the disc away: nothing is left at 0, a crescent at 2, a half at 4.
      // After that it returns on the left and adds to it. The absolute value matters, since canvas
      // throws on a negative radius.
      ink.ellipse(
        0,
        y,
        x * 0.06 * Math.abs(1 - index / 4),
        x * 0.06,
        0,
        Math.PI / 2,
        -Math.PI / 2,
        index < 4,
      );
      ink.fill();
    });
  },

  feet(shop, _look, palette, height) {
    const { mesh, turned, ring, ball, paint, part, pole, THREE } = shop;
    const brass = metal(shop, palette);
    const night = paint(palette.accent, { rough: 0.45 });
    // The rings reach down to about 0.035, below the base's upper edge at 0.05, so the sphere sits
    // in its stand.
    const [middle, radius] = [0.365, 0.33];
    const orbit = (reach: number) => new THREE.TorusGeometry(reach, 0.012, 5, 40);
    // Its origin is the centre of the sphere, so turning spins it in place. The orbits inside
    // reach at most 0.297 + 0.012 = 0.309 and clear the fixed rings at 0.33.
    const sky = part('');
    sky.position.y = middle;
    sky.add(
      mesh(ball(radius * 0.8, 24), night),
      ...around(16, (angle, index) => {
        // Stepping by five modulo nine scatters the heights: the first stars tilt -1.2, 0.3 and
        // -0.9, within a range of -1.2 to 1.2. A reach of 0.805 against the ball's 0.8 leaves them
        // half sunk in its surface.
        const [tilt, reach] = [((index * 5) % 9) * 0.3 - 1.2, radius * 0.805];
        const star: Point = [
          Math.cos(tilt) * Math.sin(angle) * reach,
          Math.sin(tilt) * reach,
          Math.cos(tilt) * Math.cos(angle) * reach,
        ];
        return mesh(new THREE.OctahedronGeometry(0.012 + (index % 3) * 0.004), brass, star);
      }),
      mesh(orbit(radius * 0.86), brass, [0, 0, 0], [1.15, 0.2, 0]),
      mesh(orbit(radius * 0.9), brass, [0, 0, 0], [2, -0.3, 0]),
    );
    return {
      parts: [
        mesh(
          turned([
            [0.24, 0],
            [0.23, 0.02],
            [0.1, 0.03],
            [0.06, 0.05],
          ]),
          brass,
        ),
        mesh(ring(radius, 0.02), brass, [0, middle, 0]),
        mesh(ring(radius, 0.02), brass, [0, middle, 0], [0, Math.PI / 2, 0]),
        mesh(ring(radius * 1.06, 0.026), brass, [0, middle, 0], [Math.PI / 2, 0, 0]),
        mesh(pole(0.4, 0.016), brass, [0, height - 0.016, 0]),
      ],
      turning: [[sky, 0.25]],
    };
  },

  // The palette's metal is renamed because the imported helper already has that name.
  pieces({ mesh, pole, paint, bar, ring }, { metal: colour, wood }) {
    const brass = paint(colour, { rough: 0.3, metal: 0.8 });
    const leather = paint(wood, { rough: 0.7 });
    const [from, to]: [Point, Point] = [
      [-0.11, 0.13, 0.05],
      [0.12, 0.2, -0.05],
    ];
    // A point on the telescope's axis, 0 at the eyepiece and 1 at the far end; 0.5 gives 0.005,
    // 0.165, 0, where the tripod's legs meet. Neighbouring tubes overlap in share, such as 0.1 to
    // 0.55 and 0.5 to 0.8, so no gap shows between them.
    const along = (share: number) => from.map((value, axis) => value + (to[axis]! - value) * share) as Point;
    return {
      parts: [
        ...around(3, (angle) =>
          bar(brass, [Math.sin(angle) * 0.08, 0, Math.cos(angle) * 0.08], along(0.5), 0.006),
        ),
        bar(leather, along(0.1), along(0.55), 0.02),
        bar(brass, along(0.5), along(0.8), 0.026),
        bar(brass, along(0.8), to, 0.03, 0.034),
        bar(brass, from, along(0.12), 0.022, 0.015),
        mesh(pole(0.03, 0.006), brass, [0.1, 0, 0.09]),
        mesh(ring(0.03, 0.003), brass, [0.1, 0.006, 0.09], [Math.PI / 2, 0, 0]),
      ],
    };
  },
};
