/*
 * Keeps the object library of the current server up to date. A request first restores a later copy
 * from the response cache, then waits for the session, asks the server, and installs, stores and
 * announces the answer. Between these steps it checks that its number is still the latest and the
 * connection unchanged, so an overtaken answer is dropped. `initializeObjectLibrary` has to
 * connect the host before `libraryReady` can work; `startObjectLibrary` then refreshes on a timer
 * and on events.
 */
import type { LibrarySnapshot } from '../../shared/object-registry';
import { fetchInTurn } from '../../shared/protocol/crowd';
import type { Session } from '../../shared/protocol/session';
import { emit, on } from '../core/events';
import { fetchWatched } from '../core/watched-stream';
import {
  assertCurrent,
  bearer,
  connectHost,
  currentOrigin,
  currentOwner,
  currentSession,
  type LibraryDependencies,
  libraryHost,
  type Owner,
} from './library-host';
import { confirmOwner, currentSnapshot, installSnapshot, installStored } from './library-items';
import { cachedSnapshot, libraryAddress, storeSnapshot } from './library-storage';
import { readSnapshot } from './publication';

const PAUSE = 30_000;
const TIMEOUT = 15_000;
const LIBRARY_ROUTES = ['salon', 'shop', 'inventory'];
const EDITED = 'input:not([type]), input[type=text], input[type=search], input[type=range], textarea, select';

interface Request {
  origin: string;
  session: Session | undefined;
  result: Promise<LibrarySnapshot>;
}

/**
 * Keyed by server and token; the time is noted before the request, so failed ones count towards
 * the pause as well.
 */
const attempts = new Map<string, number>();
/** Every request takes the next number; one that no longer holds the last has been overtaken. */
let generation = 0;
let pending: Request | undefined;
let started = false;

export function initializeObjectLibrary(dependencies?: LibraryDependencies): void {
  if (dependencies) {
    connectHost(dependencies);
    delete dependencies.state.library.objectLibrary;
  }
  installStored();
}

/** These pages are drawn anew from here. */
export const onLibraryRoute = (): boolean => LIBRARY_ROUTES.includes(libraryHost()?.state.page.route ?? '');

function announce({ version }: LibrarySnapshot): void {
  emit('korvane-library-changed', { version });
  // A screen that is drawn anew would take the field from under the player's hands.
  if (onLibraryRoute() && !document.activeElement?.matches(EDITED)) emit('korvane-refresh');
}

/** The response cache may hold a later copy than the smaller storage had room for. */
async function restoreCached(origin: string): Promise<void> {
  const cached = await cachedSnapshot(origin);
  if (!cached || origin !== currentOrigin()) return;
  const held = currentSnapshot();
  // On equal times the held copy stays, which spares the screens a needless redraw.
  if (held && cached.cachedAt <= held.cachedAt) return;
  installSnapshot(origin, cached);
  announce(cached);
}

async function fetchSnapshot(owner: Owner, assertLatest: () => void): Promise<LibrarySnapshot> {
  const held = currentSnapshot();
  // A snapshot with a restriction version counts as incomplete: no version is sent for it, so the
  // server is asked for the full body.
  const complete = held && !held.restrictionVersion ? held : undefined;
  const headers = {
    Accept: 'application/json',
    ...bearer(owner.token),
    ...(complete && { 'If-None-Match': `"${complete.version}"` }),
  };
  const ask = () => fetchWatched(libraryAddress(owner.origin), { headers }, TIMEOUT);
  const response = await fetchInTurn(ask, owner.isCurrent).catch(() => {
    throw new Error('La bibliothèque ne répond pas. Vérifiez la connexion, puis réessayez.');
  });
  assertLatest();
  if (response.status === 304) {
    const current = currentSnapshot();
    if (!current || current.restrictionVersion) {
      throw new Error('La bibliothèque locale doit être retéléchargée.');
    }
    // A copy, because `refresh` writes a new `cachedAt` into it.
    return { ...current };
  }
  if (!response.ok) {
    throw Object.assign(new Error('La bibliothèque est momentanément indisponible.'), {
      status: response.status,
    });
  }
  return readSnapshot(await response.json(), owner.origin);
}

async function refresh(
  origin: string,
  ticket: number,
  adopt: (owner: Owner) => void,
): Promise<LibrarySnapshot> {
  const host = libraryHost()!;
  const latest = () => ticket === generation;
  await restoreCached(origin);
  assertCurrent(latest() && origin === currentOrigin());

  // The session may be replaced during this wait, so the owner is taken afterwards and reported to
  // the waiting request.
  await host.session();
  const owner = currentOwner();
  assertCurrent(latest() && origin === owner.origin);
  adopt(owner);
  const assertLatest = () => assertCurrent(latest() && owner.isCurrent());

  const snapshot = await fetchSnapshot(owner, assertLatest);
  assertLatest();
  snapshot.cachedAt = Date.now();
  // Confirmed before the install, so that whoever reacts to the change finds the context already
  // confirmed.
  confirmOwner();
  installSnapshot(origin, snapshot);
  storeSnapshot(origin, snapshot);
  announce(snapshot);
  return currentSnapshot()!;
}

/** The current library, fetched anew when the last request is a while ago. */
export async function libraryReady({ force = false } = {}): Promise<LibrarySnapshot> {
  if (!libraryHost()) throw new Error('La bibliothèque attend l’initialisation de l’application.');
  const origin = currentOrigin();
  const session = currentSession();
  if (pending && pending.origin === origin && pending.session === session) return pending.result;

  const held = currentSnapshot();
  const attempt = `${origin}|${session?.token ?? ''}`;
  // With no earlier attempt the difference is infinite and a request goes out; 10 seconds after
  // one, the held snapshot is returned, and after 30 a new request starts.
  if (!force && held && Date.now() - (attempts.get(attempt) ?? -Infinity) < PAUSE) return held;
  attempts.set(attempt, Date.now());

  const ticket = ++generation;
  const task: Request = {
    origin,
    session,
    result: refresh(origin, ticket, (owner) => {
      // Runs after the first waits of `refresh`, when `task` is already assigned; callers with the
      // new session then join this request.
      task.session = owner.session;
    }),
  };
  pending = task;
  try {
    return await task.result;
  } catch (failure) {
    // On failure the held snapshot serves instead, provided that the session is the one at the
    // start or the one adopted on the way.
    const sameOwner = [session, task.session].includes(currentSession());
    const current = currentSnapshot();
    if (ticket === generation && origin === currentOrigin() && sameOwner && current) return current;
    throw failure;
  } finally {
    // A newer request may have taken the place and must not be cleared.
    if (pending === task) pending = undefined;
  }
}

const whileVisible = (task: () => Promise<unknown>) => {
  if (document.visibilityState === 'visible') void task().catch(() => {});
};
const refreshNow = () => whileVisible(() => libraryReady({ force: true }));

export function startObjectLibrary(): void {
  if (started) return;
  started = true;
  installStored();
  emit('korvane-library-changed', { version: currentSnapshot()?.version ?? '' });
  window.addEventListener('online', refreshNow);
  on('korvane-object-library-updated', refreshNow);
  on('korvane-application-active', (active) => {
    if (active) refreshNow();
  });
  on('korvane-account-changed', () => {
    // The higher number makes a running request fail its next check, and without `pending` the
    // refresh cannot join it.
    generation++;
    pending = undefined;
    refreshNow();
  });
  document.addEventListener('visibilitychange', () => {
    if (onLibraryRoute()) refreshNow();
  });
  setInterval(() => {
    if (onLibraryRoute()) whileVisible(() => libraryReady());
  }, PAUSE);
  refreshNow();
}
