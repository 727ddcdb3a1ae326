import { currentIdentity } from '../core/server';
import { boxOf, middleOf, overlaps } from './table-boxes';
import { placeChairs, placeDecor } from './table-furniture';
import { keepHandScrolled } from './table-hand-scroll';
import { gameLabelLayout, gameLabelMetrics } from './table-layout';
import { clearPileLayout, type PileLayout, type Rectangle } from './table-piles';

/** Names get narrower as long as the piles have too little room; the narrowest have no portrait beside them. */
const NAME_SHARES = [1, 0.82, 0.66, 0.54];
const WITHOUT_PORTRAIT = 0.7;
const PILE_SHARES = [1, 0.9, 0.8, 0.7, 0.6, 0.5];
const ENOUGH = 0.75;
/** `clearPileLayout` knows piles of at most this width; ours are bigger, so it is asked in smaller units. */
const PILE_UNIT = 48;
/** A higher score means that the piles cover something; below it only tells how far they had to give way. */
const COVERED = 1000;
/** Between a pile and its caption: the ring of the bank lies there. */
const ABOVE_CAPTION = 13;
/** The room that the two piles leave between them in `clearPileLayout`. */
const LAYOUT_GAP = 16;
const BETWEEN_CAPTIONS = 6;
/** At the sides a label stands beside the rim where there is room; above and below it lies on it. */
const BESIDE_RIM = 14;
const ON_RIM = 10;

let observed: HTMLElement | undefined;
let placedSize = '';
const sizeOf = ({ clientWidth, clientHeight }: HTMLElement) => `${clientWidth}×${clientHeight}`;
const resizes = new ResizeObserver(() => {
  if (observed?.isConnected && sizeOf(observed) !== placedSize) placeTable();
});

/** After each drawing of the table: what a new drawing has lost, or what only the page's sizes can tell. */
export function settleTable(): void {
  keepHandScrolled();
  placeTable();
}

/** Puts seats, piles and chairs of the flat table in their places; the 3D view places its own. */
export function placeTable(): void {
  const arena = document.querySelector<HTMLElement>('.table-arena');
  if (!arena || arena.classList.contains('room3d-ready')) return;
  if (arena !== observed) {
    resizes.disconnect();
    resizes.observe(arena);
    observed = arena;
  }
  // All sizes are read before anything is moved: the browser then lays the page out only once.
  const table = measure(arena);
  placedSize = sizeOf(arena);

  let best = arrange(table, 1);
  for (const share of NAME_SHARES.slice(1)) {
    if (best.piles.width >= table.pileWidth * ENOUGH) break;
    const next = arrange(table, share);
    if (next.piles.width > best.piles.width) best = next;
  }
  placeLabels(table, best);
  placePiles(table, best.piles);
  placeChairs(arena, table.rim, table.round, best.seats);
  placeDecor(table.decor, best.seats);
}

interface Label {
  element: HTMLElement;
  width: number;
  height: number;
}

/** The table as the page shows it before anything stands in its place. */
interface Table {
  arena: HTMLElement;
  rim: Rectangle;
  round: number;
  pileWidth: number;
  pileGap: number;
  /** The container of the labels: it may leave a line free above them. */
  room: HTMLElement;
  roomTop: number;
  width: number;
  height: number;
  /** Clockwise from the local player, with the sizes that they would like to have. */
  labels: Label[];
  portrait: number;
  /** Height of what stands under a pile, and how far the middles of both captions must be apart. */
  caption: number;
  apart: number;
  widest: number;
  decor: Map<HTMLElement, Rectangle>;
}

function measure(arena: HTMLElement): Table {
  const room = arena.querySelector<HTMLElement>('.opponents')!;
  room.style.removeProperty('--player-label-width');
  room.removeAttribute('data-tight');
  const felt = arena.querySelector<HTMLElement>('.flat-table')!;
  const style = getComputedStyle(felt);
  const pixels = (name: string) => Number.parseFloat(style.getPropertyValue(name));
  const labels = [...room.querySelectorAll<HTMLElement>('.opponent')];
  const captions = [...arena.querySelectorAll<HTMLElement>('.pile small')];
  const decor = [...arena.querySelectorAll<HTMLElement>('.table-mascot, .table-decor, .action-caption')];
  return {
    arena,
    rim: boxOf(felt),
    round: pixels('border-top-left-radius'),
    pileWidth: pixels('--pile-wanted'),
    pileGap: pixels('--pile-gap'),
    room,
    roomTop: room.offsetTop,
    width: room.clientWidth,
    height: room.clientHeight,
    labels: fromLocalPlayer(labels).map((element) => ({
      element,
      width: element.offsetWidth,
      height: element.offsetHeight,
    })),
    portrait: room.querySelector<HTMLElement>('.opponent > :first-child')?.clientWidth ?? 0,
    caption: ABOVE_CAPTION + Math.max(...captions.map(({ offsetHeight }) => offsetHeight)),
    apart: captions.reduce((sum, { offsetWidth }) => sum + offsetWidth / 2, BETWEEN_CAPTIONS),
    widest: Math.max(...captions.map(({ offsetWidth }) => offsetWidth)),
    decor: new Map(decor.map((object) => [object, boxOf(object)])),
  };
}

