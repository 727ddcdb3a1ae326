import { css } from '../kit/canvas';
import { mix } from '../kit/model';
import type { TableModel } from './models';
import { circle } from './painting';

/** Nothing more than it needs, except that one leg went its own way. */
export const birch: TableModel = {
  name: 'Table Épure en Bouleau',
  description: 'Un plateau, quatre pieds, rien de plus. Le jeu fait le reste.',
  style: 'Simple',
  complexity: '5% Essentiel',
  materials: ['Bouleau clair', 'Chants poncés', 'Vernis mat', 'Patins de feutre'],
  palette: { wood: 0xe3c593, accent: 0x17204a, metal: 0xb9b3a6, stone: 0xddc08c, light: 0xffffff },
  top: 'soft',
  width: 1.74,
  depth: 1.16,
  cover: 'wood',
  unsewn: true,
  rim: 'slim',

  inlay(ink, { x, y, palette }) {
    ink.globalAlpha = 0.95;
    ink.fillStyle = css(palette.accent);
    circle(ink, 0.05, [x * 0.66, y * 0.62], true);
  },

  feet({ bar, paint, mesh, pole }, { width, depth }, palette, height) {
    const timber = paint(mix(palette.wood, 0xffffff, 0.1), { rough: 0.55 });
    const odd = paint(palette.accent, { rough: 0.5 });
    const felt = paint(palette.metal, { rough: 0.95 });
    return {
      parts: [-1, 1].flatMap((side) =>
        [-1, 1].flatMap((front) => {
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
  pieces: 'cards',
};
