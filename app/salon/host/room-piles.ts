import type { SeatLayout } from '../../../shared/protocol/studio';
import type { Point } from '../../table/place/boxes';
import { type Captions, type Felt, flatPiles } from '../../table/place/flat-piles';
import type { PlacedLabel } from '../../table/place/layout';
import { clearPileLayout } from '../../table/place/piles';
import type { Piles } from '../../table/place/place-piles';
import { areaOf, pointsIn } from './room-labels';

/** What the rim leaves of a table's width and height. */
const FELT = 0.74;
/** The ring of the bank ends here; its caption begins. */
const ABOVE_CAPTION = 10;

/** The longest texts under the piles, by their font size: on one line, or on two where that is too wide. */
const captionsOf = (letter: number): Record<string, Captions> => ({
  line: {
    bank: 6.4 * letter + 16,
    top: 8.8 * letter + 16,
    height: ABOVE_CAPTION + 1.2 * letter + 5,
    isOutward: true,
  },
  narrow: {
    bank: 4.7 * letter + 8,
    top: 4.7 * letter + 8,
    height: ABOVE_CAPTION + 2.3 * letter + 3,
  },
});

/** The playing surface of the table that the camera sees. */
function feltOf(arena: HTMLElement, seats: SeatLayout): Felt | undefined {
  const pointOf = pointsIn(arena, seats);
  const corners = seats.bounds[0]?.map(({ x, y }) => pointOf({ x: (x + 1) / 2, y: (1 - y) / 2 }));
  if (!corners) return undefined;
  const [xs, ys] = [corners.map(({ x }) => x), corners.map(({ y }) => y)];
  const halfWidth = (FELT * (Math.max(...xs) - Math.min(...xs))) / 2;
  const halfHeight = (FELT * (Math.max(...ys) - Math.min(...ys))) / 2;
  return { ...pointOf(seats.table), halfWidth, halfHeight };
}

/** Both piles with their captions, round the middle of the table top; nothing when the labels leave no room for them. */
export function findPiles(
  arena: HTMLElement,
  seats: SeatLayout,
  labels: readonly PlacedLabel[],
): Piles | undefined {
  const style = getComputedStyle(arena);
  const pixels = (name: string) => Number.parseFloat(style.getPropertyValue(name));
  const size = { width: pixels('--pile-in-room'), gap: pixels('--pile-gap-in-room') };
  const letter = Number.parseFloat(getComputedStyle(arena.querySelector('.pile small')!).fontSize);
  const room = { left: 0, right: arena.clientWidth, top: 0, bottom: arena.clientHeight };
  const needs = { ...size, captions: captionsOf(letter) };
  const middle = pointsIn(arena, seats)(seats.table);
  const piles = flatPiles(needs, middle, room, labels.map(areaOf), feltOf(arena, seats));
  return piles.isFree ? piles : undefined;
}

/** In the last resort the piles lie there alone. */
export function pilesAlone(
  { clientWidth: width, clientHeight: height }: HTMLElement,
  center: Point,
  labels: readonly PlacedLabel[],
): Piles {
  const { size, bank, top } = clearPileLayout({ center, width, height, labels: labels.map(areaOf) });
  return { width: size, bank, top, bottom: Math.max(bank.y, top.y) + 0.7 * size, captions: 'none' };
}
