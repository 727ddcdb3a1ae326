import { currentIdentity } from '../../core/server';
import { boxesOf, type FlatPiles, flatPiles, type PileNeeds } from '../flat-piles';
import { settleFocus } from '../focus';
import { keepHandScrolled } from '../hand/scroll';
import { boxOf, middleOf } from './boxes';
import { placeChairs, placeDecor } from './furniture';
import { gameLabelLayout, gameLabelMetrics, NAME_SHARES, WITHOUT_PORTRAIT } from './layout';
import type { Rectangle } from './piles';
import { widen } from './widen';

/** A pile of this share of its wanted width is big enough to leave the names as they are. */
const ENOUGH = 0.75;
/** Between a pile and its caption: the ring of the bank lies there. */
const ABOVE_CAPTION = 13;
/** The longest captions in units of their font size: a big bank, and what may be laid on a joker in two lines. */
const CAPTIONS = { bank: 6.9, top: 8.6, height: 2.4 };
/** At the sides a label stands beside the rim where there is room; above and below it lies on it. */
const BESIDE_RIM = 14;
const ON_RIM = 10;

let observed: HTMLElement | undefined;
let placed = '';
const resizes = new ResizeObserver(placeIfNew);

/** What the places depend on. Cards come and go, but the table stands still as long as this stays the same. */
function outlineOf(arena: HTMLElement): string {
  const standing = arena.querySelectorAll('.player-name, .table-mascot, .table-decor');
  const { clientWidth, clientHeight } = arena;
  return [clientWidth, clientHeight, ...Array.from(standing, ({ textContent }) => textContent)].join('·');
}

/** After each drawing of the table: what a new drawing has lost, or what only the page's sizes can tell. */
export function settleTable(): void {
  keepHandScrolled();
  placeIfNew();
  settleFocus();
}

function placeIfNew(): void {
  const arena = document.querySelector<HTMLElement>('.table-arena');
  if (arena && (arena !== observed || outlineOf(arena) !== placed)) placeTable();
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
  placed = outlineOf(arena);

  let best = arrange(table, 1);
  for (const share of NAME_SHARES.slice(1)) {
    if (sizeOfPiles(best) >= table.pileNeeds.width * ENOUGH) break;
    const next = arrange(table, share);
    if (!sizeOfPiles(best) || sizeOfPiles(next) > sizeOfPiles(best)) best = next;
  }
  const whole = table.labels.map(({ width }) =>
    Math.min(width - (best.isTight ? table.portrait : 0), best.widest),
  );
  best.seats = widen(best.seats, whole, boxesOf(best.piles, table.pileNeeds), table.width);
  placeLabels(table, best);
  placePiles(table, best.piles);
  placeChairs(arena, table.rim, table.round, best.seats);
  placeDecor(table.decor, best.seats);
}

const sizeOfPiles = ({ piles }: Arrangement) => (piles.isFree ? piles.width : 0);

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
  pileNeeds: PileNeeds;
  /** The container of the labels: it may leave a line free above them. */
  room: HTMLElement;
  roomTop: number;
  width: number;
  height: number;
  /** Clockwise from the local player, with the sizes that they would like to have. */
  labels: Label[];
  portrait: number;
  decor: Map<HTMLElement, Rectangle>;
}

function measure(arena: HTMLElement): Table {
  const room = arena.querySelector<HTMLElement>('.opponents')!;
  room.removeAttribute('data-tight');
  const felt = arena.querySelector<HTMLElement>('.flat-table')!;
  const style = getComputedStyle(felt);
  const pixels = (name: string) => Number.parseFloat(style.getPropertyValue(name));
  const labels = [...room.querySelectorAll<HTMLElement>('.opponent')];
  for (const { style } of labels) style.removeProperty('--player-label-width');
  const letter = Number.parseFloat(getComputedStyle(arena.querySelector('.pile small')!).fontSize);
  const decor = [...arena.querySelectorAll<HTMLElement>('.table-mascot, .table-decor, .action-caption')];
  return {
    arena,
    rim: boxOf(felt),
    round: pixels('border-top-left-radius'),
    pileNeeds: {
      width: pixels('--pile-wanted'),
      gap: pixels('--pile-gap'),
      caption: ABOVE_CAPTION + CAPTIONS.height * letter,
      bankCaption: CAPTIONS.bank * letter,
      topCaption: CAPTIONS.top * letter,
    },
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
  fontSize: number;
  isTight: boolean;
  /** No name may be wider, however much room there is. */
  widest: number;
  seats: Rectangle[];
  piles: FlatPiles;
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
  const room = { left: 0, right: width, top, bottom: top + height };
  return {
    fontSize,
    isTight,
    widest: labelWidth,
    seats,
    piles: flatPiles(table.pileNeeds, middle, room, seats),
  };
}

/** A label is placed by the bottom centre of its name. */
function placeLabels({ room, roomTop, labels }: Table, { fontSize, isTight, seats }: Arrangement): void {
  room.style.setProperty('--player-label-font', `${fontSize}px`);
  room.toggleAttribute('data-tight', isTight);
  labels.forEach(({ element }, index) => {
    const { left, right, bottom } = seats[index]!;
    // Sizes are measured in whole pixels, and a name must not lose its end for a part of one.
    element.style.setProperty('--player-label-width', `${Math.ceil(right - left) + 1}px`);
    element.style.left = `${(left + right) / 2}px`;
    element.style.top = `${bottom - roomTop}px`;
  });
}

function placePiles({ arena }: Table, { width, bank, top, bottom }: FlatPiles): void {
  arena.querySelector<HTMLElement>('.table-center')!.style.setProperty('--pile-width', `${width}px`);
  for (const [selector, { x, y }] of Object.entries({ '.bank-pile': bank, '#top-card': top })) {
    const { style } = arena.querySelector<HTMLElement>(selector)!;
    style.left = `${x}px`;
    style.top = `${y}px`;
  }
  arena.style.setProperty('--under-piles', `${bottom + ABOVE_CAPTION}px`);
}
