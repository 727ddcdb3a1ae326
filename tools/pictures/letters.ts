import { readFileSync } from 'node:fs';
import opentype from 'opentype.js';

const file = readFileSync(
  new URL('../../node_modules/@fontsource/calistoga/files/calistoga-latin-400-normal.woff', import.meta.url),
);
const font = opentype.parse(
  file.buffer.slice(file.byteOffset, file.byteOffset + file.byteLength) as ArrayBuffer,
);

/** The outline of a word in Calistoga, centred on x = 0 and standing on y = 0. */
export const word = (text: string, size: number): string =>
  font.getPath(text, -font.getAdvanceWidth(text, size) / 2, 0, size).toPathData(1);
