// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { keepHandScrolled, noteHandScroll } from './scroll';

test('a hand drawn anew stays where it was scrolled to, another one begins at its start', () => {
  // Keeps the order of a real drawing: note the position, replace the row, restore it. Noting
  // after the replacement would find only the new row.
  const draw = (hand: string) => {
    noteHandScroll();
    document.body.innerHTML = `<div class="hand-scroller" aria-label="${hand}"></div>`;
    keepHandScrolled();
    return document.querySelector<HTMLElement>('.hand-scroller')!;
  };
  const row = draw('Main observée de Noé');
  row.scrollLeft = 120;
  expect(draw('Main observée de Noé').scrollLeft).toBe(120);
  // The label differs, so the noted 120 is not applied.
  expect(draw('Main observée de Awa').scrollLeft).toBe(0);
});
