/** Red, green, blue and alpha of one pixel after the other, from 0 to 255. */
export type Pixels = Uint8ClampedArray;

const PIXEL = 4;
const ALPHA = 3;

const channels = (hex: string) => [1, 3, 5].map((at) => Number.parseInt(hex.slice(at, at + 2), 16));

/** Draws every visible pixel towards the colour. */
export function tint(pixels: Pixels, hex: string): void {
  const colour = channels(hex);
  for (let at = 0; at < pixels.length; at += PIXEL) {
    if (pixels[at + ALPHA]! <= 20) continue;
    for (let channel = 0; channel < ALPHA; channel++) {
      pixels[at + channel] = Math.min(
        255,
        Math.round(0.72 * pixels[at + channel]! + 0.28 * colour[channel]!),
      );
    }
  }
}

/** How far each pixel stands out, as greys: every row of the figure is domed, and light parts rise a little more. */
export function relief(pixels: Pixels, width: number): Pixels {
  const heights = new Uint8ClampedArray(pixels.length);
  const row = width * PIXEL;
  for (let start = 0; start < pixels.length; start += row) {
    let [left, right] = [width, 0];
    for (let x = 0; x < width; x++) {
      if (pixels[start + x * PIXEL + ALPHA]! <= 40) continue;
      left = Math.min(left, x);
      right = x;
    }
    const span = Math.max(1, right - left);
    for (let x = 0; x < width; x++) {
      const at = start + x * PIXEL;
      const alpha = pixels[at + ALPHA]!;
      heights[at + ALPHA] = 255;
      if (alpha <= 20) continue;
      const across = (2 * (x - left)) / span - 1;
      const dome = Math.sqrt(Math.max(0, 1 - 0.88 * across ** 2));
      const light = (0.299 * pixels[at]! + 0.587 * pixels[at + 1]! + 0.114 * pixels[at + 2]!) / 255;
      const height = Math.min(255, Math.round((0.78 * dome + 0.22 * light) * alpha));
      heights.fill(height, at, at + ALPHA);
    }
  }
  return heights;
}

/** The figure from behind: the same picture in the shade. */
export function shaded(pixels: Pixels): Pixels {
  const shade = [0.62, 0.62, 0.66, 1];
  return pixels.map((value, at) => Math.round(value * shade[at % PIXEL]!));
}
