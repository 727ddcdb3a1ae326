/*
 * Drives the game in real browser pages to check how a page, its service worker and the Android
 * shell take up a new version, and what survives without a connection. A typical run loads the
 * current version, stops the game server, starts it again on the directory held in `next`, lets
 * the page look for the update, and then reads `window.korvaneVersion` to see which version runs.
 * That directory is built once before the tests and removed after them, so tests that need a
 * different content change a copy. Tests with a worker go through `visitFirst`, since a page that
 * no worker controls yet can neither open offline nor hold an update back. Tests about the Android
 * application read the calls recorded by an installed shell instead.
 */
import { readFileSync } from 'node:fs';
import { copyFile, cp, mkdtemp, rm } from 'node:fs/promises';
import { createServer } from 'node:https';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Page } from '@playwright/test';
import { INTERFACE_VERSION } from '../shared/version';
import { installAndroidShell } from './android-shell';
import { asReturningPlayer, expect, secure, test } from './game-server';
import { NEXT_VERSION, nextVersion } from './next-version';
import { withoutGraphics } from './no-graphics';
import { accessibilityFaults, layoutFaults } from './page-faults';
import { isAsked, tableInPlay } from './table-play';
import { heardOn, MICROPHONES } from './voices';
import { filesOf } from './whole-page';

// A `launchOptions` given here replaces the whole object from `secure`, so both it and its `args`
// are spread again. Without that, the microphone switches would push out those that `secure`
// needs.
test.use({
  ...secure,
  launchOptions: {
    ...secure.launchOptions,
    args: [...secure.launchOptions.args, ...MICROPHONES],
  },
});

/**
 * Shared by the tests and only read by them. Whoever needs a missing file takes a copy first,
 * because a change here would reach the tests that follow.
 */
let next: string;
test.beforeAll(async () => {
  next = await nextVersion();
  // The frame page exists only in this directory, so a test can open it only after starting the
  // server on `next`.
  await copyFile(join(import.meta.dirname, 'pages/frame.html'), join(next, 'frame.html'));
});
test.afterAll(() => rm(next, { recursive: true }));

/**
 * Needs a profile that has not been here before, as it answers the two questions put to a
 * newcomer. Waiting for a controller comes first: until then requests bypass the worker, and a
 * server stopped too early would leave the page with nothing to open from.
 */
async function visitFirst(page: Page): Promise<void> {
  await page.goto('/');
  await page.waitForFunction(() => navigator.serviceWorker.controller !== null);
  await page.getByRole('button', { name: 'Continuer en invité' }).click();
  await page.getByRole('button', { name: 'Plus tard' }).click();
}

/**
 * Returns once the game asks the player for something, so the table is truly in play and not
 * merely on screen. The twenty seconds leave room for the deal and for the others' turns.
 */
async function play(page: Page): Promise<void> {
  await page.getByRole('button', { name: 'Un duel' }).click();
  await page.getByRole('button', { name: 'Lancer la partie' }).click();
  await expect.poll(() => isAsked(page), { timeout: 20_000 }).toBe(true);
}

/**
 * More than one button can match the pattern, and a click on an ambiguous locator fails, hence the
 * first.
 */
async function giveUp(page: Page): Promise<void> {
  await page
    .getByRole('button', { name: /Quitter/ })
    .first()
    .click();
  await page.getByRole('button', { name: 'Confirmer mon abandon' }).click();
}

/** The page looks for a new version, as it does every minute, and has it ready. */
async function findUpdate(page: Page): Promise<void> {
  // The wait ends when a worker is installed and waiting, not when it has taken over. If one is
  // waiting already, it ends at once, so a second call only repeats the announcement to the page.
  await page.evaluate(() => dispatchEvent(new Event('korvane-check-update')));
  await page.waitForFunction(async () => (await navigator.serviceWorker.getRegistration())?.waiting);
}
/** As the browser does when they have had nothing to do for half a minute. */
async function stopWorkers(page: Page): Promise<void> {
  // The DevTools protocol exists only in Chromium. Its service worker domain has to be enabled
  // before the stop command.
  const browser = await page.context().newCDPSession(page);
  await browser.send('ServiceWorker.enable');
  await browser.send('ServiceWorker.stopAllWorkers');
  await browser.detach();
}
/**
 * The condition is tried again after a navigation, so this can be called before the page opens
 * anew. For a version that already runs it passes immediately: it proves the present moment, not
 * that the page will stay so. Tests that want the latter let time go by first.
 */
