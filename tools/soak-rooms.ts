import { largeSalon } from './large-salon';
import { percentile, startServer } from './load-server';
import { type Line, lineFrom } from './soak-line';
import { inWords, neighbours } from './soak-neighbours';

const ROOMS = 25_000;
/** So many newcomers of one network open a room within an hour. */
const OF_NETWORK = 500;
const AT_ONCE = 50;
const SETTINGS = { NODE_OPTIONS: '--max-old-space-size=1024' };
/** What the server may take for its start, in seconds and megabytes, and how long others may wait while all rooms wake. */
const MOST = { seconds: 10, memory: 300, wait: 200 };

/**
 * Fills a server with rooms in which nobody is, as a few networks do within a day. It starts as soon and takes as little
 * memory as without them, and each room is still there for its player.
 */
export async function forgottenRooms(data: string, program: string): Promise<boolean> {
  const rooms: { player: Line; code: string }[] = [];
  const forAll = async (task: (index: number) => Promise<void>) => {
    let next = 0;
    const work = async () => {
      while (next < ROOMS) await task(next++);
    };
    await Promise.all(Array.from({ length: AT_ONCE }, work));
  };

  const salon = largeSalon();
  const first = await startServer(data, SETTINGS, program);
  await forAll(async (index) => {
    const network = Math.floor(index / OF_NETWORK);
    const player = lineFrom(first.origin, `198.18.0.${network}`);
    await player.enter('Xavier');
    const { data } = await player.insist<{ code: string }>('/v1/rooms', { salon });
    rooms.push({ player, code: data.code });
  });
  const full = first.usage().memory;
  await first.kill();

  const startedAt = performance.now();
  const second = await startServer(data, SETTINGS, program);
  const seconds = (performance.now() - startedAt) / 1000;
  const { memory } = second.usage();
  const watch = await neighbours(second.origin, '198.51.100.7');
  let lost = 0;
  const watching = watch(10);
  await forAll(async (index) => {
    const { player, code } = rooms[index]!;
    const back = lineFrom(second.origin, '198.18.1.1', player.token);
    const { status } = await back.get(`/v1/rooms/${code}/presence`);
    if (status !== 200) lost++;
  });
  const { playing } = await watching;
  console.log(
    `${ROOMS} rooms in which nobody is: ${full} MB; started again within ${seconds.toFixed(1)} s, ${memory} MB; ` +
      `${lost} lost when their players came back, ${second.usage().memory} MB; ` +
      `who plays meanwhile: ${inWords(playing)}`,
  );
  second.end();
  const isQuick = seconds <= MOST.seconds && percentile(playing.waits, 0.99) <= MOST.wait;
  return isQuick && memory <= MOST.memory && lost === 0;
}
