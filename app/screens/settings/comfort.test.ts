// @vitest-environment happy-dom

import { beforeEach, expect, test, vi } from 'vitest';
import type { Card, GameView } from '../../../shared/game';
import { found } from '../../core/fixtures';
import { initialState } from '../../core/initial-state';
import { currentIdentity } from '../../core/server';
import { state } from '../../core/state';
import { setRoute } from '../../core/whereabouts';
import { publicHistory, syncComfort } from './comfort';

/**
 * An event's id is its place in the list, so drawing the same texts again means the same events,
 * not new ones. The cast lets a test give just the fields it needs.
 */
const table = (texts: string[], more: Partial<GameView> = {}) =>
  ({
    events: texts.map((text, id) => ({ id, text, kind: 'system' })),
    hand: [],
    top: card('diamonds', '9'),
    ...more,
  }) as unknown as GameView;
const card = (suit: string, rank: string) => ({ id: suit + rank, suit, rank }) as Card;
/**
 * Reads text rather than markup, so a `<b>` in an expected value proves that it was escaped.
 */
const texts = (selector: string) =>
  Array.from(document.querySelectorAll(selector), ({ textContent }) => textContent);

beforeEach(() => {
  // The deadlines further down are measured from this moment, 10,000 ms.
  vi.useFakeTimers({ now: 10_000 });
  Object.assign(state, initialState({ data: {}, recovered: false }));
  document.body.innerHTML = '<main id="main-content"></main>';
});

test('an open history and the caption follow the game', () => {
  document.body.innerHTML += `<p data-action-caption></p>${publicHistory()}`;
  expect(texts('li')).toEqual(['Aucune action pour le moment.']);
  const events = Array.from({ length: 25 }, (_, index) => `<b>${index}</b>`);
  syncComfort(table(events));
  // Of the events 0 to 24 the last twenty remain, newest first: 24 down to 5.
  expect(texts('li')).toEqual(events.slice(-20).reverse());
  expect(texts('[data-action-caption]')).toEqual(['<b>24</b>']);
  found.settings.actionCaptions = false;
  syncComfort(table(events));
  expect(texts('[data-action-caption]')).toEqual(['']);
});

test('whoever listens hears each action once, and when it is their turn', () => {
  setRoute('game');
  const heard: string[] = [];
  const regions = new Set<Element>();
  // Notes the live region's text only when it differs from the last one heard, so a repeated draw
  // that says nothing new adds no entry.
  const draw = (texts: string[], hand = '', more?: Partial<GameView>) => {
    document.querySelector('main')!.innerHTML = hand;
    syncComfort(table(texts, more));
    const region = document.querySelector('body > [role="status"]')!;
    regions.add(region);
    if (region.textContent !== heard.at(-1)) heard.push(region.textContent);
  };
  const mine = '<section class="my-hand" data-turn="true"><h2 class="hand-title">Votre tour</h2></section>';
  draw(['', 'La manche commence.']);
  draw(['', 'La manche commence.']);
  // Two events arrive in one draw and are expected as a single announcement, followed by the turn
  // and the card on top.
  draw(['', 'La manche commence.', 'Nova pioche.', 'Atlas pose 9 ♦.'], mine);
  draw(['', 'La manche commence.', 'Nova pioche.', 'Atlas pose 9 ♦.'], mine);
  const jack = card('clubs', 'J');
  const drawn = { id: 4, text: 'Awa pioche une carte.', kind: 'draw', playerId: currentIdentity() } as const;
  // For the player's own draw the card is named from the hand, in place of the public text that
  // hides it.
  draw([], mine, { events: [drawn], hand: [jack], drawnCardId: jack.id });
  // The jack was in the hand before, so only the 8 and the queen are announced.
  draw([], '', { events: [{ ...drawn, id: 5 }], hand: [jack, card('hearts', '8'), card('hearts', 'Q')] });
  expect(heard).toEqual([
    'La manche commence.',
    'Nova pioche. Atlas pose 9 ♦. Votre tour. 9 ♦ sur la table.',
    'Vous avez pioché Valet ♣\u202f: posez-le ou gardez-le.',
    'Vous avez pioché 8 ♥ et Reine ♥.',
  ]);
  expect(regions.size, 'a region that is replaced is not read out').toBe(1);
});

test('the time to come back counts down to nothing, not below, and not while nobody looks', () => {
  // At 10,000 the first deadline is 1.4 s away and rounds up to 2; the second has passed and stays
  // at 0.
  const draw = (seconds: number) => {
    document.querySelector('main')!.innerHTML =
      `<span data-away="leo">Léo : <i data-deadline="11400">${seconds}</i> s</span><i data-deadline="900"></i>`;
    syncComfort();
  };
  document.body.innerHTML += '<div id="aloud"></div>';
  draw(2);
  expect(texts('i')).toEqual(['2', '0']);
  const hidden = vi.spyOn(document, 'hidden', 'get').mockReturnValue(true);
  vi.advanceTimersByTime(1000);
  expect(texts('i')).toEqual(['2', '0']);
  hidden.mockReturnValue(false);
  // One more tick after the page is visible again: at 11,250 there are 150 ms left, which rounds
  // up to 1.
  vi.advanceTimersByTime(250);
  expect(texts('i')).toEqual(['1', '0']);
  // Leo is still away, so the lower number is not announced again.
  draw(1);
  expect(texts('#aloud p'), 'whoever listens hears it once').toEqual(['Léo\u202f: 2 s']);
});
