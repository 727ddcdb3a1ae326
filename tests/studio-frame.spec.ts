/*
 * Drives the studio, which runs in an iframe, from a host page that plays the application, both
 * served by one vite server started before the tests. The helper open loads the host with a query
 * and waits for the first configured message, so later counts of that message start at one.
 * Commands go in through tell or the host's configure, answers collect in said, and inside looks
 * directly into the frame. It sends its function there as source text, so that function can use
 * nothing from the test around it.
 */
import { expect, type Page, test } from '@playwright/test';
import { createServer, type ViteDevServer } from 'vite';
import type { SeatLayout, StudioAction, StudioConfiguration, StudioMessage } from '../shared/protocol/studio';
import type { StudioPage } from '../studios/page';
import type {} from '../studios/runtime/start';
import { findChromium } from '../tools/chromium';

// The flags let Chromium draw WebGL in software through SwiftShader, so the tests need no graphics
// card.
test.use({
  viewport: { width: 300, height: 420 },
  launchOptions: {
    executablePath: findChromium(),
    args: ['--use-angle=swiftshader', '--enable-unsafe-swiftshader', '--ignore-gpu-blocklist'],
  },
});

/** Without a graphics card, and with other work on the machine, a picture takes its time. */
const PATIENCE = { timeout: 60_000 };
test.setTimeout(180_000);

let server: ViteDevServer;
test.beforeAll(async () => {
  // Port 0 asks for any free port; open reads the real address from resolvedUrls, which is filled
  // once listen has finished.
  server = await createServer({ server: { port: 0, host: '127.0.0.1', hmr: false }, logLevel: 'error' });
  await server.listen();
});
test.afterAll(() => server.close());

interface Application {
  said: StudioMessage[];
  tell(message: StudioAction): void;
  configure(changes?: Partial<StudioConfiguration>): void;
}
type Host = Window & Application;

/** The page that plays the application, once the frame shows what the address asks for. */
async function open(page: Page, query: string) {
  await page.goto(`${server.resolvedUrls!.local[0]}tests/pages/studio.html?${query}`);
  // Returns all messages of that type since the page opened. Counts therefore add up over a test:
  // a poll for two configured messages waits for one more than open has already seen.
  const said = <Type extends StudioMessage['type']>(type: Type) =>
    page.evaluate(
      (wanted) => (window as unknown as Host).said.filter((message) => message.type === wanted),
      type,
    ) as Promise<Extract<StudioMessage, { type: Type }>[]>;
  await expect.poll(() => said('configured'), PATIENCE).toHaveLength(1);
  return {
    said,
    tell: (message: StudioAction) => page.evaluate((one) => (window as unknown as Host).tell(one), message),
    /** Runs in the frame's own window. */
    inside: <Result>(ask: (studio: StudioPage) => Result) =>
      page.frames()[1]!.evaluate(`(${ask})(window)`) as Promise<Result>,
  };
}

const seatsOf = ({ positions }: SeatLayout) => positions.map(({ seatIndex }) => seatIndex);

test('a game keeps its seats and every name on the screen when the phone is turned', async ({ page }) => {
  const { said } = await open(page, 'collection=interactive&players=13&reduceMotion=true');
  await page.setViewportSize({ width: 420, height: 300 });
  const latest = async () => (await said('seat-layout')).at(-1)!;
  // The layout for the turned window arrives some time after the resize; until then the last
  // message still describes the one 300 wide.
  await expect.poll(async () => (await latest()).viewport.width).toBe(420);

  const [first] = await said('seat-layout');
  expect(first!.viewport.width).toBe(300);
  expect(seatsOf(await latest())).toEqual(seatsOf(first!));
  for (const label of await page.locator('#table span').all()) {
    // The box is measured in the host page, now 420 wide, so a name may touch either edge but not
    // cross it. A label that is not drawn has no box and makes the test fail.
    const box = (await label.boundingBox())!;
    expect(box.x).toBeGreaterThanOrEqual(0);
    expect(box.x + box.width).toBeLessThanOrEqual(420);
  }
});

test('without graphics the page answers with an error, and shows everything again once it has them back', async ({
  page,
}) => {
  const { said, inside } = await open(page, 'collection=interactive&reduceMotion=true');
  await inside((studio) => studio.renderer!.forceContextLoss());
  await page.evaluate(() => (window as unknown as Host).configure({ theme: 'tavern' }));
  await expect.poll(() => said('error'), PATIENCE).toHaveLength(2);
  expect(await said('configured')).toHaveLength(1);

  // Nothing in the test restores the context or repeats the request; the second ready and the
  // second configured have to come from the page by itself.
  await expect.poll(() => said('ready'), PATIENCE).toHaveLength(2);
  await expect.poll(() => said('configured'), PATIENCE).toHaveLength(2);
});

