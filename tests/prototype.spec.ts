/*
 * Walks through the prototype page of a card game as a visitor would: a whole tournament, the tabs
 * on a phone, a failed copy, a deleted account and the screen mock-ups. Each test starts with
 * open, which returns an array that listeners go on filling, so the check that it is empty comes
 * last. The tournament also replaces Math.random, so that its length can be stated. Many buttons
 * are found by the French words they show, so a new wording breaks the tests.
 */
import type { Page } from '@playwright/test';
import { expect, test } from './game-server';
import { withoutGraphics } from './no-graphics';
import { accessibilityFaults, layoutFaults } from './page-faults';

const ADDRESS = 'studios/cards/original-prototype.html';
/** Would ask for a picture, and fail, where it were ever read as markup. */
const NAME = '<img src="/nobody.png"> & Zoé';

/** Opens the page with its clock standing still. What comes back fills with whatever it complains of. */
async function open(page: Page): Promise<string[]> {
  const complaints: string[] = [];
  // Chromium also logs a resource that fails to load as a console error. That is how the picture
  // in NAME would show up, since a request to the page's own origin passes the filter below.
  page.on('console', (message) => {
    if (message.type() === 'error') complaints.push(message.text());
  });
  page.on('pageerror', ({ message }) => complaints.push(message));
  page.on('request', (request) => {
    const { origin, pathname, protocol } = new URL(request.url());
    const isOwn = protocol === 'blob:' || protocol === 'data:' || origin === new URL(page.url()).origin;
    // Before the first navigation the address is about:blank, whose origin is the string null, so
    // the page's own document would count as foreign. After that a request is a complaint if it
    // leaves the origin, or if it stays there but its path starts with /v1/.
    if (page.url() !== 'about:blank' && (!isOwn || pathname.startsWith('/v1/')))
      complaints.push(request.url());
  });
  await page.addInitScript(() => localStorage.setItem('korvane.v1', 'the save of the application'));
  // The fake timers have to be in place before the page loads, or its scripts would set real ones
  // that runFor can't fire.
  await page.clock.install();
  await page.goto(ADDRESS);
  await page.clock.runFor(1000);
  return complaints;
}

/** From here on every card is dealt as in the last run of the test. */
const knowTheCards = (page: Page) =>
  page.evaluate(() => {
    let seed = 63352;
    Math.random = () => {
      // The product stays below 2 to the 53rd, so it is exact. The first one is 63352 * 48271 =
      // 3058064392, less 2147483647 = 910580745, which gives about 0.424. Another seed may change
      // the number of rounds that the tournament test expects.
      seed = (seed * 48271) % 2147483647;
      return seed / 2147483647;
    };
  });

const openTab = (page: Page, name: string) => page.getByRole('button', { name }).click();

/**
 * Does what the table waits for: answers its question, or lays the first card that it takes, or draws. Pressed from
 * inside the page, since a tournament has hundreds of presses. Says whether there was anything to do.
 */
const act = (page: Page): Promise<boolean> =>
  page.evaluate(() => {
    // The exclamation mark silences the compiler and checks nothing: for a card beyond the hand
    // this gives null, which ends the loop below.
    const find = (selector: string) => document.querySelector<HTMLElement>(selector)!;
    const press = (selector: string) => find(selector).click();
    const isAsked = () => find('#modalOverlay').checkVisibility();
    if (isAsked()) {
      press('#modalActions button');
      return true;
    }
    if (find('#humanStatusBadge').textContent !== 'À ton tour de jouer') return false;
    for (let place = 1; find(`#humanHandContainer button:nth-child(${place})`); place++) {
      press(`#humanHandContainer button:nth-child(${place})`);
      press('#btnPlaySelected');
      // The texts are read straight after the click, so this relies on the page updating them
      // within its click handler. After a refusal the selection is cleared, so that the next card
      // is tried alone.
      if (isAsked() || !find('#pimloSpeechText').textContent!.startsWith('⚠️ Coup refusé')) return true;
      press('#btnClearSelection');
    }
    press('#btnDrawCard');
    if (find('#btnKeepDrawnCard').checkVisibility()) press('#btnKeepDrawnCard');
    return true;
  });

