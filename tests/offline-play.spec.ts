/*
 * Plays games against bots in the browser, with the state kept in the page's localStorage. Each
 * test repeats the same cycle of waiting for the player, looking and taking a turn, until the end
 * or for a fixed number of passes. Clocks are installed before the game is first opened, so the
 * tests decide how time passes. The tests cover leaving and coming back, a low touch screen, and
 * two windows that share one saved game.
 */
import type { Locator, Page } from '@playwright/test';
import type { SavedState } from '../app/core/state';
import { createBotRoster } from '../shared/bots';
import { createGame } from '../shared/game';
import { asReturningPlayer, expect, test } from './game-server';
import { hand, tableInPlay, takeTurn, waitForPlayer } from './table-play';

test('from the first visit to a finished tournament, closed in mid-hand and found again', async ({
  page,
}) => {
  test.slow();
  await page.clock.install({ time: 0 });
  await page.emulateMedia({ reducedMotion: 'reduce' });
  await page.goto('/');
  await page.getByRole('button', { name: 'Continuer en invité' }).click();
  await page.getByRole('button', { name: 'Plus tard' }).click();
  await page.getByRole('button', { name: 'Un duel' }).click();
  await page.getByLabel('Nombre de joueurs').fill('4');
  // The time of the deal decides the cards; these make a short tournament. The same press leaves the field.
  await page.clock.pauseAt(5_701_000);
  await page.getByRole('button', { name: 'Lancer la partie' }).click();

  await waitForPlayer(page);
  await takeTurn(page);
  await waitForPlayer(page);
  const countdown = page.getByRole('timer');
  await page.clock.runFor(7000);
  // A timer text of 0:23 gives 23; this holds below one minute only.
  const secondsLeft = async () => Number((await countdown.textContent())!.replace('0:', ''));
  const before = { cards: await hand(page), seconds: await secondsLeft() };
  await page.goto('about:blank');
  // The minute passes while no page of the game is open, so a countdown that simply followed the
  // clock would be over on return.
  await page.clock.fastForward(60_000);
  await page.goto('/');
  await waitForPlayer(page);
  await expect(page.getByRole('heading', { name: 'Votre tour' })).toBeVisible();
  expect(await hand(page)).toEqual(before.cards);
  expect(before.seconds - (await secondsLeft()), 'a minute away costs no time').toBeLessThanOrEqual(1);

  const again = page.getByRole('button', { name: 'Nouvelle partie' });
  const next = page.getByRole('button', { name: 'Manche suivante' });
  for (;;) {
    await waitForPlayer(page);
    // The end is looked for first: otherwise a pass either opens the next round or plays one turn.
    if (await again.isVisible()) break;
    if (await next.isVisible()) await next.click();
    else await takeTurn(page);
  }
  await expect(page.getByText(/remporte Korvane\.$/)).toBeVisible();
  const { stats } = await page.evaluate(() => JSON.parse(localStorage.getItem('korvane.v1')!) as SavedState);
  expect(stats).toMatchObject({ played: 1, history: [{ players: 4, mode: 'offline' }] });
});

test.describe('a phone held sideways, with the bars of its browser', () => {
  test.use({ viewport: { width: 800, height: 280 }, hasTouch: true, isMobile: true });

  test('a duel is played to its end by touch, and nothing has to be scrolled', async ({ page }) => {
    await page.clock.install({ time: 0 });
    await page.emulateMedia({ reducedMotion: 'reduce' });
    const players = [{ id: 'you', name: 'Awa' }, ...createBotRoster(1)];
    // The turn is given to the player whatever the seed decided.
    const offline = { ...createGame({ players, seed: 5 }), currentPlayerId: 'you' };
    await asReturningPlayer(page, { offline, offlineId: 'local' });
    await page.goto('/#game');
    /** A finger reaches only what is in sight. */
    const touch = async (control: Locator) => {
      let place = await control.boundingBox();
      // It may just be drawn anew.
      while (!place) place = await control.boundingBox();
      const { x, y, width, height } = place;
      // A raw tap at a point neither scrolls nor waits, unlike a click on a locator. For a box at
      // 100, 200 that measures 50 by 70 it lands at 110, 221.
      await page.touchscreen.tap(x + 0.2 * width, y + 0.3 * height);
    };
    const again = page.getByRole('button', { name: 'Nouvelle partie' });
    for (;;) {
      await waitForPlayer(page);
      // Checked on every pass, so the result at the end must fit the height too.
      expect(await page.evaluate(() => document.documentElement.scrollHeight - innerHeight)).toBe(0);
      if (await again.isVisible()) break;
      await takeTurn(page, touch);
    }
  });
});

test('of two windows on one game, the one in front plays on from where the other stopped', async ({
  context,
}) => {
  const windows = [await context.newPage(), await context.newPage()];
  /** To the test's browser, every page has the focus. */
  const bringToFront = async (front: Page) => {
    for (const window of windows) {
      await window.evaluate((isFront) => {
        // hasFocus is replaced in both windows, so exactly one says it is in front; that one also
        // gets the event a real switch would bring.
        document.hasFocus = () => isFront;
        if (isFront) dispatchEvent(new Event('focus'));
      }, window === front);
    }
  };
  for (const window of windows) {
    await window.clock.install();
    await window.emulateMedia({ reducedMotion: 'reduce' });
    await asReturningPlayer(window, tableInPlay());
    await window.goto('/');
  }
  const moves = (page: Page) =>
    page.evaluate(() => (JSON.parse(localStorage.getItem('korvane.v1')!) as SavedState).offline!.version);
  let last = await moves(windows[0]!);
  // Time passes for both alike.
  for (const front of [...windows, ...windows]) {
    // Four passes: each window takes over twice, the second time with a game that has moved on
    // without it.
    await bringToFront(front);
    await waitForPlayer(front);
    await takeTurn(front);
    await waitForPlayer(front);
    const cards = await hand(front);
    // What waits for a quiet moment of the page is saved now.
    await front.evaluate(() => dispatchEvent(new Event('pagehide')));
    // The saved version must pass the one the other window left. A window playing on from its own
    // older copy might fall short of it.
    expect(await moves(front)).toBeGreaterThan(last);
    last = await moves(front);
    const behind = windows.find((window) => window !== front)!;
    // The save takes a moment to reach the other window, which may be in front by then.
    await bringToFront(behind);
    await expect.poll(() => hand(behind)).toEqual(cards);
  }
});
