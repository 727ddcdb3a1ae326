// @vitest-environment happy-dom
import { beforeEach, expect, it, vi } from 'vitest';
import './boot';
import { initialState } from './initial-state';
import { change, hearOthers, persist, persistSoon } from './persist';
import { forgetPlaces, rememberSave, SAVE_KEY, takeGame } from './save';
import { state } from './state';

const saved = () => JSON.parse(localStorage.getItem(SAVE_KEY)!);
/**
 * Writes past this tab's own bookkeeping. The numbers in `tabs` are copied along, so `hear` finds
 * this tab's last write contained in the other tab's save.
 */
const saveElsewhere = (changes: object) =>
  localStorage.setItem(SAVE_KEY, JSON.stringify({ ...saved(), ...changes }));

beforeEach(() => {
  document.body.innerHTML = '<div id="toast-root"></div>';
  localStorage.clear();
  Object.assign(state, initialState({ data: {}, recovered: false }));
  // Has to follow the reset of the state, because it copies place and game from there. With `null`
  // as the last text, `persist` can't conclude that everything is saved already.
  rememberSave(null);
  persist();
});

it('makes each change to what another tab has saved, however often', () => {
  for (const round of [1, 2, 3]) {
    const { rulePresets, settings, stats } = saved();
    saveElsewhere({
      rulePresets: [`Noël ${round}`, ...rulePresets],
      settings: { ...settings, volume: round / 10 },
      stats: { ...stats, played: stats.played + 1 },
    });
    // Both tabs add one game per round, so neither may overwrite the other: `played` goes from 0
    // to 1 elsewhere and to 2 here, which makes 2 * round.
    change((shared) => {
      shared.rulePresets = [`Été ${round}`, ...shared.rulePresets];
      shared.settings.sound = round === 2;
      shared.stats.played++;
    });
    for (const everywhere of [saved(), state])
      expect(everywhere).toMatchObject({
        rulePresets: [`Été ${round}`, `Noël ${round}`],
        settings: { volume: round / 10, sound: round === 2 },
        stats: { played: 2 * round },
      });
    // A removal has to last too, and it leaves the list empty for the next round.
    change((shared) => (shared.rulePresets = []));
    expect(saved().rulePresets).toEqual([]);
  }
});

it('makes a change again, once, that another tab has written over before it could read it', () => {
  const unread = saved();
  change(({ stats }) => stats.won++);
  // The other tab starts from the save before the change, so its number for this tab is one write
  // behind. That tells `hearOthers` that the win is missing.
  localStorage.setItem(
    SAVE_KEY,
    JSON.stringify({ ...unread, tutorial: 3, tabs: { other: 1, ...unread.tabs } }),
  );
  hearOthers();
  expect(saved()).toMatchObject({ stats: { won: 1 }, tutorial: 3 });
  // This time the numbers include the repeated write, so `won` must stay 1 and not become 2.
  // `tabs` goes last because `NUMBERS` matches only at the end of the text.
  const { tabs, ...rest } = saved();
  localStorage.setItem(SAVE_KEY, JSON.stringify({ ...rest, tutorial: 4, tabs: { ...tabs, other: 2 } }));
  hearOthers();
  expect(saved()).toMatchObject({ stats: { won: 1 }, tutorial: 4 });
});

it('keeps what found no room, and makes it again to what another tab has saved meanwhile', () => {
  const saves = localStorage;
  const setItem = () => {
    throw new Error('full');
  };
  // Reading still works and only writing fails, as on a full device. The win stays in the state
  // and is later added to the 4 of the other tab, which gives 5.
  vi.stubGlobal('localStorage', { getItem: (key: string) => saves.getItem(key), setItem });
  expect(change(({ stats }) => stats.won++)).toBe(false);
  vi.unstubAllGlobals();
  saveElsewhere({ stats: { ...state.stats, won: 4 }, tutorial: 3 });
  persist();
  expect(saved()).toMatchObject({ stats: { won: 5 }, tutorial: 3 });
});

it('takes nothing away that another tab has written a moment ago and that can’t be read here yet', () => {
  // Storage keeps showing the old text. As nothing has changed here, `writeSave` finds its content
  // equal to `lastText` and must not write at all.
  const [text, setItem] = [localStorage.getItem(SAVE_KEY), vi.fn()];
  vi.stubGlobal('localStorage', { getItem: () => text, setItem });
  persist();
  vi.unstubAllGlobals();
  expect(setItem).not.toHaveBeenCalled();
});

