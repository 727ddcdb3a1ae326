/*
 * Tests the profile from the player's side: name, avatar, photo, local data and a lost guest
 * account. Results are checked in three places: on the page, in the state saved in localStorage,
 * and on the page of a second player. Photos are drawn in the browser and judged by their pixels,
 * so neither an image file nor an exact encoding is needed. The helpers build on each other:
 * widePhoto makes the picture, choosePhoto hands it over, and keptPhoto or expectGreen looks at
 * what became of it.
 */
import { readFile } from 'node:fs/promises';
import type { Locator, Page } from '@playwright/test';
import type { SavedState } from '../app/core/state';
import { asReturningPlayer, expect, test } from './game-server';
import { accessibilityFaults, faultsInEveryWindow } from './page-faults';
import { pixelsOf } from './readable-text';

const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click();
const portrait = (page: Page, name: string) => page.getByRole('img', { name: `Avatar de ${name}` });
const saved = (page: Page) =>
  page.evaluate(() => JSON.parse(localStorage.getItem('korvane.v1')!) as SavedState);

/** A wide photo with a green square in the middle, red on its left and blue on its right. */
async function widePhoto(page: Page): Promise<Buffer> {
  // Three squares of 300 pixels side by side: red from 0, green from 300, blue from 600. A cut to
  // the middle square leaves nothing but green, and any other cut shows.
  const address = await page.evaluate(() => {
    const canvas = document.createElement('canvas');
    [canvas.width, canvas.height] = [900, 300];
    const drawing = canvas.getContext('2d')!;
    for (const [index, colour] of ['#f00', '#0f0', '#00f'].entries()) {
      drawing.fillStyle = colour;
      drawing.fillRect(index * 300, 0, 300, 300);
    }
    return canvas.toDataURL('image/png');
  });
  return Buffer.from(address.split(',')[1]!, 'base64');
}

async function choosePhoto(page: Page, mimeType: string, buffer: Buffer): Promise<void> {
  // The wait begins before the click, as the event could otherwise pass before anybody listens.
  const choice = page.waitForEvent('filechooser');
  await page.getByText('Choisir une photo').click();
  const chooser = await choice;
  // A phone puts the page to sleep while its owner looks for a photo, and draws it anew when it wakes up.
  await page.evaluate(() => dispatchEvent(new CustomEvent('korvane-refresh')));
  await chooser.setFiles({ name: 'photo', mimeType, buffer });
}

/** The photo that the device has kept: its size, and whether it is the green middle alone. */
async function keptPhoto(page: Page): Promise<[width: number, height: number, isGreen: boolean]> {
  // Without a photo the empty default fails at the pattern below, with a clear message.
  const { avatarPhoto = '' } = (await saved(page)).profile;
  expect(avatarPhoto).toMatch(/^data:image\/webp/);
  const { data, width, height } = await pixelsOf(page, Buffer.from(avatarPhoto.split(',')[1]!, 'base64'));
  // The pixels are four bytes each, so green sits at 1, 5, 9 and so on; the other bytes are let
  // through. The limit of 200 leaves room for lossy compression, while a red or blue pixel has
  // next to no green and fails.
  const isGreen = data.every((value, index) => index % 4 !== 1 || value > 200);
  return [width, height, isGreen];
}

/** The table may be drawn anew while its picture is taken. */
const expectGreen = (page: Page, picture: Locator) =>
  expect(async () => {
    const { data, width, height } = await pixelsOf(page, await picture.screenshot());
    // The first byte of the central pixel: in a picture of 101 by 101 that is (50 × 101 + 50) × 4
    // = 20400.
    const middle = (Math.floor(height / 2) * width + Math.floor(width / 2)) * 4;
    // Each channel is rounded to 0 or 1, so a pixel of 30, 240, 20 counts as pure green.
    expect(data.slice(middle, middle + 3).map((value) => Math.round(value / 255))).toEqual([0, 1, 0]);
  }).toPass();

