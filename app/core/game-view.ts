import { type GameView, LOCAL_PLAYER, viewFor } from '../../shared/game';
import { state } from './state';

/** The game on show as the local player may see it; nothing without a game, or while the room is in its lobby. */
export function gameView(): GameView | undefined {
  const { offline } = state;
  const { mode } = state.page;
  const { room } = state.online;
  const { watchTarget } = state.table;
  if (mode === 'online') return (!room?.inLobby && room?.game) || undefined;
  return offline && viewFor(offline, LOCAL_PLAYER, watchTarget);
}

/** Every round of every tournament has a name of its own. */
export function roundKey({ round }: GameView): string {
  const { offlineId } = state;
  const { mode } = state.page;
  const { room } = state.online;
  const tournament = mode === 'online' ? `${room?.code}:${room?.tournamentId ?? 'legacy'}` : offlineId;
  return `${tournament}:${round}`;
}
