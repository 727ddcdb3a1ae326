import type { Context } from 'hono';
import type { Store } from '../core/database';
import type { Env } from '../core/http';
import type { Timers } from '../core/timers';
import { digest, tokenIn } from './tokens';

/** A page waits fifteen seconds for its new session, twice, and sees with the next sign of life that its stream is old. */
export const REPLACEMENT = 35_000;

/** A token that has been exchanged for a new session, in an answer that may have got lost. */
interface Exchanged {
  playerId: string;
  successor: string;
  expiresAt: number;
}

export interface Exchanges {
  /** Notes that the request's token is exchanged for a new session. */
  note(c: Context<Env>, playerId: string, successor: string): void;
  /** Who had the token a moment ago, unless the session that came after it has ended too. */
  formerHolder(token: string): string | undefined;
}

export function createExchanges(store: Store, { now }: Pick<Timers, 'now'>): Exchanges {
  const hasSession = store.prepare('SELECT 1 FROM sessions WHERE id = ?');
  const exchanged = new Map<string, Exchanged>();
  return {
    formerHolder: (token) => {
      const former = exchanged.get(digest(token));
      const isRecent = former && former.expiresAt > now() && hasSession.get(former.successor);
      return isRecent ? former.playerId : undefined;
    },
    note: (c, playerId, successor) => {
      for (const [key, { expiresAt }] of exchanged) if (expiresAt <= now()) exchanged.delete(key);
      exchanged.set(digest(tokenIn(c.req.header('Authorization'))!), {
        playerId,
        successor,
        expiresAt: now() + REPLACEMENT,
      });
    },
  };
}
