/*
 * Opens several pages in one browser context, so that they share local storage, and checks that
 * what happens to the player in one page reaches the others. `openTab` brings up a page as a guest
 * and returns once the stored state holds one entry in `auths`; `enter` sends the account form and
 * `createRoom` puts a page into a room. The tests then act in one tab and look for the effect on
 * another page or in the stored state. As the storage is common to the tabs of a context, `saved`
 * reads the same record through whichever of them is asked.
 */
import type { BrowserContext, Page } from '@playwright/test';
import type { SavedState } from '../app/core/state';
import { asReturningPlayer, expect, test } from './game-server';
import { withoutGraphics } from './no-graphics';

// One player, and several tabs of one browser.

const PASSWORD = 'une longue nuit de jeu';
const GUEST = { profile: { name: 'Maud', avatar: 'toon-3' }, rulePresets: [{ name: 'De Maud' }] };

const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click();
/**
 * Changes the route inside the running page by an event, without loading the page anew, so what
 * the tab holds in memory is still there afterwards.
 */
const go = (page: Page, route: string) =>
  page.evaluate((detail) => dispatchEvent(new CustomEvent('korvane-extra-route', { detail })), route);
const saved = (page: Page) =>
  page.evaluate(() => JSON.parse(localStorage.getItem('korvane.v1')!) as SavedState);

async function openTab(context: BrowserContext, route: string): Promise<Page> {
  const tab = await context.newPage();
  await asReturningPlayer(tab, GUEST);
  await tab.goto(`/#${route}`);
  // The entry must be stored before the next tab opens, because that tab is to find this guest in
  // the shared storage.
  await expect.poll(async () => Object.keys((await saved(tab)).auths ?? {})).toHaveLength(1);
  return tab;
}

/**
 * Returns as soon as the form is sent, without waiting for the outcome, since callers expect
 * different ones: a new heading, a choice between two saves, or a refusal.
 */
async function enter(tab: Page, kind: 'Connexion' | 'Inscription', email: string): Promise<void> {
  await go(tab, 'account');
  // The first press picks the form, the last one sends it.
  await press(tab, kind);
  // `.?` lets one character stand between the hyphen and "mail", such as an invisible one that
  // prevents a line break.
  await tab.getByLabel(/^Adresse e-.?mail/).fill(email);
  // Without `exact` this would also match "Confirmer le mot de passe", as labels are otherwise
  // compared by part and without regard to case.
  await tab.getByLabel('Mot de passe', { exact: true }).fill(PASSWORD);
  if (kind === 'Inscription') {
    await tab.getByLabel('Confirmer le mot de passe').fill(PASSWORD);
    await tab.getByRole('checkbox').check();
  }
  await press(tab, kind === 'Connexion' ? 'Se connecter' : 'Créer mon compte');
}

async function createRoom(tab: Page): Promise<void> {
  await go(tab, 'online');
  await tab.getByRole('button', { name: 'Créer ou rejoindre' }).click();
  await press(tab, 'Créer mon salon');
  await expect(tab.locator('.room-code')).toBeVisible();
}

test('whoever registers goes on in every tab, also over a slow line: in the room, and with half a letter', async ({
  context,
}) => {
  // The awaits in the array run one after the other, so each tab is ready before the next one
  // opens.
  const [room, letter, account] = [
    await openTab(context, 'home'),
    await openTab(context, 'help'),
    await openTab(context, 'home'),
  ];
  await createRoom(room);
  await letter.locator('summary', { hasText: 'Contacter l’équipe' }).click();
  await letter.getByLabel('Sujet de la demande').fill('Le micro se coupe');
  // The server handles the registration at once, but the tab gets the answer eight seconds later.
  // In between the account exists on the server while no tab knows of it yet.
  await account.route('**/v1/account/register', async (route) => {
    const answer = await route.fetch();
    await new Promise((resolve) => setTimeout(resolve, 8000));
    await route.fulfill({ response: answer });
  });
  await enter(account, 'Inscription', 'maud@exemple.fr');
  // What the room's tab asks for in the meantime is refused.
  await room.evaluate(() => dispatchEvent(new Event('offline')));
  await expect(account.getByRole('heading', { name: /^Vérifier mon e-.?mail/ })).toBeVisible();
  await expect.poll(async () => (await saved(room)).cloud?.status).toBe('synced');
  await expect(room.locator('.room-code')).toBeVisible();
  // A count of zero passes at once when nothing is there, so this check has to come after the wait
  // for `synced`.
  await expect(room.getByText('Cette session a été déconnectée')).toHaveCount(0);
  await expect(letter.getByLabel('Sujet de la demande')).toHaveValue('Le micro se coupe');
});

