import { clamp } from '../../shared/values';
import { state } from '../core/state';
import { middleOf, overlaps } from './table-boxes';
import type { Point } from './table-layout';

export const wantsMotion = () =>
  state.settings.motion !== false && !matchMedia('(prefers-reduced-motion: reduce)').matches;

export const seatAnchor = (playerId?: string) =>
  playerId ? document.querySelector(`[data-player="${CSS.escape(playerId)}"]`) : null;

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

/** Moves a floating label with its middle to a better point when it would hide one of these elements. */
function stepAside(label: HTMLElement, hidden: string, to: Point): void {
  const box = label.getBoundingClientRect();
  const isFree = [...document.querySelectorAll(hidden)].every(
    (element) => !overlaps(box, element.getBoundingClientRect()),
  );
  if (isFree) return;
  const { x, y } = middleOf(box);
  label.style.margin = `${to.y - y}px 0 0 ${to.x - x}px`;
}

/** What is said about a player may cover the portrait, but not the controls above the table. */
export function spareTopLine(label: HTMLElement): void {
  const { bottom } = document.querySelector('.table-top')?.getBoundingClientRect() ?? { bottom: 0 };
  const box = label.getBoundingClientRect();
  stepAside(label, '.table-top', { x: middleOf(box).x, y: bottom + box.height / 2 + 2 });
}

/** What is said about the piles takes the place of their captions where seats stand close above them. */
export function spareSeats(label: HTMLElement): void {
  const captions = [...document.querySelectorAll('.pile small')].map((text) => text.getBoundingClientRect());
  const [bank, top] = captions.map(middleOf);
  if (bank && top) stepAside(label, '[data-player]', { x: (bank.x + top.x) / 2, y: (bank.y + top.y) / 2 });
}
