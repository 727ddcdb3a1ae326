/**
 * Lists the portraits a player can choose, in two atlas families and a set of plain badges. A
 * family's pictures get id and cell from their position in the list, while the badges have no
 * cell, which is how drawing code tells them apart.
 */
export interface ProfileAvatar {
  id: string;
  name: string;
  group: 'anime' | 'toon' | 'classic';
  /** The picture's cell in its family's atlas, 4 columns by 3 rows. */
  index?: number;
}

/**
 * The position makes the id, as in toon-6 for the seventh name. Inserting or reordering names
 * would give ids already chosen another picture, so the order has to match the atlas.
 */
const family = (group: 'anime' | 'toon', names: string[]): ProfileAvatar[] =>
  names.map((name, index) => ({ id: `${group}-${index}`, name, group, index }));

export const PROFILE_AVATARS: readonly ProfileAvatar[] = [
  ...family('anime', [
    'Aki',
    'Yuna',
    'Sora',
    'Mei',
    'Ren',
    'Hana',
    'Kaito',
    'Nami',
    'Rio',
    'Mika',
    'Ken',
    'Aya',
  ]),
  ...family('toon', [
    'Renard malicieux',
    'Robot joyeux',
    'Chat lecteur',
    'Lion élégant',
    'Chien cosmonaute',
    'Raton détective',
    'Hibou professeur',
    'Tortue sage',
    'Panda roux',
    'Lapin jardinier',
    'Poulpe chef',
    'Pingouin chic',
  ]),
  { id: 'gold', name: 'Or', group: 'classic' },
  { id: 'green', name: 'Menthe', group: 'classic' },
  { id: 'blue', name: 'Saphir', group: 'classic' },
  { id: 'ruby', name: 'Rubis', group: 'classic' },
];
