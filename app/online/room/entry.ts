import type { Room } from '../../../shared/protocol/room';
import { publishGuestProfile } from '../../account/door';
import { api, apiOnce } from '../../core/api';
import { downloaded } from '../../core/downloaded';
import { emit, on } from '../../core/events';
import { tellFailure } from '../../core/failure';
import { hub } from '../../core/hub';
import { persist } from '../../core/persist';
import { ownSalon } from '../../core/rights';
import { forgetRoom, installRoom } from '../../core/room-record';
import { connectRoom } from '../../core/room-stream';
import { serverUrl } from '../../core/server';
import { codeOf } from '../../core/server-errors';
import { session } from '../../core/session';
import { type State, state } from '../../core/state';
import { toast } from '../../core/toast';
import { setMode, setRoute } from '../../core/whereabouts';
import { hasEnded, isShutOut } from './gone';
import { awaitsConnection, leaveTableLater, persistSession, synchronizeRoomView } from './session';
import { takePlace, type Word } from './take-place';

/** Enters the room with this code. During a recovery the failure is also kept for the recovery screen. */
export const connectOnline = (code: string): Promise<void> => takePlace((word) => join(code, word));

export const join = (code: string, word: Word): Promise<void> =>
  enter(() => api(`/v1/rooms/${code}/join`, 'POST', word), code);

export const createRoom = (): Promise<void> =>
  takePlace((word) =>
    enter(async () => {
      const { privateRoomInput } = await downloaded(import('./private-room'));
      const { rules, settings, setup } = state;
      const input = {
        ...privateRoomInput(),
        salon: ownSalon(),
        rules,
        pace: settings.botPace,
        difficulty: setup.difficulty,
        ...word,
      };
      return apiOnce('/v1/rooms', input, hasEnded);
    }),
  );

let entries = 0;

/** The search for the last room runs in the background, and whoever enters another one meanwhile stays there. */
async function enter(request: () => Promise<Room>, code = ''): Promise<void> {
  const mine = ++entries;
  const isOvertaken = () => mine !== entries;
  if (state.online.recoveryError) {
    state.online.recoveryError = '';
    hub.render();
  }
  try {
    await session();
    await publishGuestProfile();
    if (isOvertaken()) return;
    const room = await request();
    if (isOvertaken()) return;
    install(await leftTable(room));
  } catch (error) {
    if (isOvertaken()) return;
    if (settle(code, error as Error)) return;
    if (state.online.recoveringActive) {
      state.online.recoveryError = (error as Error).message;
      state.online.recoveryCode = codeOf(error);
    }
    throw error;
  } finally {
    hub.render();
  }
}

/** Who asked to leave an unreachable table leaves it before seeing it again. */
async function leftTable(room: Room): Promise<Room> {
  const { activeSession } = state;
  if (!activeSession?.pendingTableExit || activeSession.code !== room.code) return room;
  return api(`/v1/rooms/${room.code}/message`, 'POST', { type: 'leaveTable' });
}

function install(room: Room): void {
  const { code } = room;
  state.online.recoveringActive = false;
  state.online.table = undefined;
  setMode('online');
  installRoom(room);
  if (state.spectatorRoom?.code === code) state.spectatorRoom = undefined;
  if (state.departedRoom?.code === code) state.departedRoom = undefined;
  state.lastRoom = code;
  persistSession();
  hub.navigate(room.game && !room.inLobby ? 'game' : 'online');
  connectRoom(code, synchronizeRoomView);
  // Whoever has come straight back to the table hasn't got the online page, and hears all the same why it ends.
  import('./member-actions').catch(() => {});
}

/** Ends what a refusal has made pointless; false when the player must still hear of it. */
function settle(code: string, error: Error): boolean {
  const { activeSession, spectatorRoom } = state;
  const { recoveringActive } = state.online;
  const recovers = recoveringActive && code === lastSession();
  const refusal = codeOf(error);
  const isClosed = isShutOut(error);
  const isOut = isClosed || ['room-full', 'room-closed', 'room-playing'].includes(refusal ?? '');
  if (recovers && activeSession?.lobby && isOut) {
    endRecovery('online');
    toast('Ce salon n’est plus disponible. Vous pouvez lancer une nouvelle recherche.');
    return true;
  }
  if (code && spectatorRoom?.code === code && isClosed) {
    state.spectatorRoom = undefined;
    persist();
  }
  if (recovers && refusal === 'sanctioned') {
    // Once the player may play again, the home screen still leads there.
    const { activeSession: noted } = state;
    endRecovery('home');
    state.activeSession = noted && { ...noted, lobby: true };
    toast(error.message);
    return true;
  }
  const left = refusal === 'tournament-left';
  // The player has gone on to another game with another device. The home screen leads there.
  const isElsewhere = refusal === 'seated-elsewhere';
  if (!recovers || !(left || isOut || isElsewhere)) return false;
  state.departedRoom = left ? { code, server: serverUrl(), finished: false } : undefined;
  endRecovery('home');
  toast(error.message);
  return true;
}

function endRecovery(route: 'online' | 'home'): void {
  state.online.recoveringActive = false;
  forgetRoom();
  setMode(route === 'online' ? 'online' : 'offline');
  // Nobody leaves a table here, also when a game against robots waits behind the one that was looked for.
  setRoute(route);
  hub.navigate(route, { replace: true });
}

const lastSession = () => state.activeSession?.code || state.lastRoom;

/** Tries again to reach the table or the room that the player was in. */
export const recoverSession = (): Promise<void> => connectOnline(lastSession());

/** Comes back to the running game, or to the room that is still noted; the recovery screen tells of a failure. */
export async function returnToSession(): Promise<void> {
  const { table: code } = state.online;
  if (code && state.activeSession?.code !== code)
    state.activeSession = { mode: 'online', code, server: serverUrl(), route: 'game' };
  state.online.table = undefined;
  state.online.recoveringActive = true;
  setMode('online');
  setRoute('online');
  hub.recordRoute();
  await recoverSession().catch(() => {});
}

/** Called again and again: the screen says what happens when the connection is back, and nobody has to press for it. */
export async function recoverWhenReachable(): Promise<void> {
  if (!awaitsConnection(state) || document.hidden) return;
  try {
    await api('/health', 'GET', undefined, true);
    if (awaitsConnection(state)) await recoverSession();
  } catch {
    // The next call tries again, and the screen tells of a refusal.
  }
}

/** Gives an unreachable table up. */
export async function leaveUnreachableTable(): Promise<void> {
  if (!state.activeSession) return;
  leaveTableLater();
  // The recovery screen tells of a failure.
  await recoverSession().catch(() => {});
}

/** The form of the search says by itself why a room could not be entered; no other page does. */
const showsSearch = ({ page: { route }, online: { room }, discovery: { communityTab = 'search' } }: State) =>
  route === 'online' && !room && communityTab === 'search';

/** A room found by a search or opened by its host. It waits for the action that runs, unless that leads to another room. */
on('korvane-discovery-join', (code) => {
  const before = state.online.room?.code;
  hub.whenFree(() => {
    if (state.online.room && state.online.room.code !== before) return;
    hub
      .pending('Connexion à la table…', () => connectOnline(code))
      .catch((error: Error) => {
        emit('korvane-discovery-error', error.message);
        if (!showsSearch(state)) tellFailure(error);
      });
  });
});
