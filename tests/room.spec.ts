/*
 * Drags furniture and turns the view in a 3D room drawn by Chromium, then reads the page's own
 * state to see what came of it. A Vite server started before the tests serves the page. Each test
 * opens it through `open`, which waits until the room is marked ready, since a click before that
 * would meet no room. Points of the room become mouse positions through `onScreen`, and `salon`
 * fetches a copy of the state, so it must be called again after each action.
 */
import { expect, type Page, test } from '@playwright/test';
import * as THREE from 'three';
import { createServer, type ViteDevServer } from 'vite';
import type { State } from '../app/core/state';
import { findChromium } from '../tools/chromium';

test.use({
  viewport: { width: 640, height: 420 },
  // The camera would swing out for many frames, which the processor draws here.
  contextOptions: { reducedMotion: 'reduce' },
  launchOptions: {
    executablePath: findChromium(),
    args: ['--use-angle=swiftshader', '--enable-unsafe-swiftshader', '--ignore-gpu-blocklist'],
  },
});

let server: ViteDevServer;
test.beforeAll(async () => {
  // Port 0 lets the system pick a free port, so the address is known after `listen` and `open`
  // reads it from `resolvedUrls`.
  server = await createServer({ server: { port: 0, host: '127.0.0.1', hmr: false }, logLevel: 'error' });
  await server.listen();
});
test.afterAll(() => server.close());

/** What the page lends to the tests. */
type Shown = Window & { state: State; render(): Promise<void> };

async function open(page: Page, query: string) {
  await page.goto(`${server.resolvedUrls!.local[0]}tests/pages/room.html?graphics=economy&${query}`);
  await expect(page.locator('[data-room3d]')).toHaveAttribute('data-ready', 'true', { timeout: 60_000 });
}
const salon = (page: Page) => page.evaluate(() => (window as unknown as Shown).state.salon);

/** Where the page shows a point of the floor, looked at as the salon opens. */
async function onScreen(page: Page, x: number, y: number, z: number) {
  const box = (await page.locator('canvas').boundingBox())!;
  // The same view as the page's opening one has to be rebuilt here; once the camera has turned,
  // these positions no longer fit.
  const camera = new THREE.PerspectiveCamera(43, box.width / box.height, 0.1, 80);
  camera.position.set(5.5, 4.3, 6.4);
  camera.lookAt(0, 0.8, 0);
  camera.updateMatrixWorld();
  const seen = new THREE.Vector3(x, y, z).project(camera);
  // Projection gives -1 to 1 with y pointing up, while the page counts pixels downwards. In a
  // canvas 640 wide and 420 high, (0.5, 0.5) lies 480 from its left edge and 105 from its top.
  return [box.x + ((seen.x + 1) * box.width) / 2, box.y + ((1 - seen.y) * box.height) / 2] as const;
}

test('a chair goes where it is dragged, and the salon is found again as it was left', async ({ page }) => {
  await open(page, 'mode=salon');
  await page.getByRole('button', { name: 'Déplacer les meubles' }).click();
  await expect(page.getByLabel('Salon 3D : glissez le meuble')).toBeVisible();

  // By the seat, half a metre above the floor: the chair follows the pointer over the floor below it.
  await page.mouse.move(...(await onScreen(page, 0, 0.5, 1.82)));
  await page.mouse.down();
  await page.mouse.move(...(await onScreen(page, -1.5, 0.5, 3.2)), { steps: 3 });
  await page.mouse.up();
  const moved = (await salon(page)).positions3d['seat-0']!;
  // With 0 digits the result may be off by less than 0.5, so x may lie between -2 and -1.
  expect(moved.x).toBeCloseTo(-1.5, 0);
  expect(moved.z).toBeCloseTo(3.2, 0);

  await page.getByRole('button', { name: 'Déplacer les meubles' }).click();
  await page.getByLabel('Salon 3D : glissez pour tourner').press('ArrowLeft');
  expect((await salon(page)).camera3d!.position[0]).toBeLessThan(5);
  await page.getByRole('button', { name: 'Dessus' }).click();
  const { camera3d } = await salon(page);
  expect(camera3d!.position[1]).toBeGreaterThan(9);

  await open(page, 'mode=salon');
  expect(await salon(page)).toMatchObject({ positions3d: { 'seat-0': moved }, camera3d });
});

test('every player of a game has a name on the table, however the window is turned', async ({ page }) => {
  await open(page, 'mode=game&players=13');
  const canvas = await page.locator('canvas').elementHandle();
  const names = page.locator('.table-arena [data-player]');
  const firstBelowTable = async () => {
    await expect(names).toHaveCount(13);
    const arena = (await page.locator('.table-arena').boundingBox())!;
    const boxes = await Promise.all((await names.all()).map((name) => name.boundingBox()));
    for (const box of boxes) {
      expect(box!.x).toBeGreaterThanOrEqual(arena.x);
      expect(box!.x + box!.width).toBeLessThanOrEqual(arena.x + arena.width + 1);
    }
    const heights = boxes.map((box) => box!.y);
    return heights[0] === Math.max(...heights);
  };
  await expect.poll(firstBelowTable).toBe(true);
  await page.setViewportSize({ width: 400, height: 760 });
  await expect.poll(firstBelowTable).toBe(true);

  // Another drawing of the page takes the same room along.
  await page.evaluate(() => (window as unknown as Shown).render());
  // The handle was taken before the drawing, so this compares the very same element, not just
  // another canvas that looks alike.
  expect(await canvas!.evaluate((old) => old === document.querySelector('[data-ready] canvas'))).toBe(true);
});