test('a guest has everything back after an account has come and gone in another tab', async ({
  context,
  browser,
  baseURL,
}) => {
  // A context of its own has its own storage. The account and its save are thus made without
  // touching the guest's tabs.
  const elsewhere = await (await browser.newContext({ baseURL, reducedMotion: 'reduce' })).newPage();
  await asReturningPlayer(elsewhere, { profile: { name: 'Mireille', avatar: 'gold' } });
  await elsewhere.goto('/');
  await enter(elsewhere, 'Inscription', 'mireille@exemple.fr');
  await expect.poll(async () => (await saved(elsewhere)).cloud?.status).toBe('synced');

  const [room, account] = [await openTab(context, 'home'), await openTab(context, 'home')];
  // Puts the profile name first and the preset names after it. The guest gives `['Maud', 'De
  // Maud']` and the account `['Mireille']`, so one comparison shows both whose profile is in place
  // and that no preset of the other is left.
  const names = async () => {
    const { profile, rulePresets } = await saved(account);
    return [profile.name, ...(rulePresets as { name: string }[]).map(({ name }) => name)];
  };
  // The second round uses the same two tabs, so whatever the first sign-out leaves behind would
  // show here.
  for (const round of [1, 2]) {
    await createRoom(room);
    await enter(account, 'Connexion', 'mireille@exemple.fr');
    await press(account, 'Utiliser la sauvegarde du compte');
    await expect.poll(names).toEqual(['Mireille']);
    // The room was the guest's, and the tab follows.
    await expect(room.locator('.room-code')).toHaveCount(0);
    await expect(room.getByRole('heading', { name: /Mireille/ })).toBeVisible();
    // After a reload the name has to come from what was kept, not from the page's memory.
    await account.reload();
    await expect(account.getByRole('heading', { name: 'Mireille' })).toBeVisible();
    await go(account, 'online');
    await account.getByRole('button', { name: 'Créer ou rejoindre' }).click();
    // Typed while signed in and not sent. After the sign-out the same field must be empty for the
    // guest.
    await account.getByLabel('Nom du salon').fill(`Chez Mireille ${round}`);
    await go(account, 'account');
    await press(account, 'Se déconnecter');
    await expect.poll(names).toEqual(['Maud', 'De Maud']);
    await go(account, 'online');
    await account.getByRole('button', { name: 'Créer ou rejoindre' }).click();
    await expect(account.getByLabel('Nom du salon')).toHaveValue('');
  }
});

