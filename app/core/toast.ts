import { spaced } from './typography';

const SHOWN_FOR = 4200;

let clearing: ReturnType<typeof setTimeout> | undefined;

/** Takes back a message that no longer holds, if it is still the one on show. */
export function takeBackToast(text: string): void {
  const root = document.getElementById('toast-root');
  if (root?.textContent === spaced(text)) root.replaceChildren();
}

/** One message at a time: a newer one takes the place of the older. */
export function toast(text: string, kind: '' | 'error' = ''): void {
  const root = document.getElementById('toast-root');
  if (!root) return;
  clearTimeout(clearing);
  const message = document.createElement('div');
  message.className = `toast ${kind}`.trim();
  message.textContent = spaced(text);
  root.replaceChildren(message);
  clearing = setTimeout(() => root.replaceChildren(), SHOWN_FOR);
}
