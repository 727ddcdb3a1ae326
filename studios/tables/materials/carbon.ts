import { drawn } from './sheet';

/** Woven carbon seen by its heights: each thread dives under the next one. */
export function paintCarbonWeave(size: number, cell: number, ground: string, thread: string) {
  return drawn(size, size, (ink) => {
    ink.fillStyle = ground;
    ink.fillRect(0, 0, size, size);
    ink.fillStyle = thread;
    for (let x = 0; x < size; x += cell) {
      for (let y = 0; y < size; y += cell) {
        ink.fillRect(x, y, cell / 2, cell * 0.75);
        ink.fillRect(x + cell / 2, y + cell / 2, cell / 2, cell * 0.75);
      }
    }
  });
}
