/*
 * Moves pieces of the flat salon by pointer or arrow keys while arranging is switched on. Both
 * ways end in move(), which keeps the piece within its limits and writes the place to the salon
 * and to the element, but doesn't save. Saving is up to the callers: a drag saves once at its end,
 * the keyboard after each press. The listeners sit on the document, so they go on working when a
 * render replaces the pieces.
 */
import { editedSalon, keepSalon } from '../../app/salon/edited-salon';
import { pose } from '../../app/table/game-chairs';
import { clamp } from '../../shared/values';
import { older } from '../state';
import { selectRoomObject } from './select-piece';

/** In percent of the stage: how far a piece may go when nothing can be measured, and in any case. */
const UNMEASURED = { margin: 6, top: 40 };
/**
 * Larger than the highest possible top limit of 90, so the vertical range can't turn inside out.
 */
const LOWEST = 96;
const STEP = 2;

interface Place {
  x: number;
  y: number;
}

/**
 * `from` is in screen pixels and `start` in percent of the stage; the stage is measured once, when
 * the drag begins.
 */
interface Drag {
  key: string;
  pointerId: number;
  from: Place;
  start: Place;
  stage: DOMRect;
}

let drag: Drag | undefined;

/**
 * The target may be something without closest(), such as the document itself, hence the optional
 * call.
 */
const pieceOf = (target: EventTarget | null) =>
  (target as Element | null)?.closest?.<HTMLElement>('[data-scene-object]') ?? undefined;

/** Pieces are only moved after the player has said so. */
const movedPiece = (target: EventTarget | null) => (older.sceneEdit ? pieceOf(target) : undefined);

/** Nothing of a piece leaves the stage at its sides, and its top stays below the ceiling. */
function limits(piece?: HTMLElement | null) {
  const stage = piece?.closest('.room-stage')?.getBoundingClientRect();
  const box = piece?.getBoundingClientRect();
  if (!stage?.width || !stage.height || !box?.width || !box.height) return UNMEASURED;
  // The margin is half the piece's width in percent: 160 of 1000 pixels give 8, so x runs from 8
  // to 92. The cap of 46 leaves even a very wide piece some room. A height of 300 in 600 gives 50
  // + 3 = 53 as the top limit.
  return {
    margin: Math.min(46, (50 * box.width) / stage.width),
    top: clamp((100 * box.height) / stage.height + 3, 40, 90),
  };
}

/** Puts a piece of the salon as near to the wanted place as it may stand. */
export function move(key: string, x: number, y: number): void {
  const salon = editedSalon();
  const { scale } = pose(key, salon);
  const piece = document.querySelector<HTMLElement>(`[data-scene-object="${CSS.escape(key)}"]`);
  const { margin, top } = limits(piece);
  // The size is carried over, since the new placement replaces the old one whole.
  const placed = { x: clamp(x, margin, 100 - margin), y: clamp(y, top, LOWEST), scale };
  salon.placements = { ...salon.placements, [key]: placed };
  if (piece) Object.assign(piece.style, { left: `${placed.x}%`, top: `${placed.y}%` });
}

document.addEventListener('pointerdown', (event) => {
  const piece = movedPiece(event.target);
  const stage = piece?.closest('.room-stage')?.getBoundingClientRect();
  if (!piece || !stage) return;
  const key = piece.dataset.sceneObject!;
  selectRoomObject(key);
  const { clientX, clientY, pointerId } = event;
  drag = { key, pointerId, stage, from: { x: clientX, y: clientY }, start: pose(key, editedSalon()) };
  // Ties later events of this pointer to the piece, even when it leaves the piece during a fast
  // drag.
  piece.setPointerCapture(pointerId);
  event.preventDefault();
  piece.focus({ preventScroll: true });
});
document.addEventListener('pointermove', ({ pointerId, clientX, clientY }) => {
  if (drag?.pointerId !== pointerId) return;
  // The place is reckoned from the start of the drag, not from the last move, so a piece held at a
  // limit meets the pointer again on the way back. On a stage 800 pixels wide, 80 pixels to the
  // right add 10 percent.
  const { key, from, start, stage } = drag;
  move(
    key,
    start.x + ((clientX - from.x) / stage.width) * 100,
    start.y + ((clientY - from.y) / stage.height) * 100,
  );
});
for (const end of ['pointerup', 'pointercancel'] as const)
  document.addEventListener(end, ({ pointerId }) => {
    // Another finger that is lifted must not end the drag; without a drag this returns as well.
    if (drag?.pointerId !== pointerId) return;
    drag = undefined;
    keepSalon();
  });

const ARROWS: Record<string, readonly [x: number, y: number]> = {
  ArrowLeft: [-STEP, 0],
  ArrowRight: [STEP, 0],
  ArrowUp: [0, -STEP],
  ArrowDown: [0, STEP],
};

document.addEventListener('keydown', (event) => {
  const piece = movedPiece(event.target);
  const arrow = Object.hasOwn(ARROWS, event.key) ? ARROWS[event.key] : undefined;
  if (!piece || !arrow) return;
  // Keeps the arrow keys from scrolling the page as well.
  event.preventDefault();
  const key = piece.dataset.sceneObject!;
  selectRoomObject(key);
  const { x, y } = pose(key, editedSalon());
  move(key, x + arrow[0], y + arrow[1]);
  keepSalon();
});
