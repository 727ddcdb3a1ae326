import type { Context, MiddlewareHandler } from 'hono';
import { crowded, type Env } from './http';
import { SIZES, THREAD } from './limits';
import { networkOf } from './network';
import { rateLimit } from './rate-limit';

interface Waiting {
  weight: number;
  go: () => void;
}

/** Those who wait for their turn, asker by asker. */
function createLine() {
  const askers = new Map<string, Waiting[]>();
  let weight = 0;
  const weightOf = (asker: string) => askers.get(asker)?.reduce((sum, one) => sum + one.weight, 0) ?? 0;
  return {
    hasRoom: (asker: string) => weight < THREAD.waiting && weightOf(asker) < THREAD.waitingOfAsker,
    add(asker: string, one: Waiting): void {
      weight += one.weight;
      const own = askers.get(asker);
      if (own) own.push(one);
      else askers.set(asker, [one]);
    },
    /** The asker whose turn it is goes to the end of the line afterwards. */
    next(): Waiting | undefined {
      const [first] = askers;
      if (!first) return undefined;
      const [asker, own] = first;
      const one = own.shift()!;
      weight -= one.weight;
      askers.delete(asker);
      if (own.length) askers.set(asker, own);
      return one;
    },
  };
}

/**
 * Everything is answered in one thread, and whoever makes it work for long makes everybody wait. So it notes how much of
 * its time goes to whom. Whoever takes little of it is answered at once, the others in turn between them: first those who
 * only have busy neighbours, then the busy ones. As long as nobody else asks for anything, nobody notices.
 *
 * `receive` reads what a request brings, once there is room for it.
 */
export function takeTurns(
  receive: (c: Context<Env>) => Promise<void>,
  now = () => performance.now(),
): MiddlewareHandler<Env> {
  const ofAsker = rateLimit({ now }, THREAD.asker);
  const ofNetwork = rateLimit({ now }, THREAD.network);
  const modest = createLine();
  const greedy = createLine();
  /** Who has come with which token. One that nobody has come with yet says nothing: anybody can make it up. */
  const players = new Map<string, string>();
  let isCalling = false;
  let calls = 0;

  /** Where the asker has to wait, if at all. */
  const lineFor = (asker: string, network: string) => {
    const isGreedy = ofAsker.isSpent(asker);
    if (!isGreedy && !ofNetwork.isSpent(network)) return undefined;
    const line = isGreedy ? greedy : modest;
    if (!line.hasRoom(asker)) throw crowded(1000, undefined, 503);
    return line;
  };

  const callNext = () => {
    calls++;
    // However many there are who take little, the busy ones get on too.
    const next = (calls % 4 === 0 ? greedy.next() : undefined) ?? modest.next() ?? greedy.next();
    isCalling = next !== undefined;
    // What has arrived meanwhile comes before the one after.
    if (next) setImmediate(callNext);
    next?.go();
  };

  const note = (c: Context<Env>, token: string, network: string, work: number) => {
    const player = c.get('playerId');
    ofAsker.spend(player ?? network, work);
    ofNetwork.spend(network, work);
    if (player === players.get(token)) return;
    players.delete(token);
    if (player) players.set(token, player);
    if (players.size > THREAD.players) players.delete(players.keys().next().value!);
  };

  return async (c, next) => {
    const network = networkOf(c);
    const token = c.req.header('Authorization') ?? '';
    const asker = players.get(token) ?? (c.get('isAwaited') ? `${network} awaited` : network);
    lineFor(asker, network);
    await receive(c);
    const line = lineFor(asker, network);
    if (line) {
      if (!isCalling) setImmediate(callNext);
      isCalling = true;
      const weight = 1 + Math.floor(Number(c.req.header('Content-Length') ?? 0) / SIZES.request);
      await new Promise<void>((go) => line.add(asker, { weight, go }));
      // Nobody waits for the answer any more.
      if (c.env?.outgoing?.destroyed) return c.body(null, 400);
    }
    // What a request has the thread do goes on until it waits for something outside, and only then comes the next tick.
    await null;
    const begun = now();
    process.nextTick(() => note(c, token, network, now() - begun));
    await next();
  };
}
