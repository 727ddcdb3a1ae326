import type { Material, Object3D } from 'three';
import { around, type Point, type Workshop } from '../kit/workshop';
import type { RoomLook } from './models';

/** Hung from a ceiling of this height over a floor of this size. */
type Lamps = (
  shop: Workshop,
  metal: Material,
  glow: Material,
  height: number,
  width: number,
  depth: number,
) => Object3D[];

const spread = (width: number, depth: number): [number, number][] => [
  [-width * 0.28, -depth * 0.16],
  [width * 0.28, -depth * 0.16],
  [-width * 0.28, depth * 0.22],
  [width * 0.28, depth * 0.22],
];

export const LAMPS: Record<RoomLook['lamps'], Lamps> = {
  chandelier: ({ mesh, ring, ball, bar, tube }, metal, glow, height) => [
    bar(metal, [0, height, 0], [0, height - 0.75, 0], 0.018),
    mesh(ring(0.62, 0.022), metal, [0, height - 0.75, 0], [Math.PI / 2, 0, 0]),
    mesh(ball(0.09), metal, [0, height - 0.8, 0]),
    ...around(8, (angle) => {
      const at = (reach: number, y: number): Point => [
        Math.sin(angle) * reach,
        height + y,
        Math.cos(angle) * reach,
      ];
      return [
        mesh(tube([at(0.03, -0.8), at(0.34, -0.92), at(0.62, -0.75)], 0.013), metal),
        mesh(ball(0.045, 12).scale(1, 1.8, 1), glow, at(0.62, -0.63)),
      ];
    }).flat(),
  ],
  lanterns: ({ mesh, pole, bar, ring }, metal, glow, height, width, depth) =>
    spread(width, depth).flatMap(([x, z], index) => {
      const y = height - 0.95 - (index % 2) * 0.16;
      return [
        bar(metal, [x, height, z], [x, y + 0.3, z], 0.008),
        mesh(pole(0.11, 0.27, 0.14, 6), glow, [x, y, z]),
        mesh(pole(0.16, 0.1, 0.02, 6), metal, [x, y + 0.27, z]),
        mesh(ring(0.12, 0.016), metal, [x, y, z], [Math.PI / 2, 0, 0]),
      ];
    }),
  globes: ({ mesh, ball, bar }, metal, glow, height, width, depth) =>
    spread(width, depth).flatMap(([x, z], index) => {
      const y = height - 0.7 - (index % 2) * 0.2;
      return [bar(metal, [x, height, z], [x, y, z], 0.008), mesh(ball(0.17), glow, [x, y, z])];
    }),
  tubes: ({ mesh, block, bar }, metal, glow, height, width) =>
    [-1, 1].flatMap((side) => [
      mesh(block(0.07, 0.05, 3.4, 0.02), glow, [side * width * 0.2, height - 0.42, 0]),
      ...[-1.4, 1.4].map((z) =>
        bar(metal, [side * width * 0.2, height, z], [side * width * 0.2, height - 0.38, z], 0.006),
      ),
    ]),
  strings: ({ mesh, ball, tube }, metal, glow, height, width, depth) =>
    [-0.3, 0.02, 0.34].flatMap((row) => {
      const line = Array.from({ length: 9 }, (_, index): Point => {
        const share = index / 8;
        return [(share - 0.5) * width * 0.94, height - 0.2 - Math.sin(share * Math.PI) * 0.5, row * depth];
      });
      return [
        mesh(tube(line, 0.009), metal),
        ...line.slice(1, -1).map(([x, y, z]) => mesh(ball(0.065, 14), glow, [x, y - 0.08, z])),
      ];
    }),
};
