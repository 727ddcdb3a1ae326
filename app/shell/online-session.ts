import { isSpectator } from '../../shared/game';
import { isRoomGone } from '../../shared/protocol/refusals';
import type { RoomMessage } from '../../shared/protocol/room';
import { ServerError } from '../core/api';
import { emit } from '../core/events';
import { roomViewRoute } from '../core/game-session';
import { hub } from '../core/hub';
import { persist } from '../core/persist';
import { roomMessage } from '../core/room-message';
import { forgetRoom } from '../core/room-record';
import { disconnectRoom } from '../core/room-stream';
import { currentIdentity, serverUrl } from '../core/server';
import { state } from '../core/state';
import { toast } from '../core/toast';
import { pendingExit } from './exit-dialog';
import { recordRoute } from './navigation';
import { closeSocial, stopCommunications } from './neighbours';
import { recordResults } from './results';

/** Keeps where the player is online, so that the next start finds the way back, and saves. */
export function persistSession(): void {
  const { mode, room, route } = state;
  if (mode === 'online' && room) {
    state.activeSession = {
      mode,
      code: room.code,
      server: serverUrl(),
      lobby: room.inLobby || !room.game,
      watching: isSpectator(room.game, currentIdentity()),
      route,
    };
  }
  persist();
}

/** Puts a member on the screen where the room now is; called after every change of the room or its stream. */
export function synchronizeRoomView(): void {
  const { room } = state;
  const route = roomViewRoute(room, state.route, currentIdentity());
  if (route !== state.route) {
    // The table that opens must not begin behind the conversation.
    closeSocial();
    state.route = route;
    state.selected = [];
    state.preview = undefined;
    state.libraryInspect = undefined;
    recordRoute();
  }
  if (room?.game && !room.inLobby) {
    const { hand, currentPlayerId } = room.game;
    // A turn that ran out leaves no cards chosen for the next one, which may not allow them.
    const kept = currentPlayerId === currentIdentity() ? hand : [];
    state.selected = state.selected.filter((id) => kept.some((card) => card.id === id));
    recordResults(room.game);
  }
  persistSession();
  if (showsRoom()) hub.render();
}

const showsRoom = () =>
  (state.mode === 'online' && ['online', 'game'].includes(state.route)) ||
  (state.route === 'visit' && state.visitingSalon?.source === 'room');

/** Leaves the table but not the room; a robot takes the seat when the game goes on. */
export async function leaveOnlineTable(): Promise<void> {
  if (!(await sayGoodbye({ type: 'leaveTable' }))) return;
  state.selected = [];
  state.watchTarget = undefined;
  pendingExit.target = undefined;
  hub.closeModal();
  hub.navigate('online');
}

/** Leaves the room itself. Who only watched may come back from the home screen. */
export async function leaveRoom(): Promise<void> {
  const room = state.room!;
  const watched = isSpectator(room.game, currentIdentity());
  if (!(await sayGoodbye({ type: 'leaveSalon' }))) return;
  closeRoom();
  state.spectatorRoom = watched
    ? { code: room.code, server: serverUrl(), userId: currentIdentity() }
    : undefined;
  showOnline();
}

/** False when the room was gone already: there is nothing to leave then, and the page closes it by itself. */
async function sayGoodbye(message: RoomMessage): Promise<boolean> {
  try {
    await roomMessage(message);
    return true;
  } catch (error) {
    const gone = error instanceof ServerError && (error.status === 404 || isRoomGone(error.message));
    if (!gone) throw error;
  }
  pendingExit.target = undefined;
  closeRoom();
  showOnline();
  toast('Ce salon n’est plus disponible.');
  return false;
}

function closeRoom(): void {
  stopCommunications();
  disconnectRoom();
  forgetRoom();
  emit('korvane-discovery-left');
}

function showOnline(): void {
  state.mode = 'online';
  persist();
  hub.navigate('online');
}