const runs = (page: Page, version: string) =>
  page.waitForFunction((version) => window.korvaneVersion === version, version);

test('visited once, the game opens and plays without a connection', async ({ page, game }) => {
  await visitFirst(page);
  await game.stop();
  await page.reload();
  await play(page);
  // A width of zero means that the picture has no pixels, as when it could not be loaded. Listing
  // the addresses makes a failure name the files absent from the worker's store.
  const missing = await page.evaluate(() =>
    [...document.images].filter(({ naturalWidth }) => naturalWidth === 0).map(({ src }) => src),
  );
  expect(missing).toEqual([]);
});

test('the game opens while a proxy says that the server is away', async ({ page, game }) => {
  await visitFirst(page);
  await game.stop();
  const pem = readFileSync(join(import.meta.dirname, 'certificate.pem'));
  // A refused connection makes a fetch fail, whereas this gives it a valid response with status
  // 502. The worker must therefore look at the status too, and not fall back only on errors.
  const proxy = createServer({ cert: pem, key: pem }, (_, reply) => {
    reply.writeHead(502, { 'Content-Type': 'text/html' }).end('<h1>502 Bad Gateway</h1>');
  });
  // The proxy takes over the port of the game, which is free only because the server was stopped
  // before. The page thus keeps its origin, and with it its worker and stored files.
  await new Promise<void>((ready) => proxy.listen(Number(new URL(game.url).port), '127.0.0.1', ready));
  await page.reload();
  await play(page);
  proxy.close();
  // `close` only refuses new connections; those that the browser keeps alive have to be ended
  // separately.
  proxy.closeAllConnections();
});

test('a new version that can’t be had whole is not fetched again and again', async ({
  page,
  context,
  game,
}) => {
  await visitFirst(page);
  const incomplete = await mkdtemp(join(tmpdir(), 'korvane-incomplete-'));
  // Leaving out the fonts makes the installation fail on files that the new version needs.
  await cp(next, incomplete, { recursive: true, filter: (path) => !path.endsWith('.woff2') });
  await game.stop();
  await game.start(incomplete);
  let fetched = 0;
  // Requests of a worker belong to no page, so they are heard on the context. The others are told
  // apart by a null `serviceWorker()`.
  context.on('request', (request) => {
    if (request.serviceWorker() && request.url().includes('/bundle/')) fetched++;
  });
  const tryUpdate = () =>
    page.evaluate(async () => {
      const registration = (await navigator.serviceWorker.getRegistration())!;
      // `update` resolves while the new worker is still installing. A failed installation ends in
      // the state `redundant`, which the loop awaits. The result is false only when no new worker
      // was found, so true shows that an attempt really took place.
      const worker = (await registration.update()).installing;
      while (worker && worker.state !== 'redundant') await new Promise((later) => setTimeout(later, 50));
      return worker !== null;
    });
  expect(await tryUpdate()).toBe(true);
  // The first attempt sets the measure. If it fetched 60 bundle files, the count must still be 60
  // after the second, which means that files already received were kept although the installation
  // failed.
  const needed = fetched;
  expect(needed).toBeGreaterThan(20);
  expect(await tryUpdate()).toBe(true);
  expect(fetched).toBe(needed);
  await rm(incomplete, { recursive: true });
});

