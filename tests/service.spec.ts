/*
 * Follows a returning player through help, documents and notifications, and compares what the page
 * shows with what the game server has kept. The `game` fixture stops and starts that server and
 * publishes answers, documents and announcements, which an open page picks up when it is refreshed
 * by a button or as its clock runs. Many texts contain markup on purpose: they must appear letter
 * for letter, so finding them as text shows that they were not turned into elements. Drafts are
 * written while the server is down and looked for after a reload, so they have to live in the
 * browser.
 */
import type { Page } from '@playwright/test';
import type { Support } from '../shared/protocol/support';
import { installAndroidShell } from './android-shell';
import { asReturningPlayer, expect, test } from './game-server';
import { accessibilityFaults, layoutFaults } from './page-faults';
import { tableInPlay } from './table-play';

/**
 * The whole label must match: 'Reprendre' must not also find 'Reprendre la discussion', as a click
 * fails when two buttons fit.
 */
const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click();
const heading = (page: Page, name: string) => page.getByRole('heading', { name, exact: true });
/** A row that opens, by its title. */
const row = (page: Page, title: string) => page.locator('summary', { hasText: title });

/** What the server knows of the player's requests. */
async function supportOf(page: Page): Promise<Support> {
  // The sign-in is stored per server origin, so the player must already have been registered with
  // this one, or there is no token to read. The request below goes out beside the page, and the
  // routes that a test lays on the page don't touch it.
  const token = await page.evaluate(() => {
    const { auths } = JSON.parse(localStorage.getItem('korvane.v1')!);
    return auths[location.origin].token;
  });
  return (await page.request.get('/v1/support', { headers: { Authorization: `Bearer ${token}` } })).json();
}

test('the search finds answers as they are typed, and leads to the team when there is none', async ({
  page,
}) => {
  await asReturningPlayer(page);
  await page.goto('/#help');
  const search = page.getByRole('searchbox');
  const questions = page.locator('[data-faq]:visible');
  for (const [query, found] of [
    ['micro', 1],
    ['code', 2],
    ['salon', 4],
    ['reglages', 2],
  ] as const) {
    // Each `fill` replaces the query before it. The last one is typed without its accent and still
    // has to find two questions.
    await search.fill(query);
    await expect(questions).toHaveCount(found);
    await expect(
      page.getByText(found > 1 ? `${found} réponses` : '1 réponse', { exact: true }),
    ).toBeVisible();
    // As many paragraphs as questions are in sight, though nothing has been clicked: 4 for
    // 'salon'.
    await expect(questions.locator('p:visible')).toHaveCount(found);
  }
  // 'reglages' is still in the search box, and together with this choice it leaves nothing. French
  // puts 0 in the singular.
  await press(page, 'Le jeu');
  await expect(page.getByText('0 réponse', { exact: true })).toBeVisible();
  await press(page, 'Écrire à l’assistance');
  await expect(page.getByLabel('Sujet de la demande')).toBeFocused();
  await page.getByLabel('Sujet de la demande').fill('Le micro se coupe');
  // Changing only the part after # does not load the page again, so this checks leaving the
  // screen, not a reload.
  await page.goto('/#home');
  await expect(page.getByRole('heading', { name: /^Bonjour/ })).toBeVisible();
  await page.goto('/#help');
  await expect(page.getByLabel('Sujet de la demande'), 'as it was left').toHaveValue('Le micro se coupe');
  // A hidden field has a value too, so this line adds that the form stands open again.
  await expect(page.getByLabel('Sujet de la demande')).toBeVisible();
});

