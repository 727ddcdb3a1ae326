import { mkdir, writeFile } from 'node:fs/promises';
import type { AddressInfo } from 'node:net';
import { chromium, type Page } from '@playwright/test';
import type * as THREE from 'three';
import UPNG from 'upng-js';
import { createServer } from 'vite';
import { CARD_TIERS } from '../../shared/catalog-tiers';
import { legacyObjectItems } from '../../shared/object-library-categories';
import type { StudioPage, ThemeKey } from '../../studios/page';
import type {} from '../../studios/runtime/clutter';
import { findChromium } from '../chromium';
import { photographDeck } from './cards';
import { cutOut } from './cut-out';
import { isPainted } from './painted';
import { photographPiece } from './pieces';
import { photographRoom, ROOMS } from './rooms';

// Photographs what the studio pages show for the choices of the application, the ten tables, the decks of the five
// tiers and the furniture of the natural room: all of them, or those whose name contains an argument. Each stands alone
// on a transparent ground; a whole room is a picture from inside, and the ready-made ones are shown furnished.
//   npm run photograph:studios signature-zen

const FOLDER = 'public/studios/previews';
const COLLECTIONS = ['interactive', 'signature'];
const THEMES: ThemeKey[] = ['casino', 'tavern', 'cyber', 'zen', 'occult'];

const PIECES = legacyObjectItems().filter(({ thumbnail }) =>
  thumbnail?.startsWith('studios/previews/items/'),
);

const DECKS = 'public/studios/cards/previews';

const wanted = process.argv.slice(2);
const isWanted = (name: string) => !wanted.length || wanted.some((part) => name.includes(part));
const names = COLLECTIONS.flatMap((collection) => THEMES.map((theme) => ({ collection, theme }))).filter(
  ({ collection, theme }) => isWanted(`${collection}-${theme}`),
);

/** Runs in the page. */
async function photograph(theme: ThemeKey): Promise<string> {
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

  return window.cutOut(renderer, scene, camera);
}

async function open(page: Page, port: number, collection: string, theme: ThemeKey) {
  page.on('pageerror', (error) => console.error(collection, theme, error));
  // Only the frames that are asked for are drawn: without a graphics card each takes seconds. And nothing happens after
  // a while: dealt cards would set the tables' props in motion.
  await page.addInitScript(`{
    requestAnimationFrame = () => 0;
    const soon = setTimeout;
    setTimeout = (run, wait) => (wait ? 0 : soon(run));
  }`);
  await page.goto(`http://127.0.0.1:${port}/studios/${collection}.html?theme=${theme}`);
  await page.waitForFunction((key) => Boolean((window as unknown as StudioPage).tableModels?.[key]), theme, {
    polling: 200,
  });
  await page.waitForFunction(isPainted, null, { polling: 200 });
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

async function newPage(): Promise<Page> {
  const page = await browser.newPage({ viewport: { width: 320, height: 240 } });
  await page.addInitScript(`globalThis.__name = (f) => f; globalThis.cutOut = ${cutOut}`);
  return page;
}

try {
  await mkdir(`${FOLDER}/items`, { recursive: true });
  await mkdir(DECKS, { recursive: true });
  for (const { collection, theme } of names) {
    const page = await newPage();
    await open(page, port, collection, theme);
    const picture = await page.evaluate(photograph, theme);
    await writeFile(`${FOLDER}/${collection}-${theme}.png`, pack(Buffer.from(picture, 'base64')));
    await page.close();
  }
  const page = await newPage();
  for (const { id } of CARD_TIERS.filter((tier) => isWanted(tier.id))) {
    const picture = await photographDeck(page, `http://127.0.0.1:${port}`, id);
    await writeFile(`${DECKS}/${id}.png`, pack(Buffer.from(picture, 'base64')));
  }
  for (const piece of PIECES.filter(({ thumbnail }) => isWanted(thumbnail!))) {
    const picture = await photographPiece(page, `http://127.0.0.1:${port}`, piece);
    await writeFile(`public/${piece.thumbnail}`, pack(Buffer.from(picture, 'base64')));
  }
  for (const name of ROOMS.keys()) {
    const file = `${FOLDER}/interior-${name}.png`;
    if (isWanted(file))
      await writeFile(file, pack(await photographRoom(page, `http://127.0.0.1:${port}`, name)));
  }
} finally {
  await browser.close();
  await server.close();
}
