/*
 * Checks in which order createTurns serves those who wait, and whom it turns away. The thread is
 * made up: its clock moves only by the work that a served request brings, and `served` notes the
 * ids in the order of their turns. Tests often let somebody use much time first, and then look
 * where the others come in that list.
 */
import { expect, it } from 'vitest';
import { THREAD } from './limits';
import { createTurns } from './turns';

/** A server's thread, whose time passes only with work, and a list of those for whom it has worked. */
function openThread() {
  let now = 0;
  const served: string[] = [];
  const clock = () => now;
  const turns = createTurns({ now: clock, stopwatch: clock }, (id) => id === 'regular');
  /** Tells whether the work was done. */
  const ask = (id: string, network: string, work: number, weight = 1) =>
    new Promise<boolean>((ended) => {
      // The work is done within the turn, so the clock has moved on by the time `go` returns, and
      // the stopwatch, which is the same clock, can measure it.
      const go = () => {
        served.push(id);
        now += work;
        ended(true);
      };
      turns.take({ id, network }, go, { weight, turnAway: () => ended(false) });
    });
  return { ask, served };
}
const [HERE, THERE] = ['192.0.2.1', '192.0.2.2'];
const MUCH = 20 * THREAD.stretch;

it('serves those who take little of its time before the ones who take much', async () => {
  const { ask, served } = openThread();
  await ask('greedy', HERE, MUCH);
  const greedy = Array.from({ length: 40 }, () => ask('greedy', HERE, 20));
  const others = [ask('near', HERE, 1), ask('far', THERE, 1), ask('new', HERE, 1)];
  await Promise.all([...greedy, ...others]);
  // The first entry is the greedy one's long work from before. The three are sorted because their
  // order among themselves doesn't matter here.
  expect(served.slice(1, 4).toSorted(), 'the others first').toEqual(['far', 'near', 'new']);
  expect(served).toHaveLength(1 + 40 + 3);
});

it('serves those who take little as soon as it looks, whoever else waits', async () => {
  const { ask, served } = openThread();
  await ask('greedy', HERE, MUCH);
  const greedy = Array.from({ length: 100 }, () => ask('greedy', HERE, 5));
  for (let index = 0; index < 30; index++) {
    const before = served.length;
    await ask(`x${index}`, `198.51.100.${index}`, 2);
    // The difference counts the newcomer too, so at most two others may be served meanwhile.
    expect(served.length - before).toBeLessThan(4);
  }
  await Promise.all(greedy);
});

it('looks who has come before it has served a crowd that comes at once', async () => {
  const { ask, served } = openThread();
  const crowd = Array.from({ length: 100 }, (_, index) => ask(`x${index}`, `198.51.100.${index}`, 1));
  // Gives the thread one round of the event loop. Had it served the whole crowd in one go, all 100
  // would be in the list by now.
  await new Promise(setImmediate);
  expect(served.length).toBeLessThan(20);
  await Promise.all(crowd);
});

it('shares its time between networks, however many players one of them has', async () => {
  const { ask, served } = openThread();
  // Both networks have used the same time before the crowd comes, so neither starts with an
  // advantage.
  await Promise.all([ask('ana', THERE, MUCH), ask('x', HERE, MUCH)]);
  const crowd = Array.from({ length: 100 }, (_, index) => ask(`x${index}`, HERE, 5));
  await Promise.all([...crowd, ...Array.from({ length: 5 }, () => ask('ana', THERE, 5))]);
  // Two entries come from the start. If the networks then take turns one by one, Ana's five are
  // through after about ten more; 12 leaves a little room.
  expect(served.lastIndexOf('ana')).toBeLessThan(2 + 12);
});

it('serves whoever has played here before the guests whom one can make up by the hundred', async () => {
  const { ask, served } = openThread();
  await ask('regular', HERE, 5);
  await ask('greedy', HERE, MUCH);
  const guests = Array.from({ length: 100 }, (_, index) => ask(`x${index}`, HERE, 5));
  await Promise.all([...guests, ask('regular', HERE, 5)]);
  // Behind the two entries from the start comes the regular one, though it asked after all 100
  // guests.
  expect(served[2]).toBe('regular');
});

it('lets nobody wait for ever, whoever else comes', async () => {
  const { ask, served } = openThread();
  for (let time = 0; time < 100; time++) await ask('greedy', HERE, 5);
  const greedy = ask('greedy', HERE, 5);
  const newcomers = Array.from({ length: 8000 }, (_, index) => ask(`x${index % 40}`, HERE, 5));
  await Promise.all([greedy, ...newcomers]);
  expect(served.indexOf('greedy')).toBeLessThan(4000);
});

it('keeps room for small requests and for large ones, and turns away no more than it must', async () => {
  const { ask, served } = openThread();
  await ask('greedy', HERE, MUCH);
  const greedy = Array.from({ length: 100 }, () => ask('greedy', HERE, 0, THREAD.waiting / 50));
  const patient = ask('patient', HERE, 1);
  const refused = (await Promise.all(greedy)).filter((isServed) => !isServed).length;
  expect(await patient).toBe(true);
  // The hundred weigh twice THREAD.waiting. Fifty would fill it exactly, but the patient one needs
  // its 1 as well, so 49 stay and 51 go. Served are those 49, the patient one and the long work
  // from the start.
  expect([refused, served.length]).toEqual([51, 2 + 100 - 51]);
});
