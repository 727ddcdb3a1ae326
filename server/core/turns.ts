import type { Context, MiddlewareHandler } from 'hono';
import { crowded, type Env } from './http';
import { SIZES, THREAD } from './limits';
import { networkOf } from './network';
import { rateLimit } from './rate-limit';

interface Waiting {
  weight: number;
  go: () => void;
}

/** Whatever a request has the thread do goes on in microtasks until it waits for something outside; ticks come after them. */
const whenDone = (task: () => void) => queueMicrotask(() => process.nextTick(task));

/** Those who wait for their turn, asker by asker. */
function createLine() {
  const askers = new Map<string, Waiting[]>();
  let weight = 0;
  const weightOf = (asker: string) => askers.get(asker)?.reduce((sum, one) => sum + one.weight, 0) ?? 0;
  return {
    hasRoom: (asker: string, most: number) => weight < THREAD.waiting && weightOf(asker) < most,
    add(asker: string, one: Waiting): void {
      weight += one.weight;
      const own = askers.get(asker);
      if (own) own.push(one);
      else askers.set(asker, [one]);
    },
    /** The asker whose turn it is goes to the end of the line afterwards. */
    next(): (() => void) | undefined {
      const [first] = askers;
      if (!first) return undefined;
      const [asker, own] = first;
      const one = own.shift()!;
      weight -= one.weight;
      askers.delete(asker);
      if (own.length) askers.set(asker, own);
      return one.go;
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

  /** Lets those who wait go on, one after the other, and looks now and then at what has arrived meanwhile. */
  const callNext = (since = now()) => {
    calls++;
    // However many there are who take little, the busy ones get on too.
    const go = (calls % 4 === 0 ? greedy.next() : undefined) ?? modest.next() ?? greedy.next();
    isCalling = go !== undefined;
    if (!go) return;
    go();
    whenDone(() => (now() - since < THREAD.stretch ? callNext(since) : setImmediate(callNext)));
  };

  const note = (c: Context<Env>, token: string, asker: string, network: string, work: number) => {
    const player = c.get('playerId');
    ofAsker.spend(player ?? asker, work);
    ofNetwork.spend(network, work);
    if (player === players.get(token)) return;
    players.delete(token);
    if (player) players.set(token, player);
    if (players.size > THREAD.players) players.delete(players.keys().next().value!);
  };

  return async (c, next) => {
    const network = networkOf(c);
    const token = c.req.header('Authorization') ?? '';
    const player = players.get(token);
    const asker = player ?? (c.get('isAwaited') ? `${network} awaited` : network);
    const most = player ? THREAD.waitingOfPlayer : THREAD.waitingOfNewcomers;
    // A page asks for its own files once, and would stay empty without them.
    const mayRefuse = c.req.path.startsWith('/v1/');
    /** Where the asker has to wait, if at all. */
    const findLine = () => {
      const isGreedy = ofAsker.isSpent(asker);
      if (!isGreedy && !ofNetwork.isSpent(network)) return undefined;
      const line = isGreedy ? greedy : modest;
      if (mayRefuse && !line.hasRoom(asker, most)) throw crowded(1000, undefined, 503);
      return line;
    };
    findLine();
    await receive(c);
    const line = findLine();
    if (line) {
      if (!isCalling) setImmediate(callNext);
      isCalling = true;
      const weight = 1 + Math.floor(Number(c.req.header('Content-Length') ?? 0) / SIZES.request);
      await new Promise<void>((go) => line.add(asker, { weight, go }));
      // Nobody waits for the answer any more.
      if (c.env?.outgoing?.destroyed) return c.body(null, 400);
    }
    const begun = now();
    whenDone(() => note(c, token, asker, network, now() - begun));
    await next();
  };
}
