import { createHash, randomBytes } from 'node:crypto';
import type { Store } from '../core/database';
import { SIZES } from '../core/limits';
import type { Timers } from '../core/timers';

const DAY = 24 * 60 * 60_000;
/** A token ends when it has not been used for this long; a guest's recovery code lives as long as the guest. */
const LIFE = { session: 90 * DAY, recovery: 100 * 365 * DAY };

export interface Token {
  digest: string;
  sessionId: string;
  playerId: string;
  kind: 'session' | 'recovery';
  expiresAt: number;
  seenAt: number;
}

export interface Tokens {
  issue(sessionId: string, kind: Token['kind']): { token: string; expiresAt: number };
  /** What is known of the token, while it is valid. */
  find(token: string): Token | undefined;
  /** The token has been used, and holds for its whole life again. */
  extend(token: Token): void;
  /** Forgets the tokens that have ended, and the sessions that nothing opens any more. */
  forgetExpired(): void;
}

export const digest = (token: string) => createHash('sha256').update(token).digest('hex');
const secret = () => randomBytes(32).toString('base64url');

/** The token in a request's `Authorization` header. */
export const tokenIn = (authorization = ''): string | undefined =>
  /^Bearer (.{1,150})$/.exec(authorization)?.[1];

/** What opens a session. Only digests are stored: a stolen database opens none. */
export function createTokens(store: Store, { now }: Pick<Timers, 'now'>): Tokens {
  const sql = {
    add: store.prepare('INSERT INTO tokens (digest, session_id, kind, expires_at) VALUES (?, ?, ?, ?)'),
    forgetOldest: store.prepare(`
      DELETE FROM tokens WHERE session_id = @sessionId AND kind = @kind AND digest NOT IN (
        SELECT digest FROM tokens WHERE session_id = @sessionId AND kind = @kind
        ORDER BY expires_at DESC, rowid DESC LIMIT ${SIZES.tokens})`),
    find: store.prepare(`
      SELECT digest, session_id AS sessionId, player_id AS playerId, kind, expires_at AS expiresAt, seen_at AS seenAt
      FROM tokens JOIN sessions ON id = session_id WHERE digest = ?`),
    extend: store.prepare('UPDATE tokens SET expires_at = ? WHERE digest = ?'),
    forgetSessions: store.prepare(`
      DELETE FROM sessions WHERE id IN (SELECT session_id FROM tokens WHERE expires_at < $now)
      AND NOT EXISTS (SELECT 1 FROM tokens WHERE session_id = id AND expires_at >= $now)`),
    forgetTokens: store.prepare('DELETE FROM tokens WHERE expires_at < $now'),
  };
  return {
    issue: (sessionId, kind) => {
      const token = kind === 'recovery' ? `session.${secret()}` : secret();
      const expiresAt = now() + LIFE[kind];
      sql.add.run(digest(token), sessionId, kind, expiresAt);
      sql.forgetOldest.run({ sessionId, kind });
      return { token, expiresAt };
    },
    find: (token) => {
      const row = sql.find.get(digest(token)) as Token | undefined;
      return row && row.expiresAt > now() ? row : undefined;
    },
    extend: (token) => void sql.extend.run(now() + LIFE[token.kind], token.digest),
    forgetExpired: () => {
      sql.forgetSessions.run({ now: now() });
      sql.forgetTokens.run({ now: now() });
    },
  };
}
