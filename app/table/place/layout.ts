import { clamp } from '../../../shared/values';
import type { Point } from './boxes';

/** A seat on show: its anchor in fractions of the table area. */
export interface SeatPosition {
  playerId: string;
  seatIndex: number;
  x: number;
  y: number;
}

/** What was measured of a label on the page; sizes in pixels. */
export interface LabelMeasurement {
  playerId: string;
  width?: number;
  height?: number;
  labelWidth?: number;
  labelHeight?: number;
  insetTop?: number;
}

export interface SeatLabel {
  playerId: string;
  seatIndex: number;
  anchorX: number;
  anchorY: number;
  width: number;
  height: number;
  labelWidth: number;
  labelHeight: number;
  insetTop: number;
  fontSize: number;
}

export interface PlacedLabel extends SeatLabel {
  /** Top left corner of the box. */
  x: number;
  y: number;
  score?: number;
}

interface Box extends Point {
  width: number;
  height: number;
}

interface Area {
  width: number;
  height: number;
  /** The middle of the table, which no label may cover. */
  center: Point;
}

const EDGE = 5;
const GAP = 3;
const BADGES = 16;
const USUAL_HEIGHT = 28;
const OUTWARD = [0, 16, 32, 48, 72, 96];
const SIDEWAYS = [0, -16, 16, -32, 32, -64, 64, -96, 96];
const RESERVES = [108, 80, 0];
const STACK_COST = 16;

/** Names get narrower as long as the piles have too little room. */
export const NAME_SHARES = [1, 0.82, 0.66, 0.54];
/** In a narrower label the name needs the room of the portrait, when they stand on one line. */
export const LEAST_WITH_PORTRAIT = 102;

/** How wide the names may be, and their font size, for this number of seats. */
export function gameLabelMetrics(count: number, width: number, height = Infinity) {
  const half = (width - 32) / 2;
  return { labelWidth: Math.floor(widestLabel(count, width, height, half)), fontSize: count <= 8 ? 13 : 12 };
}

function widestLabel(count: number, width: number, height: number, half: number): number {
  if (count <= 4) return Math.min(150, half);
  if (count <= 8) return 124;
  if (width > height) return 140;
  if (count > 12) return Math.min(140, Math.floor(half) - 16);
  return width < 360 ? 88 : 108;
}

/**
 * Finds every label a place near its seat. When they don't all fit there, they stand in columns; when not even
 * those hold them, they lie over each other, but none is left out.
 */
export function gameLabelLayout(
  positions: readonly SeatPosition[],
  width: number,
  height: number,
  measurements: readonly LabelMeasurement[] = [],
  { center = { x: width / 2, y: height / 2 } }: { center?: Point } = {},
): PlacedLabel[] {
  const area = { width, height, center };
  const { labelWidth: usualWidth, fontSize } = gameLabelMetrics(positions.length, width, height);
  const labels = positions.map(({ playerId, seatIndex, x, y }): SeatLabel => {
    const measured = measurements.find((measurement) => measurement.playerId === playerId);
    return {
      playerId,
      seatIndex,
      anchorX: x * width,
      anchorY: y * height,
      width: measured?.width ?? usualWidth + BADGES,
      height: measured?.height ?? USUAL_HEIGHT,
      labelWidth: measured?.labelWidth ?? usualWidth,
      labelHeight: measured?.labelHeight ?? USUAL_HEIGHT,
      insetTop: measured?.insetTop ?? 0,
      fontSize,
    };
  });
  return nearSeats(labels, area) ?? inColumns(labels, area) ?? onAnchors(labels, area);
}

const collides = (a: Box, b: Box) =>
  a.x < b.x + b.width + GAP &&
  b.x < a.x + a.width + GAP &&
  a.y < b.y + b.height + GAP &&
  b.y < a.y + a.height + GAP;

/** Inside the area; what is too big for it stands at the edge. */
const inside = (start: number, size: number, room: number) =>
  Math.max(EDGE, Math.min(start, room - EDGE - size));

/** The label with its bottom centre on the point, as far as the area allows. */
const standingOn = (label: SeatLabel, { x, y }: Point, area: Area): PlacedLabel => ({
  ...label,
  x: inside(x - label.width / 2, label.width, area.width),
  y: inside(y - label.height, label.height, area.height),
});

const distance = (label: SeatLabel, { x, y, width, height }: Box) =>
  (x + width / 2 - label.anchorX) ** 2 + (y + height / 2 - label.anchorY) ** 2;

function centreBlock({ width, height, center }: Area): Box {
  const [blockWidth, blockHeight] = width < height ? [54, 152] : [116, 92];
  return {
    x: center.x - blockWidth / 2,
    y: center.y - blockHeight / 2,
    width: blockWidth,
    height: blockHeight,
  };
}