test('a tournament is played to its winner without 3D, under a name full of signs, and no server hears of it', async ({
  page,
}) => {
  await withoutGraphics(page);
  const complaints = await open(page);
  await openTab(page, '👤 Profil, Amis & Boutique');
  await page.getByLabel('Pseudonyme public :').fill(NAME);
  await page.click('#btnSaveProfile');
  await openTab(page, '⚙️ Règles & Salon');
  await page.getByLabel('Nombre de joueurs').fill('3');
  await knowTheCards(page);
  await page.getByRole('button', { name: '🚀 Appliquer les Règles & Lancer le Tournoi' }).click();
  await page.getByRole('button', { name: '👍 Encourager' }).click();
  await expect(page.locator('.floating-reaction')).toContainText(NAME);

  const title = page.locator('#modalTitle');
  // The title is read anew before each step. A table that got stuck fails at step 1000 instead of
  // looping on.
  for (let step = 0; !(await title.textContent())!.startsWith('🏆 Fin du Tournoi'); step++) {
    expect(step).toBeLessThan(1000);
    if (!(await act(page))) await page.clock.runFor(1200);
  }
  await expect(page.locator('#modalBody')).toContainText('remporte le tournoi après 2 manche(s) !');
  await page.getByRole('button', { name: 'Fermer et consulter le bilan' }).click();
  await openTab(page, '👤 Profil, Amis & Boutique');
  await expect(page.locator('.statistics')).toHaveText(/13\s*Parties finies.*33\s*Manches jouées/s);

  await openTab(page, '🃏 Cartes & Paquets 3D');
  await expect(page.locator('#cards3dCanvasWrapper')).toContainText('La 3D ne s’affiche pas');
  await page.getByRole('button', { name: 'Saphir Royal' }).click();
  await page.getByRole('button', { name: '✅ Équiper ce Modèle de Paquet' }).click();
  await expect(page.locator('#pimloSpeechText')).toContainText('Saphir Royal');

  const code = (await page.textContent('#myRecoveryCodeText'))!;
  const stored = await page.evaluate(() => ({ ...localStorage }));
  expect(stored['korvane.v1']).toBe('the save of the application');
  // NAME has quotation marks, which JSON escapes, so a part without them is searched for. The
  // recovery code may be shown on the page but not stored as it reads there.
  expect(JSON.stringify(stored)).toContain('Zoé');
  expect(JSON.stringify(stored)).not.toContain(code);
  expect(complaints).toEqual([]);
});

test('every tab opens on a phone, fits it and can be read and reached by everybody', async ({ page }) => {
  await page.setViewportSize({ width: 360, height: 760 });
  const complaints = await open(page);
  const tabs = page.locator('.nav-tab');
  const faults: string[] = [];
  for (const tab of await tabs.all()) {
    await tab.click();
    await expect(page.locator('.tab-view:not(.hidden)')).toHaveCount(1);
    await expect(page.locator('.tab-view:not(.hidden)')).toHaveId(
      `view-${await tab.getAttribute('data-tab')}`,
    );
    const name = await tab.textContent();
    const found = [...(await layoutFaults(page)), ...(await accessibilityFaults(page))];
    // Faults are gathered with the name of their tab and judged after the loop, so one run reports
    // those of each tab.
    faults.push(...found.map((fault) => `${name}: ${fault}`));
  }
  // The frame of a phone has a bar of its own, under which Pimlo can still be read.
  await page.click('#btnToggleViewport');
  await openTab(page, '🎮 Table & Jeu');
  const isCovered = await page.evaluate(() => {
    const box = (selector: string) => document.querySelector(selector)!.getBoundingClientRect();
    return box('#pimloSpeechText').top < box('.app-header').bottom;
  });
  expect(isCovered).toBe(false);
  expect(faults).toEqual([]);
  expect(complaints).toEqual([]);
});

