import type { Object3D } from 'three';
import type { Palette } from '../kit/model';
import { cloth, wood } from '../kit/surfaces';
import { around, type Point, type Workshop } from '../kit/workshop';
import type { TableLook } from './models';

export interface Footing {
  parts: Object3D[];
  /** Parts that turn while the table is looked at, in radians a second. */
  turning?: [Object3D, number][];
}

export type Feet = (shop: Workshop, look: TableLook, palette: Palette, height: number) => Footing;

/** Where four feet stand under a top of this outline. */
export const stance = ({ top, width, depth }: TableLook, inset = 0.13): [x: number, z: number][] =>
  top === 'rectangle'
    ? [
        [1, 1],
        [1, -1],
        [-1, -1],
        [-1, 1],
      ].map(([x, z]) => [x! * (width / 2 - inset), z! * (depth / 2 - inset)])
    : around(4, (angle) => [Math.sin(angle) * width * 0.34, Math.cos(angle) * depth * 0.34], Math.PI / 4);

export const timber = ({ paint }: Workshop, { wood: colour }: Palette) =>
  paint(colour, { rough: 0.5, surface: wood });
export const metal = ({ paint }: Workshop, { metal: colour }: Palette) =>
  paint(colour, { rough: 0.36, metal: 0.8 });

