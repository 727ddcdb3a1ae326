/*
 * Takes players through the ways of finding each other: the search for a group, the directory of
 * rooms and the request for a place. Members of `company` act either through a page of their own
 * or by speaking to the server directly, which supplies partners, rooms and robots without another
 * window. What one member does is then looked for on another's page. The last test visits the same
 * pages with long names and a full table, and gathers layout and accessibility faults.
 */
import type { Page } from '@playwright/test';
import type { DirectoryPage, MatchmakingTicket } from '../shared/protocol/discovery';
import { test } from './company';
import { expect } from './game-server';
import { isTold } from './messages';
import { accessibilityFaults, faultsInEveryWindow, layoutFaults } from './page-faults';

const press = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true }).click();

async function search(page: Page, players: number): Promise<void> {
  await page.getByLabel('Nombre de joueurs').fill(String(players));
  await press(page, 'Rechercher une partie');
}

test('players who want the same game meet within ten seconds, whatever they are doing', async ({
  company,
}) => {
  const [awa, leo, zoe] = await Promise.all(
    ['Awa', 'Léo', 'Zoé'].map(async (name) => (await company.member(name)).open('online')),
  );
  // Zoé searches first but wants four players, so she must not be counted for Awa, who wants two
  // and sees 1 / 2.
  await search(zoe, 4);
  await search(awa, 2);
  await expect(awa.getByText('1 / 2 joueurs compatibles')).toBeVisible();

  // Awa tries a code meanwhile, and the server takes its time.
  await awa.route('**/v1/rooms/AAAAAA/join', async (route) => {
    await new Promise((resolve) => setTimeout(resolve, 8000));
    await route.continue();
  });
  await press(awa, 'Créer ou rejoindre');
  await awa.getByLabel('Code du salon').fill('aaaaaa');
  await press(awa, 'Rejoindre le salon');

  // Awa's attempt to join is still held back for up to 8 seconds when Léo completes the pair. Her
  // page must show the group within its 10 seconds although that request is under way.
  await search(leo, 2);
  await expect(leo.getByRole('heading', { name: 'Votre groupe est complet' })).toBeVisible();
  await expect(awa.getByRole('heading', { name: 'Votre groupe est complet' })).toBeVisible({
    timeout: 10_000,
  });
  await expect(zoe.getByText('1 / 4 joueurs compatibles')).toBeVisible();

  await press(awa, 'Je suis prêt');
  await expect(
    awa.getByRole('button', { name: 'Je ne suis plus prêt' }),
    'the keyboard goes on',
  ).toBeFocused();
  // One of two players is ready, which is not enough to start; the button is pressed only after
  // Léo has agreed as well.
  await expect(awa.getByRole('button', { name: 'Lancer la partie' })).toBeDisabled();
  await press(leo, 'Je suis prêt');
  await press(awa, 'Lancer la partie');
  await expect(leo.locator('.hand-card')).toHaveCount(4);
});

test('two players whom their partners have left at two tables meet at one', async ({ company }) => {
  const pages: Page[] = [];
  const isComplete = () =>
    Promise.all(
      pages.map((page) =>
        expect(page.getByRole('heading', { name: 'Votre groupe est complet' })).toBeVisible({
          timeout: 15_000,
        }),
      ),
    );
  const partners: (() => unknown)[] = [];
  // The pairs are made one after the other on purpose. All four want a game for two, so if Léo
  // searched before Awa's group was complete, he could be matched with her instead of Max.
  for (const [name, other] of [
    ['Awa', 'Zoé'],
    ['Léo', 'Max'],
  ] as const) {
    const page = await (await company.member(name)).open('online');
    pages.push(page);
    await search(page, 2);
    // The page's search has to be registered before the partner asks, so that the partner's
    // request completes this group and its answer can carry the room code.
    await expect(page.getByText('1 / 2 joueurs compatibles')).toBeVisible();
    const partner = await company.member(other);
    const { roomCode = '' } = (await partner.post<MatchmakingTicket>('/v1/matchmaking', { players: 2 })).data;
    // Leaving is only stored here; both partners go together after the loop, when the two tables
    // are complete.
    partners.push(() => partner.say(roomCode, { type: 'leaveSalon' }));
    await isComplete();
  }
  await Promise.all(partners.map((leave) => leave()));
  // Either table may be the one that moves, so it is enough that one page is told. Waiting for
  // this message also keeps the next check from being met by the headings of the old groups.
  await Promise.race(pages.map((page) => isTold(page, 'la vôtre la rejoint')));
  await isComplete();
});

