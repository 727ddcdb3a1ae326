/*
 * Saves and deletes rule presets in two tabs of one browser and then across two browser contexts
 * signed in to one account, and checks that no change overwrites another. `keepConfiguration`
 * makes a preset through the form, `register` creates the account and waits until it is synced,
 * and `names` reads the sorted presets from local storage. The list travels from the first context
 * to the server, into the second context, and back again.
 */
import type { BrowserContext, Page } from '@playwright/test';
import type { SavedState } from '../app/core/state';
import { asReturningPlayer, expect, test } from './game-server';

const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click();
const go = (page: Page, route: string) =>
  page.evaluate((detail) => dispatchEvent(new CustomEvent('korvane-extra-route', { detail })), route);
const saved = (page: Page) =>
  page.evaluate(() => JSON.parse(localStorage.getItem('korvane.v1')!) as SavedState);
/**
 * Sorted, because the test asks which presets are there and not in what order they were merged.
 */
const names = async (page: Page) =>
  ((await saved(page)).rulePresets as { name: string }[]).map(({ name }) => name).sort();

async function openTab(context: BrowserContext, held: Partial<SavedState>, route: string): Promise<Page> {
  const tab = await context.newPage();
  await asReturningPlayer(tab, held);
  await tab.goto(`/#${route}`);
  // Two tabs that open at the same moment on a new device would be two guests.
  await expect.poll(async () => Object.keys((await saved(tab)).auths ?? {})).toHaveLength(1);
  return tab;
}

async function keepConfiguration(tab: Page, name: string): Promise<void> {
  // The section may still be open from an earlier call, so it is clicked only when the field is
  // hidden.
  if (!(await tab.getByLabel('Nom de la configuration').isVisible()))
    await tab.getByText('Mes configurations').first().click();
  await tab.getByLabel('Nom de la configuration').fill(name);
  await press(tab, 'Enregistrer cette configuration');
  await expect(tab.getByRole('button', { name: `Supprimer ${name}` })).toBeVisible();
}

async function register(tab: Page, email: string): Promise<void> {
  await go(tab, 'account');
  await press(tab, 'Inscription');
  await tab.getByLabel(/^Adresse e-.?mail/).fill(email);
  await tab.getByLabel('Mot de passe', { exact: true }).fill(PASSWORD);
  await tab.getByLabel('Confirmer le mot de passe').fill(PASSWORD);
  await tab.getByRole('checkbox').check();
  await press(tab, 'Créer mon compte');
  await expect.poll(async () => (await saved(tab)).cloud?.status).toBe('synced');
}

/**
 * Declared below the function that uses it, which works because `register` runs only once the
 * module has been loaded.
 */
const PASSWORD = 'une longue nuit de jeu';
const EMAIL = 'mireille@exemple.fr';

test('two tabs keep what was made in either of them, also with an account', async ({
  context,
  browser,
  baseURL,
}) => {
  const awa = { profile: { name: 'Awa', avatar: 'gold' } };
  const [one, other] = [await openTab(context, awa, 'setup'), await openTab(context, awa, 'setup')];
  // The tabs take turns, so each writes after the other has changed the storage. A tab that wrote
  // back its own older list would lose a preset.
  for (const round of [1, 2]) {
    await keepConfiguration(one, `Soir d’été ${round}`);
    await keepConfiguration(other, `Noël ${round}`);
  }
  // Deleted in the tab that did not make it. Of the four presets three remain, and the first tab
  // must not bring the fourth back.
  await press(other, 'Supprimer Soir d’été 1');
  const kept = ['Noël 1', 'Noël 2', 'Soir d’été 2'];
  await expect.poll(() => names(one)).toEqual(kept);
  await expect(one.getByRole('button', { name: /^Supprimer Soir d’été/ })).toHaveCount(1);
  await one.close();

  await register(other, EMAIL);
  const device = await browser.newContext({ baseURL, reducedMotion: 'reduce' });
  const bea = { profile: { name: 'Bea', avatar: 'gold' }, rulePresets: [{ name: 'De l’invitée' }] };
  const [first, second] = [await openTab(device, bea, 'account'), await openTab(device, bea, 'setup')];
  await first.getByLabel(/^Adresse e-.?mail/).fill(EMAIL);
  await first.getByLabel('Mot de passe', { exact: true }).fill(PASSWORD);
  await press(first, 'Se connecter');
  await press(first, 'Utiliser la sauvegarde du compte');
  // The account's list replaces the guest's, so "De l’invitée" must be gone.
  await expect.poll(() => names(first)).toEqual(kept);
  await keepConfiguration(second, 'Pâques');
  const all = [...kept, 'Pâques'].sort();
  // This tab did not sign in itself. Its save has to build on the account's list that the other
  // tab brought, not on the guest's.
  expect(await names(second)).toEqual(all);
  // Sends `online` again in each round of the poll, so the first device keeps asking until the new
  // preset has reached the server.
  const fetched = async () => {
    await other.evaluate(() => dispatchEvent(new Event('online')));
    return names(other);
  };
  await expect.poll(fetched).toEqual(all);
});
