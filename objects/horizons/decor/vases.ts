/*
 * Builds vases as lists of meshes, each vessel being an outline handed to `turned`. `size` works
 * differently in each builder: it moves only the branches of the first, whose pot stays 0.43 high;
 * it stretches the second upright while its radii stay fixed; and it sets the heights of the three
 * bottles in the last. The first two use the shared materials, while the last mixes its glass from
 * the palette.
 */
import type { Material } from 'three';
import type { Point, Workshop } from '../../kit/workshop';
import type { Decor } from './recipe';

/**
 * Scatters four blossoms around each point, at most 0.045 away on each axis. Each blossom draws
 * four random numbers, so adding a point shifts the sequence for whatever is drawn afterwards.
 */
const petals = ({ mesh, ball, random }: Workshop, material: Material, ends: Point[]) =>
  ends.flatMap(([x, y, z]) =>
    Array.from({ length: 4 }, () =>
      mesh(ball(0.018 + random() * 0.016, 6), material, [
        x + (random() - 0.5) * 0.09,
        y + (random() - 0.5) * 0.09,
        z + (random() - 0.5) * 0.09,
      ]),
    ),
  );

export const VASES: Decor[] = [
  (shop, { body, timber, accent, metal }, _palette, size) => {
    const { mesh, turned, tube, ring } = shop;
    // Here y is a share of `size`, while x and z are plain distances: at a size of 0.95 the second
    // tip ends at 0.893.
    const ends = (
      [
        [-0.26, 1, 0.04],
        [0.2, 0.94, -0.06],
        [0.04, 0.78, 0.12],
        [-0.1, 0.7, -0.1],
        [0.32, 0.74, 0.08],
      ] as const
    ).map(([x, y, z]): Point => [x, y * size, z]);
    return [
      mesh(
        turned([
          [0.075, 0],
          [0.15, 0.12],
          [0.13, 0.26],
          [0.045, 0.38],
          [0.062, 0.43],
        ]),
        body,
      ),
      mesh(ring(0.148, 0.007), metal, [0, 0.14, 0], [Math.PI / 2, 0, 0]),
      ...ends.map(([x, y, z]) =>
        mesh(
          tube(
            [
              [0, 0.36, 0],
              [x * 0.2, y * 0.62, z * 0.3],
              [x, y, z],
            ],
            0.007,
          ),
          timber,
        ),
      ),
      ...petals(shop, accent, ends),
      ...petals(
        shop,
        accent,
        ends.map(([x, y, z]): Point => [x * 0.6, y * 0.84, z * 0.6]),
      ),
    ];
  },
  ({ mesh, turned, tube, ring, pole }, { body, accent, metal }, _palette, size) => [
    mesh(
      turned([
        [0.05, 0.02],
        [0.12, size * 0.2],
        [0.2, size * 0.5],
        [0.15, size * 0.72],
        [0.062, size * 0.85],
        [0.085, size],
      ]),
      body,
    ),
    mesh(pole(0.12, 0.03, 0.1, 30), metal),
    ...[0.36, 0.62].map((share) =>
      mesh(ring(share < 0.5 ? 0.172 : 0.187, 0.009), accent, [0, size * share, 0], [Math.PI / 2, 0, 0]),
    ),
    ...[-1, 1].map((side) =>
      mesh(
        tube(
          [
            [side * 0.075, size * 0.93, 0],
            [side * 0.2, size * 0.92, 0],
            [side * 0.22, size * 0.78, 0],
            [side * 0.15, size * 0.68, 0],
          ],
          0.016,
        ),
        body,
      ),
    ),
  ],
  ({ mesh, turned, paint, slab, rounded }, { timber }, { accent, metal, stone }, size) => [
    mesh(slab(rounded(0.62, 0.28, 0.12), 0.03), timber),
    ...[accent, metal, stone].map((colour, index) => {
      const tall = size * [0.72, 1, 0.6][index]!;
      const wide = [0.085, 0.07, 0.1][index]!;
      const glass = paint(colour, { rough: 0.08, coat: 1 });
      // The outline stops 0.03 short of `tall` and the tray lifts the bottle by 0.03, so the
      // middle bottle ends exactly at `size`. Steps of 0.19 keep neighbours apart, since the
      // widest pair needs 0.07 + 0.1 = 0.17.
      return mesh(
        turned([
          [wide * 0.7, 0],
          [wide, tall * 0.25],
          [wide * 0.8, tall * 0.5],
          [0.02, tall * 0.72],
          [0.03, tall - 0.03],
        ]),
        glass,
        [(index - 1) * 0.19, 0.03, 0],
      );
    }),
  ],
];
