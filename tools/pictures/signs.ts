/*
 * Draws line signs as SVG strings in whatever colour the caller passes. The signs in `SIGNS` share
 * one cell size and one signature, so `weave` can pick them by name and set them in a grid.
 * `ribbon` and `frame` stand apart and have coordinates of their own.
 */
import { circle, type Drawing, line, rect, times } from './draw';

/** The signs woven into card backs, floors and ribbons, each in a cell of 50 units. */
const rays = (count: number, from: number, to: number): string =>
  Array.from({ length: count }, (_, ray) => {
    // Angles run clockwise from the top, hence sine for x and minus cosine for y, which grows
    // downwards.
    const angle = (ray * 2 * Math.PI) / count;
    // The leading `+` drops a trailing zero: the first ray of the sun reads `M25 13L25 7`.
    const at = (reach: number): string =>
      `${+(25 + reach * Math.sin(angle)).toFixed(1)} ${+(25 - reach * Math.cos(angle)).toFixed(1)}`;
    return `M${at(from)}L${at(to)}`;
  }).join('');

const LOZENGE = 'M25 7 43 25 25 43 7 25Z';

export type Sign = (colour: string, width: number) => Drawing;

/**
 * `satisfies` checks the signs yet keeps their keys, from which `SignName` is made.
 */
export const SIGNS = {
  lozenge: (colour, width) => line(LOZENGE, colour, width) + circle(25, 25, 3, colour),
  cross: (colour, width) =>
    line('M12 12l8 8M38 12l-8 8M12 38l8-8M38 38l-8-8', colour, width) + circle(25, 25, 3, colour),
  sun: (colour, width) => line(`M25 19a6 6 0 1 0 0 12 6 6 0 0 0 0-12Z${rays(8, 12, 18)}`, colour, width),
  star: (colour, width) => line(rays(8, 0, 17), colour, width),
  // The legs run from -1 to 51, so cells set edge to edge join without a gap.
  circuit: (colour, width) =>
    line('M19 16h12a3 3 0 0 1 3 3v12a3 3 0 0 1-3 3H19a3 3 0 0 1-3-3V19a3 3 0 0 1 3-3Z', colour, width) +
    line('M25 16V-1M25 34V51M16 25H-1M34 25H51', colour, width),
  facet: (colour, width) => line(`${LOZENGE}M25 7V43M7 25H43`, colour, width),
} satisfies Record<string, Sign>;

export type SignName = keyof typeof SIGNS;

/** A cloth of signs for floors and panels; it repeats without a seam. */
export const weave = (colour: string): Drawing => {
  // A tile is 288 by 144 units. The 11 centres a sign of 50 in its 72, so the last sun moves to
  // (227, 83).
  const rows: SignName[][] = [
    ['lozenge', 'cross', 'sun', 'cross'],
    ['cross', 'lozenge', 'cross', 'sun'],
  ];
  return rows
    .flatMap((row, y) =>
      row.map(
        (name, x) =>
          `<g transform="translate(${x * 72 + 11} ${y * 72 + 11})">${SIGNS[name](colour, 3.6)}</g>`,
      ),
    )
    .join('');
};

/** The ribbon beside the navigation: lozenge, two chevrons, cross, two bars. */
export const ribbon = (colour: string): Drawing =>
  line('M11 2.5l7 8-7 8-7-8Z', colour, 2) +
  circle(11, 10.5, 1.6, colour) +
  times(2, (row) => line(`M4.5 ${27 + row * 7}l6.5 5 6.5-5`, colour, 2)) +
  line('M5 50.5l12 12M17 50.5l-12 12', colour, 2) +
  times(2, (row) => line(`M4 ${73 + row * 6.5}h14`, colour, 2));

/**
 * The inset counts on both sides: a width of 100 with an inset of 8 leaves 84.
 */
export const frame = (
  width: number,
  height: number,
  inset: number,
  radius: number,
  colour: string,
): Drawing => rect(inset, inset, width - 2 * inset, height - 2 * inset, radius, colour);
