/*
 * Draws a seat on twisted roots, with four boughs behind it and two more as arms. The boughs and
 * arms are first kept as lists of points, because they are used twice: to make the limbs and to
 * find places for the leaves. One leaf shape is built and then cut 32 times in different
 * materials, places and turns.
 */
import { spot } from '../kit/lofts';
import { around, type Point } from '../kit/workshop';
import type { SeatDesign } from './draw';
import { fine } from './joinery';

/** Living branches cross behind the player and grow on over the head. */
export const ivyThrone: SeatDesign = {
  cover: 'velvet',
  finish: { timber: { rough: 0.8 }, metal: { rough: 0.45, metal: 0.6 } },
  draw(
    { near, skin, limb, outline, timber, metal, cover, lining, thread, upholstered, random, pillow },
    top,
  ) {
    const roots = around(
      5,
      (angle) => {
        // Angle 0 points to the front. The growing turn, from -0.3 at the floor to 1.4 under the
        // seat, winds all roots the same way around a waist of 0.1.
        const at = (far: number, y: number, turn: number): Point => [
          Math.sin(angle + turn) * far,
          y,
          Math.cos(angle + turn) * far,
        ];
        return timber(
          limb(
            [at(0.33, 0.012, -0.3), at(0.2, 0.05, 0), at(0.1, top * 0.45, 0.6), at(0.21, top - 0.1, 1.4)],
            [0.012, 0.028, 0.034, 0.03],
            { steps: 5, sides: 5 },
          ),
        );
      },
      0.3,
    );
    // Each branch starts beside the seat, crosses the middle, and leaves on the other side.
    const boughs = [-1, 1].flatMap((side) => [
      [
        spot(side * 0.22, top - 0.06, -0.13),
        spot(side * 0.3, top + 0.28, -0.25),
        spot(side * 0.17, top + 0.62, -0.31),
        spot(-side * 0.1, top + 0.8, -0.3),
        spot(-side * 0.2, top + 0.98, -0.27),
      ],
      [
        spot(side * 0.12, top - 0.06, -0.2),
        spot(-side * 0.12, top + 0.2, -0.26),
        spot(side * 0.13, top + 0.45, -0.3),
        spot(-side * 0.02, top + 0.68, -0.31),
        spot(side * 0.07, top + 0.9, -0.3),
      ],
    ]);
    const arms = [-1, 1].map((side) => [
      spot(side * 0.29, top + 0.2, -0.24),
      spot(side * 0.33, top + 0.25, -0.05),
      spot(side * 0.31, top + 0.18, 0.12),
      spot(side * 0.205, top - 0.07, 0.15),
    ]);
    // Tapers to a quarter of its thickness at the last point: 0.028 ends at 0.007. For the arms
    // that thin end is the one at the seat.
    const branch = (points: Point[], thick: number, steps: number) =>
      timber(limb(points, [thick, thick * 0.9, thick * 0.65, thick * 0.25], { steps, sides: 5 }));
    // Three lobes and a stalk, folded along the middle.
    const half = near
      ? [
          spot(0.002, 0),
          spot(0.03, -0.012),
          spot(0.052, 0.004),
          spot(0.07, 0.036),
          spot(0.044, 0.048),
          spot(0.034, 0.062),
          spot(0.022, 0.1),
          spot(0.001, 0.128),
        ]
      : [spot(0.002, 0), spot(0.056, 0), spot(0.036, 0.055), spot(0.001, 0.128)];
    // Each outline point becomes a row of right edge, rib and left edge. The rib climbs in equal
    // steps to 0.128 whatever the number of points, and lies deeper where the leaf is wider: 0.021
    // at a width of 0.07.
    const leaf = skin(
      half.map(([wide, y], at): Point[] => {
        const rib = (at / (half.length - 1)) * 0.128;
        return [
          [wide, y, 0],
          [0, rib, -0.014 - wide * 0.1],
          [-wide, y, 0],
        ];
      }),
      { hollow: true },
    );
    const leaves = Array.from({ length: 32 }, (_, index) => {
      // They grow out of the boughs, more of them towards the tips.
      const bough = [...boughs, ...arms][index % 6]!;
      // The power under 1 pushes values up, 0.5 to about 0.574, which favours the tips. Taking off
      // 1.02 keeps the result below the last index: at most 3.98 for five points, so the point
      // after it exists.
      const along = random() ** 0.8 * (bough.length - 1.02);
      const [from, to] = [bough[Math.floor(along)]!, bough[Math.ceil(along)]!];
      // With along at 2.28 the leaf sits 0.28 of the way from point 2 to point 3.
      const place = from.map((start, axis) => start + (to[axis]! - start) * (along % 1)) as Point;
      const turn: Point = [random() - 0.2, random() * 2, (random() - 0.5) * 4];
      // The six branches and five materials have no common divisor, so each branch gets leaves
      // from every entry; a new bough needs the 6 above changed.
      return [cover, thread, cover, lining, metal][index % 5]!(leaf, place, turn);
    });
    // Even boughs are the wide outer ones and get the thicker limb, so this depends on the order
    // in which boughs lists them.
    return {
      legs: roots,
      sitting: upholstered(outline(0.52, 0.5, 2, 22), top, { sewn: false }),
      back: [
        ...boughs.map((points, index) => branch(points, index % 2 ? 0.018 : 0.028, 9)),
        ...arms.map((points) => branch(points, 0.022, 6)),
        ...fine(...leaves),
      ],
      cushion: [pillow([0, top + 0.12, -0.17])],
    };
  },
};
