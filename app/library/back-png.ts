/**
 * Turns base64 data URLs into PNG blobs and checks such blobs by type, size, header and
 * dimensions. The decoder looks at the text alone, so the picture itself is judged when its blob
 * goes through `checkBackPng`.
 */
const MOST_BYTES = 12 * 1024 * 1024;
const MOST_TEXT = 17 * 1024 * 1024;
const MOST_PIXELS = 8192;
const SIGNATURE = [137, 80, 78, 71, 13, 10, 26, 10, 0, 0, 0, 13, 73, 72, 68, 82];

const invalid = () => new Error('Le dos de carte reçu est invalide.');

/** Refuses whatever could not be shown as a card back; returns the picture's bytes. */
export async function checkBackPng(png: Blob): Promise<ArrayBuffer> {
  // At least 33 bytes keep the header reads, which end at byte 23, inside the buffer.
  if (png.type !== 'image/png' || png.size < 33 || png.size > MOST_BYTES) throw invalid();
  const bytes = await png.arrayBuffer();
  const view = new DataView(bytes);
  // Bytes 8 to 11 pass with whatever value they hold.
  const isHeader = (byte: number, index: number) =>
    (index >= 8 && index < 12) || view.getUint8(index) === byte;
  if (!SIGNATURE.every(isHeader)) throw new Error('Le dos de carte reçu n’est pas une image PNG.');
  const sides = [view.getUint32(16), view.getUint32(20)];
  if (!sides.every((side) => side >= 1 && side <= MOST_PIXELS)) {
    throw new Error('Les dimensions du dos de carte sont invalides.');
  }
  return bytes;
}

export function pngFromDataUrl(text: string): Blob {
  const base64 =
    text.length <= MOST_TEXT && /^data:image\/png;base64,([A-Za-z0-9+/]+={0,2})$/.exec(text)?.[1];
  if (!base64 || base64.length % 4) throw invalid();
  const bytes = Uint8Array.from(atob(base64), (character) => character.charCodeAt(0));
  return new Blob([bytes], { type: 'image/png' });
}
