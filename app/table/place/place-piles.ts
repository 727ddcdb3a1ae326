import { overlaps, type Rectangle } from './boxes';
import { askedSuitBox, type FlatPiles } from './flat-piles';

export type Piles = Pick<FlatPiles, 'width' | 'bank' | 'top' | 'bottom' | 'captions'>;

/**
 * Lays both piles down, and leaves some air between them and what is told below. The sign of the suit that a jack asks for
 * hangs out of its card where that hides nobody; whether there is one now makes no difference.
 */
export function placePiles(arena: HTMLElement, piles: Piles, air: number, seats: readonly Rectangle[]): void {
  const { width, bank, top, bottom, captions } = piles;
  const center = arena.querySelector<HTMLElement>('.table-center')!;
  center.style.setProperty('--pile-width', `${width}px`);
  center.dataset.captions = captions;
  const sign = askedSuitBox(piles);
  const hangsOut = sign.top >= 0 && !seats.some((seat) => overlaps(sign, seat));
  center.dataset.askedSuit = hangsOut ? 'beside' : 'within';
  for (const [selector, { x, y }] of Object.entries({ '.bank-pile': bank, '#top-card': top })) {
    const pile = center.querySelector<HTMLElement>(selector);
    if (!pile) continue;
    pile.style.left = `${x}px`;
    pile.style.top = `${y}px`;
  }
  arena.style.setProperty('--under-piles', `${bottom + air}px`);
}
