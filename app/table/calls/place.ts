import { clamp } from '../../../shared/values';
import { state } from '../../core/state';
import { html } from '../../kit';
import { element } from '../../kit/fill';
import { commonArea, middleOf, overlaps, type Point } from '../place/boxes';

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
const BESIDE_SEAT = 5;
const EDGE = 6;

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

/** Ways round a seat, in steps of half its size and half the label's; straight above and below come first. */
const ROUND_SEAT = [
  [0, 1],
  [0, -1],
  [1, 0],
  [-1, 0],
  [0.5, 1],
  [-0.5, 1],
  [0.5, -1],
  [-0.5, -1],
] as const;

/**
 * What is said about a player stands at the seat, on the side of it where it hides neither cards nor other people.
 * The label is placed by its centre.
 */
export function placeAtSeat(label: HTMLElement, playerId = ''): void {
  const seat = seatAnchor(playerId)?.getBoundingClientRect();
  const table = document.querySelector('.table-arena');
  if (!seat || !table) return;
  label.toggleAttribute('data-small', table.hasAttribute('data-crowd'));
  const room = table.getBoundingClientRect();
  const [width, height] = [label.offsetWidth / 2, label.offsetHeight / 2];
  const middle = middleOf(seat);
  const others = boxesOf('[data-player], .pile > :is(.deck-back, .card-image), .pile small');
  let best = { ...middle, hidden: Infinity };
  for (const [across, down] of ROUND_SEAT) {
    const x = middle.x + across * (seat.width / 2 + width + BESIDE_SEAT);
    const y = middle.y + down * (seat.height / 2 + height + BESIDE_SEAT);
    const point = {
      x: clamp(x, room.left + width + EDGE, room.right - width - EDGE),
      y: clamp(y, room.top + height, room.bottom - height),
    };
    const box = {
      left: point.x - width,
      right: point.x + width,
      top: point.y - height,
      bottom: point.y + height,
    };
    const hidden = others.reduce((sum, other) => sum + commonArea(box, other), 0);
    if (hidden < best.hidden) best = { ...point, hidden };
  }
  label.style.left = `${best.x}px`;
  label.style.top = `${best.y}px`;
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

/** A red ring round the portrait of whoever is hit, or round the whole seat where there is no portrait. */
export function hitSeat(playerId = ''): HTMLElement | undefined {
  const seat = seatAnchor(playerId);
  const shown = [seat?.firstElementChild, seat].find((part) => part?.getClientRects().length);
  if (!shown) return undefined;
  const { left, top, width, height } = shown.getBoundingClientRect();
  const ring = element(html`<i class="hit-seat" aria-hidden="true"></i>`);
  const round = getComputedStyle(shown).borderRadius;
  Object.assign(ring.style, {
    left: `${left}px`,
    top: `${top}px`,
    width: `${width}px`,
    height: `${height}px`,
    borderRadius: round,
  });
  return ring;
}
