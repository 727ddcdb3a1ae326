import {
  type AnyGame,
  type GameView,
  hasWithdrawn,
  isActivePlayer,
  isSpectator,
  LOCAL_PLAYER,
} from '../../shared/game';

export { hasWithdrawn, isActivePlayer, isSpectator };

export function tournamentRunning(game: AnyGame): boolean {
  return Boolean(game) && game!.phase !== 'tournamentOver';
}

/** Out of the round but still at the table: the table shows this player the others' hands. */
export function isHandSpectator(game: AnyGame, id?: string): boolean {
  return tournamentRunning(game) && isSpectator(game, id) && !hasWithdrawn(game, id);
}

/** Out of the tournament but still at the table. */
export function isEliminatedSpectator(game: AnyGame, id = LOCAL_PLAYER): boolean {
  return tournamentRunning(game) && game!.eliminatedIds.includes(id) && !hasWithdrawn(game, id);
}

/** The route that a room member should see once a new room record has arrived. */
export function roomViewRoute(
  room: { game?: GameView | null; inLobby?: boolean } | null | undefined,
  route: string,
  id: string,
): string {
  if (!room) return route;
  if (!room.game || room.inLobby) return route === 'game' ? 'online' : route;
  return route === 'online' || isActivePlayer(room.game, id) ? 'game' : route;
}

export interface Navigation {
  route: string;
  target: string;
  game: AnyGame;
  id?: string;
}

/** A player of a running tournament leaves the table only on purpose, and does not come back after that. */
export function navigationDecision({
  route,
  target,
  game,
  id,
}: Navigation): 'allow' | 'confirm-exit' | 'withdrawn' {
  if (!tournamentRunning(game)) return 'allow';
  if (target === 'game') return hasWithdrawn(game, id) ? 'withdrawn' : 'allow';
  const free = route !== 'game' || hasWithdrawn(game, id) || isSpectator(game, id);
  return free ? 'allow' : 'confirm-exit';
}
