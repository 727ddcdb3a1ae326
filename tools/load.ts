import { mkdtempSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { parseArgs } from 'node:util';
import { moveFor, player, type TestPlayer } from '../server/test-kit';
import type { GameAction } from '../shared/game/types';
import type { Room, StreamMessage } from '../shared/protocol/room';
import { percentile, startServer } from './load-server';

/**
 * Fills one game server with rooms in which people and robots play, and measures how long a move takes from being
 * sent until the player's event stream brings it back.
 *
 *     npm run load -- --rooms 500 --minutes 10
 *     npm run load -- --rooms 500 --people 1 --robots 4
 *
 * The pages behave as real ones do: they think, and answer when the server asks whether they are still there.
 */
const { values } = parseArgs({
  options: {
    rooms: { type: 'string', default: '500' },
    minutes: { type: 'string', default: '10' },
    people: { type: 'string', default: '4' },
    robots: { type: 'string', default: '0' },
    /** Seconds that a person thinks, on average. */
    thinking: { type: 'string', default: '3' },
  },
});
const MINUTE = 60_000;
const thinkingTime = () => (0.5 + Math.random()) * 1000 * Number(values.thinking);

const server = await startServer(mkdtempSync(join(tmpdir(), 'korvane-load-')));
const { origin, usage } = server;

const delays: number[] = [];
const counts = { sent: 0, refused: 0, seen: 0, frames: 0, bytes: 0, lost: 0 };

/** One player who watches the room and answers whenever the game waits for somebody. */
async function play(one: TestPlayer, code: string): Promise<void> {
  const awaited = new Map<number, number>();
  let acting = false;
  let latest: Room | undefined;

  const answer = async (room: Room) => {
    const { game } = room;
    if (!game || acting || room !== latest) return;
    acting = true;
    const sentAt = performance.now();
    const act = (action: GameAction) => {
      counts.sent++;
      awaited.set(game.version + 1, sentAt);
      return one.act(code, action);
    };
    try {
      if (game.phase === 'tournamentOver') {
        if (room.hostId === one.id) await one.say(code, { type: 'rematch-start' });
      } else if (game.phase === 'roundOver') {
        if (room.canStartNextRound) await act({ type: 'nextRound', version: game.version });
      } else if (room.canReclaim) await one.say(code, { type: 'reclaimTurn' });
      else if (room.turnPlayerId === one.id) await act(moveFor(game, one.id));
    } catch (error) {
      counts.refused++;
      awaited.clear();
      if (counts.refused < 5) console.error(String(error));
    }
    acting = false;
  };

  const take = (message: StreamMessage) => {
    if (message.type !== 'room') return;
    counts.frames++;
    latest = message.room;
    const { game } = message.room;
    for (const [version, sentAt] of awaited) {
      if (!game || game.version < version) continue;
      delays.push(performance.now() - sentAt);
      counts.seen++;
      awaited.delete(version);
    }
    setTimeout(answer, thinkingTime(), message.room);
  };

  const headers = { Authorization: `Bearer ${one.session.token}` };
  const response = await fetch(`${origin}/v1/rooms/${code}/events`, { headers });
  const decoder = new TextDecoder();
  let rest = '';
  for await (const chunk of response.body!) {
    counts.bytes += chunk.length;
    const frames = (rest + decoder.decode(chunk, { stream: true })).split('\n\n');
    rest = frames.pop()!;
    for (const frame of frames) {
      if (frame.startsWith('data: ')) take(JSON.parse(frame.slice(6)));
      const [, stream] = /^: alive (\w+)/.exec(frame) ?? [];
      if (stream) void one.post(`/v1/rooms/${code}/alive`, { stream }).catch(() => counts.lost++);
    }
  }
}

async function openRoom(): Promise<void> {
  const names = Array.from({ length: Number(values.people) }, (_, index) => `Joueur ${index + 1}`);
  const people = await Promise.all(names.map((name) => player(origin, name)));
  const [host, ...guests] = people as [TestPlayer, ...TestPlayer[]];
  const { code } = (await host.post('/v1/rooms', { pace: 'quick', capacity: 20 })).data;
  for (const guest of guests) await guest.post(`/v1/rooms/${code}/join`);
  for (let robot = 0; robot < Number(values.robots); robot++) await host.say(code, { type: 'addBot' });
  for (const one of people) void play(one, code).catch(() => counts.lost++);
  await host.say(code, { type: 'start' });
}

/** A connection that breaks under the load is tried again, as the page does it. */
const openSurely = (): Promise<void> =>
  openRoom().catch(() => {
    counts.lost++;
    return openSurely();
  });

for (let opened = 0; opened < Number(values.rooms); opened += 40)
  await Promise.all(Array.from({ length: Math.min(40, Number(values.rooms) - opened) }, openSurely));

const delay = (share: number) => `${percentile(delays, share).toFixed(1)} ms`;
console.log(`${values.rooms} rooms play, ${usage().memory} MB`);
const minutes = Number(values.minutes);
let { processor } = usage();
for (let minute = 1; minute <= minutes; minute++) {
  await new Promise((resolve) => setTimeout(resolve, MINUTE));
  const { sent, seen, refused, frames, bytes, lost } = counts;
  const now = usage();
  console.log(
    [
      `minute ${minute}: median ${delay(0.5)}, 99 % within ${delay(0.99)}`,
      `${sent} moves sent, ${refused} refused, ${sent - seen - refused} not seen yet, ${lost} connections lost`,
      `${frames} frames, ${Math.round(bytes / 1e6)} MB unpacked`,
      `server ${now.memory} MB, ${now.processor - processor} s of processor time`,
    ].join('; '),
  );
  delays.length = 0;
  processor = now.processor;
}
server.end();
process.exit();