// The columns are the other tab's game id, the version here, the version there and the one that
// wins. 7 - 5 is ahead, 7 - 9 is behind, and a different id counts as infinitely far ahead, so 1
// beats 9.
it.each([
  ['that another window has reached', 'same', 5, 7, 7],
  ['that this window has reached', 'same', 9, 7, 9],
  ['of a game that another window has dealt', 'new', 9, 1, 1],
])('keeps the later position: the one %s', (_, theirId, ownVersion, theirVersion, kept) => {
  const hand = [{ id: 'a', rank: 'A', suit: 'hearts' }];
  const players = ['you', 'robot'].map((id) => ({ id, name: id, hand }));
  const piles = { discard: hand, drawPile: hand, events: [], finishedIds: [], eliminatedIds: [] };
  const position = (version: number) =>
    ({ version, players, ...piles, rules: {}, phase: 'playing', currentPlayerId: 'you' }) as never;
  // Saved once first, so that `own` holds this game id; otherwise `movesAhead` would take the game
  // as dealt here and answer -1.
  Object.assign(state, { offlineId: 'same', offline: position(4) });
  persist();
  saveElsewhere({ offlineId: theirId, offline: position(theirVersion) });
  state.offline = position(ownVersion);
  persist();
  const game = { offlineId: theirId, offline: { version: kept } };
  expect(saved()).toMatchObject(game);
  takeGame();
  expect(state).toMatchObject(game);
});

it('knows in which room the player is, whatever the tabs do that are elsewhere', () => {
  const seat = (code: string) => ({ mode: 'online', code, server: '', lobby: true }) as const;
  saveElsewhere({ lastRoom: 'ABC123', activeSession: seat('ABC123') });
  change(({ settings }) => (settings.sound = false));
  expect(saved().activeSession).toEqual(seat('ABC123'));
  expect(state.activeSession, 'this tab is not there').toBeUndefined();
  // Clears only the remembered place of the save. This tab has nothing of its own to say, so
  // `persist` writes the emptied values.
  forgetPlaces();
  persist();
  expect(saved(), 'somebody else has signed in here').toMatchObject({ lastRoom: '' });
  expect(saved().activeSession).toBeUndefined();

  Object.assign(state, { activeSession: seat('DEF456') });
  // With a room in `online`, `placeToSave` takes the whole place from this tab, so the seat comes
  // back after another tab has dropped it.
  state.online.room = { code: 'DEF456' } as typeof state.online.room;
  persist();
  saveElsewhere({ activeSession: undefined });
  persist();
  expect(saved().activeSession).toEqual(seat('DEF456'));
  // The seat is empty here, while the save still holds what this tab wrote, so the tab may take it
  // back.
  Object.assign(state, { activeSession: undefined });
  state.online.room = undefined;
  persist();
  expect(saved().activeSession).toBeUndefined();
});

// `hear` remembers such a text but takes nothing from it for want of a `version`. The state then
// differs from `lastText` and is written in full.
it.each(['{"version":', '[]', '{}'])('replaces %s by a whole save', (text) => {
  localStorage.setItem(SAVE_KEY, text);
  expect(persist()).toBe(true);
  expect(saved()).toMatchObject({ version: 1, profile: state.profile });
});

it('waits for no quiet moment while the application sleeps', () => {
  // The idle callback never comes, so only a write made at once can pass.
  vi.stubGlobal('requestIdleCallback', () => {});
  Object.assign(state, { offlineId: 'left' });
  Object.assign(state.page, { appSuspended: true });
  persistSoon();
  state.page.appSuspended = false;
  expect(saved().offlineId).toBe('left');
});

it('goes on with the record of a session that another tab has had renewed', () => {
  const server = 'https://jeu.example';
  change((shared) => (shared.auths = { [server]: { id: 'ana', token: 'a', revoked: true } }));
  const held = state.auths[server];
  saveElsewhere({ auths: { [server]: { id: 'ana', token: 'b' } } });
  hearOthers();
  // The object itself must survive, since `room-connection.ts` compares session records by
  // identity. Its old fields are deleted first, or `revoked` would outlive the renewal.
  expect(state.auths[server]).toBe(held);
  expect(held).toEqual({ id: 'ana', token: 'b' });
});
