import { greys } from './sheet';

/**
 * Woven carbon seen by its heights: each thread rides over two others and dives under the next two, a step further
 * in every row. The threads are round, so that the weave glints in soft lines instead of sparks.
 */
export function paintCarbonWeave(size: number, threads: number): HTMLCanvasElement {
  const levels = new Float32Array(size * size);
  for (let y = 0, at = 0; y < size; y++) {
    for (let x = 0; x < size; x++, at++) {
      const [column, row] = [(x / size) * threads, (y / size) * threads];
      const upright = (Math.floor(column) + Math.floor(row)) % 4 < 2;
      const across = (upright ? column : row) % 1;
      // How far along its ride over the two others the thread is.
      const along = (((upright ? row : column) + (upright ? Math.floor(column) : Math.floor(row))) % 4) / 2;
      levels[at] = 0.4 + 0.1 * Math.sin(Math.PI * across) + 0.05 * Math.abs(Math.sin(Math.PI * along));
    }
  }
  return greys(levels, size);
}
