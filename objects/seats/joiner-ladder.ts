/*
 * Draws a chair from straight posts and rails, with curved slats and a seat of four straw panels
 * that meet in the middle. The back posts set the slope that slats, pegs and knobs follow, each
 * through its own numbers. A change to the posts therefore has to be repeated in those three
 * places.
 */
import { spot } from '../kit/lofts';
import type { Point } from '../kit/workshop';
import type { SeatDesign } from './draw';
import { banded } from './fabrics';
import { fine } from './joinery';

/** Two tall posts, three slats like rungs, and straw woven from all four sides. */
export const joinerLadder: SeatDesign = {
  cover: 'rush',
  finish: {
    lining: { colour: 0xf1e3c4, surface: banded('rgba(52,74,120,.8)', 22, { crossed: false, share: 0.28 }) },
  },
  draw({ limb, skin, strap, spindle, timber, metal, cover, pillow }, top) {
    // The back posts stand upright as far as the seat and lean backwards only above it.
    const posts = [-1, 1].flatMap((side) => [
      timber(
        limb(
          [spot(side * 0.21, 0, -0.22), spot(side * 0.21, top, -0.22), spot(side * 0.23, top + 0.66, -0.33)],
          [0.018, 0.022, 0.016],
          { steps: 4 },
        ),
      ),
      timber(limb([spot(side * 0.25, 0, 0.22), spot(side * 0.25, top + 0.03, 0.21)], [0.017, 0.023])),
    ]);
    const knobs = [-1, 1].map((side) =>
      timber(
        spindle([spot(0.01, 0), spot(0.026, 0.022), spot(0.02, 0.045), spot(0, 0.06)], 7),
        [side * 0.23, top + 0.655, -0.33],
        [-0.15, 0, 0],
      ),
    );
    // Position and half width follow the leaning posts: 0.36 above the seat gives z -0.291 and a
    // half width of 0.221. Each slat is 0.012 taller than the one below.
    const rungs = [0.17, 0.36, 0.55].flatMap((up, index) => {
      const [y, z, wide] = [top + up, -0.232 - up * 0.165, 0.212 + up * 0.025];
      const slat = strap(
        [spot(0, 0, -wide), spot(0, 0.035, 0), spot(0, 0, wide)],
        0.078 + index * 0.012,
        0.016,
        { steps: 6 },
      );
      // Made lying along z and across x: turned so that it spans the posts, bowed to the back.
      return [timber(slat.rotateZ(Math.PI / 2).rotateY(Math.PI / 2), [0, y, z], [-0.16, 0, 0])];
    });
    // These triples are not points: they hold height, half width and depth. The first becomes a
    // rail from x -0.24 to 0.24 at height 0.12.
    const rails = ([spot(0.12, 0.24, 0.215), spot(0.2, 0.24, 0.215), spot(0.16, 0.2, -0.22)] as const).map(
      ([y, wide, z]) =>
        timber(
          limb(
            [
              [-wide, y, z],
              [wide, y, z],
            ],
            0.011,
            { sides: 5 },
          ),
        ),
    );
    const sides = [-1, 1].flatMap((side) =>
      [0.1, 0.19].map((y) =>
        timber(limb([spot(side * 0.25, y, 0.21), spot(side * 0.21, y, -0.22)], 0.011, { sides: 5 })),
      ),
    );
    const [front, rear, middle]: [Point, Point, Point] = [
      spot(0.27, top - 0.012, 0.235),
      spot(0.225, top - 0.012, -0.235),
      spot(0, top - 0.02, 0),
    ];
    const mirrored = ([x, y, z]: Point): Point => [-x, y, z];
    // The pairs run around the seat in one direction, each starting where the last ended, so all
    // four panels are built the same way round. Reversing a single pair would turn its panel over.
    const straw = (
      [
        [mirrored(front), front],
        [front, rear],
        [rear, mirrored(rear)],
        [mirrored(rear), mirrored(front)],
      ] as [Point, Point][]
    ).map(([from, to]) => {
      // Each panel starts under the rim, passes over it and rises to top + 0.002 before sinking to
      // top - 0.02 in the middle. The middle is given twice because each row holds two points,
      // which closes the panel to a tip.
      const low = ([x, y, z]: Point): Point => [x * 0.97, y - 0.045, z * 0.97];
      const high = ([x, y, z]: Point): Point => [x * 0.9, y + 0.014, z * 0.9];
      return cover(
        skin(
          [
            [low(from), low(to)],
            [from, to],
            [high(from), high(to)],
            [middle, middle],
          ],
          { open: true },
        ),
      );
    });
    // Uses the same three heights as the slats, so both lists have to change together. The pegs
    // are only 0.012 long and sit at the front of the back posts.
    const pegs = [-1, 1].flatMap((side) =>
      [0.17, 0.36, 0.55].map((up) =>
        metal(
          limb(
            [
              spot(side * (0.212 + up * 0.02), top + up, -0.2 - up * 0.165),
              spot(side * (0.212 + up * 0.02), top + up, -0.212 - up * 0.165),
            ],
            0.008,
            { sides: 4 },
          ),
        ),
      ),
    );
    return {
      legs: [...posts, ...fine(...rails, ...sides)],
      sitting: straw,
      back: [...rungs, ...fine(...knobs, ...pegs)],
      cushion: [pillow([0, top + 0.11, -0.17])],
    };
  },
};