test('a request that can’t be sent waits as a draft, and arrives once; two replies arrive as two', async ({
  page,
  game,
}) => {
  await asReturningPlayer(page);
  await page.goto('/#help');
  await expect(heading(page, 'Votre assistance commence ici')).toBeVisible();
  await game.stop();
  await press(page, 'Nous écrire');
  await page.getByLabel('Sujet de la demande').fill('Le <b>micro</b>');
  await page.getByLabel('Votre message').fill('Il se coupe à chaque tour.');
  await press(page, 'Envoyer à l’équipe');
  await expect(page.getByText('Votre message est conservé en brouillon.')).toBeVisible();
  // Failing a second time must not put a second draft beside the first; the count in the row stays
  // at 1.
  await press(page, 'Envoyer à l’équipe');
  await expect(row(page, 'Mes brouillons')).toContainText('1');

  await game.start();
  await page.reload();
  await row(page, 'Mes brouillons').click();
  await press(page, 'Reprendre');
  await expect(page.getByLabel('Votre message')).toHaveValue('Il se coupe à chaque tour.');
  // The server hears the request, and its answer gets lost.
  await page.route('**/v1/support', async (route) => {
    // Reading the list goes through untouched. A POST is really delivered by `fetch` and then
    // broken off, so the server has the request while the page sees a failed connection and keeps
    // its draft.
    if (route.request().method() !== 'POST') return route.continue();
    await route.fetch();
    await route.abort();
  });
  await press(page, 'Envoyer à l’équipe');
  await expect(page.getByText('Votre message est conservé en brouillon.')).toBeVisible();
  await page.unroute('**/v1/support');
  // The server now gets the same request a second time and must recognise it; the single ticket
  // counted further down depends on that.
  await press(page, 'Envoyer à l’équipe');
  await expect(page.getByText('Votre demande a été envoyée à l’équipe.')).toBeVisible();
  await expect(row(page, 'Le <b>micro</b>')).toBeVisible();
  await expect(row(page, 'Mes brouillons')).toHaveCount(0);

  // Equal texts sent on purpose are two replies, unlike a request that is repeated after a lost
  // answer. The count goes from 1 to 2, and waiting for the empty field keeps the second text from
  // being typed while the first is still being sent.
  for (const [index, text] of ['Un vieux téléphone.', 'Un vieux téléphone.'].entries()) {
    await page.getByLabel('Votre réponse').fill(text);
    await press(page, 'Envoyer ma réponse');
    await expect(page.getByText(text, { exact: true })).toHaveCount(index + 1);
    await expect(page.getByLabel('Votre réponse')).toHaveValue('');
  }
  await page.getByLabel('Votre réponse').fill('Et un casque');
  await page.goto('/#legal');
  await page.reload();
  await page.goto('/#help');
  // After the reload the conversation has to be opened again before its field can be looked at.
  await row(page, 'Le <b>micro</b>').click();
  await expect(page.getByLabel('Votre réponse')).toHaveValue('Et un casque');
  const { tickets, replies } = await supportOf(page);
  // One ticket in spite of the lost answer, and two replies, as 'Et un casque' was typed but not
  // sent.
  expect([tickets.length, replies.length]).toEqual([1, 2]);

  const request = tickets[0].id.slice(0, 8);
  // A minute ahead of the clock, so that the answer is dated after the request and both replies.
  const at = new Date(Date.now() + 60_000).toISOString();
  game.publish('answers', [{ request, at, author: '<i>Awa</i>', message: '<img src=x>', closes: true }]);
  await press(page, 'Actualiser mes demandes');
  await expect(page.getByText('<i>Awa</i>')).toBeVisible();
  await expect(page.getByText('<img src=x>')).toBeVisible();
  await expect(page.getByRole('button', { name: 'Reprendre la discussion' })).toBeVisible();
  expect([await layoutFaults(page), await accessibilityFaults(page)]).toEqual([[], []]);
});

