/*
 * Stacks a low seat out of a solid timber block, a thin tray and a thick cushion with knotted
 * corners. The layers are placed downward from top, so a change of height lengthens the block and
 * leaves the cushion as it is. The rope alone is measured from the floor.
 */
import { spot } from '../kit/lofts';
import type { Point } from '../kit/workshop';
import type { SeatDesign } from './draw';
import { banded } from './fabrics';
import { fine } from './joinery';

/** A block of cedar, a cushion knotted at its corners, a rope. Nothing else. */
export const teaBlock: SeatDesign = {
  cover: 'fabric',
  height: 0.36,
  finish: {
    metal: { rough: 0.95, metal: 0 },
    cover: { surface: banded('rgba(255,244,222,.75)', 11, { share: 0.07 }) },
  },
  draw({ limb, pad, outline, spindle, timber, metal, cover, lining, thread, corners }, top) {
    const knots = corners.flatMap(([x, z]) => {
      const at = (far: number, y: number): Point => [x * far, y, z * far];
      return [
        lining(
          spindle([spot(0, 0), spot(0.03, 0.016), spot(0.03, 0.034), spot(0, 0.05)], 6),
          at(0.266, top - 0.075),
        ),
        ...[-1, 1].map((side) => {
          // Two tassels leave each knot. Swapping x and z with one sign changed gives the
          // direction across the corner: for a corner at 1, 1 the tips land at 0.298, 0.262 and
          // 0.262, 0.298.
          const [far, beside] = [0.28, 0.018 * side];
          const tip: Point = [x * far + z * beside, top - 0.145, z * far - x * beside];
          return lining(limb([at(0.27, top - 0.055), tip], [0.008, 0.014], { sides: 4 }));
        }),
      ];
    });
    // The outline is 0.01 larger than the block, so the rope lies against its faces. Its two turns
    // are 0.022 apart, twice their radius of 0.011, and therefore touch. It is drawn in metal,
    // which the finish above makes rough and unmetallic.
    const rope = outline(0.53, 0.51, 7, 20).map(([x, z]): Point => [x, 0.1, z]);
    // The cushion's upper edge is at top + 0.015 and its middle dips by 0.012, so these threads at
    // top + 0.008 lie just on it.
    const cross = [0, Math.PI / 2].map((turn) =>
      thread(
        limb([spot(-0.05, 0, 0), spot(0.05, 0, 0)], 0.004, { sides: 4 }),
        [0, top + 0.008, 0],
        [0, turn + Math.PI / 4, 0],
      ),
    );
    return {
      legs: [
        timber(pad(outline(0.52, 0.5, 12, 20), top - 0.1, { soft: 0.02, dome: 0 })),
        ...fine(
          ...[0, 0.022].map((up) =>
            metal(
              limb(
                [...rope, rope[0]!].map(([x, y, z]): Point => [x, y + up, z]),
                0.011,
                { steps: 20, sides: 4 },
              ),
            ),
          ),
        ),
      ],
      sitting: [timber(pad(outline(0.47, 0.45, 12, 12), 0.012, { soft: 0.004, dome: 0 }), [0, top - 0.1, 0])],
      cushion: [
        cover(pad(outline(0.58, 0.56, 9, 24), 0.12, { soft: 0.058, dome: -0.012 }), [0, top - 0.105, 0]),
        ...knots,
        ...fine(...cross),
      ],
    };
  },
};