function fromLocalPlayer(labels: HTMLElement[]): HTMLElement[] {
  const me = currentIdentity();
  const first = Math.max(
    0,
    labels.findIndex(({ dataset }) => dataset.player === me),
  );
  return [...labels.slice(first), ...labels.slice(0, first)];
}

interface Arrangement {
  nameWidth: number;
  fontSize: number;
  isTight: boolean;
  seats: Rectangle[];
  piles: Piles;
}

/** The seats round the table, the local player at the bottom, with names of at most this share of their width. */
function arrange(table: Table, share: number): Arrangement {
  const { arena, rim, roomTop: top, width, height, labels, portrait } = table;
  const { labelWidth, fontSize } = gameLabelMetrics(labels.length, width, height);
  const nameWidth = Math.floor(labelWidth * share);
  const isTight = share < WITHOUT_PORTRAIT && arena.hasAttribute('data-crowd');
  const middle = middleOf(rim);
  const sizes = labels.map((label) => ({
    playerId: label.element.dataset.player!,
    width: Math.min(label.width - (isTight ? portrait : 0), nameWidth),
    height: label.height,
  }));
  const positions = sizes.map(({ playerId, ...size }, seatIndex) => {
    const angle = (seatIndex / labels.length) * 2 * Math.PI;
    const reachX = Math.min((rim.right - rim.left + size.width) / 2 + BESIDE_RIM, (width - size.width) / 2);
    const reachY = Math.min((rim.bottom - rim.top) / 2 + ON_RIM, (height - size.height) / 2);
    return {
      playerId,
      seatIndex,
      x: (middle.x - reachX * Math.sin(angle)) / width,
      y: (middle.y - top + reachY * Math.cos(angle) + size.height / 2) / height,
    };
  });
  const center = { x: middle.x, y: middle.y - top };
  const seats: Rectangle[] = [];
  for (const label of gameLabelLayout(positions, width, height, sizes, { center })) {
    const [left, upper] = [label.x, label.y + top];
    seats[label.seatIndex] = {
      left,
      right: left + label.width,
      top: upper,
      bottom: upper + label.height,
    };
  }
  return { nameWidth, fontSize, isTight, seats, piles: findPiles(table, seats) };
}

/** A label is placed by the bottom centre of its name. */
function placeLabels(
  { room, roomTop, labels }: Table,
  { nameWidth, fontSize, isTight, seats }: Arrangement,
): void {
  room.style.setProperty('--player-label-width', `${nameWidth}px`);
  room.style.setProperty('--player-label-font', `${fontSize}px`);
  room.toggleAttribute('data-tight', isTight);
  labels.forEach(({ element }, index) => {
    const { left, right, bottom } = seats[index]!;
    element.style.left = `${(left + right) / 2}px`;
    element.style.top = `${bottom - roomTop}px`;
  });
}

interface Piles extends PileLayout {
  /** Pixels in one of the layout's units. */
  unit: number;
  /** In pixels; 0 when something is covered. */
  width: number;
}

/** The biggest piles side by side that leave every seat free, with room for their captions. */
function findPiles(table: Table, seats: readonly Rectangle[]): Piles {
  const { rim, roomTop, width, height, pileWidth, pileGap, caption, apart, widest } = table;
  const middle = middleOf(rim);
  let piles: Piles | undefined;
  for (const share of haveOverlap(seats) ? PILE_SHARES.slice(-1) : PILE_SHARES) {
    const unit = (pileWidth * share) / PILE_UNIT;
    const gap = Math.max(pileGap, apart - PILE_UNIT * unit) / unit;
    // What the layout can't know keeps the seats further away: a wider gap, and captions wider than a pile.
    const wider = (Math.max(0, gap - LAYOUT_GAP) + Math.max(0, widest / unit - PILE_UNIT)) / 2;
    const layout = clearPileLayout({
      center: { x: middle.x / unit, y: (middle.y - caption / 2) / unit },
      width: width / unit,
      height: (roomTop + height - caption) / unit,
      labels: seats.map(({ left, right, top, bottom }) => ({
        left: left / unit - wider,
        right: right / unit + wider,
        top: (top - caption) / unit,
        bottom: bottom / unit,
      })),
    });
    const isFree = layout.score < COVERED && layout.bank.y === layout.top.y;
    piles = { ...layout, unit, width: isFree ? layout.size * unit : 0 };
    if (isFree) break;
  }
  return piles!;
}

const haveOverlap = (seats: readonly Rectangle[]) =>
  seats.some((seat, index) => seats.slice(index + 1).some((other) => overlaps(seat, other)));

function placePiles({ arena, caption, pileGap, apart }: Table, { bank, top, size, unit }: Piles): void {
  const center = arena.querySelector<HTMLElement>('.table-center')!;
  center.style.setProperty('--pile-width', `${size * unit}px`);
  const half = Math.max(size * unit + pileGap, apart) / unit / 2;
  const middle = (bank.x + top.x) / 2;
  const put = (selector: string, x: number, y: number) => {
    const { style } = center.querySelector<HTMLElement>(selector)!;
    style.left = `${x * unit}px`;
    style.top = `${y * unit}px`;
  };
  put('.bank-pile', middle - half, bank.y);
  put('#top-card', middle + half, top.y);
  arena.style.setProperty('--under-piles', `${(top.y + 0.7 * size) * unit + caption + ABOVE_CAPTION}px`);
}
