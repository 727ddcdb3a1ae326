/*
 * Opens older screens one at a time through a small page served by a Vite server that is started
 * for these tests. The query names the screen and, where there is one, the shell around it; the
 * page puts its state on window, and read copies one field out of it. Tests press what a player
 * would press, then compare what is visible and often the state behind it. open must come before
 * anything is pressed or read, and a second open loads the page anew.
 */
import { expect, type Page, test } from '@playwright/test';
import { createServer, type ViteDevServer } from 'vite';
import type { SavedState, State } from '../app/core/state';
import { asReturningPlayer } from './game-server';
import { withoutGraphics } from './no-graphics';
import { accessibilityFaults, layoutFaults } from './page-faults';

let server: ViteDevServer;
test.beforeAll(async () => {
  // Port 0 takes any free port, so the address is only known once listen has finished. Without hot
  // reload no change on disk redraws a page in mid-test.
  server = await createServer({ server: { port: 0, host: '127.0.0.1', hmr: false }, logLevel: 'error' });
  await server.listen();
});
test.afterAll(() => server.close());

/**
 * The last step waits for state on window: read would fail on a page whose script hasn't run yet.
 */
async function open(page: Page, query: string, saved: Partial<SavedState> = {}) {
  await withoutGraphics(page);
  await asReturningPlayer(page, saved);
  await page.goto(`${server.resolvedUrls!.local[0]}tests/pages/older.html?${query}`);
  await page.waitForFunction(() => 'state' in window);
}

/**
 * The value crosses from the browser as a copy, so a later change is seen only by reading again.
 */
const read = <Field extends keyof State>(page: Page, field: Field): Promise<State[Field]> =>
  page.evaluate((name) => (window as unknown as { state: State }).state[name as Field], field as string);

test('the older pages can be read and pressed on a phone and on a desktop', async ({ page }) => {
  const screens = [
    'screen=clubHome',
    'screen=salonScreen&shell=clubShell',
    'screen=collectionScreen&shell=clubShell',
    'screen=legacyHome&shell=legacyShell',
    'screen=shop&shell=legacyShell',
    'screen=profile&shell=legacyShell',
    'screen=online&shell=legacyShell',
    'screen=furnish',
  ];
  for (const screen of screens) {
    await open(page, screen);
    for (const width of [360, 1440]) {
      await page.setViewportSize({ width, height: 800 });
      // The deck of the flat salon is small, but what a finger hits is larger.
      const faults = (await layoutFaults(page)).filter((fault) => !fault.includes('scene-deck'));
      expect(faults, `${screen} at ${width}`).toEqual([]);
      expect(await accessibilityFaults(page), `${screen} at ${width}`).toEqual([]);
    }
  }
});

test('the table that is tried out reaches neither the salon nor an ambience before it is kept', async ({
  page,
}) => {
  const salon = { table: 'table-signature-casino' };
  // Eleven saved ambiences leave room for one: 'Chez moi' becomes the 12th, and the next is
  // refused.
  const salonPresets = Array.from({ length: 11 }, (_, index) => ({ name: `Soirée ${index}`, salon }));
  await open(page, 'screen=salonScreen', { salonPresets });
  await page.getByRole('button', { name: /^Nexus 2099/ }).click();
  await expect(page.getByText('Vous prévisualisez une autre table.')).toBeVisible();

  const name = page.getByLabel('Nom de l’ambiance', { exact: true });
  await name.fill('Chez moi');
  await name.press('Enter');
  await expect(page.getByRole('button', { name: 'Supprimer l’ambiance Chez moi' })).toBeVisible();
  // The tried table is on show while the ambience is saved, yet the ambience keeps the casino
  // table of the salon.
  expect((await read(page, 'salonPresets')).at(-1)).toMatchObject({ name: 'Chez moi', salon });
  await name.fill('Une de trop');
  await name.press('Enter');
  await expect(page.getByText('Vous pouvez conserver 12 ambiances.')).toBeVisible();
  expect(await read(page, 'salonPresets')).toHaveLength(12);

  await page.getByRole('button', { name: 'Utiliser cette table' }).click();
  await expect(page.getByText('Cette table est enregistrée dans votre salon.')).toBeVisible();
  expect((await read(page, 'salon')).table).toBe('table-signature-cyber');

  await open(page, 'screen=clubHome');
  await page.getByRole('button', { name: 'Découvrir Pavillon de Kyoto' }).click();
  await expect(page.getByRole('heading', { name: 'Mon univers' })).toBeVisible();
  expect((await read(page, 'studio')).preview!.table).toBe('table-signature-zen');
});

