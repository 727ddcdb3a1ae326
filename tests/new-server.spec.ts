/*
 * Checks in a browser who hears about the move to a new server. The first test follows one dialog
 * through being put off, a reload, being refused and a running game. The second answers two
 * foreign origins by routing, embeds the status page in both and compares what each one hears by
 * message. Its routes belong to the context, so they hold for both tabs, and they must stand
 * before a tab navigates there.
 */
import type { Page } from '@playwright/test';
import { KORVANE_SERVER, KORVANE_SITE } from '../shared/official-origins';
import { asReturningPlayer, expect, test } from './game-server';

const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click();
const go = (page: Page, route: string) =>
  page.evaluate((detail) => dispatchEvent(new CustomEvent('korvane-extra-route', { detail })), route);

/** Every second the page asks whether somebody may be told; here it asks at once, and has its answer. */
const askNow = async (page: Page) => {
  await page.waitForFunction(() => window.kvDismissMigrationNotice);
  await page.evaluate(() => dispatchEvent(new CustomEvent('korvane-profile-persisted')));
};

test('players of the former server are told about the new one, in quiet moments and until they say no', async ({
  page,
}) => {
  await asReturningPlayer(page);
  await page.addInitScript(() => {
    const marker = { schema: 1, phase: 'complete', choice: '', origin: 'existing', at: Date.now() };
    localStorage.setItem('korvane.onboarding.v1', JSON.stringify(marker));
  });
  const notice = page.getByRole('dialog', { name: 'Korvane a changé de serveur' });
  await page.goto('/');
  await press(page, 'Créer mon nouveau compte');
  await expect(page.getByRole('heading', { name: 'Créez votre compte' })).toBeVisible();
  await go(page, 'home');
  await expect(notice).toBeVisible();
  // Escape puts the notice off for this load alone. The check for a hidden notice could pass
  // before the page had asked again, so askNow comes first; the reload below then brings the
  // notice back.
  await page.keyboard.press('Escape');
  await askNow(page);
  await expect(notice).toBeHidden();

  await page.reload();
  await expect(notice).toBeVisible();
  await press(page, 'Fermer cet avis');
  await go(page, 'setup');
  await press(page, 'Lancer la partie');
  await expect(page.locator('.hand-card').first()).toBeVisible();
  await page.reload();
  await expect(page.locator('.hand-card').first()).toBeVisible();
  await askNow(page);
  await expect(notice, 'nobody is disturbed at the table').toBeHidden();
});

test('the public site learns whether the player has moved, and no other page does', async ({
  context,
  page,
  game,
}) => {
  await context.route(`${KORVANE_SERVER}/**`, async (route) => {
    const file = await fetch(new URL(new URL(route.request().url()).pathname, game.url));
    // fetch has already unpacked the body, so the header that names its compression must go, or
    // the browser would try to unpack plain bytes.
    const { 'content-encoding': _, ...headers } = Object.fromEntries(file.headers);
    await route.fulfill({ headers, body: Buffer.from(await file.arrayBuffer()) });
  });
  const embedding = `<script>
    const heard = [];
    addEventListener('message', ({ data }) => heard.push([data.requestId, data.complete, data.inGame]));
    </script><iframe src="${KORVANE_SERVER}/migration-status.html"></iframe>`;
  const stranger = 'https://autre.example';
  for (const site of [KORVANE_SITE, stranger])
    await context.route(`${site}/**`, (route) =>
      route.fulfill({ contentType: 'text/html', body: embedding }),
    );
  const ask = (asking: Page, requestId: string) =>
    asking.evaluate(
      ([id, origin]) => {
        const request = { source: 'korvane-migration-site', type: 'request', requestId: id };
        document.querySelector('iframe')!.contentWindow!.postMessage(request, origin);
      },
      [requestId, KORVANE_SERVER] as const,
    );
  const heard = (asking: Page) => asking.evaluate('heard');

  await page.goto(`${KORVANE_SITE}/`);
  // This name gets no answer: the list below holds 'first' alone, though this was asked before it.
  await ask(page, 'not a name');
  await ask(page, 'first');
  await expect.poll(() => heard(page)).toEqual([['first', false, false]]);
  const player = await context.newPage();
  await player.goto(`${KORVANE_SERVER}/migration-status.html`);
  // Nobody asks again here. Writing the marker in another tab is enough for the frame to answer a
  // second time under the last request, now with true.
  await player.evaluate((origin) => {
    const marker = { schema: 1, completed: { [origin]: { at: 5 } } };
    localStorage.setItem('korvane.server-migration.v1', JSON.stringify(marker));
  }, KORVANE_SERVER);
  await expect
    .poll(() => heard(page))
    .toEqual([
      ['first', false, false],
      ['first', true, false],
    ]);

  await player.goto(`${stranger}/`);
  await ask(player, 'first');
  // An answer that must not come can't be polled for, since an empty list would pass at once; half
  // a second is left for it.
  await player.waitForTimeout(500);
  expect(await heard(player)).toEqual([]);
});
