import type { Card, CardColor, GameState, Rank, Suit } from './types';

/** The order of a fresh pack; robots break their ties by it too. */
export const SUITS: readonly Suit[] = ['hearts', 'diamonds', 'clubs', 'spades'];
const RANKS: readonly Rank[] = ['A', '2', '3', '4', '5', '6', '7', '8', '9', '10', 'J', 'Q', 'K'];

export const SUIT_SYMBOL: Record<Suit, string> = { hearts: '♥', diamonds: '♦', clubs: '♣', spades: '♠' };
export const SUIT_NAME: Record<Suit, string> = {
  hearts: 'Cœur',
  diamonds: 'Carreau',
  clubs: 'Trèfle',
  spades: 'Pique',
};
export const RANK_NAME: Record<Rank, string> = {
  A: 'As',
  2: '2',
  3: '3',
  4: '4',
  5: '5',
  6: '6',
  7: '7',
  8: '8',
  9: '9',
  10: '10',
  J: 'Valet',
  Q: 'Reine',
  K: 'Roi',
  JOKER: 'Joker',
};

/** Ranks that may not open a round, nor end a hand, unless the rules allow it. */
export const SPECIAL: readonly Rank[] = ['7', 'J', 'A', 'JOKER'];

/** Cards in pack order, which a seeded shuffle relies on. */
export function makeDeck(count = 1): Card[] {
  const cards: Card[] = [];
  for (let pack = 0; pack < count; pack++) {
    for (const suit of SUITS) {
      for (const rank of RANKS) cards.push({ id: `${pack}-${suit}-${rank}`, rank, suit });
    }
    for (const joker of [0, 1]) cards.push({ id: `${pack}-joker-${joker}`, rank: 'JOKER', suit: null });
  }
  return cards;
}

export function suitColor(suit: Suit): CardColor {
  return suit === 'hearts' || suit === 'diamonds' ? 'red' : 'black';
}

export function cardColor(card: Card): CardColor {
  if (card.suit) return suitColor(card.suit);
  return card.id.endsWith('-1') ? 'red' : 'black';
}

export function cardLabel(card: Card): string {
  if (!card.suit) return cardColor(card) === 'red' ? 'Joker rouge' : 'Joker noir';
  return `${RANK_NAME[card.rank]} ${SUIT_SYMBOL[card.suit]}`;
}

/** The deal turns a card over, and whoever takes cards from the discard leaves the top one. */
export const topCard = ({ discard }: Pick<GameState, 'discard'>): Card => discard.at(-1)!;
