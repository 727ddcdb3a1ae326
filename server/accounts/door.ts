import type { Context, MiddlewareHandler } from 'hono';
import { type Env, type HolderOf, Refusal, sessionOver } from '../core/http';
import { PLAYER } from '../core/limits';
import { logError } from '../core/log';
import { playerLimit } from '../core/rate-limit';
import type { Services } from '../services';
import type { Exchanges } from './exchanges';
import type { Accounts } from './records';
import { type Token, type Tokens, tokenIn } from './tokens';

const MINUTE = 60_000;

/** What stands before the endpoints that are not for everybody. */
export interface Door {
  holderOf: HolderOf;
  /** The player behind a question that anybody may ask. */
  playerOf(c: Context<Env>): string | undefined;
  requirePlayer: MiddlewareHandler<Env>;
  /**
   * Turns an account away that has not confirmed its address yet, as long as this server can send the code for
   * that. It stands behind `requirePlayer`. Guests pass.
   */
  requireConfirmed: MiddlewareHandler<Env>;
}

export function createDoor(
  { store, timers, mail }: Pick<Services, 'store' | 'timers' | 'mail'>,
  accounts: Accounts,
  tokens: Tokens,
  exchanges: Exchanges,
): Door {
  const limitRequests = playerLimit(timers, PLAYER.requests);
  const noteSeen = store.prepare('UPDATE sessions SET seen_at = ? WHERE id = ?');
  const sessionOf = (authorization: string | undefined): Token | undefined => {
    const token = tokenIn(authorization);
    const row = token ? tokens.find(token) : undefined;
    return row?.kind === 'session' ? row : undefined;
  };
  const holderOf: HolderOf = (authorization) => sessionOf(authorization)?.playerId;
  return {
    holderOf,
    playerOf: ({ req }) => {
      const authorization = req.header('Authorization');
      return holderOf(authorization) ?? exchanges.formerHolder(tokenIn(authorization) ?? '');
    },
    requirePlayer: async (c, next) => {
      const row = sessionOf(c.req.header('Authorization'));
      if (!row) throw sessionOver();
      if (timers.now() - row.seenAt >= MINUTE) {
        try {
          noteSeen.run(timers.now(), row.sessionId);
          tokens.extend(row);
        } catch (error) {
          // A full disk, for one, keeps nobody from reading.
          logError('A sign of life could not be noted', error);
        }
      }
      c.set('playerId', row.playerId);
      c.set('sessionId', row.sessionId);
      limitRequests(c);
      await next();
    },
    requireConfirmed: async (c, next) => {
      if (mail && accounts.of(c.get('playerId'))?.emailVerified === false)
        throw new Refusal(403, 'Confirmez d’abord votre adresse e-mail depuis Mon compte.');
      await next();
    },
  };
}
