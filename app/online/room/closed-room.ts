import { api } from '../../core/api';
import { emit, on } from '../../core/events';
import { hub } from '../../core/hub';
import { forgetRoom } from '../../core/room-record';
import { disconnectRoom } from '../../core/room-stream';
import { codeOf } from '../../core/server-errors';
import { state } from '../../core/state';
import { toast } from '../../core/toast';
import { setMode } from '../../core/whereabouts';
import { isShutOut } from './gone';

/** The server took the player out of the room, whatever was going on there. */
export function leaveClosedRoom(code: string, reason: string, keepsSeat = false): void {
  if (state.online.room?.code !== code) return;
  const { activeSession } = state;
  disconnectRoom();
  forgetRoom();
  // The home screen leads back to a seat that is kept.
  if (keepsSeat && activeSession) state.activeSession = { ...activeSession, lobby: true };
  state.online.recoveringActive = false;
  setMode(keepsSeat ? 'offline' : 'online');
  emit('korvane-discovery-left');
  hub.navigate(keepsSeat ? 'home' : 'online');
  toast(reason);
}

on('korvane-social', (message) => {
  if (message.type === 'discovery-closed') leaveClosedRoom(message.code, message.reason, message.keepsSeat);
});

/** A lost stream may mean that the room has ended meanwhile; it would be called in vain for ever. */
on('korvane-disconnected', async () => {
  const { room } = state.online;
  if (!room) return;
  try {
    await api(`/v1/rooms/${room.code}/presence`);
  } catch (error) {
    if (isShutOut(error) || codeOf(error) === 'tournament-left')
      leaveClosedRoom(room.code, (error as Error).message);
  }
});
