/*
 * Declares the fonts and turns their packaged WOFF files into plain TrueType. The paths name the
 * delivered files, while readFont and readFontLicense read from the installed packages, so these
 * must be present.
 */
import { readFile } from 'node:fs/promises';
import { inflateSync } from 'node:zlib';

interface Font {
  family: string;
  weight: string;
  /** The family's name in file names and in its package. */
  slug: string;
  source: string;
}

const family = (name: string, slug: string, weights: string[]): Font[] =>
  weights.map((weight) => ({
    family: name,
    weight,
    slug,
    source: `https://cdn.jsdelivr.net/npm/@fontsource/${slug}/files/${slug}-latin-${weight}-normal.woff`,
  }));

export const FONTS: Font[] = [
  ...family('Cinzel', 'cinzel', ['600', '700', '800']),
  ...family('Inter', 'inter', ['300', '400', '500', '600', '700']),
  ...family('Space Grotesk', 'space-grotesk', ['500', '700']),
];

export const fontPath = ({ slug, weight }: Font) => `fonts/${slug}-${weight}.ttf`;
/**
 * Depends on the family alone, so its weights share one licence file.
 */
export const fontLicense = ({ slug }: Font) => `fonts/${slug}-OFL.txt`;

const packageFolder = (slug: string) => `node_modules/@fontsource/${slug}`;

export const readFont = async ({ slug, weight }: Font) =>
  unpackWoff(await readFile(`${packageFolder(slug)}/files/${slug}-latin-${weight}-normal.woff`));

export const readFontLicense = ({ slug }: Font) => readFile(`${packageFolder(slug)}/LICENSE`);

/** WOFF 1 is a TrueType file whose tables are compressed one by one; this puts the plain file back together. */
function unpackWoff(woff: Buffer): Buffer {
  if (woff.toString('latin1', 0, 4) !== 'wOFF') throw new Error('Not a WOFF file');
  const count = woff.readUInt16BE(12);
  // The largest power of two within the count, from which the header's search fields follow: 10
  // tables give 8, then 128, 3 and 32.
  const power = 2 ** Math.floor(Math.log2(count));
  const directory = Buffer.alloc(12 + count * 16);
  woff.copy(directory, 0, 4, 8);
  directory.writeUInt16BE(count, 4);
  directory.writeUInt16BE(power * 16, 6);
  directory.writeUInt16BE(Math.log2(power), 8);
  directory.writeUInt16BE((count - power) * 16, 10);

  const tables: Buffer[] = [];
  // Tables start right after the directory.
  let position = directory.length;
  for (let index = 0; index < count; index++) {
    const entry = 44 + index * 20;
    const [offset, packedLength, length] = [4, 8, 12].map((field) => woff.readUInt32BE(entry + field));
    const packed = woff.subarray(offset!, offset! + packedLength!);
    // Equal lengths mean that the table was stored uncompressed; inflating it would fail.
    const table = packedLength === length ? packed : inflateSync(packed);
    if (table.length !== length) throw new Error('Damaged WOFF table');

    const row = 12 + index * 16;
    // Tag and checksum are carried over; offset and length are written anew.
    woff.copy(directory, row, entry, entry + 4);
    woff.copy(directory, row + 4, entry + 16, entry + 20);
    directory.writeUInt32BE(position, row + 8);
    directory.writeUInt32BE(length, row + 12);
    // Fills up to a multiple of four: length 10 gets 2 bytes, length 8 none. The directory keeps
    // the unpadded length.
    const padding = Buffer.alloc(-length & 3);
    tables.push(table, padding);
    position += length + padding.length;
  }
  return Buffer.concat([directory, ...tables]);
}
