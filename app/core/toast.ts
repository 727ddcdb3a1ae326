import { spaced } from './typography';

const SHOWN_FOR = 4200;

let clearing: ReturnType<typeof setTimeout> | undefined;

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
