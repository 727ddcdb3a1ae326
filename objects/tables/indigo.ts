/*
 * Describes an oval table with a stitched border of overlapping circles, and sewing things laid
 * out on it. The painter fills a grid far larger than needed and lets a clip cut it down to the
 * band between two ellipses, then stitches the inner edge. The legs are the shared ones from
 * feet.ts.
 */
import { legs } from './feet';
import type { TableModel } from './look';
import { circle } from './painting';

/** Distance between the circles of the stitched border. */
const STEP = 0.17;

/** Circles upon circles in large white stitches, as on a well-mended jacket. */
export const indigo: TableModel = {
  number: 13,
  name: 'Table Indigo aux Points Sellier',
  description:
    'Un tissu teint à la cuve, cousu main à gros points blancs : la table préférée des longues soirées.',
  style: 'Classique',
  complexity: '40% Textile Cousu',
  materials: ['Toile indigo', 'Fil de lin blanc', 'Noyer huilé', 'Clous de laiton'],
  palette: { wood: 0x8a5330, accent: 0xf7b733, metal: 0xe0b35a, stone: 0x22357c, light: 0xfff6e3 },
  otherPalettes: [
    { wood: 0x7a4526, accent: 0xf7b733, metal: 0xe0b35a, stone: 0x9a3026, light: 0xfff0d8 },
    { wood: 0x6f6a62, accent: 0x8fd0c0, metal: 0xc8d0d0, stone: 0x2a5a58, light: 0xf4fbf8 },
  ],
  top: 'oval',
  width: 1.95,
  depth: 1.4,
  cover: 'felt',
  rim: 'rail',
  feet: legs,

  inlay(ink, { x, y }) {
    // Only adds to the current path; nothing is painted until a stroke or a clip uses it.
    const ring = (share: number) => ink.ellipse(0, 0, x * share, y * share, 0, 0, Math.PI * 2);
    ink.globalAlpha = 0.95;
    ink.lineWidth = 0.011;
    // Set before save, so that the stitches outlast the restore and serve the last ring too.
    ink.setLineDash([0.03, 0.022]);
    ink.save();
    ink.beginPath();
    ring(0.96);
    ring(0.6);
    // With the even-odd rule the inner ellipse becomes a hole, which leaves the middle free of
    // circles.
    ink.clip('evenodd');
    // The radius is half the diagonal of a grid square, about 0.12 for a step of 0.17, so four
    // neighbouring circles meet in the middle of each square.
    for (let row = -5; row <= 5; row++)
      for (let column = -7; column <= 7; column++)
        circle(ink, STEP * Math.SQRT1_2, [column * STEP, row * STEP]);
    ink.restore();
    // The clip must be gone by now, or it would cut off the inner half of this line. A restore
    // does not bring back the path, so a new one is begun.
    ink.beginPath();
    ring(0.6);
    ink.stroke();
  },

  /** What it was sewn with. */
  pieces({ mesh, pole, ball, ring, brick, bar, paint }, { accent, light, metal: colour }) {
    const thread = paint(light, { rough: 0.95 });
    const reel = paint(0xb98350, { rough: 0.6 });
    const steel = paint(colour, { rough: 0.3, metal: 0.8 });
    const velvet = paint(0xc5331b, { rough: 0.9 });
    return {
      parts: [
        mesh(pole(0.034, 0.01, 0.034, 16), reel),
        mesh(pole(0.029, 0.05, 0.029, 16), thread, [0, 0.01, 0]),
        mesh(pole(0.034, 0.01, 0.034, 16), reel, [0, 0.06, 0]),
        mesh(ball(0.046, 14).scale(1, 0.7, 1), velvet, [0.12, 0.03, -0.03]),
        ...[0, 1, 2, 3, 4].flatMap((pin) => {
          // The pins stand 1.3 radians apart around the middle of the cushion. They start at 0.05,
          // just beneath the velvet, and lean outwards sideways.
          const [x, z] = [0.12 + Math.sin(pin * 1.3) * 0.024, -0.03 + Math.cos(pin * 1.3) * 0.024];
          return [
            bar(steel, [x, 0.05, z], [x + Math.sin(pin * 1.3) * 0.008, 0.085, z], 0.0012),
            mesh(ball(0.0055, 6), pin % 2 ? paint(accent) : thread, [
              x + Math.sin(pin * 1.3) * 0.008,
              0.086,
              z,
            ]),
          ];
        }),
        // Scissors, a little open.
        ...[-1, 1].flatMap((side) => [
          mesh(ring(0.017, 0.0045), steel, [0.02 + side * 0.022, 0.005, 0.135], [Math.PI / 2, 0, 0]),
          mesh(
            brick(0.009, 0.003, 0.12),
            steel,
            [0.02 - side * 0.006, side * 0.0015 + 0.003, 0.062],
            [0, -side * 0.2, 0],
          ),
        ]),
      ],
    };
  },
};
