import type { MiddlewareHandler } from 'hono';
import { type Env, Refusal } from './http';
import { networkOf } from './network';

/** A page comes a little after its time, so that not all come at once, and over a slow line. */
const GRACE = 10_000;
/** Whoever brings ever new names pushes out the oldest ones, and fills no memory. */
const MOST_AWAITED = 100_000;

/**
 * In a crowd pages are asked to come again in a moment. Those that do are told from all the others, and have a share of
 * their own in what their network may ask for: somebody who knocks without pause, under ever new names, never takes it
 * from them.
 */
export function awaitReturns(now = Date.now): MiddlewareHandler<Env> {
  /** From when on each one is awaited, the earliest first. */
  const awaited = new Map<string, number>();
  return async (c, next) => {
    const name = `${networkOf(c)} ${c.req.header('X-KV-Installation')?.slice(0, 100)}`;
    const at = awaited.get(name);
    if (at !== undefined && at <= now()) {
      awaited.delete(name);
      c.set('isAwaited', at + GRACE > now());
    }
    await next();
    if (!(c.error instanceof Refusal) || c.error.details.code !== 'crowded' || awaited.has(name)) return;
    awaited.set(name, now() + 1000 * (c.error.details.retryAfterSeconds as number));
    for (const [oldest, at] of awaited) {
      if (at + GRACE > now() && awaited.size <= MOST_AWAITED) break;
      awaited.delete(oldest);
    }
  };
}
