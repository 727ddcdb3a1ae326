/*
 * Checks in a real browser what somebody sees and can reach between opening a room and the first
 * hand. `enter` builds a room through the server's own interface and opens the page as its host;
 * other people are `player` clients without a browser. The last test does without `enter`, because
 * there the page belongs to the guest.
 */
import { player } from '../server/test-kit';
import type { Room } from '../shared/protocol/room';
import { asReturningPlayer, expect, test } from './game-server';
import { WINDOWS } from './windows';

/** Opens the waiting room of a host with `robots` guests; nobody else has come. */
const room = test.extend<{ enter: (robots: number, cards?: number) => Promise<void> }>({
  // What a test receives is a function, so no room is created until it is called with the robots
  // and cards that the test wants.
  enter: async ({ page, game }, use) => {
    await use(async (robots, cardsPerPlayer = 4) => {
      // The paths below begin with a slash of their own, and the same text is the key under which
      // the session is stored.
      const server = game.url.replace(/\/$/, '');
      const host = await player(server, 'Awa');
      const form = { name: 'Salon d’Awa', capacity: 20, deckCount: 1, rules: { cardsPerPlayer } };
      const { code } = (await host.post('/v1/rooms', form)).data;
      for (let robot = 0; robot < robots; robot++) await host.say(code, { type: 'addBot' });
      await asReturningPlayer(page, {
        server,
        auths: { [server]: host.session },
        activeSession: { mode: 'online', code, server, lobby: true },
      });
      await page.goto('/');
      await expect(page.getByText(code)).toBeVisible();
    });
  },
});

room('code, players and start are in sight together in every window', async ({ page, game, enter }) => {
  await enter(2);
  const code = await page.locator('.room-code').textContent();
  const guest = await player(game.url.replace(/\/$/, ''), 'Mireille');
  await guest.post(`/v1/rooms/${code}/join`, {});
  await guest.listen(code!);
  // Awa, her two robots and Mireille: waiting for all four makes sure that the measuring starts
  // with a full list.
  await expect(page.locator('.member-card')).toHaveCount(4);

  const faults = () =>
    page.evaluate(() => {
      const all = (selector: string) => [...document.querySelectorAll(selector)];
      const isHidden = (thing: Element) => {
        const { left, top, width, height } = thing.getBoundingClientRect();
        // Only the centre counts. `elementFromPoint` gives null outside the window, and
        // `contains(null)` is false, so what is scrolled away is reported just like what is
        // covered.
        return !thing.contains(document.elementFromPoint(left + width / 2, top + height / 2));
      };
      // Below this height one scrolls down to the players.
      const needed =
        innerHeight < 360
          ? []
          : all(
              '.room-code, li:nth-child(-n + 3) .name-plate, :is(.page-title, .room-invitation, .lobby-start) button',
            );
      // This is also looked for in windows lower than 360, such as 800 × 280, where `needed` is
      // empty.
      const isCut = ({ scrollWidth, clientWidth }: Element) => scrollWidth > clientWidth;
      return [
        ...needed.filter(isHidden).map((thing) => `hidden: ${thing.textContent}`),
        ...all('.name-plate *, .member-card > small')
          .filter(isCut)
          .map((text) => `cut short: ${text.textContent}`),
      ];
    });
  for (const [width, height] of WINDOWS) {
    await page.setViewportSize({ width, height });
    await expect.poll(faults, `${width} × ${height}`).toEqual([]);
    await expect(page.getByRole('button', { name: /onversation/ })).toHaveCount(1);
  }
});

room(
  'whoever reads the latest message goes on seeing it, however little room is left',
  async ({ page, game, enter }) => {
    await enter(1);
    const code = await page.locator('.room-code').textContent();
    const guest = await player(game.url.replace(/\/$/, ''), 'Mireille');
    await guest.post(`/v1/rooms/${code}/join`, {});
    for (let count = 1; count <= 12; count++)
      await guest.post(`/v1/rooms/${code}/chat`, { text: `Message ${count}` });
    await page.setViewportSize({ width: 360, height: 640 });
    await page.getByRole('button', { name: /^Conversation/ }).click();
    const latest = page.getByText('Message 12', { exact: true });
    // Holds before the first change of size, so a failure further down comes from the resizing.
    // The page isn't reloaded between windows.
    await expect(latest).toBeInViewport({ ratio: 1 });
    // A keyboard comes, or the phone is turned.
    for (const [width, height] of WINDOWS) {
      await page.setViewportSize({ width, height });
      await expect(latest, `${width} × ${height}`).toBeInViewport({ ratio: 1 });
    }
  },
);

room('a start that has to wait says why, and what helps', async ({ page, enter }) => {
  // The host and six robots at eight cards each make 7 × 8 = 56 cards, more than the room's single
  // deck gives.
  await enter(6, 8);
  await expect(page.getByRole('button', { name: 'Lancer la partie' })).toBeDisabled();
  const start = page.locator('.lobby-start');
  await expect(start).toContainText('Il faut au moins 2 paquet(s).');
  await expect(start.getByRole('button', { name: 'Ajouter un paquet' })).toBeEnabled();
});

room(
  'the table opens at its title, next to the hand, also when it is found again',
  async ({ page, enter }) => {
    await enter(1);
    const start = page.getByRole('button', { name: 'Lancer la partie' });
    await expect(start).toBeEnabled();
    await start.press('Enter');
    for (const time of ['started', 'found again']) {
      await expect(page.getByRole('heading', { name: 'Manche 1' }), time).toBeFocused();
      // One Tab must be enough: nothing else that takes the focus may stand between the title and
      // the hand.
      await page.keyboard.press('Tab');
      await expect(page.locator('.hand-card:focus'), time).toBeVisible();
      await page.reload();
    }
  },
);

room(
  'who comes by an invitation and has no name yet gets one without leaving the room',
  async ({ page, game }) => {
    const host = await player(game.url.replace(/\/$/, ''), 'Maman');
    const { code } = (await host.post('/v1/rooms', { name: 'La famille', capacity: 4 })).data;
    await page.setViewportSize({ width: 375, height: 553 });
    await asReturningPlayer(page, { profile: { name: 'Joueur', avatar: 'gold' } });
    await page.goto(`/?join=${code}`);
    for (const name of ['Voir l’invitation', 'Rejoindre ce salon', 'Choisir mon pseudo'])
      await page.getByRole('button', { name }).click();
    // The keys go to whatever has the focus, so typing must wait for the field.
    await expect(page.getByRole('textbox', { name: /^Pseudo/ })).toBeFocused();
    await page.keyboard.type('Léa');
    await page.keyboard.press('Enter');
    await expect(page.locator('.member-card.own')).toContainText('Léa');
    await expect(page.getByRole('button', { name: 'Choisir mon pseudo' })).toHaveCount(0);
    // Asks the server as the host, since the guest's own page could show a name that has reached
    // nobody else.
    const names = async () =>
      (await host.get<Room>(`/v1/rooms/${code}/presence`)).data.members.map(({ name }) => name);
    await expect.poll(names, 'the others see it too').toEqual(['Maman', 'Léa']);
  },
);
