/*
 * Checks that a room keeps working when a player's line loses answers or changes network. The
 * `players` fixture gives Awa and Léo a browser context and a line each, brings them into one room
 * and hands over both pages with their lines. A test then disturbs one line, acts on a page and
 * looks at both ends, because a request may have taken effect although its sender never heard so.
 */
import type { Browser, Page } from '@playwright/test';
import { asReturningPlayer, test as base, expect, type TestServer } from './game-server';
import { openPhoneLine, type PhoneLine } from './phone-line';

interface Player {
  page: Page;
  line: PhoneLine;
}

const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click();

async function openPlayer(browser: Browser, game: TestServer, name: string): Promise<Player> {
  const line = await openPhoneLine(game.url);
  // `baseURL` is the address of the line, not of the game, so the relative `goto` below runs
  // through the line and can be disturbed there.
  const context = await browser.newContext({ baseURL: line.url, reducedMotion: 'reduce' });
  const page = await context.newPage();
  await asReturningPlayer(page, { profile: { name, avatar: 'gold' } });
  await page.goto('/#online');
  await press(page, 'Créer ou rejoindre');
  return { page, line };
}

/** Two people in one room, each with a line of their own. */
const test = base.extend<{ players: [awa: Player, leo: Player] }>({
  players: async ({ browser, game }, use) => {
    const awa = await openPlayer(browser, game, 'Awa');
    const leo = await openPlayer(browser, game, 'Léo');
    await press(awa.page, 'Créer mon salon');
    const code = (await awa.page.locator('.room-code').textContent())!;
    await leo.page.getByLabel('Code du salon').fill(code);
    await press(leo.page, 'Rejoindre le salon');
    // Awa's page must count both people before a test begins; otherwise a line could be broken
    // while Léo is still joining.
    await expect(awa.page.getByText('2 / 4')).toBeVisible();
    await use([awa, leo]);
    // The context closes before its line, so no open page is left talking to a line that has gone.
    for (const { page, line } of [awa, leo]) {
      await page.context().close();
      await line.close();
    }
  },
});

const unreachable = 'Serveur inaccessible. Vérifiez votre connexion Internet.';

test('what the server has heard happens once, however often the line breaks before the answer', async ({
  players: [{ page: awa, line }, { page: leo }],
}) => {
  line.loseAnswer(/POST .*\/message/);
  await press(awa, 'Ajouter un robot');
  await expect(leo.getByText('3 / 4')).toBeVisible();

  for (const page of [awa, leo]) await press(page, 'Conversation');
  const field = awa.getByRole('textbox', { name: 'Votre message' });
  const said = leo.getByText('Bonsoir !', { exact: true });
  line.loseAnswer(/POST .*\/chat/);
  await field.fill('Bonsoir !');
  await press(awa, 'Envoyer le message écrit');
  await expect(field).toHaveValue('');
  await expect(said).toHaveCount(1);

  // The whole line goes with the answer, and the text stays in the field until it is seen to have arrived.
  line.loseAnswer(/POST .*\/chat/, true);
  await field.fill('On commence ?');
  await press(awa, 'Envoyer le message écrit');
  await expect(awa.getByText(unreachable)).toBeVisible();
  await expect(field).toHaveValue('On commence ?');
  line.mend();
  await press(awa, 'Envoyer le message écrit');
  await expect(field).toHaveValue('');
  // The same words sent afresh are a new message: the earlier "Bonsoir !" and this one make 2,
  // while the two presses for "On commence ?" make 1. Equal text alone must therefore not count as
  // a repeat.
  await field.fill('Bonsoir !');
  await press(awa, 'Envoyer le message écrit');
  await expect(said).toHaveCount(2);
  await expect(leo.getByText('On commence ?', { exact: true })).toHaveCount(1);
  await expect(awa.getByText('On commence ?', { exact: true })).toHaveCount(1);
  // Two people and one robot make 3; a robot added again by a repeated request would show 4 / 4.
  await expect(leo.getByText('3 / 4')).toBeVisible();
});

test('a phone in another network hears at once what is said in its room', async ({
  players: [{ page: awa }, { page: leo, line }],
}) => {
  for (const page of [awa, leo]) await press(page, 'Conversation');
  line.move();
  await leo.evaluate(() => {
    const { connection } = navigator as unknown as { connection: EventTarget };
    // The new type is set before `change` is sent, so a listener that reads it on the event finds
    // `cellular`.
    Object.defineProperty(connection, 'type', { value: 'cellular' });
    connection.dispatchEvent(new Event('change'));
  });
  await awa.getByRole('textbox', { name: 'Votre message' }).fill('Bonsoir !');
  await press(awa, 'Envoyer le message écrit');
  await expect(leo.getByText('Bonsoir !', { exact: true })).toBeVisible();
});