test('a game in another tab holds the player as long as it runs, also when that tab is closed', async ({
  context,
}) => {
  const [account, room] = [await openTab(context, 'home'), await openTab(context, 'home')];
  await createRoom(room);
  await press(room, 'Ajouter un robot');
  await press(room, 'Lancer la partie');
  await expect(room.locator('.game-table')).toBeVisible();
  // Read while the page is open, because a closed page can evaluate nothing. Code and token are
  // needed below to leave the room.
  const { activeSession, auths } = await saved(room);
  await room.close();
  // Imitates the browser's own `online` event, upon which the tab is expected to look at the
  // server's state again.
  const hearFromServer = () => account.evaluate(() => dispatchEvent(new Event('online')));
  const wayBack = account.getByText('Votre table vous attend');
  await hearFromServer();
  await expect(wayBack).toBeVisible();
  await enter(account, 'Inscription', 'maud@exemple.fr');
  await expect(account.getByText(/^Terminez ou quittez la partie en ligne/).first()).toBeVisible();

  // The tab that played is gone, so the player leaves by a direct request with the guest's token.
  // The account tab learns of it only through the next `online` event.
  await account.request.post(`/v1/rooms/${activeSession!.code}/message`, {
    headers: { Authorization: `Bearer ${Object.values(auths)[0]!.token}` },
    data: { type: 'leaveSalon' },
  });
  await go(account, 'home');
  await hearFromServer();
  await expect(wayBack).toHaveCount(0);
  // The same address as in the attempt that was held back, which must therefore not have used it
  // up.
  await enter(account, 'Inscription', 'maud@exemple.fr');
  await expect(account.getByRole('heading', { name: /^Vérifier mon e-.?mail/ })).toBeVisible();
});

test('what somebody was changing of their profile is not kept as that of the next player; a salon is arranged further', async ({
  context,
}) => {
  const [account, profile] = [await openTab(context, 'home'), await openTab(context, 'profile')];
  await enter(account, 'Inscription', 'maud@exemple.fr');
  // Opened without `openTab`, which would hand the guest's data to `asReturningPlayer` once more
  // although an account is now signed in.
  const salon = await context.newPage();
  await withoutGraphics(salon);
  await salon.goto('/#salon');
  await salon.getByRole('searchbox', { name: 'Chercher un modèle' }).pressSequentially('sellier');
  await salon.locator('[data-universe-model]', { hasText: 'Table Indigo aux Points Sellier' }).click();
  const status = salon.locator('[data-universe-save-status]');
  await expect(status).toHaveText('Prêt à enregistrer');
  // Waits until this tab shows the account; otherwise the text below could be typed into the
  // guest's profile.
  await expect(profile.getByText('Résultats officiels du compte')).toBeVisible();
  await press(profile, 'Modifier mon profil');
  await profile.getByLabel('Présentation').fill('Seulement pour mon compte');
  await account.reload();
  await go(account, 'account');
  await press(account, 'Se déconnecter');
  // The tab must have turned to the guest before the editor is opened again, or the old form would
  // be examined.
  await expect(profile.getByText('Profil invité')).toBeVisible();
  await press(profile, 'Modifier mon profil');
  await expect(profile.getByLabel('Présentation')).toHaveValue('');
  // The unsaved choice in the salon outlasts the sign-out, unlike the profile text.
  await expect(status).toHaveText('Prêt à enregistrer');
});

test('a session that has ended leaves no tab behind in a room that answers no more', async ({ context }) => {
  const [account, room] = [await openTab(context, 'home'), await openTab(context, 'home')];
  await enter(account, 'Inscription', 'maud@exemple.fr');
  await expect.poll(async () => (await saved(account)).cloud?.status).toBe('synced');
  await createRoom(room);
  // The token has to be read before the session ends, as the logout below is sent with it.
  const { auths } = await saved(room);
  // The other tab is the first to hear of it.
  await room.route('**/v1/**', (route) => route.abort());
  // Goes out as a direct request, so neither page notices it. The `online` event then makes the
  // account tab ask, while the room's tab, whose own requests are aborted, depends on the other
  // one.
  await account.request.post('/v1/account/logout', {
    headers: { Authorization: `Bearer ${Object.values(auths)[0]!.token}` },
    data: { all: true },
  });
  await account.evaluate(() => dispatchEvent(new Event('online')));
  for (const tab of [account, room])
    await expect(tab.getByText('Cette session a été déconnectée').first()).toBeVisible();
  await expect(room.locator('.room-code')).toHaveCount(0);
});
