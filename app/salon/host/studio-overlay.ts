import type { GameView } from '../../../shared/game';
import type { SeatLayout } from '../../../shared/protocol/studio';
import { on } from '../../core/events';
import { roundKey } from '../../core/game-view';
import { currentIdentity } from '../../core/server';
import { state } from '../../core/state';
import { wantsMotion } from '../../table/calls/place';
import type { Point } from '../../table/place/boxes';
import { NAME_SHARES, type PlacedLabel } from '../../table/place/layout';
import { type Piles, placePiles } from '../../table/place/place-piles';
import { placeTable } from '../../table/place/settle';
import { areaOf, placeLabels, pointsIn } from './room-labels';
import { findPiles, pilesAlone } from './room-piles';
import { studio, tellActive } from './studio-state';
import { drawThreads } from './threads';
import './studio-overlay.css';

/** From this many players on, the table area says that it is crowded. */
const MANY = 8;

/** Three lines of the last action, and what is free beside them. */
const CAPTION_HEIGHT = 58;
const CAPTION_AIR = 12;

const tableArea = () => document.querySelector<HTMLElement>('.table-arena');

/** Where everything on the table was put. */
let placed: unknown[] = [];

/** Cards in the air would miss a table that changes under them. */
export const areCardsFlying = () =>
  !state.table.tablePreparing && document.body.dataset.cardMotion === 'true';

/** Whoever leaves the table between two rounds leaves the others where they are. */
function areSeatsKnown(): boolean {
  const seated = studio.seats?.positions.map(({ playerId }) => playerId);
  return studio.roster.length > 0 && studio.roster.every((id) => seated?.includes(id));
}

/** A new drawing of the page may have brought a new table area; it must not start out as the flat one. */
export function keepTableIn3d(): void {
  if (studio.isTableShown) tableArea()?.classList.add('room3d-ready', 'exact-game-table');
}

/** The last move after which the table could have changed. */
let lastMove = '';
/** The player has asked for the 3D table. */
let isAsked = false;

export const askForRoom = (): void => {
  isAsked = true;
};

/** Between two moves: while the player chooses cards, everything keeps its place. */
function isPause(game: GameView, hasLanded: boolean): boolean {
  if (areCardsFlying()) return false;
  if (isAsked || state.table.tablePreparing) return true;
  const move = `${roundKey(game)} ${game.version}`;
  const isNew = move !== lastMove;
  // The cards of a move that was just heard of are still to fly.
  if (isNew && wantsMotion() && !hasLanded) return false;
  lastMove = move;
  return isNew || game.phase !== 'playing' || game.currentPlayerId !== currentIdentity();
}

/** Seats and piles appear in their new places while the felt gives way to the room. */
function fadeIn(arena: HTMLElement): void {
  const duration = wantsMotion() ? 240 : 150;
  for (const part of arena.querySelectorAll('.opponents, .table-center, .seat-label-guides'))
    part.animate({ opacity: [0, 1] }, { duration, easing: 'ease-out' });
}

/** Once the scene stands, the game moves from the flat table to the one in the room at the next pause. */
export function layoutPlayers({ hasLanded = false } = {}): void {
  const arena = tableArea();
  if (!arena || !studio.game) return;
  const mayChange = studio.isTableShown || isPause(studio.game, hasLanded);
  if (!studio.isTableReady || !studio.host?.dataset.ready || !areSeatsKnown()) {
    showFlatTable();
    return;
  }
  if (!mayChange) return;
  const isNew = !studio.isTableShown;
  studio.isTableShown = true;
  if (isNew) tellActive();
  isAsked = false;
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
  const center = pointsIn(arena, studio.seats!)(studio.seats!.table);
  const labels = placeAround(arena, studio.seats!, center);
  drawThreads(arena, labels);
  placeCaption(arena, labels);
  shadeRoom(arena, labels, center);
  if (isNew) fadeIn(arena);
}

/** Between the piles and what is told below them. */
const UNDER_PILES = 8;
/** Piles as wide as this leave the names as they are. */
const ENOUGH = 40;

function placeAround(arena: HTMLElement, seats: SeatLayout, center: Point): readonly PlacedLabel[] {
  const labelsAt = (share: number) => placeLabels(arena, seats, studio.roster, share);
  let best: { share: number; piles: Piles } | undefined;
  for (const share of NAME_SHARES) {
    const labels = labelsAt(share);
    const piles = findPiles(arena, seats, labels);
    if (!piles || piles.width <= (best?.piles.width ?? 0)) continue;
    best = { share, piles };
    if (piles.width < ENOUGH) continue;
    placePiles(arena, piles, UNDER_PILES, labels.map(areaOf));
    return labels;
  }
  const labels = labelsAt(best?.share ?? 1);
  placePiles(arena, best?.piles ?? pilesAlone(arena, center, labels), UNDER_PILES, labels.map(areaOf));
  return labels;
}

/** Without the 3D view nobody's name is missing: the flat table has a place for everything. */
export function showFlatTable(): void {
  const arena = tableArea();
  const wasShown = studio.isTableShown;
  studio.isTableShown = false;
  if (wasShown) tellActive();
  placed = [];
  if (!arena?.classList.contains('room3d-ready')) return;
  arena.classList.remove('room3d-ready', 'exact-game-table');
  delete arena.dataset.seatsMapped;
  arena.querySelector('.seat-label-guides')?.remove();
  placeTable();
}

/** On a phone the last action is told at the top, on the left of whoever sits there, or where there is clearly more room. */
function placeCaption({ style, clientWidth }: HTMLElement, labels: readonly PlacedLabel[]): void {
  const above = labels.filter(({ y }) => y < CAPTION_HEIGHT);
  const before = Math.min(clientWidth, ...above.map(({ x }) => x));
  const behind = Math.max(0, ...above.map(({ x, width }) => x + width));
  const isBehind = clientWidth - behind > before + CAPTION_HEIGHT;
  const left = isBehind ? behind + CAPTION_AIR : CAPTION_AIR;
  const right = isBehind ? clientWidth : before;
  style.setProperty('--caption-left', `${left}px`);
  style.setProperty('--caption-width', `${right - CAPTION_AIR - left}px`);
}

/** The lamp over the table lights it as far as the last seat; what lies beyond sinks into the night. */
function shadeRoom(arena: HTMLElement, labels: readonly PlacedLabel[], center: Point): void {
  const reach = Math.max(
    ...labels.map(({ anchorX, anchorY }) => Math.hypot(anchorX - center.x, anchorY - center.y)),
  );
  const { left, top } = arena.getBoundingClientRect();
  const host = studio.host!;
  host.style.setProperty('--lamp-x', `${left + center.x}px`);
  host.style.setProperty('--lamp-y', `${top + center.y}px`);
  host.style.setProperty('--lamp-reach', `${reach}px`);
}

on('korvane-card-motion', (moving) => {
  if (moving) lastMove = '';
  else if (!studio.isTableShown) layoutPlayers({ hasLanded: true });
});
