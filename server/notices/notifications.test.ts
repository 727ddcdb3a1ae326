/*
 * Follows announcements from publishing to the devices, with a sender that records pushes in
 * `pushed` instead of sending them. `open` gives each test a fresh server with one announcement, a
 * player, and helpers to claim a delivery and to acknowledge its lease. Pushes go out in the
 * background after `timers.pass`, so the tests wait for them with `vi.waitFor`. `pushed` is shared
 * by all tests and must be emptied before a new round is counted.
 */
import { expect, it, vi } from 'vitest';
import type { Delivery } from '../../shared/protocol/notices';
import { player, servePublishing, type TestPlayer } from '../test-kit';

const MINUTE = 60_000;
const pushed: { endpoint: string; delivery: Delivery }[] = [];
const sendPush = async ({ endpoint }: { endpoint: string }, message: string) => {
  expect(Buffer.byteLength(message), 'push services take no more').toBeLessThan(4000);
  pushed.push({ endpoint, delivery: JSON.parse(message) });
  // False means that the browser has ended its subscription; an endpoint with "ended" in it plays
  // that part.
  return !endpoint.includes('ended');
};

interface Credentials {
  deviceId: string;
  token: string;
}
/**
 * Ids under 16 characters are refused by `registration`, hence the padding: "phone" gets eleven
 * dashes. The same name gives the same installation again.
 */
async function register(person: TestPlayer, installId: string, more = {}): Promise<Credentials> {
  const flags = { blocked: false, foreground: true, popup: true, system: true };
  const { data } = await person.post<{ id: string; token: string }>('/v1/notifications/register', {
    installId: installId.padEnd(16, '-'),
    ...flags,
    ...more,
  });
  return { deviceId: data.id, token: data.token };
}
/**
 * The host passes `isPushService`, without which the subscription would be dropped at
 * registration. The last part of the path tells the tests which device was reached.
 */
const subscription = (name: string) => ({
  endpoint: `https://fcm.googleapis.com/${name}`,
  keys: { p256dh: 'p', auth: 'a' },
});

async function open(announcement = {}) {
  pushed.length = 0;
  const server = await servePublishing(Date.parse('2027-01-01 12:00'), sendPush);
  const entry = { id: 'news', title: 'Nouveau', body: 'Bonjour', publishedAt: '2027-01-01', ...announcement };
  server.publish('announcements', [entry]);
  const ana = await player(server.origin, 'Ana');
  const claim = async (device: Credentials) =>
    (await ana.post<{ delivery?: Delivery }>('/v1/notifications/claim', device)).data.delivery;
  const acknowledge = async (lease: string, outcome = 'shown') =>
    (await ana.post<{ accepted: boolean }>('/v1/notifications/ack', { lease, outcome })).data.accepted;
  return { ...server, ana, claim, acknowledge };
}

it('shows an announcement once on each device, and again after its interval while it is unread', async () => {
  const { ana, timers, claim, acknowledge } = await open({ remindEvery: 24 });
  const phone = await register(ana, 'phone');
  const first = await claim(phone);
  expect(first?.announcement.title).toBe('Nouveau');
  // The first lease is still open, so there is nothing more to claim.
  expect(await claim(phone)).toBeUndefined();
  // A deferred delivery counts as not shown, and the next claim gets the announcement under a new
  // lease.
  expect(await acknowledge(first!.lease, 'deferred')).toBe(true);
  const second = await claim(phone);
  // The calls run in this order: the first lease is already settled and refused, the second is the
  // one that holds.
  expect([await acknowledge(first!.lease), await acknowledge(second!.lease)]).toEqual([false, true]);
  expect(await acknowledge(second!.lease)).toBe(false);
  expect(await claim(phone)).toBeUndefined();
  // Having been shown on the phone does not count for the laptop.
  expect(await claim(await register(ana, 'laptop'))).toBeDefined();

  timers.skip(24 * 60 * MINUTE);
  const reminder = await claim(phone);
  const { id } = reminder!.announcement;
  const validity = () => ana.post('/v1/notifications/validity', { ...phone, ids: [id, 'other'] });
  expect((await validity()).data).toEqual({ valid: [id] });
  await ana.post('/v1/inbox/read', { id });
  expect((await validity()).data).toEqual({ valid: [] });
  // Reading the announcement in the inbox has also ended the lease of its reminder.
  expect(await acknowledge(reminder!.lease)).toBe(false);
});

