import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdtempSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { parseArgs } from 'node:util';
import { player } from '../server/test-kit';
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

const server = await startServer(mkdtempSync(join(tmpdir(), 'korvane-soak-')), { KORVANE_PAYMENTS: 'trial' });
const quiet = await player(server.origin, 'Calme');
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

for (let minute = 1; minute <= Number(values.minutes); minute++) {
  const waits: number[] = [];
  const end = performance.now() + MINUTE;
  for (let next = performance.now(); next < end; next += 50) {
    await new Promise((resolve) => setTimeout(resolve, next - performance.now()));
    const sentAt = performance.now();
    const { status } = await quiet.get('/v1/me');
    waits.push(performance.now() - sentAt);
    if (status !== 200) report += `${status} for the quiet player\n`;
    next = Math.max(next, performance.now() - 50);
  }
  const worst = Math.max(...waits);
  isHealthy &&= worst <= LONGEST_WAIT;
  const times = [0.5, 0.99, 1].map((share) => `${percentile(waits, share).toFixed(0)} ms`);
  console.log(
    `minute ${minute}: median ${times[0]}, 99 % within ${times[1]}, longest ${times[2]}; ${server.usage().memory} MB`,
  );
}

visitors.kill('SIGTERM');
await once(visitors, 'exit');
console.log(report.slice(0, 10_000));
server.end();
process.exit(isHealthy && !/^5\d\d /m.test(report) ? 0 : 1);
