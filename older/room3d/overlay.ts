/*
 * Ties the page's elements to the drawn room by projecting points of the scene to percentages of
 * the arena. The pile size is set first, since the measured card then decides how far apart the
 * piles stand, and the names come last.
 */
import { Vector3 } from 'three';
import { pileOffsets } from '../../app/table/place/piles';
import { spreadLabels } from './labels';
import { project } from './projection';
import type { Room } from './record';
import { isSalonView } from './salon';
import { tableArena } from './surface';

const LEAST_DISTANCE = 1.1;
const BETWEEN_PILES = 14;
const ABOVE_HEAD = 1.6;

/** Where the two piles of a game stand in the room. */
export function pilePlaces({ tablePosition, isPortrait, pileDistance }: Room, distance = pileDistance) {
  const { top, bank } = pileOffsets(isPortrait, distance);
  return {
    top: new Vector3().fromArray(top).add(tablePosition),
    bank: new Vector3().fromArray(bank).add(tablePosition),
  };
}

/** Lays the game's piles on the table of the room, and every name above its chair. */
export function positionGameUI(room: Room): void {
  const arena = tableArena();
  if (isSalonView(room) || !room.host || !arena) return;
  const { width, height } = arena.getBoundingClientRect();
  const top = arena.querySelector<HTMLElement>('#top-card');

  const centre = project(room, pilePlaces(room).top);
  // Pixels per metre at the table, measured with the bank one metre away: 8 percent of a 1000
  // pixel arena makes 80.
  const unit = (Math.abs(project(room, pilePlaces(room, 1).bank).x - centre.x) * width) / 100;
  // The piles are as large as cards on this table would be.
  arena.style.setProperty('--room-metre', `${unit}px`);
  // Read after the property above is set, because the card's size may follow from it. Without a
  // picture, 46 counts.
  const cardWidth = top?.querySelector('img')?.getBoundingClientRect().width || 46;
  // With 46 pixel cards and 40 pixels to the metre this is 60 / 40 = 1.5; at 80 the least distance
  // of 1.1 holds. It must be set before the bank is placed below.
  room.pileDistance = Math.max(LEAST_DISTANCE, (cardWidth + BETWEEN_PILES) / Math.max(1, unit));
  place(top, centre, '%');
  place(arena.querySelector('.bank-pile'), project(room, pilePlaces(room).bank), '%');

  const seated = [...arena.querySelectorAll<HTMLElement>('[data-player]')].flatMap((element) => {
    const seat = room.seats.find(({ id }) => id === element.dataset.player);
    // A name without a seat in the room is hidden and takes no part in the spreading.
    element.style.visibility = seat ? 'visible' : 'hidden';
    return seat ? [{ element, seat }] : [];
  });
  const labels = seated.map(({ element, seat }) => {
    const head = project(room, seat.at.clone().setY(seat.at.y + ABOVE_HEAD * seat.scale));
    return {
      x: (head.x * width) / 100,
      y: (head.y * height) / 100 - 15,
      width: element.offsetWidth || 50,
      height: element.offsetHeight || 15,
    };
  });
  // The labels come back in the order given, so the index still finds the right element.
  spreadLabels(labels, width).forEach((label, index) => {
    place(seated[index]!.element, label, 'px');
  });
}

function place(element: HTMLElement | null, { x, y }: { x: number; y: number }, unit: string): void {
  if (!element) return;
  element.style.left = `${x}${unit}`;
  element.style.top = `${y}${unit}`;
}
