import { isActivePlayer, isSpectator } from '../../../shared/game';
import type { RoomMessage } from '../../../shared/protocol/room';
import { emit } from '../../core/events';
import { roomViewRoute } from '../../core/game-session';
import { hub } from '../../core/hub';
import { persist, persistSoon } from '../../core/persist';
import { roomMessage } from '../../core/room-message';
import { forgetRoom } from '../../core/room-record';
import { disconnectRoom } from '../../core/room-stream';
import { currentIdentity, serverUrl } from '../../core/server';
import { codeOf, ServerError } from '../../core/server-errors';
import { type State, state } from '../../core/state';
import { toast } from '../../core/toast';
import { setMode, setRoute } from '../../core/whereabouts';
import { pendingExit } from '../../play/exit-dialog';
import { recordResults } from '../../play/results';
import { closeSocial, stopCommunications } from '../talk/door';
import { saysRoomIsGone } from './gone';

/** Keeps where the player is online, so that the next start finds the way back, and saves. */
export function persistSession(): void {
  const { mode, route } = state.page;
  const { room } = state.online;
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
  persistSoon();
}

/** Puts a member on the screen where the room now is; called after every change of the room or its stream. */
export function synchronizeRoomView(): void {
  const { room } = state.online;
  const route = roomViewRoute(room, state.page.route, currentIdentity());
  if (route !== state.page.route) {
    // The table that opens must not begin behind the conversation or a dialog of the page before.
    closeSocial();
    hub.closeModal();
    setRoute(route);
    state.table.selected = [];
    state.studio.preview = undefined;
    state.studio.libraryInspect = undefined;
    hub.recordRoute();
  }
  if (room?.game && !room.inLobby) {
    const { hand, currentPlayerId } = room.game;
    // A turn that ran out leaves no cards chosen for the next one, which may not allow them.
    const kept = currentPlayerId === currentIdentity() ? hand : [];
    state.table.selected = state.table.selected.filter((id) => kept.some((card) => card.id === id));
    recordResults(room.game);
  }
  persistSession();
  if (showsRoom()) hub.render();
}

const showsRoom = () =>
  (state.page.mode === 'online' && ['online', 'game'].includes(state.page.route)) ||
  (state.page.route === 'visit' && state.online.visitingSalon?.source === 'room');

/** Leaves the table but not the room; a robot takes the seat when the game goes on. */
export async function leaveOnlineTable(): Promise<void> {
  const withdraws = isActivePlayer(state.online.room?.game, currentIdentity());
  const farewell = await sayGoodbye({ type: 'leaveTable', withdraws });
  if (farewell === 'gone') return;
  state.table.selected = [];
  state.table.watchTarget = undefined;
  pendingExit.target = undefined;
  if (farewell === 'unheard' && state.online.room) {
    loseRoom();
    leaveTableLater();
    return;
  }
  hub.closeModal();
  showLobby();
}

/** The room's own news may have closed the table before, and the player has perhaps gone on from its lobby. */
export function showLobby(): void {
  if (state.page.route === 'game') hub.navigate('online');
}

/** The recovery screen stands still only because nobody can be reached. */
export const awaitsConnection = ({
  online: { recoveringActive, recoveryError, recoveryCode },
  page: { busy },
}: State): boolean => Boolean(recoveringActive && recoveryError && !busy) && recoveryCode === 'unheard';

/** The recovery screen takes the place of a room that can't be reached, and lets the player go elsewhere. */
function loseRoom(): void {
  persistSession();
  stopCommunications();
  disconnectRoom();
  state.online.room = undefined;
  state.online.recoveringActive = true;
  state.online.recoveryError = 'Votre demande sera transmise au retour de la connexion.';
  state.online.recoveryCode = 'unheard';
}

/** The room is told as soon as it can be reached. */
export function leaveTableLater(): void {
  Object.assign(state.activeSession!, { pendingTableExit: true, lobby: true });
  hub.closeModal();
  setRoute('online');
  hub.recordRoute(true);
  persist();
  hub.render();
}

/** Leaves the room itself. Who only watched may come back from the home screen. */
export async function leaveRoom(): Promise<void> {
  const { code, game } = state.online.room!;
  const watched = isSpectator(game, currentIdentity());
  const farewell = await sayGoodbye({ type: 'leaveSalon' });
  if (farewell === 'gone') return;
  closeRoom();
  const server = serverUrl();
  state.spectatorRoom = watched ? { code, server, userId: currentIdentity() } : undefined;
  if (farewell === 'unheard' && !watched) {
    state.departedRoom = { code, server, finished: false, pending: true };
  }
  showOnline();
}

/**
 * Nobody is held at a table because the connection is lost: what the room did not hear is told later. A room
 * that is gone already is closed here, and there is nothing left to leave.
 */
async function sayGoodbye(message: RoomMessage): Promise<'heard' | 'unheard' | 'gone'> {
  try {
    await roomMessage(message);
    return 'heard';
  } catch (error) {
    if (codeOf(error) === 'unheard') return 'unheard';
    const isGone = saysRoomIsGone(error) || (error instanceof ServerError && error.status === 404);
    if (!isGone) throw error;
  }
  pendingExit.target = undefined;
  forsakeRoom();
  toast('Ce salon n’est plus disponible.');
  return 'gone';
}

/** The room goes on without the player, or not at all, and the server knows it. */
export function forsakeRoom(): void {
  closeRoom();
  showOnline();
}

function closeRoom(): void {
  stopCommunications();
  disconnectRoom();
  forgetRoom();
  emit('korvane-discovery-left');
}

function showOnline(): void {
  setMode('online');
  persist();
  hub.navigate('online');
}
