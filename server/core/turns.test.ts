import { type Context, Hono } from 'hono';
import { expect, it } from 'vitest';
import type { Env, Refusal } from './http';
import { SIZES, THREAD } from './limits';
import { takeTurns } from './request-turns';
import { createTurns } from './turns';

/** A server on which each request takes so many milliseconds of the thread, and a list of who was served. */
function openServer() {
  let now = 0;
  const served: string[] = [];
  const clock = () => now;
  const turns = createTurns({ now: clock, stopwatch: clock }, (id) => id === 'regular');
  const playerOf = (c: Context) => c.req.header('Authorization');
  const api = new Hono<Env>();
  api.use(takeTurns(turns, playerOf, async ({ req }) => Number(req.header('Content-Length'))));
  api.get('/v1/:work', (c) => {
    const player = playerOf(c);
    if (player) c.set('playerId', player);
    served.push(player ?? 'nobody');
    now += Number(c.req.param('work'));
    return c.text('');
  });
  api.onError((error, c) => c.json((error as Refusal).details, (error as Refusal).status));
  const ask = async (player: string, network: string, work: number, { size = 0, outgoing = {} } = {}) => {
    const who = { 'X-Forwarded-For': network, ...(player && { Authorization: player }) };
    const headers = { ...who, 'Content-Length': `${size}` };
    const env = { incoming: { socket: { remoteAddress: '127.0.0.1' }, resume() {} }, outgoing };
    const { status } = await api.request(`/v1/${work}`, { headers }, env);
    // Each request arrives by itself.
    await new Promise(setImmediate);
    return status;
  };
  /** What the thread does for a player between requests. */
  const show = (id: string, network: string, work: number) =>
    new Promise<void>((shown) =>
      turns.take({ id, network }, () => {
        served.push(`${id} looks`);
        now += work;
        shown();
      }),
    );
  return { ask, show, served };
}
const [HERE, THERE] = ['192.0.2.1', '192.0.2.2'];
const MUCH = 2 * THREAD.network;

it('serves those who take little of its time before the ones who take much', async () => {
  const { ask, served } = openServer();
  await ask('greedy', HERE, MUCH);
  const greedy = Array.from({ length: 40 }, () => ask('greedy', HERE, 20));
  const others = [ask('near', HERE, 1), ask('far', THERE, 1), ask('', HERE, 1)];
  await Promise.all([...greedy, ...others]);
  expect(served.slice(1, 4).toSorted(), 'the others first').toEqual(['far', 'near', 'nobody']);
  expect(served).toHaveLength(1 + 40 + 3);
});

it('puts down to players what it shows them without being asked, and lets them wait for that too', async () => {
  const { ask, show, served } = openServer();
  await show('greedy', HERE, MUCH);
  await new Promise(setImmediate);
  const all = [show('greedy', HERE, 5), ask('greedy', HERE, 5), ask('near', HERE, 1), show('far', THERE, 1)];
  expect(served, 'at once').toEqual(['greedy looks', 'far looks']);
  await Promise.all(all);
  expect(served.slice(2)).toEqual(['near', 'greedy looks', 'greedy']);
});

it('serves those who take little at once each time it looks, whoever else waits', async () => {
  const { show, served } = openServer();
  await show('greedy', HERE, MUCH);
  const greedy = Array.from({ length: 50 }, () => show('greedy', HERE, 5));
  for (let index = 0; index < 30; index++) {
    await new Promise(setImmediate);
    void show(`x${index}`, `198.51.100.${index}`, 2);
    expect(served.at(-1)).toBe(`x${index} looks`);
  }
  await Promise.all(greedy);
});

it('shares its time between networks, however many players one of them has', async () => {
  const { show, served } = openServer();
  await Promise.all([show('ana', THERE, MUCH), show('x', HERE, MUCH)]);
  const crowd = Array.from({ length: 100 }, (_, index) => show(`x${index}`, HERE, 5));
  await Promise.all([...crowd, ...Array.from({ length: 5 }, () => show('ana', THERE, 5))]);
  expect(served.lastIndexOf('ana looks')).toBeLessThan(2 + 12);
});

it('serves whoever has played here before the guests whom one can make up by the hundred', async () => {
  const { show, served } = openServer();
  await show('regular', HERE, 5);
  await show('greedy', HERE, MUCH);
  const guests = Array.from({ length: 100 }, (_, index) => show(`x${index}`, HERE, 5));
  await Promise.all([...guests, show('regular', HERE, 5)]);
  expect(served[2]).toBe('regular looks');
});

it('lets nobody wait for ever, whoever else comes', async () => {
  const { ask, show, served } = openServer();
  for (let time = 0; time < 100; time++) await ask('greedy', HERE, 5);
  const greedy = show('greedy', HERE, 5);
  const newcomers = Array.from({ length: 8000 }, (_, index) => show(`x${index % 40}`, HERE, 5));
  await Promise.all([greedy, ...newcomers]);
  expect(served.indexOf('greedy looks')).toBeLessThan(4000);
});

it('turns away whoever asks faster than it can answer, and does nothing for those who have left', async () => {
  const { ask, served } = openServer();
  await ask('greedy', HERE, MUCH);
  const outgoing = { destroyed: false };
  const left = ask('greedy', HERE, 1, { outgoing });
  const size = (THREAD.waiting / 50) * SIZES.request;
  const greedy = Array.from({ length: 100 }, () => ask('greedy', HERE, 0, { size }));
  const patient = ask('patient', HERE, 1);
  outgoing.destroyed = true;
  const refused = (await Promise.all(greedy)).filter((status) => status === 503);
  expect([await left, await patient]).toEqual([400, 200]);
  expect(refused.length).toBeGreaterThan(45);
  expect(served).toHaveLength(2 + greedy.length - refused.length);
});

it('keeps room for small requests and for large ones, and no more than that', async () => {
  const { ask } = openServer();
  await ask('greedy', HERE, MUCH);
  const small = Array.from({ length: THREAD.waiting }, () => ask('greedy', HERE, 0));
  const size = (THREAD.waiting / 10) * SIZES.request;
  const large = await Promise.all(Array.from({ length: 20 }, () => ask('near', HERE, 0, { size })));
  await Promise.all(small);
  expect(large.filter((status) => status === 200).length).toBeLessThan(10);
});
