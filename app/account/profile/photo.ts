/*
 * Turns a chosen file into a 512 by 512 WebP data address, small enough to be kept with the
 * profile. `checkPhoto` looks only at type and size and is meant to run first, before the costlier
 * decoding.
 */
import { encodeWebp } from './webp';

const MOST_BYTES = 15 * 1024 * 1024;
const SIDE = 512;
const QUALITY = 0.88;

/** The middle of a photo as a small square picture, in a data address. */
export async function preparePhoto(file: File): Promise<string> {
  const image = await open(file);
  const { naturalWidth: width, naturalHeight: height } = image;
  const side = Math.min(width, height);
  const canvas = document.createElement('canvas');
  canvas.width = SIDE;
  canvas.height = SIDE;
  const drawing = canvas.getContext('2d')!;
  drawing.imageSmoothingQuality = 'high';
  // A photo of 4000 by 3000 gives a side of 3000, so 500 pixels are left out on the left and on
  // the right.
  drawing.drawImage(image, (width - side) / 2, (height - side) / 2, side, side, 0, 0, SIDE, SIDE);
  const address = canvas.toDataURL('image/webp', QUALITY);
  // A browser that cannot write WebP returns a PNG address instead, and the pixels are then
  // encoded by `encodeWebp`.
  return address.startsWith('data:image/webp')
    ? address
    : encodeWebp(drawing.getImageData(0, 0, SIDE, SIDE), QUALITY);
}

/** Refuses what can be no photo, in a sentence for the player. */
export function checkPhoto({ type, size }: File): void {
  if (!type.startsWith('image/') || type === 'image/svg+xml')
    throw new Error('Choisissez une photo JPG, PNG ou WebP.');
  if (size > MOST_BYTES) throw new Error('Choisissez une image de moins de 15 Mo.');
}

async function open(file: File): Promise<HTMLImageElement> {
  const image = new Image();
  image.src = URL.createObjectURL(file);
  try {
    await image.decode();
    return image;
  } catch {
    throw new Error('Cette photo n’a pas pu être ouverte. Choisissez-en une autre.');
  } finally {
    URL.revokeObjectURL(image.src);
  }
}
