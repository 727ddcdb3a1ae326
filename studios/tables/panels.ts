import { page } from '../page';
import { drawIcon, drawIcons } from './icons';

export const find = (id: string) => document.getElementById(id);

/** Where the settings would cover the table. */
export const isPhone = () => Math.min(innerWidth, innerHeight) <= 600;

export function write(id: string, text: string): void {
  const element = find(id);
  if (element) element.textContent = text;
}

/** Lights a button that is on, and its badge where it has one. */
export function mark(button: string, on: boolean): void {
  find(`btn-${button}`)?.classList.toggle('active', on);
  const badge = find(`status-${button}`);
  badge?.classList.toggle('on', on);
  if (badge) badge.textContent = on ? 'ON' : 'OFF';
}

/** Lights the selectors of the chosen theme. */
export function markTheme(prefixes: string[], themes: string[]): void {
  for (const theme of themes)
    for (const prefix of prefixes)
      find(`${prefix}-${theme}`)?.classList.toggle('active', theme === page.currentTheme);
}

export function showIcon(icon: string): void {
  const place = find('header-theme-icon');
  if (place) drawIcon(place, icon);
}

export function offerToast(visibleFor: number): void {
  let hiding: ReturnType<typeof setTimeout> | undefined;
  page.showToast = (text) => {
    const toast = find('action-toast');
    const line = find('action-toast-text');
    if (!toast || !line) return;
    line.textContent = text;
    toast.style.opacity = '1';
    clearTimeout(hiding);
    hiding = setTimeout(() => {
      toast.style.opacity = '0';
    }, visibleFor);
  };
}

/**
 * Every button names the page function that it calls, and what it hands over: `data-run="setCameraPreset"
 * data-with="orbit"`. Looked up when pressed, as everything of the page.
 */
export function preparePanels(): void {
  drawIcons();
  document.addEventListener('click', ({ target }) => {
    const button = (target as Element).closest<HTMLElement>('[data-run]');
    if (!button) return;
    const run = (page as unknown as Record<string, (value?: string) => void>)[button.dataset.run!];
    run?.(button.dataset.with);
  });
}