test('the latest wish is answered alone, and a failed action leaves the picture', async ({ page }) => {
  const { said, tell, inside } = await open(page, 'collection=interactive&reduceMotion=true');
  await page.evaluate(() => {
    const studio = document.querySelector('iframe')!.contentWindow as unknown as StudioPage;
    // The first call takes 300 ms and then fails, the second succeeds after 30 ms. As open has
    // used request 1, the two calls to configure are requests 2 and 3. The failure of 2 thus comes
    // in after 3 is answered, and must show up neither as configured nor as an error.
    const answers = [300, 30];
    studio.kvLibraryConfigure = async () => {
      const wait = answers.shift()!;
      await new Promise((done) => setTimeout(done, wait));
      if (wait === 300) throw new Error('Trop tard');
      return { active: false };
    };
    studio.kvLibrarySettings = () => {
      throw new Error('Cet objet n’est pas présent dans le salon.');
    };
    const { configure } = window as unknown as Host;
    configure();
    configure({ theme: 'tavern' });
  });
  await expect
    .poll(() => said('configured'), PATIENCE)
    .toMatchObject([
      { requestId: 1, theme: 'casino' },
      { requestId: 3, theme: 'tavern' },
    ]);
  // An absence cannot be polled for, so the slow call is first given the time to fail.
  await page.waitForTimeout(300);
  expect(await said('error')).toEqual([]);

  await tell({ action: 'library-settings', id: 'atelier-tables-01', values: {} });
  await expect
    .poll(() => said('error'))
    .toMatchObject([{ action: 'library-settings', message: 'Cet objet n’est pas présent dans le salon.' }]);

  const drawn = () => inside((studio) => studio.kvStudioGPUstats!.frames);
  const before = await drawn();
  await page.waitForTimeout(300);
  expect(await drawn(), 'without motion nothing is drawn by itself').toBe(before);
  await tell({ action: 'camera', view: 'top' });
  await expect.poll(drawn).toBe(before + 1);

  // Somebody pulls a slider while the page is busy.
  const exposure = await inside((studio) => {
    // dispatchEvent runs the listeners before it returns, so the 42 messages of the loop arrive in
    // one go, with no chance for a picture between them. The event names the embedding page as its
    // sender, as a message from the application would.
    const hear = (message: StudioAction) =>
      dispatchEvent(
        new MessageEvent('message', {
          data: { source: 'korvane-app', ...message },
          ...{ origin: location.origin, source: parent },
        }),
      );
    for (let step = 0; step <= 20; step++) {
      const id = 'table-signature-casino';
      // The exposure climbs from 0.6 at step 0 to 0.6 + 20 / 20 = 1.6 at step 20, the value the
      // renderer must hold as soon as the loop ends.
      hear({ action: 'library-settings', id, values: { exposure: 0.6 + step / 20 } });
      hear({ action: 'viewport', viewport: { x: 0, y: 0, width: 300, height: 400 - step } });
    }
    return studio.renderer!.toneMappingExposure;
  });
  expect(exposure).toBe(1.6);
  await expect.poll(drawn).toBeGreaterThan(before + 1);
  await page.waitForTimeout(300);
  expect(await drawn(), 'everything that came at once is in one picture').toBe(before + 2);

  await inside((studio) => studio.kvStudioDispose!());
  await page.waitForTimeout(100);
  expect(await said('error'), 'giving the picture up is no fault').toHaveLength(1);
});

test('the hidden demonstration answers no tap, and its props stand still where they belong', async ({
  page,
}) => {
  const { inside, tell, said } = await open(page, 'collection=interactive&theme=occult&reduceMotion=true');
  const dealt = () => inside((studio) => studio.dealtCards!.length);
  await expect.poll(dealt).toBe(3);
  // Each card has turned the hourglass over; it must not hang in the air halfway.
  await expect
    .poll(() => inside((studio) => studio.animatedProps!.occultHourglass!.rotation.z / Math.PI), PATIENCE)
    .toBe(3);

  const deck = await inside((studio) => {
    // project changes the vector it is called on, hence the clone. It gives -1 to 1 across the
    // picture with y pointing up: in a frame of 300 by 420, the point (0, 0.5) becomes x 150 and y
    // 105. The click uses these as page coordinates, which requires the frame to begin at the
    // page's top left corner.
    const { x, y } = studio.UNIVERSAL_SOCKETS!.deckPlayer.clone().project(studio.camera);
    return { x: (x * 0.5 + 0.5) * innerWidth, y: (0.5 - y * 0.5) * innerHeight };
  });
  await page.mouse.click(deck.x, deck.y);
  expect(await dealt()).toBe(3);
  // Whoever asks for a card sees it.
  await tell({ action: 'deal' });
  await expect.poll(dealt).toBe(4);
  expect(await inside((studio) => studio.gameplayGroup!.visible)).toBe(true);

  await page.setViewportSize({ width: 1100, height: 620 });
  await tell({ action: 'advanced', value: true });
  await page.frameLocator('iframe').locator('#btn-autorotate').click();
  // The settings are told as the press has left them.
  await expect.poll(() => said('settingschanged')).toMatchObject([{ effects: { autoRotate: true } }]);
});

