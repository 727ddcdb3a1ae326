import type { Context, MiddlewareHandler } from 'hono';
import { crowded, type Env } from './http';
import { SIZES, THREAD } from './limits';
import { networkOf } from './network';
import { rateLimit } from './rate-limit';

/** How much of a burden each one has been lately; half of it is forgotten after a while. */
function createMeter(now: () => number) {
  /** The latest last. */
  const known = new Map<string, { used: number; at: number }>();
  const usedBy = (key: string) => {
    const { used, at } = known.get(key) ?? { used: 0, at: 0 };
    return used && used * 2 ** ((at - now()) / THREAD.halfForgotten);
  };
  return {
    usedBy,
    add(key: string, amount: number): void {
      const used = usedBy(key) + amount;
      known.delete(key);
      known.set(key, { used, at: now() });
      for (const [oldest, { at }] of known) {
        if (at + 20 * THREAD.halfForgotten > now() && known.size <= THREAD.players) break;
        known.delete(oldest);
      }
    },
  };
}

interface Waiting {
  weight: number;
  go: () => void;
}

/** Those who wait for their turn. It is always that of the one who has been the least burden. */
function createLine(usedBy: (asker: string) => number) {
  const askers = new Map<string, { used: number; own: Waiting[] }>();
  let weight = 0;
  const weightOf = (asker: string) => askers.get(asker)?.own.reduce((sum, one) => sum + one.weight, 0) ?? 0;
  return {
    hasRoom: (asker: string, most: number) => weight < THREAD.waiting && weightOf(asker) < most,
    add(asker: string, one: Waiting): void {
      weight += one.weight;
      const known = askers.get(asker);
      if (known) known.own.push(one);
      else askers.set(asker, { used: usedBy(asker), own: [one] });
    },
    next(): Waiting | undefined {
      let first = '';
      let least = Infinity;
      for (const [asker, { used }] of askers) {
        if (used >= least) continue;
        first = asker;
        least = used;
      }
      const own = askers.get(first)?.own;
      const one = own?.shift();
      askers.delete(first);
      // What it uses now is known once the others have been looked at.
      if (own?.length) askers.set(first, { used: usedBy(first), own });
      weight -= one?.weight ?? 0;
      return one;
    },
  };
}

/** Whatever a request has the thread do goes on in microtasks until it waits for something outside; ticks come after them. */
const whenDone = (task: () => void) => queueMicrotask(() => process.nextTick(task));

/**
 * Everything is answered in one thread, and whoever makes it work for long makes everybody wait. So it notes how much of
 * its time goes to whom. As long as a network takes little of it, all in it are answered at once. The others come in turn
 * between them, those first who have been the least burden. While nobody else asks for anything, nobody notices.
 *
 * `receive` reads what a request brings, once there is room for it.
 */
export function takeTurns(
  receive: (c: Context<Env>) => Promise<void>,
  now = () => performance.now(),
): MiddlewareHandler<Env> {
  const meter = createMeter(now);
  const ofNetwork = rateLimit({ now }, THREAD.network);
  const line = createLine(meter.usedBy);
  /** Who has come with which token. One that nobody has come with yet says nothing: anybody can make it up. */
  const players = new Map<string, string>();
  let isCalling = false;

  /** Lets those who wait go on, one after the other, and looks now and then at what has arrived meanwhile. */
  const callNext = (since = now()) => {
    const next = line.next();
    isCalling = next !== undefined;
    if (!next) return;
    next.go();
    whenDone(() => (now() - since < THREAD.stretch ? callNext(since) : setImmediate(callNext)));
  };

  const note = (c: Context<Env>, token: string, asker: string, network: string, work: number) => {
    const player = c.get('playerId');
    // The longer a request takes, the more others come to wait for it, and the longer: that grows with the square. Now
    // and then the whole program has to wait, though, and that is nobody's fault.
    const burden = Math.min(work, THREAD.longest) ** 2;
    meter.add(player ?? asker, player ? burden : burden / THREAD.newcomers);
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
    const hasToWait = () => {
      if (!ofNetwork.isSpent(network)) return false;
      if (mayRefuse && !line.hasRoom(asker, most)) throw crowded(1000, undefined, 503);
      return true;
    };
    hasToWait();
    await receive(c);
    if (hasToWait()) {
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
