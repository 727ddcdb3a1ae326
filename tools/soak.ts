import { execFileSync, spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdtempSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { parseArgs } from 'node:util';
import Database from 'better-sqlite3';
import { sizeOfStore } from '../server/core/database';
import { player, type TestPlayer } from '../server/test-kit';
import { percentile, startServer } from './load-server';
import { inWords, neighbours } from './soak-neighbours';
import { startNginx } from './soak-nginx';
import { forgottenRooms } from './soak-rooms';

/**
 * Lets several hundred visitors ask one server for anything, then one visitor attack it in every way that has ever
 * worked, and watches from outside that nobody else notices: a light request every 50 ms never waits long, and no answer
 * is an error of the server. It also names what has held the thread up for longest.
 *
 *     npm run soak -- --visitors 300 --minutes 15
 *     npm run soak -- --minutes 0 --attacks "rooms without end,sign-ins"
 *
 * `--program` names the folder of another version, to compare with. With `--nginx` the attacks come through one.
 */
const { values } = parseArgs({
  options: {
    visitors: { type: 'string', default: '300' },
    minutes: { type: 'string', default: '15' },
    attacks: { type: 'string', default: 'all' },
    /** How long each attack lasts. */
    seconds: { type: 'string', default: '15' },
    program: { type: 'string', default: '.' },
    nginx: { type: 'boolean', default: false },
  },
});
const MINUTE = 60_000;
const LONGEST_WAIT = 200;
/** In megabytes: what an attack may leave on the disk. */
const MOST_LEFT = 50;
const seconds = Number(values.seconds);

const newFolder = () => mkdtempSync(join(tmpdir(), 'korvane-soak-'));
let isHealthy = true;

/** How long each of a minute's light requests waits. */
async function watch(quiet: TestPlayer): Promise<{ waits: number[]; refusals: string[] }> {
  const waits: number[] = [];
  const refusals: string[] = [];
  const end = performance.now() + MINUTE;
  for (let next = performance.now(); next < end; next = Math.max(next + 50, performance.now())) {
    await new Promise((resolve) => setTimeout(resolve, next - performance.now()));
    const sentAt = performance.now();
    const { status } = await quiet.get('/v1/me');
    waits.push(performance.now() - sentAt);
    if (status !== 200) refusals.push(`${status}`);
  }
  return { waits, refusals };
}

async function withVisitors(): Promise<void> {
  const server = await startServer(newFolder(), { KORVANE_PAYMENTS: 'trial' }, values.program);
  /** Nobody visits it: what is slow there too is the machine. */
  const empty = await startServer(newFolder(), {}, values.program);
  const visitors = spawn(
    process.execPath,
    ['--import', 'tsx', 'tools/soak-visitors.ts', server.origin, values.visitors],
    { stdio: ['ignore', 'pipe', 'inherit'] },
  );
  process.on('exit', () => visitors.kill('SIGKILL'));
  let report = '';
  visitors.stdout.on('data', (text) => {
    report += text;
  });

  const quiet = await Promise.all([server, empty].map(({ origin }) => player(origin, 'Calme')));
  for (let minute = 1; minute <= Number(values.minutes); minute++) {
    const [visited, unvisited] = await Promise.all([watch(quiet[0]!), watch(quiet[1]!)]);
    const isMachineSlow = Math.max(...unvisited.waits) > LONGEST_WAIT;
    if (visited.refusals.length || (Math.max(...visited.waits) > LONGEST_WAIT && !isMachineSlow))
      isHealthy = false;
    console.log(
      `minute ${minute}: ${inWords(visited)}; ${server.usage().memory} MB (without visitors: ${inWords(unvisited)})`,
    );
  }

  visitors.kill('SIGTERM');
  await once(visitors, 'exit');
  console.log(report.slice(0, 10_000));
  if (/^5\d\d /m.test(report)) isHealthy = false;
  server.end();
  empty.end();
}

/** As many players as a search must be able to get through. */
function crowd(data: string): void {
  const store = new Database(join(data, 'korvane.sqlite'));
  const add = store.prepare('INSERT INTO players (id, name, name_key, created_at) VALUES (?, ?, ?, 0)');
  store.transaction(() => {
    for (let number = 0; number < 300_000; number++)
      add.run(`soak-${number}`, `Mara ${number}`, `mara${number}`);
  })();
  store.close();
}

/** The neighbours are no guests whom anybody could make up. */
function letHavePlayed(data: string): void {
  const store = new Database(join(data, 'korvane.sqlite'));
  const columns = store.pragma('table_info(players)') as { name: string }[];
  const since = columns.some(({ name }) => name === 'first_round_at') ? ', first_round_at = 0' : '';
  store.exec(`UPDATE players SET rounds = 1${since} WHERE name LIKE 'Calme%'`);
  store.close();
}

const ATTACKER = '192.0.2.66';
const NETWORKS = { 'another network': '198.51.100.7', 'the same address': ATTACKER };

async function underAttack(name: string): Promise<void> {
  const data = newFolder();
  const watched = `--import tsx --import ${import.meta.resolve('./longest-stop.ts')} --max-old-space-size=1024`;
  const server = await startServer(data, { NODE_OPTIONS: watched }, values.program);
  const proxy = values.nginx ? await startNginx(server.origin, values.program) : undefined;
  const { origin } = proxy ?? server;
  if (name === 'far search') crowd(data);
  const attacker = spawn(
    process.execPath,
    ['--import', 'tsx', 'tools/soak-attacks.ts', origin, ATTACKER, name, values.seconds],
    { stdio: ['pipe', 'pipe', 'inherit'] },
  );
  const kill = () => void attacker.kill('SIGKILL');
  process.on('exit', kill);
  const isReady = await Promise.race([once(attacker.stdout, 'data'), once(attacker, 'exit')]);
  if (typeof isReady[0] === 'number') throw new Error(`${name} could not be prepared`);
  const people = Object.values(NETWORKS).map((network) => neighbours(origin, network));
  const watchers = await Promise.all(people);
  letHavePlayed(data);
  await server.longestStop();
  let complaint = '';
  attacker.stdout.on('data', (text) => {
    complaint += text;
  });
  const size = sizeOfStore(data);
  const { processor, memory } = server.usage();
  // What it has filled is free again once it is over.
  let most = memory;
  const look = setInterval(() => {
    try {
      most = Math.max(most, server.usage().memory);
    } catch {
      // It has fallen, which shows below.
    }
  }, 1000);
  attacker.stdin.write('go');
  // They watch a little longer than it lasts: what has piled up keeps them waiting afterwards.
  const found = await Promise.all(watchers.map((watch) => watch(seconds + 5)));
  kill();
  process.off('exit', kill);
  clearInterval(look);
  const used = server.usage().processor - processor;
  const left = (sizeOfStore(data) - size) / 1e6;
  console.log(
    `\n${name} (${used} s of processor time, ${memory} to ${most} MB, leaves ${left.toFixed(1)} MB)`,
  );
  if (complaint.trim()) console.log(`  ${complaint.trim()}`);
  if (complaint.trim() || left > MOST_LEFT) isHealthy = false;
  console.log(`  ${await server.longestStop()}`);
  for (const [index, place] of Object.keys(NETWORKS).entries()) {
    const { playing, arriving, newcomers, signIns } = found[index]!;
    console.log(`  ${place}`);
    console.log(`    who plays:  ${inWords(playing)}`);
    console.log(`    arriving:   ${inWords(arriving)}`);
    console.log(`    newcomers:  ${inWords(newcomers)}`);
    console.log(`    signing in: ${inWords(signIns)}`);
    if ([playing, arriving].some(({ waits }) => percentile(waits, 0.99) > LONGEST_WAIT)) isHealthy = false;
    if ([playing, arriving, newcomers, signIns].some(({ refusals }) => refusals.length)) isHealthy = false;
  }
  proxy?.end();
  server.end();
}

if (Number(values.minutes)) await withVisitors();
const trials: Record<string, (name: string) => Promise<void>> = {
  'rooms nobody comes back to': async () => {
    if (!(await forgottenRooms(newFolder(), values.program))) isHealthy = false;
  },
};
const all = execFileSync(process.execPath, ['--import', 'tsx', 'tools/soak-attacks.ts'], {
  encoding: 'utf8',
});
const known = [...all.trim().split('\n'), ...Object.keys(trials)];
const chosen = values.attacks === 'all' ? known : values.attacks.split(',').filter(Boolean);
for (const name of chosen) {
  await (trials[name] ?? underAttack)(name).catch((error) => {
    // The server may have fallen, which is the worst that an attack can do.
    console.log(`\n${name}: ${error.message}`);
    isHealthy = false;
  });
}
process.exit(isHealthy ? 0 : 1);
