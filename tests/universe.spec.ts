/*
 * Exercises the salon page, where a player picks objects, tunes settings and stores the result,
 * and follows that choice into reloads, visits and games. Many tests switch the graphics off or
 * answer for the 3D frames with a small script, so that they check the page's own part of the
 * exchange; the test that moves objects uses the real view. `openSalon` starts from a salon with
 * nothing unsaved, and the helpers `status` and `subject` read how the choice stands and which
 * object is shown. Layout and accessibility are checked at the end, over window sizes, tabs and
 * letter sizes.
 */
import type { Page } from '@playwright/test';
import { normalizeSalon } from '../shared/salon';
import { test } from './company';
import { asReturningPlayer, expect } from './game-server';
import { withoutGraphics } from './no-graphics';
import { accessibilityFaults, faultsInEveryWindow, layoutFaults } from './page-faults';

const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click();
/** A mark without width keeps the name on one line. */
const FIRST_TABLE = 'Monte-\u2060Carlo';
/**
 * Matches part of the card's text, so a word such as "Offert" can find several cards.
 */
const model = (page: Page, name: string) => page.locator('[data-universe-model]', { hasText: name });
const status = (page: Page) => page.locator('[data-universe-save-status]');
const subject = (page: Page) => page.locator('.universe-topbar p');

/** News of the shop and of the library draw the page anew every half minute. */
const refresh = (page: Page) => page.evaluate(() => dispatchEvent(new CustomEvent('korvane-refresh')));

/**
 * Ends when the page reports the salon as saved, so a later change of the status comes from the
 * test itself.
 */
async function openSalon(page: Page): Promise<void> {
  await withoutGraphics(page);
  await asReturningPlayer(page);
  await page.goto('/#salon');
  await expect(status(page)).toHaveText('Salon enregistré');
}

test('a salon is furnished, tuned and kept, and the game is played in it', async ({ page }) => {
  await openSalon(page);
  await model(page, 'Grande Console Royale').click();
  // A preview may be looked at but not stored: saving is blocked, and cancelling leads back to the
  // saved table.
  await expect(status(page)).toHaveText('Un aperçu ne peut pas encore être équipé');
  await expect(page.getByRole('button', { name: 'Enregistrer', exact: true })).toBeDisabled();
  await press(page, 'Annuler');
  await expect(status(page)).toHaveText('Salon enregistré');
  await expect(subject(page)).toHaveText(FIRST_TABLE);

  // Types letter by letter, so the list is filtered while the field is in use.
  await page.getByRole('searchbox', { name: 'Chercher un modèle' }).pressSequentially('sellier');
  await model(page, 'Table Indigo aux Points Sellier').click();
  await expect(status(page)).toHaveText('Prêt à enregistrer');
  await press(page, 'Réglages');
  await page.getByRole('slider', { name: 'Exposition' }).fill('1.5');
  await press(page, 'Objets');
  await press(page, 'Cartes & coffrets');
  await model(page, 'Offert').first().click();
  await expect(page.locator('[data-universe-model].selected')).toContainText('Équipé');
  // Remembers the id of the chosen cards, because the game at the end shows it as `data-card-back`
  // on the body.
  const cards = await page.locator('[data-universe-model].selected').getAttribute('data-universe-model');
  await press(page, 'Enregistrer');
  await expect(page.getByText('Votre univers est enregistré.')).toBeVisible();

  // From here on the values have to come from what was stored.
  await page.reload();
  await expect(subject(page)).toHaveText('Table Indigo aux Points Sellier');
  await press(page, 'Réglages');
  await expect(page.getByRole('slider', { name: 'Exposition' })).toHaveValue('1.5');

  await page.goto('/#setup');
  await page.getByRole('button', { name: 'Lancer la partie' }).click();
  await expect(page.locator('body')).toHaveAttribute('data-route', 'game');
  await expect(page.locator('body')).toHaveAttribute('data-card-back', cards!);
});