test('a new name and face are seen at home, by a friend at the table, and after a reload', async ({
  page,
  browser,
  baseURL,
}) => {
  await asReturningPlayer(page, { profile: { name: 'Joueur', avatar: 'gold' } });
  await page.goto('/');
  await press(page, 'Mon profil');
  await press(page, 'Modifier mon profil');
  // The spaces and the angle brackets must be gone from the saved name, as the greeting below
  // shows.
  await page.getByLabel('Pseudo').fill('  <Aïssatou> ');
  await page.getByLabel('Présentation').fill('Bonsoir !');
  // Has the page drawn anew before saving; what has been typed must survive it.
  await page.evaluate(() => dispatchEvent(new CustomEvent('korvane-refresh')));
  await press(page, 'Enregistrer');
  await expect(page.getByText('Bonsoir !')).toBeVisible();
  await press(page, 'Modifier mon avatar ou ma photo');
  await page.getByText('Renard malicieux').click();
  await press(page, 'Accueil');
  await expect(page.getByRole('heading', { name: 'Bonjour, Aïssatou !' })).toBeVisible();
  await expect(portrait(page, 'Aïssatou').last().locator('.toon-atlas')).toBeVisible();

  // A context has a storage of its own, which makes Léo another player and not a second tab of the
  // same one.
  const context = await browser.newContext({ baseURL, reducedMotion: 'reduce' });
  const leo = await context.newPage();
  await asReturningPlayer(leo, { profile: { name: 'Léo', avatar: 'toon-3' } });
  await leo.goto('/#online');
  await press(leo, 'Créer ou rejoindre');
  await press(page, 'Jouer');
  await press(page, 'Créer ou rejoindre');
  await press(page, 'Créer mon salon');
  await leo.getByLabel('Code du salon').fill((await page.locator('.room-code').textContent())!);
  await press(leo, 'Rejoindre le salon');
  // A locator is looked up anew at each use, so the same one serves for the drawn avatar, the
  // photo in the room and the photo at the table.
  const seen = portrait(leo, 'Aïssatou');
  await expect(seen.locator('.toon-atlas')).toBeVisible();

  await press(page, 'Profil');
  await press(page, 'Modifier mon avatar ou ma photo');
  await choosePhoto(page, 'image/png', await widePhoto(page));
  await expect(page.getByText('Photo enregistrée sur cet appareil.')).toBeVisible();
  // From 900 by 300 only the middle square is kept, and it is scaled from 300 to 512 pixels a
  // side.
  expect(await keptPhoto(page)).toEqual([512, 512, true]);
  // The photo replaces the drawn avatar on Léo's page while he is in the room, without a reload
  // there.
  await expect(seen.locator('img')).toBeVisible();
  await press(page, 'Jouer');
  await press(page, 'Lancer la partie');
  await expect(leo.locator('.hand-card').first()).toBeVisible();
  await expectGreen(leo, seen.first());
  await page.reload();
  await expect(page.locator('.hand-card').first()).toBeVisible();
  await expectGreen(page, portrait(page, 'Aïssatou').first());
  await context.close();
});

test('what is no photo is refused with a sentence, and a photo that is taken away is gone', async ({
  page,
}) => {
  await asReturningPlayer(page, { profile: { name: 'Awa', avatar: 'anime-3' } });
  await page.goto('/#profile');
  await press(page, 'Modifier mon avatar ou ma photo');
  // Each row reaches another check. The third file is one byte over 15 MB and holds only zeros, so
  // the size has to be judged before the picture is opened, or the last sentence would appear. The
  // last one has a proper type, but its content can't be decoded.
  const refused: [type: string, file: Buffer, sentence: string][] = [
    ['image/svg+xml', Buffer.from('<svg/>'), 'Choisissez une photo JPG, PNG ou WebP.'],
    ['text/plain', Buffer.from('photo'), 'Choisissez une photo JPG, PNG ou WebP.'],
    ['image/png', Buffer.alloc(15 * 1024 * 1024 + 1), 'Choisissez une image de moins de 15 Mo.'],
    ['image/png', Buffer.from('photo'), 'Cette photo n’a pas pu être ouverte. Choisissez-en une autre.'],
  ];
  for (const [type, file, sentence] of refused) {
    await choosePhoto(page, type, file);
    await expect(page.getByText(sentence)).toBeVisible();
  }
  // None of the refused files may have left a trace in the saved profile.
  expect((await saved(page)).profile).toEqual({ name: 'Awa', avatar: 'anime-3' });

  await choosePhoto(page, 'image/png', await widePhoto(page));
  await press(page, 'Initiales');
  await expect(page.getByRole('radio')).toHaveCount(5);
  await expect(page.getByRole('radio', { name: 'Ma photo' })).toBeChecked();
  await press(page, 'Retirer ma photo');
  await expect(page.getByRole('radio', { name: 'Or' })).toBeChecked();
  // The full comparison also shows that avatarPhoto is gone. The avatar is now the gold one, not
  // the anime-3 from before the photo.
  expect((await saved(page)).profile).toEqual({ name: 'Awa', avatar: 'gold' });
});