function nearSeats(labels: readonly SeatLabel[], area: Area): PlacedLabel[] | undefined {
  const taken: Box[] = [centreBlock(area)];
  const placed: PlacedLabel[] = [];
  for (const label of labels) {
    const best = nearestFreePlace(label, area, taken);
    if (!best) return undefined;
    taken.push(best);
    placed.push(best);
  }
  return placed;
}

function nearestFreePlace(label: SeatLabel, area: Area, taken: readonly Box[]): PlacedLabel | undefined {
  const dx = label.anchorX - area.width / 2;
  const dy = label.anchorY - area.height / 2;
  const length = Math.hypot(dx, dy) || 1;
  const [outX, outY] = [dx / length, dy / length];
  let best: PlacedLabel | undefined;
  let lowest = Infinity;
  for (const out of OUTWARD) {
    for (const side of SIDEWAYS) {
      const point = {
        x: label.anchorX + outX * out - outY * side,
        y: label.anchorY + outY * out + outX * side,
      };
      const candidate = standingOn(label, point, area);
      const score = distance(label, candidate);
      if (score >= lowest || taken.some((box) => collides(candidate, box))) continue;
      lowest = score;
      best = { ...candidate, score };
    }
  }
  return best;
}

interface Segment {
  x: number;
  top: number;
  bottom: number;
  used: number;
  labels: SeatLabel[];
}

function inColumns(labels: readonly SeatLabel[], area: Area): PlacedLabel[] | undefined {
  const cell = Math.max(...labels.map(({ width }) => width));
  const tallestFirst = [...labels].sort((a, b) => b.height - a.height || a.seatIndex - b.seatIndex);
  for (const reserve of RESERVES) {
    const segments = segmentsOf(area, cell, reserve, labels.length);
    if (tallestFirst.every((label) => takeSegment(label, segments, cell))) {
      return segments.flatMap((segment) => spread(segment, cell)).sort((a, b) => a.seatIndex - b.seatIndex);
    }
  }
  return undefined;
}

/** The free stretches of all columns: those that pass the middle of the table are cut in two. */
function segmentsOf(
  { width, height, center }: Area,
  cell: number,
  reserve: number,
  count: number,
): Segment[] {
  const columns = Math.max(1, Math.floor((width - 2 * EDGE + GAP) / (cell + GAP)));
  const band = width < height && count > 12 ? 22 : 54;
  const bottom = height - EDGE;
  const segment = (x: number, from: number, to: number): Segment => ({
    x,
    top: from,
    bottom: to,
    used: 0,
    labels: [],
  });
  return Array.from({ length: columns }, (_, index) => {
    const x = columns === 1 ? (width - cell) / 2 : EDGE + (index * (width - 2 * EDGE - cell)) / (columns - 1);
    const isCut = reserve > 0 && x < center.x + band && x + cell > center.x - band;
    if (!isCut) return [segment(x, EDGE, bottom)];
    return [
      segment(x, EDGE, Math.max(EDGE, center.y - reserve / 2)),
      segment(x, Math.min(bottom, center.y + reserve / 2), bottom),
    ];
  }).flat();
}

function takeSegment(label: SeatLabel, segments: readonly Segment[], cell: number): boolean {
  let best: Segment | undefined;
  let lowest = Infinity;
  for (const segment of segments) {
    const { x, top, bottom, used, labels } = segment;
    if (used + label.height + (labels.length ? GAP : 0) > bottom - top) continue;
    const y = clamp(label.anchorY - label.height / 2, top, bottom - label.height);
    const cost = distance(label, { x, y, width: cell, height: label.height }) + STACK_COST * used;
    if (cost >= lowest) continue;
    lowest = cost;
    best = segment;
  }
  if (!best) return false;
  best.used += label.height + (best.labels.length ? GAP : 0);
  best.labels.push(label);
  return true;
}

function spread({ x, top, bottom, labels }: Segment, cell: number): PlacedLabel[] {
  const free = bottom - top - labels.reduce((sum, { height }) => sum + height, 0);
  const space = free / (labels.length + 1);
  let y = top;
  return labels
    .sort((a, b) => a.anchorY - b.anchorY || a.seatIndex - b.seatIndex)
    .map((label) => {
      y += space;
      const placed = { ...label, x: x + (cell - label.width) / 2, y };
      y += label.height;
      return placed;
    });
}

const onAnchors = (labels: readonly SeatLabel[], area: Area) =>
  labels.map((label) => standingOn(label, { x: label.anchorX, y: label.anchorY }, area));
