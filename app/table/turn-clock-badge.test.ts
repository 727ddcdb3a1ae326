// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest';
import { position } from '../../shared/game/fixtures';
import type { Room } from '../../shared/protocol/room';
import { installRoom } from '../core/room-record';
import { state } from '../core/state';
import { canReclaimTurn } from '../core/turn-clock-state';
import { setMode, setRoute } from '../core/whereabouts';
import { fill } from '../kit/fill';
import { startTurnClockBadge, syncTurnClock, turnClockHTML } from './turn-clock-badge';

vi.useFakeTimers({ now: 1_000_000 });
// Must follow the fake timers, or its interval would run on real time. It is started once for all
// tests, as each call adds another interval.
startTurnClockBadge();

/**
 * The turn lasts 65 seconds from the faked present, hence the 1:05 below.
 */
const turn = { turnDeadline: 1_065_000, turnStartedAt: 1_000_000, turnPlayerId: 'you', turnWindow: 'turn' };
const badge = () => document.querySelector<HTMLElement>('.turn-clock')!;
const shown = () => (badge().hidden ? 'hidden' : badge().textContent);

beforeEach(() => {
  const offline = position({ hands: ['4c', '5c'] });
  offline.players[0]!.id = 'you';
  offline.turnClockState = {
    gameId: 'g',
    turn: null,
    inactivity: {},
    temporaryBotIds: ['you'],
    pausedAt: null,
  };
  Object.assign(state, { offline, offlineId: 'g' });
  Object.assign(state.page, { route: 'game', mode: 'offline' });
  // A copy, so that a change made to the clock in one test can't reach the next.
  Object.assign(state.table, { offlineTurnClock: { ...turn } });
  vi.setSystemTime(1_000_000);
  fill(document.body, turnClockHTML());
  syncTurnClock();
});

test('the badge counts down, warns, and stops at nothing', () => {
  expect(shown()).toBe('1:05');
  expect(badge().title).toBe('Tour de P1 : 65 secondes restantes');
  expect(badge().classList.contains('turn-clock-urgent')).toBe(false);
  // Ten seconds are left, and the limit itself already counts as urgent.
  vi.advanceTimersByTime(55_000);
  expect(shown()).toBe('0:10');
  expect(badge().classList.contains('turn-clock-urgent')).toBe(true);
  // This goes ten seconds past the deadline; the count stays at zero instead of turning negative.
  vi.advanceTimersByTime(20_000);
  expect(shown()).toBe('0:00');
  setRoute('home');
  syncTurnClock();
  expect(shown()).toBe('hidden');
});

test('a record of the server counts by the server’s clock, read when it arrives', () => {
  const serverTime = 998_000;
  setMode('online');
  installRoom({ ...turn, code: 'AB12CD', turnWindow: 'doubleZobra', serverTime } as Room);
  syncTurnClock();
  // The server is at 998 000, two seconds before the turn starts. Counting from there would give
  // 1:07; the start is the earliest moment that counts.
  expect(shown(), 'the server’s turn has not even begun').toBe('1:05');
  state.page.appSuspended = true;
  installRoom({ ...state.online.room!, serverTime });
  // The server has now reached 1 010 000, which leaves 55 seconds. Were its time compared with the
  // local clock only on waking, these 12 seconds would be lost and the badge would show 1:05.
  vi.advanceTimersByTime(12_000);
  state.page.appSuspended = false;
  syncTurnClock();
  expect(shown(), 'the page was out of sight when the record came').toBe('0:55');
  expect(badge().getAttribute('aria-label')).toBe('Réponse au Zobra : 55 secondes restantes');
});

test('the seat can be taken back from the robot of this game only, while the player is in it', () => {
  expect(canReclaimTurn()).toBe(true);
  state.offline!.finishedIds = ['you'];
  expect(canReclaimTurn()).toBe(false);
  state.offline!.finishedIds = [];
  // The clock state belongs to game `g`, so under another game's id it gives neither a seat to
  // reclaim nor a badge.
  state.offlineId = 'another';
  expect(canReclaimTurn()).toBe(false);
  syncTurnClock();
  expect(shown()).toBe('hidden');
});
