/*
 * Plays through the life of an account in real pages against a test server: registration,
 * synchronising between devices and tabs, a lost password, deletion and failing mail. A browser
 * context stands for a device, since it has its own storage, and pages within one context are tabs
 * sharing it. Checks look both at the texts on screen and at the state in `localStorage`.
 * Synchronising happens in the background, so its results are mostly polled for.
 */
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Browser, BrowserContext, Page } from '@playwright/test';
import type { SavedState } from '../app/core/state';
import { asReturningPlayer, expect, openServer, type TestServer, test } from './game-server';
import { accessibilityFaults, faultsInEveryWindow } from './page-faults';

const PASSWORD = 'une longue nuit de jeu';
const EMAIL = 'mireille@exemple.fr';

const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click();
/**
 * Changes the route through an event inside the running page, so nothing is reloaded and what the
 * application holds in memory stays.
 */
const go = (page: Page, route: string) =>
  page.evaluate((detail) => dispatchEvent(new CustomEvent('korvane-extra-route', { detail })), route);
/**
 * Reads what the device has really stored, which the screen alone would not prove.
 */
const saved = (page: Page) =>
  page.evaluate(() => JSON.parse(localStorage.getItem('korvane.v1')!) as SavedState);
/** The code as the mail shows it, with a space in the middle. */
const lastCode = async ({ mailTo }: TestServer) => /\d{3} \d{3}/.exec(await mailTo(EMAIL))![0];

/**
 * Stops right after sending, because the test with failing mail needs the form without the outcome
 * that `register` waits for.
 */
async function fillRegistration(page: Page): Promise<void> {
  await go(page, 'account');
  await press(page, 'Inscription');
  // The pattern leaves room for one more character after the hyphen, so the label is found with or
  // without it.
  await page.getByLabel(/^Adresse e-.?mail/).fill(EMAIL);
  await page.getByLabel('Mot de passe', { exact: true }).fill(PASSWORD);
  await page.getByLabel('Confirmer le mot de passe').fill(PASSWORD);
  await page.getByRole('checkbox').check();
  await press(page, 'Créer mon compte');
}

async function register(page: Page): Promise<void> {
  await fillRegistration(page);
  await expect(page.getByRole('heading', { name: /^Vérifier mon e-.?mail/ })).toBeVisible();
}

/**
 * Expects the login form to be open and does not wait for the outcome: depending on what the
 * device holds, that is a finished sync, a question or a refusal.
 */
async function signIn(page: Page, password = PASSWORD): Promise<void> {
  await page.getByLabel(/^Adresse e-.?mail/).fill(EMAIL);
  await page.getByLabel('Mot de passe', { exact: true }).fill(password);
  await press(page, 'Se connecter');
}

/** Another device of the same player, with what it holds already. */
async function anotherDevice(browser: Browser, baseURL: string, held: Partial<SavedState>): Promise<Page> {
  // A new context rather than a new page: it shares neither storage nor session with the first
  // device.
  const page = await (await browser.newContext({ baseURL, reducedMotion: 'reduce' })).newPage();
  await asReturningPlayer(page, { profile: { name: 'Joueur', avatar: 'gold' }, ...held });
  await page.goto('/#account');
  await signIn(page);
  return page;
}

async function introduce(page: Page, text: string): Promise<void> {
  await go(page, 'profile');
  await press(page, 'Modifier mon profil');
  await page.getByLabel('Présentation').fill(text);
  await press(page, 'Enregistrer');
}

