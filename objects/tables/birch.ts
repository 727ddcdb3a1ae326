/*
 * Describes a plain four-legged table with one leg in the accent colour, a matching dot on the top
 * and two wooden birds as decoration. The dot and the odd leg are worked out separately, one on
 * the painted surface and one in the model, and agree only through their matching shares of width
 * and depth.
 */
import { css } from '../kit/canvas';
import { mix } from '../kit/model';
import type { TableModel } from './look';
import { circle } from './painting';

/** Nothing more than it needs, except that one leg went its own way. */
export const birch: TableModel = {
  number: 20,
  name: 'Table Épure en Bouleau',
  description: 'Un plateau, quatre pieds, rien de plus. Le jeu fait le reste.',
  style: 'Simple',
  complexity: '5% Essentiel',
  materials: ['Bouleau clair', 'Chants poncés', 'Vernis mat', 'Patins de feutre'],
  palette: { wood: 0xe3c593, accent: 0x17204a, metal: 0xb9b3a6, stone: 0xddc08c, light: 0xffffff },
  otherPalettes: [
    { wood: 0x9a5a34, accent: 0xf0a23a, metal: 0xb09a80, stone: 0x94552f, light: 0xfff0dc },
    { wood: 0xd8dad4, accent: 0xd8452c, metal: 0xb4bcbc, stone: 0x9fb8ae, light: 0xffffff },
  ],
  top: 'soft',
  width: 1.74,
  depth: 1.16,
  cover: 'wood',
  unsewn: true,
  rim: 'slim',

  inlay(ink, { x, y, palette }) {
    ink.globalAlpha = 0.95;
    ink.fillStyle = css(palette.accent);
    // Marks the corner where the odd leg stands: 0.66 of the half width equals the leg's 0.33 of
    // the full width. Move one and the other has to follow.
    circle(ink, 0.05, [x * 0.66, y * 0.62], true);
  },

  feet({ bar, paint, mesh, pole }, { width, depth }, palette, height) {
    const timber = paint(mix(palette.wood, 0xffffff, 0.1), { rough: 0.55 });
    const odd = paint(palette.accent, { rough: 0.5 });
    const felt = paint(palette.metal, { rough: 0.95 });
    return {
      parts: [-1, 1].flatMap((side) =>
        [-1, 1].flatMap((front) => {
          // Position at the table's top. The foot stands 1.2 times as far out, so the legs splay:
          // at the default width x goes from 0.574 to 0.689. Each leg starts at 0.012, on top of
          // its felt pad of that thickness.
          const [x, z] = [side * width * 0.33, front * depth * 0.32];
          return [
            bar(
              side > 0 && front > 0 ? odd : timber,
              [x * 1.2, 0.012, z * 1.2],
              [x, height, z],
              0.026,
              0.042,
            ),
            mesh(pole(0.028, 0.012), felt, [x * 1.2, 0, z * 1.2]),
          ];
        }),
      ),
    };
  },

  /** Two birds of turned wood, who have seen every hand. */
  pieces({ mesh, ball, pole, paint }, { accent, wood }) {
    const pale = paint(mix(wood, 0xffffff, 0.25), { rough: 0.5 });
    const oak = paint(mix(wood, 0x7a4a1c, 0.45), { rough: 0.5 });
    const ink = paint(accent, { rough: 0.4 });
    // Size scales the body and the offsets within it, but not the place x, z where the bird
    // stands.
    const bird = (
      size: number,
      [x, z]: [number, number],
      turn: number,
      body: typeof pale,
      head: typeof pale,
    ) => {
      // Steps along the direction the bird faces, so the head and beak stay in front of the body
      // at any turn.
      const at = (ahead: number, y: number): [number, number, number] => [
        x + Math.sin(turn) * ahead * size,
        y * size,
        z + Math.cos(turn) * ahead * size,
      ];
      return [
        mesh(ball(0.05 * size, 18).scale(0.86, 1.25, 0.95), body, at(0, 0.06), [0.25, turn, 0]),
        mesh(ball(0.034 * size, 16), head, at(0.012, 0.142)),
        mesh(pole(0.009 * size, 0.03 * size, 0.001, 8), ink, at(0.042, 0.14), [Math.PI / 2, 0, -turn]),
      ];
    };
    // The second bird stands to the right and is turned the opposite way, so the two half face
    // each other, with their woods exchanged.
    return { parts: [...bird(1.1, [0, 0], 0.5, pale, oak), ...bird(0.72, [0.12, 0.04], -0.5, oak, pale)] };
  },
};
