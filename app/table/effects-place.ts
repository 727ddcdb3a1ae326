import { clamp } from '../../shared/values';
import { state } from '../core/state';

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
