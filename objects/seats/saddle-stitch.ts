/*
 * Builds a lounge chair from one thick strap of canvas that hangs over three cross bars between
 * two side frames. The fold gives the middle line of the canvas, and the seams, buckles and head
 * cushion are placed by hand just outside it. They do not follow the fold by themselves, so a new
 * curve means new numbers for all of them.
 */
import { spot } from '../kit/lofts';
import type { Point } from '../kit/workshop';
import type { SeatDesign } from './draw';
import { fine } from './joinery';

/** One long quilt of indigo canvas, folded once and hung between two walnut frames. */
export const saddleStitch: SeatDesign = {
  cover: 'fabric',
  footstool: true,
  draw({ limb, strap, stitches, timber, metal, cover, thread, lining, cushion, outline }, top) {
    // Runs from the front drop over the seat, into the crease and up the back, then over the top
    // bar and down behind it. The order of the points is the path of the canvas.
    const fold: Point[] = [
      spot(0, top - 0.13, 0.29),
      spot(0, top - 0.035, 0.27),
      spot(0, top - 0.045, 0.08),
      spot(0, top - 0.06, -0.13),
      spot(0, top + 0.03, -0.235),
      spot(0, top + 0.25, -0.29),
      spot(0, top + 0.46, -0.345),
      spot(0, top + 0.5, -0.4),
      spot(0, top + 0.4, -0.42),
    ];
    // Where the canvas is seen: a little before its middle line.
    const front = (x: number) =>
      [spot(x, top + 0.002, 0.24), spot(x, top - 0.004, 0.06), spot(x, top - 0.012, -0.1)] as Point[];
    // Lies in front of the back as the other line lies above the seat: near top + 0.25 the fold is
    // at z -0.29 and this at -0.25, more than half the canvas thickness of 0.065.
    const upright = (x: number) =>
      [spot(x, top + 0.06, -0.198), spot(x, top + 0.26, -0.25), spot(x, top + 0.44, -0.297)] as Point[];
    // The vector follows the surface being sewn: straight up on the seat, mostly forward on the
    // back.
    const seams = [-0.21, 0.21].flatMap((x) => [
      thread(stitches(front(x), [0, 1, 0], 0.036, false)),
      thread(stitches(upright(x), [0, 0.2, 1], 0.036, false)),
    ]);
    const across = [
      thread(stitches([spot(-0.2, top + 0.004, 0.2), spot(0.2, top + 0.004, 0.2)], [0, 1, 0], 0.036, false)),
      thread(
        stitches([spot(-0.2, top + 0.42, -0.288), spot(0.2, top + 0.42, -0.288)], [0, 0.2, 1], 0.036, false),
      ),
    ];
    // The canvas is 0.49 wide and so ends at 0.245, which leaves 0.03 to the middle of a frame at
    // 0.275.
    const frames = [-1, 1].flatMap((side) => {
      const x = side * 0.275;
      return [
        timber(limb([spot(x, 0, 0.25), spot(x, top + 0.17, 0.2)], [0.015, 0.021])),
        timber(
          limb(
            [spot(x, 0, -0.33), spot(x, top + 0.05, -0.22), spot(x, top + 0.47, -0.4)],
            [0.014, 0.022, 0.016],
            { steps: 4 },
          ),
        ),
        timber(limb([spot(x, top - 0.07, 0.24), spot(x, top - 0.1, -0.25)], 0.017)),
        timber(
          limb(
            [spot(x, top + 0.19, -0.31), spot(x, top + 0.2, -0.02), spot(x, top + 0.185, 0.27)],
            [0.022, 0.04, 0.034],
            { steps: 3, flat: 0.45 },
          ),
        ),
      ];
    });
    // Here a spot holds y and z, and x is added afterwards. Reaching 0.28 on both sides, past the
    // frames' 0.275, lets the bars end inside the timber.
    const bars = [spot(top - 0.08, 0.26), spot(top - 0.1, -0.24), spot(top + 0.44, -0.385)].map(([y, z]) =>
      timber(limb([spot(-0.28, y!, z!), spot(0.28, y!, z!)], 0.014, { sides: 5 })),
    );
    const buckles = [-0.12, 0.12].map((x) =>
      metal(limb([spot(x, top - 0.07, 0.296), spot(x, top - 0.11, 0.296)], 0.016, { sides: 4 })),
    );
    return {
      legs: [...frames, ...fine(...bars)],
      sitting: [cover(strap(fold, 0.49, 0.065, { steps: 12 })), ...fine(...seams, ...across, ...buckles)],
      cushion: [
        lining(
          cushion(outline(0.36, 0.13, 4, 12), 0.07, { soft: 0.03 }),
          [0, top + 0.38, -0.27],
          [-0.25, 0, 0],
        ),
      ],
    };
  },
};
