import { isRoomGone, REFUSALS } from '../../../shared/protocol/refusals';
import { api, ServerError } from '../../core/api';
import { emit, on } from '../../core/events';
import { hub } from '../../core/hub';
import { forgetRoom } from '../../core/room-record';
import { disconnectRoom } from '../../core/room-stream';
import { state } from '../../core/state';
import { toast } from '../../core/toast';
import { setMode } from '../../core/whereabouts';

/** What the server answers to somebody who is no longer a member of a room that goes on. */
const NO_MEMBER: readonly string[] = [REFUSALS['room-moderated'], REFUSALS['tournament-left']];

/** The server took the player out of the room, whatever was going on there. */
export function leaveClosedRoom(code: string, reason: string): void {
  if (state.online.room?.code !== code) return;
  disconnectRoom();
  forgetRoom();
  state.online.recoveringActive = false;
  setMode('online');
  emit('korvane-discovery-left');
  hub.navigate('online');
  toast(reason);
}

on('korvane-social', (message) => {
  if (message.type === 'discovery-closed') leaveClosedRoom(message.code, message.reason);
});

/** A lost stream may mean that the room has ended meanwhile; it would be called in vain for ever. */
on('korvane-disconnected', async () => {
  const { room } = state.online;
  if (!room) return;
  try {
    await api(`/v1/rooms/${room.code}/presence`);
  } catch (error) {
    const { message } = error as Error;
    const isOver = isRoomGone(message) || NO_MEMBER.includes(message);
    if (error instanceof ServerError && isOver) leaveClosedRoom(room.code, message);
  }
});