test('a draft that was taken up is gone once it is deleted or sent from the list', async ({ page }) => {
  await asReturningPlayer(page);
  await page.goto('/#help');
  // Each round takes a draft up, changes its text in the form and ends it in another way. As
  // labels match whole, 'Envoyer' is not the 'Envoyer à l’équipe' of the form.
  for (const end of ['Supprimer le brouillon Le micro', 'Envoyer']) {
    await press(page, 'Nous écrire');
    await page.getByLabel('Sujet de la demande').fill('Le micro');
    await page.getByLabel('Votre message').fill('Il se coupe à chaque tour.');
    await press(page, 'Garder en brouillon');
    await row(page, 'Mes brouillons').click();
    await press(page, 'Reprendre');
    await page.getByLabel('Votre message').fill('Il se coupe à chaque carte.');
    await press(page, end);
    await expect(row(page, 'Mes brouillons')).toHaveCount(0);
    // The form has to be emptied along with the draft, or the same words could be kept or sent
    // once more.
    await expect(page.getByLabel('Votre message')).toHaveValue('');
    await page.goto('/#home');
    await page.reload();
    await page.goto('/#help');
    // Waiting for this heading comes first, because a count of 0 would also be true of a page that
    // has drawn nothing yet.
    await expect(heading(page, 'Mes demandes')).toBeVisible();
    await expect(row(page, 'Mes brouillons')).toHaveCount(0);
  }
  // The first round deleted its request, so one ticket remains, with the changed wording and not
  // that of the draft.
  expect((await supportOf(page)).tickets.map(({ body }) => body)).toEqual(['Il se coupe à chaque carte.']);
});

