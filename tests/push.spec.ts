/*
 * Follows a push message from the game server to the notice on the player's screen. The page of a
 * player with a table in play tells its service worker that somebody plays; the server's message
 * is then taken from game.pushed and handed to the worker through Chromium's debugging protocol.
 * The worker's answer is read from the request it sends to an address ending in ack: deferred
 * while the tab is open, shown once it is closed and a second message has come.
 */
import type { BrowserContext, Page } from '@playwright/test';
import type { Settings } from '../shared/protocol/settings';
import { asReturningPlayer, expect, secure, test } from './game-server';
import { tableInPlay } from './table-play';

const MINUTE = 60_000;
const settings = { announcementsSystem: true } as Settings;

test.use({ ...secure, permissions: ['notifications'] });

/** Delivers a message as the browser's push service would. */
async function pushTo(context: BrowserContext): Promise<(message: string) => Promise<unknown>> {
  // This page stays at about:blank, which is not of the worker's origin, so it isn't counted among
  // the worker's clients when the test waits for none.
  const page = await context.newPage();
  const browser = await context.newCDPSession(page);
  const known = new Promise<{ registrationId: string; scopeURL: string }>((resolve) => {
    // Listening starts before the domain is enabled, since enabling reports the registrations that
    // already exist. An empty list is passed over and the next event awaited.
    browser.on('ServiceWorker.workerRegistrationUpdated', ({ registrations: [first] }) => {
      if (first) resolve(first);
    });
  });
  await browser.send('ServiceWorker.enable');
  const { registrationId, scopeURL } = await known;
  const { origin } = new URL(scopeURL);
  return (data) => browser.send('ServiceWorker.deliverPushMessage', { origin, registrationId, data });
}

/** The page's player subscribes with another device, so that the server has something to push. */
const subscribe = (page: Page) =>
  page.evaluate(async () => {
    const { auths } = JSON.parse(localStorage.getItem('korvane.v1')!);
    const subscription = {
      endpoint: 'https://fcm.googleapis.com/x',
      keys: { p256dh: 'p', auth: 'a' },
    };
    await fetch('/v1/notifications/register', {
      method: 'POST',
      headers: { Authorization: `Bearer ${auths[location.origin].token}` },
      body: JSON.stringify({ installId: 'another device  ', blocked: false, system: true, subscription }),
    });
  });

test('a push is put off during a game, and shown once the tab of the game is closed', async ({
  page,
  context,
  game,
}) => {
  await asReturningPlayer(page, { ...tableInPlay(), settings });
  await page.goto('/');
  // The page has a worker of its own from its first visit on.
  await page.waitForFunction(() => navigator.serviceWorker.controller !== null);
  const [worker] = context.serviceWorkers();
  // The page has told its worker that notices are wanted, and that somebody plays.
  const told = () =>
    worker.evaluate(async () => {
      const entry = await caches.match('/__announcement_state');
      // Until the page has written its state there is no entry, and this gives a count of 0, so
      // the poll goes on.
      const { blocked, system } = (await entry?.json()) ?? { blocked: [] };
      return [blocked.length, system];
    });
  await expect.poll(told).toEqual([1, true]);
  const notices = () =>
    worker.evaluate(async () => {
      const { registration } = globalThis as unknown as { registration: ServiceWorkerRegistration };
      return (await registration.getNotifications()).map(({ title }) => title);
    });
  await subscribe(page);
  game.publish('announcements', [{ id: 'a', title: 'Soldes', body: 'Venez !', publishedAt: '2026-01-01' }]);
  game.pass(MINUTE);
  await expect.poll(() => game.pushed.length).toBe(1);
  const push = await pushTo(context);
  const acknowledged = () => context.waitForEvent('response', (response) => /ack$/.test(response.url()));

  // The wait begins before the push, or a quick answer could go by unheard.
  let answer = acknowledged();
  await push(game.pushed[0]);
  expect((await answer).request().postDataJSON().outcome).toBe('deferred');
  expect(await notices()).toEqual([]);

  await page.close();
  const open = () =>
    worker.evaluate(async () => {
      const { clients } = globalThis as unknown as {
        clients: { matchAll(wanted: object): Promise<unknown[]> };
      };
      return (await clients.matchAll({ includeUncontrolled: true })).length;
    });
  await expect.poll(open).toBe(0);
  game.pass(16 * MINUTE);
  // The list keeps the deferred message, so the second one is at index 1.
  await expect.poll(() => game.pushed.length).toBe(2);
  answer = acknowledged();
  await push(game.pushed[1]);
  expect((await answer).request().postDataJSON().outcome).toBe('shown');
  expect(await notices()).toEqual(['Soldes']);
});
