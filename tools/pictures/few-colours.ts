import { readFile } from 'node:fs/promises';
import { createRequire } from 'node:module';
import encode, { init } from '@jsquash/webp/encode.js';
import UPNG from 'upng-js';

interface Colour {
  value: number;
  parts: number[];
  pixels: number;
  /** How far away the nearest colour is that stays, and which one it is. */
  distance: number;
  nearest: number;
}

/** What the eye makes of a difference in red, green, blue and opacity. */
const WEIGHTS = [2, 4, 1, 4];

function coloursOf(values: Uint32Array): Colour[] {
  const counts = new Map<number, number>();
  for (const value of values) counts.set(value, (counts.get(value) ?? 0) + 1);
  return [...counts].map(([value, pixels]) => ({
    value,
    pixels,
    parts: [0, 8, 16, 24].map((shift) => (value >>> shift) & 255),
    distance: Number.POSITIVE_INFINITY,
    nearest: value,
  }));
}

/**
 * Keeps the colours that would be missed most. A flat drawing has a dozen of its own; all others are the steps between
 * two of them along an edge.
 */
function reduce(values: Uint32Array<ArrayBuffer>, most: number): Uint32Array<ArrayBuffer> {
  const colours = coloursOf(values);
  const loss = ({ pixels, distance }: Colour) => Math.min(distance, 1e9) * Math.sqrt(pixels);
  for (let kept = 0; kept < Math.min(most, colours.length); kept++) {
    const next = colours.reduce((worst, colour) => (loss(colour) > loss(worst) ? colour : worst));
    for (const colour of colours) {
      const distance = WEIGHTS.reduce(
        (sum, weight, i) => sum + weight * (colour.parts[i]! - next.parts[i]!) ** 2,
        0,
      );
      if (distance < colour.distance) Object.assign(colour, { distance, nearest: next.value });
    }
  }
  const nearest = new Map(colours.map((colour) => [colour.value, colour.nearest]));
  return values.map((value) => nearest.get(value)!);
}

const encoder = createRequire(import.meta.url).resolve('@jsquash/webp/codec/enc/webp_enc_simd.wasm');
let ready: Promise<unknown> | undefined;

/** A flat drawing as a WebP or PNG file without loss: sharper than a lossy one, and a third as large. */
export async function flatPicture(
  file: string,
  pixels: Buffer,
  size: { width: number; height: number },
  most: number,
): Promise<Buffer> {
  const { buffer } = reduce(new Uint32Array(new Uint8Array(pixels).buffer), most);
  if (file.endsWith('.png')) return Buffer.from(UPNG.encode([buffer], size.width, size.height, 0));
  ready ??= readFile(encoder).then(async (code) => init(await WebAssembly.compile(code)));
  await ready;
  const picture = { ...size, data: new Uint8ClampedArray(buffer), colorSpace: 'srgb' } as ImageData;
  return Buffer.from(await encode(picture, { lossless: 1, quality: 100, method: 6, exact: 0 }));
}
