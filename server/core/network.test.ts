/*
 * Checks the two bounds that the callers of one network share: how often they may ask, and how
 * many places they may hold at once. The helper puts a check behind a small Hono app and calls it
 * in process, as a proxy on this machine would, so that the address given to it counts as the
 * network. The tests judge by the status: 200 for whoever gets through, 429 for whoever is
 * refused.
 */
import { type Handler, Hono } from 'hono';
import { expect, it } from 'vitest';
import type { Env } from './http';
import { networkCrowd, networkLimit } from './network';

/** Lets players of given networks knock at one door. */
function doorWith(check: Handler<Env>) {
  const api = new Hono<Env>();
  api.use(async (c, next) => {
    const player = c.req.query('player');
    if (player) c.set('playerId', player);
    await next();
  });
  api.get('/', check);
  api.onError((error, c) => c.json((error as { details?: object }).details, 429));
  return async (network: string, player = '') => {
    // The forwarded address is looked at only because the connection itself seems to come from
    // this machine.
    const incoming = { socket: { remoteAddress: '127.0.0.1' }, headers: { 'x-forwarded-for': network } };
    return (await api.request(`/?player=${player}`, {}, { incoming })).status;
  };
}

it('uses up what a network has only for those in it who have asked for much', async () => {
  let now = 0;
  const limit = networkLimit({ now: () => now }, { most: 5, per: 10_000, each: 3 });
  const knock = doorWith((c) => {
    limit(c);
    return c.text('');
  });
  const times = async (count: number, player?: string) => {
    const statuses = [];
    for (let time = 0; time < count; time++) statuses.push(await knock('192.0.2.1', player));
    return statuses.filter((status) => status === 200).length;
  };
  // Three requests count for the player and five for the network: 3 + 5 = 8.
  expect(await times(20, 'greedy')).toBe(8);
  expect(await times(20), 'newcomers share what the network has').toBe(0);
  expect(await times(3, 'modest')).toBe(3);
  expect(await knock('192.0.2.2')).toBe(200);
  // Only the first three groups, 2001:db8:7, tell networks apart; the house stands in the fourth.
  const houses = Array.from({ length: 20 }, (_, house) => `2001:db8:7:${house}00::1`);
  const entered = [];
  for (const house of houses) if ((await knock(house)) === 200) entered.push(house);
  expect(entered, 'whoever has many addresses is one network').toHaveLength(5);
  // 2000 of 10 000 ms bring back a fifth of the five requests.
  now += 2000;
  expect(await times(20), 'it comes back by the second').toBe(1);
});

it('lets whoever holds most in a crowded network make room for those who hold little', async () => {
  const enter = networkCrowd(4, (player) => player.startsWith('new'));
  const held: string[] = [];
  const knock = doorWith((c) => {
    const player = c.get('playerId');
    const leave = enter(c, () => {
      held.splice(held.indexOf(player), 1);
      leave();
    });
    // A refused request throws in `enter` and never gets here, so `held` lists only those who are
    // inside.
    held.push(player);
    return c.text('');
  });
  for (let page = 0; page < 4; page++) await knock('192.0.2.1', 'greedy');
  expect(await knock('192.0.2.1', 'greedy')).toBe(429);
  expect([await knock('192.0.2.1', 'Ana'), await knock('192.0.2.1', 'Bo')]).toEqual([200, 200]);
  expect(held.toSorted()).toEqual(['Ana', 'Bo', 'greedy', 'greedy']);
  // Greedy is down to 2, which is not more than Ana's 1 + 1.
  expect(await knock('192.0.2.1', 'Ana'), 'nobody gives way to one who then holds as much').toBe(429);
  expect(await knock('192.0.2.2', 'Ana')).toBe(200);

  // A newcomer's count starts at 1000, so "new 5" would reach 1001 like the others and is refused.
  // Cleo starts at 0 and takes the place of "new 1".
  for (const player of ['new 1', 'new 2', 'new 3', 'new 4', 'new 5', 'Cleo'])
    expect([player, await knock('192.0.2.3', player)]).toEqual([player, player === 'new 5' ? 429 : 200]);
  expect(await knock('192.0.2.3', 'new 6'), 'newcomers push out nobody who has played').toBe(429);
});
