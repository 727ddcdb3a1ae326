// @vitest-environment happy-dom

import { beforeEach, expect, it, vi } from 'vitest';
import type { PresenceReport } from '../../../shared/protocol/people';
import type { Session } from '../../../shared/protocol/session';
import { emit } from '../../core/events';
import { found } from '../../core/fixtures';
import { initialState } from '../../core/initial-state';
import { state } from '../../core/state';
import { startAppPresence } from './app-presence';

const SERVER = 'https://jeu.example';
const DAY = 24 * 60 * 60_000;

/**
 * The token is kept with each report, so a test can tell which session sent it.
 */
let reports: (PresenceReport & { token: string })[];
let paths: string[];
let accepts: (token: string) => boolean;
let isHidden = false;

Object.defineProperty(document, 'hidden', { get: () => isHidden });

/**
 * The flag has to change before the event, since listeners read `document.hidden` when it arrives.
 */
function show(visible: boolean): void {
  isHidden = !visible;
  document.dispatchEvent(new Event('visibilitychange'));
}

beforeEach(() => {
  vi.useFakeTimers();
  Object.assign(state, initialState({ data: {}, recovered: false }), { server: SERVER });
  reports = [];
  paths = [];
  accepts = () => true;
  vi.stubGlobal('fetch', async (address: string, { headers, body }: RequestInit) => {
    const path = new URL(address).pathname;
    const token = ((headers as Record<string, string>).Authorization ?? '').replace('Bearer ', '');
    paths.push(path);
    if (path === '/health') return Response.json({ service: 'Korvane' });
    // Renewal is answered before `accepts` is asked, so it succeeds even when the old token is
    // refused.
    if (path === '/v1/session/renew')
      return Response.json({ id: 'me', token: 'new', recoveryToken: 'session.b' });
    if (path === '/v1/me') return Response.json({ id: 'me', name: state.profile.name });
    // A report is recorded before its token is judged, so refused ones are in the list too.
    if (path === '/v1/presence') reports.push({ ...JSON.parse(String(body)), token });
    return Response.json({}, { status: accepts(token) ? 200 : 401 });
  });
});

const sent = () => reports.map(({ active, sequence }) => `${active ? 'here' : 'gone'} ${sequence}`);
const guest = (rest: Partial<Session> = {}): Session => ({
  id: 'me',
  token: 'old',
  recoveryToken: 'session.a',
  ...rest,
});

// Reports 1 to 3 fall at 0, 25 and 50 seconds. Hiding sends number 4, and neither the second
// hiding nor the hidden minute adds another. Showing the page sends number 5 without waiting for
// the next 25 seconds.
it('says every 25 seconds that the page is there, and once that it is gone', async () => {
  found.auths[SERVER] = guest();
  startAppPresence();
  await vi.advanceTimersByTimeAsync(50_000);
  show(false);
  show(false);
  await vi.advanceTimersByTimeAsync(60_000);
  show(true);
  await vi.advanceTimersByTimeAsync(0);
  expect(sent()).toEqual(['here 1', 'here 2', 'here 3', 'gone 4', 'here 5']);
});

// The first case can be seen from the session itself, as it ended a day ago; the second comes to
// light only through the server's 401.
it.each<[string, Partial<Session>]>([
  ['has run out', { expiresAt: Date.now() - DAY }],
  ['is refused', {}],
])('keeps a guest whose session %s', async (_, rest) => {
  const held = guest(rest);
  found.auths[SERVER] = held;
  accepts = (token) => token !== 'old';
  const ended = vi.fn();
  addEventListener('korvane-session-ended', ended);
  // `startAppPresence` isn't called in this test; the event reaches what is already listening.
  emit('korvane-account-changed');
  await vi.advanceTimersByTimeAsync(0);
  expect(state.auths[SERVER]).toMatchObject({ id: 'me', token: 'new' });
  expect(ended).not.toHaveBeenCalled();
  const beats = reports.filter(({ active }) => active).map(({ token }) => token);
  // A session known to be over is renewed before the first report, so the old token never goes
  // out. A refused one is tried first, then the report is repeated with the new token.
  expect(beats).toEqual(rest.expiresAt ? ['new'] : ['old', 'new']);
});
