import { expect, test } from 'vitest';
import { FONTS, readFont } from './fonts';

/** A font file sums each of its tables, as big-endian numbers, in its directory. */
const sum = (table: Buffer) => {
  let total = 0;
  for (let at = 0; at < table.length; at += 4) total = (total + table.readUInt32BE(at)) >>> 0;
  return total;
};

test.each(FONTS)('$family $weight is unpacked into a sound TrueType file', async (font) => {
  const file = await readFont(font);
  expect(file.readUInt32BE(0)).toBe(0x00010000);
  const tables = Array.from({ length: file.readUInt16BE(4) }, (_, index) => {
    const row = file.subarray(12 + index * 16);
    const [checksum, offset, length] = [4, 8, 12].map((at) => row.readUInt32BE(at));
    return { name: row.toString('latin1', 0, 4), checksum, offset: offset!, length: length! };
  });
  expect(tables.map(({ name }) => name)).toEqual(
    expect.arrayContaining(['cmap', 'glyf', 'head', 'hmtx', 'name']),
  );
  for (const { name, checksum, offset, length } of tables) {
    const table = Buffer.from(file.subarray(offset, offset + length + (-length & 3)));
    // The header leaves out the place where the whole file's own sum is written.
    if (name === 'head') table.writeUInt32BE(0, 8);
    expect([name, sum(table)]).toEqual([name, checksum]);
  }
});
