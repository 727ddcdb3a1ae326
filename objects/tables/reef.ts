/*
 * Describes an oval table held up by coral, as data plus callbacks for the painted water, the
 * branches below and the shells on top. The water is built up in layers, pale shallows, then a net
 * of light, then fish, and each layer sets the ink's opacity or colour anew. The branches take
 * their reach from the table's width and depth, while the shells have fixed measures.
 */
import { css } from '../kit/canvas';
import { around, type Point } from '../kit/workshop';
import type { TableModel } from './look';
import { circle, type Dot, polygon } from './painting';

/** Coral carries a lagoon. */
export const reef: TableModel = {
  number: 3,
  name: "Table Récif d'Atlantide & Conque de Nacre",
  description:
    "Des branches de corail portent un plateau d'eau calme ; deux conques de nacre gardent les jetons au sec.",
  style: 'Fantasy',
  complexity: '90% Fantasy',
  materials: ['Corail façonné', 'Nacre polie', 'Verre marin dépoli', 'Bronze verdi'],
  palette: { wood: 0xc8553d, accent: 0xf6a58f, metal: 0x7fa99b, stone: 0x0f5f6b, light: 0xbdeee0 },
  otherPalettes: [
    { wood: 0xf0a884, accent: 0xf6d0a0, metal: 0xd0a050, stone: 0x9a3f4a, light: 0xffd0a0 },
    { wood: 0xe4e0d8, accent: 0x8fb8c8, metal: 0xa8b4b8, stone: 0x24608a, light: 0xe0f4ff },
  ],
  top: 'oval',
  width: 1.95,
  depth: 1.35,
  cover: 'glass',
  unsewn: true,
  rim: 'slim',
  lacquered: true,

  inlay(ink, { x, y, palette, random }) {
    // The bottom rises towards the shore.
    for (const [share, alpha] of [
      [1, 0.45],
      [0.9, 0.2],
      [0.78, 0.12],
    ] as const) {
      ink.fillStyle = css(palette.light, alpha);
      ink.beginPath();
      // The rectangle is larger than the table, and the even-odd fill leaves the wavy outline as a
      // hole in it, so only the water outside is tinted. The passes overlap: beyond all three
      // outlines 0.45, 0.2 and 0.12, each times the inherited 0.75, build up to about 0.49.
      ink.rect(-2, -2, 4, 4);
      around(90, (angle, index) => {
        // 7 and 4 are whole numbers, so the waves meet again after a full turn without a step.
        const reach = share + Math.sin(angle * 7) * 0.025 + Math.sin(angle * 4 + 1) * 0.03;
        const point: Dot = [Math.cos(angle) * x * reach, Math.sin(angle) * y * reach];
        if (index) ink.lineTo(...point);
        else ink.moveTo(...point);
      });
      ink.closePath();
      ink.fill('evenodd');
    }
    // Sunlight on calm water is a net of bright lines.
    ink.lineWidth = 0.007;
    ink.globalAlpha = 0.22;
    for (let index = 0; index < 90; index++) {
      // The square root spreads the cells evenly by area; a plain random reach would crowd them in
      // the middle.
      const [angle, reach] = [random() * 7, Math.sqrt(random()) * 0.92];
      const middle: Dot = [Math.cos(angle) * x * reach, Math.sin(angle) * y * reach];
      polygon(
        ink,
        around(7, (turn): Dot => {
          const size = 0.05 + random() * 0.035;
          return [middle[0] + Math.cos(turn) * size * 1.3, middle[1] + Math.sin(turn) * size];
        }),
      );
    }
    ink.globalAlpha = 0.95;
    ink.fillStyle = css(palette.accent);
    for (const angle of [0.75, 0.98, 1.12, 3.5, 3.72, 5.5, 5.75]) {
      ink.save();
      ink.translate(Math.cos(angle) * x * 0.76, Math.sin(angle) * y * 0.76);
      ink.rotate(angle + 1.8);
      ink.beginPath();
      // Seven radians is more than a full turn, so the ellipse closes. The tail goes on the
      // negative x side, the eye on the positive.
      ink.ellipse(0, 0, 0.034, 0.013, 0, 0, 7);
      ink.fill();
      polygon(
        ink,
        [
          [-0.028, 0],
          [-0.05, 0.015],
          [-0.05, -0.015],
        ],
        true,
      );
      circle(ink, 0.003, [0.022, 0]);
      ink.restore();
    }
  },

  feet(shop, { width, depth }, palette, height) {
    const { mesh, tube, ball, random, slab, rounded, paint } = shop;
    const flesh = paint(palette.wood, { rough: 0.5 });
    const tip = paint(palette.accent, { rough: 0.5 });
    const branches = around(9, (angle, index) => {
      const reach = 0.2 + (index % 3) * 0.07;
      const at = (share: number, y: number, turn = 0): Point => [
        Math.sin(angle + turn) * width * share,
        y,
        Math.cos(angle + turn) * depth * share,
      ];
      // The fork is worked out once and used by both tubes, so the side branch starts from the
      // trunk even though its height is random.
      const fork = at(reach * 0.8, 0.36 + random() * 0.08, 0.1);
      const end = at(reach * 1.35, 0.54 + random() * 0.1, 0.5);
      const trunk = [at(0.05, 0.04), at(reach * 0.6, 0.2), fork, at(reach * 1.1, height, 0.16)];
      return [
        mesh(tube(trunk, 0.046, 7, 0.03, 12), flesh),
        mesh(tube([fork, at(reach * 1.15, 0.45, 0.3), end], 0.026, 6, 0.018, 8), flesh),
        mesh(ball(0.028, 7), tip, end),
      ];
    });
    return {
      parts: [mesh(slab(rounded(width * 0.42, depth * 0.46, 0.3), 0.06, 0.025), flesh), ...branches.flat()],
    };
  },

  pieces({ mesh, THREE, paint, ball }, { light, accent }) {
    const nacre = paint(light, { rough: 0.25, bothSides: true });
    const pearl = paint(0xfff8e8, { rough: 0.15 });
    // The upper half of a sphere, open below and pressed flat, shared by both halves of each
    // shell. The second is tipped back by 1.1 radians, which turns its hollow to the front, so
    // both materials have to show their inner side.
    const rib = new THREE.SphereGeometry(0.06, 14, 6, 0, Math.PI * 2, 0, Math.PI / 2).scale(1, 0.55, 0.86);
    return {
      parts: [-1, 1].flatMap((side) => [
        mesh(rib, nacre, [side * 0.09, 0.002, 0], [0, side * 0.5, 0]),
        mesh(
          rib,
          paint(accent, { rough: 0.4, bothSides: true }),
          [side * 0.09, 0.034, -0.036],
          [-1.1, side * 0.5, 0],
        ),
        mesh(ball(0.015), pearl, [side * 0.07, 0.042, 0.024]),
      ]),
    };
  },
};
