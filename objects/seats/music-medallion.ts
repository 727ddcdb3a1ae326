/*
 * Draws a seat with a lyre for its back: two mirrored horns, a yoke, strings, and a padded
 * medallion in front of a wider wooden one. These are laid out in the lyre's own coordinates, with
 * y = 0 near the seat, and then set in place together. Legs, seat and the roll that serves as a
 * cushion are measured from `top` instead. Moving the lyre therefore leaves them where they are.
 */
import { spot } from '../kit/lofts';
import type { Point } from '../kit/workshop';
import type { SeatDesign } from './draw';
import { fine } from './joinery';

/** A lyre for a back: five brass strings, and a round of blue velvet tuned between them. */
export const musicMedallion: SeatDesign = {
  cover: 'velvet',
  draw({ part, limb, cushion, outline, spindle, timber, metal, cover, lining, corners, upholstered }, top) {
    // `side` is -1 or 1 and mirrors only x, so both horns share one curve. Eight points are
    // matched by eight thicknesses; add or remove them in pairs.
    const horn = (side: number) =>
      timber(
        limb(
          [
            spot(side * 0.05, -0.05, 0),
            spot(side * 0.2, 0.08, 0.005),
            spot(side * 0.23, 0.25, 0),
            spot(side * 0.12, 0.45, -0.02),
            spot(side * 0.14, 0.62, -0.02),
            spot(side * 0.25, 0.68, -0.02),
            spot(side * 0.27, 0.6, -0.02),
            spot(side * 0.22, 0.585, -0.02),
          ],
          [0.02, 0.024, 0.022, 0.018, 0.018, 0.016, 0.014, 0.018],
          { steps: 18 },
        ),
      );
    // The strings fan out a little: the outer ones go from 0.064 to 0.072 off the middle. They
    // start at 0.36, behind the upper edge of the velvet, and end just above the yoke at 0.575.
    const strings = [-2, -1, 0, 1, 2].map((index) =>
      metal(limb([spot(index * 0.032, 0.36, 0), spot(index * 0.036, 0.58, -0.02)], 0.003, { sides: 4 })),
    );
    const lyre = part(
      '',
      horn(-1),
      horn(1),
      timber(limb([spot(-0.15, 0.575, -0.02), spot(0.15, 0.575, -0.02)], 0.013)),
      cover(cushion(outline(0.29, 0.33, 2, 18), 0.05, { soft: 0.02, dome: 0.014 }), [0, 0.22, -0.012]),
      ...fine(
        timber(cushion(outline(0.34, 0.38, 2, 20), 0.03, { soft: 0.01, dome: 0 }), [0, 0.22, -0.02]),
        ...strings,
        ...[-1, 1].map((side) =>
          metal(spindle([spot(0.006, 0), spot(0.016, 0.014), spot(0, 0.04)], 6), [side * 0.24, 0.695, -0.02]),
        ),
      ),
    );
    lyre.position.set(0, top - 0.01, -0.22);
    // Leans back around the foot of the lyre, so its lower end stays by the seat.
    lyre.rotation.x = -0.14;
    const legs = corners.map(([x, z]) => {
      // `far` is the distance from the middle along both x and z. The leg draws in from 0.24 at
      // the floor to 0.17 and widens again; its points climb only while `top` is above 0.3.
      const at = (far: number, y: number): Point => [x * far, y, z * far];
      return timber(
        limb(
          [at(0.24, 0.01), at(0.19, 0.1), at(0.17, 0.2), at(0.2, top - 0.1)],
          [0.016, 0.01, 0.015, 0.028],
          { steps: 5 },
        ),
      );
    });
    // The centre lies 0.05 above the seat and the radius is 0.052, so the roll just sinks into it.
    // A straight roll needs only one step.
    const roll = lining(limb([spot(-0.17, 0, 0), spot(0.17, 0, 0)], 0.052, { sides: 7, steps: 1 }), [
      0,
      top + 0.05,
      -0.15,
    ]);
    return {
      legs,
      sitting: upholstered(outline(0.52, 0.5, 2.4, 22), top, { thick: 0.07 }),
      back: [lyre],
      cushion: [roll],
    };
  },
};
