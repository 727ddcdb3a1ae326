/**
 * Holds the fixed cast of robot characters and picks one for a robot. A known id wins; otherwise
 * the seat number walks through the list and starts again at its end, so a persona always comes
 * back for a whole seat number. Reordering or inserting entries gives other faces to robots that
 * go by their seat.
 */
export interface BotPersona {
  /** stored as the robot player's avatar */
  id: string;
  name: string;
  /** the emblem's drawing */
  symbol: string;
  color: string;
}

/** The order matters: robots without a persona of their own get one by their seat. */
export const BOT_PERSONAS: readonly BotPersona[] = [
  { id: 'atlas', name: 'Atlas', symbol: 'compass', color: '#DAAC61' },
  { id: 'nova', name: 'Nova', symbol: 'star', color: '#B2A1E6' },
  { id: 'milo', name: 'Milo', symbol: 'fox', color: '#D99667' },
  { id: 'iris', name: 'Iris', symbol: 'flower', color: '#D795B4' },
  { id: 'orion', name: 'Orion', symbol: 'orbit', color: '#83B7DE' },
  { id: 'nala', name: 'Nala', symbol: 'cat', color: '#D9BC80' },
  { id: 'sacha', name: 'Sacha', symbol: 'mountain', color: '#89BE9C' },
  { id: 'zephyr', name: 'Zéphyr', symbol: 'wind', color: '#91C8C6' },
  { id: 'nina', name: 'Nina', symbol: 'flower', color: '#BEA1DA' },
  { id: 'cosmo', name: 'Cosmo', symbol: 'orbit', color: '#81A4DF' },
  { id: 'jade', name: 'Jade', symbol: 'leaf', color: '#75B58F' },
  { id: 'koda', name: 'Koda', symbol: 'bear', color: '#C1A58B' },
  { id: 'leo', name: 'Léo', symbol: 'sun', color: '#D6AF5C' },
  { id: 'mae', name: 'Maé', symbol: 'moon', color: '#AABAD9' },
  { id: 'onyx', name: 'Onyx', symbol: 'diamond', color: '#9EA5BA' },
  { id: 'romy', name: 'Romy', symbol: 'cat', color: '#D5A2C3' },
  { id: 'elio', name: 'Élio', symbol: 'sun', color: '#E4A77D' },
  { id: 'aria', name: 'Aria', symbol: 'wind', color: '#A9D0B9' },
  { id: 'loki', name: 'Loki', symbol: 'fox', color: '#C5B888' },
];

/**
 * An unknown, null or missing avatar is no error: the seat decides then, and without a seat the
 * first persona.
 */
export function botPersona(avatar?: string | null, index = 0): BotPersona {
  const named = BOT_PERSONAS.find(({ id }) => id === avatar);
  // The remainder keeps the sign in JavaScript, so the sign goes first: -20 becomes 20, then 20 %
  // 19 = 1, never an index below zero.
  return named ?? BOT_PERSONAS[Math.abs(index) % BOT_PERSONAS.length]!;
}