test('an ambience brings a whole salon back, and nothing is lost while the page is drawn anew', async ({
  page,
}) => {
  await openSalon(page);
  await press(page, 'Ambiances');
  const name = page.getByLabel('Nom de l’ambiance');
  await name.fill('Chez Awa');
  // The drawing falls between typing and saving, and must not empty the field.
  await refresh(page);
  await expect(name).toHaveValue('Chez Awa');
  await press(page, 'Enregistrer cette ambiance');
  // The emptied field shows that the ambience has been taken.
  await expect(name).toHaveValue('');

  await press(page, 'Objets');
  await model(page, 'Guéridon de Café').click();
  await press(page, 'Réglages');
  const slider = page.getByRole('slider', { name: 'Exposition' });
  // Mouse positions are relative to the window and moving the mouse does not scroll, so the slider
  // must be in sight before it is measured.
  await slider.scrollIntoViewIfNeeded();
  const { x, y, width, height } = (await slider.boundingBox())!;
  // Takes a share of the slider's width: 0 is its left edge, 0.5 the middle and 1 the right edge.
  const drag = (share: number) => page.mouse.move(x + share * width, y + height / 2);
  await drag(0.5);
  await page.mouse.down();
  await drag(0.6);
  // Asks for a drawing while the button is held down at 0.6.
  await refresh(page);
  // A drawing waits for a press, but not for ever.
  await page.waitForTimeout(700);
  await drag(0.99);
  await page.mouse.up();
  // The move to 0.99 came after the wait, so a high value shows that the slider was still held and
  // had not been replaced under the mouse.
  expect(Number(await slider.inputValue())).toBeGreaterThan(1.7);
  await press(page, 'Enregistrer');

  await press(page, 'Ambiances');
  await press(page, 'Chez Awa');
  await expect(subject(page)).toHaveText(FIRST_TABLE);
  // Choosing an ambience does not store it yet, so cancelling returns to the table that was saved
  // last.
  await press(page, 'Annuler');
  await expect(subject(page)).toHaveText(/Guéridon de Café/);
  await press(page, 'Ambiances');
  await press(page, 'Supprimer Chez Awa');
  // The name is compared by part, so this also covers the button "Supprimer Chez Awa".
  await expect(page.getByRole('button', { name: 'Chez Awa' })).toHaveCount(0);
});

test('a friend’s salon is visited, and everybody plays in the one that the host chooses', async ({
  company,
}) => {
  const [awa, leo] = [await company.guest('Awa'), await company.guest('Léo')];
  // Friendship and Awa's salon are set up by direct requests, as the test is about the visit and
  // not about those forms.
  await awa.post('/v1/friends', { action: 'request', targetId: leo.id });
  await leo.post('/v1/friends', { action: 'accept', targetId: awa.id });
  await awa.post('/v1/salon', { salon: { ...normalizeSalon({}), table: 'atelier-tables-13' } });

  // The two salons differ in a way that can be recognised: Awa's by its table, Léo's by its card
  // back.
  const guest = await leo.open('friends', { salon: { ...normalizeSalon({}), cardBack: 'atelier-cards-04' } });
  await withoutGraphics(guest);
  await press(guest, 'Visiter Awa');
  await expect(guest.getByRole('heading', { name: 'Le salon de Awa' })).toBeVisible();
  await expect(guest.locator('[data-library-thumbnail="atelier-tables-13"]')).toBeVisible();
  await press(guest, 'Outils de la visite');
  await press(guest, 'Mon salon');
  // Having visited Awa, Léo must find his own salon unchanged and with nothing to save.
  await expect(subject(guest)).toHaveText(FIRST_TABLE);
  await expect(status(guest)).toHaveText('Salon enregistré');

  const host = await awa.open('online');
  await withoutGraphics(host);
  await press(host, 'Créer ou rejoindre');
  await press(host, 'Créer mon salon');
  const code = await host.locator('.room-code').textContent();
  await guest.goto('/#online');
  await press(guest, 'Créer ou rejoindre');
  await guest.getByLabel('Code du salon').fill(code!);
  await press(guest, 'Rejoindre le salon');
  await guest.getByText('Salon de la partie').click();
  await press(guest, 'Proposer mon salon');

  await host.getByText('Salon de la partie').click();
  await host.getByText('Salons proposés').click();
  await press(host, 'Voir en 3D le salon de Léo');
  await expect(host.getByRole('heading', { name: 'Le salon de Léo' })).toBeVisible();
  await press(host, 'Outils de la visite');
  expect(await accessibilityFaults(host)).toEqual([]);
  await press(host, 'Choisir');
  // The choice has to be confirmed before the game starts with it.
  await expect(host.getByText('Le salon choisi sera utilisé par toute la table.')).toBeVisible();
  await press(host, 'Lancer la partie');
  for (const page of [host, guest]) {
    await expect(page.locator('body')).toHaveAttribute('data-route', 'game');
    // The card back is that of Léo's salon on both pages, although Awa is the host.
    await expect(page.locator('body')).toHaveAttribute('data-card-back', 'atelier-cards-04');
  }
});