test('who spares the line gets what they see, and the rest when they come back', async ({ page }) => {
  await page.addInitScript(() => {
    // Has to be in place before the scripts of the page read it, hence the init script. It is an
    // `EventTarget` so that the page can also listen for changes of the connection.
    const value = Object.assign(new EventTarget(), { saveData: true });
    Object.defineProperty(navigator, 'connection', { value });
  });
  const filesHaveCome = filesOf(page);
  const asked: string[] = [];
  page.on('request', (request) => asked.push(new URL(request.url()).pathname));
  await page.goto('/');
  await page.getByRole('button', { name: 'Continuer en invité' }).click();
  // An empty list proves something only once the page has had time to ask. Waiting for this
  // request, and then for the files under way, keeps the check from passing too early.
  await page.waitForRequest('**/version.json');
  await filesHaveCome();
  expect(
    asked.filter((path) => /\/(cards|audio-data|ahead)|v1\/object-library|^\/sw\.js/.test(path)),
  ).toEqual([]);
  await page.reload();
  // The first visit must not have asked for `/sw.js`, so a controller after the reload shows that
  // the worker was put off and not dropped.
  await page.waitForFunction(() => navigator.serviceWorker.controller !== null);
});

test('a new version waits until nobody plays, in this tab or another', async ({ page, context, game }) => {
  await visitFirst(page);
  // A page of the same context shares storage and worker with the first, as a second tab does.
  const table = await context.newPage();
  // Comes before the page opens, so that its timers belong to the clock and `runFor` can fire them
  // without real waiting.
  await table.clock.install();
  await table.goto('/');
  await play(table);
  await game.stop();
  await game.start(next);
  await findUpdate(table);
  // Ten seconds of the table's time give it several chances to open anew. It must let them pass,
  // which the version check further down confirms.
  await table.clock.runFor(10_000);

  await page.goto('/#updates');
  await findUpdate(page);
  await page.getByRole('button', { name: 'Installer maintenant' }).click();
  await expect(page.getByText('attend la fin de votre partie dans un autre onglet')).toBeVisible();
  await runs(table, INTERFACE_VERSION);

  await page.goto('/#help');
  const search = page.getByRole('searchbox', { name: 'Rechercher dans l’aide' });
  // A focused field holds this page back even after the game in the other tab has ended. The two
  // tabs therefore change one after the other: first the table, then this page on `blur`.
  await search.focus();
  // Whatever the workers kept in memory is lost here, so the change that follows can't depend on
  // it.
  await stopWorkers(table);
  await giveUp(table);
  await table.clock.runFor(10_000);
  await runs(table, NEXT_VERSION);
  await runs(page, INTERFACE_VERSION);
  await search.blur();
  await runs(page, NEXT_VERSION);
});

test('friends who talk in the waiting room go on, and have the new version when they have done', async ({
  page: awa,
  browser,
  game,
}) => {
  // Triples the time allowed, for two browsers, a call between them and the eight seconds of
  // waiting.
  test.slow();
  // A context of its own gives Leo separate storage and a separate worker, like another person's
  // browser. It is closed at the end of the test.
  const leo = await (await browser.newContext({ baseURL: game.url, ignoreHTTPSErrors: true })).newPage();
  for (const page of [awa, leo]) {
    await visitFirst(page);
    await page.goto('/#online');
  }
  const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click();
  await press(awa, 'Créer mon salon');
  await leo.getByLabel('Code du salon').fill((await awa.locator('.room-code').textContent())!);
  await press(leo, 'Rejoindre le salon');
  for (const page of [awa, leo]) await press(page, 'Activer mon micro');
  // The first number is what Awa hears, the second what Leo hears. With both microphones on it is
  // [1, 1]; once Awa cuts hers, Leo hears nobody and it becomes [1, 0].
  const areHeard = async () => [(await heardOn(awa)).length, (await heardOn(leo)).length];
  await expect.poll(areHeard).toEqual([1, 1]);

  await game.stop();
  await game.start(next);
  for (const page of [awa, leo]) await findUpdate(page);
  // Every three seconds the page looks whether it may open anew, and the worker takes its time, too.
  await awa.waitForTimeout(8000);
  await expect.poll(areHeard).toEqual([1, 1]);
  await press(awa, 'Couper mon micro');
  await expect.poll(areHeard, 'she still listens').toEqual([1, 0]);
  // Her own microphone is off, yet Leo's voice still reaches her, and opening the page anew would
  // cut it. Listening alone is thus enough to hold the version back.
  expect(await awa.evaluate(() => window.kvCanApplyUpdate!())).toBe(false);
  for (const page of [awa, leo]) await runs(page, INTERFACE_VERSION);

  // With the last microphone off nothing is left to interrupt. Both pages change, and both must
  // find themselves in the room again.
  await press(leo, 'Couper mon micro');
  for (const page of [awa, leo]) {
    await runs(page, NEXT_VERSION);
    await expect(page.getByText('Joueurs à la table')).toBeVisible();
  }
  await leo.context().close();
});

