/*
 * Builds a chair whose back is a fan of nine shell ribs over a round foot. One rib is shaped as a
 * closed skin and used nine times, each copy turned a little further around the common base. The
 * finished fan is then placed at the rear of the seat and leaned back from that base.
 */
import { spot } from '../kit/lofts';
import { around, type Point } from '../kit/workshop';
import type { SeatDesign } from './draw';
import { fine } from './joinery';

/** Nine ribs of mother-of-pearl open over a seat on a coral foot. */
export const sirenShell: SeatDesign = {
  cover: 'velvet',
  finish: { timber: { rough: 0.3, surface: undefined }, cover: { rough: 0.45 }, lining: { rough: 0.35 } },
  draw({ part, skin, outline, spindle, timber, metal, cover, lining, curve, upholstered, ball }, top) {
    // Domed on both sides, with most of its points around the tip.
    const half = [
      spot(0.02, 0),
      spot(0.05, 0.18),
      spot(0.085, 0.38),
      spot(0.101, 0.5),
      spot(0.086, 0.59),
      spot(0.048, 0.63),
    ];
    // The mirrored half is reversed so the outline goes up one side, over the tip and down the
    // other without a jump.
    const edge = curve([...half, spot(0, 0.642), ...half.map(([x, y]) => spot(-x, y)).reverse()]);
    const rib = skin(
      [-1, 0, 1].map((side) =>
        edge.map(([x, y]): Point => {
          // The middle layer keeps full size while the front and back layers shrink toward y 0.38,
          // which makes the rib thin at its edge. The point 0.101, 0.5 becomes about 0.063, 0.454
          // there.
          const share = side ? 0.62 : 1;
          return [x * share, 0.38 + (y - 0.38) * share, side * 0.034];
        }),
      ),
    );
    // Odd ribs, negative ones too, take the lining and even ones the cover. Ribs further out sit
    // further forward and turn their faces inward, so the fan cups around the sitter: index 4
    // stands 0.048 ahead and leans 1.08 radians.
    const ribs = [-4, -3, -2, -1, 0, 1, 2, 3, 4].map((index) =>
      (index % 2 ? lining : cover)(rib, [0, 0, Math.abs(index) * 0.012], [0, -index * 0.09, -index * 0.27]),
    );
    const fan = part(
      '',
      ...ribs,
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
    // At radius 0.2 the foot's slope is about 0.03 high, so the pearls rest on it.
    const pearls = around(8, (angle) =>
      lining(spindle([spot(0.001, 0), spot(0.016, 0.008), spot(0.016, 0.022), spot(0.001, 0.03)], 5), [
        Math.sin(angle) * 0.2,
        0.03,
        Math.cos(angle) * 0.2,
      ]),
    );
    return {
      legs: [timber(foot), ...fine(...pearls)],
      sitting: upholstered(outline(0.54, 0.52, 2, 22), top),
      back: [fan],
      // What else would lie in a shell?
      cushion: [lining(ball(0.095), [0.03, top + 0.085, -0.09])],
    };
  },
};
