import { type Card, cardColor } from '../../shared/game';

/** Faces never depend on a cosmetic choice; only backs do. */
export const classicFaceName = (card: Card): string =>
  card.suit ? `${card.suit}-${card.rank}` : `joker-${cardColor(card)}`;

export const classicFaceSrc = (card: Card): string => `assets/cards/${classicFaceName(card)}.webp`;
