import { spot } from '../kit/lofts';
import { around, type Point } from '../kit/workshop';
import type { SeatDesign } from './draw';
import { fine } from './joinery';

/** Living branches cross behind the player and grow on over the head. */
export const ivyThrone: SeatDesign = {
  cover: 'velvet',
  finish: { timber: { rough: 0.8 }, metal: { rough: 0.45, metal: 0.6 } },
  draw({ limb, outline, spindle, timber, metal, lining, upholstered, random, pillow }, top) {
    const roots = around(
      5,
      (angle) => {
        const at = (far: number, y: number, turn: number): Point => [
          Math.sin(angle + turn) * far,
          y,
          Math.cos(angle + turn) * far,
        ];
        return timber(
          limb(
            [at(0.33, 0.012, -0.3), at(0.2, 0.05, 0), at(0.1, top * 0.45, 0.6), at(0.21, top - 0.1, 1.4)],
            [0.012, 0.028, 0.034, 0.03],
            { steps: 5, sides: 5 },
          ),
        );
      },
      0.3,
    );
    // Each branch starts beside the seat, crosses the middle, and leaves on the other side.
    const branch = (points: Point[], thick: number, steps = 7) =>
      timber(limb(points, [thick, thick * 0.9, thick * 0.65, thick * 0.25], { steps, sides: 5 }));
    const boughs = [-1, 1].flatMap((side): ReturnType<typeof timber>[] => [
      branch(
        [
          spot(side * 0.25, top - 0.05, -0.16),
          spot(side * 0.29, top + 0.3, -0.26),
          spot(side * 0.16, top + 0.62, -0.31),
          spot(-side * 0.1, top + 0.8, -0.3),
          spot(-side * 0.2, top + 0.98, -0.27),
        ],
        0.028,
        9,
      ),
      branch(
        [
          spot(side * 0.13, top - 0.05, -0.24),
          spot(-side * 0.12, top + 0.2, -0.26),
          spot(side * 0.13, top + 0.45, -0.3),
          spot(-side * 0.02, top + 0.68, -0.31),
          spot(side * 0.07, top + 0.9, -0.3),
        ],
        0.018,
      ),
      branch(
        [
          spot(side * 0.28, top + 0.2, -0.24),
          spot(side * 0.33, top + 0.26, -0.05),
          spot(side * 0.31, top + 0.19, 0.14),
          spot(side * 0.25, top - 0.05, 0.17),
        ],
        0.022,
        6,
      ),
    ]);
    const leaf = () => spindle([spot(0, 0), spot(0.05, 0.045), spot(0, 0.13)], 4).scale(1, 1, 0.3);
    const leaves = Array.from({ length: 44 }, (_, index) => {
      const up = random();
      const x = (random() - 0.5) * (0.66 - up * 0.2);
      const paint = index % 4 ? lining : metal;
      return paint(
        leaf(),
        [x, top + 0.2 + up * 0.78, -0.27 + random() * 0.05],
        [random() - 0.3, random() * 2, (random() - 0.5) * 2.6],
      );
    });
    return {
      legs: roots,
      sitting: upholstered(outline(0.52, 0.5, 2, 18), top, { sewn: false, soft: 0.042 }),
      back: [...boughs, ...fine(...leaves)],
      cushion: [pillow([0, top + 0.12, -0.17])],
    };
  },
};