test('a second device finds everything, and one with choices of its own is asked first', async ({
  page,
  browser,
  baseURL,
  game,
}) => {
  await asReturningPlayer(page, {
    profile: { name: 'Mireille', avatar: 'toon-3' },
    salon: { feltColor: '#7b3141' } as SavedState['salon'],
    rulePresets: [{ name: 'Soirée longue' }],
  });
  await page.goto('/');
  await register(page);
  // Typed key by key and with its space, just as a player would copy it from the mail.
  await page.getByLabel('Code à 6 chiffres').pressSequentially(await lastCode(game));
  await press(page, 'Vérifier mon adresse');
  await press(page, 'Continuer avec mon compte');
  await expect(page.getByText('Adresse vérifiée')).toBeVisible();
  await expect(page.getByText('Profil, univers et préférences synchronisés.')).toBeVisible();

  const found = {
    profile: { name: 'Mireille', avatar: 'toon-3' },
    salon: { feltColor: '#7b3141' },
    rulePresets: [{ name: 'Soirée longue' }],
  };
  // This device holds no more than the plain guest profile, so the account's data arrives without
  // a question.
  const laptop = await anotherDevice(browser, baseURL!, {});
  await expect.poll(() => saved(laptop)).toMatchObject(found);

  // A name and avatar of its own are choices that could be lost, so this device has to be asked.
  const own = { profile: { name: 'Momo', avatar: 'anime-2' } };
  const tablet = await anotherDevice(browser, baseURL!, own);
  await expect(tablet.getByText('Choisissez les données à utiliser sur cet appareil.')).toBeVisible();
  // While the question is open, the device's own data must still be untouched.
  expect(await saved(tablet)).toMatchObject(own);
  await press(tablet, 'Utiliser la sauvegarde du compte');
  await expect.poll(() => saved(tablet)).toMatchObject(found);
  // Taking the account's data must have set the old data aside; this brings it back.
  await press(tablet, 'Restaurer ma copie locale précédente');
  await expect.poll(() => saved(tablet)).toMatchObject(own);
});

test('two devices that change the same thing offline are asked once, and nothing gets lost', async ({
  page,
  browser,
  baseURL,
  game,
}) => {
  await asReturningPlayer(page, { profile: { name: 'Mireille', avatar: 'toon-3' } });
  await page.goto('/');
  await register(page);
  const laptop = await anotherDevice(browser, baseURL!, {});
  await expect(laptop.getByText('Profil, univers et préférences synchronisés.')).toBeVisible();

  let sent = 0;
  page.on('request', (request) => {
    // Counts uploads of the first device alone; those of the laptop are not seen by this listener.
    if (request.url().endsWith('/v1/sync') && request.method() === 'POST') sent++;
  });
  // The server goes away, not the browser's network, so both devices make their changes without
  // being able to send them.
  await game.stop();
  await introduce(page, 'Du téléphone');
  await introduce(laptop, 'De l’ordinateur');
  const status = async (device: Page) => (await saved(device)).cloud?.status;
  await expect.poll(() => status(page)).toBe('offline');
  await expect.poll(() => status(laptop)).toBe('offline');
  // A broken connection is tried once more. What failed then must not lead to the next request.
  await page.waitForTimeout(2500);
  // One upload and its single repeat make two.
  expect(sent).toBe(2);

  await game.start();
  // The browser itself was never offline and fires no such event on its own, so the test does it
  // to start the next sync.
  await page.evaluate(() => dispatchEvent(new Event('online')));
  await expect.poll(() => status(page)).toBe('synced');
  // The first device has already synced, so the laptop now meets a newer state on the server and
  // must ask.
  await laptop.evaluate(() => dispatchEvent(new Event('online')));
  await expect(
    laptop.getByText('Des choix ont aussi été modifiés sur un autre appareil.').first(),
  ).toBeVisible();
  await go(laptop, 'account');
  await press(laptop, 'Garder mes choix de cet appareil');
  await expect.poll(() => status(laptop)).toBe('synced');
  // The first device has to fetch again before it can show what was decided on the laptop.
  await page.evaluate(() => dispatchEvent(new Event('online')));
  await expect.poll(async () => (await saved(page)).profile.bio).toBe('De l’ordinateur');

  // The server takes a change, and both its answers get lost: that is nobody else's change.
  let lost = 0;
  await page.route('**/v1/sync', async (route) => {
    // Requests other than POST return before the counter moves. The first two uploads see 0 and 1
    // and lose their answers; the third sees 2 and goes through.
    if (route.request().method() !== 'POST' || lost++ > 1) return route.continue();
    // `fetch` lets the server carry out the change, and `abort` then hides its answer from the
    // page.
    await route.fetch();
    await route.abort();
  });
  await introduce(page, 'Bonsoir');
  await expect.poll(() => status(page)).toBe('offline');
  // The server already holds the previous text, which this device does not know. The sync must
  // recognise it as the device's own change and finish without a question.
  await introduce(page, 'Bonne nuit');
  await expect.poll(() => status(page)).toBe('synced');
  expect((await saved(page)).profile.bio).toBe('Bonne nuit');
});

