import type { Card } from '../../../shared/game/types';
import { cardImage, html } from '../../kit';
import { element } from '../../kit/fill';
import type { Box } from './frame';
import { motionLayer } from './layer';
import { motion } from './motion';

/** On a picture of the table whose card is still on its way. */
const ABSENT = 'data-in-flight';

export const hide = (picture?: Element) => picture?.setAttribute(ABSENT, '');
export const show = (picture?: Element) => picture?.removeAttribute(ABSENT);
export const showAll = () => document.querySelectorAll(`[${ABSENT}]`).forEach(show);

/** The picture of a card, or its back for a card that nobody may see. */
export function face(card?: Card): HTMLElement {
  const picture = element(card ? cardImage(card) : html`<span class="deck-back"><b>KV</b></span>`);
  // Decoded before the frame that shows it, not after: what is under the card would shine through for a moment.
  if (picture instanceof HTMLImageElement) picture.decoding = 'sync';
  return picture;
}

/** Lays a card over a place of the table that is empty or shows another one already; under what lies there. */
export function layCard(card: Card, { x, y, width, height }: Box, className = ''): HTMLElement {
  const stack = document.createElement('div');
  stack.className = `sequence-stack ${className}`.trim();
  Object.assign(stack.style, {
    left: `${x}px`,
    top: `${y}px`,
    width: `${width}px`,
    height: `${height}px`,
  });
  stack.append(face(card));
  motionLayer().prepend(stack);
  motion.onScreen.add(stack);
  return stack;
}

export function takeAway(card: HTMLElement | undefined): void {
  if (!card) return;
  card.remove();
  motion.onScreen.delete(card);
}
