/*
 * Follows a card back chosen from the library until it is drawn on the table, and checks that play
 * goes on when it cannot be had. The tests store a salon with `atelier-cards-04`, open a table
 * and, where the picture should appear, poll `printedBack` until it reports a size instead of
 * `plain`. The last group spoils the download in one of three ways and then draws a card.
 */
import type { Page, Route } from '@playwright/test';
import type { Settings } from '../shared/protocol/settings';
import { normalizeSalon } from '../shared/salon';
import { findChromium } from '../tools/chromium';
import { asReturningPlayer, expect, test } from './game-server';
import { hand, tableInPlay } from './table-play';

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
    // Takes the address out of the CSS value: `url("blob:abc")` gives `blob:abc`. A value without
    // a blob address gives no match and counts as `plain`.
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

  // Only requests under `/v1/` are cut off, so the reload still gets the page itself while the
  // library stays out of reach.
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

const FAULTS: Record<string, (route: Route) => unknown> = {
  'is missing': (route) => route.fulfill({ status: 404, body: '{}' }),
  'comes by half': async (route) => {
    const response = await route.fetch();
    const body = await response.body();
    // Status and headers come from the real answer and only the body is cut; `subarray` drops the
    // fraction, so 5 bytes become 2.
    await route.fulfill({ response, body: body.subarray(0, body.length / 2) });
  },
  'never comes': () => {},
};

for (const [fault, answer] of Object.entries(FAULTS)) {
  test(`the game goes on with the classic back when the chosen one ${fault}`, async ({ page }) => {
    await page.route('**/v1/object-library/resources/**', answer);
    const salon = { ...normalizeSalon({}), cardBack: 'atelier-cards-04' };
    await asReturningPlayer(page, { ...tableInPlay(), salon, settings: { motion: false } as Settings });
    await page.goto('/#game');
    await expect(page.locator('.table-preparation')).toHaveCount(0);
    // A request left open neither fails nor ends, so no toast is demanded for it; the table has to
    // be ready all the same.
    if (fault !== 'never comes') await expect(page.locator('.toast')).toContainText('Le dos classique');

    const cards = (await hand(page)).length;
    await page.locator('.hand-actions').getByRole('button', { name: 'Piocher une carte' }).click();
    await expect.poll(async () => (await hand(page)).length).toBeGreaterThan(cards);
    await expect(page.locator('.table-preparation')).toHaveCount(0);
  });
}
