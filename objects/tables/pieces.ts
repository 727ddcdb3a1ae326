import type { Object3D } from 'three';
import type { Palette } from '../kit/model';
import { cloth, wood } from '../kit/surfaces';
import { around, type Point, type Workshop } from '../kit/workshop';
import type { TableLook } from './models';

/** Small things that stand on a table, built around the origin; what turns is named with its speed. */
export interface Setting {
  parts: Object3D[];
  turning?: [Object3D, number][];
}

type Pieces = (shop: Workshop, palette: Palette) => Setting;

const leaf = ({ THREE }: Workshop, length: number) => {
  const shape = new THREE.Shape();
  shape.moveTo(0, 0);
  shape.quadraticCurveTo(length * 0.34, length * 0.5, 0, length);
  shape.quadraticCurveTo(-length * 0.34, length * 0.5, 0, 0);
  return new THREE.ShapeGeometry(shape, 8);
};

export const PIECES: Record<TableLook['pieces'], Pieces> = {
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
    const glass = paint(accent, { rough: 0.15, coat: 1 });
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
    const glaze = paint(accent, { rough: 0.3, coat: 0.7 });
    const green = paint(0x3f8a5a, { rough: 0.7, bothSides: true });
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
              paint(colour, { rough: 0.7, surface: cloth }),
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
          paint(0xfff8e8, { rough: 0.3, coat: 0.6, bothSides: true }),
          [0, 0.093, 0],
        ),
      ],
    };
  },

  mushrooms(shop, { light, wood: stem }) {
    const { mesh, turned, pole, paint, random } = shop;
    const cap = paint(light, { rough: 0.5, glow: 0.55 });
    const stalk = paint(stem, { rough: 0.8, surface: wood });
    return {
      parts: around(6, (angle, index) => {
        const size = 0.7 + random() * 0.9;
        const at: Point = [
          Math.sin(angle) * 0.07 * (1 + (index % 2)),
          0,
          Math.cos(angle) * 0.05 * (1 + (index % 2)),
        ];
        const hat = turned([
          [0.034 * size, 0.044 * size],
          [0.03 * size, 0.062 * size],
          [0.014 * size, 0.074 * size],
          [0, 0.077 * size],
        ]);
        return [mesh(pole(0.008 * size, 0.05 * size), stalk, at), mesh(hat, cap, at)];
      }).flat(),
    };
  },

  orrery(shop, { metal, accent, light, stone }) {
    const { mesh, ring, ball, paint, pole, part } = shop;
    const brass = paint(metal, { rough: 0.28, metal: 0.85 });
    const arms = [0.06, 0.095, 0.13].map((radius, index) => {
      const arm = part('');
      arm.position.y = 0.15;
      arm.rotation.y = index * 2.2;
      const planet = paint([accent, light, stone][index]!, { rough: 0.35, coat: 0.6 });
      arm.add(
        mesh(ring(radius, 0.0022), brass, [0, 0, 0], [Math.PI / 2, 0, 0]),
        mesh(ball(0.012 + index * 0.004), planet, [radius, 0, 0]),
      );
      return arm;
    });
    return {
      parts: [
        mesh(pole(0.05, 0.012, 0.045), brass),
        mesh(pole(0.005, 0.15), brass),
        mesh(ball(0.028), paint(0xf7b733, { glow: 0.8 }), [0, 0.15, 0]),
        ...arms,
      ],
      turning: arms.map((arm, index) => [arm, 0.7 / (index + 1)]),
    };
  },

  shells(shop, { light, accent }) {
    const { mesh, THREE, paint, ball } = shop;
    const nacre = paint(light, { rough: 0.25, coat: 1, bothSides: true });
    const pearl = paint(0xfff8e8, { rough: 0.15, coat: 1 });
    const rib = new THREE.SphereGeometry(0.05, 18, 10, 0, Math.PI * 2, 0, Math.PI / 2).scale(1, 0.55, 0.86);
    return {
      parts: [-1, 1].flatMap((side) => [
        mesh(rib, nacre, [side * 0.075, 0.002, 0], [0, side * 0.5, 0]),
        mesh(
          rib,
          paint(accent, { rough: 0.4, coat: 0.5, bothSides: true }),
          [side * 0.075, 0.03, -0.03],
          [-1.1, side * 0.5, 0],
        ),
        mesh(ball(0.012), pearl, [side * 0.06, 0.036, 0.02]),
      ]),
    };
  },

  gears(shop, { metal, accent }) {
    const { mesh, pole, paint, part, THREE } = shop;
    const wheel = (radius: number, colour: number, at: Point) => {
      const made = part('');
      const brass = paint(colour, { rough: 0.3, metal: 0.85 });
      const teeth = Math.round(radius * 220);
      made.position.set(...at);
      made.add(
        mesh(pole(radius, 0.012), brass),
        mesh(pole(radius * 0.3, 0.022), paint(0x2a1a14, { rough: 0.6 })),
        ...around(teeth, (angle) =>
          mesh(
            new THREE.BoxGeometry(0.011, 0.012, 0.016),
            brass,
            [Math.sin(angle) * radius, 0.006, Math.cos(angle) * radius],
            [0, angle, 0],
          ),
        ),
      );
      return made;
    };
    const large = wheel(0.075, metal, [0, 0, 0]);
    const small = wheel(0.045, accent, [0.128, 0, 0.02]);
    const third = wheel(0.055, metal, [-0.05, 0.014, 0.128]);
    return {
      parts: [large, small, third],
      turning: [
        [large, 0.4],
        [small, -0.66],
        [third, -0.54],
      ],
    };
  },
};