test('what the house says is read as text, followed and put away', async ({ page, game }) => {
  // Published before the page is first opened, so no refresh is needed. The second title is 9
  // letters repeated 12 times, a word of 108 letters without a space that must not break the
  // layout.
  game.publish('documents', [
    { id: 'c', title: '<h1>Charte</h1>', version: '<b>2</b>', body: '<p>Jouez.</p>' },
    { id: 'd', title: 'Règlement'.repeat(12), version: '1', body: 'Jouez.' },
  ]);
  await asReturningPlayer(page);
  await page.goto('/#legal');
  await row(page, '<h1>Charte</h1> · <b>2</b>').click();
  await expect(page.getByText('<p>Jouez.</p>')).toBeVisible();
  await press(page, 'J’ai lu et j’accepte cette version');
  await expect(page.getByText('Version consultée et acceptée')).toBeVisible();
  expect(await layoutFaults(page)).toEqual([]);

  await page.goto('/#notifications');
  await expect(heading(page, 'Aucune annonce à lire')).toBeVisible();
  const announcement = { title: '<u>Soldes</u>', body: '<s>10</s>', publishedAt: '2026-01-01' };
  const action = { label: '<em>Voir</em>', target: 'rules' };
  game.publish('announcements', [
    { ...announcement, id: 'a', action },
    { ...announcement, id: 'b', title: 'Pause' },
    { ...announcement, id: 'c', title: 'Nouveautés'.repeat(12) },
  ]);
  await press(page, 'Actualiser les notifications');
  for (const text of ['3 non lues', '<u>Soldes</u>', '<s>10</s>', '<em>Voir</em>'])
    await expect(page.getByText(text, { exact: true }).first()).toBeVisible();
  expect([await layoutFaults(page), await accessibilityFaults(page)]).toEqual([[], []]);
  // Putting one of the three away leaves two unread.
  await page.getByRole('listitem').filter({ hasText: 'Pause' }).getByRole('button').click();
  await expect(page.getByText('2 non lues', { exact: true })).toBeVisible();
  await press(page, '<em>Voir</em>');
  await expect(page).toHaveURL(/#rules$/);
});

test('an announcement waits for the end of a game, is shown once, and leads on', async ({ page, game }) => {
  // The clock has to be in place before the page loads, so that the page's timers run on it and
  // `runFor` can hurry them.
  await page.clock.install();
  await asReturningPlayer(page, tableInPlay());
  await page.goto('/');
  await expect(page.locator('.hand-card').first()).toBeVisible();
  const action = { label: 'Les voir', target: 'shop' };
  game.publish('announcements', [
    { id: 'a', title: 'Quatre tables', body: 'En vitrine !', publishedAt: '2026-01-01', action },
  ]);
  const popup = page.getByRole('dialog', { name: 'Quatre tables' });
  const asked: string[] = [];
  page.on('request', (request) => void asked.push(request.url()));
  await page.clock.runFor(60_000);
  // A call to /register shows that the page was in touch with the server during that minute.
  // Without it, the missing popup would say nothing.
  await expect.poll(() => asked.filter((url) => url.endsWith('/register')).length).toBeGreaterThan(0);
  await expect(popup).toHaveCount(0);
  expect(asked.filter((url) => url.endsWith('/claim'))).toEqual([]);

  await page.goBack();
  await press(page, 'Confirmer mon abandon');
  await expect(popup).toBeVisible();
  // While the dialog is open the page behind it may be hidden from assistive technology, hence
  // `includeHidden`.
  await expect(
    page.getByRole('button', { name: 'Notifications, 1 non lues', includeHidden: true }),
  ).toBeAttached();
  expect(await accessibilityFaults(page)).toEqual([]);
  await press(page, 'Les voir');
  await expect(page).toHaveURL(/#shop$/);
  // The wait is set up before the page starts, so a quick answer can't slip by. Only after that
  // answer does a missing popup mean that it is not shown a second time.
  const answer = page.waitForResponse(/claim$/);
  await page.goto('/');
  await page.clock.runFor(5000);
  await answer;
  await expect(popup).toHaveCount(0);

  const kept = await page.evaluate(() => {
    const { auths } = JSON.parse(localStorage.getItem('korvane.v1')!);
    const { token } = auths[location.origin];
    // Looks for the token in every stored value, as it must lie under this one key and nowhere
    // else.
    return Object.keys(localStorage).filter((key) => localStorage[key].includes(token));
  });
  expect(kept).toEqual(['korvane.v1']);
});

test('the Android shell hears what it may show, and that a player has gone', async ({ page, game }) => {
  game.publish('announcements', [{ id: 'a', title: 'Soldes', body: 'Venez !', publishedAt: '2026-01-01' }]);
  await installAndroidShell(page, { members: { serverUrl: game.url } });
  await asReturningPlayer(page);
  await page.goto('/#notifications');
  await expect(page.getByRole('button', { name: 'Notifications, 1 non lues' })).toBeVisible();
  await row(page, 'Mes préférences').click();
  // The shell's answer has to be changed before the button is pressed, as the page asks for the
  // permission then.
  await page.evaluate(() => {
    window.androidShell!.answers.announcementStatus = { permission: 'granted', lastShownId: '' };
  });
  await press(page, 'Activer sur cet appareil');
  await expect(page.getByText('Notifications système : activées')).toBeVisible();
  const told = () =>
    page.evaluate(() =>
      window.androidShell!.told.flatMap(([member, flags]) => (member === 'notificationState' ? [flags] : [])),
    );
  const ready = { blocked: false, foreground: true, popup: true, system: true, clear: false };
  await expect.poll(async () => (await told()).at(-1)).toEqual(ready);
  const configured = () =>
    page.evaluate(() => {
      const { requests } = window.androidShell!;
      return requests.findLast(({ method }) => method === 'configureAnnouncements')?.data;
    });
  await expect.poll(configured).toMatchObject({ deviceId: expect.any(String), system: true });

  await page.getByRole('switch', { name: 'Annonces et mises à jour' }).click();
  await expect(page.getByRole('switch', { name: 'Popups des annonces' })).toBeDisabled();
  // The number of messages so far is the index of the next one: after 4 messages, the new one is
  // `told[4]`. It is read without waiting, so the page has to tell the shell while the event is
  // being handled.
  const before = (await told()).length;
  await page.evaluate(() => dispatchEvent(new CustomEvent('korvane-account-changed')));
  expect((await told())[before]).toEqual({ blocked: true, foreground: true, system: false, clear: true });
});
