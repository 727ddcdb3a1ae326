/*
 * Builds a swivel-style chair whose back is a ship's wheel. The wheel is modelled flat around its
 * hub, from a rim, eight spokes, a leather pad and a metal cap, and only then lifted, leaned and
 * turned as one part. The arms and the four feet are placed straight in the chair's space, with
 * the arms tied to the seat level.
 */
import { spot } from '../kit/lofts';
import { around, type Point } from '../kit/workshop';
import type { SeatDesign } from './draw';
import { fine } from './joinery';

/** The captain leans against his own wheel. */
export const shipWheel: SeatDesign = {
  cover: 'leather',
  draw({ part, limb, outline, spindle, cushion, timber, metal, cover, upholstered, pillow }, top) {
    // An open ring of sixteen points; users repeat the first point at the end to close it.
    const rim = around(16, (angle): Point => [Math.sin(angle) * 0.25, Math.cos(angle) * 0.25, 0]);
    // Spokes run on to 0.365, well past the rim's 0.25, and the part beyond becomes the handle.
    // There are five thicknesses for four points, so the two lists do not pair up one to one.
    const spokes = around(8, (angle) => {
      const at = (far: number): Point => [Math.sin(angle) * far, Math.cos(angle) * far, 0];
      return timber(
        limb([at(0.05), at(0.24), at(0.3), at(0.365)], [0.012, 0.014, 0.009, 0.018, 0.012], {
          steps: 4,
          sides: 4,
        }),
      );
    });
    const wheel = part(
      '',
      timber(limb([...rim, rim[0]!], 0.024, { steps: 16, sides: 5, flat: 0.7 })),
      ...spokes,
      ...fine(
        metal(
          limb(
            [...rim, rim[0]!].map(([x, y]): Point => [x, y, 0.014]),
            0.007,
            { steps: 16, sides: 3 },
          ),
        ),
        cover(cushion(outline(0.2, 0.2, 2, 14), 0.04), [0, 0, -0.005]),
        metal(
          spindle([spot(0.026, 0), spot(0.02, 0.012), spot(0, 0.016)], 8).rotateX(Math.PI / 2),
          [0, 0, 0.045],
        ),
      ),
    );
    wheel.position.set(0, top + 0.36, -0.28);
    // Eight spokes stand pi / 4 apart, so half a step puts a gap at the bottom. The lowest handles
    // then reach 0.365 * cos(pi / 8), about 0.337, below a hub at top + 0.36 and stay above the
    // seat; a spoke pointing straight down would touch its level.
    wheel.rotation.set(-0.14, 0, Math.PI / 8);
    // The turned post starts at top - 0.07 and is 0.27 tall, so it ends at top + 0.2, inside the
    // armrest. The last limb carries the armrest's rear end.
    const arms = [-1, 1].flatMap((side) => [
      timber(
        limb(
          [
            spot(side * 0.22, top + 0.23, -0.26),
            spot(side * 0.3, top + 0.21, -0.08),
            spot(side * 0.29, top + 0.2, 0.17),
          ],
          [0.02, 0.028, 0.034],
          { steps: 4, sides: 5, flat: 0.6 },
        ),
      ),
      timber(spindle([spot(0.012, 0), spot(0.02, 0.07), spot(0.01, 0.13), spot(0.016, 0.27)], 6), [
        side * 0.275,
        top - 0.07,
        0.1,
      ]),
      timber(limb([spot(side * 0.18, top - 0.07, -0.2), spot(side * 0.16, top + 0.2, -0.265)], 0.016)),
    ]);
    // The extra pi / 4 sets the feet on the diagonals instead of the axes.
    const feet = around(
      4,
      (angle) =>
        timber(
          limb(
            [
              spot(0, 0.13, 0),
              spot(Math.sin(angle) * 0.16, 0.1, Math.cos(angle) * 0.16),
              spot(Math.sin(angle) * 0.28, 0.02, Math.cos(angle) * 0.28),
            ],
            [0.03, 0.024, 0.018],
            { steps: 3, sides: 5 },
          ),
        ),
      Math.PI / 4,
    );
    return {
      legs: [...feet, metal(spindle([spot(0.034, 0.08), spot(0.034, 0.24), spot(0.12, top - 0.11)], 9))],
      sitting: upholstered(outline(0.54, 0.52, 2.6, 22), top),
      back: [wheel, ...arms],
      cushion: [pillow([0, top + 0.1, -0.14])],
    };
  },
};
