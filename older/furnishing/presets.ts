import type { Salon } from '../../shared/salon-record';

type Furnishing = Pick<Salon, 'interior' | 'furniture' | 'curtains' | 'carpet'>;
export interface Preset extends Furnishing {
  title: string;
  text: string;
}

export const PRESETS: readonly Preset[] = [
  {
    title: 'Chêne & lin',
    text: 'Bois clair, cannage et tapis en jute.',
    interior: 'atelier',
    furniture: 'oak',
    curtains: 'linen',
    carpet: 'jute',
  },
  {
    title: 'Noyer & cuir',
    text: 'Fauteuils Club, velours et tapis tissé.',
    interior: 'walnut',
    furniture: 'club',
    curtains: 'velvet',
    carpet: 'heritage',
  },
  {
    title: 'Verrière végétale',
    text: 'Assises en tissu, lin sauge et laine.',
    interior: 'garden',
    furniture: 'linen',
    curtains: 'sage',
    carpet: 'wool',
  },
];

/** What stands in every natural room at first. */
export const NATURAL_DECORATIONS = ['plant', 'sconces', 'floorlamp', 'vase'];

/** A natural room has its own light; that of the table's show would not go with it. */
export const NATURAL_EFFECTS = { godrays: false, dynamicLight: false, particles: false };