/**
 * Sorted, because the order in which two tabs saved their configurations is not what is being
 * tested.
 */
const names = async (page: Page) =>
  ((await saved(page)).rulePresets as { name: string }[]).map(({ name }) => name).sort();

async function openTab(context: BrowserContext, held: Partial<SavedState>, route: string): Promise<Page> {
  const tab = await context.newPage();
  await asReturningPlayer(tab, held);
  await tab.goto(`/#${route}`);
  // The next one finds who plays here.
  await expect.poll(async () => Object.keys((await saved(tab)).auths ?? {})).toHaveLength(1);
  return tab;
}

/**
 * The second round finds the panel open already, so its title is clicked only while the field is
 * out of sight. Waiting for the delete button makes sure the entry is listed before the other tab
 * goes on.
 */
async function keepConfiguration(tab: Page, name: string): Promise<void> {
  if (!(await tab.getByLabel('Nom de la configuration').isVisible()))
    await tab.getByText('Mes configurations').first().click();
  await tab.getByLabel('Nom de la configuration').fill(name);
  await press(tab, 'Enregistrer cette configuration');
  await expect(tab.getByRole('button', { name: `Supprimer ${name}` })).toBeVisible();
}

test('two tabs keep what was made in either of them, also with an account', async ({
  context,
  browser,
  baseURL,
}) => {
  const awa = { profile: { name: 'Awa', avatar: 'gold' } };
  // The awaits in the list run one after the other, so the second tab opens when the first already
  // has its identity stored.
  const [one, other] = [await openTab(context, awa, 'setup'), await openTab(context, awa, 'setup')];
  // The tabs take turns twice, so each saves after the other has. A tab writing back an outdated
  // list would lose an entry here.
  for (const round of [1, 2]) {
    await keepConfiguration(one, `Soir d’été ${round}`);
    await keepConfiguration(other, `Noël ${round}`);
  }
  // Deletes in one tab what was made in the other; the first tab must follow and not bring it
  // back.
  await press(other, 'Supprimer Soir d’été 1');
  const kept = ['Noël 1', 'Noël 2', 'Soir d’été 2'];
  await expect.poll(() => names(one)).toEqual(kept);
  await expect(one.getByRole('button', { name: /^Supprimer Soir d’été/ })).toHaveCount(1);
  await one.close();

  await register(other);
  await expect.poll(async () => (await saved(other)).cloud?.status).toBe('synced');
  const device = await browser.newContext({ baseURL, reducedMotion: 'reduce' });
  // The guest has a configuration of its own, so signing in asks first. Once the account's data is
  // chosen, that entry must be gone from the list.
  const bea = { profile: { name: 'Bea', avatar: 'gold' }, rulePresets: [{ name: 'De l’invitée' }] };
  const [first, second] = [await openTab(device, bea, 'account'), await openTab(device, bea, 'setup')];
  await signIn(first);
  await press(first, 'Utiliser la sauvegarde du compte');
  await expect.poll(() => names(first)).toEqual(kept);
  // This tab was open before the sign-in next to it. It has to add to the account's list, not to
  // the guest's list it started with.
  await keepConfiguration(second, 'Pâques');
  // `names` sorts, so the expected list must be sorted too: the new entry belongs between the N
  // and S names, not at the end.
  const all = [...kept, 'Pâques'].sort();
  expect(await names(second)).toEqual(all);
  const fetched = async () => {
    // Each poll asks for a fresh sync, as the second device's change may not have reached the
    // server at the first try.
    await other.evaluate(() => dispatchEvent(new Event('online')));
    return names(other);
  };
  await expect.poll(fetched).toEqual(all);
});

