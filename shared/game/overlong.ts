import { SPECIAL } from './cards';
import { random } from './random';
import type { GameAction, GameState, Player } from './types';

type PlayAction = Extract<GameAction, { type: 'play' }>;

/** No usual round takes so many moves. */
const longestRound = (participants: number) => 150 + 40 * participants;
/** One move in so many is a whim. */
const WHIMS = 10;

/** In a game from before rounds knew when they were dealt, the one that is on begins to count now. */
export const withDealTime = (game: GameState): GameState =>
  game.round > 1 && game.dealtAt === undefined ? { ...game, dealtAt: game.version } : game;

/**
 * High penalties that nothing wards off bring the cards back as fast as they leave the hands. When a round has gone on
 * for too long, these are the plays that end it; with none the robot draws. It attacks only when nothing else can be
 * played and its hand has a card to end with, and pays a penalty rather than raise it. A whim now and then keeps the
 * same few cards from going in a circle; it follows from the game, so that a page that was reloaded has the same.
 */
export function playsTowardsEnd(game: GameState, { hand }: Player, plays: PlayAction[]): PlayAction[] {
  const moves = game.version - (game.dealtAt ?? 0);
  const isUsual = moves <= longestRound(game.players.length - game.eliminatedIds.length);
  if (isUsual || plays.some(({ cardIds }) => cardIds.length === hand.length)) return plays;
  const peaceful = plays.filter(
    ({ cardIds }) => !hand.some(({ id, rank }) => (rank === '7' || rank === 'JOKER') && cardIds.includes(id)),
  );
  const canEnd = game.rules.finishSpecial || hand.some(({ rank }) => !SPECIAL.includes(rank));
  const choices = peaceful.length || game.attack || !canEnd ? peaceful : plays;
  const seed = game.seed ^ Math.imul(game.version, 0x9e3779b1);
  const whim = Math.floor(random({ seed }) * WHIMS * (choices.length + 1));
  return whim > choices.length ? choices : choices.slice(whim, whim + 1);
}
