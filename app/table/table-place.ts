import { currentIdentity } from '../core/server';
import { boxOf, middleOf, overlaps } from './table-boxes';
import { placeChairs, placeDecor } from './table-furniture';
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
const CAPTION = 28;
/** At the sides a label stands beside the rim where there is room; above and below it lies on it. */
const BESIDE_RIM = 14;
const ON_RIM = 10;

let observed: HTMLElement | undefined;
let placedSize = '';
const sizeOf = ({ clientWidth, clientHeight }: HTMLElement) => `${clientWidth}×${clientHeight}`;
const resizes = new ResizeObserver(() => {
  if (observed?.isConnected && sizeOf(observed) !== placedSize) placeTable();
});

/** Puts seats, piles and chairs of the flat table in their places; the 3D view places its own. */
export function placeTable(): void {
  const arena = document.querySelector<HTMLElement>('.table-arena');
  if (!arena || arena.classList.contains('room3d-ready')) return;
  if (arena !== observed) {
    resizes.disconnect();
    resizes.observe(arena);
    observed = arena;
  }
  placedSize = sizeOf(arena);
  const table = arena.querySelector<HTMLElement>('.flat-table')!;
  const rim = boxOf(table);
  const style = getComputedStyle(table);
  const pileWidth = Number.parseFloat(style.getPropertyValue('--pile-wanted'));
  const pileGap = Number.parseFloat(style.getPropertyValue('--pile-gap'));
  const round = Number.parseFloat(style.borderTopLeftRadius);

  const attempt = (share: number) => {
    const seats = placeSeats(arena, rim, share);
    return { share, seats, piles: findPiles(arena, rim, seats, pileWidth) };
  };
  let best = attempt(1);
  let last = best;
  for (const share of NAME_SHARES.slice(1)) {
    if (best.piles.width >= pileWidth * ENOUGH) break;
    last = attempt(share);
    if (last.piles.width > best.piles.width) best = last;
  }
  if (last !== best) placeSeats(arena, rim, best.share);
  placePiles(arena, best.piles, pileGap);
  placeChairs(arena, rim, round, best.seats);
  placeDecor(arena, best.seats);
}

/** Round the table clockwise from the local player, who sits at the bottom. */
function placeSeats(arena: HTMLElement, rim: Rectangle, share: number): Rectangle[] {
  const room = arena.querySelector<HTMLElement>('.opponents')!;
  const { offsetTop: top, clientWidth: width, clientHeight: height } = room;
  const labels = fromLocalPlayer([...room.querySelectorAll<HTMLElement>('.opponent')]);
  const { labelWidth, fontSize } = gameLabelMetrics(labels.length, width, height);
  room.style.setProperty('--player-label-width', `${Math.floor(labelWidth * share)}px`);
  room.style.setProperty('--player-label-font', `${fontSize}px`);
  room.toggleAttribute('data-tight', share < WITHOUT_PORTRAIT);

  const sizes = labels.map(({ offsetWidth, offsetHeight }) => ({ width: offsetWidth, height: offsetHeight }));
  const middle = middleOf(rim);
  const positions = labels.map(({ dataset }, index) => {
    const angle = (index / labels.length) * 2 * Math.PI;
    const size = sizes[index]!;
    const reachX = Math.min((rim.right - rim.left + size.width) / 2 + BESIDE_RIM, (width - size.width) / 2);
    const reachY = Math.min((rim.bottom - rim.top) / 2 + ON_RIM, (height - size.height) / 2);
    return {
      playerId: dataset.player!,
      seatIndex: index,
      x: (middle.x - reachX * Math.sin(angle)) / width,
      y: (middle.y - top + reachY * Math.cos(angle) + size.height / 2) / height,
    };
  });
  const measurements = labels.map(({ dataset }, index) => ({ playerId: dataset.player!, ...sizes[index] }));
  const placed = gameLabelLayout(positions, width, height, measurements, {
    center: { x: middle.x, y: middle.y - top },
  });
  return placed.map((label) => {
    const { style } = labels[label.seatIndex]!;
    style.left = `${label.x + label.width / 2}px`;
    style.top = `${label.y + label.height}px`;
    const [left, upper] = [label.x, label.y + top];
    return { left, right: left + label.width, top: upper, bottom: upper + label.height };
  });
}

function fromLocalPlayer(labels: HTMLElement[]): HTMLElement[] {
  const me = currentIdentity();
  const first = Math.max(
    0,
    labels.findIndex(({ dataset }) => dataset.player === me),
  );
  return [...labels.slice(first), ...labels.slice(0, first)];
}

interface Piles extends PileLayout {
  /** Pixels in one of the layout's units. */
  unit: number;
  /** In pixels; 0 when something is covered. */
  width: number;
}

/** The biggest piles side by side that leave every seat free, with room for their captions. */
function findPiles(arena: HTMLElement, rim: Rectangle, seats: readonly Rectangle[], wanted: number): Piles {
  const middle = middleOf(rim);
  let piles: Piles | undefined;
  for (const share of haveOverlap(seats) ? PILE_SHARES.slice(-1) : PILE_SHARES) {
    const unit = (wanted * share) / PILE_UNIT;
    const layout = clearPileLayout({
      center: { x: middle.x / unit, y: (middle.y - CAPTION / 2) / unit },
      width: arena.clientWidth / unit,
      height: (arena.clientHeight - CAPTION) / unit,
      labels: seats.map(({ left, right, top, bottom }) => ({
        left: left / unit,
        right: right / unit,
        top: (top - CAPTION) / unit,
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

function placePiles(arena: HTMLElement, { bank, top, size, unit }: Piles, gap: number): void {
  const center = arena.querySelector<HTMLElement>('.table-center')!;
  center.style.setProperty('--pile-width', `${size * unit}px`);
  const half = Math.min((top.x - bank.x) / 2, (size + gap / unit) / 2);
  const middle = (bank.x + top.x) / 2;
  const put = (selector: string, x: number, y: number) => {
    const { style } = center.querySelector<HTMLElement>(selector)!;
    style.left = `${x * unit}px`;
    style.top = `${y * unit}px`;
  };
  put('.bank-pile', middle - half, bank.y);
  put('#top-card', middle + half, top.y);
  arena.style.setProperty('--under-piles', `${(top.y + 0.7 * size) * unit + 2 * CAPTION}px`);
}
