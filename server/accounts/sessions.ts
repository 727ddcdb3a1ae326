import { createHash, randomBytes } from 'node:crypto';
import type { Context, MiddlewareHandler } from 'hono';
import { z } from 'zod';
import { cleanPlayerName } from '../../shared/player-name';
import type { DeviceSession, Session } from '../../shared/protocol/session';
import { deviceOf } from '../core/device';
import { body, type Env, Refusal } from '../core/http';
import { logError } from '../core/log';
import { networkLimit } from '../core/network';
import type { Services } from '../services';
import { type Accounts, accountRecords, nameKey } from './records';

const MINUTE = 60_000;
const DAY = 24 * 60 * MINUTE;
/** A session ends when it has not been used for this long. */
const SESSION_LIFE = 90 * DAY;
const RECOVERY_LIFE = 400 * DAY;

/** A page waits fifteen seconds for its new session, twice, and sees with the next sign of life that its stream is old. */
export const REPLACEMENT = 35_000;

interface Token {
  digest: string;
  sessionId: string;
  playerId: string;
  kind: 'session' | 'recovery';
  expiresAt: number;
  seenAt: number;
}

/** A token that has been exchanged for another one, in an answer that may have got lost. */
interface Exchanged extends Pick<Token, 'playerId' | 'sessionId' | 'expiresAt'> {
  /** The one request that may come again. */
  request: string;
  /** The session that has come of it. */
  successor: string;
}

const digest = (token: string) => createHash('sha256').update(token).digest('hex');
const newId = () => randomBytes(16).toString('hex');
const secret = () => randomBytes(32).toString('base64url');

const tokenIn = ({ req }: Context) => /^Bearer (.{1,150})$/.exec(req.header('Authorization') ?? '')?.[1];

/** Tells a request that comes again from any other one. */
export const markOf = async ({ req }: Context): Promise<string> =>
  digest([req.method, req.path, await req.text()].join('\n'));

export const sessionOver = () => new Refusal(401, 'Votre session a expiré. Reconnectez-vous.');

export const playerName = z.string().transform((name) => cleanPlayerName(name) || 'Joueur');

export interface Sessions {
  /** The player behind a request that may also come from nobody. */
  playerOf(c: Context<Env>): string | undefined;
  requirePlayer: MiddlewareHandler<Env>;
  /**
   * Turns an account away that has not confirmed its address yet, as long as this server can send the code for
   * that. It stands behind `requirePlayer`. Guests pass.
   */
  requireConfirmed: MiddlewareHandler<Env>;
  accounts: Accounts;
  accountOf: Accounts['of'];
  /** Opens a session for the device behind the request. */
  open(c: Context<Env>, playerId: string): Session;
  /** A code that opens the guest's profile again, from the device behind the request or another one. */
  recoveryTokenFor(c: Context<Env>): string;
  /** The devices on which the player is signed in, the latest first. */
  sessionsOf(playerId: string): DeviceSession[];
  /** Disconnects devices. Whose they are is for the caller to check. */
  revoke(sessionIds: string[]): void;
  /**
   * Ends all of a player's sessions and opens a new one for the device behind the request. With its `mark` the same
   * request may come again, should the answer get lost; for nothing else the former token is good any more.
   */
  replaceAll(c: Context<Env>, playerId: string, mark?: string): Session;
  /** Calls the listener when sessions have ended. `replaced` is that of a page which has just got a new one. */
  onRevoke(listener: (sessionIds: string[], replaced?: string) => void): void;
  deletePlayer(playerId: string): void;
  /** Calls the listener when a player is about to be deleted. */
  onDelete(listener: (playerId: string) => void): void;
  /** Gives the player the name, unless another account owns it. Returns the name that the player bears now. */
  rename(playerId: string, name: string): string;
}

