// @vitest-environment happy-dom
import { afterAll, beforeEach, expect, it, vi } from 'vitest';
import { type GameState, withdrawPlayer } from '../../shared/game';
import { localGame } from '../../shared/game/fixtures';
import type { Room } from '../../shared/protocol/room';
import '../core/boot';
import { actionNamed } from '../core/actions';
import { bringAbout, found, type Situation } from '../core/fixtures';
import { installHub } from '../core/hub';
import { initialState } from '../core/initial-state';
import { persist } from '../core/persist';
import { type State, state } from '../core/state';
import { setMode, setRoute } from '../core/whereabouts';
import { closeModal, modal } from '../shell/dialog';
import { cancelBot } from './robots';
import './actions';

const element = (id: string) => document.getElementById(id)!;
/**
 * Runs the action as its button would and hands back its promise, so that a refusal can be
 * awaited.
 */
const launch = () => actionNamed('start-offline')!(document.body);
/**
 * All tests share this game, so they spread it into a new object instead of changing it.
 */
const running = localGame({ hands: ['8c 9h', '4h 6h', '4d 6d'] });

// What the last moves still want to save is not left for a page that is gone.
afterAll(() => void persist());
beforeEach(() => {
  document.body.innerHTML = '<div id="app"></div><div id="modal-root"></div><div id="toast-root"></div>';
  Object.assign(state, initialState({ data: {}, recovered: false }), {
    server: 'https://jeu.example',
    offline: running,
    offlineId: 'running',
  });
  Object.assign(state.page, { route: 'setup' });
  installHub({
    render: vi.fn(),
    modal,
    closeModal,
    // Navigating closes an open dialog, so a question that is to stay must be opened after the
    // change of screen.
    navigate(route) {
      closeModal();
      setRoute(route);
      return true;
    },
  });
});

// Your own running hand leads back to the table with the question of leaving, a watched one stays
// on the set-up screen with the question of replacing it, and a room leads to the online screen.
it.each<[string, Situation, string, string]>([
  ['over a hand of one’s own', {}, 'game', 'Quitter la table\u202f?'],
  [
    'over one that is only watched',
    { offline: { ...running, finishedIds: ['you'] } },
    'setup',
    'Recommencer une partie\u202f?',
  ],
  ['from a room', { online: { room: { code: 'AB12CD' } as Room } }, 'online', 'Quittez votre salon'],
])('starts no game %s', (_, situation, route, told) => {
  bringAbout(situation);
  const { offline } = state;
  // Nothing is awaited on these paths, so their effects can be checked as soon as the call
  // returns.
  launch();
  cancelBot();
  expect(state.offline).toBe(offline);
  expect(state.page.route).toBe(route);
  expect(document.body.textContent).toContain(told);
});

it.each<[Partial<State['setup']>, RegExp]>([
  [{ players: 20 }, /^Ajoutez un paquet/],
  [{ players: 1 }, /^Choisissez entre 2 et 20 joueurs/],
])('keeps the finished game when %o can’t be dealt', async (setup, refusal) => {
  // A finished game is replaced without a question, so the launch gets as far as the set-up being
  // refused.
  state.offline = { ...running, phase: 'tournamentOver' } as GameState;
  const { offline } = state;
  Object.assign(state.setup, setup);
  await expect(launch()).rejects.toThrow(refusal);
  // The game and its id belong together, and a failed deal must leave both as they were.
  expect(state.offline).toBe(offline);
  expect(state.offlineId).toBe('running');
});

it.each([
  ['', 0],
  [', and hardly for a slow device', 1500],
])('waits for no robot of a tournament that was given up%s', (_, moveTime) => {
  let time = 0;
  // Each reading moves the clock on by `moveTime`. With 0 the wait never runs out and the robots
  // play to the end. With 1500 the limit is set at 1500 + 1000 = 2500 and the next reading is
  // 3000, so they stop after one move and the rest is declared over.
  const clock = vi.spyOn(performance, 'now').mockImplementation(() => (time += moveTime));
  state.offline = withdrawPlayer(running, 'you');
  // Results of the local game are recorded only in offline mode, so the launch has to switch back
  // before it finishes the old tournament, or `played` would stay 0.
  setMode('online');
  launch();
  clock.mockRestore();
  expect(state.stats).toMatchObject({ played: 1, won: 0 });
  // The old game had three hands. Four players and version 1 show that a new one was dealt.
  expect([state.page.route, state.offline!.players.length, state.offline!.version]).toEqual(['game', 4, 1]);
  cancelBot();
});

it('replaces a watched game once that is confirmed', () => {
  state.offline = { ...running, finishedIds: ['you'] };
  // Three players are you and two robots. The robot without a profile gets some name, the other
  // keeps its own.
  found.setup = { players: 3, difficulty: 'hard', decks: 1, botProfiles: [null, { name: 'Zoé' }] };
  launch();
  actionNamed('confirm-new-game')!(document.body);
  expect(element('modal-root').childElementCount).toBe(0);
  expect(state.page.route).toBe('game');
  expect(state.offlineId).not.toBe('running');
  expect(state.offline!.players.map(({ name }) => name)).toEqual(['Joueur', expect.any(String), 'Zoé']);
});

it('lets the player go when the tournament ends under the question', async () => {
  launch();
  expect(element('modal-root').textContent).toContain('Confirmer mon abandon');
  const over: GameState = { ...running, phase: 'tournamentOver' };
  // The game ends while the question is still open. Confirming then must leave the finished game
  // alone, close the dialog and go home.
  state.offline = over;
  await actionNamed('confirm-exit-game')!(document.body);
  expect(element('modal-root').textContent).toBe('');
  expect(state).toMatchObject({ offline: over, page: { route: 'home' } });
});
