import { clamp } from '../../../shared/values';

/** A rectangle of the window, in pixels. */
export interface Box {
  x: number;
  y: number;
  width: number;
  height: number;
}

/** Where everything on the table is that a card can come from or go to. */
export interface CardFrame {
  /** How the piles and seats were placed; a new drawing of the table has lost it. */
  layout: Map<string, string>;
  /** The own hand, by card id. */
  cards: Map<string, Box>;
  /** Seats by player id, in the order of the table. */
  players: Map<string, Box>;
  bank?: Box;
  top?: Box;
  hand?: Box;
}

const find = (selector: string) => document.querySelector<HTMLElement>(selector) ?? undefined;
const findAll = (selector: string) => [...document.querySelectorAll<HTMLElement>(selector)];

export const topPicture = () => find('#top-card img');
export const handPicture = (id: string) => find(`[data-card="${CSS.escape(id)}"] img`);
const seats = () => findAll('[data-player]');

/** What is placed by the 3D view or the flat table, with its name in the layout. */
const placed = (): [string, HTMLElement | undefined][] => [
  ['bank', find('.bank-pile')],
  ['top', find('#top-card')],
  ...seats().map((seat): [string, HTMLElement] => [`player:${seat.dataset.player}`, seat]),
];

export const middleOf = ({ x, y, width, height }: Box) => ({ x: x + width / 2, y: y + height / 2 });

/** A tilted picture counts with its own size, not with that of the upright box around it. */
function boxOf(element: HTMLElement): Box {
  const { x, y, width, height } = element.getBoundingClientRect();
  if (!(element instanceof HTMLImageElement)) return { x, y, width, height };
  const middle = middleOf({ x, y, width, height });
  const { offsetWidth, offsetHeight } = element;
  return {
    x: middle.x - offsetWidth / 2,
    y: middle.y - offsetHeight / 2,
    width: offsetWidth,
    height: offsetHeight,
  };
}

const boxAt = (element: HTMLElement | undefined) => element && boxOf(element);

export const captureHand = (): Map<string, Box> =>
  new Map(
    findAll('[data-card]').map((card) => [card.dataset.card!, boxOf(card.querySelector('img') ?? card)]),
  );

export function captureCardFrame(): CardFrame {
  const layout: CardFrame['layout'] = new Map();
  for (const [name, element] of placed()) {
    if (!element) continue;
    layout.set(name, element.style.cssText);
  }
  return {
    layout,
    cards: captureHand(),
    players: new Map(seats().map((seat) => [seat.dataset.player!, boxOf(seat)])),
    bank: boxAt(find('.bank-pile .deck-back')),
    top: boxAt(topPicture()),
    hand: boxAt(find('.hand-scroller')),
  };
}

export function restorePlacement({ layout }: CardFrame): void {
  for (const [name, element] of placed()) {
    const placement = layout.get(name);
    if (element && placement && element.style.cssText !== placement) element.style.cssText = placement;
  }
}

/** Where a card of the hand can be seen to arrive: at its place, or at the edge behind which that has scrolled. */
export function placeInHand({ cards, hand }: CardFrame, id: string): Box | undefined {
  const box = cards.get(id);
  if (!box || !hand) return box;
  return { ...box, x: clamp(box.x, hand.x, hand.x + hand.width - box.width) };
}
