import type { Browser, Page } from '@playwright/test';
import type { SavedState } from '../app/core/state';
import { moveFor } from '../server/test-kit';
import type { GameRules } from '../shared/game';
import type { Settings } from '../shared/protocol/settings';
import { asReturningPlayer, test as base, expect, type TestServer } from './game-server';
import { openPhoneLine, type PhoneLine } from './phone-line';
import { hand, isAsked, play } from './table-play';

/** Somebody with a browser and a line to the server of their own. */
interface Player {
  page: Page;
  line: PhoneLine;
}

async function openPlayer(browser: Browser, game: TestServer, name: string): Promise<Player> {
  const line = await openPhoneLine(game.url);
  const context = await browser.newContext({ baseURL: line.url, reducedMotion: 'reduce' });
  const page = await context.newPage();
  await page.clock.install();
  const rules = { cardsPerPlayer: 2 } as GameRules;
  const settings = { botPace: 'quick' } as Settings;
  await asReturningPlayer(page, { profile: { name, avatar: 'gold' }, rules, settings });
  await page.goto('/#online');
  return { page, line };
}

const test = base.extend<{ players: [awa: Player, leo: Player] }>({
  players: async ({ browser, game }, use) => {
    const players = [await openPlayer(browser, game, 'Awa'), await openPlayer(browser, game, 'Léo')] as const;
    await use([...players]);
    for (const { page, line } of players) {
      await page.context().close();
      await line.close();
    }
  },
});

const press = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true }).click();

/** Awa opens a room, and Léo comes with its code as people type it. */
async function meet([{ page: awa }, { page: leo }]: Player[]): Promise<void> {
  await press(awa, 'Créer mon salon');
  const code = (await awa.locator('.room-code').textContent())!;
  expect(code).toMatch(/^[0-9A-F]{6}$/);
  await leo.getByLabel('Code du salon').fill(code.toLowerCase());
  await press(leo, 'Rejoindre le salon');
  await expect(awa.getByText('2 / 4')).toBeVisible();
}

const saved = (page: Page) =>
  page.evaluate(() => JSON.parse(localStorage.getItem('korvane.v1')!) as SavedState);

/** Time passes for everybody, and whoever is on turn plays, until what is waited for can be seen. */
async function playUntil(
  game: TestServer,
  players: Player[],
  isReached: () => Promise<boolean>,
): Promise<void> {
  for (let step = 0; step < 200; step++) {
    for (const { page, line } of players) {
      if (await isReached()) return;
      const view = line.room()?.game;
      const me = view?.players.find(({ id }) => id === view.currentPlayerId);
      if (me && (await page.locator('.my-hand[data-turn="true"]').count()) && (await isAsked(page)))
        await play(page, moveFor(view!, me.id));
      await page.clock.runFor(1000);
    }
    game.pass(1000);
  }
  throw new Error('The game did not come to what was waited for.');
}

test('two people and a robot play a tournament, and then another one', async ({ game, players }) => {
  test.slow();
  const [{ page: awa }, { page: leo, line }] = players;
  await meet(players);
  await press(awa, 'Ajouter un robot');
  await press(awa, 'Lancer la partie');
  for (const page of [awa, leo]) await expect(page.locator('.hand-card')).toHaveCount(2);
  for (const card of await hand(leo)) expect(line.heard()).toContain(`"${card}"`);
  for (const card of await hand(awa)) {
    expect(line.heard(), 'Léo is told nothing of Awa’s hand').not.toContain(`"${card}"`);
  }

  const next = awa.getByRole('button', { name: 'Manche suivante' });
  const again = awa.getByRole('button', { name: 'Rejouer ensemble' });
  for (const tournament of [1, 2]) {
    await playUntil(game, players, () => next.isVisible());
    await next.click();
    await expect(leo.getByRole('heading', { name: 'Manche 2' })).toBeVisible();
    await playUntil(game, players, () => again.isVisible());
    for (const page of [awa, leo]) {
      await expect.poll(async () => (await saved(page)).stats.played).toBe(tournament);
    }
    if (tournament === 1) await again.click();
  }
});