test('a page that is the new version already stays as it is when the worker follows', async ({
  page,
  game,
}) => {
  await visitFirst(page);
  await game.stop();
  await game.start(next);
  // Added after the first visit, so it acts from the reload on. The mark tells when the new worker
  // has taken control, and would vanish with the document if the page opened anew.
  await page.addInitScript(() => {
    navigator.serviceWorker?.addEventListener('controllerchange', () =>
      Object.assign(window, { hasFollowed: true }),
    );
  });
  await page.reload();
  // Each document has its own time of origin. An equal value later on proves that the page was not
  // loaded again, which the version alone could not show.
  const opened = await page.evaluate(() => performance.timeOrigin);
  await page.waitForFunction(() => 'hasFollowed' in window);
  // Every three seconds the page looks whether it may open anew.
  await page.waitForTimeout(3500);
  expect(await page.evaluate(() => [window.korvaneVersion, performance.timeOrigin])).toEqual([
    NEXT_VERSION,
    opened,
  ]);
});

test('a new version fetches only what it has changed', async ({ page, game }) => {
  await visitFirst(page);
  const changes = await mkdtemp(join(tmpdir(), 'korvane-changes-'));
  await cp(next, changes, {
    recursive: true,
    // The card pictures are withheld from the server. The update can become ready only if the
    // worker takes them over from the former version, so `findUpdate` coming to its end is itself
    // the check.
    filter: (path) => !path.includes(join(next, 'assets', 'cards')),
  });
  await game.stop();
  await game.start(changes);
  await findUpdate(page);
  await rm(changes, { recursive: true });
});

test('whoever answers "later" keeps the version until they install the new one', async ({ page, game }) => {
  await page.clock.install();
  await visitFirst(page);
  // Published under the same version number as the files served next, so that the notice can show
  // this description for the update the worker has found.
  game.publish('releases', [
    { id: 'next', kind: 'web', version: NEXT_VERSION, description: 'Les tables s’ouvrent plus vite.' },
  ]);
  await game.stop();
  await game.start(next);
  // The page finds the version before it has heard of the release.
  await findUpdate(page);
  const notice = page.getByRole('dialog', { name: 'Une nouvelle mise à jour est disponible' });
  await expect(notice).toContainText('Les tables s’ouvrent plus vite.');
  await notice.getByRole('button', { name: 'Plus tard' }).click();
  await findUpdate(page);
  // Two minutes hold two of the checks made every minute. Only after them does a hidden notice
  // mean that the answer was remembered, as `toBeHidden` passes at once.
  await page.clock.runFor(120_000);
  await expect(notice).toBeHidden();

  // The refusal silences the notice but keeps the update at hand, so it can still be installed
  // from this page.
  await page.goto('/#updates');
  await page.getByRole('button', { name: 'Installer maintenant' }).click();
  await expect(page.getByRole('heading', { name: `Korvane ${NEXT_VERSION}` })).toBeVisible();
});

