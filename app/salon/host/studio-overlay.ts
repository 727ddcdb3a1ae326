import { clamp } from '../../../shared/values';
import { on } from '../../core/events';
import { state } from '../../core/state';
import { overlaps } from '../../table/place/boxes';
import { gameLabelLayout, gameLabelMetrics, type PlacedLabel } from '../../table/place/layout';
import { clearPileLayout, type Rectangle } from '../../table/place/piles';
import { placeTable } from '../../table/place/settle';
import { studio } from './studio-state';
import './studio-overlay.css';

/** From this many players on, what stands under a pile lies over its lower edge. */
const CROWD = 5;
const MANY = 8;
/** What a label that had to leave its chair may be away from it without a thread between them. */
const NEAR = 9;
const DOT = 2.3;
/** The card with the number of cards leans out of the label. */
const LEANING = 4;
const EDGE = 5;
const UNDER_PILE = 30;

const tableArea = () => document.querySelector<HTMLElement>('.table-arena');

/** What a game shows of the 3D view, and where everything on its table was put. */
let isShown = false;
let placed: unknown[] = [];

/** Cards in the air would miss a table that changes under them. */
export const areCardsFlying = () => !state.tablePreparing && document.body.dataset.cardMotion === 'true';

/** Whoever leaves the table between two rounds leaves the others where they are. */
function areSeatsKnown(): boolean {
  const seated = studio.seats?.positions.map(({ playerId }) => playerId);
  return studio.roster.length > 0 && studio.roster.every((id) => seated?.includes(id));
}

/** A new drawing of the page may have brought a new table area; it must not start out as the flat one. */
export function keepTableIn3d(): void {
  if (isShown) tableArea()?.classList.add('room3d-ready', 'exact-game-table');
}

/** Once the scene stands and no card flies, the game moves from the flat table to the one in the room. */
export function layoutPlayers(): void {
  const arena = tableArea();
  if (!arena || !studio.game) return;
  if (!studio.isTableReady || !areSeatsKnown()) {
    showFlatTable();
    return;
  }
  if (!isShown && areCardsFlying()) return;
  isShown = true;
  arena.classList.add('room3d-ready', 'exact-game-table');
  arena.dataset.crowded = String(studio.game.players.length > MANY);
  arena.dataset.seatsMapped = 'true';

  const names = [...arena.querySelectorAll('.player-name')].map(({ textContent }) => textContent);
  const now = [
    arena,
    arena.clientWidth,
    arena.clientHeight,
    studio.seats,
    studio.roster.join(),
    names.join(),
  ];
  if (now.every((value, index) => value === placed[index])) return;
  placed = now;
  placeAll(arena);
}

/** Without the 3D view nobody's name is missing: the flat table has a place for everything. */
export function showFlatTable(): void {
  const arena = tableArea();
  isShown = false;
  placed = [];
  if (!arena?.classList.contains('room3d-ready')) return;
  arena.classList.remove('room3d-ready', 'exact-game-table');
  delete arena.dataset.seatsMapped;
  arena.querySelector('.seat-label-guides')?.remove();
  placeTable();
}

