/*
 * Drives the game in a browser and checks how its table and the framed 3D page share the screen.
 * `framePage` serves `playFrame` as that framed page, which posts seat positions to the game and
 * keeps the state it was told in its title and body, where the tests read it. `sitDown` stores a
 * game and opens it, so routes have to be set before it; `moveToRoom` then makes the move that
 * brings the room into view. Some tests measure boxes at several window sizes, others follow the
 * frame through failure, recovery, rest and reuse.
 */
import type { Page } from '@playwright/test';
import { createBotRoster } from '../shared/bots';
import { createGame, type GameState } from '../shared/game';
import type { Settings } from '../shared/protocol/settings';
import type { AppMessage, SeatPosition } from '../shared/protocol/studio';
import { DEFAULT_SALON, type Salon } from '../shared/salon';
import { asReturningPlayer, expect, test } from './game-server';
import { WINDOWS } from './windows';

/** Plays the page with the table: it answers like the real one, but has nothing to draw. */
function playFrame(): void {
  const tell = (type: string, fields: object) =>
    parent.postMessage(
      { source: 'korvane-studio', collection: 'signature', type, ...fields },
      location.origin,
    );
  // The whole frame counts as the viewport until the game sends another. Each layout carries the
  // viewport last received, so a new one has to be stored before the seats are told again.
  let viewport = { x: 0, y: 0, width: innerWidth, height: innerHeight };
  let playerIds: string[] = [];
  function showSeats() {
    const positions = playerIds.map((playerId, seatIndex): SeatPosition => {
      // Four sit askew round a table without chairs: one of them high up on the left.
      const [turn, reach] = playerIds.length === 4 ? [-Math.PI / 6, 0.5] : [0, 0.38];
      // Seats go round from the bottom centre. With two players, seat 0 has angle 0 and lands at
      // (0.5, 0.88), seat 1 at (0.5, 0.12). With four, the turn of -30° puts seat 0 at about
      // (0.69, 0.93) and seat 2, at 150°, at about (0.31, 0.07).
      const angle = turn + (2 * Math.PI * seatIndex) / playerIds.length;
      return { playerId, seatIndex, x: 0.5 - 0.38 * Math.sin(angle), y: 0.5 + reach * Math.cos(angle) };
    });
    // A single outline of four corners, listed column by column: both points at x = -0.6 first,
    // then both at x = 0.6.
    const bounds = [[-0.6, 0.6].flatMap((x) => [-0.6, 0.6].map((y) => ({ x, y, z: 0 })))];
    const table = { x: 0.5, y: 0.5 };
    tell('seat-layout', { theme: 'casino', playerIds, positions, table, bounds, viewport });
  }
  addEventListener('message', ({ data }: MessageEvent<AppMessage>) => {
    if (data.action === 'viewport') {
      viewport = data.viewport;
      // Before the first `configure` there are no players, hence no seats to tell.
      if (playerIds.length) showSeats();
    }
    if (data.action === 'active') document.title = data.value ? 'moving' : 'resting';
    if (data.action !== 'configure') return;
    document.title = data.active ? 'moving' : 'resting';
    // `showSeats` reads these ids, so they are set first. Without players the layout is sent with
    // empty lists.
    playerIds = data.playerIds ?? [];
    document.body.dataset.shows = data.mode;
    showSeats();
    tell('configured', { requestId: data.requestId, theme: 'casino', mode: data.mode, interior: 'studio' });
  });
  // By the time `load` fires the message listener above is in place, so no answer to `ready` can
  // be missed.
  addEventListener('load', () => tell('ready', { themes: ['casino'], revision: '' }));
}

const withGraphicsCard = (page: Page) =>
  page.addInitScript(() => {
    // The original is kept so that the replacement can pass on any other question. It is called
    // with the context as `this`, which is why the replacement is a plain function and not an
    // arrow.
    const ask = WebGLRenderingContext.prototype.getParameter;
    WebGLRenderingContext.prototype.getParameter = function (name: number) {
      return name === 0x9246 ? 'Some graphics card' : ask.call(this, name);
    };
  });

const NAMES = ['Li', 'Maximilienne Montmorency'];

/** A device with a graphics card, and a game of this many that is the player's turn. */
async function sitDown(page: Page, players: number, change: Partial<GameState> = {}): Promise<void> {
  // This is an init script: it takes effect at the next navigation, so it has to come before
  // `goto`.
  await withGraphicsCard(page);
  // Nobody plays for these, so the table stays as it is after the player's move.
  const others = createBotRoster(players - 1).map(({ id, name }, seat) => ({
    id,
    name: NAMES[seat] ?? name,
  }));
  const roster = [{ id: 'you', name: 'Awa' }, ...others];
  // The fixed seed gives the same deal on each run. `change` is spread last below, so a test can
  // override even the turn and the suit set here.
  const game = createGame({ players: roster, deckCount: 4, seed: 4 });
  const offline: GameState = { ...game, currentPlayerId: 'you', requiredSuit: 'hearts', ...change };
  await asReturningPlayer(page, { offline, offlineId: '3d', settings: { motion: false } as Settings });
  await page.goto('/#game');
}

