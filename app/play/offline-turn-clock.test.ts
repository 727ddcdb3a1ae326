/*
 * Drives the offline turn clock through whole turns, with the real rules and a fake time. `table`
 * deals a position, installs a clock on it and syncs once; the tests then move time forward,
 * change the game or the route, and read the result from the published snapshot and the last
 * event. The clock does not watch the state, so a test that changes it must call `sync` itself.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { applyAction, setTemporaryBot } from '../../shared/game';
import { localGame, type Position } from '../../shared/game/fixtures';
import { type ClockedTable, installOfflineTurnClock } from './offline-turn-clock';

const START = 1_000_000;

// Timers and `Date.now()` are faked together, so a deadline and the timer armed for it move in
// step, and only when a test advances them.
beforeEach(() => vi.useFakeTimers({ now: START }));
afterEach(() => vi.useRealTimers());

function table(from: Position) {
  const state: ClockedTable = {
    offline: localGame(from),
    offlineId: 'game-1',
    table: {},
    page: { mode: 'offline', route: 'game' },
  };
  const persist = vi.fn();
  const onTimeout = vi.fn();
  const clock = installOfflineTurnClock({ state, persist, onTimeout, notify: () => {} });
  clock.sync();
  return { state, clock, persist, onTimeout };
}

const secondsLeft = (state: ClockedTable) =>
  (state.table.offlineTurnClock!.turnDeadline! - Date.now()) / 1000;
const lastText = (state: ClockedTable) => state.offline!.events.at(-1)?.text;
/**
 * Goes straight to the rules without telling the clock, which learns of the move at its next
 * `sync`.
 */
const play = (state: ClockedTable, type: 'draw' | 'pass', id = 'you') => {
  state.offline = applyAction(state.offline!, id, { type });
};

// The 90 is used as it stands because it lies within the accepted 30 to 120; the answer to a duel
// finish has a fixed time that the rules of the table do not change.
it.each<[string, Position, number]>([
  ['a turn', { hands: ['3d', '4h'] }, 45],
  ['a long turn', { hands: ['3d', '4h'], rules: { turnSeconds: 90 } }, 90],
  [
    'an answer to a duel finish',
    { hands: ['5h', ''], duelFinish: { playerId: 'P2', responderId: 'P1' } },
    20,
  ],
])('gives %s its time', (_, from, seconds) => {
  expect(secondsLeft(table(from).state)).toBe(seconds);
});

// The motion ends at 950 ms and the clock looks every 100 ms, so the look at 900 still waits and
// the one at 1000 starts the 45 seconds. Motion that begins later no longer delays the time-out.
it('starts to count once the table is still, and then never waits', () => {
  const { state, clock } = table({ hands: ['3d', '4h'], bank: '9h 9d 9s', currentPlayerId: 'P2' });
  expect(state.table.offlineTurnClock).toMatchObject({ turnPlayerId: null, turnDeadline: null });
  state.table.motionUntil = START + 950;
  play(state, 'draw', 'P2');
  clock.sync();
  vi.advanceTimersByTime(900);
  expect(state.table.offlineTurnClock!.turnDeadline).toBeNull();
  vi.advanceTimersByTime(100);
  expect(secondsLeft(state)).toBe(45);
  state.table.cardMotionPending = 1;
  vi.advanceTimersByTime(44_999);
  expect(lastText(state)).toBe('P2 pioche une carte.');
  vi.advanceTimersByTime(1);
  expect(lastText(state)).toBe('P1 pioche une carte.');
});

// The draw comes at 30 s and changes the version, yet the old deadline is carried over: 45 − 30
// leaves 15.
it('keeps the deadline after a playable draw, and times out by keeping the card', () => {
  const { state, clock } = table({ hands: ['3d', '4h'], bank: '9h 5h' });
  vi.advanceTimersByTime(30_000);
  play(state, 'draw');
  clock.responded();
  clock.sync();
  expect(secondsLeft(state)).toBe(15);
  vi.advanceTimersByTime(15_000);
  expect(lastText(state)).toBe('P1 garde sa carte piochée.');
});

