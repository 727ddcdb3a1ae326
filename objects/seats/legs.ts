/*
 * Builds the undercarriage of a seat, with one recipe for each kind of leg a seat look can name. A
 * caller picks a recipe from the table by that name and hands it the workshop, two materials and
 * two measures; it gets back a flat list of objects standing around the origin, with the floor at
 * y = 0. The recipes share no state beyond the table of corners. Measures that scale with `height`
 * are mixed with fixed ones, so a very low seat can put the points of a profile out of order.
 */
import type { Material, Object3D } from 'three';
import { around, type Point, type Workshop } from '../kit/workshop';
import type { SeatLook } from './models';

/** What carries the seat, up to `height`; `reach` is half the distance between two feet. */
type Legs = (shop: Workshop, timber: Material, metal: Material, height: number, reach: number) => Object3D[];

/**
 * Signs only, multiplied by `reach` to give a foot. They go around the seat, so neighbours in the
 * list are neighbours on the floor.
 */
const CORNERS: [x: number, z: number][] = [
  [1, 1],
  [1, -1],
  [-1, -1],
  [-1, 1],
];

/**
 * The Record type makes a missing or misspelt kind of leg a compile error.
 */
export const LEGS: Record<SeatLook['legs'], Legs> = {
  // The profile is made once and handed to four meshes, so a change to `leg` reaches each of them.
  // Its heights climb only while height * 0.55 is above 0.09.
  turned: ({ mesh, turned }, timber, _metal, height, reach) => {
    const leg = turned([
      [0.014, 0],
      [0.022, 0.05],
      [0.015, 0.09],
      [0.026, height * 0.55],
      [0.017, height * 0.72],
      [0.028, height],
    ]);
    return CORNERS.map(([x, z]) => mesh(leg, timber, [x * reach, 0, z * reach]));
  },
  tapered: ({ bar }, timber, metal, height, reach) =>
    CORNERS.flatMap(([x, z]) => {
      // A share above 1 splays a point outwards, below 1 pulls it in. With a reach of 0.2 the
      // timber goes from 0.228 near the floor to 0.184 under the seat.
      const at = (share: number, y: number): Point => [x * reach * share, y, z * reach * share];
      return [
        bar(timber, at(1.14, 0.03), at(0.92, height), 0.014, 0.024),
        bar(metal, at(1.16, 0), at(1.125, 0.07), 0.0145, 0.017),
      ];
    }),
  cabriole: ({ mesh, tube, ball }, timber, metal, height, reach) =>
    CORNERS.flatMap(([x, z]) => {
      // The shares swing out, in, out and in again on the way up, which gives the double bend. The
      // points keep climbing only if height * 0.82 is above 0.22.
      const at = (share: number, y: number): Point => [x * reach * share, y, z * reach * share];
      return [
        mesh(
          tube(
            [at(1.15, 0.03), at(0.98, 0.1), at(0.95, 0.22), at(1.12, height * 0.82), at(0.95, height)],
            0.021,
          ),
          timber,
        ),
        mesh(ball(0.027), metal, at(1.16, 0.027)),
      ];
    }),
  sled: ({ mesh, tube }, _timber, metal, height, reach) =>
    [-1, 1].map((side) => {
      // One tube makes a whole side, from the back of the seat down, along the floor and up to the
      // front. The runner lies at 0.014, the radius of the tube, so it rests on the floor.
      const x = side * reach;
      return mesh(
        tube(
          [
            [x, height, -reach],
            [x, 0.1, -reach * 1.02],
            [x, 0.014, -reach * 0.8],
            [x, 0.014, reach * 0.9],
            [x, 0.1, reach * 1.12],
            [x, height, reach],
          ],
          0.014,
        ),
        metal,
      );
    }),
  swivel: ({ mesh, pole, bar, ball }, timber, metal, height, reach) => [
    mesh(pole(0.03, height - 0.08), metal, [0, 0.06, 0]),
    mesh(pole(0.09, 0.04, 0.15), timber, [0, height - 0.04, 0]),
    ...around(5, (angle) => {
      // Five feet stand 1.3 times `reach` from the middle. The ball under each has its centre at
      // its own radius, 0.022, so it touches the floor.
      const foot: Point = [Math.sin(angle) * reach * 1.3, 0.04, Math.cos(angle) * reach * 1.3];
      return [
        bar(metal, [0, 0.1, 0], foot, 0.022, 0.013),
        mesh(ball(0.022), timber, [foot[0], 0.022, foot[2]]),
      ];
    }).flat(),
  ],
  // The foot and the top follow `reach`, while the neck keeps its thickness. The metal ring uses
  // the same reach * 1.05 as the foot and is turned a quarter to lie flat; change both together.
  pedestal: ({ mesh, turned, ring }, timber, metal, height, reach) => [
    mesh(
      turned(
        [
          [reach * 1.05, 0],
          [reach * 1.05, 0.02],
          [reach * 0.5, 0.06],
          [0.045, 0.14],
          [0.05, height * 0.7],
          [reach * 0.7, height],
        ],
        40,
      ),
      timber,
    ),
    mesh(ring(reach * 1.05, 0.008), metal, [0, 0.012, 0], [Math.PI / 2, 0, 0]),
  ],
  roots: ({ mesh, tube, random }, timber, _metal, height, reach) =>
    around(7, (angle) => {
      const at = (share: number, y: number, turn: number): Point => [
        Math.sin(angle + turn) * reach * share,
        y,
        Math.cos(angle + turn) * reach * share,
      ];
      // Drawn once for each root and used for two points, so that the middle and the top twist the
      // same way. A random() of 0.5 gives 0.75, and the top then turns by 1.2 radians.
      const sway = 0.5 + random() * 0.5;
      return mesh(
        tube(
          [at(1.45, 0.012, -0.2), at(1, 0.05, 0), at(0.6, height * 0.5, sway), at(1.05, height, sway * 1.6)],
          0.025,
        ),
        timber,
      );
    }),
  // Nothing joins the plate on the floor, the ring halfway up and the seat, so the seat seems to
  // hover.
  floating: ({ mesh, ring, pole }, timber, metal, height, reach) => [
    mesh(pole(reach * 1.1, 0.04, reach * 0.8, 40), timber),
    mesh(ring(reach * 0.9, 0.01), metal, [0, height * 0.5, 0], [Math.PI / 2, 0, 0]),
  ],
  // The 0.03 taken off the height is the same 0.03 by which the block is lifted to make room for
  // its feet, so the two change together.
  block: ({ mesh, block }, timber, metal, height, reach) => [
    mesh(block(reach * 2.15, height - 0.03, reach * 2.1, 0.014), timber, [0, 0.03, 0]),
    ...CORNERS.map(([x, z]) =>
      mesh(block(0.07, 0.035, 0.07, 0.006), metal, [x * reach * 0.85, 0, z * reach * 0.85]),
    ),
  ],
};
