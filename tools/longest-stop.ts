import { type Profiler, Session } from 'node:inspector/promises';
import { relative } from 'node:path';
import { fileURLToPath } from 'node:url';
import { isMainThread } from 'node:worker_threads';

/** The profiler's clock counts microseconds. */
const now = () => Number(process.hrtime.bigint() / 1000n);
const LOOK_EVERY = 5;

/**
 * Loaded into a server before it starts. At each signal it says for how long the thread has answered nobody at the longest
 * since the last one, and what it did meanwhile.
 */
async function watch(): Promise<void> {
  const session = new Session();
  session.connect();
  await session.post('Profiler.enable');
  await session.post('Profiler.setSamplingInterval', { interval: 1000 });
  await session.post('Profiler.start');
  let last = now();
  let stop = { from: last, to: last };
  setInterval(() => {
    const to = now();
    if (to - last > stop.to - stop.from) stop = { from: last, to };
    last = to;
  }, LOOK_EVERY).unref();
  process.on('SIGUSR2', async () => {
    const { from, to } = stop;
    const { profile } = await session.post('Profiler.stop');
    console.log(`Longest stop: ${Math.round((to - from) / 1000)} ms, ${causeOf(profile, from, to)}`);
    await session.post('Profiler.start');
    last = now();
    stop = { from: last, to: last };
  });
}

/** The innermost function with a name in which more than half of the time was spent, of this program if there is one. */
function causeOf(
  { nodes, samples = [], timeDeltas = [], startTime }: Profiler.Profile,
  from: number,
  to: number,
) {
  const parents = new Map(nodes.flatMap(({ id, children = [] }) => children.map((child) => [child, id])));
  const spent = new Map<number, number>();
  let time = startTime;
  let all = 0;
  for (const [index, leaf] of samples.entries()) {
    time += timeDeltas[index]!;
    if (time < from || time > to) continue;
    all++;
    for (let id: number | undefined = leaf; id; id = parents.get(id)) spent.set(id, (spent.get(id) ?? 0) + 1);
  }
  // Such functions call each other, and whoever is called has the higher number.
  const main = nodes
    .filter(({ id, callFrame }) => spent.get(id)! > all / 2 && callFrame.functionName)
    .sort((one, other) => one.id - other.id);
  const isOwn = ({ callFrame: { url } }: Profiler.ProfileNode) => /\/(server|shared)\//.test(url);
  const { functionName, url } = (main.findLast(isOwn) ?? main.at(-1) ?? nodes[0]!).callFrame;
  if (!url) return functionName === '(root)' ? 'by many things' : `by ${functionName}`;
  return `by ${functionName} (${url.startsWith('file:') ? relative(process.cwd(), fileURLToPath(url)) : url})`;
}

if (isMainThread) await watch();
