import { currentIdentity } from '../../core/server';
import { settleFocus } from '../focus';
import { keepHandScrolled } from '../hand/scroll';
import { settleResult } from '../result/settle';
import { fitLongNames } from '../seat-labels';
import { type Arrangement, arrange, heightAt, type Table } from './arrange';
import { boxOf, type Rectangle } from './boxes';
import { askedSuitBox } from './flat-piles';
import { placeChairs, placeDecor, placeTold, type ToldLine } from './furniture';
import { placePiles } from './place-piles';
import { widen } from './widen';

/** Between a pile and its caption: the ring of the bank lies there. */
const ABOVE_CAPTION = 13;
/** The longest captions: a big bank, and what may be laid on a joker; each in two lines. */
const captionsOf = (letter: number) => ({
  wide: { bank: 6.9 * letter, top: 8.6 * letter, height: ABOVE_CAPTION + 2.4 * letter },
  narrow: { bank: 4.7 * letter, top: 4.7 * letter, height: ABOVE_CAPTION + 2.4 * letter },
});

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
  settleResult();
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

  const best = arrange(table);
  const whole = table.labels.map(({ width }) =>
    Math.min(width - (best.isTight ? table.portrait : 0), best.widest),
  );
  const seats = widen(best.seats, whole, best.piles.boxes, table.width);
  placeLabels(table, { ...best, seats });
  const taken = seats.map((seat, index) => ({
    ...seat,
    top: seat.bottom - heightAt(seat.right - seat.left, table.labels[index]!, table.isCrowd),
  }));
  placePiles(arena, best.piles, ABOVE_CAPTION, taken);
  placeChairs(arena, table.rim, table.round, seats);
  const others = [...taken, ...best.piles.boxes];
  placeDecor(table.decor, others);
  placeTold(table.told, [...others, askedSuitBox(best.piles)]);
}

/** The table as the page shows it. */
interface ShownTable extends Table {
  arena: HTMLElement;
  round: number;
  /** The container of the labels. */
  room: HTMLElement;
  elements: HTMLElement[];
  decor: Map<HTMLElement, Rectangle>;
  told: ToldLine;
}

function measure(arena: HTMLElement): ShownTable {
  const room = arena.querySelector<HTMLElement>('.opponents')!;
  room.removeAttribute('data-tight');
  const felt = arena.querySelector<HTMLElement>('.flat-table')!;
  const style = getComputedStyle(felt);
  const pixels = (name: string) => Number.parseFloat(style.getPropertyValue(name));
  const elements = fromLocalPlayer([...room.querySelectorAll<HTMLElement>('.opponent')]);
  for (const { style } of elements) {
    style.removeProperty('--player-label-width');
    style.removeProperty('--player-label-font');
  }
  const letter = Number.parseFloat(getComputedStyle(arena.querySelector('.pile small')!).fontSize);
  const decor = [...arena.querySelectorAll<HTMLElement>('.table-mascot, .table-decor')];
  const told = arena.querySelector<HTMLElement>('.action-caption')!;
  told.style.removeProperty('--told-width');
  arena.style.removeProperty('--under-piles');
  return {
    arena,
    rim: boxOf(felt),
    round: pixels('border-top-left-radius'),
    pileNeeds: {
      width: pixels('--pile-wanted'),
      gap: pixels('--pile-gap'),
      captions: captionsOf(letter),
    },
    room,
    roomTop: room.offsetTop,
    width: room.clientWidth,
    height: room.clientHeight,
    elements,
    labels: elements.map(({ offsetWidth, offsetHeight }) => ({ width: offsetWidth, height: offsetHeight })),
    isCrowd: arena.hasAttribute('data-crowd'),
    portrait: room.querySelector<HTMLElement>('.opponent > :first-child')?.clientWidth ?? 0,
    decor: new Map(decor.map((object) => [object, boxOf(object)])),
    told: { element: told, box: boxOf(told), height: Number.parseFloat(getComputedStyle(told).lineHeight) },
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

/** A label is placed by the bottom centre of its name. */
function placeLabels(
  { room, roomTop, elements }: ShownTable,
  { fontSize, isTight, seats }: Arrangement,
): void {
  room.style.setProperty('--player-label-font', `${fontSize}px`);
  room.toggleAttribute('data-tight', isTight);
  elements.forEach(({ style }, index) => {
    const { left, right, bottom } = seats[index]!;
    // Sizes are measured in whole pixels, and a name must not lose its end for a part of one.
    style.setProperty('--player-label-width', `${Math.ceil(right - left) + 1}px`);
    style.left = `${(left + right) / 2}px`;
    style.top = `${bottom - roomTop}px`;
  });
  fitLongNames(elements);
}
