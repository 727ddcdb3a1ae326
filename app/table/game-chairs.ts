/*
 * Decides how many chairs stand at the flat table, where each one stands and how it looks, then
 * draws them as one decorative layer. Each seat name is looked up twice: once for its place, where
 * the player's placements override the usual spot, and once for its style. The place lookup also
 * serves the other pieces of the salon, which are not drawn here.
 */
import { CATALOG, type CatalogItem } from '../../shared/catalog';
import type { Placement } from '../../shared/salon';
import { gameSalon, type ShownSalon } from '../core/game-salon';
import { html, type Markup } from '../kit/index';

import { part } from '../kit/parts';

const MOST_CHAIRS = 4;
const USUAL_COUNT = 4;
/**
 * Seat counts accepted from the salon. 6 passes here but is then cut to MOST_CHAIRS.
 */
const COUNTS = [0, 2, 4, 6];

type Spot = Pick<Placement, 'x' | 'y'>;

/** Bottom centre of each chair, in percent of the stage. */
const SEATS: readonly Spot[] = [
  { x: 18, y: 89 },
  { x: 82, y: 89 },
  { x: 35, y: 61 },
  { x: 65, y: 61 },
  { x: 9, y: 74 },
  { x: 91, y: 74 },
];
const PIECES: Readonly<Record<string, Spot>> = {
  table: { x: 50, y: 89 },
  deck: { x: 53, y: 73 },
  mascot: { x: 69, y: 76 },
  'object-plant': { x: 88, y: 91 },
  'object-lamp': { x: 15, y: 80 },
  'object-robot': { x: 80, y: 75 },
  'object-hourglass': { x: 43, y: 73 },
};
const ELSEWHERE: Spot = { x: 50, y: 80 };

/**
 * An unknown seat such as 'seat-9' takes the first seat's spot, any other unknown piece takes
 * ELSEWHERE. Object.hasOwn keeps a name like 'constructor' from finding an inherited property.
 */
const usualSpot = (piece: string): Spot => {
  const seat = /^seat-(.*)$/.exec(piece);
  if (seat) return SEATS[Number(seat[1])] ?? SEATS[0]!;
  return Object.hasOwn(PIECES, piece) ? PIECES[piece]! : ELSEWHERE;
};

/** Where a piece of the salon stands: its usual place, as far as the player has not moved it. */
export const pose = (piece: string, { placements }: ShownSalon): Placement => ({
  ...usualSpot(piece),
  scale: 100,
  ...placements?.[piece],
});

const catalogChair = (id: string | undefined) =>
  CATALOG.find((item) => item.kind === 'chair' && item.id === id);

/**
 * An empty seat style gives way to the common chair, but a style missing from the catalogue goes
 * straight to chair-club. That entry must therefore stay in CATALOG.
 */
export const chairStyle = ({ seatStyles, chair }: ShownSalon, seat: string): CatalogItem =>
  catalogChair(seatStyles?.[seat] || chair) ?? catalogChair('chair-club')!;

/** The chairs of the flat table. */
export function gameChairs(playerCount?: number): Markup {
  const salon: ShownSalon = gameSalon() ?? {};
  const count = Math.min(chairCount(playerCount, salon.seatCount), MOST_CHAIRS);
  const chairs = Array.from({ length: count }, (_, index) => {
    const seat = `seat-${index}`;
    const { x, y, scale } = pose(seat, salon);
    return html`<img class="game-chair ${seat}${index % 2 === 1 && ' mirror'}" src="assets/${chairStyle(salon, seat).image}.webp" alt="" style="--seat-x:${x}%;--seat-y:${y}%;--object-scale:${scale / 100}">`;
  });
  return part('chairs')`<div class="game-chair-layer" aria-hidden="true">${chairs}</div>`;
}

/**
 * A whole number of players wins over the salon, 0 included, and a negative one becomes 0.
 */
function chairCount(players: number | undefined, seats: number | undefined): number {
  if (Number.isInteger(players)) return Math.max(0, players!);
  return COUNTS.includes(seats!) ? seats! : USUAL_COUNT;
}