test('a browser that can’t encode WebP makes the same photo', async ({ page }) => {
  await asReturningPlayer(page);
  await page.addInitScript(() => {
    const { toDataURL } = HTMLCanvasElement.prototype;
    // Called without a type, the original gives PNG, which is also what a browser returns for a
    // format that it can't encode. It has to be a function with its own this, as the canvas comes
    // in that way. keptPhoto still insists on WebP, so the application must get there by another
    // road.
    HTMLCanvasElement.prototype.toDataURL = function () {
      return toDataURL.call(this);
    };
  });
  await page.goto('/#profile');
  await press(page, 'Modifier mon avatar ou ma photo');
  await choosePhoto(page, 'image/png', await widePhoto(page));
  await expect(page.getByText('Photo enregistrée sur cet appareil.')).toBeVisible();
  expect(await keptPhoto(page)).toEqual([512, 512, true]);
});

test('local data are exported without any key to the profile, and erased on the written word', async ({
  page,
  context,
}) => {
  await page.goto('/');
  await press(page, 'Continuer en invité');
  await press(page, 'Plus tard');
  await press(page, 'Mon profil');
  await press(page, 'Modifier mon profil');
  await page.getByLabel('Pseudo').fill('Awa');
  await press(page, 'Enregistrer');
  // The guest account comes from the server some time after the first click, so the saved state is
  // polled until it holds one.
  await expect.poll(async () => Object.keys((await saved(page)).auths ?? {})).toHaveLength(1);
  const { token } = Object.values((await saved(page)).auths)[0]!;
  await press(page, 'Confidentialité et documents');
  await press(page, 'Export et suppression');
  const download = page.waitForEvent('download');
  await press(page, 'Exporter mes données');
  expect((await download).suggestedFilename()).toBe('korvane-donnees-locales.json');
  const text = await readFile(await (await download).path(), 'utf8');
  expect(JSON.parse(text)).toMatchObject({ version: '2.2.0', profile: { name: 'Awa' } });
  // The raw text is searched, so the token would be found under any name and at any depth.
  expect(text).not.toContain(token);

  const installation = () => page.evaluate(() => localStorage.getItem('korvane-installation.v1'));
  const before = await installation();
  // Makes sure that there is a value, as the comparison at the end would also hold between two
  // missing ones.
  expect(before).toBeTruthy();
  await press(page, 'Supprimer mes données locales');
  const word = page.getByLabel('Écrivez SUPPRIMER pour confirmer');
  // In small letters the word doesn't count, and the form stays open.
  await word.fill('supprimer');
  await press(page, 'Confirmer la suppression locale');
  await expect(word).toBeVisible();
  // A second tab of the same context shares the storage. That it greets Awa shows that the wrong
  // word erased nothing.
  const other = await context.newPage();
  await other.goto('/');
  await expect(other.getByRole('heading', { name: 'Bonjour, Awa !' })).toBeVisible();
  await word.fill('SUPPRIMER');
  await press(page, 'Confirmer la suppression locale');
  // The other tab isn't touched either: it has to notice by itself that the data are gone.
  for (const tab of [page, other])
    await expect(tab.getByRole('heading', { name: 'Bonjour, Joueur !' })).toBeVisible();
  // The installation's own entry outlives the deletion unchanged.
  expect(await installation()).toBe(before);
});

test('a guest whom the server has forgotten goes on with a new profile', async ({ page, game }) => {
  const forgotten = { id: 'a'.repeat(32), token: 'old', recoveryToken: 'session.old', expiresAt: 0 };
  // Accounts are kept by server address without the final slash, which the slice takes off.
  await asReturningPlayer(page, { auths: { [game.url.slice(0, -1)]: forgotten } });
  await page.goto('/#online');
  await press(page, 'Continuer avec un nouveau profil invité');
  await expect(page.getByText('Votre nouveau profil invité est prêt.')).toBeVisible();
  await press(page, 'Créer ou rejoindre');
  await press(page, 'Créer mon salon');
  await expect(page.locator('.room-code')).toBeVisible();
});

test('every part of the profile can be reached and read', async ({ page }) => {
  await asReturningPlayer(page);
  const parts = ['overview', 'edit', 'avatar', 'privacy'];
  await page.goto('/#profile');
  // The overview is where the page starts, so it needs no click and no way back. The soft checks
  // let the loop go on after a fault, so one run reports on all four parts.
  for (const part of parts) {
    if (part !== 'overview') await page.locator(`[data-profile-view=${part}]`).first().click();
    expect.soft(await faultsInEveryWindow(page), part).toEqual([]);
    expect.soft(await accessibilityFaults(page), part).toEqual([]);
    // Going back also checks that each part has its own entry in the history; the next round
    // starts once the overview is visible again.
    if (part !== 'overview') await page.goBack();
    await expect(page.getByText('Profil invité')).toBeVisible();
  }
});