test('a forgotten password signs every device out, and each finds its way on', async ({
  page,
  browser,
  baseURL,
  game,
}) => {
  await asReturningPlayer(page, { profile: { name: 'Mireille', avatar: 'toon-3' } });
  await page.goto('/');
  await register(page);
  // The account must have its profile on the server before another device can find it there.
  await expect.poll(async () => (await saved(page)).cloud?.status).toBe('synced');

  const context = await browser.newContext({ baseURL, reducedMotion: 'reduce' });
  const laptop = await context.newPage();
  await asReturningPlayer(laptop, { profile: { name: 'Joueur', avatar: 'gold' } });
  await laptop.goto('/#account');
  await press(laptop, 'Mot de passe oublié ?');
  await laptop.getByLabel(/^Adresse e-.?mail du compte/).fill(EMAIL);
  await press(laptop, 'Recevoir le code');
  const renewed = 'encore une longue nuit';
  const choose = async (code: string) => {
    await laptop.getByLabel('Code à 6 chiffres').fill(code);
    await laptop.getByLabel('Nouveau mot de passe', { exact: true }).fill(renewed);
    await laptop.getByLabel('Confirmer le mot de passe').fill(renewed);
    await press(laptop, 'Enregistrer mon nouveau mot de passe');
  };
  // The registration mail went to the same mailbox, so the text of the new mail is waited for
  // before codes are read.
  await expect.poll(() => game.mailTo(EMAIL)).toContain('Votre nouveau mot de passe');
  // The first code is used up by wrong guesses below; the second has to work in spite of that.
  const [code, second] = (await game.mailTo(EMAIL)).match(/\d{3} \d{3}/g)!;
  // Differs from the first code even if that happens to be all zeros.
  const wrong = code === '000 000' ? '000001' : '000000';
  await choose(wrong);
  await expect(laptop.getByText('Ce code est incorrect')).toBeVisible();
  // Four direct requests and the one made through the form add up to five wrong guesses. After
  // those even the right first code is refused.
  for (let guess = 0; guess < 4; guess++)
    await laptop.request.post('/v1/account/reset', {
      data: { email: EMAIL, code: wrong, password: renewed },
    });
  await choose(code!);
  await expect(laptop.getByText('Ce code est incorrect')).toBeVisible();
  await choose(second!);
  await press(laptop, 'Se connecter avec mon nouveau mot de passe');
  await signIn(laptop, renewed);
  // The name comes from the account, whereas this device started with the plain guest's, so the
  // sign-in brought the data along.
  await expect(laptop.getByRole('heading', { name: 'Mireille' })).toBeVisible();

  // The first device learns that its session has ended at its next contact with the server, which
  // this event brings about.
  await page.evaluate(() => dispatchEvent(new Event('online')));
  await expect(page.getByText('Reconnectez-vous pour reprendre votre compte.')).toBeVisible();
  await press(page, 'Continuer avec un nouveau profil invité');
  // Opening a room shows that the new guest can really play online, not merely that the old
  // account has left the screen.
  await go(page, 'online');
  await page.getByRole('button', { name: 'Créer ou rejoindre' }).click();
  await press(page, 'Créer mon salon');
  await expect(page.locator('.room-code')).toBeVisible();
});

