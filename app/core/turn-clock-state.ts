import { isActivePlayer, LOCAL_PLAYER, type TurnClockFields } from '../../shared/game';
import { state } from './state';

export type TurnClock = TurnClockFields & { serverTime?: number };

/** The offline clock's record inside the game, unless it is one of an earlier game. */
function offlineRecord() {
  const record = state.offline?.turnClockState;
  return record?.gameId === state.offlineId ? record : undefined;
}

/** The clock of the table on show: the server's in a room, the local one against robots. */
export function turnClockState(): TurnClock | null {
  if (state.page.mode === 'online') return state.online.room ?? null;
  return (offlineRecord() && state.table.offlineTurnClock) || null;
}

/** Whose hands a robot plays until they come back. */
export const standInIds = (): readonly string[] =>
  (state.page.mode === 'online' ? state.online.room : offlineRecord())?.temporaryBotIds ?? [];

/** A temporary robot plays the local player's hand, and the player may take it back. */
export function canReclaimTurn(): boolean {
  if (state.page.mode === 'online') return Boolean(state.online.room?.canReclaim);
  const standsIn = offlineRecord()?.temporaryBotIds.includes(LOCAL_PLAYER);
  return Boolean(standsIn) && isActivePlayer(state.offline);
}
