import type { Content } from '../../shared/markup';
import { onOwnerChange } from '../core/owner';
import { html, type Markup, rowContent } from '.';

function shownSection(key: string): HTMLDetailsElement | undefined {
  const sections = globalThis.document?.querySelectorAll<HTMLDetailsElement>('[data-navigation-disclosure]');
  return Array.from(sections ?? []).find(({ dataset }) => dataset.navigationDisclosure === key);
}

/** Whether the page on show holds this section open. Only the page knows, and a render asks before replacing it. */
export const navigationOpen = (key: string, fallback = false): boolean => shownSection(key)?.open ?? fallback;

/** The open sections of all pages. Those that ask for it are open again after a visit to another page. */
const opened = new Set<string>();

const note = (key: string, isOpen: boolean) => void (isOpen ? opened.add(key) : opened.delete(key));

/** Shows this section open when its page is drawn next. */
export const openNext = (key: string): void => note(key, true);

/** As `navigationOpen`, for a section that the player finds as it was after a visit to another page too. */
export function keptOpen(key: string, fallback = false): boolean {
  const shown = shownSection(key);
  if (shown) note(key, shown.open);
  return shown?.open ?? (opened.has(key) || fallback);
}

globalThis.document?.addEventListener(
  'toggle',
  ({ target }) => {
    const { dataset, open } = target as HTMLDetailsElement;
    if (dataset.navigationDisclosure) note(dataset.navigationDisclosure, open);
  },
  true,
);
onOwnerChange(() => opened.clear());

/** A section that stays as the player left it when its screen is drawn anew. */
export const disclosure = (
  key: string,
  title: Content,
  text: Content,
  body: Markup,
  isOpen = navigationOpen(key),
): Markup =>
  html`<details class="disclosure" data-navigation-disclosure="${key}"${
    isOpen && html` open`
  }><summary class="list-row">${rowContent(title, { text, end: 'chevron' })}</summary><div class="stack">${body}</div></details>`;
