// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest';
import type { GameEvent, GameView } from '../../../shared/game/types';
import { installHub } from '../../core/hub';
import { connectSound, type SoundSystem } from '../../core/sound';
import { state } from '../../core/state';
import { spaced } from '../../core/typography';
import {
  pausePresentation,
  preparePresentation,
  presentGame,
  resetPresentation,
  resumePresentation,
} from './announce';

/**
 * Collects the kind of each sound in the order played. It is shared by all tests, so beforeEach
 * empties it.
 */
const heard: string[] = [];
connectSound({ gameSound: (kind) => void heard.push(kind!), syncAmbience: () => {} } as SoundSystem);
// Showing a box calls animate, and pausing looks for animations. These stubs let both run without
// real ones; the tests measure timers, not movement.
Element.prototype.animate = (() => {}) as never;
Element.prototype.getAnimations = () => [];
HTMLCanvasElement.prototype.getContext = () => null;

/**
 * Stands in for the hub's render, which closeRound calls when it releases a held result.
 */
const refreshed = vi.fn();
installHub({ render: refreshed });

let game: GameView;
/**
 * Goes on rising across tests. An event counts as new only if its id is above the last one
 * remembered, so ids must not start again within a game.
 */
let lastId = 0;

/** The next render, with these new events in the log. */
function render(events: Partial<GameEvent>[] = [], change: Partial<GameView> = {}, delay = 0) {
  const added = events.map((event) => ({ id: ++lastId, text: '', ...event }) as GameEvent);
  game = { ...game, ...change, events: [...game.events, ...added] };
  // This order matters: preparePresentation compares the game with what was remembered, and
  // presentGame then overwrites that memory.
  preparePresentation(game);
  presentGame(game, delay);
}

const shown = () => document.querySelector('.announcement')?.textContent ?? '';
const resultIsHeld = () => document.body.hasAttribute('data-round-presentation-pending');

/** Every announcement to the end, in order, with the time at which it came. */
function playAll() {
  // Steps the clock by 10 ms until nothing is pending, and notes a text only when it differs from
  // the one before. Two equal announcements in a row would therefore count as one.
  const seen: [number, string][] = [];
  const begin = Date.now();
  while (state.table.presentationPending) {
    if (shown() && seen.at(-1)?.[1] !== shown()) seen.push([Date.now() - begin, shown()]);
    vi.advanceTimersByTime(10);
  }
  return seen;
}

vi.useFakeTimers();

beforeEach(() => {
  document.body.innerHTML =
    '<div data-player="ana"></div><h2 class="hand-title"></h2><div id="celebration-root"></div>';
  Object.assign(state, { offlineId: 'a', settings: { motion: true } });
  Object.assign(state.page, { route: 'game', mode: 'offline' });
  Object.assign(state.table, { cardMotionPending: 0, motionUntil: 0 });
  // Ana's name is written as markup on purpose: the expected texts contain it letter for letter,
  // which shows that it is rendered as text and not as an element.
  const players = [
    { id: 'you', name: 'Moi' },
    { id: 'ana', name: '<img src=x>' },
  ];
  game = { round: 1, phase: 'playing', winnerId: null, loserId: null, events: [], players } as never;
  resetPresentation();
  // The first render after a reset only sets the memory, so this Zobra becomes part of the past.
  // The lines after it clear what the setup itself may have recorded.
  render([{ kind: 'zobra', playerId: 'ana' }]);
  heard.length = 0;
  refreshed.mockClear();
});

test('what stood in the log before is not news; what follows is told in order, one at a time', () => {
  expect(state.table.presentationPending).toBeFalsy();
  render([
    { kind: 'command', playerId: 'ana', family: 'hearts' },
    { kind: 'penalty', playerId: 'ana', amount: 4 },
    { kind: 'penalty', playerId: 'you', amount: 2, effect: { kind: 'paid', amount: 2 } },
    { kind: 'skip', playerId: 'you' },
    { kind: 'tinka', playerId: 'you' },
    { kind: 'tinka', playerId: 'ana' },
    { kind: 'system', cue: 'jack-defense', text: 'Contré' },
    { kind: 'system', cue: 'duel-restart' },
    { kind: 'zobra', playerId: 'ana' },
  ]);
  // Nine events leave seven announcements; Ana's penalty and her Tinka are missing. The budget is
  // 1500 + 1400 + 1700 + 1200 = 5800 ms.
  expect(state.table.presentationUntil! - Date.now()).toBe(750 * 2 + 700 * 2 + 850 * 2 + 1200);
  // The double Zobra comes at 3750 and the next call at 4450: it is shown for 700 ms although the
  // budget counts 850 for it.
  expect(playAll()).toEqual([
    [0, '♥\ufe0eCœurLe valet de <img src=x>'],
    [750, 'Pénalité +2Moi'],
    [1450, 'Tour bloquéMoi'],
    [2150, spaced('TinkaMoi · une dernière carte')],
    [2900, 'Valet\u202f: pénalité contréeContré'],
    [3750, 'Double ZobraDeux cartes à chacun. Le duel continue.'],
    [4450, 'Zobra<img src=x> a terminé sa main'],
  ]);
  // Five sounds for seven boxes: the jack's defence has none, and the penalty with an effect stays
  // silent.
  expect(heard).toEqual(['jack-command', 'stopped', 'tinka', 'double-zobra', 'zobra']);
});

