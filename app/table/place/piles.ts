import { commonArea, type Point, type Rectangle } from './boxes';

interface PileLayout {
  /** Width of a pile in pixels; it is 1.4 times as tall. */
  size: number;
  /** Centres of the two piles. */
  bank: Point;
  top: Point;
  score: number;
}

const SIZES = [48, 44, 40, 36, 32];
const GAP = 16;
const SHIFTS = [0, -16, 16, -32, 32];
const MARGIN = 5;

interface PileRequest {
  center: Point;
  width: number;
  height: number;
  /** The rectangles to keep free. */
  labels: readonly Rectangle[];
  /** One pile above the other. */
  vertical?: boolean;
}

/** The biggest piles, nearest to the middle of the table, that cover no label and stay inside the area. */
export function clearPileLayout({ center, vertical = false, ...room }: PileRequest): PileLayout {
  let best: PileLayout | undefined;
  for (const size of SIZES) {
    for (const upright of [vertical, !vertical]) {
      for (const dx of SHIFTS) {
        for (const dy of SHIFTS) {
          const pair = twoPiles({ x: center.x + dx, y: center.y + dy }, size, upright);
          const overlap = lost(pair.bank, size, room) + lost(pair.top, size, room);
          const inconvenience =
            (SIZES[0]! - size) * 15 + Math.hypot(dx, dy) + (upright === vertical ? 0 : 12);
          const score = overlap * 1_000_000 + inconvenience;
          if (!best || score < best.score) best = { size, ...pair, score };
        }
      }
    }
  }
  return best!;
}

function twoPiles({ x, y }: Point, size: number, upright: boolean): Pick<PileLayout, 'bank' | 'top'> {
  const [dx, dy] = upright ? [0, 0.7 * size + GAP / 2] : [0.5 * size + GAP / 2, 0];
  return { bank: { x: x - dx, y: y - dy }, top: { x: x + dx, y: y + dy } };
}

/** How much of a pile would lie under labels or outside the area. */
function lost({ x, y }: Point, size: number, { width, height, labels }: Omit<PileRequest, 'center'>): number {
  const [halfWidth, halfHeight] = [size / 2 + MARGIN, 0.7 * size + MARGIN];
  const box = { left: x - halfWidth, right: x + halfWidth, top: y - halfHeight, bottom: y + halfHeight };
  const outside =
    4 * halfWidth * halfHeight - commonArea(box, { left: 0, right: width, top: 0, bottom: height });
  return labels.reduce((sum, label) => sum + commonArea(box, label), outside);
}

/** Where the piles of the 3D room stand, from the table's own position. */
export const pileOffsets = (portrait: boolean, distance = 1.1) => ({
  top: [0, 1.12, 0],
  bank: portrait ? [0, 1.12, -distance] : [-distance, 1.12, 0],
});
