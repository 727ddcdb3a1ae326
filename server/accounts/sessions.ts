import { randomBytes } from 'node:crypto';
import type { Context } from 'hono';
import { z } from 'zod';
import type { DeviceSession, Session } from '../../shared/protocol/session';
import type { Store } from '../core/database';
import { deviceOf } from '../core/device';
import { body, type Env, Refusal } from '../core/http';
import { NETWORK, SIZES } from '../core/limits';
import { networkLimit } from '../core/network';
import type { Timers } from '../core/timers';
import type { Services } from '../services';
import { createDoor, type Door } from './door';
import { createExchanges, type Exchanges } from './exchanges';
import { type Players, playerName, playerRecords } from './players';
import { type Accounts, accountRecords } from './records';
import { createTokens, type Tokens } from './tokens';

interface OpenSessions {
  /** Opens a session for the device behind the request. */
  open(c: Context<Env>, playerId: string): Session;
  /** A new token for a session. Guests get a recovery code as well, or keep the one that they have used. */
  grant(playerId: string, sessionId: string, recoveryToken?: string): Session;
  /** The devices on which the player is signed in, the latest first. */
  sessionsOf(playerId: string): DeviceSession[];
  /** Disconnects devices. Whose they are is for the caller to check. */
  revoke(sessionIds: string[]): void;
  /**
   * Ends all of a player's sessions and opens a new one for the device behind the request. `mayAskAgain` gives its page
   * a moment: with the former token it may still prepare to send the same request again, should the answer get lost.
   */
  replaceAll(c: Context<Env>, playerId: string, mayAskAgain?: boolean): Session;
  /** Calls the listener when sessions have ended. `replaced` is that of a page which has just got a new one. */
  onRevoke(listener: (sessionIds: string[], replaced?: string) => void): void;
}

export interface Sessions extends Door, Omit<OpenSessions, 'grant'>, Pick<Players, 'rename'> {
  accounts: Accounts;
  accountOf: Accounts['of'];
  /** A code that opens the guest's profile again, from the device behind the request or another one. */
  recoveryTokenFor(c: Context<Env>): string;
  deletePlayer(playerId: string): void;
  /** Calls the listener when a player is about to be deleted. */
  onDelete(listener: (playerId: string) => void): void;
}

const newId = () => randomBytes(16).toString('hex');

const newGuest = z.object({ name: playerName.default('Joueur') });
const renewal = z.object({ recoveryToken: z.string().min(1).max(150) });

/** Sessions of guests and accounts: how a player gets one, and what it opens. */
export function registerSessions(services: Pick<Services, 'api' | 'store' | 'timers' | 'mail'>): Sessions {
  const { api, store, timers } = services;
  const accounts = accountRecords(store);
  const players = playerRecords(store, accounts, timers);
  const tokens = createTokens(store, timers);
  const exchanges = createExchanges(store, timers);
  const door = createDoor(services, accounts, tokens, exchanges);
  const { grant, ...sessions } = openSessions(store, timers, accounts, tokens, exchanges);
  // A whole school may play behind one address.
  const limitGuests = networkLimit(timers, NETWORK.newGuests);
  const deleteListeners: ((playerId: string) => void)[] = [];

  api.post('/v1/session', async (c) => {
    const { name } = await body(c, newGuest);
    limitGuests(c);
    const id = newId();
    const session = store.transaction(() => {
      players.add(id, name);
      return sessions.open(c, id);
    })();
    return c.json(session);
  });

  // The reply may get lost on its way: the same recovery token renews again, so that nobody is locked out.
  api.post('/v1/session/renew', async (c) => {
    const { recoveryToken } = await body(c, renewal);
    const row = tokens.find(recoveryToken);
    if (!row) throw new Refusal(401, 'Ce code de récupération n’est plus valable.');
    if (row.kind === 'session') return c.json(grant(row.playerId, row.sessionId));
    tokens.extend(row);
    return c.json(grant(row.playerId, row.sessionId, recoveryToken));
  });

  // A new recovery code makes every earlier one worthless, and with it every other session of the player.
  api.post('/v1/profile/rotate', door.requirePlayer, (c) =>
    c.json(sessions.replaceAll(c, c.get('playerId'))),
  );

  return {
    ...door,
    ...sessions,
    accounts,
    accountOf: accounts.of,
    rename: players.rename,
    recoveryTokenFor: (c) => tokens.issue(c.get('sessionId'), 'recovery').token,
    deletePlayer: (id) => {
      const sessionIds = sessions.sessionsOf(id).map((session) => session.id);
      for (const listener of deleteListeners) listener(id);
      players.remove(id);
      sessions.revoke(sessionIds);
    },
    onDelete: (listener) => void deleteListeners.push(listener),
  };
}

function openSessions(
  store: Store,
  { now }: Pick<Timers, 'now'>,
  accounts: Accounts,
  tokens: Tokens,
  exchanges: Exchanges,
): OpenSessions {
  const add = store.prepare(`
    INSERT INTO sessions (id, player_id, platform, device, created_at, seen_at) VALUES (?, ?, ?, ?, ?, ?)`);
  const list = store.prepare(`
    SELECT id, platform, device, created_at AS createdAt, seen_at AS lastSeen, MAX(expires_at) AS expiresAt
    FROM sessions JOIN tokens ON session_id = id
    WHERE player_id = ? AND expires_at > ? GROUP BY id ORDER BY seen_at DESC, sessions.rowid DESC`);
  const remove = store.prepare('DELETE FROM sessions WHERE id = ?');
  const listeners: ((sessionIds: string[], replaced?: string) => void)[] = [];

  /** Guests get a recovery code to come back with; an account comes back with its password. */
  const grant: OpenSessions['grant'] = (playerId, sessionId, recoveryToken) => ({
    id: playerId,
    ...tokens.issue(sessionId, 'session'),
    ...(accounts.of(playerId)
      ? { account: true }
      : { recoveryToken: recoveryToken ?? tokens.issue(sessionId, 'recovery').token }),
  });
  const open = store.transaction((c: Context<Env>, playerId: string, id = newId()): Session => {
    tokens.forgetExpired();
    const { platform, name } = deviceOf(c);
    add.run(id, playerId, platform, name, now(), now());
    return grant(playerId, id);
  });
  const sessionsOf = (playerId: string) => list.all(playerId, now()) as DeviceSession[];
  const revoke = (ids: string[], replaced?: string) => {
    store.transaction(() => {
      for (const id of ids) remove.run(id);
    })();
    for (const listener of listeners) listener(ids, replaced);
  };

  return {
    open: (c, playerId) => {
      const session = open(c, playerId);
      const tooMany = sessionsOf(playerId).slice(SIZES.devices);
      if (tooMany.length) revoke(tooMany.map(({ id }) => id));
      return session;
    },
    grant,
    sessionsOf,
    revoke: (ids) => revoke(ids),
    replaceAll: (c, playerId, mayAskAgain) => {
      const former = sessionsOf(playerId).map(({ id }) => id);
      const successor = newId();
      const session = open(c, playerId, successor);
      if (mayAskAgain) exchanges.note(c, playerId, successor);
      revoke(former, mayAskAgain ? c.get('sessionId') : undefined);
      return session;
    },
    onRevoke: (listener) => void listeners.push(listener),
  };
}
