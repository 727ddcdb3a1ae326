/*
 * Checks that cards in a crowded hand can be seen, touched and scrolled to. `open` puts a prepared
 * offline game into the save and waits for the player's turn; `isInReach` then asks the browser
 * what really lies on top at points of a card. Rows may still be moving, so most checks poll until
 * the card arrives.
 */
import type { Page } from '@playwright/test';
import { localGame } from '../shared/game/fixtures';
import { asReturningPlayer, expect, test } from './game-server';

/**
 * Sixteen cards, of which the king of clubs at the very end is the only one that shares suit or
 * rank with the 5 of clubs on the pile.
 */
const LONG = '4d 9h 2s 3d 10d 8h Qs 8d 6s 4s 9s 3s 6h 10h Ks Kc';

/** Opens a table where the player is asked; 5♣ lies on the pile. */
async function open(page: Page, hand: string, others: string[], top = '5c') {
  const offline = localGame({ hands: [hand, ...others], deckCount: 8, top });
  await asReturningPlayer(page, { offline, offlineId: 'hand' });
  await page.goto('/#game');
  await expect(page.locator('.my-hand[data-turn="true"]')).toBeVisible();
}

/** Whether rank and suit of the card can be seen and touched where the row stands now. */
const isInReach = (card: Element) => {
  // Neighbours may cover the right part of a card, so two points near its left side decide, at 30
  // % of its height. A card 100 wide at left 10 is asked at 15 and 48. Outside the window no
  // element is found, and the card counts as out of reach.
  const { left, top, width } = card.getBoundingClientRect();
  const [first, last] = [0.05, 0.38].map((share) => left + share * width);
  return [first!, last!].every((x) => card.contains(document.elementFromPoint(x, top + 0.3 * width)));
};
/**
 * The function travels to the page as text and is built anew there. `isInReach` must therefore use
 * nothing from outside its own body.
 */
const inReach = (page: Page) =>
  page
    .locator('.hand-card')
    .evaluateAll((cards, test) => cards.filter(new Function(`return ${test}`)()).length, String(isInReach));

// The third number is the least count of cards in reach, not an exact one; 16 stands for the whole
// hand.
for (const [width, height, whole] of [
  [360, 640, 9],
  [390, 844, 10],
  [640, 300, 8],
  [800, 280, 11],
  [844, 390, 10],
  [1024, 600, 16],
  [1280, 720, 16],
  [1440, 900, 16],
] as const) {
  test(`${width} × ${height}: ${whole} cards fit, and the only one that helps is in sight`, async ({
    page,
  }) => {
    await page.setViewportSize({ width, height });
    await open(page, LONG, ['3c 4h', '3h 7d']);
    // Waits until the row has come to the king of clubs. Counting before that could catch it
    // halfway.
    await expect.poll(() => page.locator('.hand-card').last().evaluate(isInReach)).toBe(true);
    expect(await inReach(page)).toBeGreaterThanOrEqual(whole);
  });
}

test('a mouse reaches every card by wheel, by pulling and by the sign at the edge, and chooses none by it', async ({
  page,
}) => {
  await open(page, LONG, ['3c 4h', '3h 7d'], '4h');
  const cards = page.locator('.hand-card');
  const reaches = (card: typeof cards) => expect.poll(() => card.evaluate(isInReach)).toBe(true);
  const chosen = page.locator('.hand-card[aria-pressed="true"]');
  await cards.first().click({ position: { x: 10, y: 20 } });
  await expect(chosen).toHaveCount(1);
  await page.mouse.wheel(0, 900);
  await reaches(cards.last());

  const { x, y } = (await cards.last().boundingBox())!;
  // Pulls 270 pixels to the right, from 250 before the last card to 20 past its edge. The steps in
  // between send several moves, as a real pull does, and letting go over a card must not choose
  // it.
  await page.mouse.move(x - 250, y + 20);
  await page.mouse.down();
  await page.mouse.move(x + 20, y + 20, { steps: 4 });
  await page.mouse.up();
  await reaches(cards.first());
  await expect(chosen).toHaveCount(1);

  await page.locator('.more-cards.right').click();
  await reaches(cards.last());
  // The row is drawn anew, and stays where the player has put it.
  const row = await page.locator('.hand-scroller').elementHandle();
  // A handle keeps pointing at the old row, where a locator would find the new one. Only so can
  // the test see that the row was really replaced before it checks the position.
  await page.getByRole('button', { name: 'J’ai compris' }).click();
  await expect.poll(() => row!.evaluate((old) => old.isConnected)).toBe(false);
  await reaches(cards.last());
});

test('a hand that is drawn anew just as the player scrolls goes where the player sends it', async ({
  page,
}) => {
  await open(page, LONG, ['3c 4h', '3h 7d'], '4h');
  const last = page.locator('.hand-card').last();
  for (const moment of ['draw wheel', 'wheel draw', 'sign draw']) {
    await page.locator('.hand-scroller').evaluate((row) => row.scrollTo({ left: 0, behavior: 'instant' }));
    await expect.poll(() => last.evaluate(isInReach)).toBe(false);
    // The steps run in one go inside the page, with no pause in which a drawing or a scroll could
    // settle. That closeness is what the test is about.
    const isNew = await page.evaluate((steps) => {
      const row = document.querySelector('.hand-scroller')!;
      const wheel = { deltaY: 900, bubbles: true, cancelable: true };
      const does: Record<string, () => void> = {
        draw: () => dispatchEvent(new Event('korvane-refresh')),
        // Looks the row up again, since after "draw" the one found at the start is no longer in
        // the page.
        wheel: () => document.querySelector('.hand-scroller')!.dispatchEvent(new WheelEvent('wheel', wheel)),
        sign: () => document.querySelector<HTMLElement>('.more-cards.right')!.click(),
      };
      // Once a card has been chosen or put back, the next drawing brings a new row.
      row.querySelector<HTMLElement>('.hand-card')!.click();
      for (const step of steps.split(' ')) does[step]!();
      // Tells whether the row was replaced. Without that, the scroll check below would pass
      // without having tested anything.
      return !row.isConnected;
    }, moment);
    expect(isNew, moment).toBe(true);
    await expect.poll(() => last.evaluate(isInReach), moment).toBe(true);
  }
});

test('the order of chosen cards can be read from each of them', async ({ page }) => {
  await open(page, 'Ah Ad 7d 4c 9h 2s 3d 10d', ['3c 4h'], '5h');
  for (const card of [0, 1, 2])
    await page
      .locator('.hand-card')
      .nth(card)
      .click({ position: { x: 9, y: 30 } });
  const numbers = page.locator('.select-number');
  await expect(numbers).toHaveText(['1', '2', '3']);
  for (const number of await numbers.all())
    await expect
      .poll(() =>
        number.evaluate((disc) => {
          // The disc itself must lie on top 5 pixels inside both edges. One that spans 100 to 124
          // is asked at 105 and 119, so a neighbouring card that covers either side fails the
          // test.
          const { left, right, top, height } = disc.getBoundingClientRect();
          return [left + 5, right - 5].every((x) => document.elementFromPoint(x, top + height / 2) === disc);
        }),
      )
      .toBe(true);
});

test('without a card to play, drawing is the golden button', async ({ page }) => {
  // None of the three cards is a club or a 5, so nothing fits the 5 of clubs.
  await open(page, '4d 9h 2s', ['3c 4h', '3h']);
  await expect(page.locator('.hand-actions .primary')).toHaveText('Piocher');
});
