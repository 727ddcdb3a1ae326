import { mkdir, writeFile } from 'node:fs/promises';
import type { AddressInfo } from 'node:net';
import { chromium, type Page } from '@playwright/test';
import type * as THREE from 'three';
import UPNG from 'upng-js';
import { createServer } from 'vite';
import type { StudioPage, ThemeKey } from '../../studios/page';
import type {} from '../../studios/runtime/clutter';
import { findChromium } from '../chromium';

// Photographs the tables of the studio pages for the choice of tables: all ten, or those whose name contains an
// argument. Each stands alone on a transparent ground, cut at its outline.
//   npm run photograph:studios signature-zen

const FOLDER = 'public/studios/previews';
const COLLECTIONS = ['interactive', 'signature'];
const THEMES: ThemeKey[] = ['casino', 'tavern', 'cyber', 'zen', 'occult'];

const wanted = process.argv.slice(2);
const names = COLLECTIONS.flatMap((collection) => THEMES.map((theme) => ({ collection, theme }))).filter(
  ({ collection, theme }) => !wanted.length || wanted.some((part) => `${collection}-${theme}`.includes(part)),
);

/** Runs in the page. */
async function photograph(theme: ThemeKey): Promise<string> {
  const LONGEST_SIDE = 600;
  const page = window as unknown as StudioPage;
  const { scene, camera, controls, rootTableGroup } = page;
  const renderer = page.renderer!;
  const table = page.tableModels[theme]!;
  page.switchTableTheme(theme, true);
  table.scale.setScalar(1);
  // Players bring their own cards and chips.
  page.kvCleanOriginalTables?.();
  // One frame sets what moves by time; the table keeps it.
  page.animate();
  for (const child of scene.children)
    if (child !== rootTableGroup && !('isLight' in child)) child.visible = false;
  for (const child of rootTableGroup.children) child.visible = child === table;
  (scene.fog as THREE.FogExp2).density = 0;

  const size = { width: 1400, height: 1050 };
  renderer.setPixelRatio(1);
  renderer.setSize(size.width, size.height);
  camera.aspect = size.width / size.height;
  camera.fov = 24;
  camera.updateProjectionMatrix();
  camera.position.set(3.4, 6.6, 13.2);
  camera.lookAt(controls.target.set(0, -0.55, 0));

  const canvas = document.createElement('canvas');
  Object.assign(canvas, size);
  const ink = canvas.getContext('2d', { willReadFrequently: true })!;
  const ground = scene.background as THREE.Color;
  const shoot = (colour: number) => {
    ground.set(colour);
    renderer.render(scene, camera);
    ink.drawImage(renderer.domElement, 0, 0);
    return ink.getImageData(0, 0, size.width, size.height);
  };
  // What changes with the ground behind it is ground.
  const [onBlack, onWhite] = [shoot(0x000000), shoot(0xffffff)];
  const { data } = onBlack;
  let [left, top, right, bottom] = [size.width, size.height, 0, 0];
  for (let at = 0; at < data.length; at += 4) {
    const cover = 255 - (onWhite.data[at + 1]! - data[at + 1]!);
    for (const channel of [at, at + 1, at + 2]) data[channel] = cover && (data[channel]! * 255) / cover;
    data[at + 3] = cover;
    if (cover < 12) continue;
    const [x, y] = [(at / 4) % size.width, Math.floor(at / 4 / size.width)];
    left = Math.min(left, x);
    right = Math.max(right, x + 1);
    top = Math.min(top, y);
    bottom = y + 1;
  }
  ink.putImageData(onBlack, 0, 0);

  const scale = LONGEST_SIDE / Math.max(right - left, bottom - top);
  const picture = document.createElement('canvas');
  picture.width = Math.round((right - left) * scale);
  picture.height = Math.round((bottom - top) * scale);
  const pen = picture.getContext('2d')!;
  pen.imageSmoothingQuality = 'high';
  pen.drawImage(
    canvas,
    ...([left, top, right - left, bottom - top] as const),
    ...([0, 0, picture.width, picture.height] as const),
  );
  return picture.toDataURL('image/png').split(',')[1]!;
}

async function open(page: Page, port: number, collection: string, theme: ThemeKey) {
  page.on('pageerror', (error) => console.error(collection, theme, error));
  // Only the frames that are asked for are drawn: without a graphics card each takes seconds. And no timer deals cards,
  // which would set the tables' props in motion.
  await page.addInitScript(
    'globalThis.__name = (f) => f; requestAnimationFrame = () => 0; setTimeout = () => 0',
  );
  await page.goto(`http://127.0.0.1:${port}/studios/${collection}.html?theme=${theme}`);
  await page.waitForFunction((key) => Boolean((window as unknown as StudioPage).tableModels?.[key]), theme, {
    polling: 200,
  });
  await page.evaluate(() => document.fonts.ready);
}

/** A palette with transparency makes a third of the size, and nobody sees the difference. */
function pack(picture: Buffer): Buffer {
  const image = UPNG.decode(new Uint8Array(picture).buffer);
  return Buffer.from(UPNG.encode(UPNG.toRGBA8(image), image.width, image.height, 256));
}

const server = await createServer({
  server: { host: '127.0.0.1', port: 0, hmr: false, watch: null },
  logLevel: 'error',
});
await server.listen();
const { port } = server.httpServer!.address() as AddressInfo;
const browser = await chromium.launch({
  executablePath: findChromium(),
  args: ['--use-angle=swiftshader', '--enable-unsafe-swiftshader', '--ignore-gpu-blocklist'],
});
try {
  await mkdir(FOLDER, { recursive: true });
  for (const { collection, theme } of names) {
    const page = await browser.newPage({ viewport: { width: 320, height: 240 } });
    await open(page, port, collection, theme);
    const picture = await page.evaluate(photograph, theme);
    await writeFile(`${FOLDER}/${collection}-${theme}.png`, pack(Buffer.from(picture, 'base64')));
    await page.close();
  }
} finally {
  await browser.close();
  await server.close();
}