/** Plays both pages of the 3D view without drawing; like the salon's own, it knows no cards. */
function playFrames(): void {
  // The function is turned into text and run inside the frame, so it may use nothing from outside.
  // One script serves both pages and tells them apart by the address.
  const isAlone = location.pathname.includes('object-preview');
  let isConfigured = false;
  const tell = (type: string, fields: object) => {
    // The two pages sign their messages with different names, so the sender has to match the page
    // that is loaded.
    const source = isAlone ? 'korvane-object-preview' : 'korvane-studio';
    parent.postMessage({ source, type, ...fields }, location.origin);
  };
  addEventListener('message', ({ data }) => {
    const { action, type, requestId } = data;
    // The word may come as `action` or as `type`, and both are taken. The answer repeats
    // `requestId`, so the page can match it with its question.
    if ([action, type].includes('configure')) {
      isConfigured = true;
      tell('configured', { requestId, interior: 'studio' });
    }
    // The title is the test's window into the frame: it holds the last command, or "Rien à
    // montrer" if the command came before the configuration.
    if (type === 'command') document.title = isConfigured ? data.key : 'Rien à montrer';
    // Reports the changed setting back, as the page's switch is expected to follow this message.
    if (data.key === 'toggleExploded') {
      // Requests to the library fail with a text that the cards test later looks for, and which
      // must not appear on the page.
      tell('object-settings', { id: data.id, values: { explodedView: true } });
    } else if (String(action).startsWith('library-')) tell('error', { message: 'Objet absent', action });
  });
  // Starts the exchange: the page hears that the frame is ready to be configured.
  addEventListener('load', () => tell('ready', {}));
}

const withPlayedFrames = (page: Page) =>
  page.route('**/studios/*.html*', (route) =>
    route.fulfill({ contentType: 'text/html', body: `<script>(${playFrames})()</script>` }),
  );

test('cards lie in no salon: their tools show them alone', async ({ page }) => {
  await withPlayedFrames(page);
  await asReturningPlayer(page);
  await page.goto('/#salon');
  await press(page, 'Cartes & coffrets');
  await model(page, 'Héritage Bleu Marine').click();
  await expect(page.locator('iframe')).toHaveAttribute('src', /object-preview/);
  // Back in the salon the cards cannot be shown, so a command for them has to bring the view of
  // the single object again.
  await press(page, 'Salon');
  await press(page, 'Réglages');
  await page.getByText('Matières & objet').waitFor();
  await page.getByRole('switch').first().click();
  await expect(page.locator('iframe')).toHaveAttribute('src', /signature/);
  await page.locator('[data-object-command]').first().click();
  await expect(page.locator('iframe')).toHaveAttribute('src', /object-preview/);
  // Frame 0 is the page itself and frame 1 the view. The title stays empty until a command has
  // arrived.
  await expect.poll(() => page.frames()[1]!.title()).not.toBe('');
  await expect(page.getByText('Objet absent')).toHaveCount(0);
});

