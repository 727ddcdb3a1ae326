import { html } from '../../shared/markup';
import { element } from './fill';

/** The pressed button says what it waits for, at its own width, until the returned function is called. */
export function showWaiting(message: string): () => void {
  const button = document.activeElement?.closest<HTMLElement>('.btn:not(.link)');
  if (!button) return () => {};
  const label = [...button.childNodes];
  button.style.width = `${button.offsetWidth}px`;
  button.ariaBusy = 'true';
  button.replaceChildren(element(html`<i class="spinner"></i>`), element(html`<span>${message}</span>`));
  return () => {
    button.style.width = '';
    button.ariaBusy = null;
    button.replaceChildren(...label);
  };
}
