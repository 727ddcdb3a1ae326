import type { Page } from '@playwright/test';
import type { StudioPage } from '../studios/page';
import { findChromium } from '../tools/chromium';
import { isPainted } from '../tools/studios/painted';
import { expect, test } from './game-server';

// Without a graphics card a frame takes a second: the pages are small here and draw only what the test asks for.
test.use({
  viewport: { width: 1024, height: 640 },
  launchOptions: {
    executablePath: findChromium(),
    args: ['--use-angle=swiftshader', '--enable-unsafe-swiftshader', '--ignore-gpu-blocklist'],
  },
});

async function openStudio(page: Page, name: string) {
  const faults: string[] = [];
  page.on('pageerror', (error) => faults.push(error.message));
  await page.addInitScript('requestAnimationFrame = () => 0');
  await page.goto(`/studios/${name}.html`);
  await expect
    .poll(() => page.evaluate(() => Boolean((window as unknown as StudioPage).targetLightState)))
    .toBe(true);
  await page.evaluate(() => {
    const { renderer, composer } = window as unknown as StudioPage;
    renderer!.setSize(160, 100);
    composer?.setSize(160, 100);
  });
  return faults;
}

/** Draws a frame and waits until it is there: unfinished ones would pile up and keep the page from answering. */
const draw = (page: Page) =>
  page.evaluate(() => {
    const { animate, renderer } = window as unknown as StudioPage;
    animate();
    const gl = renderer!.getContext();
    gl.readPixels(0, 0, 1, 1, gl.RGBA, gl.UNSIGNED_BYTE, new Uint8Array(4));
  });

test('the furnished tables: cards are dealt, turned and gathered, and tables come and go without a trace', async ({
  page,
}) => {
  const faults = await openStudio(page, 'interactive');
  const counter = page.locator('#cards-counter');
  await expect(counter).toHaveText('3/5');
  for (const count of ['4/5', '5/5', '1/5']) {
    await page.getByRole('button', { name: 'Distribuer une Carte' }).click();
    await expect(counter).toHaveText(count);
  }

  const showAll = async () => {
    for (const theme of ['Taverne', 'Cyber', 'Zen', 'Occulte', 'Casino']) {
      await page.getByRole('navigation', { name: 'Tables' }).getByRole('button', { name: theme }).click();
      await expect(page.locator('#header-title')).toContainText(theme.toUpperCase().slice(0, 4));
      await expect.poll(() => page.evaluate(isPainted)).toBe(true);
      await draw(page);
    }
    return page.evaluate(() => ({ ...(window as unknown as StudioPage).renderer!.info.memory }));
  };
  const held = await showAll();
  expect(await showAll()).toEqual(held);
  expect(faults).toEqual([]);
});

test('the bare tables: the glow is added to the picture and changes nothing else of it', async ({ page }) => {
  const faults = await openStudio(page, 'signature');
  await page.getByRole('button', { name: 'Voir les 5 Tables' }).click();
  await draw(page);
  // Painted twice by tone curve or colour space, the picture would jump whenever the glow is set aside.
  const apart = await page.evaluate(() => {
    const { renderer, composer, bloomPass, scene, camera } = window as unknown as StudioPage;
    const gl = renderer!.getContext();
    bloomPass!.strength = 0;
    const [glowing, plain] = [() => composer!.render(), () => renderer!.render(scene, camera)].map(
      (render) => {
        render();
        const pixels = new Uint8Array(160 * 100 * 4);
        gl.readPixels(0, 0, 160, 100, gl.RGBA, gl.UNSIGNED_BYTE, pixels);
        return pixels;
      },
    );
    return plain!.filter((value, at) => Math.abs(value - glowing![at]!) > 4).length / plain!.length;
  });
  // The two ways smooth the edges of thin lines a little differently.
  expect(apart).toBeLessThan(0.04);
  expect(faults).toEqual([]);
});
