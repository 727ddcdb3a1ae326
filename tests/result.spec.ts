/*
 * Opens a finished round as a saved offline game and checks that the names on the result stay
 * readable in each window size, at two letter sizes. The players finish in the order of their ids,
 * so the second place is P2, and the last one is both loser and eliminated.
 */
import { localGame } from '../shared/game/fixtures';
import { asReturningPlayer, expect, test } from './game-server';
import { WINDOWS } from './windows';

const NAMES = ['Awa', 'Jean-Baptiste', 'Mamie', 'Jean-Baptiste', 'Papa'];

for (const players of [3, 4, 5]) {
  test(`${players} players read in every window who came second`, async ({ page }) => {
    const ids = NAMES.slice(0, players).map((_, index) => (index ? `P${index + 1}` : 'you'));
    const last = ids.at(-1)!;
    const end = { finishedIds: ids.slice(0, -1), loserId: last, eliminatedIds: [last] };
    const game = localGame({ hands: ids.map(() => ''), phase: 'roundOver', ...end });
    for (const [index, player] of game.players.entries()) player.name = NAMES[index]!;
    await asReturningPlayer(page, { offline: game, offlineId: 'result' });
    await page.goto('/#game');
    const names = page.locator('.place-name');
    await expect(names).toHaveCount(players);

    /** Names that have lost letters, or lie under something at one of their ends. */
    const unread = () =>
      names.evaluateAll((labels) =>
        labels.flatMap((label) => {
          const text = document.createRange();
          text.selectNodeContents(label);
          const { left, right, top, bottom } = text.getBoundingClientRect();
          // Looks two pixels inside each end of the text, at half its height. A point outside the
          // window gives null, which no label contains, so such a name counts as unread.
          const isSeen = [left + 2, right - 2].every((x) =>
            label.contains(document.elementFromPoint(x, (top + bottom) / 2)),
          );
          return isSeen && label.scrollWidth <= label.clientWidth ? [] : [label.textContent];
        }),
      );
    // Both style tags stay in the page, and the later one wins.
    for (const letters of ['100%', '130%']) {
      await page.addStyleTag({ content: `html { font-size: ${letters} }` });
      for (const [width, height] of WINDOWS) {
        await page.setViewportSize({ width, height });
        await expect.poll(unread, `${width} × ${height}, letters of ${letters}`).toEqual([]);
      }
    }
  });
}
