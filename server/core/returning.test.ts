/*
 * Puts awaitReturns before a network limit in a small app, and moves the clock by hand. All knocks
 * come from one address and differ only in their installation, so the phone competes with invented
 * devices for the same network's share.
 */
import { Hono } from 'hono';
import { expect, it } from 'vitest';
import type { Env } from './http';
import { networkLimit } from './network';
import { awaitReturns } from './returning';

it('lets a page in that comes when it was told to, whoever else knocks without pause', async () => {
  let now = 0;
  const limit = networkLimit({ now: () => now }, { most: 1, per: 1000 });
  const api = new Hono<Env>();
  api.use(awaitReturns(() => now));
  api.get('/', (c) => {
    limit(c);
    return c.text('');
  });
  api.onError((error, c) => c.json((error as { details?: object }).details, 429));
  const incoming = { socket: { remoteAddress: '192.0.2.1' } };
  const knock = async (device: string) =>
    (await api.request('/', { headers: { 'X-KV-Installation': device } }, { incoming })).status;

  const flood = async () => {
    for (let device = 0; device < 20; device++) await knock(`invented ${now} ${device}`);
  };
  await flood();
  expect(await knock('phone')).toBe(429);
  now += 400;
  // This refusal doesn't put the phone's time off: a name that is already awaited keeps its first
  // one.
  expect(await knock('phone'), 'too early').toBe(429);
  now += 200;
  await flood();
  expect(await knock('phone')).toBe(200);
  // Its name was taken off the list when it was let in, so now it counts as new again.
  expect(await knock('phone'), 'once').toBe(429);
});
