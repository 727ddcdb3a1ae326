/*
 * Checks that what lies on the table agrees with the cards in the air, during a deal, a move, a
 * turn of the phone, a pause and a redraw. `table` stores an offline game, `isDealt` waits for a
 * point in the deal, and `watch` keeps a record in `window.seen` that the tests read afterwards.
 * Watching and waiting run inside the page, since states that last a few frames would slip by
 * between two calls from the test. Observers are therefore set up before the action they observe.
 */
import type { Locator, Page } from '@playwright/test';
import type { SavedState } from '../app/core/state';
import { createBotRoster } from '../shared/bots';
import { createGame } from '../shared/game';
import type { Settings } from '../shared/protocol/settings';
import { asReturningPlayer, expect, test } from './game-server';

/** Four players; the round has begun when `begun`, and is dealt otherwise. */
function table(begun: boolean): Partial<SavedState> {
  const players = [{ id: 'you', name: 'Awa' }, ...createBotRoster(3)];
  // The fixed seed deals the same cards in each run, and the turn is given to `you` so that the
  // test can play first.
  const game = { ...createGame({ players, seed: 7 }), currentPlayerId: 'you' };
  if (begun) game.events.push({ id: 2, kind: 'skip', text: 'Awa passe un tour.' });
  const settings = { sound: false } as Settings;
  return { offline: game, offlineId: 'local', settings, quickGuideDone: true };
}

declare global {
  interface Window {
    seen: string[];
  }
}

/** Notes in every frame what lies on the pile and how many cards are in the air; equal frames count once. */
const watch = (page: Page) =>
  page.evaluate(() => {
    window.seen = [];
    const look = () => {
      // A card laid over the pile hides `#top-card`, so the last `.on-pile` element wins. Without
      // one, the pile's own picture counts only if its computed visibility is `visible`; otherwise
      // the record says `nothing`.
      const covering = [...document.querySelectorAll('.on-pile')].at(-1)?.lastElementChild;
      const own = document.querySelector('#top-card img')!;
      const card = covering ?? (getComputedStyle(own).visibility === 'visible' ? own : undefined);
      const flying = document.querySelectorAll('.motion-card').length;
      const seen = `${card?.getAttribute('alt') ?? 'nothing'}, ${flying} flying`;
      // Only neighbours are compared: the frames A, A, B, A leave A, B, A, so a state that comes
      // back is still noticed.
      if (window.seen.at(-1) !== seen) window.seen.push(seen);
      requestAnimationFrame(look);
    };
    look();
  });

/** The browser's own tabs are always in sight here. */
const show = (page: Page, visible: boolean) =>
  page.evaluate((hidden) => {
    // `configurable` allows the property to be defined again; without it the second call, which
    // shows the page once more, would throw.
    Object.defineProperty(document, 'hidden', { value: hidden, configurable: true });
    document.dispatchEvent(new Event('visibilitychange'));
  }, !visible);

/** Waits in the page itself, frame by frame: from out here a deal is half over before one has looked twice. */
const isDealt = (page: Page, cards: number) =>
  page.waitForFunction(
    (cards) => Number(/\d+/.exec(document.querySelector('.motion-counter')?.textContent ?? '')) >= cards,
    cards,
  );

const nameOf = (card: Locator) => card.getByRole('img').getAttribute('alt');

test('the pile changes when the played card lands on it', async ({ page }) => {
  await asReturningPlayer(page, table(true));
  await page.goto('/');
  const card = page.locator('.hand-card[aria-disabled="false"]').first();
  await card.click();
  // Both names are read before the move, because afterwards the card has left the hand and the
  // pile shows another one.
  const [played, former] = [await nameOf(card), await nameOf(page.locator('#top-card'))];
  await watch(page);
  await page.getByRole('button', { name: /^Poser/ }).click();
  await expect(page.locator('.motion-card')).toBeVisible();
  await expect(page.locator('body')).toHaveAttribute('data-card-motion', 'false');
  const seen = await page.evaluate(() => window.seen);
  // The whole record must match: the old card stays on the pile while one card flies, and the new
  // one appears only in a frame with none flying. A pile that changed too early would add an entry
  // such as the new name with 1 flying.
  expect(seen).toEqual([`${former}, 0 flying`, `${former}, 1 flying`, `${played}, 0 flying`]);
});

test('no card flies on to where its pile was before the phone was turned', async ({ page }) => {
  await page.setViewportSize({ width: 390, height: 844 });
  await asReturningPlayer(page, table(false));
  await page.goto('/');
  await isDealt(page, 1);
  // The promise is wrapped in an object because `evaluateHandle` would wait for a bare one, and
  // the viewport that settles it changes only afterwards. The listener is thus in place before the
  // turn, and the cards are counted at the moment the orientation changes.
  const turn = await page.evaluateHandle(() => ({
    flying: new Promise((resolve) => {
      const count = () => resolve(document.querySelectorAll('.motion-card').length);
      matchMedia('(orientation: portrait)').addEventListener('change', count);
    }),
  }));
  await page.setViewportSize({ width: 844, height: 390 });
  expect(await turn.evaluate(({ flying }) => flying)).toBe(0);
  await expect(page.locator('.hand-title')).toHaveText('Votre tour');
  await expect(page.locator('.hand-card:visible')).toHaveCount(4);
  await expect(page.locator('.player-card-count')).toHaveText(['4', '4', '4', '4']);
});

