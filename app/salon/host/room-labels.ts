import type { SeatLayout } from '../../../shared/protocol/studio';
import { clamp } from '../../../shared/values';
import { overlaps, type Point, type Rectangle } from '../../table/place/boxes';
import {
  gameLabelLayout,
  gameLabelMetrics,
  LEAST_WITH_PORTRAIT,
  type PlacedLabel,
} from '../../table/place/layout';
import { fitLongNames } from '../../table/seat-labels';

/** The card with the number of cards leans out of the label. */
const LEANING = 4;
const EDGE = 5;

export const areaOf = ({ x, y, width, height }: PlacedLabel): Rectangle => ({
  left: x,
  right: x + width,
  top: y,
  bottom: y + height,
});

/** Turns shares of what the frame was told to be free into pixels from the corner of the table area. */
export function pointsIn(arena: HTMLElement, { viewport }: SeatLayout): (share: Point) => Point {
  const { left, top } = arena.getBoundingClientRect();
  return ({ x, y }) => ({
    x: viewport.x + x * viewport.width - left,
    y: viewport.y + y * viewport.height - top,
  });
}

/**
 * Puts the players' labels where the camera sees their chairs, with names of at most this share of their width, and says
 * where that is in the table area.
 */
export function placeLabels(
  arena: HTMLElement,
  seats: SeatLayout,
  roster: readonly string[],
  share: number,
): PlacedLabel[] {
  // The container may leave a line free above the labels.
  const room = arena.querySelector<HTMLElement>('.opponents')!;
  const { clientWidth: width, clientHeight: height, offsetTop } = room;
  const pointOf = pointsIn(arena, seats);
  const seated = seats.positions.filter(({ playerId }) => roster.includes(playerId));
  const labels = new Map(
    [...room.querySelectorAll<HTMLElement>('[data-player]')].map((label) => [label.dataset.player!, label]),
  );

  const { labelWidth: widest, fontSize } = gameLabelMetrics(seated.length, width, height);
  const labelWidth = Math.floor(widest * share);
  room.toggleAttribute('data-tight', labelWidth < LEAST_WITH_PORTRAIT && arena.hasAttribute('data-crowd'));
  for (const { style } of labels.values()) {
    style.setProperty('--player-label-width', `${labelWidth}px`);
    style.setProperty('--player-label-font', `${fontSize}px`);
  }
  fitLongNames([...labels.values()]);
  // All sizes are read before anything is moved: the browser then lays the page out only once.
  const measurements = seated.map(({ playerId }) => {
    const label = labels.get(playerId);
    const labelHeight = label?.offsetHeight ?? 0;
    return {
      playerId,
      width: (label?.offsetWidth ?? labelWidth) + 2 * LEANING,
      height: Math.ceil(labelHeight),
      labelWidth,
      labelHeight,
    };
  });
  const portrait = room.querySelector<HTMLElement>('.opponent > :first-child')?.clientHeight ?? 0;

  const positions = seated.map((seat) => {
    const { x, y } = pointOf(seat);
    return { ...seat, x: x / width, y: (y - offsetTop) / height };
  });
  const middle = pointOf(seats.table);
  const center = { x: middle.x, y: middle.y - offsetTop };
  const around = gameLabelLayout(positions, width, height, measurements, { center });
  const placed = inChairs(around, portrait, width, height) ?? around;
  for (const { playerId, seatIndex, x, y, width, labelHeight } of placed) {
    const label = labels.get(playerId);
    if (!label) continue;
    // By the bottom centre of its name.
    label.style.left = `${x + width / 2}px`;
    label.style.top = `${y + labelHeight}px`;
    label.dataset.seatIndex = String(seatIndex);
  }
  return placed.map((label) => ({
    ...label,
    y: label.y + offsetTop,
    anchorY: label.anchorY + offsetTop,
  }));
}

/** Every portrait in its chair, when no label touches another one there. */
function inChairs(
  labels: readonly PlacedLabel[],
  portrait: number,
  width: number,
  height: number,
): PlacedLabel[] | undefined {
  const seated = labels.map((label) => ({
    ...label,
    x: clamp(label.anchorX - label.width / 2, EDGE, width - EDGE - label.width),
    y: clamp(label.anchorY - portrait / 2, EDGE, height - EDGE - label.height),
  }));
  const areas = seated.map(areaOf);
  const isFree = areas.every((area, index) =>
    areas.slice(index + 1).every((other) => !overlaps(area, other)),
  );
  return isFree ? seated : undefined;
}
