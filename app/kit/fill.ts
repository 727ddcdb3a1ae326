import type { Markup } from '../../shared/markup';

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

const BESIDE_A_MARK = / (?=[;:!?»])|(?<=«) /g;

/** French sets a space before high punctuation; a line must not begin with the mark that follows it. */
function typeset(root: Node): void {
  const texts = document.createTreeWalker(root, NodeFilter.SHOW_TEXT);
  for (let node = texts.nextNode() as Text | null; node; node = texts.nextNode() as Text | null) {
    const { data, parentElement } = node;
    // What a player typed stays as it is.
    if (parentElement?.localName === 'textarea') continue;
    const set = data.replace(BESIDE_A_MARK, '\u00a0');
    if (set !== data) node.data = set;
  }
}
