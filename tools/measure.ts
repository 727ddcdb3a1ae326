/*
 * Measures how much script, processor time and data over the line the built application costs, and
 * prints each figure with a verdict against its limit. The pages are built once, and one server
 * with an in-memory store and one Chromium are shared by the measurements that open a page here,
 * each in a browser context of its own. The measurements run one after another, so they don't
 * compete for the processor. A figure above its limit is only printed and doesn't stop the run,
 * whereas an error ends it after the cleanup.
 */
import { type Browser, chromium, type Page, type ViewportSize } from '@playwright/test';
import { createBotRoster } from '../shared/bots';
import { applyAction, chooseBotAction, createGame, type GameState, LOCAL_PLAYER } from '../shared/game';
import type { Settings } from '../shared/protocol/settings';
import buildPages from '../tests/build-pages';
import { asReturningPlayer, openServer } from '../tests/game-server';
import { play } from '../tests/table-play';
import { findChromium } from './chromium';
import { firstVisit } from './line';
import { atRest } from './rest';

const SCRIPT_LIMIT = 110;
/** Megabytes that a new player pays until they can lay down a card, and within five minutes. */
const FIRST_CARD_LIMIT = 1;
const FIVE_MINUTES_LIMIT = 2.5;
/**
 * Milliseconds between two pictures at 60 Hz, about 16.7.
 */
const FRAME = 1000 / 60;
const ROUNDS = 20;
const DRAWINGS = 10;
const ROBOT_MOVES = 12;
const DESKTOP = { width: 1440, height: 900 };
const PHONE = { width: 390, height: 844 };

/**
 * A value equal to its limit is still within; NaN compares as false and so gives ABOVE.
 */
const verdict = (value: number, limit: number) => (value <= limit ? 'within' : 'ABOVE');

/** Compressed kilobytes of script that had been asked for when the boot screen gave way to the application. */
async function firstScripts(page: Page): Promise<number> {
  // Must be registered before the navigation, or the shell could appear before anybody watches for
  // it.
  await page.addInitScript(() => {
    new MutationObserver((_, observer) => {
      if (!document.querySelector('.app-shell')) return;
      // Disconnecting at the first sight of the shell leaves exactly one mark, which is read below
      // as the moment of the first render.
      observer.disconnect();
      performance.mark('first-render');
    }).observe(document, { childList: true, subtree: true });
  });
  await page.goto('/');
  await page.waitForSelector('.app-shell');
  // A file is listed when it has arrived.
  await page.waitForLoadState('networkidle');
  // What counts is when a script was asked for, not when it arrived: one requested before the mark
  // and finished after it is included. The sizes are compressed bodies without headers, and a
  // kilobyte here is 1000 bytes.
  return page.evaluate(() => {
    const [render] = performance.getEntriesByName('first-render') as [PerformanceEntry];
    const files = performance.getEntriesByType('resource') as PerformanceResourceTiming[];
    const scripts = files.filter(
      ({ name, startTime }) => name.endsWith('.js') && startTime <= render.startTime,
    );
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
  // With `threadTicks` the durations count the time the thread really ran, not the time that
  // passed.
  await browser.send('Performance.enable', { timeDomain: 'threadTicks' });
  // The metric is a running total in seconds, so only the difference between two readings says
  // anything.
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
        // Asking for a rectangle forces the layout at once. Without it the browser could settle
        // all the drawings of a round with a single layout.
        document.body.getBoundingClientRect();
      }
    }, DRAWINGS);
    // The mean of one round: 80 ms more on the total after 10 drawings gives 8 ms each.
    rounds.push(((await worked()) - before) / DRAWINGS);
  }
  return Math.min(...rounds);
}

/** A round of 20 players some moves after its beginning, with a card that the player may lay down. */
function inPlay(): GameState {
  const players = [{ id: LOCAL_PLAYER, name: 'Awa' }, ...createBotRoster(19)];
  let game = createGame({ players, deckCount: 3, seed: 4 });
  const isReady = () => game.currentPlayerId === LOCAL_PLAYER && chosenMove().type === 'play';
  const chosenMove = () => chooseBotAction(game, game.currentPlayerId, 'normal');
  // Every seat, the player's included, follows the robots' choice until there are at least 20
  // events and the player is to move with a card to play. Both helpers read the variable `game`
  // afresh, so they see each new state.
  while (game.events.length < 20 || !isReady()) game = applyAction(game, game.currentPlayerId, chosenMove());
  return game;
}

interface TraceEvent {
  name: string;
  pid: number;
  tid: number;
  ts: number;
  /**
   * Missing on events without a length, such as marks; the tasks looked at below have one.
   */
  dur?: number;
  /** Time of the processor, in microseconds as all others. */
  tdur?: number;
}

/**
 * What a phone's page works for the player's own move and for each of the robots' that follow, in milliseconds: the
 * longest piece without a pause. All cards fly.
 */
