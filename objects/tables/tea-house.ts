/*
 * Describes a plain cedar table: data plus callbacks for a single brushed circle, two gate-shaped
 * supports and a tea set. The circle is made of many thin ribbons side by side, each with its own
 * random start, end and opacity, so the stroke comes out frayed. Both supports come from one
 * description, mirrored by sign, and the tea set stands on a tray whose thickness sets its lowest
 * level.
 */
import { css } from '../kit/canvas';
import { mix } from '../kit/model';
import { around, type Point } from '../kit/workshop';
import { timber } from './feet';
import type { TableModel } from './look';
import { type Dot, polygon } from './painting';

/** A thin board on two gates. Almost nothing, and one stroke of a brush. */
export const teaHouse: TableModel = {
  number: 17,
  name: 'Table à Thé en Cèdre Rouge',
  description: "Peu de bois, bien choisi. Le plateau sent encore le cèdre quand la main s'y pose.",
  style: 'Simple',
  complexity: '20% Maison de Thé',
  materials: ['Cèdre rouge', 'Corde de chanvre', 'Papier washi', 'Laque mate'],
  palette: { wood: 0x8f4d33, accent: 0x2c2a2e, metal: 0x9c8a63, stone: 0xa9623f, light: 0xffe7c4 },
  otherPalettes: [
    { wood: 0x7a3420, accent: 0xffd9a0, metal: 0xc09040, stone: 0x8a3a26, light: 0xffe7c4 },
    { wood: 0x4a4c4c, accent: 0xe4e8e4, metal: 0x9aa4a0, stone: 0x565a58, light: 0xf0f4f0 },
  ],
  top: 'soft',
  width: 1.8,
  depth: 1.1,
  cover: 'wood',
  unsewn: true,
  rim: 'slim',

  inlay(ink, { y, palette, random }) {
    // A circle in one breath: full of ink at first, dry at the end.
    const radius = y * 0.72;
    ink.fillStyle = css(palette.accent);
    for (let hair = 0; hair < 26; hair++) {
      const offset = (hair / 25 - 0.5) * y * 0.2;
      // Ends lie between 5.2 and 6.05 radians and starts between 0.15 and 0.27, so no hair closes
      // the circle.
      const end = 5.2 + random() * 0.85;
      const start = 0.15 + random() * 0.12;
      const at = (angle: number, side: number): Dot => {
        // The hairs are drawn together at both ends of the stroke: the spread is 0.61 at angle
        // 0.2, full from 1.5 to about 4.7, and down to 0.41 at 6.05.
        const press = Math.min(1, 0.55 + angle * 0.3, 0.3 + (6.3 - angle) * 0.45);
        const reach = radius + offset * press + side * 0.0035 + Math.sin(angle) * 0.012;
        return [Math.sin(angle + 2.6) * reach, -Math.cos(angle + 2.6) * reach];
      };
      ink.globalAlpha = 0.55 + random() * 0.4;
      const steps = Array.from({ length: 60 }, (_, index) => start + (index / 59) * (end - start));
      // Out along one side of the hair, back along the other. reverse() changes steps in place,
      // which works because the first map has already run; with the two halves swapped, both would
      // run the same way and the ribbon would twist.
      polygon(
        ink,
        [...steps.map((angle) => at(angle, -1)), ...steps.reverse().map((angle) => at(angle, 1))],
        true,
      );
    }
  },

  feet(shop, { width, depth }, palette, height) {
    const { mesh, bar, tube, paint, pole } = shop;
    const cedar = timber(shop, palette);
    const black = paint(palette.accent, { rough: 0.6 });
    const hemp = paint(palette.metal, { rough: 0.9 });
    return {
      parts: [-1, 1].flatMap((side) => {
        const x = side * width * 0.31;
        const z = depth * 0.27;
        // The square bends the beam upwards: its ends rise by 1.55 ** 2 * 0.012 = 0.029, and their
        // centre line stops 0.006 below height.
        const lintel: Point[] = [-1.55, -0.8, 0, 0.8, 1.55].map((share) => [
          x,
          height - 0.035 + share ** 2 * 0.012,
          z * share,
        ]);
        // The posts lean inwards from 1.14 to 0.94 of z, and the black shoes follow that lean over
        // the lowest 0.07. Three rope rings, 9 mm tall and 12 mm apart, wrap each post where the
        // lower beam crosses.
        return [
          mesh(tube(lintel, 0.026, 7), cedar),
          bar(cedar, [x, height - 0.15, -z * 1.25], [x, height - 0.15, z * 1.25], 0.015),
          ...[-1, 1].flatMap((front) => [
            bar(cedar, [x, 0.05, front * z * 1.14], [x, height - 0.03, front * z * 0.94], 0.022),
            bar(black, [x, 0, front * z * 1.155], [x, 0.07, front * z * 1.135], 0.028),
            ...[0, 1, 2].map((turn) =>
              mesh(pole(0.029, 0.009, 0.029, 10), hemp, [x, height - 0.14 - turn * 0.012, front * z * 0.98]),
            ),
          ]),
        ];
      }),
    };
  },

  pieces({ mesh, turned, tube, pole, paint, ball }, { accent, light, wood }) {
    const iron = paint(mix(accent, 0xffffff, 0.06), { rough: 0.5 });
    const clay = paint(light, { rough: 0.6, bothSides: true });
    const tea = paint(0x8fae4a, { rough: 0.4 });
    const pot = turned([
      [0.036, 0],
      [0.07, 0.03],
      [0.062, 0.062],
      [0.03, 0.08],
    ]);
    return {
      parts: [
        mesh(pole(0.135, 0.01, 0.14, 28), paint(wood, { rough: 0.6 })),
        mesh(pot, iron, [0, 0.01, -0.03]),
        mesh(pole(0.031, 0.006), iron, [0, 0.088, -0.03]),
        mesh(ball(0.01, 8), iron, [0, 0.1, -0.03]),
        mesh(
          tube(
            [
              [0.055, 0.045, -0.03],
              [0.085, 0.06, -0.03],
              [0.1, 0.085, -0.03],
            ],
            0.012,
            7,
            0.007,
          ),
          iron,
        ),
        mesh(
          tube(
            [
              [-0.05, 0.08, -0.03],
              [-0.045, 0.14, -0.03],
              [0, 0.16, -0.03],
              [0.045, 0.14, -0.03],
              [0.05, 0.08, -0.03],
            ],
            0.005,
            6,
          ),
          iron,
        ),
        ...around(2, (_, index) => {
          // Only the index of around is used: the cups stand at -0.05 and 0.05. The tea reaches
          // 0.038, which is 6 mm under the rim at 0.044.
          const x = index * 0.1 - 0.05;
          return [
            mesh(
              turned([
                [0.014, 0],
                [0.028, 0.012],
                [0.032, 0.034],
              ]),
              clay,
              [x, 0.01, 0.075],
            ),
            mesh(pole(0.028, 0.002), tea, [x, 0.036, 0.075]),
          ];
        }).flat(),
      ],
    };
  },
};