/**
 * The function is sent as its source text and runs inside the frame. It can therefore use nothing
 * from this module except types, which are gone by then.
 */
const framePage = (page: Page) =>
  page.route('**/studios/*.html*', (route) =>
    route.fulfill({ contentType: 'text/html', body: `<script>(${playFrame})()</script>` }),
  );
const tableIn3d = (page: Page) => page.locator('.table-arena.room3d-ready');

/** The room is there, but nothing changes its place before the player has made a move. */
async function moveToRoom(page: Page): Promise<void> {
  // The count of zero on the next line means something only once the room is ready; before that it
  // would hold for any room still loading.
  await expect(page.locator('[data-room3d][data-ready]')).toHaveCount(1);
  await expect(tableIn3d(page)).toHaveCount(0);
  await page.locator('.hand-actions').getByRole('button', { name: 'Piocher une carte' }).click();
  await expect(tableIn3d(page)).toBeVisible();
}

for (const players of [2, 3, 4, 9, 20]) {
  test(`${players} players sit where the camera sees their chairs, in any window`, async ({ page }) => {
    await framePage(page);
    await sitDown(page, players);
    await moveToRoom(page);
    for (const [width, height] of WINDOWS) {
      await page.setViewportSize({ width, height });
      // For a moment everything stands where the window before had room for it.
      await page.waitForTimeout(100);
      // Runs in the page and returns one sentence for each fault, so a failed poll shows what is
      // wrong and not just that something is.
      const faults = () =>
        page.evaluate(() => {
          const room = document.querySelector('.table-arena')!.getBoundingClientRect();
          const labels = [...document.querySelectorAll('[data-player]')].map((label) => ({
            name: label.textContent,
            box: label.getBoundingClientRect(),
          }));
          const piles = [...document.querySelectorAll('.pile > :is(.card-image, .deck-back)')].map(
            (pile) => ({
              name: pile.className,
              box: pile.getBoundingClientRect(),
            }),
          );
          const captions = [...document.querySelectorAll('.pile small, .asked-suit')].map((caption) => ({
            name: caption.textContent || 'asked suit',
            box: caption.getBoundingClientRect(),
          }));
          // A caption that has faded out still has a box, so it is left out by its opacity.
          const told = [...document.querySelectorAll('.action-caption')]
            .filter((line) => getComputedStyle(line).opacity !== '0')
            .map((line) => ({ name: 'last action', box: line.getBoundingClientRect() }));
          // The left limit is the edge of the window, the other three are those of the arena.
          const found = [...labels, ...told]
            .filter(
              ({ box }) =>
                box.left < 0 || box.right > room.right || box.top < room.top || box.bottom > room.bottom,
            )
            .map(({ name }) => `outside: ${name}`);
          // Each group lists things that must not overlap one another; pairs that share no group
          // are allowed to. So the last action may lie over a pile, and so may the sign of the
          // asked suit, which has that name here only when it has no text.
          for (const things of [
            [...labels, ...piles],
            [...labels, ...captions, ...told],
            [...piles, ...captions.filter(({ name }) => name !== 'asked suit')],
          ]) {
            things.forEach(({ name, box }, index) => {
              // Starting after the current index compares each pair once and nothing with itself.
              for (const other of things.slice(index + 1)) {
                const wide = Math.min(box.right, other.box.right) - Math.max(box.left, other.box.left);
                const high = Math.min(box.bottom, other.box.bottom) - Math.max(box.top, other.box.top);
                // An overlap counts only when it exceeds 2 px both ways: boxes from 10 to 50 and
                // from 48 to 90 share exactly 2 px and pass.
                if (wide > 2 && high > 2) found.push(`${name} lies over ${other.name}`);
              }
            });
          }
          return found;
        });
      await expect.poll(faults, `${width} × ${height}`).toEqual([]);
    }
    // Resizing through all the windows must not have left a second frame behind.
    await expect(page.locator('iframe')).toHaveCount(1);
  });
}

