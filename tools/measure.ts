import { type Browser, chromium, type Page } from '@playwright/test';
import { createBotRoster } from '../shared/bots';
import { createGame } from '../shared/game';
import type { Settings } from '../shared/protocol/settings';
import buildPages from '../tests/build-pages';
import { asReturningPlayer, openServer } from '../tests/game-server';
import { findChromium } from './chromium';

const SCRIPT_LIMIT = 110;
const FRAME = 1000 / 60;
const ROUNDS = 20;
const DRAWINGS = 10;

const verdict = (value: number, limit: number) => (value <= limit ? 'within' : 'ABOVE');

/** Compressed kilobytes of script that had arrived when the boot screen gave way to the application. */
async function firstScripts(page: Page): Promise<number> {
  await page.addInitScript(() => {
    new MutationObserver((_, observer) => {
      if (!document.querySelector('.app-shell')) return;
      observer.disconnect();
      performance.mark('first-render');
    }).observe(document, { childList: true, subtree: true });
  });
  await page.goto('/');
  await page.waitForSelector('.app-shell');
  return page.evaluate(() => {
    const [{ startTime }] = performance.getEntriesByName('first-render') as [PerformanceEntry];
    const files = performance.getEntriesByType('resource') as PerformanceResourceTiming[];
    const scripts = files.filter(({ name, responseEnd }) => name.endsWith('.js') && responseEnd <= startTime);
    return scripts.reduce((sum, { encodedBodySize }) => sum + encodedBodySize, 0) / 1000;
  });
}

/**
 * Milliseconds to draw and lay out a table of 20. It is the processor's time in the page and the best of many
 * rounds, so that other work on the machine hardly counts.
 */
async function fullTable(page: Page): Promise<number> {
  const players = [{ id: 'you', name: 'Awa' }, ...createBotRoster(19)];
  const offline = createGame({ players, deckCount: 3, seed: 4 });
  await asReturningPlayer(page, {
    offline: { ...offline, currentPlayerId: 'you' },
    offlineId: 'measured',
    // Dealing 80 cards takes its time.
    settings: { motion: false } as Settings,
  });
  await page.goto('/');
  await page.waitForSelector('[data-turn-clock]:not([hidden])');
  const browser = await page.context().newCDPSession(page);
  await browser.send('Performance.enable', { timeDomain: 'threadTicks' });
  const worked = async () => {
    const { metrics } = await browser.send('Performance.getMetrics');
    return metrics.find(({ name }) => name === 'TaskDuration')!.value * 1000;
  };
  const rounds: number[] = [];
  for (let round = 0; round < ROUNDS; round++) {
    const before = await worked();
    await page.evaluate((drawings) => {
      for (let drawing = 0; drawing < drawings; drawing++) {
        dispatchEvent(new CustomEvent('korvane-refresh'));
        document.body.getBoundingClientRect();
      }
    }, DRAWINGS);
    rounds.push(((await worked()) - before) / DRAWINGS);
  }
  return Math.min(...rounds);
}

async function inNewPage<T>(browser: Browser, baseURL: string, task: (page: Page) => Promise<T>): Promise<T> {
  const context = await browser.newContext({ baseURL, viewport: { width: 1440, height: 900 } });
  try {
    return await task(await context.newPage());
  } finally {
    await context.close();
  }
}

const removePages = await buildPages();
const server = await openServer(':memory:');
const browser = await chromium.launch({ executablePath: findChromium() });
try {
  const scripts = await inNewPage(browser, server.url, firstScripts);
  console.log(
    `scripts before the first render: ${scripts.toFixed(1)} kB compressed, ${verdict(scripts, SCRIPT_LIMIT)} ${SCRIPT_LIMIT} kB`,
  );
  const drawing = await inNewPage(browser, server.url, fullTable);
  console.log(
    `drawing a table of 20 players: ${drawing.toFixed(1)} ms, ${verdict(drawing, FRAME)} one frame of 60 Hz`,
  );
} finally {
  await browser.close();
  await server.stop();
  await removePages();
}
