import { clamp } from '../../../shared/values';
import { state } from '../../core/state';
import { middleOf, overlaps } from '../place/boxes';
import type { Point } from '../place/layout';

export const wantsMotion = () =>
  state.settings.motion !== false && !matchMedia('(prefers-reduced-motion: reduce)').matches;

export const seatAnchor = (playerId?: string) =>
  playerId ? document.querySelector(`[data-player="${CSS.escape(playerId)}"]`) : null;

/** Where the result of the round shows the player. */
export const placeAnchor = (playerId: string) => {
  const place = document.querySelector(`[data-place="${CSS.escape(playerId)}"]`);
  return place?.getClientRects().length ? place : null;
};

const BETWEEN_LABELS = 6;

/** How far above its anchor a label floats, and how near to the edges of the window it may come. */
interface Margins {
  rise: number;
  side: number;
  top: number;
  bottom: number;
}

/** Puts the centre of a floating label above an element of the table. */
export function placeAbove(label: HTMLElement, anchor: Element, { rise, side, top, bottom }: Margins) {
  const box = anchor.getBoundingClientRect();
  label.style.left = `${clamp(box.left + box.width / 2, side, innerWidth - side)}px`;
  label.style.top = `${clamp(box.top - rise, top, innerHeight - bottom)}px`;
}

const boxesOf = (selector: string) =>
  [...document.querySelectorAll(selector)].map((element) => element.getBoundingClientRect());

/** Moves a floating label with its middle to a better point; the margins leave its usual place as it was. */
function moveTo(label: HTMLElement, { x, y }: Point): void {
  const middle = middleOf(label.getBoundingClientRect());
  label.style.margin = `${y - middle.y}px 0 0 ${x - middle.x}px`;
}

const hides = (label: HTMLElement, selector: string) =>
  boxesOf(selector).some((box) => overlaps(box, label.getBoundingClientRect()));

/** Labels that are still being read move up for the next one. */
export function liftEffects(newcomer: HTMLElement): void {
  for (const label of document.querySelectorAll<HTMLElement>('.card-role-effect')) {
    if (label === newcomer) continue;
    const { marginTop } = getComputedStyle(label);
    label.style.marginTop = `${Number.parseFloat(marginTop) - newcomer.offsetHeight - BETWEEN_LABELS}px`;
  }
}

/** What is said about a player may cover the portrait, but not the controls above the table. */
export function spareTopLine(label: HTMLElement): void {
  if (!hides(label, '.table-top')) return;
  const { left, right, height } = label.getBoundingClientRect();
  const { bottom } = boxesOf('.table-top')[0]!;
  moveTo(label, { x: (left + right) / 2, y: bottom + height / 2 + 2 });
}

/** What is said about the piles takes the place of their captions where seats stand close above them. */
export function spareSeats(label: HTMLElement): void {
  const [bank, top] = boxesOf('.pile small');
  if (!bank || !top || !hides(label, '[data-player]')) return;
  const { height } = label.getBoundingClientRect();
  const bottom = Math.max(bank.bottom, top.bottom);
  moveTo(label, { x: (middleOf(bank).x + middleOf(top).x) / 2, y: bottom - height / 2 });
  label.dataset.asCaption = '';
}
