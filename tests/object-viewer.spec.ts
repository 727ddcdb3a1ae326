/*
 * Drives the 3D object viewer from outside, as the application would: an empty page holds it in a
 * frame, sends it wishes by postMessage and keeps what it answers. openViewer builds that page and
 * returns said and tell; show makes a configure message, whose requestId matches answers to
 * wishes. Answers pile up in one list that begins with the viewer's own first message, so tests
 * look at its end or count from a known length. The shop test alone goes through the real pages.
 */
import type { Page } from '@playwright/test';
import type { LibraryPublication } from '../shared/object-registry';
import type { FromViewer, ViewerAction } from '../shared/protocol/object-viewer';
import type { CardStudio } from '../studios/cards/studio';
import { findChromium } from '../tools/chromium';
import { asReturningPlayer, expect, test } from './game-server';

test.use({
  viewport: { width: 390, height: 640 },
  launchOptions: {
    executablePath: findChromium(),
    args: ['--use-angle=swiftshader', '--enable-unsafe-swiftshader', '--ignore-gpu-blocklist'],
  },
});
test.setTimeout(90_000);

type Configuration = Extract<ViewerAction, { type: 'configure' }>;
interface Application {
  said: FromViewer[];
  resourceUrls: Record<string, string>;
  tell(...actions: ViewerAction[]): void;
}

/** A small viewer in a page that plays the application. */
async function openViewer(page: Page) {
  // An empty page under the server's own origin: the viewer's frame then shares that origin, which
  // the postMessage target and the blob addresses need.
  await page.route('**/around', (route) =>
    route.fulfill({ contentType: 'text/html', body: '<!doctype html>' }),
  );
  await page.goto('/around');
  const { resources } = (await (await page.request.get('/v1/object-library')).json()) as LibraryPublication;
  await page.evaluate(
    async (files) => {
      const application = window as unknown as Application;
      const frame = document.createElement('iframe');
      application.said = [];
      application.resourceUrls = {};
      for (const { path, url } of files)
        application.resourceUrls[path] = URL.createObjectURL(await (await fetch(url)).blob());
      application.tell = (...actions) => {
        for (const action of actions)
          frame.contentWindow!.postMessage({ source: 'korvane-object-preview', ...action }, location.origin);
      };
      addEventListener('message', ({ data }) => application.said.push(data));
      frame.src = '/studios/object-preview.html';
      document.body.append(frame);
    },
    resources.filter(({ path }) => path.startsWith('runtime/')),
  );

  const said = () => page.evaluate(() => (window as unknown as Application).said);
  const tell = (...actions: ViewerAction[]) =>
    page.evaluate((all) => {
      // Blob addresses are known in the page alone, so they are added here. A test's own addresses
      // come last and win, which lets it swap a single file for a foreign one.
      const { resourceUrls, tell } = window as unknown as Application;
      tell(
        ...all.map((one) =>
          one.type === 'configure' ? { ...one, resourceUrls: { ...resourceUrls, ...one.resourceUrls } } : one,
        ),
      );
    }, actions);
  // The viewer speaks first, by itself; a wish sent sooner could be lost. This message stays at
  // index 0 of said.
  await expect.poll(said).toHaveLength(1);
  return { said, tell };
}

/**
 * Whatever is in more replaces a whole field: an item given there must bring its id again, as
 * nothing is merged inside it.
 */
const show = (requestId: number, id: string, more: Partial<Configuration> = {}): Configuration => ({
  ...{ type: 'configure', requestId, item: { id }, role: 'player', values: {}, resourceUrls: {} },
  ...more,
});

test('an object of the shop is looked at in the player’s salon, and the way back leads to the shop', async ({
  page,
}) => {
  await asReturningPlayer(page);
  await page.goto('/#shop');
  await page.getByRole('button', { name: 'Examiner Bulle Orbitale en 3D' }).click();
  await expect(page.getByRole('heading', { name: 'Mon univers' })).toBeVisible();
  await expect(page.getByRole('heading', { name: 'Bulle Orbitale' })).toBeVisible();
  await expect(page.locator('[data-room3d]')).toHaveAttribute('data-ready', 'true', { timeout: 60_000 });
  // The first step back closes the panel.
  await page.goBack();
  await page.getByRole('button', { name: 'Revenir à la page précédente' }).click();
  await expect(page.getByRole('heading', { name: 'La boutique' })).toBeVisible();
});

