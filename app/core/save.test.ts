// @vitest-environment happy-dom
import { beforeEach, expect, it, vi } from 'vitest';
import './boot';
import { persist, persistSoon } from './persist';
import { SAVE_KEY, takeGameBack } from './save';
import { state } from './state';

const saved = () => JSON.parse(localStorage.getItem(SAVE_KEY)!);
const saveElsewhere = (changes: object) =>
  localStorage.setItem(SAVE_KEY, JSON.stringify({ ...saved(), ...changes }));

beforeEach(() => {
  state.online.room = undefined;
  state.lastRoom = '';
  persist();
});

it('writes over another tab’s save only what has changed here', () => {
  saveElsewhere({ offlineId: 'theirs', lastRoom: 'ABC123', activeSession: undefined });
  state.lastRoom = 'DEF456';
  persist();
  persist();
  expect(saved()).toMatchObject({ offlineId: 'theirs', lastRoom: 'DEF456' });
  takeGameBack();
  expect(state.offlineId).toBe('theirs');
});

it.each([
  ['that another window has reached', 'same', 5, 7, 7],
  ['that this window has reached', 'same', 9, 7, 9],
  ['of a game that another window has dealt', 'new', 9, 1, 1],
])('keeps the later position: the one %s', (_, theirId, ownVersion, theirVersion, kept) => {
  const position = (version: number) => ({ version, players: [] }) as unknown as typeof state.offline;
  Object.assign(state, { offlineId: 'same', offline: position(4) });
  persist();
  saveElsewhere({ offlineId: theirId, offline: position(theirVersion) });
  state.offline = position(ownVersion);
  persist();
  expect(saved()).toMatchObject({ offlineId: theirId, offline: { version: kept } });
});

it('keeps the way back to the room when another tab is told that its own is over', () => {
  const activeSession = {
    mode: 'online',
    code: 'ABC123',
    server: 'https://jeu.example',
    lobby: true,
  } as const;
  Object.assign(state, { lastRoom: 'ABC123', activeSession });
  Object.assign(state.online, { room: { code: 'ABC123' } });
  persist();
  saveElsewhere({ lastRoom: '', activeSession: undefined });
  persist();
  expect(saved()).toMatchObject({ lastRoom: 'ABC123', activeSession });
});

it.each(['{"version":', '[]', '{}'])('replaces %s by a whole save', (text) => {
  localStorage.setItem(SAVE_KEY, text);
  expect(persist()).toBe(true);
  expect(saved()).toMatchObject({ version: 1, profile: state.profile });
});

it('waits for no quiet moment while the application sleeps', () => {
  vi.stubGlobal('requestIdleCallback', () => {});
  Object.assign(state, { offlineId: 'left' });
  Object.assign(state.page, { appSuspended: true });
  persistSoon();
  state.page.appSuspended = false;
  expect(saved().offlineId).toBe('left');
});
