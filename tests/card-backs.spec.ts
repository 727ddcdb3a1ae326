import type { Page } from '@playwright/test';
import { normalizeSalon } from '../shared/salon';
import { findChromium } from '../tools/chromium';
import { asReturningPlayer, expect, test } from './game-server';

test.use({
  launchOptions: {
    executablePath: findChromium(),
    args: ['--host-resolver-rules=MAP korvane.test 127.0.0.1'],
  },
});

/** The size in which the picture on the bank was drawn. */
const printedBack = (page: Page) =>
  page.evaluate(async () => {
    const image = getComputedStyle(document.documentElement).getPropertyValue('--card-back-image');
    const address = /url\("?(blob:[^")]+)/.exec(image)?.[1];
    if (!address || document.body.dataset.printedBack !== 'true') return 'plain';
    const { width, height } = await createImageBitmap(await (await fetch(address)).blob());
    return `${width} × ${height}`;
  });

test('a card back of the library is drawn once and stays without the game server', async ({ page }) => {
  await asReturningPlayer(page, { salon: { ...normalizeSalon({}), cardBack: 'atelier-cards-04' } });
  await page.goto('/#setup');
  await page.getByRole('button', { name: 'Lancer la partie' }).click();
  await expect.poll(() => printedBack(page), { timeout: 30_000 }).toMatch(/\d+ × \d+/);
  const drawn = await printedBack(page);

  await page.route('**/v1/**', (route) => route.abort());
  await page.reload();
  await expect.poll(() => printedBack(page)).toBe(drawn);
});

test('friends in the same house, without a secure connection, see it too', async ({ page, game }) => {
  await asReturningPlayer(page, { salon: { ...normalizeSalon({}), cardBack: 'atelier-cards-04' } });
  await page.goto(`${game.url.replace('127.0.0.1', 'korvane.test')}#setup`);
  expect(await page.evaluate(() => isSecureContext)).toBe(false);
  await page.getByRole('button', { name: 'Lancer la partie' }).click();
  await expect.poll(() => printedBack(page), { timeout: 30_000 }).toMatch(/\d+ × \d+/);
});
