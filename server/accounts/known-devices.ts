import { createHash } from 'node:crypto';
import type { Context } from 'hono';
import type { Env } from '../core/http';
import { logError } from '../core/log';
import type { Services } from '../services';

const DAY = 24 * 60 * 60 * 1000;
const MOST_DEVICES = 20;

/** The page draws this number once for each installation and tells it to nobody but its server. */
export function installationOf({ req }: Context<Env>): string | undefined {
  const id = req.header('X-KV-Installation') ?? '';
  return /^[\w-]{16,100}$/.test(id) ? createHash('sha256').update(id).digest('hex') : undefined;
}

export interface KnownDevices {
  /** Notes that the account's owner is at the device behind the request: a password or a code has just proved it. */
  note(c: Context<Env>, playerId: string): void;
  /** The account is used: its device stays known. A new one becomes known by that only when there is no other yet. */
  noteUse(c: Context<Env>, playerId: string): void;
  isKnown(c: Context<Env>, playerId: string): boolean;
  /** Forgets every device of the account but the one behind the request. */
  keepOnly(c: Context<Env>, playerId: string): void;
}

/** Where each account has been used. What strangers try elsewhere never makes its owner wait there. */
export function knownDevices({ store, timers }: Pick<Services, 'store' | 'timers'>): KnownDevices {
  const sql = {
    usedAt: store
      .prepare('SELECT used_at FROM account_devices WHERE player_id = ? AND installation = ?')
      .pluck(),
    // The account may have been deleted while its password was worked out.
    note: store.prepare(`
      REPLACE INTO account_devices (player_id, installation, used_at)
      SELECT player_id, ?, ? FROM accounts WHERE player_id = ?`),
    forgetOldest: store.prepare(`
      DELETE FROM account_devices WHERE player_id = @playerId AND installation NOT IN (
        SELECT installation FROM account_devices WHERE player_id = @playerId
        ORDER BY used_at DESC LIMIT ${MOST_DEVICES})`),
    hasDevice: store.prepare('SELECT EXISTS (SELECT 1 FROM account_devices WHERE player_id = ?)').pluck(),
    keepOnly: store.prepare('DELETE FROM account_devices WHERE player_id = ? AND installation IS NOT ?'),
  };
  const usedAt = (c: Context<Env>, playerId: string) =>
    sql.usedAt.get(playerId, installationOf(c)) as number | undefined;
  const note = (c: Context<Env>, playerId: string) => {
    const installation = installationOf(c);
    if (!installation || (usedAt(c, playerId) ?? 0) + DAY > timers.now()) return;
    try {
      sql.note.run(installation, timers.now(), playerId);
      sql.forgetOldest.run({ playerId });
    } catch (error) {
      // A full disk, for one, keeps nobody out.
      logError('A device could not be noted', error);
    }
  };
  return {
    note,
    noteUse: (c, playerId) => {
      // Whoever has a token can invent devices, and each known one is trusted a little.
      if (usedAt(c, playerId) !== undefined || !sql.hasDevice.get(playerId)) note(c, playerId);
    },
    isKnown: (c, playerId) => usedAt(c, playerId) !== undefined,
    keepOnly: (c, playerId) => void sql.keepOnly.run(playerId, installationOf(c)),
  };
}
