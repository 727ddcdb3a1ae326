// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { html } from '../../../shared/markup';
import { redraw } from './redraw';

test('a region drawn again keeps what stayed, with its focus, and becomes what its markup says', () => {
  document.body.innerHTML = '<div id="hand"></div>';
  const hand = document.getElementById('hand')!;
  const draw = (cards: [id: string, isChosen: boolean][]) => {
    const markup = html`${cards.map(
      ([id, isChosen]) =>
        html`<button data-card-id="${id}" class="${isChosen && 'chosen'}">${id}${isChosen && html` <i>#1</i>`}</button>`,
    )}`;
    redraw('hand', markup);
    // Every round must end in exactly the written markup, so attributes or text left over from the
    // round before fail here.
    expect(hand.innerHTML).toBe(markup.toString());
    return [...hand.children] as HTMLElement[];
  };
  const [, king, nine] = draw([
    ['7', false],
    ['K', false],
    ['9', false],
  ]);
  king!.focus();
  const [, chosen] = draw([
    ['7', false],
    ['K', true],
    ['9', false],
  ]);
  // K only gains a class and a mark while its data-card-id stays, so the same button must survive;
  // a new one would lose the focus.
  expect(chosen).toBe(king);
  expect(document.activeElement).toBe(king);

  // Those behind a card that has left move up, and a new one never takes over an element of theirs.
  const [moved, two] = draw([
    ['9', false],
    ['2', false],
  ]);
  // 7 and K leave first, so 9 stands at index 0 when places are compared, and 2 is appended as a
  // new button.
  expect(moved).toBe(nine);
  expect(two).not.toBe(king);
  draw([]);
});
