import type { Markup } from '../../../shared/markup';
import { byId } from './page';

/**
 * Draws a region again and keeps every element that only changed: pictures don't blink, a card that is chosen
 * rises, and the focus stays on its button.
 */
export function redraw(id: string, content: Markup): void {
  const template = document.createElement('template');
  template.innerHTML = content.toString();
  settle(byId(id), template.content);
}

/** What a row or a card stands for; an element never turns into another one's. */
const keyOf = (node: Node | undefined) =>
  node instanceof HTMLElement ? Object.values(node.dataset).join() : '';

const isSame = (present: Node, wanted: Node) =>
  present.nodeName === wanted.nodeName && keyOf(present) === keyOf(wanted);

function settle(present: Element, wanted: ParentNode): void {
  const nodes = [...wanted.childNodes];
  const keys = new Set(nodes.map(keyOf));
  // Those behind a card that has left move up with their elements.
  for (const old of [...present.childNodes]) {
    if (keyOf(old) && !keys.has(keyOf(old))) old.remove();
  }
  for (const [index, node] of nodes.entries()) {
    const old = present.childNodes[index];
    if (!old) present.append(node);
    else if (!isSame(old, node)) old.replaceWith(node);
    else if (old instanceof Element) {
      takeAttributes(old, node as Element);
      settle(old, node as Element);
    } else if (old.nodeValue !== node.nodeValue) old.nodeValue = node.nodeValue;
  }
  while (present.childNodes.length > nodes.length) present.lastChild!.remove();
}

function takeAttributes(present: Element, wanted: Element): void {
  for (const name of present.getAttributeNames()) {
    if (!wanted.hasAttribute(name)) present.removeAttribute(name);
  }
  for (const { name, value } of wanted.attributes) {
    if (present.getAttribute(name) !== value) present.setAttribute(name, value);
  }
}
