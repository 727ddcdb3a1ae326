/*
 * Turns `top`, the height of the seat, into legs, a seat, a back and a cushion. The back starts as
 * one flat outline with a hole in it, and the laths are clipped to that same opening. Screen,
 * laths and finials are put together around the foot of the screen, then moved and leaned as one
 * part. One arcade outline, worked out from `top`, serves for the four sides underneath.
 */
import { type Spot, spot } from '../kit/lofts';
import { around, type Point } from '../kit/workshop';
import type { SeatDesign } from './draw';
import { fine } from './joinery';

const HEIGHT = 0.68;
const HALF = 0.25;

/** A pierced screen with a keyhole arch, over a seat that stands on arcades. */
export const latticeChair: SeatDesign = {
  cover: 'fabric',
  draw(
    { THREE, near, part, limb, board, outline, spindle, timber, metal, lining, upholstered, pillow },
    top,
  ) {
    // The opening of a horseshoe arch, drawn around the clock as a hole has to be.
    const [middle, wide] = [0.4, 0.185];
    // Keep this even: the middle bend then falls exactly on a quarter turn, where the arch has its
    // tip.
    const bends = near ? 24 : 12;
    const opening = [
      spot(-0.15, 0.07),
      ...around(bends + 1, (_, index): Spot => {
        // Runs from 216 degrees over the top to -36, so the arch starts and ends near x = -0.15
        // and 0.15, y = 0.291, just above the two straight feet.
        const angle = Math.PI * 1.2 - (index / bends) * Math.PI * 1.4;
        // The sixth power keeps the lift near the crown: 0.035 at the top, which reaches 0.62, but
        // only about 0.004 at 45 degrees.
        const peak = Math.max(0, Math.sin(angle)) ** 6 * 0.035;
        return [Math.cos(angle) * wide, middle + Math.sin(angle) * wide + peak];
      }),
      spot(0.15, 0.07),
    ] as Spot[];
    // Stepped like the wall of the town, from the right to the left.
    const step = [spot(0.05, 0), spot(0.05, 0.028), spot(0.022, 0.028), spot(0.022, 0.056)];
    // This `middle` is the x of a merlon and hides the arch's own `middle`. Each merlon is half a
    // step plus its mirror, reversed so that the line keeps running to the left.
    const merlons = [0.135, 0, -0.135].flatMap((middle) =>
      [...step, ...step.map(([x, y]) => spot(-x, y)).reverse()].map(
        ([x, y]): Spot => [middle + x, HEIGHT + y],
      ),
    );
    const screen = new THREE.Shape(
      ([spot(-HALF, 0), spot(HALF, 0), [HALF, HEIGHT], ...merlons, [-HALF, HEIGHT]] as Spot[]).map(
        ([x, y]) => new THREE.Vector2(x, y),
      ),
    );
    screen.holes.push(new THREE.Path(opening.map(([x, y]) => new THREE.Vector2(x, y))));
    // Repeats the opening as a test: a rectangle below 0.29, where the arch begins, and a circle
    // above. The small tip of the arch is not counted, so laths stop below it.
    const inside = ([x, y]: Spot) =>
      y < 0.29 ? Math.abs(x) < 0.155 && y > 0.07 : Math.hypot(x, y - middle) < wide;
    const laths = [-1, 1].flatMap((side) =>
      Array.from({ length: 9 }, (_, index) => (index - 4) * 0.085).flatMap((start) => {
        // Walks a 45 degree line in 80 samples and keeps those in the opening. With start 0 and
        // side 1 the lath runs from (-0.152, 0.168) to (0.16, 0.48).
        const within = Array.from(
          { length: 80 },
          (_, step): Spot => [start + side * (step * 0.008 - 0.32), step * 0.008],
        ).filter(inside);
        const [from, to] = [within[0], within.at(-1)];
        // A line that misses the opening leaves both ends undefined, and a mere crumb is dropped:
        // start -0.34 with side 1 spans only 0.52 to 0.544, a height of 0.024.
        return from && to && to[1] - from[1] > 0.03
          ? [
              lining(
                limb(
                  [
                    [...from, 0],
                    [...to, 0],
                  ],
                  0.0065,
                  { sides: 4 },
                ),
              ),
            ]
          : [];
      }),
    );
    const finials = [-1, 1].map((side) =>
      metal(spindle([spot(0.02, 0), spot(0.03, 0.03), spot(0.012, 0.06), spot(0, 0.1)], 7), [
        side * (HALF - 0.02),
        HEIGHT,
        0,
      ]),
    );
    const back = part('', timber(board(screen, 0.03, 0.004)), ...fine(...laths, ...finials));
    back.position.set(0, top - 0.05, -0.24);
    // The origin is the foot of the screen, so it leans back from there and the foot stays at the
    // seat.
    back.rotation.x = -0.1;

    const low = top - 0.1;
    // The archway belongs to the outline itself, so no hole is needed. Its crown stands at low *
    // 0.58 + 0.12, which stays under `low` only while `top` is above about 0.386.
    const arcade: Spot[] = [
      spot(-0.25, 0),
      spot(-0.2, 0),
      spot(-0.2, low * 0.55),
      ...around(7, (_, index): Spot => {
        const angle = Math.PI - (index / 6) * Math.PI;
        return [Math.cos(angle) * 0.19, low * 0.58 + Math.sin(angle) * 0.1 + (index === 3 ? 0.02 : 0)];
      }),
      spot(0.2, low * 0.55),
      spot(0.2, 0),
      spot(0.25, 0),
      spot(0.25, low),
      spot(-0.25, low),
    ];
    return {
      legs: [0, 1, 2, 3].map((index) => {
        // Each board is pushed out 0.23 and turned to face that way. Being 0.25 wide to either
        // side, neighbours overlap at the corners.
        const turn = (index * Math.PI) / 2;
        const at: Point = [Math.sin(turn) * 0.23, 0, Math.cos(turn) * 0.23];
        return timber(board(arcade, 0.024), at, [0, turn, 0]);
      }),
      sitting: upholstered(outline(0.54, 0.52, 8, 16), top, { sewn: false }),
      back: [back],
      cushion: [pillow([0, top + 0.11, -0.14])],
    };
  },
};
