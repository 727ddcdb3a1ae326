import type { Ink } from '../../../objects/kit/canvas';
import { clouds } from './noise';
import { greys, type Painted, ramp } from './sheet';

const SIZE = 512;
/** The rock broke into this many facets along each side of the picture. */
const FACETS = 9;

interface Facet {
  x: number;
  y: number;
  /** How it leans, and how high it stands. */
  lean: [x: number, y: number];
  level: number;
}

/** One facet in each field of a grid, so that two neighbouring fields hold all that can be nearest to a point. */
const splinters = () =>
  Array.from({ length: FACETS * FACETS }, (_, index): Facet => {
    const way = Math.random() * Math.PI * 2;
    return {
      x: (index % FACETS) + Math.random(),
      y: Math.floor(index / FACETS) + Math.random(),
      lean: [Math.cos(way) * 0.3, Math.sin(way) * 0.3],
      level: 0.35 + Math.random() * 0.25,
    };
  });

/** A crack wanders from its start, thins out and now and then splits. */
function crack(inks: Ink[], x: number, y: number, way: number, width: number) {
  while (width > 0.3) {
    const length = 4 + Math.random() * 13;
    const [nextX, nextY] = [x + Math.cos(way) * length, y + Math.sin(way) * length];
    for (const ink of inks) {
      ink.lineWidth = width;
      ink.beginPath();
      ink.moveTo(x, y);
      ink.lineTo(nextX, nextY);
      ink.stroke();
    }
    if (Math.random() < 0.12)
      crack(inks, nextX, nextY, way + (Math.random() < 0.5 ? -0.9 : 0.9), width * 0.6);
    [x, y] = [nextX, nextY];
    way += (Math.random() - 0.5) * 0.9;
    width *= 0.93;
  }
}

/** Dark rock as the hammer left it: facets with bright edges, dust in the hollows, a few cracks. */
export function paintRock(base: string, dark: string, light: string): Painted {
  const facets = splinters();
  const shift = clouds(SIZE, SIZE, 16, 16, 2);
  const dust = clouds(SIZE, SIZE, 100, 100, 2);
  const tones = new Float32Array(SIZE * SIZE);
  const levels = new Float32Array(SIZE * SIZE);
  for (let y = 0, at = 0; y < SIZE; y++) {
    for (let x = 0; x < SIZE; x++, at++) {
      const placeX = (x / SIZE) * FACETS + (shift[at]! - 0.5) * 0.5;
      const placeY = (y / SIZE) * FACETS + (shift[at]! - 0.5) * 0.5;
      const [column, row] = [Math.floor(placeX), Math.floor(placeY)];
      let [nearest, second, level] = [9, 9, 0];
      for (let nextRow = row - 1; nextRow <= row + 1; nextRow++) {
        for (let next = column - 1; next <= column + 1; next++) {
          const wrappedRow = (nextRow + FACETS) % FACETS;
          const wrapped = (next + FACETS) % FACETS;
          const facet = facets[wrappedRow * FACETS + wrapped]!;
          const awayX = placeX - facet.x - (next - wrapped);
          const awayY = placeY - facet.y - (nextRow - wrappedRow);
          const away = awayX * awayX + awayY * awayY;
          if (away < nearest) {
            second = nearest;
            nearest = away;
            level = facet.level + awayX * facet.lean[0] + awayY * facet.lean[1];
          } else if (away < second) second = away;
        }
      }
      const edge = Math.max(0, 1 - (Math.sqrt(second) - Math.sqrt(nearest)) * 14);
      tones[at] = level * 0.8 + (dust[at]! - 0.5) * 0.6 + edge * 0.28;
      levels[at] = level + (dust[at]! - 0.5) * 0.05 - edge * 0.05;
    }
  }
  const colours = ramp(tones, SIZE, [dark, base, light]);
  const heights = greys(levels, SIZE);
  const [colour, relief] = [colours, heights].map((canvas) => canvas.getContext('2d')!) as [Ink, Ink];
  colour.strokeStyle = 'rgba(0,0,0,.7)';
  relief.strokeStyle = '#050505';
  for (let index = 0; index < 5; index++)
    crack(
      [colour, relief],
      Math.random() * SIZE,
      Math.random() * SIZE,
      Math.random() * 7,
      1.5 + Math.random(),
    );
  return { colours, heights };
}
