/*
 * Runs the built pages in a browser made older than it is: script features are deleted before the
 * page's code starts, and style features are spoiled in the stylesheets on their way. A long walk
 * then visits the table, many routes, the login form and a room at two window sizes, collecting
 * page errors to the end. What deletion can't imitate, syntax above all, is searched for in the
 * built scripts instead. The preparation must come before the first goto, as it has no effect on a
 * page already loaded.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Page } from '@playwright/test';
import { localGame } from '../shared/game/fixtures';
import { asReturningPlayer, expect, test } from './game-server';

/** Takes away what browsers learned after the summer of 2022, in scripts and in styles. */
async function asInSummer2022(page: Page): Promise<void> {
  await page.addInitScript(() => {
    // A name must be deleted where it is defined. The shared prototypes of typed arrays and of
    // iterators are reached by climbing from a known object, one step up for the first and two for
    // the second.
    const newer: [owner: object | undefined, ...names: string[]][] = [
      [URL, 'canParse', 'parse'],
      [URLSearchParams.prototype, 'size'],
      [AbortSignal, 'timeout', 'any'],
      [Response, 'json'],
      [Promise, 'withResolvers', 'try'],
      [Object, 'groupBy'],
      [Map, 'groupBy'],
      [Array, 'fromAsync'],
      [Array.prototype, 'toSorted', 'toReversed', 'toSpliced', 'with'],
      [Object.getPrototypeOf(Uint8Array.prototype), 'toSorted', 'toReversed', 'with'],
      [Set.prototype, 'union', 'difference', 'intersection', 'isSubsetOf', 'isSupersetOf'],
      [Object.getPrototypeOf(Object.getPrototypeOf([].values())), 'map', 'filter', 'toArray', 'some', 'find'],
      [String.prototype, 'isWellFormed', 'toWellFormed'],
      [Element.prototype, 'checkVisibility', 'getHTML', 'setHTMLUnsafe'],
      [Element.prototype, 'ariaBusy', 'ariaExpanded', 'ariaHidden', 'ariaInvalid', 'ariaLabel'],
      [Element.prototype, 'ariaPressed', 'ariaSelected'],
      [HTMLElement.prototype, 'showPopover', 'hidePopover', 'togglePopover'],
      [HTMLInputElement.prototype, 'showPicker'],
      [HTMLFormElement.prototype, 'requestSubmit'],
      [CanvasRenderingContext2D.prototype, 'roundRect'],
      [Document.prototype, 'adoptedStyleSheets', 'startViewTransition'],
      [Navigator.prototype, 'userActivation'],
      [Screen.prototype, 'orientation'],
      [
        window,
        'requestIdleCallback',
        'cancelIdleCallback',
        'scheduler',
        'navigation',
        'OffscreenCanvas',
        'CompressionStream',
        'DecompressionStream',
      ],
    ];
    for (const [owner, ...names] of newer)
      for (const name of names) if (owner) delete (owner as Record<string, unknown>)[name];
  });
  await page.route('**/*.css', (route) => {
    const file = join(process.env.KORVANE_TEST_PAGES!, new URL(route.request().url()).pathname);
    // Each match becomes a word no browser knows: 100dvh turns into 100unknown, so the declaration
    // is dropped and an earlier fallback counts; :has( turns into :unknown(, an invalid selector
    // that voids its rule.
    const body = readFileSync(file, 'utf8').replace(
      /(?<=\d)(cq(?=[wh])|dvh)|color-mix(?=\()|(?<=:)has(?=\()|(?<=overflow: ?)clip|(?<=@)container|container(?=-type)/g,
      'unknown',
    );
    return route.fulfill({ body, contentType: 'text/css' });
  });
}

for (const [width, height] of [
  [390, 844],
  [1280, 800],
] as const) {
  test(`a browser of 2022 shows every screen and plays, ${width} × ${height}`, async ({ page }) => {
    test.slow();
    const errors: string[] = [];
    // An exception on any screen is kept here and compared only at the end, after the whole walk.
    page.on('pageerror', (error) => errors.push(String(error)));
    await page.setViewportSize({ width, height });
    await asInSummer2022(page);
    await page.goto('/');
    for (const name of ['Continuer en invité', 'Plus tard', 'Un duel', 'Lancer la partie'])
      await page.getByRole('button', { name }).click();
    const cards = page.locator('.hand-card');
    await expect(cards).toHaveCount(4);
    const { width: card } = (await cards.first().boundingBox())!;
    expect(card, 'cards keep their size where rows can’t be measured').toBeGreaterThan(70);
    const table = (await page.locator('.game-table').boundingBox())!;
    expect(table.height, 'the table fills the window').toBe(height);
    await page.getByRole('button', { name: 'Piocher une carte', exact: true }).click();
    await expect(cards).toHaveCount(5);
    await page.getByRole('button', { name: 'Quitter' }).first().click();
    await page.getByRole('button', { name: 'Confirmer mon abandon' }).click();
    const routes =
      'rules online tutorial practice salon shop inventory account notifications help legal history';
    for (const route of `${routes} settings profile about friends updates devices`.split(' ')) {
      await page.evaluate((name) => void (location.hash = name), route);
      // The hash changes at once but the page may follow later; without this wait the checks could
      // see the former route.
      await expect(page.locator('body')).toHaveAttribute('data-route', route);
      const heading = page.getByRole('heading', { level: 1 });
      await expect(heading).toBeInViewport();
      await expect(page.locator('main [aria-busy="true"]')).toHaveCount(0);
      // Nothing lies over it.
      await heading.click({ trial: true });
      // Content that sticks out to the side would raise scrollWidth above the width of the window.
      const pageWidth = await page.evaluate(() => document.documentElement.scrollWidth);
      expect(pageWidth, `${route} doesn’t move sideways`).toBe(width);
      if (route !== 'salon') continue;
      const view = (await page.locator('.universe-view-area').boundingBox())!;
      const tools = (await page.locator('.universe-panel').boundingBox())!;
      // Beside or above is enough. On the phone a view as wide as the window, 390 from 0, can only
      // pass by ending above the tools.
      const isFree = view.x + view.width <= tools.x || view.y + view.height <= tools.y;
      expect(isFree, 'the tools stand beside the salon').toBe(true);
    }

    await page.goto('/?account=login');
    // A form that is drawn anew hides the password again.
    await expect(async () => {
      // Press and look are repeated as a pair; the 2-second limits let a round that met a redraw
      // fail soon and start again.
      await page.getByRole('button', { name: 'Afficher le mot de passe' }).click({ timeout: 2000 });
      await expect(page.getByRole('button', { name: 'Masquer le mot de passe' })).toBeVisible({
        timeout: 2000,
      });
    }).toPass();

    await page.evaluate(() => void (location.hash = 'online'));
    for (const name of ['Créer ou rejoindre', 'Créer mon salon'])
      await page.getByRole('button', { name }).click();
    await expect(page.locator('.room-code')).toBeVisible();
    await page.evaluate(() => void (location.hash = 'home'));
    // The room goes on after its page is left: its voice bar is still there on the home page.
    await expect(page.locator('#voice-dock').getByRole('button', { name: 'Conversation' })).toBeVisible();
    // The bar of the room's voices leaves the way to the other pages free.
    await page.getByRole('navigation').getByRole('button', { name: 'Boutique' }).click();
    await expect(page.getByRole('heading', { name: 'La boutique' })).toBeVisible();
    expect(errors).toEqual([]);
  });
}

test('no script holds what older browsers can’t read, or don’t have', () => {
  const folder = join(process.env.KORVANE_TEST_PAGES!, 'bundle');
  // A regular expression literal that the browser can't parse stops the whole script from running,
  // which no deletion above would show. Named groups such as (?<year> pass, since only = or !
  // after (?< counts.
  const unreadable = readdirSync(folder).filter(
    (name) =>
      name.endsWith('.js') &&
      /\(\?<[=!]|:has\(|\.(requestSubmit|roundRect)\(/.test(readFileSync(join(folder, name), 'utf8')),
  );
  expect(unreadable).toEqual([]);
});

test('a browser that is too old says so', async ({ page }) => {
  await page.addInitScript(() => {
    Reflect.deleteProperty(window, 'structuredClone');
  });
  await page.goto('/');
  await expect(page.getByText(/navigateur est trop ancien.*iOS.15\.6/)).toBeVisible();
});

test('a browser of 2022 shows the result of nine players below the table’s tools', async ({ page }) => {
  // Gives you, then P2 up to P9; all but P9 have finished.
  const ids = Array.from({ length: 9 }, (_, index) => (index ? `P${index + 1}` : 'you'));
  const end = { finishedIds: ids.slice(0, -1), loserId: 'P9', eliminatedIds: ['P9'] };
  const offline = localGame({ hands: ids.map(() => ''), phase: 'roundOver', ...end });
  await page.setViewportSize({ width: 375, height: 553 });
  await asInSummer2022(page);
  await asReturningPlayer(page, { offline, offlineId: 'result' });
  await page.goto('/#game');
  await expect(page.locator('.place-name')).toHaveCount(9);
  // A trial click checks that the button could be hit and presses nothing, so the tools stay as
  // they were. all() doesn't wait, hence the count of names before it.
  for (const tool of await page.locator('.table-top button:visible').all()) await tool.click({ trial: true });
});