test('a deleted account does not come back with the next guest of the device', async ({ page }) => {
  await asReturningPlayer(page, {
    profile: { name: 'Mireille', avatar: 'toon-3' },
    rulePresets: [{ name: 'Chez Mireille' }],
  });
  await page.goto('/');
  await register(page);
  // Gives the account a text of its own that can be searched for after the deletion.
  await introduce(page, 'Je joue le soir.');
  await go(page, 'account');
  await press(page, 'Mon compte');
  // What the account still had to be told comes before.
  await expect(page.getByText('Profil, univers et préférences synchronisés.')).toBeVisible();
  await page.getByText('Supprimer mon compte').click();
  await page.getByLabel('Mot de passe actuel').fill(PASSWORD);
  await page.getByLabel('Écrivez SUPPRIMER').fill('SUPPRIMER');
  // Collects request bodies from just before the deletion, so anything of the old account passed
  // on to the next guest would be in here.
  const told: string[] = [];
  page.on('request', (request) => {
    // The last changes of the account itself may still be on their way.
    if (!request.url().endsWith('/v1/sync')) told.push(request.postData() ?? '');
  });
  await press(page, 'Supprimer définitivement mon compte');
  await expect(page.getByText('Votre compte serveur a été supprimé.')).toBeVisible();
  await introduce(page, 'Bonjour à tous.');
  // Waits until the new guest's text has been sent. Otherwise the check after it could pass simply
  // because nothing had gone out yet.
  await expect.poll(() => told.join()).toContain('Bonjour à tous.');
  expect(told.join()).not.toMatch(/Mireille|Je joue le soir/);
  // The device itself must be back to the plain guest, without the configuration of the deleted
  // account.
  expect(await saved(page)).toMatchObject({ profile: { name: 'Joueur' }, rulePresets: [] });
});

// Needs a server of its own, because its mail has to fail and later recover. The flag is read at
// each mail, so changing it repairs the running server without a restart.
test('asks for no code when the mail with it could not be sent', async ({ page }) => {
  const data = await mkdtemp(join(tmpdir(), 'korvane-test-'));
  let isBroken = true;
  const mail = async () => {
    if (isBroken) throw new Error('The mail server is out of order');
  };
  const server = await openServer(data, { mail });
  await asReturningPlayer(page);
  await page.goto(server.url);
  await fillRegistration(page);
  const unsent = page.getByText(/^L’e-.?mail avec votre code n’a pas pu être envoyé\./);
  await expect(unsent).toBeVisible();
  // A field for a code that was not sent would leave the player stuck, so it must be absent and
  // not just empty.
  await expect(page.getByLabel('Code à 6 chiffres')).toHaveCount(0);
  isBroken = false;
  await press(page, 'Renvoyer le code');
  await expect(page.getByText('Un nouveau code vous a été envoyé.')).toBeVisible();
  await expect(unsent).toHaveCount(0);
  // The server stops before its data folder is removed, so that it is not still using the files.
  await server.stop();
  await rm(data, { recursive: true });
});

test('every form of the account can be read and reached in every window', async ({ page }) => {
  // Triples the time limit, since each form is measured in several windows.
  test.slow();
  await asReturningPlayer(page);
  await page.goto('/#account');
  const check = async (form: string) => {
    // Soft checks note a fault and go on, so one run covers the remaining forms too; the form's
    // name tells which one failed.
    expect.soft(await faultsInEveryWindow(page), form).toEqual([]);
    expect.soft(await accessibilityFaults(page), form).toEqual([]);
  };
  await expect(page.getByRole('heading', { name: 'Retrouvez votre compte' })).toBeVisible();
  await check('login');
  await press(page, 'Mot de passe oublié ?');
  await check('forgot');
  await press(page, 'J’ai déjà un code');
  await check('reset');
  await register(page);
  await check('verify');
  await press(page, 'Revenir à mon compte');
  await page.evaluate(() => {
    // Closed sections hide their content from the measurements, so they are opened first.
    for (const section of document.querySelectorAll('details')) section.open = true;
  });
  await check('account');
  await press(page, 'Sécurité du compte');
  await check('security');
});