test('a public room is found by its name', async ({ company }) => {
  const [awa, leo] = await Promise.all(
    ['Awa', 'Léo'].map(async (name) => (await company.member(name)).open('online')),
  );
  const other = await company.member('Zoé');
  await other.listen(
    (await other.post('/v1/rooms', { admissionMode: 'public', name: 'Minuit pile' })).data.code,
  );

  await press(awa, 'Annuaire');
  await awa.getByText('Créer un salon public').click();
  await awa.getByLabel('Nom du salon').fill('Les couche-tard');
  // The server hears the first press, but its answers get lost.
  await awa.route('**/v1/public-rooms', async (route) => {
    // `fetch` lets the request reach the server and take effect, and `abort` then hides the answer
    // from the page. Aborting alone would test a request that was never heard.
    await route.fetch();
    await route.abort();
  });
  await press(awa, 'Publier le salon');
  await expect(awa.getByText('Serveur inaccessible.')).toBeVisible();
  await awa.unroute('**/v1/public-rooms');
  const published = async () =>
    (await other.get<DirectoryPage>('/v1/room-directory?q=couche')).data.rooms.map(({ roomId }) => roomId);
  // The ids are taken between the two presses, as the first press must already have made the room.
  const rooms = await published();
  await press(awa, 'Publier le salon');
  await expect(awa.getByRole('heading', { name: 'Les couche-tard' })).toBeVisible();
  // One room before and the same id after show that the second press led back to the existing
  // room; a second room would lengthen the list, a replacement would change the id.
  expect([rooms.length, await published()]).toEqual([1, rooms]);

  await press(leo, 'Annuaire');
  const name = leo.getByRole('searchbox', { name: 'Rechercher un salon' });
  await expect(leo.getByRole('heading', { name: 'Minuit pile' })).toBeVisible();
  await name.pressSequentially('couche');
  await expect(leo.getByRole('heading', { name: 'Minuit pile' })).toBeHidden();
  // The rest is typed after the list has been filtered. A field drawn anew and empty would end up
  // with `-tard` instead of `couche-tard`.
  await name.pressSequentially('-tard');
  await expect(name, 'the list changes while the name is typed').toHaveValue('couche-tard');
  await press(leo, 'Rejoindre · Les couche-tard');
  await expect(awa.getByText('2 / 4 places')).toBeVisible();
  await press(leo, 'Quitter le salon');
  await expect(awa.getByText('1 / 4 places')).toBeVisible();
});

