// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest';
import { createGame } from '../../../shared/game';
import { emit } from '../../core/events';
import { state } from '../../core/state';
import { fill } from '../../kit/fill';
import { listenToControls } from '../../shell/controls';
import { reactionButton } from './react';

// Clicks in these tests go through the same control handling as in the page, so it has to listen
// before the first one. The handlers themselves are registered when react.ts is imported.
listenToControls();

// The fake clock also drives Date.now(), so advancing it moves the pause between two reactions as
// well as the removal of bubbles.
vi.useFakeTimers();

const bubbles = () =>
  [...document.querySelectorAll('.game-reaction')].map((bubble) => bubble.getAttribute('aria-label'));
const tray = () => document.getElementById('reaction-tray');
const click = (selector: string) => document.querySelector<HTMLElement>(selector)!.click();
const react = async (emoji: string) => {
  // The tray stays open after a refused reaction, and a second press on the toggle would close it.
  if (!tray()) click('[data-reaction-toggle]');
  click(`[data-reaction="${emoji}"]`);
  await vi.advanceTimersByTimeAsync(0);
};
const receive = (id: string, playerId: string, emoji = '👏') =>
  emit('korvane-social', { type: 'reaction', reaction: { id, playerId, emoji } });

beforeEach(async () => {
  // The tags in the second name show that names come out as plain text, not as elements.
  const players = ['you', 'bot-1'].map((id) => ({ id, name: id === 'you' ? 'Ana' : '<b>Léo</b>' }));
  const offline = createGame({ players, seed: 3 } as Parameters<typeof createGame>[0]);
  Object.assign(state, { offline, settings: { motion: true } });
  Object.assign(state.page, { route: 'game', mode: 'offline' });
  document.body.dataset.route = 'game';
  // The heading is the last anchor showReaction falls back on. Without any anchor it draws no
  // bubble.
  document.body.innerHTML = '<h2 class="hand-title"></h2><i data-player="bot-1"></i><p></p>';
  fill(document.querySelector('p')!, reactionButton());
  // The time of the last reaction is kept in the module and outlives a test. 3000 ms is longer
  // than both the pause of 1000 and the 2200 a bubble lasts.
  await vi.advanceTimersByTimeAsync(3000);
});

test('one reaction a second leaves the tray, which closes behind it', async () => {
  await react('👍');
  expect([bubbles(), tray(), document.activeElement?.className]).toEqual([
    ['Ana : J’aime'],
    null,
    'icon-button raised reaction-trigger',
  ]);
  expect(document.querySelector('.game-reaction small')?.textContent).toBe('Vous');
  await vi.advanceTimersByTimeAsync(500);
  // Only 500 ms after the first one, send returns early, so there is no bubble and the tray stays
  // open.
  await react('🔥');
  expect(tray()).not.toBeNull();
  await vi.advanceTimersByTimeAsync(500);
  // Exactly 1000 ms have passed since the first, and the pause refuses only less than that. The
  // first bubble is still within its 2200 ms.
  await react('🎯');
  expect(bubbles()).toEqual(['Ana : J’aime', 'Ana : Dans le mille']);
  await vi.advanceTimersByTimeAsync(2200);
  expect(bubbles()).toEqual([]);
});

test('a button drawn anew knows whether the tray is open', () => {
  const toggle = () => document.querySelector('[data-reaction-toggle]')!;
  click('[data-reaction-toggle]');
  // This replaces the button that opened the tray, so closing has to find the new one to reset and
  // focus it.
  fill(document.querySelector('p')!, reactionButton());
  expect(toggle().getAttribute('aria-expanded')).toBe('true');
  click('[data-emoji-close]');
  expect(toggle().getAttribute('aria-expanded')).toBe('false');
  expect(document.activeElement).toBe(toggle());
});

test('marking favourites sends nothing', async () => {
  click('[data-reaction-toggle]');
  click('[data-emoji-favorite-mode]');
  click('[data-reaction="🍀"]');
  await vi.advanceTimersByTimeAsync(0);
  expect([bubbles(), document.querySelector('[data-reaction="🍀"]')?.getAttribute('aria-pressed')]).toEqual([
    [],
    'true',
  ]);
  click('[data-emoji-close]');
  expect(tray()).toBeNull();
});

test('shows what players of this game send, each once, the last five', async () => {
  receive('a', 'bot-1');
  receive('a', 'bot-1');
  receive('b', 'stranger');
  // The second "a" repeats an id, the stranger has no seat in this game, and "<i>" is not among
  // the reactions.
  receive('c', 'bot-1', '<i>');
  expect(bubbles()).toEqual(['<b>Léo</b> : Bravo']);
  // With the bubble of "a" these make six, so the oldest goes.
  for (const id of ['d', 'e', 'f', 'g', 'h']) receive(id, 'bot-1', '🎲');
  expect(bubbles()).toEqual(Array(5).fill('<b>Léo</b> : Dé'));

  click('[data-reaction-toggle]');
  document.body.dataset.route = 'home';
  await vi.advanceTimersByTimeAsync(0);
  expect([bubbles(), tray()]).toEqual([[], null]);
});

test('a host who switched reactions off closes the tray to everybody', () => {
  Object.assign(state.page, { mode: 'online' });
  Object.assign(state.online, { room: { conversation: { reactions: false } } });
  fill(document.querySelector('p')!, reactionButton());
  // The button is disabled, so the click does not reach the toggle.
  click('[data-reaction-toggle]');
  expect([tray(), document.querySelector('button')?.title]).toEqual([
    null,
    'Réactions désactivées par l’hôte',
  ]);
});
