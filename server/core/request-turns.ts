import type { Context, MiddlewareHandler } from 'hono';
import { crowded, type Env } from './http';
import { SIZES, THREAD } from './limits';
import { networkOf } from './network';
import { type Turns, whenDone } from './turns';

/** Has each request wait for its turn. `receive` reads what it brings, and tells how many bytes that are. */
export function takeTurns(
  { isBusy, wait, measure }: Turns,
  holderOf: (c: Context<Env>) => string | undefined,
  receive: (c: Context<Env>) => Promise<number>,
): MiddlewareHandler<Env> {
  const askerOf = (c: Context<Env>, network: string, player: string | undefined) => {
    if (player) return { id: player, network };
    // A page asks for its files once, and would stay empty without them: whoever wants other things waits elsewhere.
    const kind = c.req.path.startsWith('/v1/') ? (c.get('isAwaited') ? 'awaited' : 'new') : 'files';
    return { id: `${network} ${kind}`, network, people: THREAD.newcomers };
  };

  return async (c, next) => {
    const size = await receive(c);
    const network = networkOf(c);
    if (isBusy(network)) {
      const weight = 1 + Math.floor(size / SIZES.request);
      await new Promise<void>((go, refuse) => {
        const turnAway = () => refuse(crowded(1000, undefined, 503));
        wait(askerOf(c, network, holderOf(c)), { weight, go, turnAway });
      });
      // Nobody waits for the answer any more.
      if (c.env?.outgoing?.destroyed) return c.body(null, 400);
    }
    const charge = measure();
    whenDone(() => charge(askerOf(c, network, c.get('playerId')), THREAD.request));
    await next();
  };
}
