import type { Session } from '../../shared/protocol/session';
import { emit } from './events';
import { persist } from './persist';
import { disconnectRoom } from './room-stream';
import { savedByAnother, takeBack } from './save';
import { currentSession, serverUrl } from './server';
import { state } from './state';

export interface Opening {
  server: string;
  session: Session | undefined;
  result: Promise<Session>;
}

/** The one opening of a session in flight. It stands here because it decides how a refused session ends. */
export const opening: { current?: Opening } = {};

/** A new record for the server. An opening under way goes on with it, unless it is another player's. */
export function installSession(server: string, session: Session): void {
  const held = state.auths[server];
  const { current } = opening;
  if (current?.server === server && current.session === held && held?.id === session.id)
    current.session = session;
  state.auths[server] = session;
}

const isOpen = (session: Session | undefined): session is Session =>
  !!session && session === currentSession() && !session.revoked;

/** The record stays, so that the session is not opened again behind the player's back. */
function markEnded(session: Session): void {
  session.expired = true;
  session.revoked = true;
  state.activeSession = undefined;
}

/**
 * A new recovery code or a new password ends every session but the one that the tab in which it was chosen has
 * saved. This tab goes on with that one.
 */
export function renewedElsewhere(session: Session): Session | undefined {
  const server = serverUrl();
  const saved = savedByAnother('auths')?.[server];
  const isNewer = saved?.id === session.id && saved.token !== session.token && !saved.revoked;
  if (!isNewer) return undefined;
  installSession(server, saved);
  return saved;
}

/** By then every tab can read what another one has saved, and one in which the player signs out has done so. */
const SAVED_ELSEWHERE = 1000;

/** The server no longer knows this session: the player is taken to the account screen. */
export async function endSession(session: Session | undefined): Promise<void> {
  // Saved at the same moment, what this tab holds would come back over what the other one has just put away.
  await new Promise((resolve) => setTimeout(resolve, SAVED_ELSEWHERE));
  if (!isOpen(session) || renewedElsewhere(session)) return;
  markEnded(session);
  // Who has signed out in another tab must not come back into the save by this one.
  const server = serverUrl();
  const saved = savedByAnother('auths');
  if (saved && saved[server]?.id !== session.id) {
    if (saved[server]) state.auths[server] = saved[server];
    else delete state.auths[server];
    // Nor must a profile that was deleted there be shown to everybody by the next guest here.
    takeBack(false);
  }
  disconnectRoom();
  emit('korvane-account-expired');
  emit('korvane-session-ended');
  persist();
}

/**
 * The server refused to renew a guest session. A guest who comes back after a long time finds that out while
 * the session opens in the background, and must not be torn from what they are doing: the account screen
 * offers a new profile when they get there. At an online table there is nothing left to stay for.
 */
export async function endGuestSession(session: Session): Promise<void> {
  const inBackground =
    opening.current?.session === session && !state.online.room && !state.online.recoveringActive;
  if (!inBackground) await endSession(session);
  else if (isOpen(session)) {
    markEnded(session);
    persist();
    emit('korvane-refresh');
  }
}
