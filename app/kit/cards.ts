import {
  type Card,
  cardColor,
  RANK_NAME,
  type Rank,
  SUIT_NAME,
  SUIT_SYMBOL,
  type Suit,
} from '../../shared/game';
import { html, type Markup } from '../../shared/markup';
import { classicFaceSrc } from '../core/card-faces';

export { classicFaceSrc as cardSrc };

const jokerName = (card: Card) => (cardColor(card) === 'red' ? 'Joker rouge' : 'Joker noir');

export function cardImage(card: Card, className = ''): Markup {
  const classes = className ? `card-image ${className}` : 'card-image';
  const name = card.suit
    ? `${RANK_NAME[card.rank]} de ${SUIT_NAME[card.suit].toLowerCase()}`
    : jokerName(card);
  return html`<img class="${classes}" src="${classicFaceSrc(card)}" alt="${name}" draggable="false">`;
}

/** The short name on a small label; `cardLabel` of the rules writes the rank out. */
export const label = (card: Card): string =>
  card.suit ? `${card.rank}${SUIT_SYMBOL[card.suit]}` : jokerName(card);

/** A card that belongs to no game, for lessons. */
export function smallCard(rank: Rank, suit: Suit | null = null, joker: 'red' | 'black' = 'black'): Card {
  if (rank === 'JOKER') return { id: `sample-joker-${joker === 'red' ? 1 : 0}`, rank, suit: null };
  return { id: `sample-${rank}-${suit}`, rank, suit };
}
