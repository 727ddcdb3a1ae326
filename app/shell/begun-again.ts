import { state } from '../core/state';
import type { Begun } from './reopen';

/** While it starts, a page is drawn again and again, and every time with empty forms. */
const MOST_DRAWINGS = 20;

/** Puts back what stood in forms when the page was opened anew, until the player goes on writing or sends it. */
export function goOnWriting({ route, fields }: Begun): void {
  const drawn = new WeakSet<Element>();
  const fill = () => {
    if (state.page.route !== route) return;
    for (const kept of fields) {
      const field = document.querySelectorAll<HTMLInputElement>(kept.selector)[kept.index];
      if (!field || drawn.has(field) || kept.drawings === MOST_DRAWINGS) continue;
      drawn.add(field);
      kept.drawings = (kept.drawings ?? 0) + 1;
      field.value = kept.value;
      field.dispatchEvent(new Event('input', { bubbles: true }));
    }
  };
  const watch = new MutationObserver(fill);
  const stop = ({ isTrusted }: Event) => {
    if (isTrusted) watch.disconnect();
  };
  watch.observe(document.body, { childList: true, subtree: true });
  for (const sign of ['input', 'submit']) document.addEventListener(sign, stop, true);
  fill();
}
