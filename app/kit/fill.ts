import type { Markup } from '../../shared/markup';
import { spaced } from '../core/typography';

/** The one way markup enters the page. */
export function fill(element: Element, content: Markup): void {
  element.innerHTML = content.toString();
  typeset(element);
}

/** The first element of a piece of markup, for the few places that add a node instead of drawing a screen. */
export function element(content: Markup): HTMLElement {
  const template = document.createElement('template');
  template.innerHTML = content.toString().trim();
  typeset(template.content);
  return template.content.firstElementChild as HTMLElement;
}

function typeset(root: Node): void {
  const texts = document.createTreeWalker(root, NodeFilter.SHOW_TEXT);
  for (let node = texts.nextNode() as Text | null; node; node = texts.nextNode() as Text | null) {
    const { data, parentElement } = node;
    // What a player typed stays as it is.
    if (parentElement?.localName === 'textarea') continue;
    const set = spaced(data);
    if (set !== data) node.data = set;
  }
}