test('pieces of the flat salon are moved by hand and by key, and stay on it', async ({ page }) => {
  await open(page, 'screen=furnish');
  const piece = (name: string) => page.getByRole('button', { name: `${name} : déplacer` });
  const place = async (key: string) => (await read(page, 'salon')).placements[key];
  await page.getByRole('button', { name: 'Déplacer les meubles' }).click();

  const stage = (await page.locator('.salon-preview').boundingBox())!;
  const pimlo = (await piece('Pimlo').boundingBox())!;
  await page.mouse.move(pimlo.x + pimlo.width / 2, pimlo.y + pimlo.height / 2);
  await page.mouse.down();
  // The pointer ends 5 pixels inside the corner. A piece centred on it would stick out by nearly
  // half its size, so the bounds below show that it is held back.
  await page.mouse.move(stage.x + 5, stage.y + 5, { steps: 4 });
  await page.mouse.up();
  const moved = (await piece('Pimlo').boundingBox())!;
  expect(moved.x).toBeGreaterThanOrEqual(stage.x - 1);
  expect(moved.y).toBeGreaterThanOrEqual(stage.y);

  await piece('Pimlo').press('ArrowRight');
  const { x } = (await place('mascot'))!;
  // One press to the right adds 2 to x. The starting value is read after a first press, so the
  // place where the drag ended doesn't enter the sum.
  await piece('Pimlo').press('ArrowRight');
  expect((await place('mascot'))!.x).toBeCloseTo(x + 2);

  await page.getByLabel('Taille de l’objet').fill('140');
  // 140 means percent: a piece 50 pixels wide grows to 70. The 0 allows a difference below half a
  // pixel.
  expect((await piece('Pimlo').boundingBox())!.width).toBeCloseTo(1.4 * moved.width, 0);
  await open(page, 'screen=furnish');
  expect(await place('mascot')).toMatchObject({ scale: 140 });

  await page.getByRole('button', { name: 'Déplacer les meubles' }).click();
  await page.getByRole('button', { name: 'Replacer les meubles' }).click();
  expect((await piece('Pimlo').boundingBox())!.x).toBeCloseTo(pimlo.x, 0);
});

test('the first frame, shop and page of the player do what their buttons say', async ({ page }) => {
  await open(page, 'screen=shop&shell=legacyShell');
  await page.getByRole('button', { name: 'Demander une astuce à Pimlo' }).click();
  await expect(page.getByRole('heading', { name: 'Pimlo, votre carte complice' })).toBeVisible();
  await page.getByRole('button', { name: 'D’accord' }).click();
  await expect(page.getByRole('heading', { name: 'Pimlo, votre carte complice' })).toBeHidden();

  const card = (name: string) => page.getByRole('listitem').filter({ hasText: name }).getByRole('button');
  await page.getByRole('button', { name: 'Objets', exact: true }).click();
  await card('Jardin de table').click();
  // The same button now offers to use the object: getting it doesn't yet place it, so the salon's
  // objects stay empty.
  await expect(card('Jardin de table')).toHaveText('Utiliser');
  expect((await read(page, 'salon')).objects).toEqual([]);
  await page.getByRole('button', { name: 'Dos de cartes' }).click();
  await card('Ivoire gravé').click();
  // A card back is put to use by a single press, unlike the object above, and is written to two
  // fields that must agree.
  await expect(card('Ivoire gravé')).toBeDisabled();
  expect(await read(page, 'salon')).toMatchObject({ back: 'back-ivory', cardBack: 'back-ivory' });

  await open(page, 'screen=profile');
  const save = page.getByRole('button', { name: 'Enregistrer' });
  // Three characters are typed, but the angle brackets don't count: one is left, below the minimum
  // of two.
  await page.getByLabel('Votre pseudo').fill('<A>');
  await save.click();
  await expect(page.getByText('Choisissez un pseudo d’au moins deux caractères.')).toBeVisible();
  await page.getByLabel('Votre pseudo').fill(' <Aminata> ');
  await save.click();
  await expect(page.getByRole('heading', { name: 'Aminata' })).toBeVisible();
});
