const MOST_BYTES = 675_000;
/** The page makes photos of 512 pixels a side. Every pixel takes four bytes in the browser of everybody who sees it. */
const LONGEST_SIDE = 1024;
const ADDRESS = /^data:image\/webp;base64,([A-Za-z0-9+/]+={0,2})$/;

/** How to read width and height out of the parts that say them. A few bytes can claim gigabytes. */
const SIDES: Record<string, (part: Buffer) => number[]> = {
  'VP8 ': (part) => [part.readUInt16LE(6) & 0x3fff, part.readUInt16LE(8) & 0x3fff],
  VP8L: (part) => [(part.readUInt32LE(1) & 0x3fff) + 1, ((part.readUInt32LE(1) >> 14) & 0x3fff) + 1],
  VP8X: (part) => [part.readUIntLE(4, 3) + 1, part.readUIntLE(7, 3) + 1],
};
/** Moving pictures are no portraits, and each of their frames would take as much again. */
const MOVING = ['ANIM', 'ANMF'];

function isPortrait(image: Buffer): boolean {
  if (image.toString('latin1', 0, 4) !== 'RIFF' || image.toString('latin1', 8, 12) !== 'WEBP') return false;
  let hasPixels = false;
  for (let at = 12; at + 8 <= image.length; ) {
    const kind = image.toString('latin1', at, at + 4);
    const size = image.readUInt32LE(at + 4);
    const part = image.subarray(at + 8, at + 8 + size);
    if (MOVING.includes(kind)) return false;
    const sides = SIDES[kind];
    if (sides && (part.length < 10 || sides(part).some((side) => side > LONGEST_SIDE))) return false;
    hasPixels ||= kind === 'VP8 ' || kind === 'VP8L';
    at += 8 + size + (size % 2);
  }
  return hasPixels;
}

/** The picture in a data address. What is no WebP portrait counts as no photo: the rest of the profile holds. */
export function photoIn(address: string): Buffer | undefined {
  const image = Buffer.from(ADDRESS.exec(address)?.[1] ?? '', 'base64');
  return image.length <= MOST_BYTES && isPortrait(image) ? image : undefined;
}