it('pushes to subscribed browsers, not during a game, and a page in view takes the announcement over', async () => {
  // 9600 characters, and more bytes than that, as accents and quotation marks take two each in
  // UTF-8. It cannot fit into a push, so the message must be cut.
  const body = '« Été »\n'.repeat(1200);
  const { ana, timers, claim, acknowledge } = await open({ body });
  const laptop = await register(ana, 'laptop', { subscription: subscription('laptop') });
  await register(ana, 'tablet', { subscription: subscription('tablet'), blocked: true });
  // The address is no known push service, so the device is registered without a subscription.
  await register(ana, 'other', { subscription: { ...subscription('x'), endpoint: 'https://10.0.0.1/' } });
  await register(ana, 'silent', { subscription: subscription('silent'), system: false });
  await register(ana, 'old', { subscription: subscription('ended') });
  const reached = () => pushed.map(({ endpoint }) => endpoint.split('/').at(-1)).sort();
  timers.pass(MINUTE);
  // The tablet is blocked, "other" has no subscription and "silent" wants no system notices. The
  // ended one is tried this once and is missing from the later rounds.
  await vi.waitFor(() => expect(reached()).toEqual(['ended', 'laptop']));
  const { lease, announcement } = pushed.find(({ endpoint }) => endpoint.endsWith('laptop'))!.delivery;
  expect(announcement).toMatchObject({ title: 'Nouveau', body: expect.stringMatching(/^« Été »\n« .+…$/s) });

  // The tablet's page was closed in mid-game and has said nothing since.
  pushed.length = 0;
  timers.skip(2 * MINUTE);
  timers.pass(MINUTE);
  await vi.waitFor(() => expect(reached()).toEqual(['tablet']));

  // The push's lease is still open, but a popup may take the delivery over. That makes the lease
  // of the push void, as its acknowledgement shows, and the popup has the whole text.
  const popup = await claim(laptop);
  expect(popup?.announcement.body).toBe(body.trim());
  expect(await acknowledge(lease, 'deferred')).toBe(false);
  expect(await acknowledge(popup!.lease)).toBe(true);
  timers.skip(60 * MINUTE);
  pushed.length = 0;
  timers.pass(MINUTE);
  // The laptop has shown it and is left alone, while the tablet never acknowledged its push and
  // gets another.
  await vi.waitFor(() => expect(reached()).toEqual(['tablet']));
});

it('looks through all browsers for a new announcement alone, and then for whom something is still to come', async () => {
  const { ana, timers, publish, acknowledge } = await open({ remindEvery: 24 });
  await register(ana, 'phone', { subscription: subscription('phone') });
  const round = async (count: number) => {
    pushed.length = 0;
    timers.pass(MINUTE);
    await vi.waitFor(() => expect(pushed).toHaveLength(count));
  };
  await round(1);
  await acknowledge(pushed[0]!.delivery.lease);
  // Only the tablet is reached: the phone has already shown the announcement.
  await register(ana, 'tablet', { subscription: subscription('tablet') });
  await round(1);
  await acknowledge(pushed[0]!.delivery.lease, 'deferred');
  // A deferred push comes back by itself after a while, without a new registration.
  timers.skip(15 * MINUTE);
  await round(1);
  await acknowledge(pushed[0]!.delivery.lease);
  // The reminder after 24 hours is now due on both devices.
  timers.skip(24 * 60 * MINUTE);
  await round(2);
  for (const { delivery } of [...pushed]) await acknowledge(delivery.lease);
  timers.skip(30 * MINUTE);
  // No reminder is due after half an hour, so both pushes are for the new announcement, although
  // its date is a year earlier.
  publish('announcements', [{ id: 'b', title: 'Encore', body: 'Une autre.', publishedAt: '2026-01-01' }]);
  await round(2);
});

it('pushes only to the latest of the installations that one session names', async () => {
  const { ana, timers } = await open();
  for (let number = 0; number < 60; number++) {
    await register(ana, `phone-${number}`, { subscription: subscription(`${number}`) });
    // Each registration gets a later time, by which the oldest are dropped.
    timers.skip(1);
  }
  timers.pass(MINUTE);
  const reached = () => pushed.map(({ endpoint }) => endpoint.split('/').at(-1)).sort();
  // A row counts 500 bytes, 16 for the id and 77 for the subscription, 593 in all. Ten make 5930
  // and stay under the 6000 of a session, an eleventh would make 6523, so numbers 50 to 59 remain.
  await vi.waitFor(() =>
    expect(reached()).toEqual(Array.from({ length: 10 }, (_, index) => `${50 + index}`)),
  );
});

it('lets an installation move to the next player, whose pages share one token', async () => {
  const { ana, origin, claim } = await open();
  const first = await register(ana, 'phone');
  // The session, the installation and the token all match, so the token is kept and other pages of
  // the session go on working.
  expect(await register(ana, 'phone', { token: first.token })).toEqual(first);
  const bo = await player(origin, 'Bo');
  // Ana's token does not count in Bo's session, so he gets a new one. The row is found by its
  // installation and keeps its id.
  const moved = await register(bo, 'phone', { token: first.token });
  expect(moved).toEqual({ deviceId: first.deviceId, token: expect.not.stringMatching(first.token) });
  // The token stored for the device has been replaced, so Ana's old one no longer identifies it.
  expect(await claim(first)).toBeUndefined();
  expect(await claim(moved)).toBeDefined();
});
