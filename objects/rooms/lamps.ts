/*
 * Makes the lamps of a room: a table leads from the name in a room's look to a function that
 * returns the meshes, with `metal` for what holds them and `glow` for what shines. All heights are
 * counted down from the ceiling, and positions across the floor are shares of its width and depth
 * or fixed distances from the middle. `STRINGS` is shared with the posts in the furniture file, so
 * that posts and strings stay in line.
 */
import type { Material, Object3D } from 'three';
import { around, type Point, type Workshop } from '../kit/workshop';
import type { RoomLook } from './look';

/** Hung from a ceiling of this height over a floor of this size. */
type Lamps = (
  shop: Workshop,
  metal: Material,
  glow: Material,
  height: number,
  width: number,
  depth: number,
) => Object3D[];

/**
 * The order counts: left and right alternate, so callers that lower the odd ones hang the
 * right-hand pair deeper.
 */
const spread = (width: number, depth: number): [number, number][] => [
  [-width * 0.28, -depth * 0.16],
  [width * 0.28, -depth * 0.16],
  [-width * 0.28, depth * 0.22],
  [width * 0.28, depth * 0.22],
];

/** Where strings of lights cross a room, as shares of its depth. */
export const STRINGS = [-0.3, 0.02, 0.34];

/** A cord or a chain, too thin to be round. */
const cord = ({ mesh, brick }: Workshop, metal: Material, x: number, z: number, from: number, to: number) =>
  mesh(brick(0.014, to - from, 0.014), metal, [x, from, z]);

/**
 * The `Record` type demands an entry for each name in `RoomLook`, so a new kind of lamp does not
 * compile until it is built here. Functions may leave out trailing measures they do not need.
 */
export const LAMPS: Record<RoomLook['lamps'], Lamps> = {
  chandelier(shop, metal, glow, height) {
    const { mesh, ball, pole, THREE, tube } = shop;
    return [
      cord(shop, metal, 0, 0, height - 0.75, height),
      mesh(new THREE.TorusGeometry(0.62, 0.022, 5, 28), metal, [0, height - 0.75, 0], [Math.PI / 2, 0, 0]),
      mesh(ball(0.09, 8), metal, [0, height - 0.8, 0]),
      ...around(8, (angle) => {
        // A point in the direction of this arm, with `y` relative to the ceiling. Under a ceiling
        // of 3 an arm leaves the hub at 2.2, dips to 2.08 and rises to the ring at 2.25.
        const at = (reach: number, y: number): Point => [
          Math.sin(angle) * reach,
          height + y,
          Math.cos(angle) * reach,
        ];
        return [
          mesh(tube([at(0.03, -0.8), at(0.34, -0.92), at(0.62, -0.75)], 0.013, 3), metal),
          mesh(pole(0.03, 0.16, 0.012, 6), glow, at(0.62, -0.73)),
        ];
      }).flat(),
    ];
  },
  lanterns: (shop, metal, glow, height, width, depth) =>
    spread(width, depth).flatMap(([x, z], index) => {
      const { mesh, pole } = shop;
      // With a ceiling of 3 the lanterns hang at 2.05 and 1.89 by turns; the cord ends inside the
      // cap.
      const y = height - 0.95 - (index % 2) * 0.16;
      return [
        cord(shop, metal, x, z, y + 0.3, height),
        mesh(pole(0.11, 0.27, 0.14, 6), glow, [x, y, z]),
        mesh(pole(0.16, 0.1, 0.02, 6), metal, [x, y + 0.27, z]),
        mesh(pole(0.1, 0.03, 0.12, 6), metal, [x, y - 0.02, z]),
      ];
    }),
  globes: (shop, metal, glow, height, width, depth) =>
    spread(width, depth).flatMap(([x, z], index) => {
      const y = height - 0.7 - (index % 2) * 0.2;
      return [cord(shop, metal, x, z, y, height), shop.mesh(shop.ball(0.17, 14), glow, [x, y, z])];
    }),
  /** A single one, as large as the moon over the roofs, in the corner where it stands in nobody's view. */
  moon: (shop, metal, glow, height, width, depth) => [
    cord(shop, metal, -width * 0.36, -depth * 0.3, height - 0.3, height),
    shop.mesh(shop.ball(0.52, 20), glow, [-width * 0.36, height - 0.8, -depth * 0.3]),
  ],
  // The length of 3.4 is fixed whatever the depth of the room, and the cords at 1.4 either way
  // belong to it.
  tubes: (shop, metal, glow, height, width) =>
    [-1, 1].flatMap((side) => [
      shop.mesh(shop.brick(0.07, 0.05, 3.4), glow, [side * width * 0.2, height - 0.42, 0]),
      ...[-1.4, 1.4].map((z) => cord(shop, metal, side * width * 0.2, z, height - 0.38, height)),
    ]),
  strings: ({ mesh, ball, tube }, metal, glow, height, width, depth) =>
    STRINGS.flatMap((row) => {
      // Nine points across 94 per cent of the width, sagging by half a metre: under a ceiling of 3
      // from 2.8 at the ends to 2.3 in the middle.
      const line = Array.from({ length: 9 }, (_, index): Point => {
        const share = index / 8;
        return [(share - 0.5) * width * 0.94, height - 0.2 - Math.sin(share * Math.PI) * 0.5, row * depth];
      });
      // The cord is led through five of the points; bulbs hang 0.08 below the seven inner ones,
      // and the two ends stay bare.
      return [
        mesh(
          tube(
            [0, 2, 4, 6, 8].map((at) => line[at]!),
            0.009,
            3,
          ),
          metal,
        ),
        ...line.slice(1, -1).map(([x, y, z]) => mesh(ball(0.065, 7), glow, [x, y - 0.08, z])),
      ];
    }),
};
