import { universeUI } from './draft';

/** How far each list has been scrolled; whoever comes back to one finds the place again. */
const positions = new Map<string, number>();
/** The panel that stands at its place already. */
let placed: Element | null;

/** Tells the lists of the panel apart. */
export function scrollKey(): string {
  const { panel, collection, category, style, focusId } = universeUI();
  const shown = { choose: [collection, category, style], settings: [focusId], presets: [], layout: [] };
  return [panel, ...shown[panel]].join('|');
}

export function scrollToTop(): void {
  positions.delete(scrollKey());
  placed = null;
}

/** Called by whoever draws the panel, which is in the page once that is done. */
export const restoreScroll = (): void =>
  queueMicrotask(() => {
    const panel = document.querySelector('.universe-panel-scroll');
    if (panel && panel !== placed) panel.scrollTop = positions.get(scrollKey()) ?? 0;
    placed = panel;
  });

document.addEventListener(
  'scroll',
  ({ target }) => {
    if (target instanceof Element && target.matches('.universe-panel-scroll'))
      positions.set(scrollKey(), target.scrollTop);
  },
  { capture: true, passive: true },
);
