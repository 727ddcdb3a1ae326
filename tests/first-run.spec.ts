/*
 * Plays the opening of the game in a real browser, from the first run to the start of a table, and
 * reads the outcome from the page or from the local save. The tests of the first run begin with
 * empty storage. The others call `asReturningPlayer` before the first `goto`, because it registers
 * a script that must run ahead of the page's own. Small helpers find controls by their French
 * names, so a changed wording breaks the tests that use it.
 */
import type { Locator, Page } from '@playwright/test';
import type { SavedState } from '../app/core/state';
import { asReturningPlayer, expect, test } from './game-server';
import { accessibilityFaults, faultsInEveryWindow } from './page-faults';

const heading = (page: Page) => page.getByRole('heading', { level: 1 });
/**
 * A string name matches any part of the accessible name, whatever the case. The click fails if two
 * buttons match, so a new button whose name contains an old one can break a test.
 */
const press = (page: Page, name: string) => page.getByRole('button', { name }).click();
const open = (page: Page, section: string) => page.locator('summary', { hasText: section }).click();
/**
 * Reads what is stored, not what is drawn. Before the first save there is no entry and this gives
 * null in spite of its type, so call it only once the page has saved.
 */
const saved = (page: Page) =>
  page.evaluate(() => JSON.parse(localStorage.getItem('korvane.v1')!) as SavedState);

/**
 * The name of such a list is its label, " : " and the present choice. Stopping after the colon
 * finds the list whatever is chosen in it at the moment.
 */
async function choose(page: Page, field: string, option: string): Promise<void> {
  await page.getByRole('combobox', { name: `${field} : ` }).click();
  await page.getByRole('option', { name: option }).click();
}

/** The first moments of a page may swallow what is typed: whoever sees that types again. */
async function typeNumber(field: Locator, count: string): Promise<void> {
  // The whole block is repeated, not just the check. The inner limit of one second gives up early
  // on a lost entry, so that the next round can fill the field again.
  await expect(async () => {
    await field.fill(count);
    await expect(field).toHaveValue(count, { timeout: 1000 });
  }).toPass();
}

async function typePlayers(page: Page, count: string): Promise<void> {
  const players = page.getByRole('spinbutton', { name: 'Nombre de joueurs' });
  await typeNumber(players, count);
  // Leaves the field, as a player would. The test of the mistyped number relies on it to see where
  // the focus arrives.
  await players.press('Tab');
}

async function expectFaultless(page: Page): Promise<void> {
  // A soft expectation notes the failure and goes on, so one run reports both kinds of faults,
  // with the address of the screen as the label.
  expect.soft(await faultsInEveryWindow(page), page.url()).toEqual([]);
  expect.soft(await accessibilityFaults(page), page.url()).toEqual([]);
}