test('a suit that nobody has to follow any more is not announced', () => {
  // Shown at once, so it has left the queue and later commands cannot remove it. The spades still
  // wait when the third command arrives, and are dropped.
  render([{ kind: 'command', playerId: 'ana', family: 'hearts' }]);
  render([{ kind: 'command', playerId: 'ana', family: 'spades' }]);
  render([{ kind: 'command', playerId: 'you' }]);
  expect(playAll().map(([, text]) => text)).toEqual([
    '♥\ufe0eCœurLe valet de <img src=x>',
    'Jeu libreLe valet de Moi',
  ]);
});

test('waits for the cards, and gives back the time of a pause', () => {
  render([{ kind: 'tinka', playerId: 'ana' }], {}, 400);
  // The 400 ms delay is over before the 500 ms have passed, but a pending card motion still holds
  // the call back. It is looked at again every 50 ms, hence the short advance after the motion
  // ends.
  state.table.cardMotionPending = 1;
  vi.advanceTimersByTime(500);
  expect(shown()).toBe('');
  state.table.cardMotionPending = 0;
  vi.advanceTimersByTime(50);
  expect(shown()).toContain('Tinka');
  expect(document.querySelector('.player-call')?.textContent).toBe('Tinka');
  render([{ kind: 'tinka', playerId: 'you' }]);
  // The Tinka lasts 750 ms. After 300 ms it is paused, so 450 remain however long the pause takes,
  // and the second call follows at 450.
  vi.advanceTimersByTime(300);
  pausePresentation();
  vi.advanceTimersByTime(10_000);
  expect(shown()).toContain('<img src=x>');
  resumePresentation();
  expect(playAll()).toEqual([
    [0, spaced('Tinka<img src=x> · une dernière carte')],
    [450, spaced('TinkaMoi · une dernière carte')],
  ]);
});

test('holds the result of the round back until its end has been seen', () => {
  // The outcome is queued behind the events of the same render, so the Zobra is told before the
  // defeat.
  render([{ kind: 'zobra', playerId: 'you' }], { phase: 'roundOver', loserId: 'you' });
  expect(resultIsHeld()).toBe(true);
  expect(playAll().map(([, text]) => text)).toEqual([
    'ZobraMoi a terminé sa main',
    'Vous restez spectateurVous restez dans le salon pour observer les prochaines manches.',
  ]);
  expect(resultIsHeld()).toBe(false);
  // A single render releases the result, after the last box has gone.
  expect(refreshed).toHaveBeenCalledTimes(1);
});

test('a round that others end gives its result at once, or after the last call', () => {
  // The player has neither won nor lost, so no outcome is queued. With nothing to wait for, the
  // result is held and released within the same render.
  render([], { phase: 'roundOver', loserId: 'ana' });
  expect([resultIsHeld(), heard, refreshed.mock.calls.length]).toEqual([false, ['round'], 1]);
  // Back to play in the same round, so that the next change of phase counts as news again.
  render([], { phase: 'playing' });
  heard.length = 0;
  render([{ kind: 'zobra', playerId: 'leo' }], { phase: 'roundOver' }, 500);
  playAll();
  expect(heard).toEqual(['zobra', 'round']);
});

test('another game sweeps the stage', () => {
  render([
    { kind: 'tinka', playerId: 'ana' },
    { kind: 'zobra', playerId: 'you' },
  ]);
  // The offline id is part of the key of the game. A new key resets everything, and the Zobra in
  // that render counts as already known.
  state.offlineId = 'b';
  render([{ kind: 'zobra', playerId: 'ana' }]);
  expect([shown(), state.table.presentationPending, state.table.presentationUntil]).toEqual(['', false, 0]);
  render([{ kind: 'tinka', playerId: 'you' }]);
  // Ten milliseconds before the 750 ms of a Tinka are over, the call of the new game must still
  // stand.
  vi.advanceTimersByTime(740);
  expect(shown()).toContain('Moi');
});

test('of a long wait only the newest thirty remain', () => {
  render(Array.from({ length: 31 }, (_, i) => ({ kind: 'skip', playerId: 'you', amount: i })));
  // The oldest of the 31 is cut before the first is shown, so the budget is 30 × 700 = 21000 ms.
  expect(state.table.presentationUntil! - Date.now()).toBe(30 * 700);
});
