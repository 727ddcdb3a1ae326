import { clamp } from '../../../shared/values';
import { middleOf, overlaps, type Point, type Rectangle } from './boxes';

const BESIDE_TOLD = 6;
/** Narrower than this nothing can be told. */
const LEAST_TOLD = 90;
const MOST_LINES = 4;

/** Pushes the chairs half under the rim, each behind its seat. */
export function placeChairs(
  arena: HTMLElement,
  rim: Rectangle,
  round: number,
  seats: readonly Rectangle[],
): void {
  const chairs = arena.querySelectorAll<HTMLElement>('.game-chair');
  chairs.forEach((chair, index) => {
    const { x, y, turn } = nearestOnRim(rim, round, middleOf(seats[index]!));
    chair.style.setProperty('--seat-x', `${x}px`);
    chair.style.setProperty('--seat-y', `${y}px`);
    chair.style.setProperty('--seat-turn', `${turn}rad`);
  });
}

/** The point of a rounded rectangle that is nearest to the seat, and which way the edge faces there. */
function nearestOnRim(rim: Rectangle, round: number, seat: Point): Point & { turn: number } {
  const radius = Math.min(round, (rim.right - rim.left) / 2, (rim.bottom - rim.top) / 2);
  const core = {
    x: clamp(seat.x, rim.left + radius, rim.right - radius),
    y: clamp(seat.y, rim.top + radius, rim.bottom - radius),
  };
  const turn = Math.atan2(seat.x - core.x, core.y - seat.y);
  return { x: core.x + radius * Math.sin(turn), y: core.y - radius * Math.cos(turn), turn };
}

/** Pimlo and the salon's objects stand in the corners, as long as nothing else is there. */
export function placeDecor(objects: Map<HTMLElement, Rectangle>, others: readonly Rectangle[]): void {
  for (const [object, box] of objects) {
    object.classList.toggle(
      'no-room',
      others.some((other) => overlaps(box, other)),
    );
  }
}

/** The last action, as wide as the table allows; the height is that of one line. */
export interface ToldLine {
  element: HTMLElement;
  box: Rectangle;
  height: number;
}

/** Room for the last action beside whoever sits at the top, and above all that lies below it. */
export function placeTold({ element, box, height }: ToldLine, others: readonly Rectangle[]): void {
  const near = others.filter(
    ({ left, right, bottom }) => left < box.right && right > box.left && bottom > box.top,
  );
  const beside = near.filter(({ top }) => top < box.top + height);
  const right = Math.min(box.right, ...beside.map(({ left }) => left - BESIDE_TOLD));
  const below = near.filter((other) => !beside.includes(other) && other.left < right);
  const lines = Math.floor((Math.min(...below.map(({ top }) => top)) - box.top) / height);
  element.classList.toggle('no-room', right - box.left < LEAST_TOLD);
  element.style.setProperty('--told-width', `${right - box.left}px`);
  element.style.setProperty('--told-lines', `${Math.min(lines, MOST_LINES)}`);
}
