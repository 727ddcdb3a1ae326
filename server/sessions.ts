import { createHash, randomBytes } from 'node:crypto';
import type { MiddlewareHandler } from 'hono';
import { z } from 'zod';
import { cleanPlayerName } from '../shared/player-name';
import type { Me, Session } from '../shared/protocol/session';
import type { Store } from './database';
import { type Api, body, type Env, Refusal } from './http';
import type { Timers } from './timers';

const DAY = 24 * 60 * 60 * 1000;
const SESSION_LIFE = 30 * DAY;
const RECOVERY_LIFE = 400 * DAY;

const digest = (token: string) => createHash('sha256').update(token).digest('hex');
const secret = () => randomBytes(32).toString('base64url');

export const playerName = z.string().transform((name) => cleanPlayerName(name) || 'Joueur');

const DELETE_WORD = 'SUPPRIMER';

export interface Sessions {
  /** The player whose session token this is, while it is valid. */
  playerOf(token: string): string | undefined;
  requirePlayer: MiddlewareHandler<Env>;
  /** Calls the listener when a player is about to be deleted. */
  onDelete(listener: (playerId: string) => void): void;
  /** Calls the listener when none of a player's earlier tokens is worth anything any more. */
  onRotate(listener: (playerId: string) => void): void;
}

/** Guest sessions. Tokens are stored as digests only: a stolen database opens no session. */
export function registerSessions(api: Api, store: Store, { now }: Pick<Timers, 'now'>): Sessions {
  const sql = {
    addPlayer: store.prepare('INSERT INTO players (id, name, created_at) VALUES (?, ?, ?)'),
    name: store.prepare('SELECT name FROM players WHERE id = ?').pluck(),
    deletePlayer: store.prepare('DELETE FROM players WHERE id = ?'),
    addToken: store.prepare('INSERT INTO tokens (digest, player_id, kind, expires_at) VALUES (?, ?, ?, ?)'),
    token: store.prepare('SELECT player_id, kind, expires_at FROM tokens WHERE digest = ?'),
    extend: store.prepare('UPDATE tokens SET expires_at = ? WHERE digest = ?'),
    deleteTokens: store.prepare('DELETE FROM tokens WHERE player_id = ?'),
    deleteExpired: store.prepare('DELETE FROM tokens WHERE expires_at < ?'),
  };
  const deleteListeners: ((playerId: string) => void)[] = [];
  const rotateListeners: ((playerId: string) => void)[] = [];

  const holder = (token: string) => {
    const row = sql.token.get(digest(token)) as
      | { player_id: string; kind: 'session' | 'recovery'; expires_at: number }
      | undefined;
    return row && row.expires_at > now() ? row : undefined;
  };

  const issue = (playerId: string, kind: 'session' | 'recovery') => {
    const token = kind === 'recovery' ? `session.${secret()}` : secret();
    const expiresAt = now() + (kind === 'recovery' ? RECOVERY_LIFE : SESSION_LIFE);
    sql.addToken.run(digest(token), playerId, kind, expiresAt);
    return { token, expiresAt };
  };

  const open = (playerId: string, recoveryToken = issue(playerId, 'recovery').token): Session => ({
    id: playerId,
    ...issue(playerId, 'session'),
    recoveryToken,
  });

  const requirePlayer: MiddlewareHandler<Env> = async (c, next) => {
    const token = /^Bearer (.{1,150})$/.exec(c.req.header('Authorization') ?? '')?.[1];
    const row = token ? holder(token) : undefined;
    if (!token || row?.kind !== 'session')
      throw new Refusal(401, 'Votre session a expiré. Reconnectez-vous.');
    c.set('playerId', row.player_id);
    c.set('token', token);
    await next();
  };

  api.post('/v1/session', async (c) => {
    const { name } = await body(c, z.object({ name: playerName.default('Joueur') }));
    const id = randomBytes(16).toString('hex');
    const session = store.transaction(() => {
      sql.deleteExpired.run(now());
      sql.addPlayer.run(id, name, now());
      return open(id);
    })();
    return c.json(session);
  });

  // The reply may get lost on its way: the same recovery token renews again, so that nobody is locked out.
  api.post('/v1/session/renew', async (c) => {
    const { recoveryToken } = await body(c, z.object({ recoveryToken: z.string().min(1).max(150) }));
    const row = holder(recoveryToken);
    if (!row) throw new Refusal(401, 'Ce code de récupération n’est plus valable.');
    if (row.kind === 'session') return c.json(open(row.player_id));
    sql.extend.run(now() + RECOVERY_LIFE, digest(recoveryToken));
    return c.json(open(row.player_id, recoveryToken));
  });

  api.get('/v1/me', requirePlayer, (c) => {
    const id = c.get('playerId');
    // Nothing can be bought on this server, so everybody may play with as many packs as a table takes.
    const me: Me = { id, name: sql.name.get(id) as string, entitlements: [], deckCount: 8 };
    if (c.req.query('sessionRecovery') === '1') me.recoveryToken = issue(id, 'recovery').token;
    return c.json(me);
  });

  // A new recovery code makes every earlier one worthless, and with it every other session of the player.
  api.post('/v1/profile/rotate', requirePlayer, (c) => {
    const id = c.get('playerId');
    const session = store.transaction(() => {
      sql.deleteTokens.run(id);
      return open(id);
    })();
    for (const listener of rotateListeners) listener(id);
    return c.json(session);
  });

  api.post('/v1/profile/delete', requirePlayer, async (c) => {
    const { confirm } = await body(c, z.object({ confirm: z.string().default('') }));
    if (confirm !== DELETE_WORD) throw new Refusal(400, `Saisissez ${DELETE_WORD} pour confirmer.`);
    const id = c.get('playerId');
    for (const listener of deleteListeners) listener(id);
    sql.deletePlayer.run(id);
    return c.json({ deleted: true });
  });

  return {
    playerOf: (token) => {
      const row = holder(token);
      return row?.kind === 'session' ? row.player_id : undefined;
    },
    requirePlayer,
    onDelete: (listener) => void deleteListeners.push(listener),
    onRotate: (listener) => void rotateListeners.push(listener),
  };
}
