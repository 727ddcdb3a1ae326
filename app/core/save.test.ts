// @vitest-environment happy-dom
import { beforeEach, expect, it, vi } from 'vitest';
import './boot';
import { initialState } from './initial-state';
import { persist, persistSoon } from './persist';
import { rememberSave, SAVE_KEY, takeBack } from './save';
import { state } from './state';

const saved = () => JSON.parse(localStorage.getItem(SAVE_KEY)!);
const saveElsewhere = (changes: object) =>
  localStorage.setItem(SAVE_KEY, JSON.stringify({ ...saved(), ...changes }));

beforeEach(() => {
  localStorage.clear();
  Object.assign(state, initialState({ data: {}, recovered: false }));
  rememberSave(null);
  persist();
});

it('writes over another tab’s save only what has changed here', () => {
  saveElsewhere({ offlineId: 'theirs', lastRoom: 'ABC123', activeSession: undefined });
  state.lastRoom = 'DEF456';
  persist();
  persist();
  expect(saved()).toMatchObject({ offlineId: 'theirs', lastRoom: 'DEF456' });
  takeBack();
  expect(state.offlineId).toBe('theirs');
});

it('takes nothing away that another tab has written a moment ago and that can’t be read here yet', () => {
  const [text, setItem] = [localStorage.getItem(SAVE_KEY), vi.fn()];
  vi.stubGlobal('localStorage', { getItem: () => text, setItem });
  persist();
  vi.unstubAllGlobals();
  expect(setItem).not.toHaveBeenCalled();
});

it('keeps what was added, changed and taken away in two tabs, however often', () => {
  const preset = (name: string) => ({ name });
  const names = (presets: unknown[]) => presets.map((entry) => (entry as { name: string }).name);
  state.rulePresets = [preset('Ancienne')];
  state.settings.volume = 0.75;
  persist();
  for (const round of ['1', '2', '3']) {
    const { rulePresets, settings } = saved();
    saveElsewhere({
      rulePresets: [preset(`Noël ${round}`), ...rulePresets],
      settings: { ...settings, volume: 0.1 * Number(round) },
    });
    state.rulePresets = [preset(`Été ${round}`), ...state.rulePresets];
    state.settings.sound = !state.settings.sound;
    persist();
    expect(saved()).toMatchObject({ settings: { volume: 0.1 * Number(round), sound: state.settings.sound } });
    expect(names(saved().rulePresets).slice(0, 2)).toEqual([`Été ${round}`, `Noël ${round}`]);
    expect(takeBack(), 'the other tab’s is new here').toBe(true);
    expect(state.rulePresets).toEqual(saved().rulePresets);

    state.rulePresets = state.rulePresets.slice(2);
    persist();
    expect(names(saved().rulePresets), 'taken away again').toEqual(['Ancienne']);
    expect(takeBack()).toBe(false);
  }
});

it('takes nothing over from another player, who has signed in elsewhere while this one is in a room', () => {
  const [server, profile] = ['https://jeu.example', { name: 'Ana', avatar: 'gold' }];
  Object.assign(state, { server, profile, auths: { [server]: { id: 'ana', token: 'a' } } });
  state.online.room = { code: 'ABC123' } as typeof state.online.room;
  persist();
  const theirs = {
    profile: { name: 'Bea', avatar: 'toon-3' },
    auths: { [server]: { id: 'bea', token: 'b' } },
  };
  saveElsewhere(theirs);
  takeBack();
  expect(state.profile).toEqual(profile);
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

it.each<[who: string, account: true | undefined, found: string]>([
  ['a guest finds the way back', undefined, 'ana'],
  ['an account is gone that was signed out', true, 'bea'],
])('knows after a reload in a room who plays, whatever another tab has done: %s', (_, account, found) => {
  const server = 'https://jeu.example';
  Object.assign(state, { server, auths: { [server]: { id: 'ana', token: 'a', account } } });
  state.online.room = { code: 'ABC123' } as typeof state.online.room;
  persist();
  saveElsewhere({ auths: { [server]: { id: 'bea', token: 'b' } } });
  persist();
  expect(saved().auths[server].id).toBe(found);
});
