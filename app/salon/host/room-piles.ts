import type { PlacedLabel, Point } from '../../table/place/layout';
import { clearPileLayout } from '../../table/place/piles';
import { areaOf } from './room-labels';

const UNDER_PILE = 30;
const AIR = 8;

/** Both piles lie round the middle of the table top, where no label covers them. */
export function placePiles(arena: HTMLElement, labels: readonly PlacedLabel[], center: Point): void {
  const { clientWidth: width, clientHeight: height } = arena;
  const [one, other] = labels;
  const isAcross =
    labels.length === 2 && Math.abs(one!.anchorX - other!.anchorX) > Math.abs(one!.anchorY - other!.anchorY);
  const style = getComputedStyle(arena);
  const pixels = (name: string) => Number.parseFloat(style.getPropertyValue(name));
  // On a phone a crowd leaves no room of its own to what stands under a pile: it lies over the lower edge.
  const wanted = pixels('--pile-in-room');
  const { size, bank, top } = clearPileLayout({
    center,
    width,
    height,
    labels: labels.map(areaOf).map((area) => ({ ...area, top: area.top - (wanted ? UNDER_PILE : 0) })),
    vertical: isAcross,
    wanted: wanted ? { size: wanted, gap: pixels('--pile-gap-in-room') } : undefined,
  });
  const piles = arena.querySelector<HTMLElement>('.table-center')!;
  piles.style.setProperty('--pile-width', `${size}px`);
  piles.toggleAttribute('data-stacked', bank.x === top.x);
  for (const [selector, { x, y }] of Object.entries({ '.bank-pile': bank, '#top-card': top })) {
    const pile = piles.querySelector<HTMLElement>(selector);
    if (!pile) continue;
    pile.style.left = `${x}px`;
    pile.style.top = `${y}px`;
  }
  arena.style.setProperty('--under-piles', `${Math.max(bank.y, top.y) + 0.7 * size + UNDER_PILE + AIR}px`);
}
