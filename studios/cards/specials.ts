/** A card with a power of its own, as the card models show it. */
export interface SpecialCard {
  id: string;
  /** The hidden picture of the page that holds its artwork. */
  imgId: string;
  name: string;
  rank: string;
  suit: string;
  rule: string;
  /** Where it rests when all eight lie in two rows. */
  defaultX: number;
  defaultY: number;
}

const COLUMNS = [-3.15, -1.05, 1.05, 3.15];
const ROWS = [0.85, -0.95];

const ROWS_OF_TEXT: [key: string, name: string, rank: string, suit: string, rule: string][] = [
  ['joker_red', 'Joker Rouge (+4)', 'JOKER', '♥/♦', 'Attaque +4 cartes, sur cœur ou carreau'],
  ['joker_black', 'Joker Noir (+4)', 'JOKER', '♣/♠', 'Attaque +4 cartes, sur trèfle ou pique'],
  ['ace_spade', 'As de Pique (A♠)', 'A', '♠', 'Passe le tour du joueur suivant'],
  ['seven_heart', '7 de Cœur (+2)', '7', '♥', 'Attaque +2 cartes par défaut (cumulable)'],
  [
    'jack_club',
    'Valet de Trèfle (V♣)',
    'V',
    '♣',
    'Bloque une attaque, puis demande la famille de votre choix',
  ],
  [
    'king_diamond',
    'Roi de Carreau (R♦)',
    'R',
    '♦',
    'Défense Royale : Transmet la pénalité intacte au joueur suivant',
  ],
  ['queen_heart', 'Dame de Cœur (D♥)', 'D', '♥', 'Transmet la pénalité intacte au joueur de votre choix'],
  ['two_wild', '2 Passe-Partout (2♠)', '2', '♠', 'Se pose sur toutes les familles, hors attaque'],
];

export const SPECIAL_CARDS_3D: readonly SpecialCard[] = ROWS_OF_TEXT.map(
  ([key, name, rank, suit, rule], index) => ({
    ...{ id: `spec_${key}`, imgId: `texCard_${key}`, name, rank, suit, rule },
    defaultX: COLUMNS[index % 4]!,
    defaultY: ROWS[Math.floor(index / 4)]!,
  }),
);
