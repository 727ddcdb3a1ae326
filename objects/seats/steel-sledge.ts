/*
 * Builds a cantilevered chair from two bent steel runners with leather stretched between them.
 * Each runner is one continuous line from the floor to the top of the back, and cross bars hold
 * the pair apart. The seat and back straps share the runners' spacing of 0.5, so runners, bars and
 * leather must be widened together.
 */
import { spot } from '../kit/lofts';
import type { Point } from '../kit/workshop';
import type { SeatDesign } from './draw';
import { fine } from './joinery';

/** Two runners of steel swing up into the seat and on into the back; saddle leather hangs between them. */
export const steelSledge: SeatDesign = {
  cover: 'leather',
  draw({ limb, strap, stitches, metal, cover, thread, lining, cushion, outline }, top) {
    // Starts at the rear on the floor, runs forward, bends up at the front and returns under the
    // seat before climbing the back. The height 0.014 nearly equals the tube's radius of 0.0145,
    // so the steel lies on the ground.
    const runner = (x: number): Point[] => [
      spot(x, 0.014, -0.27),
      spot(x, 0.014, 0.05),
      spot(x, 0.02, 0.24),
      spot(x, 0.1, 0.3),
      spot(x, top - 0.12, 0.27),
      spot(x, top - 0.03, 0.22),
      spot(x, top - 0.025, 0.05),
      spot(x, top - 0.04, -0.17),
      spot(x, top + 0.05, -0.25),
      spot(x, top + 0.3, -0.31),
      spot(x, top + 0.5, -0.36),
    ];
    // These spots hold y and z. The first and last repeat the runner's two end points and have to
    // move with them.
    const bars = [spot(0.014, -0.27), spot(top - 0.1, 0.272), spot(top + 0.5, -0.36)].map(([y, z]) =>
      metal(limb([spot(-0.25, y!, z!), spot(0.25, y!, z!)], 0.013, { sides: 5 })),
    );
    const seat: Point[] = [
      spot(0, top - 0.05, 0.25),
      spot(0, top - 0.008, 0.2),
      spot(0, top - 0.02, 0.03),
      spot(0, top - 0.02, -0.16),
    ];
    const back: Point[] = [
      spot(0, top + 0.17, -0.27),
      spot(0, top + 0.3, -0.325),
      spot(0, top + 0.45, -0.335),
    ];
    // Seat seams have their own points: top - 0.009 is 0.011 above the strap's middle, just over
    // half its 0.018 thickness. Back seams are derived from the back strap, moved 0.014 forward,
    // and follow it when it changes.
    const seams = [-0.2, 0.2].flatMap((x) => [
      thread(
        stitches(
          [spot(x, top + 0.004, 0.18), spot(x, top - 0.009, 0.03), spot(x, top - 0.009, -0.14)],
          [0, 1, 0],
          0.02,
          false,
        ),
      ),
      thread(
        stitches(
          back.map(([, y, z]): Point => [x, y, z + 0.014]),
          [0, 0.2, 1],
          0.02,
          false,
        ),
      ),
    ]);
    return {
      legs: [-0.25, 0.25].map((x) => metal(limb(runner(x), 0.0145, { steps: 26, sides: 6 }))),
      sitting: [cover(strap(seat, 0.5, 0.018, { steps: 5 })), ...fine(...bars, ...seams)],
      back: [cover(strap(back, 0.5, 0.018, { steps: 4 }))],
      cushion: [
        lining(
          cushion(outline(0.34, 0.1, 3, 12), 0.08, { soft: 0.035 }),
          [0, top + 0.41, -0.34],
          [-0.18, 0, 0],
        ),
      ],
    };
  },
};
