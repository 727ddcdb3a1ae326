/*
 * Opens the pages named in PAGES as a returning player, gives each the window sizes of WINDOWS in
 * turn, and collects sideways scrolling and words split over two lines. Soft expectations let one
 * run list the faults of many pages.
 */
import { asReturningPlayer, expect, test } from './game-server';
import { WINDOWS } from './windows';

const PAGES = [
  ...['home', 'setup', 'rules', 'online', 'friends', 'tutorial', 'practice', 'settings', 'help', 'account'],
  ...['updates', 'shop', 'inventory', 'notifications', 'profile', 'history', 'about', 'legal'],
];
/** The longest words of some objects' names are wider than their place on the smallest phones. */
const LONGEST = 10;

test('no page scrolls sideways or breaks a word in any window', async ({ page }) => {
  await asReturningPlayer(page, { profile: { name: 'Mireille', avatar: 'gold' } });
  for (const name of PAGES) {
    await page.goto(`/#${name}`);
    await expect(page.locator('h1').first()).toBeVisible();
    for (const [width, height] of WINDOWS) {
      await page.setViewportSize({ width, height });
      const faults = await page.evaluate((longest) => {
        const found = document.documentElement.scrollWidth > innerWidth ? ['scrolls sideways'] : [];
        const texts = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT);
        const range = document.createRange();
        for (let node = texts.nextNode() as Text | null; node; node = texts.nextNode() as Text | null) {
          if (!node.parentElement!.checkVisibility()) continue;
          // A hyphen is no part of a word here, so 'peut-être' is looked at as two words and may
          // wrap in between.
          for (const { 0: word, index } of node.data.matchAll(/[\p{L}’]+/gu)) {
            if (word.length > longest) continue;
            range.setStart(node, index);
            range.setEnd(node, index + word.length);
            // A range over a word yields several rectangles if it is split. With the first one's
            // bottom at 40, a further one starting at 40 or lower is a new line; one starting at
            // 20 still stands beside it.
            const [first, ...more] = range.getClientRects();
            if (more.some(({ top }) => top >= first!.bottom)) found.push(`broken: ${word}`);
          }
        }
        return found;
      }, LONGEST);
      expect.soft(faults, `${name}, ${width} × ${height}`).toEqual([]);
    }
  }
});
