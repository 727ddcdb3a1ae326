import { type Content, escape, html, Markup } from '../../shared/markup';
import { element } from './fill';
import { renewAroundFocus } from './renew';

/**
 * A screen that changes all the time is drawn in parts. A part whose markup is the same as before stays in the page as
 * it is, with all that has happened to it since; one that holds other parts changes only where they do.
 */
export class Part extends Markup {
  constructor(
    text: string,
    readonly name: string,
    readonly parts: readonly Part[],
    /** The markup without them. */
    readonly frame: string,
  ) {
    super(text);
  }
}

const partsIn = (value: Content): Part[] =>
  value instanceof Part ? [value] : Array.isArray(value) ? value.flatMap(partsIn) : [];

/** `html` for one element that is drawn by itself. The parts in it are its children, and there are no others. */
export const part =
  (name: string) =>
  (texts: TemplateStringsArray, ...values: Content[]): Part => {
    const parts = values.flatMap(partsIn);
    const rest = values.map((value) => (partsIn(value).length ? '' : value));
    const named = (text: Markup) => String(text).replace(/<[\w-]+/, `$& data-part="${escape(name)}"`);
    return new Part(
      named(html(texts, ...values)),
      name,
      parts,
      parts.length ? String(html(texts, ...rest)) : '',
    );
  };

const drawn = new WeakMap<Element, Part>();
const touched = new WeakSet<Element>();

const childrenOf = (live: Element) =>
  new Map([...live.children].map((child) => [(child as HTMLElement).dataset.part, child]));

/** Says what an element has been drawn from, so that `redraw` finds out what is new. */
export function remember(live: Element, content: Part): void {
  drawn.set(live, content);
  const children = childrenOf(live);
  for (const inner of content.parts) remember(children.get(inner.name)!, inner);
}

/** Whoever changes a part in place says so here: its markup alone can't tell any more whether it is to be drawn. */
export function touch(inside: Element | null): void {
  const changed = inside?.closest('[data-part]');
  if (!changed) return;
  touched.add(changed);
  touch(changed.parentElement);
}

export function redraw(live: Element, content: Part): void {
  const changes: Change[] = [];
  update(live, content, changes);
  // A control that is removed with the focus makes the browser lay out the whole page, unless that is still as it was.
  const holdsFocus = ([old]: Change) => Number(old.contains(document.activeElement));
  changes.sort((a, b) => holdsFocus(b) - holdsFocus(a));
  for (const [old, fresh, content] of changes) {
    if (renewAroundFocus(old, fresh)) remember(old, content);
    else old.replaceWith(fresh);
  }
}

/** What is to go, and what comes in its place. */
type Change = [old: Element, fresh: Element, content: Part];

function make(content: Part): Element {
  const fresh = element(content);
  remember(fresh, content);
  return fresh;
}

function update(live: Element, content: Part, changes: Change[]): void {
  const last = drawn.get(live);
  const isTouched = touched.delete(live);
  if (last && !isTouched && String(last) === String(content)) return;
  if (content.frame === '' || content.frame !== last?.frame) {
    changes.push([live, make(content), content]);
    return;
  }
  drawn.set(live, content);
  const former = childrenOf(live);
  let before: Element | undefined;
  for (const inner of content.parts) {
    const old = former.get(inner.name);
    former.delete(inner.name);
    if (old) update(old, inner, changes);
    const shown = old ?? make(inner);
    if (!old || (before && !follows(shown, before))) {
      if (before) before.after(shown);
      else live.prepend(shown);
    }
    before = shown;
  }
  // What has no name came from elsewhere and is not drawn here.
  former.delete(undefined);
  for (const gone of former.values()) gone.remove();
}

const follows = (element: Element, before: Element) =>
  Boolean(before.compareDocumentPosition(element) & Node.DOCUMENT_POSITION_FOLLOWING);
