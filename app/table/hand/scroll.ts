const ROOM = 24;

/** How far the player has scrolled which hand; every drawing of the table brings a new row. */
let seen = { hand: '', left: 0 };

/** A row that has been put in its place stays there until it is drawn anew. */
let settled: HTMLElement | undefined;

const nameOf = (row: HTMLElement) => row.getAttribute('aria-label')!;

document.addEventListener(
  'scroll',
  ({ target }) => {
    if (target instanceof HTMLElement && target.matches('.hand-scroller'))
      seen = { hand: nameOf(target), left: target.scrollLeft };
  },
  { capture: true, passive: true },
);

/** Keeps the hand where the player left it, with the card that was just drawn in sight. */
export function keepHandScrolled(): void {
  const row = document.querySelector<HTMLElement>('.hand-scroller');
  if (!row || row === settled) return;
  settled = row;
  if (seen.hand === nameOf(row)) row.scrollLeft = seen.left;
  const drawn = row.querySelector<HTMLElement>('.free-draw');
  if (!drawn) return;
  const [start, end] = [drawn.offsetLeft - ROOM, drawn.offsetLeft + drawn.offsetWidth + ROOM];
  if (start < row.scrollLeft) row.scrollLeft = start;
  else if (end > row.scrollLeft + row.clientWidth) row.scrollLeft = end - row.clientWidth;
}
