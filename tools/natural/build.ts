/*
 * Draws the models and pictures in Node and writes them below one folder, with a browser page as
 * the tool that encodes JPEGs and rasterises SVG drawings. Models go through `writeModel`,
 * surfaces through `saveSurface` and panoramas through `savePanorama`, and all of them end in
 * `save`, which also counts the total. The list of assets is written from the same tables as the
 * files, so that names and paths agree. The steps run strictly one after another and share the one
 * page.
 */
import { mkdir, writeFile } from 'node:fs/promises';
import { dirname } from 'node:path';
import { chromium } from '@playwright/test';
import { seeded } from '../../objects/kit/canvas';
import { findChromium } from '../chromium';
import { club, dining, lounge } from './chairs';
import { writeModel } from './gltf';
import { day, night } from './panoramas';
import { plant } from './plant';
import { writeRadiance } from './radiance';
import * as surfaces from './surfaces';

// Makes the chairs, the plant, the surfaces and the views of the furnished room anew; the files are committed.
//   npm run build:natural

/** The same files every time: what looks like chance here always falls alike. */
Math.random = seeded(20);

const PANORAMA = { width: 1536, height: 768 };
const FOLDER = 'public/studios/natural-assets';
const browser = await chromium.launch({ executablePath: findChromium() });
const page = await browser.newPage();
let total = 0;

async function save(file: string, content: Buffer | string) {
  const path = `${FOLDER}/${file}`;
  await mkdir(dirname(path), { recursive: true });
  await writeFile(path, content);
  total += content.length;
  console.log(`${String(Math.ceil(content.length / 1000)).padStart(6)} kB  ${file}`);
}

/**
 * The pixels cross into the page as base64 text, because arguments are serialised on the way.
 * There must be exactly four bytes for each pixel, size × size of them, or ImageData throws.
 */
async function saveSurface(file: string, { size, data }: surfaces.Pixels, quality = 0.72) {
  const address = await page.evaluate(
    ({ pixels, size, quality }) => {
      const canvas = document.createElement('canvas');
      canvas.width = canvas.height = size;
      const bytes = Uint8ClampedArray.from(atob(pixels), (byte) => byte.charCodeAt(0));
      canvas.getContext('2d')!.putImageData(new ImageData(bytes, size, size), 0, 0);
      return canvas.toDataURL('image/jpeg', quality);
    },
    { pixels: Buffer.from(data).toString('base64'), size, quality },
  );
  // What follows the comma of a data address is the encoded file itself.
  await save(file, Buffer.from(address.slice(address.indexOf(',') + 1), 'base64'));
}

async function savePanorama(name: string, drawing: string, light: Parameters<typeof writeRadiance>[3]) {
  const pixels = await page.evaluate(
    async ({ drawing, width, height }) => {
      const image = new Image();
      image.src = URL.createObjectURL(new Blob([drawing], { type: 'image/svg+xml' }));
      // Drawing before the image is decoded would leave the canvas empty.
      await image.decode();
      const canvas = document.createElement('canvas');
      Object.assign(canvas, { width, height });
      const ink = canvas.getContext('2d')!;
      ink.drawImage(image, 0, 0, width, height);
      const { data } = ink.getImageData(0, 0, width, height);
      // The picture has 1536 × 768 × 4 = 4,718,592 bytes, too many to spread into one call, so the
      // text grows in 576 pieces of 8192.
      let text = '';
      for (let at = 0; at < data.length; at += 8192)
        text += String.fromCharCode(...data.subarray(at, at + 8192));
      return btoa(text);
    },
    { drawing, ...PANORAMA },
  );
  const { width, height } = PANORAMA;
  const colours = new Uint8ClampedArray(Buffer.from(pixels, 'base64'));
  await save(`${name}.hdr`, writeRadiance(colours, width, height, light));
}

/**
 * The models are drawn right here, after Math.random has been replaced, and share its one sequence
 * with everything drawn later. A new or moved entry that draws on chance therefore changes what
 * comes after it.
 */
const MODELS = [
  { id: 'dining_chair_02', name: 'dining', folder: 'oak', model: dining() },
  { id: 'modern_arm_chair_01', name: 'club', folder: 'club', model: club() },
  { id: 'mid_century_lounge_chair', name: 'lounge', folder: 'linen', model: lounge() },
  { id: 'potted_plant_01', name: 'plant', folder: 'plant', model: plant() },
];
/**
 * The keys of `pictures` become both the file names and the keys of `maps` in the list, so
 * renaming one changes what the room has to ask for.
 */
const MATERIALS = [
  { id: 'wood_floor', name: 'floor', pictures: surfaces.floor() },
  { id: 'fabric_pattern_07', name: 'fabric', pictures: surfaces.fabric() },
  { id: 'dirty_carpet', name: 'carpet', pictures: surfaces.carpet() },
];

// The JSON names its buffer `model.bin` and looks for pictures in `../surfaces/`, so these paths
// have to change together with those in `writeModel`.
for (const { folder, model } of MODELS) {
  const { json, buffer } = writeModel(model.object, model.finishes);
  await save(`${folder}/model.gltf`, json);
  await save(`${folder}/model.bin`, buffer);
}
/**
 * Drawn once and saved twice, so that colours and relief come from the same hide.
 */
const hide = surfaces.leather();
await saveSurface('surfaces/leather.jpg', hide.colours);
await saveSurface('surfaces/leather-relief.jpg', hide.relief);
await saveSurface('surfaces/wood.jpg', surfaces.wood(), 0.8);
await saveSurface('surfaces/clay.jpg', surfaces.clay(), 0.8);
await saveSurface('surfaces/leaf.jpg', surfaces.leaf(), 0.8);
for (const { name, pictures } of MATERIALS)
  for (const [map, pixels] of Object.entries(pictures)) await saveSurface(`${name}/${map}.jpg`, pixels, 0.6);
await savePanorama('day', day(), { shine: 1.3 });
await savePanorama('night', night(), { level: 0.6, shine: 12 });

await save(
  'provenance.json',
  `${JSON.stringify(
    {
      assets: [
        ...MODELS.map(({ id, name, folder }) => ({ id, type: 'model', name, file: `${folder}/model.gltf` })),
        ...MATERIALS.map(({ id, name, pictures }) => ({
          id,
          type: 'material',
          name,
          maps: Object.fromEntries(Object.keys(pictures).map((map) => [map, `${name}/${map}.jpg`])),
        })),
        { id: 'suburban_garden', type: 'panorama', name: 'day', file: 'day.hdr' },
        { id: 'courtyard_night', type: 'panorama', name: 'night', file: 'night.hdr' },
      ],
    },
    null,
    2,
  )}\n`,
);
await browser.close();
console.log(`${(total / 1e6).toFixed(1)} MB`);