// The version changes here too, but no card was drawn, so the running turn is dropped and a full
// one begins.
it('starts anew when anything but a draw changed the position', () => {
  const { state, clock } = table({ hands: ['3d', '4h'] });
  vi.advanceTimersByTime(30_000);
  state.offline = setTemporaryBot(state.offline!, 'P2', false);
  clock.sync();
  expect(secondsLeft(state)).toBe(45);
});

it('keeps its time and its pause through a reload', () => {
  const { state, clock, persist } = table({ hands: ['3d', '4h'] });
  let saved = JSON.stringify(state);
  persist.mockImplementation(() => (saved = JSON.stringify(state)));
  // Stands in for a new start of the application: a second clock works on a parsed copy of the
  // last save, so its timers cannot touch the first game.
  const reload = () => {
    const restored: ClockedTable = JSON.parse(saved);
    installOfflineTurnClock({ state: restored, notify: () => {} }).sync();
    return secondsLeft(restored);
  };
  vi.advanceTimersByTime(35_000);
  expect(reload()).toBe(10);
  clock.pause();
  vi.advanceTimersByTime(120_000);
  expect(reload()).toBe(10);
});

// Both ways of being away are tried: an explicit pause, and a route other than the game, which
// `sync` turns into a pause by itself. The unchanged version shows that no move was made
// meanwhile.
it('stands still while the player is away', () => {
  const { state, clock } = table({ hands: ['3d', '4h'] });
  vi.advanceTimersByTime(35_000);
  clock.pause();
  vi.advanceTimersByTime(120_000);
  clock.resume();
  expect(secondsLeft(state)).toBe(10);

  state.page.route = 'settings';
  clock.sync();
  vi.advanceTimersByTime(60_000);
  state.page.route = 'game';
  clock.sync();
  expect(secondsLeft(state)).toBe(10);
  expect(state.offline!.version).toBe(1);
});

// The first miss counts 1, `responded` sets it back to 0, and the next two misses count 1 and 2.
// That is why three time-outs are needed before the robot sits down.
it('hands the seat to a robot after two missed turns in a row, until the player is back', () => {
  const { state, clock, onTimeout } = table({ hands: ['3d', '4h'], bank: '9h 9d 9h 9d 9s 9s' });
  const missTurn = () => {
    clock.sync();
    vi.advanceTimersByTime(45_000);
  };
  missTurn();
  play(state, 'draw', 'P2');
  clock.responded();
  missTurn();
  play(state, 'draw', 'P2');
  expect(state.table.offlineTurnClock).toMatchObject({ inactivity: { you: 1 }, canReclaim: false });
  expect(clock.reclaim()).toBe(false);
  missTurn();
  expect(onTimeout).toHaveBeenCalledTimes(3);
  expect(lastText(state)).toBe('P1 est absent. Un robot joue temporairement à sa place.');
  expect(state.table.offlineTurnClock).toMatchObject({ temporaryBotIds: ['you'], canReclaim: true });

  expect(clock.reclaim()).toBe(true);
  expect(lastText(state)).toBe('P1 reprend sa place et sa main actuelle.');
  expect(state.table.offlineTurnClock).toMatchObject({
    inactivity: { you: 0 },
    temporaryBotIds: [],
    canReclaim: false,
  });
});

// The new game gets its own turn at 40 s, ending at 85 s. At 50 s the old deadline of 45 s has
// passed without a move, and 35 seconds are left.
it('forgets the turn of another game, and a timer that was overtaken', () => {
  const { state, clock } = table({ hands: ['3d', '4h'] });
  vi.advanceTimersByTime(40_000);
  state.offline = { ...state.offline! };
  state.offlineId = 'game-2';
  clock.sync();
  vi.advanceTimersByTime(10_000);
  expect(state.offline.version).toBe(1);
  expect(secondsLeft(state)).toBe(35);
  clock.destroy();
  vi.advanceTimersByTime(60_000);
  expect(state.offline.version).toBe(1);
});