test('a copy that failed is told, and a deleted account leaves nothing behind', async ({ page }) => {
  const complaints = await open(page);
  await openTab(page, '⚙️ Règles & Salon');
  await page.evaluate(() => {
    navigator.clipboard.writeText = () => Promise.reject(new Error('out of reach'));
  });
  await page.click('#btnCopyTableCode');
  await expect(page.locator('#modalBody')).toContainText(/RW7G9X.*\/join\/RW7G9X/);
  await expect(page.locator('#pimloSpeechText')).not.toContainText('copiés');
  await page.getByRole('button', { name: 'Fermer' }).click();

  await openTab(page, '👤 Profil, Amis & Boutique');
  const profile = page.locator('#view-social');
  await profile.getByLabel('Pseudonyme public :').fill('Zoé de Lyon');
  await profile.getByLabel('Présentation courte :').fill('Je joue de Lyon');
  await profile.getByLabel('Adresse e-mail').fill('zoe@example.fr');
  await page.click('#btnSaveProfile');
  await page.click('#btnUpgradeGuestAccount');
  await openTab(page, '🎮 Table & Jeu');
  await page.fill('#chatInputText', 'Bonsoir');
  await page.press('#chatInputText', 'Enter');
  await expect(page.locator('#chatMessagesList')).toContainText('Zoé de Lyon');
  await openTab(page, '👤 Profil, Amis & Boutique');
  const recoveryCode = (await page.textContent('#myRecoveryCodeText'))!;
  const held = () =>
    page.evaluate(() => {
      // The text of the body leaves out what stands in the fields, so their values are added. A
      // save that is gone counts as empty text in join.
      const fields = [...document.querySelectorAll('input')].map(({ value }) => value);
      return [localStorage.korvane_local_save_v1, document.body.textContent, ...fields].join();
    });
  // Proves that held can see these words at all; without it the checks after the deletion could
  // pass for the wrong reason.
  expect(await held()).toMatch(/zoe@example\.fr.*AM91K20L.*Lyon/s);
  await page.click('#btnDeleteAccountModal');
  await page.getByRole('button', { name: 'Confirmer la suppression du compte' }).click();
  expect(await held()).not.toMatch(/zoe@example\.fr|AM91K20L|Lyon/);
  expect(await held()).not.toContain(recoveryCode);
  await expect(page.locator('.statistics')).toHaveText(/0\s*Parties finies\s*0\s*Victoires\s*0/);
  expect(complaints).toEqual([]);
});

test('each mock-up of a screen shows itself in both frames and leads to the tab where the screen works', async ({
  page,
}) => {
  await page.setViewportSize({ width: 360, height: 760 });
  const complaints = await open(page);
  const targets = 'social lobby lobby game game game game avatars3d cards3d tutorial'.split(' ');
  const screens = page.locator('.mockup-scr-btn');
  // Screens and targets are paired by position: the first mock-up leads to social, the last to
  // tutorial. The count keeps the two lists equally long.
  await expect(screens).toHaveCount(targets.length);
  const device = page.locator('#mockupDeviceContainer');
  for (const [index, target] of targets.entries()) {
    await openTab(page, '📐 Maquettes Écrans (10 Écrans)');
    await screens.nth(index).click();
    const title = (await screens.nth(index).locator('b').textContent())!;
    await expect(page.locator('#mockupActiveTitle')).toHaveText(title);
    await page.getByRole('button', { name: 'Châssis Web & Tablette' }).click();
    const miniature = await device.locator('.wire').innerHTML();
    await expect(device).toContainText('(Web / Tablette)');
    expect(await layoutFaults(page)).toEqual([]);
    await page.getByRole('button', { name: 'Châssis Mobile Android' }).click();
    await expect(device).toContainText('Korvane Android');
    // The frame changes around the miniature, whose markup has to stay the same to the letter. The
    // line above waits for the new frame, so the old one is not compared with itself.
    expect(await device.locator('.wire').innerHTML()).toBe(miniature);
    await page.getByRole('button', { name: "Tester cet écran en direct dans l'application" }).click();
    await expect(page.locator('.tab-view:not(.hidden)')).toHaveId(`view-${target}`);
  }
  expect(complaints).toEqual([]);
});
