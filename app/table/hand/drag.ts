/** A hand that moves less while it presses a card means that card. */
const STILL = 6;

interface Drag {
  startX: number;
  startLeft: number;
  isMoving: boolean;
}

let drag: Drag | undefined;

/** The mouse has pulled the row since it was last pressed: where it lets go, nothing is chosen. */
let hasPulled = false;

const rowUnder = (target: EventTarget | null) =>
  target instanceof Element ? target.closest<HTMLElement>('.hand-scroller') : null;

/** Fingers pull a long hand by themselves; this is how a mouse does it. */
document.addEventListener('pointerdown', ({ target, pointerType, button, clientX }) => {
  hasPulled = false;
  const row = pointerType === 'mouse' && button === 0 && rowUnder(target);
  drag = row ? { startX: clientX, startLeft: row.scrollLeft, isMoving: false } : undefined;
});
document.addEventListener('pointermove', ({ clientX, buttons }) => {
  if (!drag) return;
  // The table may have been drawn anew meanwhile; the button may have been let go outside the window.
  const row = document.querySelector<HTMLElement>('.hand-scroller');
  if (!row || !(buttons & 1)) {
    drag = undefined;
    return;
  }
  const way = clientX - drag.startX;
  drag.isMoving ||= Math.abs(way) > STILL && row.scrollWidth > row.clientWidth;
  if (!drag.isMoving) return;
  hasPulled = true;
  row.scrollLeft = drag.startLeft - way;
});
document.addEventListener('pointerup', () => {
  drag = undefined;
});
document.addEventListener(
  'click',
  (event) => {
    // A key presses a card too, and has no place.
    if (hasPulled && event.detail && rowUnder(event.target)) event.stopPropagation();
    hasPulled = false;
  },
  { capture: true },
);
/** The picture of a card would be carried off otherwise. */
document.addEventListener('dragstart', (event) => {
  if (rowUnder(event.target)) event.preventDefault();
});
