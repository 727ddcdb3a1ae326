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
  /** Who had the token a moment ago, unless the session that came after it has ended too. */
  formerHolder(token: string): Exchanged | undefined;
  /** The same, for whoever sends the same request again. */
  repeater(c: Context<Env>, token: string): Promise<Exchanged | undefined>;
}

/** Tells a request that comes again from any other one. */
export const markOf = async ({ req }: Context): Promise<string> =>
  digest([req.method, req.path, await req.text()].join('\n'));

export function createExchanges(store: Store, { now }: Pick<Timers, 'now'>): Exchanges {
  const hasSession = store.prepare('SELECT 1 FROM sessions WHERE id = ?');
  const exchanged = new Map<string, Exchanged>();
  const formerHolder = (token: string) => {
    const former = exchanged.get(digest(token));
    return former && former.expiresAt > now() && hasSession.get(former.successor) ? former : undefined;
  };
  return {
    formerHolder,
    note: (c, playerId, request, successor) => {
      for (const [key, { expiresAt }] of exchanged) if (expiresAt <= now()) exchanged.delete(key);
      const [sessionId, expiresAt] = [c.get('sessionId'), now() + REPLACEMENT];
      exchanged.set(digest(tokenIn(c)!), { playerId, sessionId, expiresAt, request, successor });
    },
    repeater: async (c, token) => {
      const former = formerHolder(token);
      return former && former.request === (await markOf(c)) ? former : undefined;
    },
  };
}
