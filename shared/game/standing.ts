/*
 * Tells whether a seat has withdrawn, is out of the round or is still playing, for a full state or
 * a view alike; without a game each answer is false.
 */
import type { GameState, GameView } from './types';

export type AnyGame = GameState | GameView | null | undefined;

/** The player's seat in every offline game. */
export const LOCAL_PLAYER = 'you';

export function hasWithdrawn(game: AnyGame, id = LOCAL_PLAYER): boolean {
  return Boolean(game?.players.find((player) => player.id === id)?.withdrawn);
}

/** Out of the round: finished, eliminated, or just beaten. */
export function isSpectator(game: AnyGame, id = LOCAL_PLAYER): boolean {
  if (!game) return false;
  if (game.finishedIds.includes(id) || game.eliminatedIds.includes(id)) return true;
  return game.phase === 'roundOver' && game.loserId === id;
}

export function isActivePlayer(game: AnyGame, id = LOCAL_PLAYER): boolean {
  // The seat must exist, because isSpectator and hasWithdrawn both say false for an unknown id.
  if (game?.phase !== 'playing' || !game.players.some((player) => player.id === id)) return false;
  return !isSpectator(game, id) && !hasWithdrawn(game, id);
}