test.describe('over a plain line', () => {
  // These tests don't call `visitFirst`, which would wait for a worker to take control. They enter
  // as a returning player instead.
  test.use({ isSecure: false });

  test('a page that lacks a part of the former version opens anew, and nothing is lost', async ({
    page,
    game,
  }) => {
    // Nothing is fetched before it is needed.
    await page.addInitScript(() => {
      const value = Object.assign(new EventTarget(), { saveData: true });
      Object.defineProperty(navigator, 'connection', { value });
    });
    await asReturningPlayer(page);
    await page.goto('/#online');
    for (const name of ['Créer ou rejoindre', 'Créer mon salon', 'Ajouter un robot', 'Lancer la partie'])
      await page.getByRole('button', { name, exact: true }).click();
    const cards = page.locator('.hand-card');
    // `count` doesn't wait, so the hand must have appeared before it is read. The number is
    // compared after the reopening to show that the player is back at the same deal.
    await expect(cards).not.toHaveCount(0);
    const dealt = await cards.count();
    const talk = page.getByRole('button', { name: 'Conversation de la partie' });
    await game.stop();
    await game.start(next);
    // Waits until the page has found the restarted server again, so that what fails next is the
    // missing part and not the connection.
    await expect(page.getByText('En ligne')).toBeVisible();

    await talk.click();
    const panel = page.getByRole('dialog', { name: 'Conversation' });
    await expect(panel).toContainText('Korvane a été mis à jour. Rouvrez la page pour continuer.');
    const message = panel.getByRole('textbox');
    // Typed but not sent. The text must come back in the field of the reopened page, and is then
    // sent to show that it is more than a remnant on the screen.
    await message.fill('Une minute…');
    await panel.getByRole('button', { name: 'Activer mon micro' }).click();
    await page.getByRole('button', { name: 'Rouvrir la page' }).click();
    await runs(page, NEXT_VERSION);
    await expect(cards).toHaveCount(dealt);
    await talk.click();
    await expect(panel).toContainText('En attente · micro coupé');
    await expect(message).toHaveValue('Une minute…');
    await message.press('Enter');
    await expect(panel.getByRole('log')).toContainText('Une minute…');
    await expect(message).toHaveValue('');
  });

  test('a new version waits for whatever a page opened anew would take from the player', async ({ page }) => {
    await asReturningPlayer(page);
    await withoutGraphics(page);
    await page.goto('/');
    const press = (name: string) => page.getByRole('button', { name, exact: true }).click();
    // `evaluate` passes a single argument, hence the pair. A missing `detail` arrives as
    // undefined.
    const emit = (name: string, detail?: string) =>
      page.evaluate(([name, detail]) => dispatchEvent(new CustomEvent(name!, { detail })), [name, detail]);
    // Before the page has set the function, the call yields undefined, which equals neither true
    // nor false, so the poll goes on instead of taking absence for an answer.
    const mayCome = (expected: boolean) =>
      expect.poll(() => page.evaluate(() => window.kvCanApplyUpdate?.())).toBe(expected);
    // Each entry names a page and something begun there that would be lost: a choice, an error
    // still to be read, a reset under way, a message half written.
    const drafts: [route: string, begin: () => Promise<unknown>][] = [
      ['salon', () => page.locator('[data-universe-model]', { hasText: 'Guéridon de Café' }).click()],
      [
        'online',
        async () => {
          await press('Recherche');
          await emit('korvane-discovery-error', 'Votre recherche a expiré.');
        },
      ],
      ['practice', () => page.locator('.practice-card').first().click()],
      [
        'account',
        async () => {
          await press('Mot de passe oublié ?');
          await page.getByLabel(/mail du compte/).fill('awa@exemple.fr');
          await press('Recevoir le code');
          await expect(page.getByRole('heading', { name: 'Nouveau mot de passe' })).toBeVisible();
        },
      ],
      [
        'help',
        async () => {
          await page.getByText('Contacter l’équipe').click();
          await page.getByLabel('Votre message').fill('Le micro se coupe');
          await page.getByRole('searchbox').fill('micro');
          await page.getByRole('searchbox').press('Enter');
          // Leaves the help page and returns, so the message has to hold the version back although
          // its form was closed in between.
          for (const route of ['legal', 'help']) await emit('korvane-extra-route', route);
        },
      ],
    ];
    // For `salon` the answer goes from true to false with the click, and leaving for home must
    // release it. The true expected at the next entry, and once more after the loop, shows that
    // nothing was left behind.
    for (const [route, begin] of drafts) {
      await emit('korvane-extra-route', route);
      await mayCome(true);
      await begin();
      await mayCome(false);
      await emit('korvane-extra-route', 'home');
    }
    await mayCome(true);
    // Unlike the other beginnings, the message to the team is kept in the drafts, and so outlives
    // a reload.
    await page.reload();
    await emit('korvane-extra-route', 'help');
    await page.getByText('Mes brouillons').click();
    await expect(page.getByText('Le micro se coupe')).toBeVisible();

    await emit('korvane-extra-route', 'online');
    for (const name of [
      'Créer ou rejoindre',
      'Créer mon salon',
      'Conversation',
      'Enregistrer un message vocal',
    ])
      await press(name);
    // Waits for a digit from 1 to 9 after the dot, so a counter still at 0 doesn't match and the
    // recording is not empty when it ends.
    await expect(page.getByText(/^Enregistrement · [1-9]/)).toBeVisible();
    await press('Terminer l’enregistrement');
    await press('Fermer la conversation');
    // Closing the conversation keeps the finished recording, which exists only in this page. It
    // takes the cancellation below to let the version come.
    await mayCome(false);
    await press('Conversation');
    await press('Annuler cet enregistrement');
    await press('Fermer la conversation');
    await mayCome(true);
  });

  test('whoever accepts a new version has it from the server, as no worker brings it', async ({
    page,
    game,
  }) => {
    await page.clock.install();
    await asReturningPlayer(page);
    // Set up before the page opens, as a response that arrived earlier would be missed. The
    // release is published only after this first check, so it is the check a minute later that
    // must find it.
    const firstCheck = page.waitForResponse('**/v1/releases/latest*');
    await page.goto('/');
    await firstCheck;
    game.publish('releases', [
      { id: 'next', kind: 'web', version: NEXT_VERSION, description: 'Les tables s’ouvrent plus vite.' },
    ]);
    await game.stop();
    await game.start(next);
    await page.clock.runFor(60_000);
    await page.getByRole('button', { name: 'Mettre à jour maintenant' }).click();
    await page.clock.runFor(10_000);
    await runs(page, NEXT_VERSION);
  });
});