test('a host gives a place to whoever asks, or not', async ({ company }) => {
  const [awa, leo] = await Promise.all(
    ['Awa', 'Léo'].map(async (name) => (await company.member(name)).open('online')),
  );
  await press(awa, 'Créer ou rejoindre');
  await awa.getByLabel('Nom du salon').fill('Chez Awa');
  await press(awa, 'Créer mon salon');
  await awa.getByText('Configurer le salon').click();
  await awa.getByRole('combobox', { name: /^Visibilité/ }).click();
  await awa.getByRole('option', { name: /^Privé visible/ }).click();
  await expect(awa.getByText('Les prochaines demandes apparaîtront ici.')).toBeVisible();

  const ask = () => press(leo, 'Demander une place · Chez Awa');
  await press(leo, 'Annuaire');
  await ask();
  const countdown = (page: Page) => page.locator('.countdown');
  for (const page of [awa, leo]) {
    // Accepts 100 to 119 seconds: `119 s` passes, `120 s` and `99 s` do not. The text must then
    // change, which shows that the countdown runs on both pages.
    await expect(countdown(page)).toHaveText(/^1[01]\d s$/);
    const first = await countdown(page).textContent();
    await expect(countdown(page)).not.toHaveText(first!);
  }
  // He waits elsewhere, with cards in his hand.
  await leo.goto('/#setup');
  await press(leo, 'Lancer la partie');
  await expect(leo.locator('.hand-card')).toHaveCount(4);
  await press(awa, 'Accepter Léo');
  await expect(awa.getByText('Acceptée')).toBeVisible();
  await press(awa, 'Ajouter un robot');
  // Léo has been accepted but has not come yet, so starting now brings up the question about his
  // reserved place; Awa chooses to wait.
  await press(awa, 'Lancer la partie');
  await expect(awa.getByText('Vous avez réservé une place pour Léo.')).toBeVisible();
  await press(awa, 'Attendre');
  await isTold(leo, 'Votre place est réservée · Chez Awa');
  await leo.reload();
  // Léo still has a game of his own under way, so the first press leads to the question whether he
  // gives it up. Only the press after his confirmation takes him into the room.
  await press(leo, 'Rejoindre');
  await press(leo, 'Confirmer mon abandon');
  await press(leo, 'Rejoindre');
  // Awa, the robot and Léo make 3.
  await expect(awa.getByText('3 / 4')).toBeVisible();

  await press(leo, 'Quitter le salon');
  await press(leo, 'Annuaire');
  await ask();
  await press(awa, 'Refuser Léo');
  await expect(leo.getByText('Demande refusée · Chez Awa.')).toBeVisible();
});

test('every page on the way to other players fits its screen and can be used by everybody', async ({
  company,
}) => {
  test.slow();
  // Long names for host and room, and 13 of 20 places taken by the host and 12 robots, put the
  // layout under strain where short texts would fit anyway.
  const host = await company.member('Inès de la Tour-Maubourg');
  const settings = {
    admissionMode: 'request',
    name: 'La grande table des cousins de Bretagne',
    capacity: 20,
  };
  const { code } = (await host.post('/v1/rooms', settings)).data;
  await host.listen(code);
  for (let robot = 0; robot < 12; robot++) await host.say(code, { type: 'addBot' });
  const page = await (await company.member('Awa')).open('online');
  /** Words on the table that the player's own portrait lies on. */
  const coveredWords = () =>
    page.locator('.own-seat').evaluateAll((seats) => {
      // A range measures the words themselves; the box of their element can be larger than the
      // text and would report words that are not covered.
      const text = document.createRange();
      return seats.flatMap((seat) =>
        [...seat.parentElement!.querySelectorAll('.table-words :is(h2, p)')].flatMap((words) => {
          text.selectNodeContents(words);
          // Allows 2 pixels of overlap: for a seat whose top is at 300, words ending at 302 are
          // free and words ending at 303 are reported.
          const isFree = text.getBoundingClientRect().bottom <= seat.getBoundingClientRect().top + 2;
          return isFree ? [] : [`covered: ${words.textContent}`];
        }),
      );
    });
  const check = async (name: string) => {
    const find = async () => [...(await layoutFaults(page)), ...(await coveredWords())];
    // Soft expectations let the tour go on after a fault, so one run reports the faults of all the
    // pages, each under its name.
    expect.soft(await faultsInEveryWindow(page, find), name).toEqual([]);
    for (const width of [320, 1440]) {
      await page.setViewportSize({ width, height: 800 });
      expect.soft(await accessibilityFaults(page), `${name} at ${width}`).toEqual([]);
    }
  };
  await check('search');
  await page.getByText('Autres préférences').click();
  await check('preferences');
  await press(page, 'Créer ou rejoindre');
  await check('private rooms');
  await press(page, 'Annuaire');
  await page.getByText('Règles et table').click();
  await page.getByText('Filtrer les salons').click();
  await page.getByText('Créer un salon public').click();
  await check('directory');
  await page.getByLabel('Nom du salon').fill('La table du soir');
  await press(page, 'Publier le salon');
  await page.getByText('Règles et configuration').click();
  await check('waiting room');
  // The room is left before the search, and nobody else in this test is searching, so the page
  // stays in the state that is checked last.
  await press(page, 'Quitter le salon');
  await press(page, 'Recherche');
  await search(page, 3);
  await check('searching');
});
