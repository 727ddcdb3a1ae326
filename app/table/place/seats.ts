import { clamp } from '../../../shared/values';
import { middleOf, type Point, type Rectangle } from './boxes';
import { gameLabelLayout } from './layout';

/** At the sides a label stands beside the rim where there is room; above and below it lies on it. */
const BESIDE_RIM = 14;
const ON_RIM = 10;
/** A label that stands this far aside from its seat has left it. */
const FAR = 40;
const EDGE = 5;
const GAP = 2;

export interface Size {
  width: number;
  height: number;
}

/** Where labels may stand, in pixels. */
export interface Area extends Size {
  rim: Rectangle;
  /** A line may be left free above the labels. */
  roomTop: number;
}

const boxAt = (left: number, top: number, { width, height }: Size): Rectangle => ({
  left,
  right: left + width,
  top,
  bottom: top + height,
});

/** Clockwise round the table, the local player at the bottom. */
export function seatsAround({ rim, roomTop: top, width, height }: Area, sizes: readonly Size[]) {
  const middle = middleOf(rim);
  const positions = sizes.map((size, seatIndex) => {
    const angle = (seatIndex / sizes.length) * 2 * Math.PI;
    const reachX = Math.min((rim.right - rim.left + size.width) / 2 + BESIDE_RIM, (width - size.width) / 2);
    const reachY = Math.min((rim.bottom - rim.top) / 2 + ON_RIM, (height - size.height) / 2);
    return {
      playerId: String(seatIndex),
      seatIndex,
      x: (middle.x - reachX * Math.sin(angle)) / width,
      y: (middle.y - top + reachY * Math.cos(angle) + size.height / 2) / height,
    };
  });
  const measured = sizes.map((size, index) => ({ ...size, playerId: String(index) }));
  const center = { x: middle.x, y: middle.y - top };
  const labels = gameLabelLayout(positions, width, height, measured, { center });
  const seats: Rectangle[] = [];
  for (const label of labels) seats[label.seatIndex] = boxAt(label.x, label.y + top, label);
  const hasMoved = labels.some(({ x, width, anchorX }) => Math.abs(x + width / 2 - anchorX) > FAR);
  return { seats, hasMoved };
}

const spread = (count: number, from: number, to: number) =>
  Array.from({ length: count }, (_, index) => from + ((index + 0.5) * (to - from)) / count);

/**
 * Clockwise along the edges of the table area, where low and crowded tables have their room: this many in a row below
 * and one above, the local player in the middle of them, and the others at both ends. Nothing when a row is too long;
 * when there are too many at an end, their labels lie over each other.
 */
export function seatsAtEdges({ roomTop, width, height }: Area, sizes: readonly Size[], inRows: number) {
  const tallest = Math.max(...sizes.map(({ height }) => height)) + GAP;
  const widest = Math.max(...sizes.map(({ width }) => width)) + GAP;
  const [below, above] = [Math.ceil(inRows / 2), Math.floor(inRows / 2)];
  const [left, right] = [Math.ceil((sizes.length - inRows) / 2), Math.floor((sizes.length - inRows) / 2)];
  if (below * widest > width - 2 * EDGE) return undefined;

  const top = roomTop + (above && tallest);
  const bottom = roomTop + height - (below && tallest);
  const clockwise: Point[] = [
    ...spread(below, width - EDGE, EDGE).map((x) => ({ x, y: Infinity })),
    ...spread(left, bottom, top).map((y) => ({ x: -Infinity, y })),
    ...spread(above, EDGE, width - EDGE).map((x) => ({ x, y: -Infinity })),
    ...spread(right, top, bottom).map((y) => ({ x: Infinity, y })),
  ];
  const seats = sizes.map((size, index) => {
    const { x, y } = clockwise[(Math.floor(below / 2) + index) % clockwise.length]!;
    return boxAt(
      clamp(x - size.width / 2, EDGE, width - EDGE - size.width),
      clamp(y - size.height / 2, roomTop + GAP / 2, roomTop + height - size.height - GAP / 2),
      size,
    );
  });
  return { seats, isFree: left * tallest <= bottom - top };
}
