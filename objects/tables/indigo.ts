import type { TableModel } from './models';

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
  inlay: 'lozenge',
  pieces: 'cards',
};
