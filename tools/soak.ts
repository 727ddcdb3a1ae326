import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdtempSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { parseArgs } from 'node:util';
import { player, type TestPlayer } from '../server/test-kit';
import { percentile, startServer } from './load-server';

/**
 * Lets several hundred visitors ask one server for anything, and watches from outside that nobody else notices: a
 * light request every 50 ms never waits long, and no answer is an error of the server.
 *
 *     npm run soak -- --visitors 300 --minutes 15
 */
const { values } = parseArgs({
  options: { visitors: { type: 'string', default: '300' }, minutes: { type: 'string', default: '15' } },
});
const MINUTE = 60_000;
const LONGEST_WAIT = 200;

const newFolder = () => mkdtempSync(join(tmpdir(), 'korvane-soak-'));
const server = await startServer(newFolder(), { KORVANE_PAYMENTS: 'trial' });
/** Nobody visits it: what is slow there too is the machine. */
const empty = await startServer(newFolder());
const visitors = spawn(
  process.execPath,
  ['--import', 'tsx', 'tools/soak-visitors.ts', server.origin, values.visitors],
  { stdio: ['ignore', 'pipe', 'inherit'] },
);
process.on('exit', () => visitors.kill('SIGKILL'));
let report = '';
let isHealthy = true;
visitors.stdout.on('data', (text) => {
  report += text;
});

/** How long each of a minute's light requests waits. */
async function watch(quiet: TestPlayer): Promise<number[]> {
  const waits: number[] = [];
  const end = performance.now() + MINUTE;
  for (let next = performance.now(); next < end; next = Math.max(next + 50, performance.now())) {
    await new Promise((resolve) => setTimeout(resolve, next - performance.now()));
    const sentAt = performance.now();
    const { status } = await quiet.get('/v1/me');
    waits.push(performance.now() - sentAt);
    if (status !== 200) report += `${status} for the quiet player\n`;
  }
  return waits;
}
const inWords = (waits: number[]) => {
  const [half, most, all] = [0.5, 0.99, 1].map((share) => `${percentile(waits, share).toFixed(0)} ms`);
  return `median ${half}, 99 % within ${most}, longest ${all}`;
};

const quiet = await Promise.all([server, empty].map(({ origin }) => player(origin, 'Calme')));
for (let minute = 1; minute <= Number(values.minutes); minute++) {
  const [visited, unvisited] = (await Promise.all(quiet.map(watch))) as [number[], number[]];
  const isMachineSlow = Math.max(...unvisited) > LONGEST_WAIT;
  if (Math.max(...visited) > LONGEST_WAIT && !isMachineSlow) isHealthy = false;
  console.log(
    `minute ${minute}: ${inWords(visited)}; ${server.usage().memory} MB (without visitors: ${inWords(unvisited)})`,
  );
}

visitors.kill('SIGTERM');
await once(visitors, 'exit');
console.log(report.slice(0, 10_000));
server.end();
empty.end();
process.exit(isHealthy && !/^5\d\d /m.test(report) ? 0 : 1);