export const FEET = {
  roots(shop, { width, depth }, palette, height) {
    const { mesh, tube, paint, THREE, random } = shop;
    const bark = timber(shop, palette);
    const parts: Object3D[] = around(6, (angle) => {
      const at = (reach: number, turn: number, y: number): Point => [
        Math.sin(angle + turn) * reach * width,
        y,
        Math.cos(angle + turn) * reach * depth,
      ];
      const sway = 0.5 + random() * 0.35;
      return mesh(
        tube(
          [
            at(0.36, -0.3, 0.03),
            at(0.25, 0, 0.07),
            at(0.13, sway, 0.3),
            at(0.17, sway * 1.7, 0.5),
            at(0.34, 1.5, height),
          ],
          0.036,
        ),
        bark,
      );
    });
    const gem = mesh(
      new THREE.OctahedronGeometry(0.12, 0).scale(0.8, 1.3, 0.8),
      paint(palette.accent, { rough: 0.1, glow: 0.45 }),
      [0, 0.34, 0],
    );
    return { parts: [...parts, gem], turning: [[gem, 0.5]] };
  },

  column(shop, { width, depth }, palette, height) {
    const { mesh, turned, tube, ball } = shop;
    const brass = metal(shop, palette);
    const body = timber(shop, palette);
    const shaft = turned([
      ...([
        [0.16, 0.08],
        [0.17, 0.13],
        [0.07, 0.2],
        [0.065, 0.34],
        [0.1, 0.42],
      ] as [number, number][]),
      ...([
        [0.06, 0.5],
        [0.07, height - 0.06],
        [0.2, height - 0.01],
      ] as [number, number][]),
    ]);
    const claws = around(
      4,
      (angle) => {
        const at = (reach: number, y: number): Point => [
          Math.sin(angle) * reach * width,
          y,
          Math.cos(angle) * reach * depth,
        ];
        return [
          mesh(tube([at(0.04, 0.2), at(0.12, 0.19), at(0.22, 0.08), at(0.3, 0.045)], 0.034), body),
          mesh(ball(0.043), brass, at(0.31, 0.043)),
        ];
      },
      Math.PI / 4,
    );
    const collar = mesh(shop.ring(0.1, 0.014), brass, [0, 0.42, 0], [Math.PI / 2, 0, 0]);
    return { parts: [mesh(shaft, body), collar, ...claws.flat()] };
  },

  legs(shop, look, palette, height) {
    const { bar, mesh, block } = shop;
    const body = timber(shop, palette);
    const feet = stance(look);
    const [x, z] = feet[0]!;
    const apron = (width: number, depth: number, at: Point) =>
      mesh(block(width, 0.07, depth, 0.006), body, at);
    const rectangle = look.top === 'rectangle';
    return {
      parts: [
        ...feet.flatMap(([fx, fz]) => [
          bar(body, [fx * 1.07, 0.02, fz * 1.07], [fx, height, fz], 0.019, 0.036),
          bar(
            metal(shop, palette),
            [fx * 1.072, 0, fz * 1.072],
            [fx * 1.064, 0.07, fz * 1.064],
            0.0205,
            0.022,
          ),
        ]),
        ...(rectangle
          ? [-1, 1].flatMap((side) => [
              apron(x * 2, 0.022, [0, height - 0.075, z * side]),
              apron(0.022, Math.abs(z) * 2, [x * side, height - 0.075, 0]),
            ])
          : []),
      ],
    };
  },

  trestles(shop, { width, depth }, palette, height) {
    const { bar, mesh, block } = shop;
    const body = timber(shop, palette);
    const iron = metal(shop, palette);
    const z = depth * 0.36;
    return {
      parts: [-1, 1].flatMap((side) => {
        const x = side * width * 0.31;
        return [
          ...[-1, 1].flatMap((front) => [
            bar(body, [x - 0.1, 0, z * front * 1.1], [x, height - 0.03, z * front * 0.72], 0.022),
            bar(body, [x + 0.1, 0, z * front * 1.1], [x, height - 0.03, z * front * 0.72], 0.022),
            bar(iron, [x - 0.062, 0.28, z * front], [x + 0.062, 0.28, z * front], 0.008),
          ]),
          mesh(block(0.07, 0.06, depth * 0.84, 0.008), body, [x, height - 0.06, 0]),
          bar(body, [x, 0.3, -z], [x, 0.3, z], 0.014),
        ];
      }),
    };
  },

  cross(shop, { width, depth }, palette, height) {
    const { bar, mesh, block, pole, slab, rounded } = shop;
    const iron = metal(shop, palette);
    const body = timber(shop, palette);
    const [x, z] = [width * 0.3, depth * 0.3];
    return {
      parts: [
        ...[-1, 1].flatMap((side) => [
          bar(iron, [side * x, 0.03, z], [-side * x * 0.85, height, -z * 0.85], 0.024),
          bar(iron, [side * x, 0.03, -z], [-side * x * 0.85, height, z * 0.85], 0.024),
        ]),
        mesh(pole(0.11, 0.05), body, [0, height / 2 - 0.01, 0]),
        ...[-1, 1].map((side) => mesh(block(0.07, 0.035, z * 2.4, 0.01), body, [side * x, 0, 0])),
        mesh(slab(rounded(x * 1.9, z * 1.9, 0.06), 0.03), body, [0, height - 0.03, 0]),
      ],
    };
  },

  arcade(shop, look, palette, height) {
    const { mesh, paint, THREE, metric } = shop;
    const body = timber(shop, palette);
    const lining = paint(palette.accent, { rough: 0.9, surface: cloth });
    const sides = look.top === 'rectangle' ? 4 : 8;
    const [x, z] = [look.width * 0.36, look.depth * 0.36];
    const panel = (length: number) => {
      const shape = new THREE.Shape();
      shape
        .moveTo(-length / 2, 0)
        .lineTo(length / 2, 0)
        .lineTo(length / 2, height - 0.02)
        .lineTo(-length / 2, height - 0.02);
      const arches = Math.max(1, Math.round(length / 0.42));
      const bay = length / arches;
      for (let index = 0; index < arches; index++) {
        const middle = -length / 2 + bay * (index + 0.5);
        const half = bay / 2 - 0.05;
        const hole = new THREE.Path();
        hole.moveTo(middle - half, 0.07);
        hole.lineTo(middle + half, 0.07);
        hole.lineTo(middle + half, height * 0.5);
        hole.quadraticCurveTo(middle + half, height * 0.72, middle, height * 0.84);
        hole.quadraticCurveTo(middle - half, height * 0.72, middle - half, height * 0.5);
        shape.holes.push(hole);
      }
      return metric(
        new THREE.ExtrudeGeometry(shape, {
          depth: 0.026,
          bevelThickness: 0.005,
          bevelSize: 0.005,
          bevelSegments: 2,
        }),
      );
    };
    const walls = around(
      sides,
      (angle) => {
        const [reachX, reachZ] = [Math.sin(angle) * x, Math.cos(angle) * z];
        const length =
          sides === 4
            ? 2 * (Math.abs(Math.cos(angle)) * x + Math.abs(Math.sin(angle)) * z)
            : 2 * x * Math.tan(Math.PI / 8);
        return mesh(panel(length), body, [reachX, 0, reachZ], [0, angle, 0]);
      },
      0,
    );
    const core =
      sides === 4
        ? shop.block(x * 1.1, height - 0.02, z * 0.9)
        : shop.pole(x * 0.55, height - 0.02, x * 0.55, 8);
    return { parts: [...walls, mesh(core, lining)] };
  },
} satisfies Record<string, Feet>;
