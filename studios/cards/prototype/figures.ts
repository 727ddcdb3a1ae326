/** A collectible figure. It is made from one flat portrait, cut at the waist and at the neck. */
export interface Character3D {
  id: string;
  /** The hidden picture of the page that shows the figure from head to foot. */
  imgId: string;
  name: string;
  role: string;
  primaryColor: string;
  accentColor: string;
  defaultAccessory: Accessory;
  badge: string;
  /** Where it stands among the others, in units of the stage. */
  defaultX: number;
  defaultZ: number;
  /** Where the head and the torso begin, as parts of the portrait's height counted from the feet. */
  headSplitV: number;
  torsoSplitV: number;
}

export type Accessory = 'default' | 'crown' | 'tophat' | 'headset' | 'visor' | 'none';

/** In the order of the roster. */
export const CHARACTERS_3D: readonly Character3D[] = [
  {
    id: 'sofia_queen',
    imgId: 'texImg_sofia',
    name: 'Sofia — Reine d’Émeraude',
    role: 'Maîtresse de la Dame (Redirection)',
    primaryColor: '#059669',
    accentColor: '#F59E0B',
    defaultAccessory: 'none',
    badge: '👑 Sofia (Dame)',
    ...{ defaultX: -3.3, defaultZ: -0.25, headSplitV: 0.72, torsoSplitV: 0.42 },
  },
  {
    id: 'amina_strategist',
    imgId: 'texImg_amina',
    name: 'Amina — Stratège Impériale',
    role: 'Spécialiste du Contre au Valet',
    primaryColor: '#2563EB',
    accentColor: '#38BDF8',
    defaultAccessory: 'none',
    badge: '🛡️ Amina (Valet)',
    ...{ defaultX: -1.65, defaultZ: 0.15, headSplitV: 0.73, torsoSplitV: 0.44 },
  },
  {
    id: 'pimlo_bot',
    imgId: 'texImg_pimlo',
    name: 'Pimlo — Robot Officiel 3D',
    role: 'Mascotte & Arbitre IA Korvane',
    primaryColor: '#F1F5F9',
    accentColor: '#06B6D4',
    defaultAccessory: 'none',
    badge: '🤖 Pimlo IA',
    ...{ defaultX: 0, defaultZ: 0.55, headSplitV: 0.54, torsoSplitV: 0.3 },
  },
  {
    id: 'lucas_duelist',
    imgId: 'texImg_lucas',
    name: 'Lucas — Duelliste Rubis',
    role: 'Expert des Chaînes d’As & Duel',
    primaryColor: '#9F1239',
    accentColor: '#F59E0B',
    defaultAccessory: 'none',
    badge: '🎩 Lucas (As Duel)',
    ...{ defaultX: 1.65, defaultZ: 0.15, headSplitV: 0.68, torsoSplitV: 0.4 },
  },
  {
    id: 'karim_joker',
    imgId: 'texImg_karim',
    name: 'Karim — Maître des Jokers',
    role: 'Attaques Cumulées Rouge & Noir',
    primaryColor: '#7F1D1D',
    accentColor: '#EF4444',
    defaultAccessory: 'none',
    badge: '🃏 Karim (Joker)',
    ...{ defaultX: 3.3, defaultZ: -0.25, headSplitV: 0.72, torsoSplitV: 0.42 },
  },
  {
    id: 'pimlo_gold',
    imgId: 'texImg_pimlo',
    name: 'Pimlo Or Prestige 3D',
    role: 'Variante Collector Dorée',
    primaryColor: '#F59E0B',
    accentColor: '#FEF08A',
    defaultAccessory: 'crown',
    badge: '✨ Pimlo Or',
    ...{ defaultX: 0, defaultZ: -1.1, headSplitV: 0.54, torsoSplitV: 0.3 },
  },
];

export const characterOf = (id: string) => CHARACTERS_3D.find((character) => character.id === id);

/** The name without its title. */
export const shortName = ({ name }: Character3D) => name.split('—')[0]!.trim();