test('a frame without a connection shows its own page or none, never the application', async ({
  page,
  game,
}) => {
  await game.stop();
  // Started before the first visit, so that the worker installed there belongs to the version that
  // includes the frame page.
  await game.start(next);
  await visitFirst(page);
  const open = (address: string) =>
    page.evaluate(async (src) => {
      const frame = document.createElement('iframe');
      frame.src = src;
      // The listener is attached before the frame enters the document, or a quick load could go
      // unnoticed. A frame that fails shows an error page whose document can't be read, which
      // gives the empty text.
      const loaded = new Promise((resolve) => frame.addEventListener('load', resolve));
      document.body.append(frame);
      await loaded;
      return frame.contentDocument?.body.textContent?.trim() ?? '';
    }, address);
  const own = 'Une page dans la page';
  expect(await open('/frame.html?theme=casino')).toBe(own);
  await game.stop();
  // This address was never opened with `zen`, so the stored page must be found whatever its query.
  // The root, by contrast, must give nothing in a frame, although it opens offline as a page of
  // its own.
  expect(await open('/frame.html?theme=zen')).toBe(own);
  expect(await open('/')).toBe('');
});

/** What these tests lack themselves: a certificate that counts, and a lasting profile. */
const OWN_FAULTS = ['in-incognito', 'not-from-secure-origin'];

