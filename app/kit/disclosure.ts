import type { Content } from '../../shared/markup';
import { html, type Markup, rowContent } from '.';

/** Whether the page on show holds this section open. Only the page knows, and a render asks before replacing it. */
export function navigationOpen(key: string, fallback = false): boolean {
  const sections = globalThis.document?.querySelectorAll<HTMLDetailsElement>('[data-navigation-disclosure]');
  const shown = Array.from(sections ?? []).find(({ dataset }) => dataset.navigationDisclosure === key);
  return shown?.open ?? fallback;
}

/** A section that stays as the player left it when its screen is drawn anew. */
export const disclosure = (key: string, title: Content, text: Content, body: Markup): Markup =>
  html`<details class="disclosure" data-navigation-disclosure="${key}"${
    navigationOpen(key) && html` open`
  }><summary class="list-row">${rowContent(title, { text, end: 'chevron' })}</summary><div class="stack">${body}</div></details>`;
