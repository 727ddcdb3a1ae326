import { SUITS, topCard } from './cards';
import { canAccompanyAce } from './legality';
import { activePlayers } from './turns';
import type { Card, GameAction, GameState, Player, Suit } from './types';

type PlayAction = Extract<GameAction, { type: 'play' }>;

/** How good a legal play is for the robot; only the order of the scores matters. */
export function scorePlay(game: GameState, player: Player, action: PlayAction, hard: boolean): number {
  const played = action.cardIds.map((cardId) => player.hand.find(({ id }) => id === cardId)!);
  const rest = player.hand.filter((card) => !played.includes(card));
  const last = played.at(-1)!;
  const duel = activePlayers(game).length === 2;
  const forced = duel && last.rank === 'A';
  if (rest.length === 0 && !forced) return 10000 + played.length;

  const removed = played.length - (forced ? 1 : 0);
  let score = removed * (hard ? 46 : 32) + 3 * Math.max(...suitCounts(rest));
  if (rest.length === 1 && !forced) score += 45;
  score += game.attack ? answerValue(last, game.attack.amount) : spentValue(game, last, rest.length, duel);
  if (!hard) return score;

  if (forced) score -= 30;
  // A 2 that closes a chain of aces lies on top like any other card.
  const slips = game.rules.twoWild && last.rank === '2' && played.length === 1;
  const reference = slips ? topCard(game) : last;
  const followed = action.suit ?? reference.suit;
  return score + restValue(rest, followed, duel);
}

function suitCounts(cards: Card[]): number[] {
  return SUITS.map((suit) => cards.filter((card) => card.suit === suit).length);
}

function answerValue({ rank }: Card, amount: number): number {
  if (rank === 'J') return 18 + 2 * amount;
  if (rank === 'Q') return 17;
  if (rank === 'K') return 16;
  return rank === 'JOKER' ? 12 : 8;
}

/** Attacks are worth playing early; a jack or a wild 2 is worth keeping for the end. */
function spentValue(game: GameState, { rank }: Card, left: number, duel: boolean): number {
  if (rank === '7') return 10;
  if (rank === 'JOKER') return 9;
  if (rank === 'A' && !duel) return 8;
  if (rank === 'J' && left > 2) return -10;
  return rank === '2' && game.rules.twoWild && left > 2 ? -14 : 0;
}

/** What the hand that stays is good for: few suits, pairs across suits, defences, no lonely aces. */
function restValue(rest: Card[], followed: Suit | null, duel: boolean): number {
  let value = 0;
  for (const count of suitCounts(rest)) if (count > 0) value -= 8;
  for (const rank of new Set(rest.map((card) => card.rank))) {
    const suits = new Set(rest.filter((card) => card.rank === rank).map(({ suit }) => suit));
    value += 5 * (suits.size - 1);
  }
  for (const card of rest) {
    if (['J', 'Q', 'K', 'JOKER'].includes(card.rank)) value += 3;
    if (followed && card.suit === followed) value += 4;
    if (duel && card.rank === 'A' && !rest.some((other) => canAccompanyAce(card, other))) value -= 15;
  }
  return value;
}
