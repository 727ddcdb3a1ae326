import { fetchInTurn } from '../../shared/protocol/crowd';
import type { Session } from '../../shared/protocol/session';
import { emit } from '../core/events';
import { applicationHeaders } from '../core/installation';
import { persist } from '../core/persist';
import { forgetRoom } from '../core/room-record';
import { disconnectRoom } from '../core/room-stream';
import { forgetPlaces } from '../core/save';
import { currentSession, serverUrl } from '../core/server';
import { state } from '../core/state';
import { setMode } from '../core/whereabouts';
import { stopCommunications } from '../online/talk/door';

/**
 * A room knows the player who entered it, not whoever comes next. `player` is who goes, when the server still knows
 * them: the others in the room must not wait for somebody who can't come back.
 */
export function leaveRooms(player?: Session): void {
  if (player && state.online.room) sayGoodbye(player, state.online.room.code);
  stopCommunications();
  disconnectRoom();
  forgetRoom();
  state.departedRoom = undefined;
}

/** `former` has played here until now, in this tab or in all. What this tab holds of them goes with them. */
export function handOver(former?: Session): void {
  const next = currentSession();
  // A guest who registers is still the one for whom the others in the room wait.
  const stays = former !== undefined && former.id === next?.id && !former.expired;
  if (former && !stays) forgetPlaces();
  if (!stays || !state.online.room) {
    leaveRooms(next && former);
    setMode('offline');
  }
  state.online.friendsData = undefined;
  if (next) state.online.salonSynced = false;
  persist();
  emit('korvane-account-changed');
}

/** Nobody waits for the answer, and a refusal must not touch the session that comes next. */
function sayGoodbye({ token }: Session, code: string): void {
  const address = `${serverUrl()}/v1/rooms/${code}/message`;
  const headers = {
    'Content-Type': 'application/json',
    ...applicationHeaders(),
    Authorization: `Bearer ${token}`,
  };
  const body = JSON.stringify({ type: 'leaveSalon' });
  fetchInTurn(() => fetch(address, { method: 'POST', headers, body })).catch(() => {});
}