async function moves(page: Page): Promise<{ own: number; robots: number[] }> {
  const offline = inPlay();
  const settings = {
    motion: true,
    animationSpeed: 'fast',
    botPace: 'quick',
  } as Partial<Settings> as Settings;
  await asReturningPlayer(page, { offline, offlineId: 'measured', tutorialDone: true, settings });
  // Leaves a mark for each of these events that carries a detail. The marks serve twice: the page
  // counts them to know when to stop, and the trace shows which tasks they fell into.
  await page.addInitScript(() => {
    addEventListener('korvane-card-motion', (event) => {
      if ((event as CustomEvent).detail) performance.mark('table drawn');
    });
  });
  await page.goto('/#game');
  await page.waitForSelector('.my-hand[data-turn="true"]');
  // Tracing starts only when the table has come to rest, so the work of opening it isn't taken for
  // a move.
  await page.waitForSelector('body[data-card-motion="false"][data-table-preparing="false"]');
  const browser = page.context().browser()!;
  await browser.startTracing(page, { categories: ['toplevel', 'devtools.timeline', 'blink.user_timing'] });
  // Chosen from the same state that the page was given, which `inPlay` left at a point where this
  // choice is a card to play.
  await play(page, chooseBotAction(offline, LOCAL_PLAYER, 'normal'));
  const drawn = () => performance.getEntriesByName('table drawn').length;
  // Marks made before tracing count here too, hence the comparison with a starting number: from 2,
  // the wait ends at 15.
  const before = await page.evaluate(drawn);
  await page.waitForFunction(
    (count) => performance.getEntriesByName('table drawn').length > count,
    before + ROBOT_MOVES,
    { timeout: 60_000 },
  );
  const { traceEvents } = JSON.parse(String(await browser.stopTracing())) as { traceEvents: TraceEvent[] };
  const drawings = traceEvents.filter(({ name }) => name === 'table drawn');
  // The trace covers other threads and processes as well; the first mark tells which thread is the
  // page's.
  const [{ pid, tid }] = drawings as [TraceEvent];
  const tasks = traceEvents.filter(
    (event) => event.pid === pid && event.tid === tid && /RunTask$/.test(event.name),
  );
  // One task may raise the event more than once.
  const moves = tasks.filter((task) => drawings.some(({ ts }) => task.ts <= ts && ts <= task.ts + task.dur!));
  // The first task that drew the table is taken for the player's own move and the rest for the
  // robots'. Microseconds become milliseconds: 12500 gives 12.5.
  const [own = 0, ...robots] = moves.map(({ tdur }) => tdur! / 1000);
  return { own, robots };
}

async function inNewPage<T>(
  browser: Browser,
  baseURL: string,
  viewport: ViewportSize,
  task: (page: Page) => Promise<T>,
): Promise<T> {
  // A new context starts without storage or cache, so no measurement profits from files or a saved
  // game of the one before.
  const context = await browser.newContext({ baseURL, viewport });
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
  const scripts = await inNewPage(browser, server.url, DESKTOP, firstScripts);
  console.log(
    `scripts before the first render: ${scripts.toFixed(1)} kB compressed, ${verdict(scripts, SCRIPT_LIMIT)} ${SCRIPT_LIMIT} kB`,
  );
  const { firstCard, fiveMinutes } = await firstVisit();
  console.log(
    `over the line until the first card: ${firstCard.toFixed(2)} MB, ${verdict(firstCard, FIRST_CARD_LIMIT)} ${FIRST_CARD_LIMIT} MB; within five minutes: ${fiveMinutes.toFixed(2)} MB, ${verdict(fiveMinutes, FIVE_MINUTES_LIMIT)} ${FIVE_MINUTES_LIMIT} MB`,
  );
  const drawing = await inNewPage(browser, server.url, DESKTOP, fullTable);
  console.log(
    `drawing a table of 20 players: ${drawing.toFixed(1)} ms, ${verdict(drawing, FRAME)} one frame of 60 Hz`,
  );
  const { own, robots } = await inNewPage(browser, server.url, PHONE, moves);
  // With an even number of moves this takes the upper of the two middle ones: index 6 of 12.
  const [median, slowest] = [robots.toSorted((a, b) => a - b)[robots.length >> 1]!, Math.max(...robots)];
  console.log(
    `a move at that table, on a phone: ${median.toFixed(1)} ms, at most ${slowest.toFixed(1)}, ${verdict(slowest, FRAME)} one frame; the player's own: ${own.toFixed(1)}, ${verdict(own, FRAME)}`,
  );
  console.log('seconds of the processor that a page at rest takes in a minute:');
  for (const { name, seconds, limit } of await atRest(server.url))
    console.log(`  ${name}: ${seconds.toFixed(1)}, ${verdict(seconds, limit)} ${limit}`);
} finally {
  // Runs after a failure too. The browser goes first, so that no page is left open when its server
  // stops.
  await browser.close();
  await server.stop();
  await removePages();
}