test('a deal that is hidden half-way goes on where it stopped', async ({ page }) => {
  await asReturningPlayer(page, table(false));
  await page.goto('/');
  const progress = page.locator('.motion-counter');
  await isDealt(page, 5);
  await show(page, false);
  await expect(page.locator('.hand-title'), 'nobody can play yet').toHaveText('Votre main');
  const [reached, arrived] = [await progress.textContent(), await page.locator('[data-in-flight]').count()];
  // A fixed wait is needed here: that the counter stands still can only be seen by letting time
  // pass.
  await page.waitForTimeout(3000);
  expect(await progress.textContent()).toBe(reached);

  await watch(page);
  const next = await page.evaluateHandle((reached) => {
    const look = (tell: (next: { card: number; arriving: number }) => void) => {
      const text = document.querySelector('.motion-counter')!.textContent;
      const arriving = document.querySelectorAll('[data-in-flight]').length;
      // Looks once a frame until the counter differs from `reached`, then takes its number and the
      // count of cards under way in that same frame. It starts before the page is shown again, so
      // the first step after the pause is caught.
      if (text === reached) requestAnimationFrame(() => look(tell));
      else tell({ card: Number(/\d+/.exec(text!)), arriving });
    };
    return { seen: new Promise(look) };
  }, reached);
  await show(page, true);
  const { card, arriving } = await next.evaluate(({ seen }) => seen);
  // With 5 reached, 6 or 7 passes and 8 fails, which leaves room for a frame that skips a card but
  // not for a deal that jumps to its end.
  expect(card - Number(/\d+/.exec(reached!)), 'the next card, not the last').toBeLessThan(3);
  // One card may have landed by then: if 3 were under way at the pause, at least 2 must still be.
  expect(arriving).toBeGreaterThanOrEqual(arrived - 1);
  await expect(progress).toHaveCount(0);
  await expect(page.locator('.hand-card img').last()).toBeVisible();
  await expect(page.locator('.hand-title')).toHaveText('Votre tour');
  const top = await nameOf(page.locator('#top-card'));
  const piles = (await page.evaluate(() => window.seen)).map((seen) => seen.split(',')[0]);
  // The set drops repeats but keeps the order of first appearance, so the pile may show nothing
  // and then its final card, with no other card in between.
  expect([...new Set(piles)], 'the first card of the pile comes last').toEqual(['nothing', top]);
});

test('a table drawn anew keeps what flies, above the hand and below the seats', async ({ page }) => {
  await asReturningPlayer(page, table(false));
  await page.goto('/');
  await isDealt(page, 3);
  const seen = await page.evaluate(() => {
    const card = [...document.querySelectorAll('.motion-card')].at(-1)!;
    dispatchEvent(new CustomEvent('korvane-refresh'));
    // What lets the finger through would be overlooked.
    document.head.insertAdjacentHTML(
      'beforeend',
      '<style>.game-table * { pointer-events: auto !important }</style>',
    );
    // Looks at the middle of the box: at x 100 and width 40 it tests x 120. The result is true
    // only if the topmost element there belongs to `selector`, so `false` for the hand means that
    // something else lies above it.
    const isOver = (selector: string) => {
      const { x, y, width, height } = document.querySelector(selector)!.getBoundingClientRect();
      const [top] = document.elementsFromPoint(x + width / 2, y + height / 2);
      return Boolean(top?.closest(selector));
    };
    return { flies: card.isConnected, hand: isOver('.my-hand'), seat: isOver('[data-player]') };
  });
  expect(seen).toEqual({ flies: true, hand: false, seat: true });
});

test('whoever wants no motion sees the cards in their places', async ({ page }) => {
  await page.emulateMedia({ reducedMotion: 'reduce' });
  await asReturningPlayer(page, table(false));
  await page.goto('/');
  const card = page.locator('.hand-card[aria-disabled="false"]').first();
  await card.click();
  const [played, former] = [await nameOf(card), await nameOf(page.locator('#top-card'))];
  await watch(page);
  await page.getByRole('button', { name: /^Poser/ }).click();
  // There is no flying card to wait for, so the record itself is polled. It only grows, and a
  // single frame with a card in the air would stay in it and keep the lists from ever matching.
  await expect
    .poll(() => page.evaluate(() => window.seen))
    .toEqual([`${former}, 0 flying`, `${played}, 0 flying`]);
});
