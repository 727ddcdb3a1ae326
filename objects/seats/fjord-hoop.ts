/*
 * Draws a chair around one long limb that serves as front legs, armrests and the rim of the back.
 * Half of its path is written out and mirrored; spindles, metal bands and the front rail are then
 * placed by numbers that match that path, so a change to the path has to be carried over to them.
 */
import { spot } from '../kit/lofts';
import { around, type Point } from '../kit/workshop';
import type { SeatDesign } from './draw';
import { banded } from './fabrics';
import { fine } from './joinery';

/** A single branch of ash rises from one front foot, runs around the back and comes down to the other. */
export const fjordHoop: SeatDesign = {
  cover: 'fabric',
  finish: { lining: { surface: banded('rgba(255,255,255,.75)', 16, { crossed: false, share: 0.22 }) } },
  draw({ limb, outline, timber, metal, upholstered, pillow }, top) {
    const half: Point[] = [
      spot(0.27, 0, 0.27),
      spot(0.29, top * 0.55, 0.25),
      spot(0.31, top + 0.14, 0.19),
      spot(0.325, top + 0.24, 0.06),
      spot(0.3, top + 0.3, -0.13),
      spot(0.2, top + 0.4, -0.28),
    ];
    // The mirrored half is reversed so that the path goes on from the shoulder down to the other
    // foot. Without that it would jump from the middle of the back to the floor.
    const branch = [
      ...half,
      [0, top + 0.46, -0.34] as Point,
      ...half.map(([x, y, z]): Point => [-x, y, z]).reverse(),
    ];
    // Here around only counts; share runs from -1 to 1. The heads drop from top + 0.455 in the
    // middle to top + 0.375 at the sides, following the branch.
    const spindles = around(7, (_, index) => {
      const share = (index - 3) / 3;
      const far = Math.abs(share);
      return timber(
        limb(
          [
            spot(share * 0.17, top - 0.04, -0.2 + far * 0.05),
            spot(share * 0.235, top + 0.455 - far * 0.08, -0.335 + far * 0.085),
          ],
          [0.009, 0.006],
          { sides: 5 },
        ),
      );
    });
    const rear = [-1, 1].map((side) =>
      timber(limb([spot(side * 0.23, 0, -0.28), spot(side * 0.16, top - 0.07, -0.15)], [0.014, 0.022])),
    );
    // At 0.026 they are thicker than the branch at this height, so they show as bands around it.
    const hoops = [-1, 1].map((side) =>
      metal(limb([spot(side * 0.291, top * 0.6, 0.247), spot(side * 0.293, top * 0.66, 0.244)], 0.026)),
    );
    // The branch is one mesh and goes with the legs as a whole, which leaves spindles and bands
    // for the back.
    return {
      legs: [
        timber(limb(branch, [0.017, 0.02, 0.022, 0.024, 0.024, 0.022, 0.02, 0.017], { steps: 38 })),
        ...rear,
      ],
      sitting: [
        ...upholstered(outline(0.54, 0.5, 2.4, 22), top, { thick: 0.06, sewn: false }),
        ...fine(
          timber(limb([spot(-0.3, top - 0.1, 0.228), spot(0.3, top - 0.1, 0.228)], 0.013, { sides: 5 })),
        ),
      ],
      back: [...fine(...spindles, ...hoops)],
      cushion: [pillow([0, top + 0.11, -0.13])],
    };
  },
};
