import { spot } from '../kit/lofts';
import { around, type Point } from '../kit/workshop';
import type { SeatDesign } from './draw';
import { fine } from './joinery';

/** Nine ribs of mother-of-pearl open over a seat on a coral foot. */
export const sirenShell: SeatDesign = {
  cover: 'velvet',
  finish: { timber: { rough: 0.3, surface: undefined }, cover: { rough: 0.45 }, lining: { rough: 0.35 } },
  draw({ part, limb, outline, spindle, timber, metal, cover, lining, upholstered, pillow }, top) {
    const ribs = [-4, -3, -2, -1, 0, 1, 2, 3, 4].map((index) => {
      const angle = index * 0.27;
      const at = (far: number, forward: number): Point => [
        Math.sin(angle) * far,
        Math.cos(angle) * far,
        forward,
      ];
      const curl = Math.abs(index) * 0.028;
      const rib = (index % 2 ? lining : cover)(
        limb(
          [at(0.02, 0), at(0.2, curl * 0.5), at(0.42, curl - 0.02), at(0.6, curl + 0.03)],
          [0.012, 0.042, 0.066, 0.085, 0.098, 0.103, 0.098, 0.078, 0.03],
          { steps: 8, flat: 0.42 },
        ),
      );
      // Every second rib covers the gaps in the shadow.
      return index % 2 ? fine(rib) : [rib];
    });
    const fan = part(
      '',
      ...ribs.flat(),
      ...fine(metal(spindle([spot(0.03, -0.03), spot(0.052, 0.02), spot(0, 0.06)], 8), [0, 0.02, 0.04])),
    );
    fan.position.set(0, top - 0.01, -0.22);
    fan.rotation.x = -0.2;
    const foot = spindle(
      [
        spot(0.235, 0),
        spot(0.225, 0.022),
        spot(0.1, 0.07),
        spot(0.05, 0.15),
        spot(0.055, 0.24),
        spot(0.16, top - 0.1),
      ],
      14,
    );
    const pearls = around(8, (angle) =>
      lining(spindle([spot(0.001, 0), spot(0.016, 0.008), spot(0.016, 0.022), spot(0.001, 0.03)], 5), [
        Math.sin(angle) * 0.2,
        0.03,
        Math.cos(angle) * 0.2,
      ]),
    );
    return {
      legs: [timber(foot), ...fine(...pearls)],
      sitting: upholstered(outline(0.54, 0.52, 2, 18), top),
      back: [fan],
      cushion: [pillow([0, top + 0.12, -0.14])],
    };
  },
};
