import { Hono } from 'hono';
import { expect, it } from 'vitest';
import type { Env, Refusal } from './http';
import { THREAD } from './limits';
import { takeTurns } from './turns';

/** A server on which each request takes so many milliseconds of the thread, and a list of who was served. */
function openServer() {
  let now = 0;
  const served: string[] = [];
  const api = new Hono<Env>();
  api.use(
    takeTurns(
      async () => {},
      () => now,
    ),
  );
  api.get('/v1/:work', (c) => {
    const player = c.req.header('Authorization');
    if (player) c.set('playerId', player);
    served.push(player ?? 'nobody');
    now += Number(c.req.param('work'));
    return c.text('');
  });
  api.onError((error, c) => c.json((error as Refusal).details, (error as Refusal).status));
  const ask = async (player: string, network: string, work: number, outgoing = {}) => {
    const headers = { 'X-Forwarded-For': network, ...(player && { Authorization: player }) };
    const env = { incoming: { socket: { remoteAddress: '127.0.0.1' }, resume() {} }, outgoing };
    const { status } = await api.request(`/v1/${work}`, { headers }, env);
    // Each request arrives by itself.
    await new Promise(setImmediate);
    return status;
  };
  return { ask, served };
}

it('answers those who take little of its time before the ones who take much', async () => {
  const { ask, served } = openServer();
  // Whoever has come before is known.
  await ask('near', '192.0.2.1', 1);
  await ask('greedy', '192.0.2.1', 2 * THREAD.network.most);
  const greedy = Array.from({ length: 40 }, () => ask('greedy', '192.0.2.1', 20));
  const others = [ask('near', '192.0.2.1', 1), ask('far', '192.0.2.2', 1), ask('', '192.0.2.1', 1)];
  await Promise.all([...greedy, ...others]);
  expect(served.slice(2, 5).toSorted(), 'the others first').toEqual(['far', 'near', 'nobody']);
  expect(served).toHaveLength(2 + 40 + 3);
});

it('turns away at the door whoever asks faster than it can answer, and does nothing for those who have left', async () => {
  const { ask, served } = openServer();
  await ask('greedy', '192.0.2.1', 2 * THREAD.network.most);
  const gone = { destroyed: false };
  const left = ask('greedy', '192.0.2.1', 1, gone);
  const statuses = Array.from({ length: 2 * THREAD.waitingOfPlayer }, () => ask('greedy', '192.0.2.1', 1));
  const patient = ask('patient', '192.0.2.2', 1);
  gone.destroyed = true;
  const refused = (await Promise.all(statuses)).filter((status) => status === 503);
  expect(refused.length).toBeGreaterThan(THREAD.waitingOfPlayer - 5);
  expect([await left, await patient]).toEqual([400, 200]);
  expect(served).toHaveLength(2 + statuses.length - refused.length);
});
