import type { Markup } from '../../../shared/markup';
import { fill } from '../../kit/fill';

const shown = new WeakMap<Element, string>();

/** Draws the content only when it has changed: focus, pictures and whatever reads the page aloud stay undisturbed. */
export function refill(element: Element, content: Markup): void {
  const text = content.toString();
  if (shown.get(element) === text) return;
  const focused = element.contains(document.activeElement) && document.activeElement;
  const position = focused
    ? [...element.querySelectorAll('button')].indexOf(focused as HTMLButtonElement)
    : -1;
  fill(element, content);
  shown.set(element, text);
  if (position >= 0) element.querySelectorAll('button')[position]?.focus({ preventScroll: true });
}
