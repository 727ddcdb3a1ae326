import type { TableModel } from './models';
import { circle } from './painting';

/** Distance between the circles of the stitched border. */
const STEP = 0.17;

/** Circles upon circles in large white stitches, as on a well-mended jacket. */
export const indigo: TableModel = {
  name: 'Table Indigo aux Points Sellier',
  description:
    'Un tissu teint à la cuve, cousu main à gros points blancs : la table préférée des longues soirées.',
  style: 'Classique',
  complexity: '40% Textile Cousu',
  materials: ['Toile indigo', 'Fil de lin blanc', 'Noyer huilé', 'Clous de laiton'],
  palette: { wood: 0x8a5330, accent: 0xf7b733, metal: 0xe0b35a, stone: 0x22357c, light: 0xfff6e3 },
  top: 'oval',
  width: 1.95,
  depth: 1.4,
  cover: 'felt',
  rim: 'rail',
  feet: 'legs',

  inlay(ink, { x, y }) {
    const ring = (share: number) => ink.ellipse(0, 0, x * share, y * share, 0, 0, Math.PI * 2);
    ink.globalAlpha = 0.95;
    ink.lineWidth = 0.011;
    ink.setLineDash([0.03, 0.022]);
    ink.save();
    ink.beginPath();
    ring(0.96);
    ring(0.6);
    ink.clip('evenodd');
    for (let row = -5; row <= 5; row++)
      for (let column = -7; column <= 7; column++)
        circle(ink, STEP * Math.SQRT1_2, [column * STEP, row * STEP]);
    ink.restore();
    ink.beginPath();
    ring(0.6);
    ink.stroke();
  },

  pieces: 'cards',
};
