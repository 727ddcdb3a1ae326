/*
 * Plays many evenings from the command line, in this process or in several. With several, the
 * parent plays nothing itself: it starts this script again with narrower options, waits, and adds
 * up how the children ended. The process ends with 1 when an evening or a child failed, otherwise
 * with 0.
 */
import { spawn } from 'node:child_process';
import { availableParallelism } from 'node:os';
import { fileURLToPath } from 'node:url';
import { parseArgs } from 'node:util';
import { tellFailure } from './evening';
import { pageCode } from './page-code';

const USAGE = `Plays random evenings of one player with several devices, and tells of those that end badly.

  npm run evenings -- --minutes 60        one after the other, for so long
  npm run evenings -- --seed 1234         one of them again

  --from N       the first seed; without it they begin anywhere
  --count N      so many evenings in place of the minutes
  --steps N      how much the player does in each (40)
  --processes N  how many are played at a time`;

const { values } = parseArgs({
  options: {
    help: { type: 'boolean' },
    minutes: { type: 'string', default: '1' },
    seed: { type: 'string' },
    from: { type: 'string', default: String(Math.floor(Math.random() * 1e6) * 1000) },
    count: { type: 'string' },
    steps: { type: 'string', default: '40' },
    processes: { type: 'string', default: String(Math.max(1, availableParallelism() - 2)) },
    /** Each process plays every so manieth evening. */
    every: { type: 'string', default: '1' },
  },
});

async function playAll(): Promise<number> {
  const code = await pageCode();
  const [first, every] = [Number(values.seed ?? values.from), Number(values.every)];
  const last = first + (values.seed ? 1 : Number(values.count ?? Infinity));
  // The time is looked at only between evenings, and a seed or a count switches it off.
  const end = values.seed || values.count ? Infinity : Date.now() + Number(values.minutes) * 60_000;
  let [played, failed] = [0, 0];
  for (let seed = first; seed < last && Date.now() < end; seed += every) {
    const failure = await tellFailure(seed, Number(values.steps), code);
    played++;
    if (!failure) continue;
    failed++;
    console.log(`${failure}\n`);
  }
  console.log(`${played} evenings, ${failed} of them ended badly`);
  return failed;
}

/** The pages of more evenings don't fit into one process: what they leave behind is never given back. */
const MOST = 100;

/** Each row of processes, one after the other, is given the evenings of its own. */
async function share(rows: number): Promise<number> {
  const file = fileURLToPath(import.meta.url);
  const [first, steps] = [Number(values.from), values.steps];
  const last = first + Number(values.count ?? Infinity);
  const end = values.count ? Infinity : Date.now() + Number(values.minutes) * 60_000;
  let failed = 0;
  const row = async (index: number) => {
    // Without a count, 6 rows from seed 1000 let row 2 start a child at 1002 with a count of 600
    // and every sixth seed, which makes 100 evenings: 1002, 1008 and so on up to 1596. Its next
    // child begins at 1602, so no seed is played twice.
    for (let from = first + index; from < last && Date.now() < end; from += MOST * rows) {
      const count = Math.min(MOST * rows, last - from);
      const own = { from, count, every: rows, processes: 1, steps };
      const args = Object.entries(own).flatMap(([name, value]) => [`--${name}`, String(value)]);
      const child = spawn(process.execPath, ['--import', 'tsx', file, ...args], { stdio: 'inherit' });
      // A child gives 1 however many of its evenings failed, so this counts children, not
      // evenings. One that a signal ended has no code and counts as 1.
      failed += await new Promise<number>((resolve) => child.on('exit', (code) => resolve(code ?? 1)));
    }
  };
  await Promise.all(Array.from({ length: rows }, (_, index) => row(index)));
  return failed;
}

if (values.help) console.log(USAGE);
else {
  // A child is started with one process and so plays by itself instead of sharing again.
  const processes = values.seed ? 1 : Number(values.processes);
  process.exit((processes > 1 ? await share(processes) : await playAll()) ? 1 : 0);
}
