/*
 * Describes one table as a single object: fixed facts, then a method that draws the work traces on
 * the top, one that adds a vice to the trestles and one that sets out the tools. The drawing is
 * layered, so later strokes cover earlier ones and the order of the blocks matters. Places on the
 * top are mostly shares of the half sizes x and y, while thicknesses and tally spacing are fixed
 * lengths.
 */
import { css } from '../kit/canvas';
import { mix } from '../kit/model';
import { timber, trestles } from './feet';
import type { TableModel } from './look';
import { circle, type Dot, line, polygon } from './painting';

/** A bench between two jobs: the vice, the plane, and the score in pencil. */
export const workbench: TableModel = {
  number: 14,
  name: "Table d'Atelier sur Tréteaux",
  description:
    "Un plateau de chêne épais, deux tréteaux et les traces de crayon d'un menuisier qui notait ses revanches.",
  style: 'Simple',
  complexity: '35% Atelier',
  materials: ['Chêne massif', 'Hêtre clair', 'Acier noir', 'Huile-cire dure'],
  palette: { wood: 0xb07a45, accent: 0x3c6e8f, metal: 0x3a3f46, stone: 0xb07f4c, light: 0xfff1d2 },
  otherPalettes: [
    { wood: 0x9a5230, accent: 0x2f6a5a, metal: 0x4a3a34, stone: 0x9c5634, light: 0xffe4c0 },
    { wood: 0xb8b4a8, accent: 0x2f6f98, metal: 0x3f464d, stone: 0xaaa89c, light: 0xffffff },
  ],
  top: 'rectangle',
  width: 2,
  depth: 1.15,
  cover: 'wood',
  unsewn: true,
  rim: 'slim',

  inlay(ink, { x, y, palette, random }) {
    const dark = mix(palette.wood, 0x140800, 0.75);
    // Five planks, each from another tree.
    for (let plank = 0; plank < 5; plank++) {
      // Each plank is 0.44 y deep, and five of them make 2.2 y, which runs from -1.1 y to 1.1 y
      // and so a little past both edges. Plank 0 covers -1.1 y to -0.66 y.
      const [from, to] = [-y * 1.1 + plank * y * 0.44, -y * 1.1 + (plank + 1) * y * 0.44];
      ink.fillStyle = css(plank % 2 ? dark : 0xffe0b0, 0.05 + random() * 0.14);
      ink.fillRect(-x * 1.1, from, x * 2.2, to - from);
      ink.strokeStyle = css(dark, 0.85);
      ink.lineWidth = 0.006;
      line(ink, [
        [-x * 1.1, to],
        [x * 1.1, to],
      ]);
    }
    // Stays in force until the folding rule sets it back to 1, so the tally's own .8 comes out at
    // 0.72.
    ink.globalAlpha = 0.9;
    ink.fillStyle = css(mix(dark, 0x000000, 0.5));
    // Seven holes with a step of 0.283 x end at 0.848 x, which mirrors the start at -0.85 x.
    for (let hole = 0; hole < 7; hole++) circle(ink, 0.014, [-x * 0.85 + hole * x * 0.283, y * 0.86], true);
    // Who won, in fives.
    ink.strokeStyle = 'rgba(40,42,54,.8)';
    ink.lineWidth = 0.007;
    for (const [row, count] of [17, 13].entries())
      for (let point = 0; point < count; point++) {
        // Point 7 falls in group 1 as its third upright, 0.042 to the right of that group's left.
        // Row 17 makes three full groups and two strokes over, row 13 two groups and three.
        const group = Math.floor(point / 5);
        const left = x * 0.42 + group * 0.115;
        const top = -y * 0.84 + row * 0.1;
        const at = left + (point % 5) * 0.021;
        // The fifth point is the slanting stroke across the four uprights. It is placed from left
        // and ignores at; it ends 0.08 along, which leaves 0.021 before the next group's slant
        // begins.
        if (point % 5 < 4)
          line(ink, [
            [at, top + random() * 0.01],
            [at + 0.006, top + 0.06],
          ]);
        else
          line(ink, [
            [left - 0.014, top + 0.052],
            [left + 0.08, top + 0.008],
          ]);
      }
    ink.strokeStyle = css(palette.accent, 0.7);
    ink.lineWidth = 0.005;
    polygon(ink, [
      [-x * 0.8, y * 0.62],
      [-x * 0.5, y * 0.62],
      [-x * 0.8, y * 0.2],
    ]);
    // A fresh path keeps the arc from joining what was drawn before. The arc turns a quarter
    // circle around the triangle's right angle, between its two legs.
    ink.beginPath();
    ink.arc(-x * 0.8, y * 0.62, 0.12, -Math.PI / 2, 0);
    ink.stroke();

    // A folding rule, forgotten half open.
    const joints: Dot[] = [
      [x * 0.9, -y * 0.1],
      [x * 0.62, y * 0.42],
      [x * 0.93, y * 0.52],
      [x * 0.55, y * 0.72],
    ];
    ink.globalAlpha = 1;
    // Four joints make three legs, so the last joint starts none.
    for (const [index, from] of joints.slice(0, -1).entries()) {
      const to = joints[index + 1]!;
      const length = Math.hypot(to[0] - from[0], to[1] - from[1]);
      ink.save();
      // Moves the origin to the joint and turns the leg onto the x axis, so that rule and marks
      // can be drawn as upright rectangles. The save and restore around it keep one leg's turn out
      // of the next.
      ink.translate(...from);
      ink.rotate(Math.atan2(to[1] - from[1], to[0] - from[0]));
      ink.fillStyle = 'rgba(30,14,4,.35)';
      // Drawn before the rule and set lower, so that 0.009 of shadow shows along one side.
      ink.fillRect(-0.012, -0.012, length + 0.03, 0.038);
      ink.fillStyle = css(0xf0bd2c);
      ink.fillRect(-0.016, -0.017, length + 0.032, 0.034);
      ink.fillStyle = css(0x2a2420);
      // Starts at 1 to leave the joint free. A leg of 0.255 gets 25 marks, and each fifth one is
      // twice as long.
      for (let mark = 1; mark * 0.01 < length; mark++)
        ink.fillRect(mark * 0.01, -0.017, 0.0022, mark % 5 ? 0.009 : 0.018);
      ink.restore();
    }
    // The pins come after all legs, or the next leg would cover them.
    ink.fillStyle = css(palette.metal);
    for (const joint of joints.slice(1, -1)) circle(ink, 0.008, joint, true);
  },

  feet(shop, look, palette, height) {
    const { mesh, block, bar, pole } = shop;
    const beech = timber(shop, palette);
    const steel = shop.paint(palette.metal, { rough: 0.4, metal: 0.6 });
    // Anchor of the vice at the right-hand short edge: with a width of 2 and a depth of 1.15, x is
    // 1 and z is 0.23. The parts are offset from it, so the vice follows a change of size.
    const [x, y, z] = [look.width / 2, height - 0.08, look.depth * 0.2];
    return {
      parts: [
        ...trestles(shop, look, palette, height).parts,
        mesh(block(0.06, 0.17, 0.42, 0.01), beech, [x + 0.12, height - 0.13, z]),
        mesh(block(0.05, 0.16, 0.42, 0.01), beech, [x + 0.02, height - 0.13, z]),
        mesh(pole(0.022, 0.36), steel, [x - 0.06, y, z], [0, 0, -Math.PI / 2]),
        bar(steel, [x + 0.27, y - 0.11, z], [x + 0.27, y + 0.11, z], 0.01),
        ...[-0.15, 0.15].map((side) => bar(steel, [x - 0.04, y, z + side], [x + 0.16, y, z + side], 0.012)),
      ],
    };
  },

  pieces(shop, { wood, metal: colour, accent }) {
    const { mesh, block, bar, tube, paint, turned } = shop;
    const beech = paint(mix(wood, 0xffffff, 0.2), { rough: 0.5 });
    const steel = paint(colour, { rough: 0.35, metal: 0.6 });
    const shaving = paint(0xf0cf98, { rough: 0.8, bothSides: true });
    const lead = paint(accent, { rough: 0.5 });
    // The plane's body and blade share a turn of 0.35 around the upright axis. The handle and knob
    // carry no such turn; their coordinates already contain it, as 0.036 / 0.1 is close to the
    // tangent of 0.35. Change the angle and those points must move too.
    return {
      parts: [
        mesh(block(0.3, 0.055, 0.075, 0.008), beech, [0, 0, 0], [0, 0.35, 0]),
        mesh(block(0.008, 0.1, 0.05, 0.002), steel, [0.01, 0.03, 0], [0, 0.35, 0.55]),
        mesh(
          tube(
            [
              [-0.1, 0.05, 0.036],
              [-0.125, 0.11, 0.045],
              [-0.08, 0.13, 0.03],
              [-0.06, 0.055, 0.022],
            ],
            0.013,
            7,
          ),
          beech,
        ),
        mesh(
          turned([
            [0.012, 0],
            [0.022, 0.03],
            [0.01, 0.045],
          ]),
          beech,
          [0.1, 0.052, -0.036],
        ),
        mesh(
          tube(
            [
              [0.03, 0.07, 0.02],
              [0.06, 0.12, 0.05],
              [0.1, 0.09, 0.07],
              [0.075, 0.05, 0.08],
              [0.05, 0.07, 0.09],
            ],
            0.012,
            5,
            0.005,
          ),
          shaving,
        ),
        bar(lead, [0.05, 0.006, 0.13], [0.2, 0.006, 0.11], 0.006),
        bar(beech, [0.2, 0.006, 0.11], [0.215, 0.006, 0.108], 0.006, 0.001),
      ],
    };
  },
};
