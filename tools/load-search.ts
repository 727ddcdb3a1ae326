import { mkdtempSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { parseArgs } from 'node:util';
import { accountRecords } from '../server/accounts/records';
import { createGameServer } from '../server/app';
import { openStore } from '../server/core/database';
import { systemTimers } from '../server/core/timers';
import { player, type TestPlayer } from '../server/test-kit';
import type { MatchmakingTicket } from '../shared/protocol/discovery';
import type { Session } from '../shared/protocol/session';
import { percentile, startServer } from './load-server';

/**
 * Lets many players search for a table at the same moment, and measures how long each page waits for its room.
 *
 *     npx tsx tools/load-search.ts --players 2000
 */
const { values } = parseArgs({ options: { players: { type: 'string', default: '2000' } } });
const count = Number(values.players);
/** As often as the page asks. */
const INTERVAL = 7000;
const MINUTE = 60_000;
const PATIENCE = MINUTE;

/**
 * Registering costs a slow password digest each, so these accounts are written straight into the database. One
 * address opens no thousand sessions in an hour, so they come a minute apart.
 */
async function register(data: string): Promise<Session[]> {
  const sessions: Session[] = [];
  const now = () => Date.now() - (count - sessions.length) * MINUTE;
  const game = createGameServer({ data, timers: { ...systemTimers, now } });
  for (let number = 0; number < count; number++) {
    const reply = await game.api.request('/v1/session', { method: 'POST', body: '{}' });
    sessions.push((await reply.json()) as Session);
  }
  game.close();
  const store = openStore(data);
  const accounts = accountRecords(store);
  store.transaction(() => {
    for (const { id: playerId } of sessions) {
      const account = { playerId, username: playerId, email: `${playerId}@exemple.fr`, password: '' };
      accounts.add(account, playerId);
    }
  })();
  store.close();
  return sessions;
}

const data = mkdtempSync(join(tmpdir(), 'korvane-search-'));
const sessions = await register(data);
const server = await startServer(data);
const people = await Promise.all(sessions.map((session) => player(server.origin, '', session)));
const before = server.usage();

const replies: number[] = [];
let lost = 0;
/** A connection that breaks under the load is tried again with the next question, as the page does it. */
async function ask(request: () => ReturnType<TestPlayer['get']>): Promise<MatchmakingTicket | undefined> {
  const sentAt = performance.now();
  const reply = await request().catch(() => undefined);
  replies.push(performance.now() - sentAt);
  if (!reply) lost++;
  else if (reply.status !== 200) throw new Error(`${reply.status} ${reply.data.error}`);
  return reply?.data as MatchmakingTicket | undefined;
}

/** The time until this player's page knows its room, or nothing when nobody has come. */
async function search(one: TestPlayer, number: number): Promise<number | undefined> {
  const wishes = {
    players: 2 + (number % 5),
    decks: 1 + (number % 3),
    language: ['any', 'fr', 'en'][number % 7],
  };
  const startedAt = performance.now();
  let ticket = await ask(() => one.post('/v1/matchmaking', wishes));
  while (!ticket?.roomCode && performance.now() - startedAt < PATIENCE) {
    await new Promise((resolve) => setTimeout(resolve, INTERVAL));
    const isKnown: boolean = ticket !== undefined;
    ticket = await ask(() => (isKnown ? one.get('/v1/matchmaking') : one.post('/v1/matchmaking', wishes)));
  }
  if (!ticket?.roomCode) return undefined;
  const waited = performance.now() - startedAt;
  void follow(one, ticket.roomCode);
  return waited;
}

/** Whoever has a table asks how it stands, while the others still search. */
async function follow(one: TestPlayer, code: string): Promise<void> {
  await one.post(`/v1/rooms/${code}/join`).catch(() => lost++);
  await one.listen(code).catch(() => lost++);
  for (;;) {
    await new Promise((resolve) => setTimeout(resolve, INTERVAL));
    await one.get(`/v1/rooms/${code}/presence`).catch(() => lost++);
  }
}

const waits = (await Promise.all(people.map(search))).filter((wait) => wait !== undefined);
const after = server.usage();
const seconds = (ms: number) => `${(ms / 1000).toFixed(1)} s`;
console.log(
  [
    `${count} players search at once: ${waits.length} have a table`,
    `half within ${seconds(percentile(waits, 0.5))}, 99 % within ${seconds(percentile(waits, 0.99))}, the last after ${seconds(Math.max(...waits))}`,
    `replies: median ${percentile(replies, 0.5).toFixed(0)} ms, 99 % within ${percentile(replies, 0.99).toFixed(0)} ms, ${lost} lost`,
    `server ${before.memory} MB before, ${after.memory} MB after, ${after.processor - before.processor} s of processor time`,
  ].join('\n'),
);
server.end();
process.exit();
