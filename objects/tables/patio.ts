/*
 * Describes one table as data plus drawing callbacks: the picture painted on its cover, the iron
 * frame under it and the bowl that stands on it. The picture works in metres around the middle of
 * the top and is laid down in order, a grid of tiles first and the sun over it. Frame and bowl
 * return lists of parts, built with the shop they are handed, and nothing is kept between calls.
 */
import { css } from '../kit/canvas';
import { mix } from '../kit/model';
import { around, type Point } from '../kit/workshop';
import { leaf } from './leaf';
import type { TableModel } from './look';
import { circle, lozenge, polygon, star, turning } from './painting';

const TILE = 0.17;

/** Painted tiles around warm clay, and a bowl of lemons. */
export const patio: TableModel = {
  number: 16,
  name: 'Table de Patio en Terre Cuite',
  description:
    'Des carreaux peints à la main, et le soleil qui reste dans la terre longtemps après le dîner.',
  style: 'Simple',
  complexity: '25% Méditerranée',
  materials: ['Carreaux de terre cuite', 'Fer patiné', 'Émail bleu', 'Enduit à la chaux'],
  palette: { wood: 0xb2542f, accent: 0x2f6fa8, metal: 0x4d4a45, stone: 0xc9764a, light: 0xfff2d0 },
  otherPalettes: [
    { wood: 0xa83a24, accent: 0xe08a2c, metal: 0x4a2f28, stone: 0xc05a38, light: 0xffecc8 },
    { wood: 0x4f7f86, accent: 0x2b4f9a, metal: 0x4a5258, stone: 0x7fa0a0, light: 0xf4f8f4 },
  ],
  top: 'rectangle',
  width: 1.84,
  depth: 1.3,
  cover: 'marble',
  unsewn: true,
  rim: 'band',
  lacquered: true,

  inlay(ink, { x, y, palette, random }) {
    // Whole tiles have to fill the area, so the nominal size is rounded to a count and each tile
    // stretched to suit. With the band rim x is 0.86, and 1.72 / 0.17 = 10.1 gives 10 columns of
    // 0.172.
    const [columns, rows] = [Math.round((x * 2) / TILE), Math.round((y * 2) / TILE)];
    const [wide, tall] = [(x * 2) / columns, (y * 2) / rows];
    // The ink arrives at 0.75 opacity, which would thin the colours below.
    ink.globalAlpha = 1;
    for (let row = 0; row < rows; row++)
      for (let column = 0; column < columns; column++) {
        ink.save();
        ink.translate(-x + (column + 0.5) * wide, -y + (row + 0.5) * tall);
        const border = row === 0 || column === 0 || row === rows - 1 || column === columns - 1;
        ink.fillStyle = css(
          border ? palette.light : mix(palette.wood, 0xf0b080, random() * 0.4),
          border ? 1 : 0.55,
        );
        // Filling 94 percent of the cell leaves joints where the marble shows; the inner tiles, at
        // 0.55, let it through as well.
        ink.fillRect(-wide * 0.47, -tall * 0.47, wide * 0.94, tall * 0.94);
        if (border) {
          ink.beginPath();
          ink.rect(-wide * 0.47, -tall * 0.47, wide * 0.94, tall * 0.94);
          // The small discs are centred on the tile's corners and would spill over the joints
          // without this clip. The restore at the end of the loop lifts it again.
          ink.clip();
          ink.fillStyle = css(palette.accent);
          polygon(ink, star(4, wide * 0.46, 0.42), true);
          turning(ink, 4, () => circle(ink, wide * 0.16, [wide / 2, wide / 2], true));
          ink.fillStyle = css(0xf2b632);
          lozenge(ink, wide * 0.1, wide * 0.1, true);
        }
        ink.restore();
      }
    // The sun in the middle keeps the dinner's warmth.
    ink.fillStyle = css(0xf2b632, 0.85);
    // The hollows lie at 0.56 * 0.66 = 0.37 of y, just outside the clay disc of 0.34, so a closed
    // ring of yellow stays visible around it.
    polygon(ink, star(16, y * 0.56, 0.66), true);
    ink.fillStyle = css(palette.wood);
    circle(ink, y * 0.34, [0, 0], true);
    ink.fillStyle = css(0xe89a35);
    circle(ink, y * 0.29, [0, 0], true);
  },

  feet(shop, { width, depth }, palette, height) {
    const { mesh, tube, bar, paint, ring } = shop;
    const iron = paint(palette.metal, { rough: 0.55, metal: 0.35 });
    const [x, z] = [width * 0.4, depth * 0.36];
    /** An S of wrought iron: one half is the other, turned over. */
    const scroll = (side: number, at: number): Point[] => {
      // Eleven points wind inwards for 7.8 radians, about one and a quarter turns, while the
      // radius shrinks from 0.1 to 0.029.
      const half = Array.from({ length: 11 }, (_, index): [number, number] => {
        const [angle, reach] = [Math.PI * 1.1 - index * 0.78, 0.1 * (1 - index / 14)];
        return [0.1 + Math.cos(angle) * reach, 0.165 + Math.sin(angle) * reach];
      });
      // The negated half is reversed so that the two outer ends meet in the middle, near (-0.005,
      // -0.134) and (0.005, 0.134). Unreversed, the tube would jump out of the heart of one curl
      // to the start of the other.
      const whole = [...half.map(([across, up]) => [-across, -up] as const).reverse(), ...half];
      return whole.map(([across, up]) => [side * (0.37 + across), 0.425 + up, at]);
    };
    return {
      parts: [-1, 1].flatMap((front) => {
        // The same sign serves twice: it picks the long side for rails, legs and scroll, and the
        // short side for the last bar.
        const at = z * front;
        return [
          bar(iron, [-x, height - 0.03, at], [x, height - 0.03, at], 0.014),
          bar(iron, [-x, 0.14, at], [x, 0.14, at], 0.012),
          ...[-1, 1].flatMap((side) => [
            mesh(
              tube(
                [
                  [side * x * 1.08, 0.015, at * 1.08],
                  [side * x * 0.98, 0.14, at],
                  [side * x, height, at],
                ],
                0.02,
                6,
                0.02,
                8,
              ),
              iron,
            ),
            mesh(tube(scroll(side, at), 0.011, 5, 0.011, 46), iron),
          ]),
          mesh(ring(0.15, 0.011), iron, [0, 0.302, at]),
          bar(iron, [front * x, 0.14, -z], [front * x, 0.14, z], 0.012),
        ];
      }),
    };
  },

  pieces(shop, { accent, light }) {
    const { mesh, turned, paint, ball, ring } = shop;
    const glaze = paint(accent, { rough: 0.3, bothSides: true });
    const lemon = paint(0xf6cf2e, { rough: 0.45 });
    const green = paint(0x3f8a3f, { rough: 0.7 });
    const fruit = ball(0.034, 10).scale(1.3, 1, 1);
    return {
      parts: [
        mesh(
          turned([
            [0.045, 0],
            [0.06, 0.012],
            [0.11, 0.045],
            [0.13, 0.072],
          ]),
          glaze,
        ),
        mesh(ring(0.13, 0.006), paint(light, { rough: 0.4 }), [0, 0.072, 0], [Math.PI / 2, 0, 0]),
        ...around(5, (angle, index) =>
          mesh(
            fruit,
            lemon,
            [Math.sin(angle) * 0.064, 0.068, Math.cos(angle) * 0.064],
            [0, index * 1.7, 0.2],
          ),
        ),
        mesh(fruit, lemon, [0, 0.108, 0], [0, 0.5, 0.3]),
        ...[0.4, 2.2, 4].map((angle) =>
          mesh(
            leaf(shop, 0.08),
            green,
            [Math.sin(angle) * 0.04, 0.11, Math.cos(angle) * 0.04],
            [1.1, angle, 0],
          ),
        ),
      ],
    };
  },
};
