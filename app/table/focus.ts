/**
 * The hand is one stop of the Tab key, and the arrows lead on inside it. Nobody who plays without a mouse has to look for
 * the place where the game goes on.
 */

/** The card that had the focus last. */
let reached = '';
/** The player has gone to that card. Otherwise the table has put the focus there, and may take it further. */
let isChosen = false;
let isPlacing = false;
/** The control that had the focus last at the table; its title is taken care of by whoever draws the page. */
let held: Element | undefined;
let isResultKnown = false;

const handCards = () => [...document.querySelectorAll<HTMLElement>('.hand-card[data-card]')];
const isPlayable = (card: HTMLElement) => card.getAttribute('aria-disabled') === 'false';
const isVisible = (element: Element) =>
  element.getClientRects().length > 0 && getComputedStyle(element).visibility === 'visible';

function stopAmong(cards: HTMLElement[]): HTMLElement | undefined {
  const last = cards.find(({ dataset }) => dataset.card === reached);
  return last && (isChosen || isPlayable(last)) ? last : (cards.find(isPlayable) ?? last ?? cards[0]);
}

function makeStop(stop: HTMLElement | undefined, cards: HTMLElement[]): void {
  for (const card of cards) {
    const tabIndex = card === stop ? 0 : -1;
    if (card.tabIndex !== tabIndex) card.tabIndex = tabIndex;
  }
}

function place(target: HTMLElement | undefined): void {
  isPlacing = true;
  target?.focus({ preventScroll: true });
  isPlacing = false;
  if (target?.matches('.hand-card:focus-visible'))
    target.scrollIntoView({ block: 'nearest', inline: 'nearest' });
}

document.addEventListener('focusin', ({ target }) => {
  const control = target as HTMLElement;
  held = control.closest('.game-table') && !control.matches('h1') ? control : undefined;
  // A played card leaves the focus to the whole hand, on which nobody would see it.
  if (control.matches('.my-hand')) place(stopAmong(handCards()));
  if (!control.matches('.hand-card')) return;
  if (control.dataset.card !== reached) isChosen = !isPlacing;
  reached = control.dataset.card!;
  makeStop(control, handCards());
});

/** A table opens at its title. The hand comes next, before all that can be opened beside the game. */
document.addEventListener('keydown', (event) => {
  if (event.key !== 'Tab') return;
  const active = document.activeElement as HTMLElement | null;
  // Cards that have just been drawn are stops of their own until the table has settled.
  if (active?.matches('.hand-card')) makeStop(active, handCards());
  if (event.shiftKey || !active?.matches('.table-top h1')) return;
  const stop = stopAmong(handCards());
  if (!stop || !isVisible(stop)) return;
  event.preventDefault();
  place(stop);
});

/** After each drawing of the table: the result takes the focus when it appears, and a card when there is one to play. */
export function settleFocus(): void {
  const cards = handCards();
  const stop = stopAmong(cards);
  makeStop(stop, cards);
  if (document.getElementById('app')?.inert) return;
  const result = document.querySelector<HTMLElement>('.end-round h2');
  const isNews = Boolean(result && isVisible(result)) && !isResultKnown;
  isResultKnown = Boolean(result && isVisible(result));
  const { activeElement } = document;
  const isLost = activeElement === document.body && held && !(held.isConnected && isVisible(held));
  if (isNews) place(result!);
  else if (!isResultKnown && stop && (isLost || activeElement?.matches('.hand-card'))) place(stop);
}
