/*
 * Checks what the server keeps of its players and for how long: who counts as known, how many
 * bytes one network may fill, and how far devices and renewed sessions make the database grow.
 * Most tests play against a served game and some read its data through a second store; one calls
 * keptBytes directly with a context made by hand. Skipped timers let hours pass at once.
 */
import type { Context } from 'hono';
import { expect, it, onTestFinished } from 'vitest';
import type { RoomMessage } from '../shared/protocol/room';
import type { Session } from '../shared/protocol/session';
import { keptBytes, regularPlayers } from './accounts/regulars';
import { openStore, readStore } from './core/database';
import type { Env } from './core/http';
import { NETWORK } from './core/limits';
import { gather, manualTimers, player, playRound, servePublishing, type TestPlayer } from './test-kit';

const HOUR = 60 * 60_000;

it('knows nobody who has begun to play on the same evening', async () => {
  const { origin, data, timers } = await servePublishing();
  const table = await gather(origin, ['Ana', 'Bo'], { rules: { cardsPerPlayer: 2 } });
  await table.players[0]!.say(table.code, { type: 'start' });
  expect((await playRound(table)).game?.phase).not.toBe('playing');
  const store = readStore(data);
  // A player is known when the lookup gives back their own id. It is built anew for each question,
  // so no earlier answer can be remembered in it.
  const areKnown = () => table.players.map(({ id }) => regularPlayers(store, timers)(id) === id);
  timers.skip(4 * HOUR);
  expect(areKnown()).toEqual([false, false]);
  // With these twelve hours sixteen have passed since the round; after four, nobody was known yet.
  timers.skip(12 * HOUR);
  expect(areKnown()).toEqual([true, true]);
  store.close();
});

it('keeps so many bytes for the newcomers of one network, whatever they are', () => {
  const keep = keptBytes(openStore(':memory:'), manualTimers());
  const ask = (remoteAddress: string, bytes: number) => {
    const env = { incoming: { socket: { remoteAddress }, headers: {} } };
    keep({ env, get: () => undefined } as unknown as Context<Env>, bytes);
  };
  ask('192.0.2.1', NETWORK.keptBytes.most - 10_000);
  // The call that crosses the limit still passes: 10,000 below it plus 20,000 is 10,000 above.
  // From there even a single byte is refused, while another address has its own count.
  ask('192.0.2.1', 20_000);
  expect(() => ask('192.0.2.1', 1)).toThrow('beaucoup de monde');
  ask('192.0.2.2', 1);
  // Nothing that takes the place of something larger is ever refused, and it makes room.
  ask('192.0.2.1', -30_000);
  // Giving back 30,000 has led to 20,000 below the limit, so each round climbs just to it and
  // returns. Without the return, a later round would throw.
  for (let change = 0; change < 100; change++) for (const bytes of [20_000, -20_000]) ask('192.0.2.1', bytes);
});

it('counts of a salon what is kept, however much was sent', async () => {
  const { keptBytes } = NETWORK;
  const { most } = keptBytes;
  // The limit belongs to an object that the other tests share, so it is put back even when this
  // test fails.
  onTestFinished(() => {
    keptBytes.most = most;
  });
  keptBytes.most = 100_000;
  const { origin } = await servePublishing();
  const ana = await player(origin, 'Ana', undefined, { 'X-Forwarded-For': '192.0.2.1' });
  const salon = { unknown: 'x'.repeat(90_000) };
  // Each round sends the 90,000 characters twice. Counted as sent, the first round would come to
  // 180,000, and the next post would be refused.
  for (let time = 0; time < 3; time++) {
    const { status, data } = await ana.post('/v1/rooms', { salon });
    expect(status).toBe(200);
    await ana.say(data.code, { type: 'proposeSalon', salon } as unknown as RoomMessage);
  }
});

it('keeps little for a guest with ten devices who renews the session again and again', async () => {
  const { origin, data, timers } = await servePublishing();
  const guests = await Promise.all(Array.from({ length: 20 }, () => player(origin, 'Eve')));
  const store = readStore(data);
  // Counts whole database pages, taken as 4096 bytes each. Pages that were freed but not given
  // back count too.
  const size = () => Number(store.pragma('page_count', { simple: true })) * 4096;
  // Measured once the guests exist, so that only their devices and renewals count as growth.
  const before = size();
  const register = (guest: TestPlayer, device: number) => {
    const endpoint = `https://fcm.googleapis.com/${guest.id}-${device}-`.padEnd(1000, 'x');
    const subscription = { endpoint, keys: { p256dh: 'p'.repeat(200), auth: 'a'.repeat(100) } };
    const installId = `${guest.id}-${device}`.padEnd(100, '-');
    return guest.post('/v1/notifications/register', {
      installId,
      blocked: false,
      system: true,
      subscription,
    });
  };
  // Holds the last of twenty sessions for each guest, with which the account is deleted further
  // down.
  const renewed = new Map<TestPlayer, Session>();
  for (const guest of guests) {
    for (let device = 0; device < 10; device++) expect((await register(guest, device)).status).toBe(200);
    const { recoveryToken } = guest.session;
    for (let time = 0; time < 20; time++)
      renewed.set(guest, (await guest.post<Session>('/v1/session/renew', { recoveryToken })).data);
  }
  expect(size() - before).toBeLessThan(guests.length * 15_000);

  // More rows than guests must be there before the deletion, or the final count would prove
  // little.
  const count = store.prepare('SELECT count(*) FROM notice_devices').pluck();
  expect(count.get()).toBeGreaterThan(guests.length);
  for (const session of renewed.values())
    await (await player(origin, '', session)).post('/v1/profile/delete', { confirm: 'SUPPRIMER' });
  // The devices of the deleted guests may stay until later; after two hours and one new
  // registration, only Ana's is left.
  timers.skip(2 * HOUR);
  await register(await player(origin, 'Ana'), 0);
  expect(count.get(), 'a device goes with its owner').toBe(1);
  store.close();
});
