import { type Browser, chromium, type Page } from '@playwright/test';
import type { SavedState } from '../app/core/state';
import { player } from '../server/test-kit';
import { createBotRoster } from '../shared/bots';
import { createGame, LOCAL_PLAYER } from '../shared/game';
import type { Settings } from '../shared/protocol/settings';
import { asReturningPlayer } from '../tests/game-server';
import { findChromium } from './chromium';

/** Seconds of the processor in a minute in which nothing happens: a page that draws at every frame takes more. */
const LIMIT = 3;
/** The dots beside whoever thinks change a few times a second. */
const TABLE_LIMIT = 5;

const PHONE = { width: 390, height: 844 };
const AT_ONCE = 4;
const MINUTE = 60_000;
/** A page that was just opened still has something to do. */
const SETTLING = 10_000;
const LOOK = 10_000;
/** Shows that the figures can tell. */
const RESTLESS = 'home, drawn at every frame for comparison';

const SCREENS =
  'home setup rules settings online friends notifications help legal history profile account devices diagnostic updates shop inventory tutorial practice about'.split(
    ' ',
  );

type Situation = [name: string, route: string, saved?: Partial<SavedState>];

async function situations(server: string): Promise<Situation[]> {
  async function sitDown(isGame: boolean): Promise<Partial<SavedState>> {
    const host = await player(server, 'Awa');
    const guest = await player(server, 'Bintou');
    const { code } = (await host.post('/v1/rooms')).data;
    await guest.post(`/v1/rooms/${code}/join`);
    const game = isGame ? (await host.say(code, { type: 'start' })).game : undefined;
    const { session } = game?.currentPlayerId === host.id ? guest : host;
    const activeSession = { mode: 'online', code, server, lobby: !isGame } as const;
    return { server, auths: { [server]: session }, activeSession };
  }
  const players = [{ id: LOCAL_PLAYER, name: 'Awa' }, ...createBotRoster(3)];
  const offline = { ...createGame({ players, seed: 4 }), currentPlayerId: LOCAL_PLAYER };
  return [
    ['waiting room', 'online', await sitDown(false)],
    ['own turn', 'game', { offline, offlineId: 'rest' }],
    ['another’s turn', 'game', await sitDown(true)],
    // With animations its lights and dust move all the time.
    ['salon without animations', 'salon', { settings: { motion: false } as Settings }],
    [RESTLESS, 'home'],
    ...SCREENS.map((route): Situation => [route, route]),
  ];
}

/** Seconds that each process of a browser has worked, by its number. */
async function worked(browser: Browser): Promise<Map<number, number>> {
  const session = await browser.newBrowserCDPSession();
  const { processInfo } = await session.send('SystemInfo.getProcessInfo');
  await session.detach();
  return new Map(processInfo.map(({ id, cpuTime }) => [id, cpuTime]));
}

function drawAlways(): void {
  document.body.style.translate = `0 ${performance.now() % 2}px`;
  requestAnimationFrame(drawAlways);
}

async function inAMinute(page: Page): Promise<number> {
  const browser = page.context().browser()!;
  const before = await worked(browser);
  const start = performance.now();
  await page.waitForTimeout(LOOK);
  let seconds = 0;
  // A process that begins or ends meanwhile has other work than the page.
  for (const [id, time] of await worked(browser)) seconds += time - (before.get(id) ?? time);
  return (seconds * MINUTE) / (performance.now() - start);
}

/** What each screen takes of the processor while nothing happens on it, in seconds a minute; the most restless first. */
export async function atRest(baseURL: string): Promise<{ name: string; seconds: number; limit: number }[]> {
  const waiting = await situations(baseURL.replace(/\/$/, ''));
  const found: Awaited<ReturnType<typeof atRest>> = [];
  async function watchNext(): Promise<void> {
    const next = waiting.shift();
    if (!next) return;
    const [name, route, saved] = next;
    // The processes of a browser work for all of its pages, so each page has a browser to itself.
    const browser = await chromium.launch({ executablePath: findChromium() });
    try {
      const page = await browser.newPage({ baseURL, viewport: PHONE });
      await asReturningPlayer(page, { tutorialDone: true, ...saved });
      await page.goto(`/#${route}`);
      await page.waitForSelector('.app-shell');
      await page.locator('[data-room3d=universe]:not([data-ready])').waitFor({ state: 'detached' });
      if (name === RESTLESS) await page.evaluate(drawAlways);
      await page.waitForTimeout(SETTLING);
      found.push({ name, seconds: await inAMinute(page), limit: route === 'game' ? TABLE_LIMIT : LIMIT });
    } finally {
      await browser.close();
    }
    await watchNext();
  }
  await Promise.all(Array.from({ length: AT_ONCE }, watchNext));
  return found.toSorted((one, other) => other.seconds - one.seconds);
}
