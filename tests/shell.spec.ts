/*
 * Checks what surrounds the screens: addresses and history, the first run, leaving a table, the
 * phone's back button, keyboard focus, the turn clock, several tabs and a server that fails. Tests
 * prepare the saved state with `asReturningPlayer` before opening the page, or leave it out to
 * meet the first run. They then act as a browser or a phone would and look at the address, the
 * `data-route` on the body and, through `saved`, what lies in storage. Where time matters, the
 * clock is installed before the page loads; where the server matters, routes hold back, refuse or
 * swallow its answers.
 */
import type { Page } from '@playwright/test';
import type { SavedState } from '../app/core/state';
import { setTemporaryBot } from '../shared/game';
import { localGame } from '../shared/game/fixtures';
import type { Settings } from '../shared/protocol/settings';
import { installAndroidShell } from './android-shell';
import { asReturningPlayer, expect, test } from './game-server';
import { tableInPlay } from './table-play';
import { filesOf } from './whole-page';

/**
 * Reads the storage and not the page's memory, so it shows what a reload or another tab would
 * find.
 */
const saved = (page: Page) =>
  page.evaluate(() => JSON.parse(localStorage.getItem('korvane.v1')!) as SavedState);
/** Brings the page into sight or out of it, as changing between tabs does. */
const show = (page: Page, visible: boolean) =>
  page.evaluate((hidden) => {
    // Laid over the browser's own property, which a page can't simply set. It has to stay
    // configurable, or the next call could not define it again.
    Object.defineProperty(document, 'hidden', { value: hidden, configurable: true });
    document.dispatchEvent(new Event('visibilitychange'));
  }, !visible);
const toast = (page: Page) => page.locator('.toast');
const tab = (page: Page, name: string) =>
  page.getByRole('navigation', { name: 'Navigation principale mobile' }).getByRole('button', { name });

