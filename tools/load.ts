import { type ChildProcess, fork } from 'node:child_process';
import { once } from 'node:events';
import { mkdtempSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { parseArgs } from 'node:util';
import type { Party, Report } from './load-players';
import { percentile, startServer } from './load-server';

/**
 * Fills one game server with rooms in which people and robots play, and measures how long a move takes from being
 * sent until the player's event stream brings it back.
 *
 *     npm run load -- --rooms 500 --minutes 10
 *     npm run load -- --rooms 500 --people 1 --robots 4
 *     npm run load -- --rooms 750 --address 203.0.113.7
 *     npm run load -- --rooms 150 --address 203.0.113.7 --breaking 5
 *
 * The pages behave as real ones do: they think, answer when the server asks whether they are still there, and come again
 * when it is crowded. With `--address` all of them play behind that one, as the phones of a carrier do. With `--breaking`
 * the line of each breaks every so many seconds. However the news of a room travel, no page may be left with an older
 * move than one that it has heard of.
 */
const { values } = parseArgs({
  options: {
    rooms: { type: 'string', default: '500' },
    minutes: { type: 'string', default: '10' },
    people: { type: 'string', default: '4' },
    robots: { type: 'string', default: '0' },
    /** Seconds that a person thinks, on average. */
    thinking: { type: 'string', default: '3' },
    address: { type: 'string' },
    breaking: { type: 'string' },
    /** The folder of another version of the server. */
    program: { type: 'string' },
    /** Among so many the players are divided: one alone would measure itself. */
    processes: { type: 'string', default: '4' },
  },
});
const MINUTE = 60_000;
const [rooms, people, robots, thinking, processes] = [
  values.rooms,
  values.people,
  values.robots,
  values.thinking,
  values.processes,
].map(Number) as [number, number, number, number, number];

const data = mkdtempSync(join(tmpdir(), 'korvane-load-'));
const { origin, usage, end } = await startServer(data, {}, values.program);

function sendParty(share: number): ChildProcess {
  const { address } = values;
  const breaking = Number(values.breaking ?? 0);
  const party: Party = { origin, rooms: share, people, robots, thinking, address, breaking };
  const players = fork(join(import.meta.dirname, 'load-players.ts'), [JSON.stringify(party)], {
    execArgv: ['--import', 'tsx'],
  });
  process.on('exit', () => players.kill('SIGKILL'));
  players.once('exit', () => process.exit(1));
  return players;
}
const parties = Array.from({ length: processes }, (_, index) =>
  sendParty(Math.floor((rooms + index) / processes)),
);

/** What all of them have seen since the last time. */
async function gather(): Promise<Report> {
  const reports = await Promise.all(
    parties.map(async (players) => {
      players.send('report');
      return (await once(players, 'message'))[0] as Report;
    }),
  );
  return reports.reduce(
    (sum, report) =>
      Object.fromEntries(
        Object.entries(sum).map(([name, value]) => {
          const more = report[name as keyof Report];
          return [name, Array.isArray(value) ? value.concat(more) : value + (more as number)];
        }),
      ) as Report,
  );
}

const within = (times: number[], share: number) => {
  const time = percentile(times, share);
  return time < 1000 ? `${time.toFixed(1)} ms` : `${(time / 1000).toFixed(1)} s`;
};
const openedAt = performance.now();
await Promise.all(parties.map((players) => once(players, 'message')));
const { entries, turnedAway } = await gather();
console.log(
  [
    `${rooms} rooms play after ${within([performance.now() - openedAt], 1)}, ${usage().memory} MB`,
    `half of ${entries.length} people were at their table within ${within(entries, 0.5)}, 99 % within ${within(entries, 0.99)}`,
    `${turnedAway} times somebody was turned away`,
  ].join('; '),
);

let { processor } = usage();
for (let minute = 1; minute <= Number(values.minutes); minute++) {
  await new Promise((resolve) => setTimeout(resolve, MINUTE));
  const { delays, sent, refused, frames, outdated, bytes, lost } = await gather();
  const now = usage();
  const seconds = now.processor - processor;
  processor = now.processor;
  console.log(
    [
      `minute ${minute}: median ${within(delays, 0.5)}, 99 % within ${within(delays, 0.99)}`,
      `${sent} moves, ${refused} refused, ${lost} connections lost`,
      `${((1000 * seconds) / sent).toFixed(2)} ms of the server's processor and ${(bytes / sent / 1000).toFixed(1)} kB a move`,
      `${frames} frames, ${outdated} pages left with an older move; ${now.memory} MB`,
    ].join('; '),
  );
}
end();
process.exit();
