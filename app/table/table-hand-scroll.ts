const ROOM = 24;

/** How far the player has scrolled a long hand; every drawing of the table brings a new row. */
let scrolled = 0;

document.addEventListener(
  'scroll',
  ({ target }) => {
    if (target instanceof HTMLElement && target.matches('.hand-scroller')) scrolled = target.scrollLeft;
  },
  { capture: true, passive: true },
);

/** Keeps the hand where the player left it, with the card that was just drawn in sight. */
export function keepHandScrolled(): void {
  const row = document.querySelector<HTMLElement>('.hand-scroller.many');
  if (!row) return;
  row.scrollLeft = scrolled;
  const drawn = row.querySelector<HTMLElement>('.free-draw');
  if (!drawn) return;
  const [start, end] = [drawn.offsetLeft - ROOM, drawn.offsetLeft + drawn.offsetWidth + ROOM];
  if (start < row.scrollLeft) row.scrollLeft = start;
  else if (end > row.scrollLeft + row.clientWidth) row.scrollLeft = end - row.clientWidth;
}