test('the viewer answers the latest wish alone, and only code that was checked runs in it', async ({
  page,
}) => {
  const { said, tell } = await openViewer(page);
  const foreign = { 'runtime/atelier-seats.js': 'https://example.com/atelier-seats.js' };
  await tell(show(1, 'atelier-seats-99'));
  await tell(show(2, 'atelier-seats-02', { resourceUrls: foreign }));
  // Both go out in one burst, so 4 overtakes 3, which is never answered: the first message, two
  // errors and one success make 4.
  await tell(show(3, 'atelier-seats-02'), show(4, 'atelier-seats-03'));
  await expect.poll(said, { timeout: 60_000 }).toHaveLength(4);
  expect((await said()).slice(1)).toMatchObject([
    { type: 'error', requestId: 1, message: 'Ce modèle ne fait pas partie des collections contrôlées.' },
    { type: 'error', requestId: 2, message: 'Le moteur vérifié de ce modèle manque.' },
    { type: 'configured', requestId: 4, id: 'atelier-seats-03' },
  ]);

  // Whoever looks at one part after the other sees a different one each time.
  const part = { type: 'command', key: 'inspectPart', toolKey: 'inspectPart' } as const;
  const name = page.frameLocator('iframe').locator('#preview-status');
  await tell(part);
  await expect(name).toHaveText(/\p{L}/u);
  const first = await name.textContent();
  await tell(part);
  await expect(name).not.toHaveText(first!);

  // A command that changes the object is reported; one that players may not use does nothing.
  const item = { id: 'atelier-seats-03' };
  const command = { type: 'command', key: 'toggleExploded', toolKey: 'toggleExploded' } as const;
  await tell(command);
  await expect
    .poll(async () => (await said()).at(-1))
    .toMatchObject({ type: 'change', values: { explodedView: true } });
  const locked = {
    toggleExploded: { type: 'command', label: '', scope: 'object', default: false, allowed: false },
  } as const;
  // Wish 6 marks the end: once it is answered, the locked command sent before it has had its
  // chance, and the count of changes is still the 1 from the open command above.
  await tell(show(5, item.id, { item: { ...item, tools: locked } }), command, show(6, item.id));
  await expect.poll(async () => (await said()).at(-1)).toMatchObject({ type: 'configured', requestId: 6 });
  expect((await said()).filter(({ type }) => type === 'change')).toHaveLength(1);
});

test('an object that stands still is drawn again only when somebody moves it or opens it', async ({
  page,
}) => {
  // Init scripts run in each frame before its own code, so the viewer counts its strokes on its
  // own window; that is why strokes asks the last frame.
  await page.addInitScript(() => {
    const { drawElements } = WebGL2RenderingContext.prototype;
    Object.assign(window, { strokes: 0 });
    WebGL2RenderingContext.prototype.drawElements = function (...how) {
      (window as unknown as { strokes: number }).strokes++;
      drawElements.apply(this, how);
    };
  });
  const { said, tell } = await openViewer(page);
  const strokes = () => page.frames().at(-1)!.evaluate('strokes') as Promise<number>;
  const rest = async () => {
    let before = -1;
    // The left side is read before the assignment on the right, so each look compares with the one
    // before. Counts of 120, 300, 300 give false (against -1), false, true: the same count half a
    // second later is rest.
    const isResting = async () => before === (before = await strokes());
    await expect.poll(isResting, { intervals: [500], timeout: 60_000 }).toBe(true);
    return before;
  };
  await tell(show(1, 'atelier-seats-03'));
  await expect.poll(async () => (await said()).at(-1), { timeout: 60_000 }).toMatchObject({ requestId: 1 });
  const first = await rest();
  expect(first).toBeGreaterThan(0);
  await tell({ type: 'command', key: 'toggleExploded', toolKey: 'toggleExploded' });
  await expect.poll(strokes).toBeGreaterThan(first);
  const second = await rest();
  await page.mouse.move(150, 60);
  await page.mouse.down();
  await page.mouse.move(190, 60, { steps: 3 });
  await page.mouse.up();
  await expect.poll(strokes).toBeGreaterThan(second);
  await rest();
});

test('an older deck is shown by the cards studio, with the settings of the object', async ({ page }) => {
  const { said, tell } = await openViewer(page);
  const latest = async () => (await said()).at(-1);
  // The function travels as its source text and runs in the frame, so it can use its argument but
  // nothing from the test around it.
  const studio = <Result>(ask: (page: CardStudio['kvCardStudio']) => Result) =>
    page.frames().at(-1)!.evaluate(`(${ask})(kvCardStudio)`) as Promise<Result>;
  const id = 'cards-tier_3_epic';
  await tell(show(1, id, { values: { open: 50 } }));
  await expect.poll(latest, { timeout: 60_000 }).toMatchObject({ type: 'configured', requestId: 1, id });
  // open goes in as 50 and arrives as 0.5; the tier is the id without 'cards-', and the mode is
  // deck though no value asked for it.
  expect(await studio(({ config }) => config)).toMatchObject({
    tier: 'tier_3_epic',
    mode: 'deck',
    open: 0.5,
  });

  await tell(show(2, id, { values: { mode: 'back', spec: 'spec_ace_spade' } }));
  await expect.poll(latest).toMatchObject({ type: 'configured', requestId: 2 });
  // The cosine is -1 at a half turn, with the back in front, and 1 at none; full turns on top
  // change nothing, so the way round doesn't matter.
  const turn = () => studio(({ item }) => Math.cos(item.rotation.y));
  expect(await turn()).toBeCloseTo(-1);
  await tell({ type: 'command', key: 'flip' });
  await expect.poll(turn).toBeCloseTo(1);
  await tell({ type: 'command', key: 'reset' });
  await expect.poll(turn).toBeCloseTo(-1);

  // Phones take the graphics from a page now and then.
  const { length } = await said();
  await studio(({ renderer }) => renderer.forceContextLoss());
  // Nobody sends wish 2 again: the viewer reports the loss, then sets itself up from the last
  // configuration, back side included.
  await expect
    .poll(async () => (await said()).slice(length), { timeout: 60_000 })
    .toMatchObject([{ type: 'error' }, { type: 'configured', requestId: 2, id }]);
  await expect.poll(turn).toBeCloseTo(-1);
});
