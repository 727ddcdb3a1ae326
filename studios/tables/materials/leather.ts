import { clouds } from './noise';
import { greys } from './sheet';

/** Diamonds of the padding that one picture holds: along the armrest, and around it. */
const DIAMONDS = [8, 4] as const;

/** Padded leather seen by its heights: cushions between crossing seams, and the fine creases of the skin. */
export function paintQuilt(depth: number, width = 512, height = 256): HTMLCanvasElement {
  const skin = clouds(width, height, 64, 32, 3);
  const levels = new Float32Array(width * height);
  for (let y = 0, at = 0; y < height; y++) {
    for (let x = 0; x < width; x++, at++) {
      const along = (x / width) * DIAMONDS[0];
      const over = (y / height) * DIAMONDS[1];
      const cushion = Math.abs(Math.sin(Math.PI * (along + over)) * Math.sin(Math.PI * (along - over)));
      levels[at] = 0.12 + depth * (cushion ** 0.42 + (skin[at]! - 0.5) * 0.22);
    }
  }
  return greys(levels, width);
}
