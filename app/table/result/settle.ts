import { isLongName, SMALL_LETTERS } from '../long-names';

/** Smaller cards show no face. */
const LEAST_CARD = 54;
/** In small letters. */
const TWO_LINES = 22;

const resizes = new ResizeObserver((changes) => {
  for (const { target, contentRect } of changes) tellSize(target as HTMLElement, contentRect);
  if (changes.some(({ target }) => target === stage)) chooseForm();
});
let stage: Element | null = null;

/** After each drawing of the table. */
export function settleResult(): void {
  const shown = document.querySelector('.result-stage');
  if (shown === stage) return;
  resizes.disconnect();
  stage = shown;
  for (const part of document.querySelectorAll('.result-stage, .spotlight')) resizes.observe(part);
}

/** Newer browsers measure both in their styles. */
function tellSize({ style }: HTMLElement, { width, height }: DOMRectReadOnly): void {
  style.setProperty('--wide', `${width}px`);
  style.setProperty('--high', `${height}px`);
}

/** Those behind the first are cards where these have their size and all names are whole, else rows. */
function chooseForm(): void {
  stage!.classList.remove('listed');
  const places = stage!.querySelector<HTMLElement>('.others')!;
  const last = places.lastElementChild as HTMLElement | null;
  if (!last) return;
  // Each of these is rounded.
  const isTooWide = last.offsetLeft + last.offsetWidth > places.clientWidth + 1;
  const isTooSmall = last.querySelector<HTMLElement>('.place-card')!.offsetWidth < LEAST_CARD;
  stage!.classList.toggle('listed', isTooWide || isTooSmall);
  fitNames(places);
}

/** Long names have smaller letters, and a second line where the row is high enough for it. */
function fitNames(places: HTMLElement): void {
  const names = [...places.querySelectorAll<HTMLElement>('.place-name')];
  for (const { style } of names) style.removeProperty('font-size');
  places.classList.toggle('low', places.firstElementChild!.clientHeight < TWO_LINES);
  for (const { style } of names.filter(isLongName)) style.fontSize = SMALL_LETTERS;
}
