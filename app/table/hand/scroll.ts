import { clamp } from '../../../shared/values';
import { registerControls } from '../../core/actions';
import { wantsMotion } from '../calls/place';
import './drag';
import './scroll.css';

/** What stays free beside a card that is brought into view: the sign that more cards follow lies there. */
const ROOM = 44;
/** A press leads on by this share of what is on show. */
const STEP = 0.75;

/** How far the player has scrolled which hand; a drawing of the table may bring a new row. */
let seen = { hand: '', left: 0 };

/** A row that has been put in its place stays there until it is drawn anew. */
let settled: HTMLElement | undefined;

/** Where the row was last sent, until the player does something else: it may still be sliding there. */
let sentTo: number | undefined;

/** The cards for which the player was last asked. */
let asked = '';

const ROW = '.hand-scroller';
const rowOnShow = () => document.querySelector<HTMLElement>(ROW);
const nameOf = (row: HTMLElement) => row.getAttribute('aria-label')!;

document.addEventListener(
  'scroll',
  ({ target }) => {
    if (target instanceof HTMLElement && target.matches(ROW)) showRest(target);
  },
  { capture: true, passive: true },
);
addEventListener('resize', () => {
  const row = rowOnShow();
  if (row) showRest(row);
});

// A new row is put in its place with the next frame, but the player may reach for it before.
for (const type of ['wheel', 'pointerdown', 'keydown'])
  document.addEventListener(
    type,
    () => {
      keepHandScrolled();
      sentTo = undefined;
    },
    { capture: true, passive: true },
  );

/** Before each drawing: a row that is replaced takes its place with it. */
export function noteHandScroll(): void {
  const row = rowOnShow();
  if (row && row === settled) seen = { hand: nameOf(row), left: sentTo ?? row.scrollLeft };
}

/** Keeps the hand where the player left it. When a turn begins, a card that can be played is in sight. */
export function keepHandScrolled(): void {
  const row = rowOnShow();
  if (!row) return;
  if (row !== settled) {
    settled = row;
    row.addEventListener('wheel', turnWheel, { passive: false });
    if (seen.hand === nameOf(row)) row.scrollLeft = seen.left;
    sentTo = undefined;
  }
  const playable = row.querySelector<HTMLElement>('[data-card][aria-disabled="false"]');
  const cards = Array.from(row.querySelectorAll<HTMLElement>('[data-card]'), ({ dataset }) => dataset.card);
  const question = playable ? cards.join() : '';
  if (playable && question !== asked) bringIntoView(row, playable);
  asked = question;
  showRest(row);
}

function bringIntoView(row: HTMLElement, card: HTMLElement): void {
  const [view, box] = [row.getBoundingClientRect(), card.getBoundingClientRect()];
  const [before, after] = [box.left - ROOM - view.left, box.right + ROOM - view.right];
  if (before < 0) row.scrollLeft += before;
  else if (after > 0) row.scrollLeft += after;
}

/** Says on which sides there are more cards than the row shows. The last one may hide a part of its picture. */
function showRest(row: HTMLElement): void {
  const right = row.scrollWidth - row.clientWidth - row.scrollLeft;
  const sides = [row.scrollLeft > 1 && 'left', right > ROOM && 'right'].filter(Boolean).join(' ');
  if (row.dataset.more !== sides) row.dataset.more = sides;
}

/** A plain wheel only knows up and down. */
function turnWheel(event: WheelEvent): void {
  const row = event.currentTarget as HTMLElement;
  const { deltaX, deltaY, deltaMode, ctrlKey } = event;
  if (ctrlKey || Math.abs(deltaX) >= Math.abs(deltaY) || row.scrollWidth <= row.clientWidth) return;
  event.preventDefault();
  row.scrollLeft += deltaMode === WheelEvent.DOM_DELTA_PIXEL ? deltaY : deltaY * 40;
}

registerControls({
  moreCards(side) {
    const row = rowOnShow();
    if (!row) return;
    const { scrollLeft, scrollWidth, clientWidth } = row;
    sentTo = clamp(scrollLeft + (side === 'left' ? -STEP : STEP) * clientWidth, 0, scrollWidth - clientWidth);
    row.scrollTo({ left: sentTo, behavior: wantsMotion() ? 'smooth' : 'instant' });
  },
});