test('a furnished room stands, seats its players and gives everything back', async ({ page }) => {
  const decor = {
    ...{ interior: 'walnut', exterior: 'courtyard', timeOfDay: 'night', furniture: 'club', seats: 4 },
    ...{
      curtains: 'velvet',
      carpet: 'heritage',
      decorations: ['plant', 'vase'],
      decorModels: { plant: 'basket' },
    },
  };
  const query = new URLSearchParams({ players: '4', reduceMotion: 'true', decor: JSON.stringify(decor) });
  const { said, inside } = await open(page, String(query));
  const [layout] = await said('seat-layout');
  expect(new Set(seatsOf(layout!)).size).toBe(4);
  // Hands out just the player ids, since the three.js objects themselves would not survive the way
  // out of the frame as plain data.
  const seated = await inside((studio) =>
    studio
      .kvNaturalRoomRoot!.children.filter(({ userData }) => userData.seat)
      .map(({ userData }) => userData.playerId),
  );
  expect(seated.sort()).toEqual(['Joueur 1', 'Joueur 2', 'Joueur 3', 'Joueur 4']);

  await page.evaluate(() =>
    (window as unknown as Host).configure({ decor: { interior: 'studio', exterior: 'none' } }),
  );
  await expect.poll(() => said('configured'), PATIENCE).toHaveLength(2);
  expect(await inside((studio) => studio.kvNaturalRoomRoot!.children.length)).toBe(0);
  expect(await said('error')).toEqual([]);
});

test('a drag turns the model plainly and gives the glow back, whatever a second finger does', async ({
  page,
}) => {
  const { said, tell, inside } = await open(page, 'collection=signature&reduceMotion=true');
  const look = () =>
    inside((studio) => ({
      glow: Boolean(studio.composer),
      shadows: studio.renderer!.shadowMap.autoUpdate,
      angle: studio.controls.getAzimuthalAngle(),
    }));
  const before = await look();
  expect(before).toMatchObject({ glow: true, shadows: true });

  // Playwright's own touchscreen offers no drag, so raw touch events are sent. Each one lists the
  // fingers on the glass, numbered by position, and a touchEnd without points lifts them all.
  const touch = await page.context().newCDPSession(page);
  const fingers = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...at: [x: number, y: number][]) =>
    touch.send('Input.dispatchTouchEvent', {
      type,
      touchPoints: at.map(([x, y], id) => ({ x, y, id })),
    });
  await fingers('touchStart', [100, 200]);
  await fingers('touchMove', [140, 204]);
  await fingers('touchMove', [180, 204]);
  expect(await look()).toMatchObject({ glow: false, shadows: false });
  await fingers('touchStart', [180, 204], [220, 300]);
  await fingers('touchEnd');
  const after = await look();
  expect(after).toMatchObject({ glow: true, shadows: true });
  expect(Math.abs(after.angle - before.angle)).toBeGreaterThan(0.2);

  await fingers('touchStart', [100, 200]);
  await fingers('touchMove', [102, 180]);
  await fingers('touchMove', [102, 150]);
  await fingers('touchEnd');
  // Adds up the scroll messages so far: the swipe from 200 to 150 gives 50, the sideways drag
  // before it must have added nothing, and the wheel brings 120 more, hence 170.
  const scrolled = async () => (await said('page-scroll')).reduce((sum, { deltaY }) => sum + deltaY, 0);
  await expect.poll(scrolled, 'an upward swipe scrolls the page').toBe(50);
  expect((await look()).angle).toBeCloseTo(after.angle, 5);

  await page.mouse.move(150, 200);
  await page.mouse.wheel(0, 120);
  await expect.poll(scrolled).toBe(170);
  await tell({ action: 'configure', requestId: 9, theme: 'casino', universe: true, reduceMotion: true });
  await expect.poll(() => said('configured')).toHaveLength(2);
  // With universe set, the same turn of the wheel must leave the sum at 170; the short wait gives
  // an unwanted scroll message time to arrive.
  await page.mouse.wheel(0, 120);
  await page.waitForTimeout(100);
  expect(await scrolled(), 'on the salon screen the wheel belongs to the model').toBe(170);
});
