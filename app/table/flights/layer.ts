import { clamp } from '../../../shared/values';
import { html } from '../../kit';
import { element, fill } from '../../kit/fill';
import { liftEffects, spareSeats } from '../calls/place';
import './animate.css';

/** Room that the progress label needs at its right. */
const LABEL_ROOM = 190;

let layer: HTMLElement | undefined;

/** Everything that flies is in here, above all regions of the table and under the seats. */
export function motionLayer(): HTMLElement {
  layer ??= element(html`<div id="card-flight-layer" aria-hidden="true"></div>`);
  if (!layer.isConnected) (document.querySelector('.game-table') ?? document.body).append(layer);
  return layer;
}

/** A new drawing of the table has lost what flew over the old one; the cards fly on as if nothing had happened. */
export function keepLayer(): void {
  if (layer) motionLayer();
}

export function removeLayer(): void {
  layer?.remove();
  layer = undefined;
}

/** Says which card of how many is on its way. */
export function showProgress(label: string, count: number, total: number): void {
  const text = html`<span>${label}</span><b> · ${count} / ${total}</b>`;
  const counter = shownProgress();
  if (counter) fill(counter, text);
  else placeProgress(element(html`<div class="motion-counter" role="status" aria-live="off">${text}</div>`));
}

function placeProgress(counter: HTMLElement): void {
  const bank = document.querySelector('.bank-pile')?.getBoundingClientRect();
  if (!bank) return;
  document.body.append(counter);
  counter.style.left = `${clamp(bank.x - 35, 8, innerWidth - LABEL_ROOM)}px`;
  counter.style.top = `${Math.max(68, bank.y - 44)}px`;
  spareSeats(counter);
  liftEffects(counter);
}

const shownProgress = () => document.querySelector<HTMLElement>('.motion-counter');

export const removeProgress = () => shownProgress()?.remove();