test('a command shows in the settings that it changes; a close look shows the object alone', async ({
  page,
}) => {
  await withPlayedFrames(page);
  await asReturningPlayer(page, { salon: { ...normalizeSalon({}), table: 'atelier-tables-13' } });
  await page.goto('/#salon');
  await press(page, 'Réglages');
  const exploded = page.locator('[data-object-setting="explodedView"]');
  await expect(exploded).not.toBeChecked();
  // The command may be pressed only when the frame has been configured.
  await expect(page.locator('.universe-stage[data-ready]')).toBeVisible();
  await press(page, 'Vue éclatée');
  await expect(exploded).toBeChecked();

  const frame = page.locator('iframe');
  const group = (name: string) => page.locator('summary', { hasText: name }).click();
  await group('Outils du studio');
  await press(page, 'Examiner un élément 3D');
  // The drawing comes right after the press, while the view is being changed, and the command must
  // survive it.
  await refresh(page);
  await expect(frame).toHaveAttribute('src', /object-preview/);
  // Not "Rien à montrer": the command waited until the new frame had been configured.
  await expect.poll(() => page.frames()[1]!.title()).toBe('inspectPart');

  await press(page, 'Salon');
  await expect(frame).toHaveAttribute('src', /signature/);
  await group('Caméra');
  await page.locator('[data-object-setting="cameraPreset"]').selectOption('top');
  await expect(frame).toHaveAttribute('src', /object-preview/);
});

test('a 3D view that answers after the patience has ended is shown all the same', async ({ page }) => {
  // Runs in the frame as text, too. As long as the title is empty it holds its answer back behind
  // a click, and once the title is set it answers at once.
  const configure = () => {
    const tell = (type: string, fields: object) =>
      parent.postMessage({ source: 'korvane-studio', type, ...fields }, location.origin);
    addEventListener('message', ({ data: { action, requestId } }) => {
      if (action !== 'configure') return;
      const answer = () => tell('configured', { requestId, interior: 'studio' });
      if (document.title) answer();
      else document.onclick = answer;
    });
    addEventListener('load', () => tell('ready', {}));
  };
  await page.route('**/studios/*.html*', (route) =>
    route.fulfill({ contentType: 'text/html', body: `<script>(${configure})()</script>` }),
  );
  // Installed before the page loads, so that the page's timers run on the clock that the test can
  // move.
  await page.clock.install();
  await asReturningPlayer(page);
  await page.goto('/#salon');
  await expect(status(page)).toHaveText('Salon enregistré');
  const frame = page.frameLocator('iframe').locator('body');
  // The question must have reached the frame before time jumps ahead; otherwise this would not be
  // a late answer but a missing question.
  await expect.poll(() => frame.evaluate(() => Boolean(document.onclick))).toBe(true);
  // Skips 36 seconds without waiting for them, which must be longer than the page's patience.
  await page.clock.fastForward(36_000);
  await expect(page.getByText('La scène ne répond pas.')).toBeVisible();
  await frame.evaluate(() => {
    // The title lets further questions be answered at once, and the click releases the one held
    // back. The view may thus recover by either way.
    document.title = 'awake';
    document.documentElement.click();
  });
  await expect(page.locator('.universe-stage[data-ready]')).toBeVisible();
});