test('routes are pages of the browser’s history, also after a reload', async ({ page }) => {
  await asReturningPlayer(page);
  await page.goto('/?table=ronde#rules');
  const heading = page.getByRole('heading', { level: 1 });
  await expect(heading).toBeFocused();
  await tab(page, 'Profil').click();
  // The second press on the same tab must not add a page. The history is then home, rules,
  // profile, shop, and three steps back from shop pass each of the others once.
  await tab(page, 'Profil').click();
  await tab(page, 'Boutique').click();
  await expect(heading).toBeFocused();

  await page.reload();
  await expect(page).toHaveURL(/\?table=ronde#shop$/);
  // The steps back are taken after a reload, so the order has to come from the browser's history
  // and not from the page's memory.
  for (const route of ['profile', 'rules', 'home']) {
    await page.goBack();
    await expect(page).toHaveURL(new RegExp(`#${route}$`));
    await expect(page.locator('body')).toHaveAttribute('data-route', route);
    await expect(heading).toBeFocused();
  }
  await page.goForward();
  await expect(page.locator('body')).toHaveAttribute('data-route', 'rules');

  await page.getByRole('button', { name: 'Confidentialité et documents' }).click();
  await page.getByRole('button', { name: 'Conditions' }).click();
  // Exact, because 'Confidentialité et documents' begins with the same word.
  const first = page.getByRole('button', { name: 'Confidentialité', exact: true });
  await expect(first).toHaveAttribute('aria-pressed', 'false');
  await page.goBack();
  await expect(first, 'each document is a page too').toHaveAttribute('aria-pressed', 'true');
});

test('an address opens only what is a screen', async ({ page }) => {
  await asReturningPlayer(page);
  // Plain JavaScript objects inherit a `constructor`, so a careless lookup among the screens would
  // find something under this name.
  await page.goto('/#constructor');
  await expect(page.locator('body')).toHaveAttribute('data-route', 'home');
  await page.goto('/?account=forgot&table=ronde#rules');
  await expect(page.locator('body')).toHaveAttribute('data-route', 'account');
  // The account link wins over #rules and is taken out of the address, while the other parameter
  // stays.
  await expect(page).toHaveURL(/\/\?table=ronde#account$/);
});

test('a link from a mail comes before the saved game, which waits', async ({ page }) => {
  await asReturningPlayer(page, tableInPlay());
  await page.goto('/?account=reset');
  await expect(page.locator('body')).toHaveAttribute('data-route', 'account');
  await page.getByRole('button', { name: 'Accueil' }).first().click();
  // The game that was passed over is still there and opens from the home screen.
  await page.getByRole('button', { name: 'Reprendre' }).click();
  await expect(page.locator('body')).toHaveAttribute('data-route', 'game');
});

test('a room that a link from a mail has come before is entered again from the home screen', async ({
  page,
}) => {
  const press = (name: string) => page.getByRole('button', { name, exact: true }).first().click();
  await asReturningPlayer(page);
  await page.goto('/#online');
  await press('Créer ou rejoindre');
  await press('Créer mon salon');
  const room = page.locator('.room-code');
  // The code is noted before the page is left, to tell the same room from a new one.
  const code = (await room.textContent())!;
  await page.goto('/?account=verify');
  await expect(page.locator('body')).toHaveAttribute('data-route', 'account');
  await press('Accueil');
  await press('Y revenir');
  await expect(room).toHaveText(code);
});

test('the address can be changed while the page is open', async ({ page }) => {
  await asReturningPlayer(page, tableInPlay());
  await page.goto('/');
  const body = page.locator('body');
  // Sets the part after # as typing in the address bar would, without loading the page again.
  // `void` keeps the assignment from returning a value.
  const change = (route: string) => page.evaluate((hash) => void (location.hash = hash), route);
  const question = page.getByRole('dialog', { name: 'Quitter la table ?' });
  await change('rules');
  await expect(question).toBeVisible();
  // While the question is open the address already reads #game again, so it agrees with the table
  // still on screen.
  await expect(page).toHaveURL(/#game$/);
  await question.getByRole('button', { name: 'Confirmer mon abandon' }).click();
  // Confirming leads to the screen that was asked for, not simply home.
  await expect(body).toHaveAttribute('data-route', 'rules');

  await change('profile');
  await expect(body).toHaveAttribute('data-route', 'profile');
  await change('constructor');
  await expect(page, 'what is no screen is not kept').toHaveURL(/#profile$/);
  // Back must reach rules at once: had the unknown address been kept as a page of its own, this
  // step would end on profile.
  await page.goBack();
  await expect(body).toHaveAttribute('data-route', 'rules');
  await page.goForward();
  await expect(body).toHaveAttribute('data-route', 'profile');
});

test('the first run is not left by going back', async ({ page }) => {
  // There is no saved player here, so the first run comes before the address that was asked for.
  await page.goto('/#rules');
  const body = page.locator('body');
  await expect(body).toHaveAttribute('data-route', 'welcome');
  await page.getByRole('button', { name: 'J’ai déjà un compte' }).click();
  await expect(body).toHaveAttribute('data-route', 'account');
  // The first step back leaves the account screen; the next two start from the welcome screen and
  // must stay there.
  for (const from of ['account', 'welcome', 'welcome']) {
    await page.goBack();
    await expect(body, `back from ${from}`).toHaveAttribute('data-route', 'welcome');
    await expect(page).toHaveURL(/#welcome$/);
  }
  await page.getByRole('button', { name: 'Continuer en invité' }).click();
  await page.getByRole('button', { name: 'Plus tard' }).click();
  await expect(page).toHaveURL(/#home$/);
  await page.goBack();
  // Once the first run is over, its screens must not return through the history.
  await expect(page).not.toHaveURL(/#welcome$/);
});

test('a table in play is left only on purpose', async ({ page }) => {
  await asReturningPlayer(page, tableInPlay());
  await page.goto('/');
  const question = page.getByRole('dialog', { name: 'Quitter la table ?' });
  await expect(page).toHaveURL(/#game$/);
  await page.goBack();
  await expect(question).toBeVisible();
  await expect(page).toHaveURL(/#game$/);

  await expect(question.getByRole('button', { name: 'Fermer' })).toBeFocused();
  // The focus goes round inside the question: backwards from the first button to the last, then
  // forwards to the first again.
  await page.keyboard.press('Shift+Tab');
  await expect(question.getByRole('button', { name: 'Confirmer mon abandon' })).toBeFocused();
  await page.keyboard.press('Tab');
  await expect(question.getByRole('button', { name: 'Fermer' })).toBeFocused();
  await page.keyboard.press('Escape');
  await expect(question).toBeHidden();

  await page.goBack();
  await expect(question).toBeVisible();
  await expect(page).toHaveURL(/#game$/);
  // With the question open, a step back answers it like Escape. The table stays, and another step
  // is needed to ask again.
  await page.goBack();
  await expect(question, 'going back closes the question first').toBeHidden();
  await expect(page).toHaveURL(/#game$/);

  await page.goBack();
  await question.getByRole('button', { name: 'Confirmer mon abandon' }).click();
  await expect(page).toHaveURL(/#home$/);
  await expect(page.locator('body')).toHaveAttribute('data-route', 'home');
  const { offline } = await saved(page);
  // The abandoned game is not erased: the player's seat stays in it, run by a bot and marked as
  // withdrawn.
  expect(offline!.players[0]).toMatchObject({ id: 'you', bot: true, withdrawn: true });
});

test('the phone’s back button closes, then goes back, then leaves the application', async ({ page }) => {
  await installAndroidShell(page);
  await asReturningPlayer(page);
  await page.goto('/');
  // True means that the page has used the press itself; false means that nothing is left to close
  // or go back to, and the application may be left.
  const back = () => page.evaluate(() => window.kvBack!());
  const menu = page.getByRole('navigation', { name: 'Menu de l’application' });
  // Every drawing closes the menu, and a page that is still starting may draw between the two steps.
  await expect(async () => {
    await page.getByRole('button', { name: 'Ouvrir le menu' }).click();
    expect(await back()).toBe(true);
  }).toPass();
  await expect(menu).toBeHidden();
  // The same button on the same screen, now with the menu closed, finds nothing to do.
  expect(await back()).toBe(false);
  await tab(page, 'Boutique').click();
  await expect(page.locator('body')).toHaveAttribute('data-route', 'shop');
  expect(await back()).toBe(true);
  await expect(page.locator('body')).toHaveAttribute('data-route', 'home');
  expect(await back()).toBe(false);

  await page.getByRole('button', { name: 'Un duel' }).click();
  await page.getByRole('button', { name: 'Lancer la partie' }).click();
  const reactions = page.getByRole('group', { name: 'Choisir une réaction' });
  await page.getByRole('button', { name: 'Réagir avec un émoji' }).click();
  await expect(reactions).toBeVisible();
  expect(await back()).toBe(true);
  await expect(reactions).toBeHidden();
  // One press closes one thing: the reactions go, and the question about leaving the table must
  // not open with them.
  await expect(page.getByRole('dialog')).toBeHidden();
});

test('after the first run the phone’s back button leaves the application', async ({ page }) => {
  await installAndroidShell(page);
  await page.goto('/');
  const back = () => page.evaluate(() => window.kvBack!());
  await page.getByRole('button', { name: 'J’ai déjà un compte' }).click();
  // During the first run the button still leads from the account screen back to the welcome
  // screen, where the guest button is pressed next.
  expect(await back()).toBe(true);
  await page.getByRole('button', { name: 'Continuer en invité' }).click();
  await page.getByRole('button', { name: 'Plus tard' }).click();
  await expect(page).toHaveURL(/#home$/);
  // The screens of the first run may lie behind this one, but they don't count as somewhere to go
  // back to.
  expect(await back()).toBe(false);
});

test('the arrows go round the hand', async ({ page }) => {
  await asReturningPlayer(page, tableInPlay());
  await page.goto('/');
  const cards = page.locator('.hand-card');
  await expect(cards).toHaveCount(4);
  await cards.first().focus();
  // Traced from card 0 of 4: left goes round to 3, right comes round to 0, then on to 1, and End
  // and Home jump to 3 and 0.
  for (const [key, position] of [
    ['ArrowLeft', 3],
    ['ArrowRight', 0],
    ['ArrowRight', 1],
    ['End', 3],
    ['Home', 0],
  ] as const) {
    await page.keyboard.press(key);
    await expect(cards.nth(position)).toBeFocused();
  }
  // The loop ended on Home, so the first card has the focus when everything is drawn anew.
  await page.evaluate(() => dispatchEvent(new Event('korvane-refresh')));
  await expect(cards.first(), 'a new drawing keeps the focus').toBeFocused();
});

test('the keyboard stays near the cards', async ({ page }) => {
  // The jack and the nine are both clubs like the 7 on top, so either can be played; the jack asks
  // for a family first.
  const offline = localGame({ hands: ['Jc 9c 3d', '4h 6h', '4d 6d'], top: '7c' });
  await asReturningPlayer(page, { offline, offlineId: 'local', settings: { motion: false } as Settings });
  await page.goto('/');
  const command = page.getByRole('button', { name: 'Poser 1 carte(s)' });
  await expect(page.getByRole('heading', { name: 'Votre tour' })).toBeVisible();
  // Until the table stands, its cards rest; a key reaches them behind the veil all the same.
  await expect(page.locator('.table-preparation')).toHaveCount(0);
  await page.getByRole('button', { name: 'Valet ♣' }).press('Enter');
  await command.press('Enter');
  await expect(page.getByRole('dialog', { name: 'Choisir une famille' })).toBeVisible();
  await page.keyboard.press('Escape');
  await expect(command, 'the question returns the focus to the button that led to it').toBeFocused();

  // Escape has left the jack chosen, so this key puts it back. With the nine alone, the button
  // still reads 'Poser 1 carte(s)'; with both it would count 2.
  await page.getByRole('button', { name: 'Valet ♣' }).press('Enter');
  await page.getByRole('button', { name: '9 ♣' }).press('Enter');
  await command.press('Enter');
  await expect(page.locator('.hand-card')).toHaveCount(2);
  // The card that was played has gone from the page, and the focus would be lost with it; the
  // first remaining card takes it.
  await expect(page.locator('.hand-card').first()).toBeFocused();
});

test('a double tap takes a hand back without playing from it', async ({ page }) => {
  // The hand starts in the care of a temporary bot, and the clock state below names the same
  // player, so the button for taking it back is there.
  const offline = setTemporaryBot(
    localGame({ hands: ['Jc 9c 3d', '4h 6h', '4d 6d'], top: '7c' }),
    'you',
    true,
  );
  offline.turnClockState = {
    gameId: 'local',
    turn: null,
    inactivity: { you: 2 },
    temporaryBotIds: ['you'],
    pausedAt: null,
  };
  await page.clock.install({ time: 0 });
  await asReturningPlayer(page, { offline, offlineId: 'local', settings: { motion: false } as Settings });
  await page.goto('/');
  await page.getByRole('button', { name: 'Reprendre ma main au robot temporaire' }).dblclick();
  await expect(page.getByRole('heading', { name: 'Votre tour' })).toBeVisible();
  // The second tap falls on whatever has taken the button's place. All three cards must still be
  // there, neither played nor added to.
  await expect(page.locator('.hand-card')).toHaveCount(3);
});

test('one long action at a time; a table found meanwhile is joined after it', async ({ page }) => {
  await asReturningPlayer(page);
  const asked: string[] = [];
  const answers: (() => void)[] = [];
  await page.route('**/v1/rooms/*/join', async (route) => {
    // The code is the last part but one of the address: '/v1/rooms/AAAAAA/join' gives 'AAAAAA'.
    // Each request then waits until the test calls its entry in `answers`.
    asked.push(route.request().url().split('/').at(-2)!);
    await new Promise<void>((answer) => answers.push(answer));
    await route.fulfill({ status: 404, json: { error: 'Salon introuvable.' } });
  });
  await page.goto('/');
  const join = (code: string) =>
    page.evaluate((detail) => dispatchEvent(new CustomEvent('korvane-discovery-join', { detail })), code);
  await join('AAAAAA');
  await expect(page.locator('#network-status')).toHaveText('Connexion à la table…');
  await expect(tab(page, 'Profil')).toBeDisabled();
  // Two tables turn up while the first request is still open. Only the latest is kept, so BBBBBB
  // is never asked for.
  await join('BBBBBB');
  await join('CCCCCC');
  await expect.poll(() => asked).toEqual(['AAAAAA']);
  answers[0]!();
  // The whole list is compared, so a request for BBBBBB at any moment before this would show here.
  await expect.poll(() => asked).toEqual(['AAAAAA', 'CCCCCC']);
  answers[1]!();
  await expect(page.locator('#network-status')).toBeEmpty();
  // Both attempts have failed with 404, and the navigation must be free again all the same.
  await tab(page, 'Profil').click();
  await expect(page.locator('body')).toHaveAttribute('data-route', 'profile');
});

test('the turn does not run while the page is out of sight', async ({ page }) => {
  await page.clock.install({ time: 0 });
  const settings = { motion: false } as Settings;
  await asReturningPlayer(page, { ...tableInPlay(), settings });
  await page.goto('/');
  const countdown = page.getByRole('timer');
  await expect(countdown).toHaveText(/^0:4\d$/);
  // The clock stands still from here, so the text can be read and compared without a second
  // passing in between.
  await page.clock.pauseAt(30_000);
  const left = (await countdown.textContent())!;

  await show(page, false);
  // A minute is longer than what the countdown had left, so a clock that ran on unseen would have
  // ended the turn.
  await page.clock.runFor(60_000);
  await show(page, true);
  await expect(countdown).toHaveText(left);
  await page.clock.runFor(5000);
  await expect(countdown).not.toHaveText(left);
});

test('the question that a card asks ends with the turn', async ({ page }) => {
  await page.clock.install({ time: 0 });
  // Four cards are due, and the queen in the hand asks who is to receive them.
  const attack = { amount: 4, hasJoker: false, lastRank: '7', sourceId: 'P3' } as const;
  const offline = localGame({ hands: ['Qc 9h 3d', '4h 6h', '4d 6d'], top: '7c', attack });
  const settings = { motion: false } as Settings;
  await asReturningPlayer(page, { offline, offlineId: 'local', settings });
  await page.goto('/');
  await expect(page.getByRole('timer')).toBeVisible();
  await page.getByRole('button', { name: 'Reine ♣' }).click();
  await page.getByRole('button', { name: 'Poser 1 carte(s)' }).click();
  const question = page.getByRole('dialog', { name: 'Qui recevra la pénalité ?' });
  await expect(question).toBeVisible();
  await page.clock.runFor(46_000);
  await expect(question).toBeHidden();
  // The queen was not played: three cards in the hand and the four of the penalty make seven.
  await expect(page.locator('.hand-card')).toHaveCount(7);
});

test('a game played in another tab is neither undone nor forgotten', async ({ page, context }) => {
  await asReturningPlayer(page);
  await page.goto('/#settings');
  // Tabs of one context share their storage but not their memory, so the first tab knows nothing
  // yet of the game that starts here.
  const other = await context.newPage();
  await other.goto('/');
  await other.getByRole('button', { name: 'Un duel' }).click();
  await other.getByRole('button', { name: 'Lancer la partie' }).click();
  await expect(other.locator('.hand-card')).toHaveCount(4);
  // This saves from the tab that was opened before the game. Writing its own old state as a whole
  // would wipe the game out.
  await page.getByRole('switch', { name: /^Effets et musique/ }).click();
  const { offline, settings } = await saved(page);
  expect(settings.sound).toBe(false);
  expect(offline?.phase).toBe('playing');

  await show(page, false);
  await show(other, true);
  await expect(other.getByRole('heading', { name: 'Votre tour' })).toBeVisible({ timeout: 30_000 });
  await other.getByRole('button', { name: 'Piocher une carte', exact: true }).click();
  await expect(other.locator('.hand-card')).not.toHaveCount(4);
  // Counted rather than assumed, because the first tab has to show this same number later.
  const cards = await other.locator('.hand-card').count();
  await show(other, false);
  // Back in sight, the first tab must take up the newer game from storage before it is resumed.
  await show(page, true);
  await tab(page, 'Accueil').click();
  await page.getByRole('button', { name: 'Reprendre' }).click();
  await expect(page.locator('.hand-card')).toHaveCount(cards);
});

test('a table that can’t be found again does not lock the application', async ({ page, game }) => {
  const server = new URL(game.url).origin;
  await asReturningPlayer(page, { activeSession: { mode: 'online', code: 'ABC123', server }, server });
  // Replaced once the join request arrives; calling it then lets the server's refusal through.
  let fail = () => {};
  await page.route('**/v1/rooms/ABC123/join', async (route) => {
    await new Promise<void>((answer) => {
      fail = answer;
    });
    await route.fulfill({ status: 503, json: { error: 'Le serveur se repose.' } });
  });
  // Set up before the page opens, so that an early request is not missed. From then on the table
  // is being looked for, and no answer comes yet.
  const attempt = page.waitForRequest('**/join');
  await page.goto('/');
  await attempt;
  await page.goBack();
  await expect(toast(page)).toHaveText('Retrouvons votre table avant de quitter le tournoi.');
  await expect(page).toHaveURL(/#game$/);

  fail();
  await expect(page.getByText('Le serveur se repose.')).toBeVisible();
  // After the refusal the same step back is allowed: the player is held only as long as the search
  // goes on.
  await page.goBack();
  await expect(page.locator('body')).toHaveAttribute('data-route', 'home');
  await tab(page, 'Profil').click();
  await expect(page.locator('body')).toHaveAttribute('data-route', 'profile');

  // Failing has not erased the session, so the reload asks for the room again. This time the
  // request is left open.
  const again = page.waitForRequest('**/join');
  await page.reload();
  await again;
  await expect(page, 'the next start tries again').toHaveURL(/#game$/);
});

test('what can’t be downloaded is told in the player’s language', async ({ page }) => {
  await asReturningPlayer(page, { setup: { players: 14, difficulty: 'normal', decks: 1, botProfiles: [] } });
  // Cuts off the code of the shop along with the server, so the button's next screen can't be
  // loaded.
  await page.route(/\/(bundle\/store|v1\/|health$)/, (route) => route.abort());
  await page.goto('/#setup');
  await page.getByRole('button', { name: 'Ajouter un paquet' }).click();
  await expect(toast(page)).toHaveText(/^Cet écran n’a pas pu s’ouvrir\./);
});

test('nothing waits for the server, and playing goes on without it', async ({ page, game }) => {
  const filesHaveCome = filesOf(page);
  // A route that does nothing leaves the request open for good, neither answered nor failed.
  // Anything that waits for the server would hang here.
  await page.route(/\/(v1\/|health$)/, () => {});
  await asReturningPlayer(page);
  await page.goto('/');
  await page.getByRole('button', { name: 'Un duel' }).click();
  await page.getByRole('button', { name: 'Lancer la partie' }).click();
  const cards = page.locator('.hand-card');
  await expect(cards).toHaveCount(4);
  // The server also delivers the page's files, so they must have arrived before it stops.
  await filesHaveCome();

  await game.stop();
  await page.unrouteAll();
  await expect(page.getByRole('heading', { name: 'Votre tour' })).toBeVisible({ timeout: 30_000 });
  await page.getByRole('button', { name: 'Piocher une carte', exact: true }).click();
  await expect.poll(() => cards.count()).toBeGreaterThan(4);
  // A picture that has not loaded has a width of 0. The drawn card appears after the server has
  // stopped, so its picture must have been fetched earlier.
  const isDrawn = (picture: HTMLImageElement) => picture.naturalWidth > 0;
  expect(await cards.last().locator('img').evaluate(isDrawn)).toBe(true);
  await page.goBack();
  await page.getByRole('button', { name: 'Confirmer mon abandon' }).click();
  await page.setViewportSize({ width: 1280, height: 800 });
  await page.getByRole('button', { name: 'Paramètres' }).click();
  const sound = page.getByRole('switch', { name: /^Effets et musique/ });
  await sound.click();
  await expect(sound).not.toBeChecked();
  expect((await saved(page)).settings.sound).toBe(false);
});

test('the first table is furnished even if the connection has gone before it', async ({ page, game }) => {
  const filesHaveCome = filesOf(page);
  await asReturningPlayer(page);
  await page.goto('/');
  await filesHaveCome();
  // Unlike in the test before, no table has been opened yet, so the pictures of the table must
  // already be on the device.
  await game.stop();
  await page.getByRole('button', { name: 'Un duel' }).click();
  await page.getByRole('button', { name: 'Lancer la partie' }).click();
  await expect(page.locator('.hand-card')).toHaveCount(4);
  await expect(page.locator('.game-chair')).toHaveCount(2);
  // Returns the addresses of pictures without content, so a failure names them. A picture still
  // loading counts as empty too, hence the polling.
  const empty = () =>
    page
      .locator('img')
      .evaluateAll((pictures) =>
        (pictures as HTMLImageElement[]).filter((picture) => !picture.naturalWidth).map(({ src }) => src),
      );
  await expect.poll(empty).toEqual([]);
  await page.goBack();
  await page.getByRole('button', { name: 'Confirmer mon abandon' }).click();
  // Without a picture on the page the list would be empty for the wrong reason, so one has to be
  // there first.
  await expect(page.locator('.brand img')).toHaveCount(1);
  await expect.poll(empty).toEqual([]);
});
