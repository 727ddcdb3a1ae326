let page: Document | undefined;

/** Studio pages hand their own document over; the card backs rely on the one around them. */
export const useDocument = (given?: Document) => {
  page = given ?? page;
};

export function createCanvas(width: number, height: number) {
  const canvas = (page ?? document).createElement('canvas');
  canvas.width = width;
  canvas.height = height;
  return { canvas, ink: canvas.getContext('2d')! };
}

export type Ink = CanvasRenderingContext2D;

/** Adds a rectangle with round corners to the path. Browsers of 2022 have none of their own. */
export function roundedRectangle(
  ink: Ink,
  [x, y, width, height]: [x: number, y: number, width: number, height: number],
  radius: number,
): void {
  const [right, bottom] = [x + width, y + height];
  ink.moveTo(x + radius, y);
  ink.arcTo(right, y, right, bottom, radius);
  ink.arcTo(right, bottom, x, bottom, radius);
  ink.arcTo(x, bottom, x, y, radius);
  ink.arcTo(x, y, right, y, radius);
  ink.closePath();
}

export const css = (colour: number, alpha = 1) =>
  `rgba(${colour >> 16},${(colour >> 8) & 255},${colour & 255},${alpha})`;

/** Numbers that look random and are the same in every page, so that an object never changes its grain. */
export function seeded(seed: number) {
  let state = Math.imul(seed + 1, 0x9e3779b1);
  return () => {
    state = (state + 0x6d2b79f5) | 0;
    let mixed = Math.imul(state ^ (state >>> 15), 1 | state);
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed;
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 4294967296;
  };
}