test('objects are moved in the 3D view, and stand there after a reload', async ({ page }) => {
  // Here the real 3D view is loaded, so the limits are wide.
  test.setTimeout(300_000);
  page.setDefaultTimeout(120_000);
  await page.setViewportSize({ width: 360, height: 640 });
  // One table, no seats and one plant, so there is a single decoration to choose and move.
  const salon = { ...normalizeSalon({}), table: 'atelier-tables-13', seatCount: 0, decorations: ['plant'] };
  await asReturningPlayer(page, { salon: { ...salon, decorModels: { plant: 'atelier-horizons-13' } } });
  await page.goto('/#salon');
  await press(page, 'Aménager');
  await page.getByRole('combobox', { name: /^Objet à disposer/ }).click();
  await page.getByRole('option', { name: 'Figuier des Grands Soirs' }).click();
  const undo = page.getByRole('button', { name: 'Annuler le geste' });
  await press(page, 'Droite');
  // The undo button shows that the view has carried out the move. The next gesture must wait for
  // that.
  await expect(undo).toBeEnabled({ timeout: 60_000 });
  await press(page, '↷ 15°');
  await expect(page.getByText('Prêt à enregistrer')).toBeVisible();
  await press(page, 'Enregistrer');
  await page.reload();
  const kept = await page.evaluate(() => JSON.parse(localStorage.getItem('korvane.v1')!).salon.decorLayout);
  // One step to the right is expected as `u` 0.025 with `v` still 0. `toMatchObject` compares the
  // named fields only, so the turn by 15° is not checked here.
  expect(kept.items['decor-plant']).toMatchObject({ u: 0.025, v: 0, modelId: 'atelier-horizons-13' });
  await expect(page.locator('.universe-stage[data-ready]')).toBeVisible({ timeout: 120_000 });
  await expect(page.locator('iframe')).toHaveCount(1);
});

test('the tools can be used in every window, with large letters too', async ({ page }) => {
  await openSalon(page);
  await model(page, 'Table Indigo aux Points Sellier').click();
  await expect(status(page)).toHaveText('Prêt à enregistrer');
  // Looks for buttons in the panel's header and footer whose edges cannot be reached.
  const cutOff = () =>
    page.locator('.universe-panel > :is(header, footer) button').evaluateAll((buttons) =>
      buttons
        .filter((button) => {
          const { left, right, top, bottom } = button.getBoundingClientRect();
          // Asks what lies at a point 3 pixels inside each edge, at half height. Outside the
          // window there is no element, and `contains(null)` is false, so a button that sticks out
          // is reported as well.
          const isHit = (x: number) => button.contains(document.elementFromPoint(x, (top + bottom) / 2));
          return !isHit(left + 3) || !isHit(right - 3);
        })
        .map((button) => `cut off: ${button.ariaLabel ?? button.textContent}`),
    );
  for (const letters of ['100%', '130%']) {
    // Style tags add up, and the later rule of equal weight wins, so 130% replaces 100%.
    await page.addStyleTag({ content: `html { font-size: ${letters} }` });
    const find = async () => [...(await layoutFaults(page)), ...(await cutOff())];
    // `soft` lets the second letter size be checked even when the first has faults.
    expect.soft(await faultsInEveryWindow(page, find), `letters of ${letters}`).toEqual([]);
  }
});

test('every tool can be used by everybody', async ({ page }) => {
  await openSalon(page);
  // The tabs are gone through at both widths, and each message names the tab where a fault was
  // found.
  for (const width of [360, 1440]) {
    await page.setViewportSize({ width, height: 900 });
    for (const tab of ['Réglages', 'Ambiances', 'Objets']) {
      await press(page, tab);
      expect(await layoutFaults(page), tab).toEqual([]);
      expect(await accessibilityFaults(page), tab).toEqual([]);
    }
  }
  // Leaves the salon by its own button at the wide size, and checks that its panel is gone and the
  // page reached has a sound layout.
  await press(page, 'Revenir à la page précédente');
  await expect(page.getByRole('button', { name: 'Personnaliser' })).toBeVisible();
  await expect(page.locator('.universe-panel')).toHaveCount(0);
  expect(await layoutFaults(page)).toEqual([]);
});
