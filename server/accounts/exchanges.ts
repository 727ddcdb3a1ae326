import type { Context } from 'hono';
import type { Store } from '../core/database';
import type { Env } from '../core/http';
import type { Timers } from '../core/timers';
import { digest, type Token, tokenIn } from './tokens';

/** A page waits fifteen seconds for its new session, twice, and sees with the next sign of life that its stream is old. */
export const REPLACEMENT = 35_000;

/** A token that has been exchanged for another one, in an answer that may have got lost. */
interface Exchanged extends Pick<Token, 'playerId' | 'sessionId' | 'expiresAt'> {
  /** The one request that may come again. */
  request: string;
  /** The session that has come of it. */
  successor: string;
}

export interface Exchanges {
  /** Notes that the request's token is exchanged for a new session. */
  note(c: Context<Env>, playerId: string, mark: string, successor: string): void;
  /** Whoever sends the same request again, unless the session that came of it has ended too. */
  repeater(c: Context<Env>, token: string): Promise<Exchanged | undefined>;
}

/** Tells a request that comes again from any other one. */
export const markOf = async ({ req }: Context): Promise<string> =>
  digest([req.method, req.path, await req.text()].join('\n'));

export function createExchanges(store: Store, { now }: Pick<Timers, 'now'>): Exchanges {
  const hasSession = store.prepare('SELECT 1 FROM sessions WHERE id = ?');
  const exchanged = new Map<string, Exchanged>();
  return {
    note: (c, playerId, request, successor) => {
      for (const [key, { expiresAt }] of exchanged) if (expiresAt <= now()) exchanged.delete(key);
      const [sessionId, expiresAt] = [c.get('sessionId'), now() + REPLACEMENT];
      exchanged.set(digest(tokenIn(c)!), { playerId, sessionId, expiresAt, request, successor });
    },
    repeater: async (c, token) => {
      const former = exchanged.get(digest(token));
      if (!former || former.expiresAt <= now() || former.request !== (await markOf(c))) return undefined;
      return hasSession.get(former.successor) ? former : undefined;
    },
  };
}
