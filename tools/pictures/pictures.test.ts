/*
 * Holds the served files under `public` against the catalogue and the list of drawings. Nothing is
 * drawn here, so the files must have been written beforehand. The paths are relative, so the tests
 * have to run from the root of the project.
 */
import { existsSync, readdirSync, readFileSync, statSync } from 'node:fs';
import UPNG from 'upng-js';
import { expect, test } from 'vitest';
import { ICON_PATHS } from '../../app/kit/icon-paths';
import { BOT_PERSONAS } from '../../shared/bots';
import { CATALOG } from '../../shared/catalog';
import { PICTURES } from './pictures';

test('every item of the catalogue has its picture and its icon', () => {
  const files = CATALOG.filter(({ image }) => image).map(
    ({ kind, image }) => `public/assets/${image}.${kind === 'back' ? 'svg' : 'webp'}`,
  );
  expect(files.filter((file) => !existsSync(file))).toEqual([]);
  const icons = [...CATALOG.map(({ icon }) => icon), ...BOT_PERSONAS.map(({ symbol }) => symbol)];
  expect(icons.filter((name) => !(name in ICON_PATHS))).toEqual([]);
});

test('what is served is what the drawings say', () => {
  // An SVG must match its drawing to the letter, plus one closing newline. A raster file just has
  // to exist.
  const stale = PICTURES.filter(({ file, drawing }) =>
    file.endsWith('.svg')
      ? readFileSync(`public/${file}`, 'utf8') !== `${drawing}\n`
      : !existsSync(`public/${file}`),
  );
  expect(stale.map(({ file }) => file)).toEqual([]);
});

test('the deck loads quickly on a phone', () => {
  const folder = 'public/assets/cards';
  const weight = readdirSync(folder).reduce((sum, file) => sum + statSync(`${folder}/${file}`).size, 0);
  expect(weight).toBeLessThan(400_000);
});

test('no spot of a figure is so dark that the studio would see a hole in it', () => {
  const folder = 'public/studios/cards/images';
  const files = readdirSync(folder).filter((file) => file.startsWith('texImg_'));
  expect(files).toHaveLength(5);
  for (const file of files) {
    // The copy gives the decoder a buffer of exactly this file, since a Buffer may be a view into
    // a larger one.
    const image = UPNG.decode(new Uint8Array(readFileSync(`${folder}/${file}`)).buffer);
    const pixels = new Uint8Array(UPNG.toRGBA8(image)[0]!);
    expect([file, image.width, image.height]).toEqual([file, 330, 540]);
    // Four bytes make a pixel: index 5 is the green of the second one and index 7 its alpha.
    const holes = pixels.filter((green, at) => at % 4 === 1 && pixels[at + 2] === 255 && green < 31);
    expect(holes).toHaveLength(0);
  }
});