test('browsers offer to install the game', async ({ page }) => {
  await visitFirst(page);
  const browser = await page.context().newCDPSession(page);
  const { errors } = await browser.send('Page.getAppManifest');
  const { installabilityErrors } = await browser.send('Page.getInstallabilityErrors');
  const faults = installabilityErrors.map(({ errorId }) => errorId);
  // Compared as a pair, so that a failure shows the faults of the manifest and those of the
  // installation together.
  expect([errors, faults.filter((fault) => !OWN_FAULTS.includes(fault))]).toEqual([[], []]);
});

/**
 * The filter runs in the page and can't see the variables of the test, so the name travels as an
 * argument.
 */
const asked = (page: Page, method: string) =>
  page.evaluate(
    (name) => window.androidShell!.requests.filter(({ method }) => method === name).length,
    method,
  );

test('the Android application takes its new interface after the game', async ({ page }) => {
  await installAndroidShell(page, { answers: { checkUpdates: { state: 'ready' } } });
  await asReturningPlayer(page, tableInPlay());
  await page.clock.install();
  await page.goto('/');
  await expect.poll(() => isAsked(page)).toBe(true);
  await page.clock.runFor(10_000);
  // The update is looked for once and reported ready, but not applied while the table is in play.
  // Giving up is what releases it.
  expect([await asked(page, 'checkUpdates'), await asked(page, 'applyUpdate')]).toEqual([1, 0]);
  await giveUp(page);
  await page.clock.runFor(10_000);
  expect(await asked(page, 'applyUpdate')).toBe(1);
});

test('the Android application installs at once what is asked for, and by itself when no message is to be read', async ({
  page,
}) => {
  await installAndroidShell(page, { answers: { checkUpdates: { state: 'current' } } });
  await asReturningPlayer(page);
  await page.goto('/#updates');
  await page.getByRole('button', { name: 'Vérifier les mises à jour' }).click();
  await page.evaluate(() => {
    // The shell reads its answers at each call, so the second press of the same button finds an
    // update where the first found none.
    window.androidShell!.answers.checkUpdates = { state: 'ready' };
    // Unlike those of the page, this one stays.
    document.body.insertAdjacentHTML('beforeend', '<p class="toast">Votre profil a été enregistré.</p>');
  });
  await page.getByRole('button', { name: 'Vérifier les mises à jour' }).click();
  const install = page.getByRole('button', { name: 'Installer maintenant' });
  await expect(install).toBeVisible();
  // Real time passes here with the message still on the page, and the update must not install
  // itself over it. The click afterwards needs no such patience: the call is expected at once.
  await page.waitForTimeout(1500);
  expect(await asked(page, 'applyUpdate')).toBe(0);
  await install.click();
  expect(await asked(page, 'applyUpdate')).toBe(1);
});

test('a file that Android refuses is fetched again, and then installed', async ({ page }) => {
  const ready = { state: 'ready', supported: true, canInstall: true };
  await installAndroidShell(page, {
    answers: {
      apkUpdateStatus: ready,
      installApkUpdate: { error: 'La mise à jour n’est pas encore prête.' },
      downloadApkUpdate: ready,
    },
  });
  await asReturningPlayer(page);
  await page.goto('/#updates');
  await expect(page.getByRole('heading', { name: 'La mise à jour a été interrompue.' })).toBeVisible();
  // Changed before the button is pressed, so that the installation succeeds after the new download
  // instead of being refused again.
  await page.evaluate(() => {
    const state = { state: 'confirm-install', supported: true, canInstall: true };
    window.androidShell!.answers.installApkUpdate = state;
  });
  await page.getByRole('button', { name: 'Vérifier le fichier et reprendre' }).click();
  await expect(page.getByRole('button', { name: 'Confirmer dans Android' })).toBeEnabled();
  // Checked at the width of a telephone and of a desktop, as the layout may break at one and not
  // at the other.
  for (const width of [360, 1440]) {
    await page.setViewportSize({ width, height: 800 });
    expect([...(await layoutFaults(page)), ...(await accessibilityFaults(page))]).toEqual([]);
  }
  // One press leads to one download; a second would mean that the file is fetched again after it
  // was accepted.
  expect(await asked(page, 'downloadApkUpdate')).toBe(1);
});
