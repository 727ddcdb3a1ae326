import { clouds } from './noise';
import { greys, type Painted, ramp } from './sheet';

/** White sand, raked in rings around the island: each tooth draws a furrow and throws up two small banks. */
export function paintSand(size: number, spacing: number): Painted {
  const drift = clouds(size, size, 6, 6, 3);
  const tones = new Float32Array(size * size);
  const levels = new Float32Array(size * size);
  const half = size / 2;
  for (let y = 0, at = 0; y < size; y++) {
    for (let x = 0; x < size; x++, at++) {
      // A hand holds the rake: no ring is quite round.
      const grain = Math.random() - 0.5;
      const way = Math.hypot(x - half, y - half) / spacing + (drift[at]! - 0.5) * 0.5;
      const place = way - Math.floor(way);
      const bank = Math.abs(place - 0.5) * 2;
      const level = bank < 0.72 ? bank ** 1.6 : 0.59 + (1 - bank) * 0.5;
      levels[at] = 0.12 + level * 0.95 + grain * 0.14;
      tones[at] = 0.12 + level * 0.85 + grain * 0.35 + (drift[at]! - 0.5) * 0.3;
    }
  }
  return { colours: ramp(tones, size, ['#a2968a', '#cfc6b8', '#ece5d8']), heights: greys(levels, size) };
}