test('a newcomer holds cards after four taps', async ({ page }) => {
  await page.goto('/#shop');
  await expect(heading(page), 'whatever the address asks for').toHaveText('Votre place est à la table.');
  await expectFaultless(page);
  // Changes only the hash, without loading the page again. The first run must therefore hold its
  // ground in a running page too, not just at the opening above.
  await page.evaluate(() => void (location.hash = '#online'));
  await expect(page).toHaveURL(/#welcome$/);
  await expect(heading(page)).toHaveText('Votre place est à la table.');
  await press(page, 'Continuer en invité');
  await expect(heading(page)).toHaveText('Bienvenue !');
  await page.reload();
  await expect(heading(page), 'a reload goes on where it stopped').toHaveText('Bienvenue !');
  expect(await page.evaluate('kvBack()'), 'nothing lies behind the first run').toBe(true);
  await expect(heading(page)).toHaveText('Bienvenue !');

  await press(page, 'Plus tard');
  await expect(heading(page)).toHaveText('Bonjour, Joueur !');
  await press(page, 'Un duel');
  await press(page, 'Lancer la partie');
  // The four taps of the title are "Continuer en invité", "Plus tard", "Un duel" and "Lancer la
  // partie".
  await expect(page.locator('.hand-card')).toHaveCount(4);
});

test('nothing but memory is needed to play', async ({ page }) => {
  // Runs before the scripts of the page, so that the very first look at storage already fails.
  await page.addInitScript(() => {
    const refuse = () => {
      throw new DOMException('Storage is forbidden here.', 'SecurityError');
    };
    // The getter throws as soon as the name is read, before any method is called. A page that
    // guards only `getItem` or `setItem` would still break here.
    for (const name of ['localStorage', 'sessionStorage', 'caches'])
      Object.defineProperty(window, name, { get: refuse });
    // Browsers keep it from pages that come over plain HTTP.
    Object.defineProperty(crypto, 'randomUUID', { value: undefined });
  });
  await page.goto('/');
  await press(page, 'Continuer en invité');
  await press(page, 'Plus tard');
  await press(page, 'Un duel');
  await press(page, 'Lancer la partie');
  await expect(page.locator('.hand-card')).toHaveCount(4);
});

test('the first run ends in every tab at once', async ({ page, context }) => {
  // The first tab stands on the account form and has to go back to the choice. That it still
  // offers this choice shows that the first run is open when the second tab starts.
  await page.goto('/?account=register');
  await press(page, 'Revenir au choix du profil');
  await expect(heading(page)).toHaveText('Votre place est à la table.');
  // A page of the same context shares local storage with the first one. Nothing touches the first
  // tab from here on, so its new heading can only come from what the second tab did.
  const other = await context.newPage();
  await other.goto('/');
  await press(other, 'Continuer en invité');
  await press(other, 'Plus tard');
  await expect(heading(page)).toHaveText('Bonjour, Joueur !');
});

test('a saved configuration brings back rules, players, packs and pace', async ({ page }) => {
  await asReturningPlayer(page);
  await page.goto('/#setup');
  await typePlayers(page, '5');
  await open(page, 'Personnaliser les adversaires');
  await choose(page, 'Rythme des robots', 'Rapide');
  await open(page, 'Distribution et règles');
  await choose(page, 'Paquets de cartes', '2 paquets');
  await expect(page.getByText('4 cartes par joueur · 2 paquet(s)')).toBeVisible();
  await expect(page.getByRole('button', { name: 'Lancer la partie' })).toBeEnabled();
  await press(page, 'Toutes les règles');
  await open(page, 'Attaques et défenses');
  await choose(page, 'Pénalité du 7', '5');
  await open(page, 'Mes configurations de partie');
  // The markup must come back as plain text in the names of the buttons below. Were it read as
  // HTML, the button would be called "Supprimer Vendredi" and not be found.
  await page.getByRole('textbox', { name: 'Nom de la configuration' }).fill('  <b>Vendredi</b> ');
  await press(page, 'Enregistrer cette configuration');
  await expect(page.getByRole('button', { name: 'Supprimer <b>Vendredi</b>' })).toBeVisible();
  // Chosen after saving, so that the penalty of 5 found at the end has to come from the saved
  // configuration and not from rules left standing.
  await press(page, 'Règles classiques');

  await page.goto('/#home');
  // The step before changes only the hash. The reload makes the page start again from storage, and
  // the script of `asReturningPlayer` leaves the save alone because one exists by now.
  await page.reload();
  // A duel and the pace "Naturel" set other values than the saved ones, so bringing back five
  // players and "Rapide" is a visible change.
  await press(page, 'Un duel');
  await open(page, 'Personnaliser les adversaires');
  await choose(page, 'Rythme des robots', 'Naturel');
  await open(page, 'Mes configurations');
  await press(page, '<b>Vendredi</b> 4 cartes · 5 joueurs');
  await expect(page.getByRole('spinbutton', { name: 'Nombre de joueurs' })).toHaveValue('5');
  // Two packs make 108 cards, 54 each. Five players with 4 cards take 20, and one card lies in the
  // middle.
  await expect(page.getByText('108 cartes au total · 20 distribuées · 1 au milieu')).toBeVisible();
  const { rules, setup, settings } = await saved(page);
  expect(rules.sevenPenalty).toBe(5);
  expect(setup).toMatchObject({ players: 5, decks: 2 });
  expect(settings.botPace).toBe('quick');

  await press(page, 'Supprimer <b>Vendredi</b>');
  await expect(page.getByText('Vos configurations enregistrées apparaîtront ici.')).toBeVisible();
});

test('a mistyped number of players from an earlier version does no harm', async ({ page }) => {
  // Goes straight into the save, past whatever the field would refuse.
  const setup = { players: 400_000_000, decks: 1, difficulty: 'normal' as const, botProfiles: [] };
  await asReturningPlayer(page, { setup });
  await page.goto('/#setup');
  await open(page, 'Personnaliser les adversaires');
  // The list of opponents stops at 19, a table of 20 less the player, instead of growing with the
  // stored number. The start stays barred until a number that fits is typed.
  await expect(page.getByText('Personnaliser vos 19 adversaires')).toBeVisible();
  await expect(page.getByRole('button', { name: 'Lancer la partie' })).toBeDisabled();
  await typePlayers(page, '4');
  await expect(page.getByText('Personnaliser vos 3 adversaires'), 'the section stays open').toBeVisible();
  // The pattern is tied to the beginning only, because the present choice follows the label.
  // Drawing the opponents anew must not lose the focus that Tab has just moved.
  await expect(page.getByRole('combobox', { name: /^Difficulté/ }), 'the Tab has arrived').toBeFocused();
  await expect(page.getByRole('button', { name: 'Lancer la partie' })).toBeEnabled();
});

test('a number that is being typed counts, although the page is drawn anew meanwhile', async ({ page }) => {
  await asReturningPlayer(page);
  await page.goto('/#setup');
  const start = page.getByRole('button', { name: 'Lancer la partie' });
  const players = page.getByRole('spinbutton', { name: 'Nombre de joueurs' });
  // One pack has 54 cards. Twenty players would need 80, so the bank shows 0 and no negative
  // number; five take 20 and one card lies in the middle, which leaves 33.
  for (const [count, rest] of [
    ['20', '0'],
    ['5', '33'],
  ]) {
    // Uses `typeNumber` and not `typePlayers`: the field is not left, so the number has to count
    // while it is still being typed.
    await typeNumber(players, count!);
    await page.evaluate(() => dispatchEvent(new CustomEvent('korvane-refresh')));
    await expect(page.getByLabel('Banque de cartes').locator('b')).toHaveText(rest!);
  }
  await expect(start).toBeEnabled();
});

for (const [route, field, send] of [
  ['setup', 'Nombre de joueurs', 'Lancer la partie'],
  ['online', 'Nombre de places', 'Créer mon salon'],
] as const) {
  // Both pages share one rule for the number. The click must select what stands there, so the
  // first 5 replaces it; the second 5 makes 55, outside 2 to 20, and sending it brings the message
  // and returns the focus to the field.
  test(`${field}: a tapped number is replaced, and one that no table has is refused there`, async ({
    page,
  }) => {
    await asReturningPlayer(page);
    await page.goto(`/#${route}`);
    if (route === 'online') await press(page, 'Créer ou rejoindre');
    const number = page.getByRole('spinbutton', { name: field });
    await number.click();
    await page.keyboard.type('5');
    await expect(number).toHaveValue('5');
    await page.keyboard.type('5');
    await press(page, send);
    await expect(page.getByText('Choisissez un nombre entier de 2 à 20.')).toBeVisible();
    await expect(number).toBeFocused();
    await number.fill('3');
    await press(page, send);
    await expect(page.getByText(route === 'setup' ? '3 à la table' : '1 / 3')).toBeVisible();
  });
}

test('every screen can be read and reached at every width', async ({ page }) => {
  test.slow();
  const result = { won: true, date: 1_798_000_000_000, players: 4, mode: 'offline' } as const;
  // The long name puts the narrow widths to the test, and the one game played gives the history
  // something to show.
  await asReturningPlayer(page, {
    rulePresets: [{ name: 'Une soirée entre amis qui dure longtemps' }],
    stats: { played: 1, won: 1, rounds: 3, history: [result], seen: [] },
  });
  await page.goto('/');
  for (const route of ['home', 'setup', 'rules', 'history', 'about']) {
    // Asks the running page for the route by an event. The check of the address that follows keeps
    // the faults from being looked for on the screen before.
    await page.evaluate((detail) => dispatchEvent(new CustomEvent('korvane-extra-route', { detail })), route);
    await expect(page).toHaveURL(new RegExp(`#${route}$`));
    await expect(heading(page)).toBeVisible();
    // Closed sections hide their content from the checks, so they are opened first.
    await page.evaluate(() => {
      for (const section of document.querySelectorAll('details')) section.open = true;
    });
    await expectFaultless(page);
  }
});
