import { createHash, randomBytes } from 'node:crypto';
import { z } from 'zod';
import type { Store } from '../core/database';
import { Refusal } from '../core/http';
import { isPushService, type Subscription } from './push';

/** In this time the next player signs in there, or nobody is told anything by it any more. */
const KEPT_FOR_NOBODY = 60 * 60_000;

/** What a device takes on the disk beside its names: digests, times, and its places in the indexes. */
const ROW = 500;
/** A session belongs to one device, or to a few with the same recovery code: ten browsers that are told announcements. */
const MOST_BYTES = 6000;

const digest = (token: string) => createHash('sha256').update(token).digest('hex');

const flags = z.object({ blocked: z.boolean(), system: z.boolean() });
export const stateInput = flags.extend({ clear: z.boolean().default(false) });

const subscription = z.object({
  endpoint: z.string().max(1000),
  keys: z.object({ p256dh: z.string().max(200), auth: z.string().max(100) }),
});
export const registration = flags.extend({
  installId: z.string().min(16).max(100),
  token: z.string().optional(),
  subscription: subscription.nullish(),
});

type Registration = z.output<typeof registration>;

export const credentials = z.object({ deviceId: z.string(), token: z.string() });

/** An installation of the game that may be told announcements. */
export interface Device {
  id: string;
  /** Whoever is signed in there. */
  playerId: string;
  isBlocked: boolean;
  wantsSystem: boolean;
  subscription?: Subscription;
  seenAt: number;
}

interface Row extends Omit<Device, 'isBlocked' | 'wantsSystem' | 'subscription'> {
  isBlocked: number;
  wantsSystem: number;
  subscription: string | null;
}

const deviceOf = ({ isBlocked, wantsSystem, subscription: stored, ...row }: Row): Device => ({
  ...row,
  isBlocked: isBlocked === 1,
  wantsSystem: wantsSystem === 1,
  ...(stored && { subscription: JSON.parse(stored) as Subscription }),
});

export function createDevices(store: Store) {
  const select = `
    SELECT notice_devices.id, player_id AS playerId, is_blocked AS isBlocked, wants_system AS wantsSystem,
      subscription, notice_devices.seen_at AS seenAt
    FROM notice_devices JOIN sessions ON sessions.id = session_id`;
  const SIZE = `(${ROW} + length(install_id) + coalesce(length(subscription), 0))`;
  const reachable = `${select} WHERE subscription IS NOT NULL AND wants_system = 1`;
  const sql = {
    save: store.prepare(`
      INSERT INTO notice_devices
        (id, install_id, session_id, token, is_blocked, wants_system, subscription, subscription_mark, seen_at)
      VALUES (@id, @installId, @sessionId, @token, @blocked, @system, @subscription, @mark, @now)
      ON CONFLICT (install_id) DO UPDATE SET session_id = @sessionId, token = @token, is_blocked = @blocked,
        wants_system = @system, subscription = @subscription, subscription_mark = @mark, seen_at = @now
      RETURNING id`),
    holds: store
      .prepare('SELECT 1 FROM notice_devices WHERE install_id = ? AND session_id = ? AND token = ?')
      .pluck(),
    // One browser has one subscription, also after it has forgotten that it was installed.
    takeOver: store.prepare(
      `UPDATE notice_devices SET subscription = NULL
       WHERE subscription IS NOT NULL AND subscription_mark = ? AND install_id != ?`,
    ),
    size: store.prepare(`SELECT ${SIZE} FROM notice_devices WHERE install_id = ?`).pluck(),
    // Each is pushed to, so the rest must go.
    dropOldest: store.prepare(`
      DELETE FROM notice_devices WHERE id IN (
        SELECT id FROM (
          SELECT id, sum(${SIZE}) OVER (ORDER BY id = @id DESC, seen_at DESC, id) AS total
          FROM notice_devices WHERE session_id = @sessionId
        ) WHERE total > ${MOST_BYTES})`),
    forgetNobodys: store.prepare('DELETE FROM notice_devices WHERE session_id IS NULL AND seen_at < ?'),
    find: store.prepare(`${select} WHERE notice_devices.id = ? AND token = ?`),
    subscribed: store.prepare(`${reachable} AND notice_devices.id > ? ORDER BY notice_devices.id LIMIT ?`),
    reachable: store.prepare(`${reachable} AND notice_devices.id = ?`),
    setFlags: store.prepare(
      'UPDATE notice_devices SET is_blocked = ?, wants_system = ?, seen_at = ? WHERE id = ?',
    ),
    unsubscribe: store.prepare('UPDATE notice_devices SET subscription = NULL WHERE id = ?'),
  };

  return {
    /**
     * All pages of one session hold the same token; another session gets another one. `keep` is asked for what the device
     * takes more than before.
     */
    register: store.transaction(
      (sessionId: string, input: Registration, now: number, keep: (bytes: number) => void) => {
        const { installId, blocked, system } = input;
        const isServed = input.subscription && isPushService(input.subscription.endpoint);
        const subscribed = isServed ? JSON.stringify(input.subscription) : null;
        const before = (sql.size.get(installId) as number | undefined) ?? 0;
        keep(ROW + installId.length + (subscribed?.length ?? 0) - before);
        sql.forgetNobodys.run(now - KEPT_FOR_NOBODY);
        const mark = subscribed && digest(subscribed);
        if (mark) sql.takeOver.run(mark, installId);
        const held = input.token && sql.holds.get(installId, sessionId, digest(input.token));
        const token = held ? input.token! : randomBytes(32).toString('base64url');
        const { id } = sql.save.get({
          id: randomBytes(16).toString('hex'),
          installId,
          sessionId,
          token: digest(token),
          blocked: Number(blocked),
          system: Number(system),
          subscription: subscribed,
          mark,
          now,
        }) as { id: string };
        sql.dropOldest.run({ sessionId, id });
        return { id, token };
      },
    ),
    /** The device that the page says it is. */
    identify({ deviceId, token }: z.output<typeof credentials>): Device {
      const row = sql.find.get(deviceId, digest(token)) as Row | undefined;
      if (!row) throw new Refusal(401, 'Cet appareil n’est plus inscrit aux annonces.');
      return deviceOf(row);
    },
    setState: ({ id }: Device, { blocked, system, clear }: z.output<typeof stateInput>, now: number) =>
      void sql.setFlags.run(Number(blocked), Number(system && !clear), now, id),
    /** Those that may be pushed to, so many at a time, after the one with this id. */
    subscribed: (after: string, most: number) => (sql.subscribed.all(after, most) as Row[]).map(deviceOf),
    /** The device with this id, if it may be pushed to. */
    reachable: (id: string): Device | undefined => {
      const row = sql.reachable.get(id) as Row | undefined;
      return row && deviceOf(row);
    },
    unsubscribe: ({ id }: Device) => void sql.unsubscribe.run(id),
  };
}
