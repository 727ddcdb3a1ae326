import { clamp } from '../../shared/values';
import { element, fill } from '../kit/fill';
import { html } from '../kit/index';
import { overlaps } from './table-boxes';
import type { Rectangle } from './table-piles';
import './card-flights.css';

const LAYER = 'card-flight-layer';
/** Kept free around every seat and its number of cards. */
const MARGIN = 3;
/** Room that the progress label needs at its right. */
const LABEL_ROOM = 190;

const shownLayer = () => document.getElementById(LAYER);

/** Everything that flies is in here, above the page and under the seats. */
export function motionLayer(): HTMLElement {
  const layer = shownLayer() ?? element(html`<div id="${LAYER}" aria-hidden="true"></div>`);
  if (!layer.isConnected) document.body.append(layer);
  return layer;
}

/** Cuts the seats and their numbers of cards out of the layer, so that no flying card covers them. */
export function syncFlightMask(): void {
  const layer = shownLayer();
  if (!layer) return;
  const labels = document.querySelectorAll('[data-player], [data-player] [data-card-count]');
  const holes = apart([...labels].map(holeFor).filter(({ left, right }) => right - left > 2 * MARGIN));
  const window = { left: 0, right: innerWidth, top: 0, bottom: innerHeight };
  layer.style.clipPath = `path(evenodd, "${[window, ...holes].map(outline).join('')}")`;
}

function holeFor(label: Element): Rectangle {
  const { left, right, top, bottom } = label.getBoundingClientRect();
  return {
    left: Math.floor(left - MARGIN),
    right: Math.ceil(right + MARGIN),
    top: Math.floor(top - MARGIN),
    bottom: Math.ceil(bottom + MARGIN),
  };
}

/** Where two holes overlapped, the layer would show again: they become one. */
function apart(boxes: Rectangle[]): Rectangle[] {
  const kept: Rectangle[] = [];
  for (const box of boxes) {
    let hole = box;
    for (let index = 0; index >= 0; ) {
      index = kept.findIndex((other) => overlaps(hole, other));
      if (index >= 0) hole = around(hole, kept.splice(index, 1)[0]!);
    }
    kept.push(hole);
  }
  return kept;
}

const around = (a: Rectangle, b: Rectangle): Rectangle => ({
  left: Math.min(a.left, b.left),
  right: Math.max(a.right, b.right),
  top: Math.min(a.top, b.top),
  bottom: Math.max(a.bottom, b.bottom),
});

const outline = ({ left, right, top, bottom }: Rectangle) => `M${left} ${top}H${right}V${bottom}H${left}Z`;

/** Says which card of how many is on its way. */
export function showProgress(label: string, count: number, total: number): void {
  const bank = document.querySelector('.bank-pile');
  if (!bank) return;
  const { x, y } = bank.getBoundingClientRect();
  const text = html`<span>${label}</span><b> · ${count} / ${total}</b>`;
  let counter = shownProgress();
  if (!counter) {
    counter = element(html`<div class="motion-counter" role="status"></div>`);
    document.body.append(counter);
  }
  fill(counter, text);
  counter.style.left = `${clamp(x - 35, 8, innerWidth - LABEL_ROOM)}px`;
  counter.style.top = `${Math.max(68, y - 44)}px`;
}

const shownProgress = () => document.querySelector<HTMLElement>('.motion-counter');

export const removeProgress = () => shownProgress()?.remove();
export const removeLayer = () => shownLayer()?.remove();
