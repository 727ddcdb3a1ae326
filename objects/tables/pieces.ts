import type { Object3D } from 'three';
import type { Palette } from '../kit/model';
import { around, type Point, type Workshop } from '../kit/workshop';

/** Small things that stand on a table, built around the origin; what turns is named with its speed. */
export interface Setting {
  parts: Object3D[];
  turning?: [Object3D, number][];
}

export type Pieces = (shop: Workshop, palette: Palette) => Setting;

/** A folded leaf that grows upwards; thin, but seen from both sides. */
export const leaf = ({ THREE }: Workshop, length: number) =>
  new THREE.OctahedronGeometry(1, 0)
    .scale(length * 0.2, length / 2, length * 0.04)
    .translate(0, length / 2, 0);

export const PIECES = {
  cards(shop, { accent, light, stone }) {
    const { mesh, block, paint, pole } = shop;
    const paper = paint(0xfff8e8, { rough: 0.7 });
    const back = paint(accent, { rough: 0.7 });
    const card = block(0.064, 0.0016, 0.089, 0.0008);
    return {
      parts: [
        mesh(block(0.064, 0.022, 0.089, 0.003), paper, [0, 0, 0], [0, 0.2, 0]),
        mesh(card, back, [0, 0.0222, 0], [0, 0.2, 0]),
        ...[-0.5, -0.25, 0, 0.25, 0.5].map((turn, index) =>
          mesh(
            card,
            paper,
            [0.16 + Math.sin(-turn) * 0.06, index * 0.0015, 0.02 - Math.cos(turn) * 0.06],
            [0, turn, 0],
          ),
        ),
        ...[accent, light, stone, accent].flatMap((colour, stack) =>
          Array.from({ length: 3 + ((stack * 2) % 4) }, (_, index) =>
            mesh(pole(0.02, 0.006), paint(colour, { rough: 0.5 }), [
              -0.1 - (stack % 2) * 0.046,
              index * 0.0068,
              0.05 - Math.floor(stack / 2) * 0.05,
            ]),
          ),
        ),
      ],
    };
  },

  candles(shop, { metal }) {
    const { mesh, turned, pole, ball, paint } = shop;
    const brass = paint(metal, { rough: 0.3, metal: 0.85 });
    const wax = paint(0xfff1d6, { rough: 0.6 });
    const flame = paint(0xffb347, { glow: 2.4 });
    return {
      parts: [0, 1, 2].flatMap((index) => {
        const at = (y: number): Point => [(index - 1) * 0.09, y, index === 1 ? -0.03 : 0.03];
        const rise = index === 1 ? 0.12 : 0.07;
        const holder = turned([
          [0.036, 0],
          [0.03, 0.012],
          [0.008, 0.03],
          [0.008, rise],
          [0.022, rise + 0.012],
        ]);
        return [
          mesh(holder, brass, at(0)),
          mesh(pole(0.011, 0.11), wax, at(rise + 0.012)),
          mesh(ball(0.009).scale(1, 2, 1), flame, at(rise + 0.142)),
        ];
      }),
    };
  },

  tea(shop, { metal, accent }) {
    const { mesh, turned, tube, pole, paint, ball, ring } = shop;
    const silver = paint(metal, { rough: 0.25, metal: 0.85 });
    const glass = paint(accent, { rough: 0.15 });
    const pot = turned([
      [0.035, 0],
      [0.056, 0.03],
      [0.05, 0.07],
      [0.026, 0.1],
      [0.03, 0.11],
    ]);
    return {
      parts: [
        mesh(pole(0.15, 0.008, 0.155, 40), silver),
        mesh(pot, silver, [0, 0.008, -0.03]),
        mesh(ball(0.012), silver, [0, 0.128, -0.03]),
        mesh(
          tube(
            [
              [0.045, 0.04, -0.03],
              [0.075, 0.06, -0.03],
              [0.085, 0.1, -0.03],
              [0.1, 0.112, -0.03],
            ],
            0.007,
          ),
          silver,
        ),
        mesh(ring(0.03, 0.006, Math.PI), silver, [-0.05, 0.06, -0.03], [0, 0, Math.PI / 2]),
        ...[-0.07, 0, 0.07].map((x) => mesh(pole(0.014, 0.045, 0.019), glass, [x, 0.008, 0.07])),
      ],
    };
  },

  vase(shop, { accent, light }) {
    const { mesh, turned, paint, bar, random } = shop;
    const glaze = paint(accent, { rough: 0.3 });
    const green = paint(0x3f8a5a, { rough: 0.7 });
    const bloom = paint(light, { rough: 0.8 });
    return {
      parts: [
        mesh(
          turned([
            [0.03, 0],
            [0.055, 0.04],
            [0.045, 0.09],
            [0.018, 0.13],
            [0.024, 0.15],
          ]),
          glaze,
        ),
        ...around(5, (angle) => {
          const lean = 0.05 + random() * 0.05;
          const top: Point = [Math.sin(angle) * lean, 0.28 + random() * 0.08, Math.cos(angle) * lean];
          return [
            bar(green, [0, 0.12, 0], top, 0.0025),
            mesh(leaf(shop, 0.11), green, [top[0] * 0.5, 0.19, top[2] * 0.5], [0.7, angle, 0]),
            mesh(shop.ball(0.018, 10), bloom, top),
          ];
        }).flat(),
      ],
    };
  },

  books(shop, { accent, stone, metal }) {
    const { mesh, block, paint, turned } = shop;
    const pages = paint(0xfff1d6, { rough: 0.9 });
    return {
      parts: [
        ...[accent, stone, metal].flatMap((colour, index) => {
          const turn: Point = [0, 0.2 - index * 0.24, 0];
          return [
            mesh(
              block(0.2 - index * 0.02, 0.03, 0.14, 0.004),
              paint(colour, { rough: 0.7 }),
              [0, index * 0.031, 0],
              turn,
            ),
            mesh(
              block(0.194 - index * 0.02, 0.021, 0.146, 0.002),
              pages,
              [0, index * 0.031 + 0.0045, 0],
              turn,
            ),
          ];
        }),
        mesh(
          turned([
            [0.018, 0],
            [0.03, 0.02],
            [0.032, 0.05],
          ]),
          paint(0xfff8e8, { rough: 0.3, bothSides: true }),
          [0, 0.093, 0],
        ),
      ],
    };
  },
} satisfies Record<string, Pieces>;
