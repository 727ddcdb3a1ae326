import { BACKS } from './backs';
import type { Drawing } from './draw';
import { FACES } from './faces';
import { PIMLO } from './pimlo';

export interface Picture {
  /** Where it is served, from the root of the site. */
  file: string;
  drawing: Drawing;
  width: number;
  height: number;
  /** Of a WebP file; flat colours keep their hard edges at the usual 0.95. */
  quality?: number;
}

/** Cards are looked at from close by in the 3D rooms, so they are drawn larger than the table needs. */
const CARD = { width: 480, height: 672 };
const FIGURE = { width: 600, height: 708 };

const named = (
  drawings: Record<string, Drawing>,
  file: (name: string) => string,
  size: { width: number; height: number },
): Picture[] => Object.entries(drawings).map(([name, drawing]) => ({ file: file(name), drawing, ...size }));

const { classic, ...tiers } = BACKS;

export const PICTURES: Picture[] = [
  ...named(FACES, (name) => `assets/cards/${name}.webp`, CARD),
  { file: 'assets/cards/back-red.webp', drawing: classic!, ...CARD },
  ...named(tiers, (name) => `studios/cards/backs/${name}.png`, CARD),
  ...named(PIMLO, (name) => `assets/${name}.webp`, FIGURE),
];
