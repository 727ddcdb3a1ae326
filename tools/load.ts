import { mkdtempSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { parseArgs } from 'node:util';
import { moveFor, player, type TestPlayer } from '../server/test-kit';
import type { GameAction } from '../shared/game/types';
import type { Room, StreamMessage } from '../shared/protocol/room';
import { percentile, startServer } from './load-server';

/**
 * Fills one game server with rooms of one player and four robots, and measures how long a move takes from
 * being sent until the player's event stream brings it back.
 *
 *     npm run load -- --rooms 500 --minutes 10
 */
const { values } = parseArgs({
  options: {
    rooms: { type: 'string', default: '500' },
    minutes: { type: 'string', default: '10' },
    robots: { type: 'string', default: '4' },
  },
});
const MINUTE = 60_000;

const server = await startServer(mkdtempSync(join(tmpdir(), 'korvane-load-')));
const { origin, usage } = server;

const delays: number[] = [];
const counts = { sent: 0, refused: 0, seen: 0, frames: 0, bytes: 0 };

/** One player who watches the room and answers whenever the game waits for somebody. */
async function play(one: TestPlayer, code: string): Promise<void> {
  const awaited = new Map<number, number>();
  let acting = false;

  const answer = async (room: Room) => {
    const { game } = room;
    if (!game || acting) return;
    acting = true;
    const sentAt = performance.now();
    const act = (action: GameAction) => {
      counts.sent++;
      awaited.set(game.version + 1, sentAt);
      return one.act(code, action);
    };
    try {
      if (game.phase === 'tournamentOver') await one.say(code, { type: 'rematch-start' });
      else if (game.phase === 'roundOver') await act({ type: 'nextRound', version: game.version });
      else if (room.canReclaim) await one.say(code, { type: 'reclaimTurn' });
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
    const { game } = message.room;
    for (const [version, sentAt] of awaited) {
      if (!game || game.version < version) continue;
      delays.push(performance.now() - sentAt);
      counts.seen++;
      awaited.delete(version);
    }
    setTimeout(answer, 300, message.room);
  };

  const headers = { Authorization: `Bearer ${one.session.token}` };
  const response = await fetch(`${origin}/v1/rooms/${code}/events`, { headers });
  const decoder = new TextDecoder();
  let rest = '';
  for await (const chunk of response.body!) {
    counts.bytes += chunk.length;
    const frames = (rest + decoder.decode(chunk, { stream: true })).split('\n\n');
    rest = frames.pop()!;
    for (const frame of frames) if (frame.startsWith('data: ')) take(JSON.parse(frame.slice(6)));
  }
}

for (let number = 0; number < Number(values.rooms); number++) {
  const one = await player(origin, `Joueur ${number}`);
  const room = { pace: 'quick', capacity: 20 };
  const { code } = (await one.post('/v1/rooms', room)).data;
  for (let robot = 0; robot < Number(values.robots); robot++) await one.say(code, { type: 'addBot' });
  void play(one, code).catch(() => {});
  await one.say(code, { type: 'start' });
}

const delay = (share: number) => `${percentile(delays, share).toFixed(1)} ms`;
console.log(`${values.rooms} rooms play, ${usage().memory} MB`);
const minutes = Number(values.minutes);
let { processor } = usage();
for (let minute = 1; minute <= minutes; minute++) {
  await new Promise((resolve) => setTimeout(resolve, MINUTE));
  const { sent, seen, refused, frames, bytes } = counts;
  const now = usage();
  console.log(
    [
      `minute ${minute}: median ${delay(0.5)}, 99 % within ${delay(0.99)}`,
      `${sent} moves sent, ${refused} refused, ${sent - seen - refused} not seen yet`,
      `${frames} frames, ${Math.round(bytes / 1e6)} MB unpacked`,
      `server ${now.memory} MB, ${now.processor - processor} s of processor time`,
    ].join('; '),
  );
  delays.length = 0;
  processor = now.processor;
}
server.end();
process.exit();
