import type { TableModel } from './models';

export const monteCarlo: TableModel = {
  name: 'Table de Cercle Monte-Carlo',
  description:
    'Le grand ovale des soirées habillées : feutre vert tendu, bourrelet de cuir et filet de laiton.',
  style: 'Classique',
  complexity: '55% Cercle de Jeu',
  materials: ['Feutre de laine', 'Cuir pleine fleur', 'Noyer massif', 'Filet de laiton'],
  palette: { wood: 0x7a4529, accent: 0xc5331b, metal: 0xe4c386, stone: 0x19604c, light: 0xfff0c2 },
  top: 'stadium',
  width: 2.15,
  depth: 1.3,
  cover: 'felt',
  rim: 'rail',
  feet: 'column',
  inlay: 'lozenge',
  pieces: 'cards',
};
