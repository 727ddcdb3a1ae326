import { rememberFocus } from './focus';

/** What scripts have put on an element that stays, and what no drawing knows of. */
const LASTING = ['style', 'tabindex', 'data-route-heading'];

/** From an element down to one within it. */
function lineage(end: Element, start: Element): Element[] {
  const line = [end];
  while (line[0] !== start) line.unshift(line[0]!.parentElement!);
  return line;
}

/** The same control, or the same heading, in a new drawing. A field is none: what was typed in it is not drawn. */
function findAgain(focused: Element, old: Element, fresh: Element): Element | undefined {
  if (focused === old || focused.matches('input, select, textarea')) return undefined;
  if (/^h\d$/.test(focused.localName)) {
    const headings = [...fresh.querySelectorAll(focused.localName)];
    return headings.find(({ textContent }) => textContent === focused.textContent);
  }
  const { selector, index } = rememberFocus(old)!;
  const control = fresh.querySelectorAll(selector)[index];
  return control?.matches(':disabled') ? undefined : control;
}

function dress(kept: Element, fresh: Element): void {
  for (const { name } of [...kept.attributes])
    if (!fresh.hasAttribute(name) && !LASTING.includes(name)) kept.removeAttribute(name);
  for (const { name, value } of fresh.attributes)
    if (kept.getAttribute(name) !== value) kept.setAttribute(name, value);
}

/** Everything beside an element that stays comes from the new drawing. */
function surround(kept: Element, fresh: Element): void {
  const nodes = [...fresh.parentNode!.childNodes];
  const place = nodes.indexOf(fresh);
  for (const other of [...kept.parentNode!.childNodes]) if (other !== kept) other.remove();
  kept.before(...nodes.slice(0, place));
  kept.after(...nodes.slice(place + 1));
}

/**
 * Brings an element in line with a new drawing of it, while what has the focus stays the very same element: a screen
 * reader reads out every control that gets the focus, also when it is only the former one again. Returns false, and
 * has changed nothing, when the new drawing has no place for it.
 */
export function renewAroundFocus(old: Element, fresh: Element): boolean {
  const focused = document.activeElement;
  const again = focused && old.contains(focused) && findAgain(focused, old, fresh);
  if (!again) return false;
  const kept = lineage(focused, old);
  const drawn = lineage(again, fresh);
  if (kept.map(({ localName }) => localName).join() !== drawn.map(({ localName }) => localName).join())
    return false;
  kept.forEach((element, depth) => {
    dress(element, drawn[depth]!);
    if (depth) surround(element, drawn[depth]!);
  });
  if (focused.innerHTML !== again.innerHTML) focused.replaceChildren(...again.childNodes);
  return true;
}
