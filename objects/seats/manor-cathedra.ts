/*
 * Draws a tall stall from flat boards: a front, two side walls, and a back cut to a pointed arch
 * and pierced by a round window. One arch function gives both the back wall and the smaller padded
 * panel in front of it, and one circle function gives the hole, its pane and its tracery. Wall and
 * window are placed separately, so they stay in line only because they use the same offset from
 * `top` and the same depth.
 */
import { type Spot, spot } from '../kit/lofts';
import { around, type Point } from '../kit/workshop';
import type { SeatDesign } from './draw';
import { fine } from './joinery';

/** A stall from a chapel: a pointed arch between two pinnacles, and walls instead of arms. */
export const manorCathedra: SeatDesign = {
  cover: 'fabric',
  finish: { timber: { rough: 0.6 }, metal: { rough: 0.5 }, thread: { glow: 0.5, rough: 0.3 } },
  draw(
    {
      THREE,
      near,
      part,
      limb,
      board,
      cushion,
      spindle,
      curve,
      outline,
      timber,
      metal,
      cover,
      lining,
      thread,
      pad,
      pillow,
    },
    top,
  ) {
    // Goes up the right side and down the left, the direction an outline needs when its hole runs
    // clockwise. Halfway up the back wall, with a half of 0.25, a spring of 0.62 and a peak of
    // 1.02, the point is about (0.163, 0.893).
    const arch = (half: number, foot: number, spring: number, peak: number, steps: number): Spot[] => {
      const rise = Array.from({ length: steps + 1 }, (_, step): Spot => {
        const share = step / steps;
        return [
          half * (1 - share) ** 0.62,
          spring + (peak - spring) * Math.sin((share * Math.PI) / 2) ** 1.1,
        ];
      });
      // The last point of `rise` is the tip at x = 0. It is left out of the mirrored half, or the
      // tip would appear twice.
      return [
        [half, foot],
        ...rise,
        ...rise
          .slice(0, -1)
          .reverse()
          .map(([x, y]): Spot => [-x, y]),
        [-half, foot],
      ];
    };
    // The foot is 0.1 - top and the wall is later raised by top - 0.05, so it ends 0.05 above the
    // floor whatever the seat height.
    const wall = new THREE.Shape(
      arch(0.25, 0.1 - top, 0.62, 1.02, near ? 14 : 6).map(([x, y]) => new THREE.Vector2(x, y)),
    );
    // A rose window, as if a candle stood behind it.
    const [centre, wide] = [0.79, 0.1];
    // Starts at the top and runs clockwise, as the hole must. A turn of -1 reverses it for the
    // pane, which is an outline of its own.
    const round = (far: number, count: number, turn = 1) =>
      around(count, (angle): Spot => [Math.sin(angle * turn) * far, Math.cos(angle * turn) * far]);
    wall.holes.push(new THREE.Path(round(wide, 18).map(([x, y]) => new THREE.Vector2(x, centre + y))));
    const rose = part(
      '',
      thread(board(round(wide + 0.004, 18, -1), 0.008)),
      ...round(wide, 6).map(([x, y]) => timber(limb([spot(0, 0, 0), [x, y, 0]], 0.008, { sides: 4 }))),
      ...round(wide * 0.62, 6).map(([x, y], at, petals) => {
        // The remainder leads the sixth petal back to the first, so the 6 must match the count
        // given to `round`.
        const [nextX, nextY] = petals[(at + 1) % 6]!;
        // The two ends add up to a vector of about 0.107, so the bow lies 0.073 from the centre:
        // outside the petal ends at 0.062, inside the rim at 0.1.
        const bow: Point = [(x + nextX) * 0.68, (y + nextY) * 0.68, 0];
        return timber(limb([[x, y, 0], bow, [nextX, nextY, 0]], 0.006, { sides: 4, steps: 3 }));
      }),
    );
    // The wall's own offset plus the height of the window in it. Move the wall and this has to
    // follow.
    rose.position.set(0, top - 0.05 + centre, -0.255);
    // The spire has four sides, and the eighth of a turn sets them parallel to the faces of the
    // square shaft.
    const pinnacle = (x: number): ReturnType<typeof timber>[] => [
      timber(
        board([spot(-0.026, 0), spot(0.026, 0), spot(0.026, top + 0.78), spot(-0.026, top + 0.78)], 0.052),
        [x, 0, -0.25],
      ),
      timber(
        spindle([spot(0.046, 0), spot(0.046, 0.02), spot(0.026, 0.05), spot(0, 0.2)], 4),
        [x, top + 0.78, -0.25],
        [0, Math.PI / 4, 0],
      ),
    ];
    // Drawn in profile. The quarter turn given to it below makes x into depth, so 0.25 is the
    // front edge and -0.25 the back, where the wall climbs to top + 0.5.
    const side: Spot[] = [
      spot(-0.25, 0),
      spot(0.25, 0),
      ...curve(
        [
          spot(0.25, top + 0.1),
          spot(0.2, top + 0.2),
          spot(0.05, top + 0.2),
          spot(-0.08, top + 0.28),
          spot(-0.25, top + 0.5),
        ],
        false,
      ),
    ];
    // The geometry is tipped first so that the points face forward. Ten nails spaced 0.05 apart
    // run from -0.225 to 0.225, evenly about the middle.
    const nails = Array.from({ length: 10 }, (_, index) =>
      metal(spindle([spot(0.011, 0), spot(0, 0.009)], 4).rotateX(Math.PI / 2), [
        -0.225 + index * 0.05,
        top - 0.13,
        0.25,
      ]),
    );
    return {
      legs: [
        timber(
          board([spot(-0.25, 0), spot(0.25, 0), spot(0.25, top - 0.06), spot(-0.25, top - 0.06)], 0.03),
          [0, 0, 0.235],
        ),
        ...fine(...nails),
      ],
      sitting: [cover(pad(outline(0.49, 0.47, 8, 16), 0.09), [0, top - 0.09, 0])],
      back: [
        ...fine(rose),
        timber(board(wall, 0.035), [0, top - 0.05, -0.255]),
        ...[-0.27, 0.27].flatMap(pinnacle),
        ...[-0.268, 0.268].map((x) => timber(board(side, 0.03), [x, 0, 0], [0, -Math.PI / 2, 0])),
        ...fine(
          lining(cushion(arch(0.19, 0.03, 0.45, 0.68, near ? 10 : 4), 0.035, { soft: 0.014 }), [
            0,
            top - 0.02,
            -0.24,
          ]),
          timber(limb([spot(0, 0, 0), spot(0, 0.12, 0)] as Point[], [0.022, 0.004], { sides: 4 }), [
            0,
            top + 0.96,
            -0.255,
          ]),
        ),
      ],
      cushion: [pillow([0, top + 0.11, -0.12])],
    };
  },
};
