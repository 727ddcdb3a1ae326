import type { Session } from '../../shared/protocol/session';
import { emit } from './events';
import { oneTabAtATime } from './one-tab';
import { change, hearOthers } from './persist';
import { disconnectRoom } from './room-stream';
import { currentSession, serverUrl } from './server';
import { state } from './state';

export interface Opening {
  server: string;
  playerId: string | undefined;
  result: Promise<Session>;
}

/** The one opening of a session in flight. It stands here because it decides how a refused session ends. */
export const opening: { current?: Opening } = {};

/** A new record for the server, with which all tabs go on. */
export const installSession = (server: string, session: Session): boolean =>
  change(({ auths }) => (auths[server] = session));

/** Changes the record of the session that is open here. */
export const changeSession = (alter: (session: Session) => unknown): boolean => {
  const server = serverUrl();
  return change(({ auths }) => auths[server] && alter(auths[server]));
};

let isSwitching = false;

/** Signing in and out counts for every tab, and none of them may take the end of the former session for more. */
export const switchPlayers = <Result>(work: () => Promise<Result>): Promise<Result> =>
  oneTabAtATime('player', async () => {
    isSwitching = true;
    return work().finally(() => {
      isSwitching = false;
    });
  });

/** By then every tab can read what another one has saved. */
const READABLE = 1000;

/** The server refuses a session: another tab may just be exchanging it, and will have saved the next one by then. */
async function hearOfSwitch(): Promise<void> {
  if (isSwitching) return;
  await oneTabAtATime('player', async () => {});
  await new Promise((resolve) => setTimeout(resolve, READABLE));
  hearOthers();
}

function isOpen(session: Session | undefined): boolean {
  const held = currentSession();
  return held !== undefined && held.token === session?.token && !held.revoked;
}

/** The record stays, so that the session is not opened again behind the player's back. */
function markEnded(): void {
  state.activeSession = undefined;
  changeSession((session) => Object.assign(session, { expired: true, revoked: true }));
}

/** Another tab has had the same player's session renewed. */
export async function renewedElsewhere({ id, token }: Session): Promise<Session | undefined> {
  await hearOfSwitch();
  const held = currentSession();
  return held?.id === id && held.token !== token && !held.revoked ? held : undefined;
}

/** The server no longer knows this session: the player is taken to the account screen. */
export async function endSession(session: Session | undefined): Promise<void> {
  await hearOfSwitch();
  if (!isOpen(session)) return;
  markEnded();
  askToSignIn();
}

function askToSignIn(): void {
  disconnectRoom();
  emit('korvane-account-expired');
  emit('korvane-session-ended');
}

const isOnline = () => state.online.room !== undefined || state.online.recoveringActive === true;

/** Another tab has found that out, and told the player. At an online table there is nothing left to stay for. */
export function followEnd(): void {
  if (isOnline()) askToSignIn();
  else emit('korvane-account-expired');
}

/**
 * The server refused to renew a guest session. A guest who comes back after a long time finds that out while
 * the session opens in the background, and must not be torn from what they are doing: the account screen
 * offers a new profile when they get there. At an online table there is nothing left to stay for.
 */
export async function endGuestSession(session: Session): Promise<void> {
  const inBackground = opening.current?.playerId === session.id && !isOnline();
  if (!inBackground) await endSession(session);
  else if (isOpen(session)) {
    markEnded();
    emit('korvane-refresh');
  }
}
