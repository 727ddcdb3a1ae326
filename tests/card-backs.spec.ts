import type { Page } from '@playwright/test';
import { normalizeSalon } from '../shared/salon';
import { asReturningPlayer, expect, test } from './game-server';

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
