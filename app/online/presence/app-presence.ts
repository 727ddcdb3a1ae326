import type { PresenceReply, PresenceReport } from '../../../shared/protocol/people';
import type { Session } from '../../../shared/protocol/session';
import { renewSession } from '../../core/api';
import { on } from '../../core/events';
import { native } from '../../core/native';
import { pageId } from '../../core/page-id';
import { createScopedRefresh } from '../../core/scoped-refresh';
import { currentSession, serverUrl } from '../../core/server';
import { session } from '../../core/session';
import { endSession } from '../../core/session-life';
import { unchanged } from '../../core/stale';
import { state } from '../../core/state';
import { uuid } from '../../core/uuid';
import { wantsNoCounting } from './privacy-signals';

const BEAT = 25_000;
const TIMEOUT = 12_000;
const VISIT_PAUSE = 30 * 60_000;

/** Where the page counts as present, and under which session. */
interface Binding {
  server: string;
  token: string;
}

let sequence = 0;
let binding: Binding | undefined;
let isBusy = false;
let asksAgain = false;
let isPaused = false;
let hasStarted = false;
let visitId = uuid();
let isVisitKnown = false;
let lastActive = 0;
/** Rises with every change of player; what was begun before no longer counts. */
let generation = 0;
let request: AbortController | undefined;

const isPresent = () => !isPaused && !document.hidden && navigator.onLine !== false;

function report(
  { server, token }: Binding,
  content: Pick<PresenceReport, 'active' | 'trackVisit' | 'visitId'>,
  options: RequestInit,
): Promise<Response> {
  const body: PresenceReport = {
    clientId: pageId,
    sequence: ++sequence,
    platform: native ? 'android' : 'web',
    ...content,
  };
  return fetch(`${server}/v1/presence`, {
    method: 'POST',
    headers: { Authorization: `Bearer ${token}`, 'Content-Type': 'application/json' },
    body: JSON.stringify(body),
    credentials: 'omit',
    cache: 'no-store',
    ...options,
  });
}

/** The page is gone, or somebody else's; the server need not wait until it misses the next beat. */
function release(): void {
  if (!binding) return;
  const former = binding;
  binding = undefined;
  report(former, { active: false }, { keepalive: true }).catch(() => {});
}

async function beat(): Promise<void> {
  if (!isPresent()) return release();
  if (isBusy) {
    asksAgain = true;
    return;
  }
  isBusy = true;
  try {
    await sendBeat();
  } catch {
    // The next beat tries again; playing without a connection goes on.
  } finally {
    isBusy = false;
    if (asksAgain) {
      asksAgain = false;
      void beat();
    }
  }
}

const hasRunOut = ({ expiresAt = Infinity }: Session) => expiresAt <= Date.now();

async function sendBeat(): Promise<void> {
  const begun = generation;
  const held = currentSession();
  // A guest comes back with an old token: the first beat must not be what ends that session.
  if (!held || (!held.account && hasRunOut(held))) await session();
  const current = currentSession();
  if (begun !== generation || !isPresent() || !current || current.expired) return;
  const server = serverUrl();
  const { token } = current;
  if (binding && (binding.server !== server || binding.token !== token)) release();

  if (lastActive && Date.now() - lastActive >= VISIT_PAUSE) newVisit();
  lastActive = Date.now();
  const reported = native && !isVisitKnown && !wantsNoCounting() ? visitId : undefined;

  const mine = { server, token };
  binding = mine;
  const isSamePlayer = unchanged(() => [generation, currentSession()?.token]);
  const counts = () => isSamePlayer() && binding === mine && !currentSession()?.revoked && isPresent();
  // What the server says now of a room that is being left is no news.
  const hadRoom = state.online.room !== undefined;
  const mineRequest = new AbortController();
  request = mineRequest;
  const timer = setTimeout(() => mineRequest.abort(), TIMEOUT);
  try {
    const response = await report(
      mine,
      { active: true, ...(reported && { trackVisit: true, visitId: reported }) },
      { signal: mineRequest.signal },
    );
    if (!counts()) return;
    if (response.status === 401) await takeRefusal(current);
    else if (response.ok) {
      const { accepted, table } = (await response.json()) as Partial<PresenceReply>;
      if (!counts()) return;
      if (table !== undefined && !hadRoom) noteTable(table ?? undefined);
      if (reported && accepted === true && visitId === reported) isVisitKnown = true;
    }
  } finally {
    clearTimeout(timer);
    if (request === mineRequest) request = undefined;
  }
}

/** A guest keeps identity and friends: the recovery code opens a new session of the same player. */
async function takeRefusal(refused: Session): Promise<void> {
  if (refused.account) await endSession(refused);
  else {
    await renewSession(refused);
    asksAgain = true;
  }
}

function newVisit(): void {
  visitId = uuid();
  isVisitKnown = false;
}

const refresh = createScopedRefresh(() => ['home', 'online'].includes(state.page.route));

/** The way back to a running game is found on every device of its player. */
function noteTable(table?: string): void {
  if (state.online.room || state.online.table === table) return;
  state.online.table = table;
  refresh();
}

function dropPlayer(): void {
  generation++;
  noteTable();
  request?.abort();
  release();
}

on('korvane-session-ended', dropPlayer);
on('korvane-account-expired', dropPlayer);

/** Tells the server, while the page is in front of the player, that somebody is there. */
export function startAppPresence(): void {
  if (hasStarted) return;
  hasStarted = true;
  setInterval(beat, BEAT);
  document.addEventListener('visibilitychange', beat);
  addEventListener('pagehide', release);
  addEventListener('offline', release);
  addEventListener('online', beat);
  on('korvane-presence-pause', () => {
    isPaused = true;
    release();
  });
  on('korvane-presence-resume', () => {
    isPaused = false;
    void beat();
  });
  on('korvane-account-changed', () => {
    dropPlayer();
    newVisit();
    lastActive = 0;
    void beat();
  });
  void beat();
}
