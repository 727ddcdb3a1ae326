import type { Markup } from '../../shared/markup';

/** The one way markup enters the page. */
export function fill(element: Element, content: Markup): void {
  element.innerHTML = content.toString();
}

/** The first element of a piece of markup, for the few places that add a node instead of drawing a screen. */
export function element(content: Markup): HTMLElement {
  const template = document.createElement('template');
  template.innerHTML = content.toString().trim();
  return template.content.firstElementChild as HTMLElement;
}
