// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { createGame, type GameState, withdrawPlayer } from '../../shared/game';
import '../core/boot';
import { bringAbout, found, type Situation } from '../core/fixtures';
import { installHub } from '../core/hub';
import { initialState } from '../core/initial-state';
import { state } from '../core/state';
import { setRoute } from '../core/whereabouts';
import { cancelBot, queueBot } from './robots';

/** `you` have just played, and a robot is on turn. */
function table(seats = 4): GameState {
  const names = ['you', ...Array.from({ length: seats - 1 }, (_, index) => `robot-${index}`)];
  const players = names.map((id) => ({ id, name: id, bot: id !== 'you' }));
  // The turn is set by hand, so the tests don't depend on who would begin after the deal.
  return { ...createGame({ players, seed: 7 }), currentPlayerId: 'robot-0' };
}

/**
 * At a visible table the robots leave the next move to the render. This one passes the request
 * straight on to `queueBot`, and its calls can be counted.
 */
const render = vi.fn(queueBot);

beforeEach(() => {
  vi.useFakeTimers();
  render.mockClear();
  installHub({ render });
  document.body.innerHTML = '<div id="toast-root"></div>';
  Object.assign(state, initialState({ data: {}, recovered: false }), {
    offline: table(),
    server: 'https://jeu.example',
    offlineId: 'first',
  });
  Object.assign(state.page, { route: 'game' });
  found.settings.botPace = 'quick';
});
afterEach(() => {
  // The pending robot is kept in the module and would outlive the test. It is cleared while the
  // fake timers that issued it are still in place.
  cancelBot();
  vi.useRealTimers();
});

const LONGEST_THOUGHT = 1100 + 500 + 900;
const version = () => state.offline!.version;

it.each<[string, () => Situation, boolean]>([
  ['at the table', () => ({}), true],
  ['behind another screen', () => ({ page: { route: 'home' } }), false],
  ['while the player is online', () => ({ page: { mode: 'online' } }), false],
  ['while the page sleeps', () => ({ page: { appSuspended: true } }), false],
  [
    'for somebody who is out of the round',
    () => ({ offline: { ...table(), finishedIds: ['you'] }, page: { route: 'home' } }),
    true,
  ],
  ['on the player’s own turn', () => ({ offline: { ...table(), currentPlayerId: 'you' } }), false],
  ['after the round', () => ({ offline: { ...table(), phase: 'roundOver', finishedIds: ['you'] } }), false],
])('a robot moves %s: %o %s', (_, change, moves) => {
  bringAbout(change());
  // Read only after the situation has been brought about, since that may replace the game. A move
  // shows as a higher version.
  const before = version();
  queueBot();
  vi.advanceTimersByTime(LONGEST_THOUGHT);
  expect(version() > before).toBe(moves);
});

it('lets the table come to rest before the next move', () => {
  // A pending motion keeps the table busy, so each timer that fires only queues the robot again.
  // Ten spans show that waiting alone doesn't let it through.
  state.table.cardMotionPending = 1;
  queueBot();
  vi.advanceTimersByTime(10 * LONGEST_THOUGHT);
  expect(version()).toBe(1);
  state.table.cardMotionPending = 0;
  vi.advanceTimersByTime(LONGEST_THOUGHT);
  expect(version()).toBeGreaterThan(1);
});

it('drops the thought about a game that was replaced', () => {
  queueBot();
  // In the new game it is your turn, so no robot is due there. The old timer still fires, but it
  // finds another object in `state.offline` and must leave it as it is.
  const next = { ...table(2), currentPlayerId: 'you' };
  state.offline = next;
  vi.advanceTimersByTime(LONGEST_THOUGHT);
  expect(state.offline).toBe(next);
});

it('takes a quicker pace at once', () => {
  found.settings.botPace = 'relaxed';
  queueBot();
  found.settings.botPace = 'quick';
  // Game and version are the same as before, but the pace is part of the schedule's key. The
  // second call therefore replaces the slow timer instead of returning early.
  queueBot();
  vi.advanceTimersByTime(LONGEST_THOUGHT);
  expect(version()).toBeGreaterThan(1);
});

it('plays an abandoned tournament to its end behind the other screens, without drawing them anew', () => {
  setRoute('setup');
  state.offline = withdrawPlayer(table(), 'you');
  queueBot();
  // Each timer plays for a short stretch and then queues the next one. How many are needed depends
  // on the play, so the clock goes from timer to timer and not by a fixed time.
  while (state.offline!.phase !== 'tournamentOver') vi.advanceTimersToNextTimer();
  expect(state.stats).toMatchObject({ played: 1, won: 0, history: [{ won: false, players: 4 }] });
  expect(document.body.textContent).toContain('Le tournoi est terminé.');
  // Moves behind another screen queue their successor without a render. Only the end of the
  // tournament asks for one, because the mode is still offline.
  expect(render).toHaveBeenCalledTimes(1);
});
