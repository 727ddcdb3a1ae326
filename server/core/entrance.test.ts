/*
 * Feeds the listener with handmade Node requests, without a port and without real time. An address
 * such as /greedy/5 names who asks and moves the fake clock on by 5 while it is answered. The
 * names are noted in the order in which they are served, and most expectations rest on that order.
 */
import { IncomingMessage, ServerResponse } from 'node:http';
import { Socket } from 'node:net';
import { expect, it } from 'vitest';
import { listenerOf } from './entrance';
import type { Api, HolderOf } from './http';
import { THREAD } from './limits';
import { createTurns } from './turns';

/**
 * Well above the 131,072 bytes up to which the listener ignores an unread answer.
 */
const PHOTO = 'x'.repeat(1_000_000);

/** A server that works as long as each address says, for people in one network. */
function openServer(holderOf: HolderOf = (token) => token) {
  let now = 0;
  const clock = () => now;
  const served: string[] = [];
  const fetch = ({ url }: Request) => {
    const [, name, work] = new URL(url).pathname.split('/');
    served.push(name!);
    now += Number(work);
    return new Response(name === 'photo' ? PHOTO : '');
  };
  const turns = createTurns({ now: clock, stopwatch: clock });
  const answer = listenerOf({ fetch } as unknown as Api, turns, holderOf);
  const ask = (url: string, authorization?: string, method = 'GET') => {
    const headers = { host: 'x', authorization };
    // The response is never given a socket, so all that is written to it stays in its buffer, as
    // with a client that doesn't read.
    const incoming = Object.assign(new IncomingMessage(new Socket()), { url, method, headers });
    const outgoing = new ServerResponse(incoming);
    answer(incoming, outgoing);
    return outgoing;
  };
  const until = async (count: number) => {
    // Gives way to pending work between looks. If fewer are served than asked for, it goes on
    // until the test runs out of time.
    while (served.length < count) await new Promise(setImmediate);
    return served;
  };
  return { ask, served: until };
}
const MUCH = 20 * THREAD.stretch;

it('puts all its work down to whoever asks, also where it would answer anybody', async () => {
  const { ask, served } = openServer();
  ask(`/greedy/${MUCH}`, 'Ana');
  await served(1);
  for (let time = 0; time < 5; time++) ask('/greedy/5', 'Ana');
  ask('/modest/5', 'Bo');
  // Seven is 1 + 5 + 1 requests. Bo asked last, yet comes right after Ana's long one, because her
  // five others wait behind what she has used.
  expect((await served(7))[1]).toBe('modest');
});

it('begins nothing before its turn, and never what nobody waits for any more', async () => {
  const { ask, served } = openServer();
  ask(`/greedy/${MUCH}`);
  // Closed while it still waits, so its turn passes without reaching fetch and its name never
  // appears.
  ask('/gone/1').destroy();
  ask('/allowed/1', undefined, 'OPTIONS');
  expect(await served(1)).toEqual(['greedy']);
  expect(await served(2)).toEqual(['greedy', 'allowed']);
});

it('leaves nobody without an answer when players can’t be looked up', async () => {
  const { ask, served } = openServer(() => {
    throw new Error('disk I/O error');
  });
  ask('/asked/1', 'Ana');
  expect(await served(1)).toEqual(['asked']);
});

it('gives up the oldest of the answers that nobody reads, once they fill much memory', async () => {
  const { ask, served } = openServer();
  const answers = Array.from({ length: 130 }, () => ask('/photo/0'));
  await served(answers.length);
  // The unread bytes are noted only after an answer's promise has resolved, so the last ones need
  // another moment.
  await new Promise(setImmediate);
  const givenUp = answers.map(({ destroyed }) => destroyed);
  expect([givenUp[0], givenUp.at(-1)]).toEqual([true, false]);
  // At most the first 30 of 130 may be given up, so at least 100 stay.
  expect(givenUp.lastIndexOf(true)).toBeLessThan(30);
});
