// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { html } from '../../shared/markup';
import { fill } from './fill';
import { type Part, part, redraw, remember, touch } from './parts';

type Seat = [name: string, cards: number];

/**
 * Holds no other part, so a seat whose text differs is replaced whole, while its name lets
 * `redraw` find it at another place.
 */
const seat = ([name, cards]: Seat) => part(name)`<i>${name} ${cards}</i>`;
/**
 * With or without a result the frame is the same, so the table element stays and only its children
 * come and go.
 */
const table = (seats: Seat[], result?: Part) =>
  part(
    'table',
  )`<div>${result}${part('seats')`<p>${seats.map(seat)}</p>`}${part('hand')`<p>7 cards</p>`}</div>`;

function open(seats: Seat[]): HTMLElement {
  const screen = table(seats);
  fill(document.body, screen);
  const live = document.body.firstElementChild as HTMLElement;
  // Needs the element already in the page: without this record the first `redraw` would find
  // nothing to compare with and replace the whole table.
  remember(live, screen);
  return live;
}
const find = (name: string) => document.querySelector<HTMLElement>(`[data-part="${name}"]`)!;

test('only what has changed is drawn again, and the page reads as if all of it had been', () => {
  const live = open([
    ['ana', 5],
    ['ben', 5],
    ['cleo', 5],
  ]);
  const kept = ['seats', 'ben', 'hand'].map(find);
  // A mark that no drawing contains: it is lost as soon as one of these elements is replaced by a
  // fresh one.
  for (const element of kept) element.style.left = '9px';
  // First only ana's count changes. Then ana leaves, ben moves behind cleo and a result comes in
  // front. Last the result goes, dan is inserted after ben, and cleo is both moved and replaced.
  const steps: [Seat[], Part?][] = [
    [
      [
        ['ana', 4],
        ['ben', 5],
        ['cleo', 5],
      ],
    ],
    [
      [
        ['cleo', 5],
        ['ben', 5],
      ],
      part('result')`<b>The end</b>`,
    ],
    [
      [
        ['ben', 5],
        ['dan', 2],
        ['cleo', 6],
      ],
    ],
  ];
  for (const [seats, result] of steps) {
    redraw(live, table(seats, result));
    // The marks are taken off a copy, since the live elements must keep them for the next step.
    const shown = live.cloneNode(true) as HTMLElement;
    for (const placed of shown.querySelectorAll('[style]')) placed.removeAttribute('style');
    expect(shown.outerHTML).toBe(String(table(seats, result)));
    expect(['seats', 'ben', 'hand'].map((name, index) => find(name) === kept[index])).not.toContain(false);
    expect(kept.map(({ style }) => style.left)).toEqual(['9px', '9px', '9px']);
  }
});

test('what was changed in place is drawn again although its markup is the same', () => {
  const live = open([['ana', 5]]);
  find('hand').textContent = 'one is chosen';
  // Marks the table around the hand as well; otherwise `redraw` would stop at the table, whose
  // markup is unchanged, and never reach the hand.
  touch(find('hand'));
  redraw(live, table([['ana', 5]]));
  expect(find('hand').textContent).toBe('7 cards');
});

test('what has the focus stays the same element while everything around it is drawn anew', () => {
  // One part without inner parts, so each change concerns the whole section and goes through
  // `renewAroundFocus`. The cards use `aria-disabled`, as a control that is really disabled would
  // not be kept.
  const hand = (cards: string[], turn: boolean) =>
    part(
      'hand',
    )`<section${turn && html` data-turn=""`}><h2>${turn ? 'Your turn' : 'Your hand'}</h2><p>${cards.map(
      (card) => html`<button data-card="${card}" aria-disabled="${String(!turn)}">${card}</button>`,
    )}</p></section>`;
  const first = hand(['7', '8'], true);
  fill(document.body, first);
  const live = document.body.firstElementChild as HTMLElement;
  remember(live, first);
  const card = document.querySelector<HTMLElement>('[data-card="8"]')!;
  card.focus();
  const heard = vi.fn();
  // Listens only after the card has been focused, so that any call means the focus was given a
  // second time.
  document.addEventListener('focusin', heard);
  // Card 8 is found by its `data-card`, wherever it stands: first in one hand, third in the next.
  // The last step changes the turn alone.
  for (const next of [hand(['8', '9'], false), hand(['6', '7', '8'], true), hand(['6', '7', '8'], false)]) {
    redraw(document.querySelector('section')!, next);
    expect(document.body.innerHTML).toBe(String(next));
    expect(document.activeElement).toBe(card);
  }
  expect(heard).not.toHaveBeenCalled();
  // Card 8 is gone, so nothing can be kept and the section itself is replaced; the result is
  // therefore read from the body.
  redraw(live, hand(['6', '7'], true));
  expect(document.body.innerHTML).toBe(String(hand(['6', '7'], true)));
});
