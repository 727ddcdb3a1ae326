/*
 * Checks the page that sets a 3D model beside its source picture, with and without graphics, and
 * then the functions that dye parts of a model. The first two tests read the review page itself.
 * The third starts a Vite server, opens a page on it, imports the dyeing modules there, and
 * compares pixels read back from a small painted sheet with colours worked out in the test.
 */
import type { Page } from '@playwright/test';
import { createServer } from 'vite';
import { findChromium } from '../tools/chromium';
import { expect, test } from './game-server';
import { withoutGraphics } from './no-graphics';

test.use({
  viewport: { width: 640, height: 480 },
  launchOptions: {
    executablePath: findChromium(),
    args: ['--use-angle=swiftshader', '--enable-unsafe-swiftshader', '--ignore-gpu-blocklist'],
  },
});

const MISSING = 'Le fichier GLB de ce modèle n’est pas encore disponible. Aucune image plate ne le remplace.';

/** How many tones the 3D picture has; an empty one has a single tone. */
async function tonesOf(page: Page) {
  const picture = (await page.locator('#stage canvas').screenshot()).toString('base64');
  return page.evaluate(async (source) => {
    const image = new Image();
    image.src = `data:image/png;base64,${source}`;
    await image.decode();
    const canvas = document.createElement('canvas');
    canvas.width = canvas.height = 40;
    const ink = canvas.getContext('2d')!;
    ink.drawImage(image, 0, 0, 40, 40);
    // Of the 40 by 40 copy the middle 24 by 24 is read, so what lies at the rim is left out. Four
    // bytes seen as one 32-bit number make a pixel one value in the set: a plain picture gives 1,
    // and 576 is the most there can be.
    return new Set(new Uint32Array(ink.getImageData(8, 8, 24, 24).data.buffer)).size;
  }, picture);
}

test('a model is compared with the picture it was made from', async ({ page }) => {
  await page.goto('/model-review.html?model=chair-club');
  await expect(page.getByRole('status')).toContainText('Version de travail');
  const source = page.getByAltText('Image originale : Fauteuil Club');
  await expect(source).toHaveJSProperty('complete', true);
  // An image that failed to load is complete as well, but its natural width is 0.
  expect(await source.evaluate((image: HTMLImageElement) => image.naturalWidth)).toBeGreaterThan(100);
  const { meshes, triangles, dimensions } = JSON.parse(await page.locator('#facts').innerText());
  expect(meshes).toBeGreaterThan(1);
  expect(triangles).toBeGreaterThan(1000);
  // One decimal means a difference below 0.05, so 1.32 passes and 1.42 does not.
  expect(dimensions[1]).toBeCloseTo(1.36, 1);
  for (const angle of ['Face', 'Dessus']) {
    await page.getByRole('button', { name: angle }).click();
    await expect.poll(() => tonesOf(page)).toBeGreaterThan(20);
  }

  // A trial that was not kept: its picture is there, its model is not.
  await page.getByLabel('Modèle à examiner').selectOption('Pimlo Royal');
  await page.getByRole('button', { name: 'Afficher' }).click();
  await expect(page.getByRole('status')).toHaveText(MISSING);
  await expect(page.getByAltText('Image originale : Pimlo Royal')).toBeVisible();
  await page.goto('/model-review.html?model=chair-lost');
  await expect(page.locator('#facts')).toHaveText('Ce modèle n’est pas encore disponible pour comparaison.');
});

test('without graphics the comparison says what is missing', async ({ page }) => {
  await withoutGraphics(page);
  await page.goto('/model-review.html?model=chair-club');
  await expect(page.getByRole('status')).toContainText('Ce navigateur n’affiche pas la 3D');
  await expect(page.getByAltText('Image originale : Fauteuil Club')).toBeVisible();
});

test('felt and bow are dyed, and nothing else', async ({ page }) => {
  // Port 0 takes a free port, so parallel runs don't collide. The address is known after listen.
  const server = await createServer({ server: { port: 0, hmr: false }, logLevel: 'error' });
  await server.listen();
  await page.goto(`${server.resolvedUrls!.local[0]}tests/pages/frame.html`);
  const seen = await page.evaluate(async () => {
    const load = (path: string) => import(path);
    const THREE = await load('/older/node_modules/three/build/three.module.js');
    const { tintReferenceFelt } = await load('/older/room3d/reference-models.ts');
    const { dressPimlo } = await load('/older/room3d/dress-pimlo.ts');
    const renderer = new THREE.WebGLRenderer({ preserveDrawingBuffer: true });
    // Linear output leaves the colours as they were put in: 0.5 comes back as 0.5, give or take
    // the rounding to a byte.
    renderer.outputColorSpace = THREE.LinearSRGBColorSpace;
    renderer.setSize(10, 10);
    const camera = new THREE.OrthographicCamera(-0.5, 0.5, 0.5, -0.5, -1, 1);
    const gl = renderer.getContext();
    /** The colour at a height (from 0 to 1) of a painted sheet. */
    const look = (rgb: number[], height: number, dye: (sheet: object) => void) => {
      const paint = new THREE.MeshBasicMaterial({ color: new THREE.Color().setRGB(...rgb) });
      const sheet = new THREE.Mesh(new THREE.PlaneGeometry(1, 1), paint);
      dye(sheet);
      renderer.render(new THREE.Scene().add(sheet), camera);
      const pixel = new Uint8Array(4);
      // WebGL counts rows from the bottom: height 0.5 reads row 5 of 10 and 0.1 reads row 1. A
      // height of 1 would fall outside the picture.
      gl.readPixels(5, Math.floor(height * 10), 1, 1, gl.RGBA, gl.UNSIGNED_BYTE, pixel);
      return Array.from(pixel.subarray(0, 3), (part) => part / 255);
    };
    const green = [0.2, 0.5, 0.2];
    // Green leads by 0.01 here, and the test expects that to be too little for the dye to take.
    const wood = [0.5, 0.51, 0.5];
    const felt = (colour: string) => (sheet: object) => tintReferenceFelt(sheet, colour);
    const mint = (sheet: object) => dressPimlo(sheet, 'mascot-mint');
    return {
      red: look(green, 0.5, felt('#ff0000')),
      black: look(green, 0.5, felt('#000000')),
      wood: look(wood, 0.5, felt('#ff0000')),
      bow: look(green, 0.5, mint),
      shoe: look(green, 0.1, mint),
      classic: look(green, 0.5, (sheet) => dressPimlo(sheet, 'mascot-classic')),
    };
  });
  await server.close();
  const near = (colour: number[]) => colour.map((part) => expect.closeTo(part, 1));
  // The brightness of the green sheet: 0.0425 + 0.3576 + 0.0144, about 0.415. Times 1.9 it scales
  // the mint to about 0.36, 0.61 and 0.51, each allowed to differ by less than 0.05.
  const shade = 0.2126 * 0.2 + 0.7152 * 0.5 + 0.0722 * 0.2;
  expect(seen).toEqual({
    red: near([1, 0, 0]),
    black: near([0, 0, 0]),
    wood: near([0.5, 0.51, 0.5]),
    bow: near([0.46, 0.78, 0.65].map((part) => part * shade * 1.9)),
    shoe: near([0.2, 0.5, 0.2]),
    classic: near([0.2, 0.5, 0.2]),
  });
});
