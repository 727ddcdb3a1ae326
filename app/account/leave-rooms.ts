import { fetchInTurn } from '../../shared/protocol/crowd';
import type { Session } from '../../shared/protocol/session';
import { applicationHeaders } from '../core/installation';
import { forgetRoom } from '../core/room-record';
import { disconnectRoom } from '../core/room-stream';
import { serverUrl } from '../core/server';
import { state } from '../core/state';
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