function placeAll(arena: HTMLElement): void {
  const seats = studio.seats!;
  const { clientWidth: width, clientHeight: height } = arena;
  const room = arena.querySelector<HTMLElement>('.opponents')!;
  const { left, top } = arena.getBoundingClientRect();
  const { viewport } = seats;
  /** From shares of what the frame was told to be free to pixels of the table area. */
  const inArena = ({ x, y }: Point) => ({
    x: viewport.x + x * viewport.width - left,
    y: viewport.y + y * viewport.height - top,
  });
  const anchors = new Map(
    seats.positions
      .filter(({ playerId }) => studio.roster.includes(playerId))
      .map((seat) => [seat.playerId, { seatIndex: seat.seatIndex, ...inArena(seat) }]),
  );
  const center = inArena(seats.table);

  const { labelWidth, fontSize } = gameLabelMetrics(anchors.size, width, height);
  room.removeAttribute('data-tight');
  const labels = new Map(
    [...room.querySelectorAll<HTMLElement>('[data-player]')].map((label) => [label.dataset.player!, label]),
  );
  for (const { style } of labels.values()) {
    style.setProperty('--player-label-width', `${labelWidth}px`);
    style.setProperty('--player-label-font', `${fontSize}px`);
  }
  // All sizes are read before anything is moved: the browser then lays the page out only once.
  const measurements = [...anchors.keys()].map((playerId) => {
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
  const positions = [...anchors].map(([playerId, { seatIndex, x, y }]) => ({
    playerId,
    seatIndex,
    x: x / width,
    y: y / height,
  }));
  const portrait = room.querySelector<HTMLElement>('.opponent > :first-child')?.clientHeight ?? 0;
  const around = gameLabelLayout(positions, width, height, measurements, { center });
  const boxes = inChairs(around, portrait, width, height) ?? around;
  for (const box of boxes) {
    const label = labels.get(box.playerId);
    if (!label) continue;
    label.style.left = `${box.x + box.width / 2}px`;
    label.style.top = `${box.y + box.insetTop + box.labelHeight}px`;
    label.dataset.seatIndex = String(box.seatIndex);
  }
  drawThreads(room, boxes, width, height);
  placePiles(arena, boxes, center);
  shadeRoom(arena, boxes, center);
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

const areaOf = ({ x, y, width, height }: PlacedLabel): Rectangle => ({
  left: x,
  right: x + width,
  top: y,
  bottom: y + height,
});

const SVG = 'http://www.w3.org/2000/svg';

function shape(name: string, attributes: Record<string, string | number>): SVGElement {
  const element = document.createElementNS(SVG, name);
  for (const [key, value] of Object.entries(attributes)) element.setAttribute(key, String(value));
  return element;
}

/** A thread leads from a label to its chair when the two had to part. */
function drawThreads(room: HTMLElement, boxes: readonly PlacedLabel[], width: number, height: number): void {
  let threads = room.parentElement!.querySelector(':scope > .seat-label-guides');
  if (!threads) {
    threads = shape('svg', { class: 'seat-label-guides', 'aria-hidden': 'true' });
    room.before(threads);
  }
  threads.setAttribute('viewBox', `0 0 ${width} ${height}`);
  threads.replaceChildren(
    ...boxes.flatMap(({ anchorX, anchorY, x, y, width, height }) => {
      const end = {
        x: Math.min(Math.max(anchorX, x), x + width),
        y: Math.min(Math.max(anchorY, y), y + height),
      };
      if (Math.hypot(end.x - anchorX, end.y - anchorY) <= NEAR) return [];
      return [
        shape('line', { x1: anchorX, y1: anchorY, x2: end.x, y2: end.y }),
        shape('circle', { cx: anchorX, cy: anchorY, r: DOT }),
      ];
    }),
  );
}

function placePiles(arena: HTMLElement, boxes: readonly PlacedLabel[], center: Point): void {
  const { clientWidth: width, clientHeight: height } = arena;
  const [one, other] = boxes;
  const isAcross =
    boxes.length === 2 && Math.abs(one!.anchorX - other!.anchorX) > Math.abs(one!.anchorY - other!.anchorY);
  const isCrowd = boxes.length >= CROWD;
  const style = getComputedStyle(arena);
  const pixels = (name: string) => Number.parseFloat(style.getPropertyValue(name));
  const { size, bank, top } = clearPileLayout({
    center,
    width,
    height,
    labels: boxes.map(areaOf).map((area) => ({ ...area, top: area.top - (isCrowd ? 0 : UNDER_PILE) })),
    vertical: isAcross,
    wanted: isCrowd ? undefined : { size: pixels('--pile-in-room'), gap: pixels('--pile-gap-in-room') },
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
  arena.style.setProperty('--under-piles', `${Math.max(bank.y, top.y) + 0.7 * size + UNDER_PILE}px`);
}

interface Point {
  x: number;
  y: number;
}

/** The lamp over the table lights it as far as the last seat; what lies beyond sinks into the night. */
function shadeRoom(arena: HTMLElement, boxes: readonly PlacedLabel[], center: Point): void {
  const reach = Math.max(
    ...boxes.map(({ anchorX, anchorY }) => Math.hypot(anchorX - center.x, anchorY - center.y)),
  );
  const { left, top } = arena.getBoundingClientRect();
  const host = studio.host!;
  host.style.setProperty('--lamp-x', `${left + center.x}px`);
  host.style.setProperty('--lamp-y', `${top + center.y}px`);
  host.style.setProperty('--lamp-reach', `${reach}px`);
}

on('korvane-card-motion', (moving) => {
  if (!moving && !isShown) layoutPlayers();
});