test('without the 3D page the game goes on at the flat table, until another try succeeds', async ({
  page,
}) => {
  await page.route('**/studios/*.html*', (route) => route.abort());
  await sitDown(page, 4);
  const retry = page.getByRole('button', { name: 'Réessayer' });
  await expect(retry).toBeVisible();
  await expect(tableIn3d(page)).toHaveCount(0);
  await expect(page.locator('.flat-table')).toBeVisible();
  await expect(page.locator('[data-player]')).toHaveCount(4);

  // Lists what the error notice lies over. Elements without width are not shown and cannot be
  // covered.
  const hidden = () =>
    page.evaluate(() => {
      const notice = document.querySelector('.studio-error')?.getBoundingClientRect();
      const others = document.querySelectorAll(
        '[data-player], .pile > :is(.card-image, .deck-back, .asked-suit), .table-title :is(h1, p), .turn-clock, .table-tools > *, .my-hand, .table-companion',
      );
      return [...others]
        .filter((other) => {
          const box = other.getBoundingClientRect();
          if (!notice || !box.width) return false;
          const wide = Math.min(box.right, notice.right) - Math.max(box.left, notice.left);
          return wide > 2 && Math.min(box.bottom, notice.bottom) - Math.max(box.top, notice.top) > 2;
        })
        .map(({ className, textContent }) => `${className}: ${textContent}`);
    });
  for (const [width, height] of WINDOWS) {
    await page.setViewportSize({ width, height });
    await page.waitForTimeout(100);
    await expect.poll(hidden, `by the notice at ${width} × ${height}`).toEqual([]);
  }
  await page.setViewportSize({ width: 390, height: 844 });

  // The aborting route goes first: `unroute` with only a pattern removes every handler for it, so
  // in the other order it would take the new page away too.
  await page.unroute('**/studios/*.html*');
  await framePage(page);
  await retry.click();
  // No move is needed here: pressing the button is enough to bring the room.
  await expect(tableIn3d(page)).toBeVisible();
  await expect(retry).toHaveCount(0);

  // The picture can be lost at any time; everybody still has a place and a name.
  const say = (type: string) =>
    page
      .frames()[1]!
      .evaluate(
        (type) =>
          parent.postMessage(
            { source: 'korvane-studio', collection: 'signature', type, message: '' },
            location.origin,
          ),
        type,
      );
  // Frame 0 is the game itself and frame 1 the iframe. The message is posted from inside the
  // iframe, so it reaches the game from the same window as the real ones.
  await say('error');
  await expect(tableIn3d(page)).toHaveCount(0);
  await expect(page.locator('.seat-label-guides')).toHaveCount(0);
  await expect(page.getByText('La vue 3D est indisponible.')).toBeVisible();

  // The page in the frame starts anew when it can draw again.
  await say('ready');
  // After a restart the room waits for a move again. This is the first draw of the test, so it is
  // still the player's turn.
  await moveToRoom(page);
  await expect(retry).toHaveCount(0);
});

test('the room moves only while it can be seen: not behind the flat table, nor behind a dialog', async ({
  page,
}) => {
  await framePage(page);
  await sitDown(page, 4);
  // The framed page writes `moving` or `resting` into its title whenever it is configured or told
  // `active`.
  const title = () => page.frames()[1]!.title();
  await expect(page.locator('[data-room3d][data-ready]')).toHaveCount(1);
  await expect.poll(title, 'behind the flat table').toBe('resting');
  await moveToRoom(page);
  await expect.poll(title).toBe('moving');
  await page.getByRole('button', { name: 'Historique des actions' }).click();
  await expect.poll(title, 'behind a dialog').toBe('resting');
  await page.getByRole('button', { name: 'Fermer' }).click();
  await expect.poll(title).toBe('moving');
});

test('what failed while the player was choosing is there when the game begins', async ({ page }) => {
  await framePage(page);
  // `sitDown` would store a running game, but this test has to begin at the setup, so its
  // preparations are made one by one.
  await withGraphicsCard(page);
  const salon = { ...DEFAULT_SALON, table: 'atelier-tables-09' } as Salon;
  await asReturningPlayer(page, { salon, settings: { motion: false } as Settings });
  const files = '**/v1/object-library/resources/*';
  await page.route(files, (route) => route.fulfill({ status: 503 }));
  // The wait is set up before the navigation, since the refused answer could otherwise arrive
  // unnoticed. It is awaited before the route is lifted, so that at least one request has really
  // failed.
  const refusal = page.waitForResponse(files);
  await page.goto('/#setup');
  await refusal;
  await page.unroute(files);
  await page.getByRole('button', { name: 'Lancer la partie' }).click();
  await expect(page.locator('[data-room3d="game"][data-ready]')).toHaveAttribute('data-table', salon.table);
});

test('the salon is on show again after the table of the next game was built', async ({ page }) => {
  await framePage(page);
  await sitDown(page, 3, { phase: 'tournamentOver' });
  for (const [route, shows] of [
    ['salon', 'preview'],
    ['home', 'game'],
    ['salon', 'preview'],
    ['home', 'game'],
  ] as const) {
    // Only the part after `#` changes, so the document is not loaded anew and the frame can live
    // on between the routes. Going round twice also covers the return to a room that was shown
    // before.
    await page.goto(`/#${route}`);
    await expect(page.frameLocator('iframe').locator('body'), route).toHaveAttribute('data-shows', shows);
  }
});