/** Sessions of guests and accounts. Tokens are stored as digests only: a stolen database opens no session. */
export function registerSessions({
  api,
  store,
  timers,
  mail,
}: Pick<Services, 'api' | 'store' | 'timers' | 'mail'>): Sessions {
  const { now } = timers;
  const sql = {
    addPlayer: store.prepare('INSERT INTO players (id, name, name_key, created_at) VALUES (?, ?, ?, ?)'),
    name: store.prepare('SELECT name FROM players WHERE id = ?').pluck(),
    rename: store.prepare('UPDATE players SET name = ?, name_key = ? WHERE id = ?'),
    deletePlayer: store.prepare('DELETE FROM players WHERE id = ?'),
    addSession: store.prepare(`
      INSERT INTO sessions (id, player_id, platform, device, created_at, seen_at) VALUES (?, ?, ?, ?, ?, ?)`),
    sessions: store.prepare(`
      SELECT id, platform, device, created_at AS createdAt, seen_at AS lastSeen, MAX(expires_at) AS expiresAt
      FROM sessions JOIN tokens ON session_id = id
      WHERE player_id = ? AND expires_at > ? GROUP BY id ORDER BY seen_at DESC`),
    noteSeen: store.prepare('UPDATE sessions SET seen_at = ? WHERE id = ?'),
    deleteSession: store.prepare('DELETE FROM sessions WHERE id = ?'),
    addToken: store.prepare('INSERT INTO tokens (digest, session_id, kind, expires_at) VALUES (?, ?, ?, ?)'),
    token: store.prepare(`
      SELECT digest, session_id AS sessionId, player_id AS playerId, kind, expires_at AS expiresAt, seen_at AS seenAt
      FROM tokens JOIN sessions ON id = session_id WHERE digest = ?`),
    hasSession: store.prepare('SELECT 1 FROM sessions WHERE id = ?'),
    extend: store.prepare('UPDATE tokens SET expires_at = ? WHERE digest = ?'),
    deleteExpired: [
      store.prepare(`
        DELETE FROM sessions WHERE id IN (SELECT session_id FROM tokens WHERE expires_at < $now)
        AND NOT EXISTS (SELECT 1 FROM tokens WHERE session_id = id AND expires_at >= $now)`),
      store.prepare('DELETE FROM tokens WHERE expires_at < $now'),
    ],
  };
  const accounts = accountRecords(store);
  // A whole school may play behind one address.
  const limitGuests = networkLimit(timers, 500, 60 * MINUTE);
  const deleteListeners: ((playerId: string) => void)[] = [];
  const revokeListeners: ((sessionIds: string[], replaced?: string) => void)[] = [];

  const exchanged = new Map<string, Exchanged>();

  const holder = (token: string): Token | undefined => {
    const row = sql.token.get(digest(token)) as Token | undefined;
    return row && row.expiresAt > now() ? row : undefined;
  };

  /** Whoever sends the same request again, unless the session that came of it has ended too. */
  const repeater = async (c: Context<Env>, token: string): Promise<Exchanged | undefined> => {
    const former = exchanged.get(digest(token));
    if (!former || former.expiresAt <= now() || former.request !== (await markOf(c))) return undefined;
    return sql.hasSession.get(former.successor) ? former : undefined;
  };

  const issue = (sessionId: string, kind: 'session' | 'recovery') => {
    const token = kind === 'recovery' ? `session.${secret()}` : secret();
    const expiresAt = now() + (kind === 'recovery' ? RECOVERY_LIFE : SESSION_LIFE);
    sql.addToken.run(digest(token), sessionId, kind, expiresAt);
    return { token, expiresAt };
  };

  /** Guests get a recovery code to come back with; an account comes back with its password. */
  const grant = (playerId: string, sessionId: string, recoveryToken?: string): Session => ({
    id: playerId,
    ...issue(sessionId, 'session'),
    ...(accounts.of(playerId)
      ? { account: true }
      : { recoveryToken: recoveryToken ?? issue(sessionId, 'recovery').token }),
  });

  const open = store.transaction((c: Context<Env>, playerId: string, id = newId()): Session => {
    for (const statement of sql.deleteExpired) statement.run({ now: now() });
    const { platform, name } = deviceOf(c);
    sql.addSession.run(id, playerId, platform, name, now(), now());
    return grant(playerId, id);
  });

  const sessionsOf = (playerId: string) => sql.sessions.all(playerId, now()) as DeviceSession[];

  const revoke = (ids: string[], replaced?: string) => {
    store.transaction(() => {
      for (const id of ids) sql.deleteSession.run(id);
    })();
    for (const listener of revokeListeners) listener(ids, replaced);
  };

  const replaceAll = (c: Context<Env>, playerId: string, mark?: string) => {
    const former = sessionsOf(playerId).map(({ id }) => id);
    const successor = newId();
    const session = open(c, playerId, successor);
    for (const [key, { expiresAt }] of exchanged) if (expiresAt <= now()) exchanged.delete(key);
    const sessionId = c.get('sessionId');
    if (mark) {
      const expiresAt = now() + REPLACEMENT;
      exchanged.set(digest(tokenIn(c)!), { playerId, sessionId, expiresAt, request: mark, successor });
    }
    revoke(former, mark && sessionId);
    return session;
  };

  const requirePlayer: MiddlewareHandler<Env> = async (c, next) => {
    const token = tokenIn(c);
    const row = token ? holder(token) : undefined;
    const asking = row ?? (token && (await repeater(c, token)));
    if (!asking || row?.kind === 'recovery') throw sessionOver();
    if (row && now() - row.seenAt >= MINUTE) {
      try {
        sql.noteSeen.run(now(), row.sessionId);
        sql.extend.run(now() + SESSION_LIFE, row.digest);
      } catch (error) {
        // A full disk, for one, keeps nobody from reading.
        logError('A sign of life could not be noted', error);
      }
    }
    c.set('playerId', asking.playerId);
    c.set('sessionId', asking.sessionId);
    await next();
  };

  const requireConfirmed: MiddlewareHandler<Env> = async (c, next) => {
    if (mail && accounts.of(c.get('playerId'))?.emailVerified === false)
      throw new Refusal(403, 'Confirmez d’abord votre adresse e-mail depuis Mon compte.');
    await next();
  };

  const deletePlayer = (id: string) => {
    const sessionIds = sessionsOf(id).map((session) => session.id);
    for (const listener of deleteListeners) listener(id);
    sql.deletePlayer.run(id);
    for (const listener of revokeListeners) listener(sessionIds);
  };

  api.post('/v1/session', async (c) => {
    const { name } = await body(c, z.object({ name: playerName.default('Joueur') }));
    limitGuests(c);
    const id = newId();
    const session = store.transaction(() => {
      sql.addPlayer.run(id, name, nameKey(name), now());
      return open(c, id);
    })();
    return c.json(session);
  });

  // The reply may get lost on its way: the same recovery token renews again, so that nobody is locked out.
  api.post('/v1/session/renew', async (c) => {
    const { recoveryToken } = await body(c, z.object({ recoveryToken: z.string().min(1).max(150) }));
    const row = holder(recoveryToken);
    if (!row) throw new Refusal(401, 'Ce code de récupération n’est plus valable.');
    if (row.kind === 'session') return c.json(grant(row.playerId, row.sessionId));
    sql.extend.run(now() + RECOVERY_LIFE, row.digest);
    return c.json(grant(row.playerId, row.sessionId, recoveryToken));
  });

  // A new recovery code makes every earlier one worthless, and with it every other session of the player.
  api.post('/v1/profile/rotate', requirePlayer, (c) => c.json(replaceAll(c, c.get('playerId'))));

  return {
    playerOf: (c) => {
      const row = holder(tokenIn(c) ?? '');
      return row?.kind === 'recovery' ? undefined : row?.playerId;
    },
    requirePlayer,
    requireConfirmed,
    accounts,
    accountOf: accounts.of,
    open,
    recoveryTokenFor: (c) => issue(c.get('sessionId'), 'recovery').token,
    sessionsOf,
    revoke: (ids) => revoke(ids),
    replaceAll,
    onRevoke: (listener) => void revokeListeners.push(listener),
    deletePlayer,
    onDelete: (listener) => void deleteListeners.push(listener),
    rename: (playerId, name) => {
      if (accounts.of(playerId)) {
        if (!accounts.isNameFree(name, playerId)) return sql.name.get(playerId) as string;
        accounts.rename(playerId, name);
      }
      sql.rename.run(name, nameKey(name), playerId);
      return name;
    },
  };
}
