import { randomBytes } from 'node:crypto';
import type { Announcement, Delivery } from '../../shared/protocol/notices';
import type { Store } from '../core/database';
import type { Device } from './devices';

const MINUTE = 60_000;
const HOUR = 60 * MINUTE;

/** Whoever comes after a long time isn't met with one announcement after the other. */
const BETWEEN_SHOWINGS = 30 * MINUTE;

/** How long a device may take to show what it was handed, and when it is asked again after it could not. */
const CHANNELS = {
  popup: { life: MINUTE, pause: 0 },
  push: { life: HOUR, pause: 15 * MINUTE },
};
export type Channel = keyof typeof CHANNELS;
export const PUSH_LIFE = CHANNELS.push.life;

interface Row {
  announcementId: string;
  channel: Channel;
  freeAt: number;
  shownAt: number | null;
}

const NEVER = { freeAt: 0, shownAt: null, channel: undefined };

interface Leased {
  deviceId: string;
  announcementId: string;
  playerId: string;
  channel: Channel;
}

/** Which device has been handed which announcement. A lease can't be guessed, and counts once. */
export function createDeliveries(store: Store, unreadOf: (playerId: string) => Announcement[]) {
  const sql = {
    ofDevice: store.prepare(`
      SELECT announcement_id AS announcementId, channel, free_at AS freeAt, shown_at AS shownAt
      FROM notice_deliveries WHERE device_id = ?`),
    lease: store.prepare(`
      INSERT INTO notice_deliveries (device_id, announcement_id, lease, channel, free_at)
      VALUES (@deviceId, @announcementId, @lease, @channel, @freeAt)
      ON CONFLICT DO UPDATE SET lease = @lease, channel = @channel, free_at = @freeAt`),
    leased: store.prepare(`
      SELECT device_id AS deviceId, announcement_id AS announcementId, player_id AS playerId, channel
      FROM notice_deliveries JOIN notice_devices ON notice_devices.id = device_id
        JOIN sessions ON sessions.id = session_id
      WHERE lease = ? AND free_at > ?`),
    settle: store.prepare(`
      UPDATE notice_deliveries SET lease = NULL, free_at = @freeAt, shown_at = coalesce(@shownAt, shown_at)
      WHERE lease = @lease`),
  };

  /** What the player hasn't read, each with the moment from which on it may be handed to the device in this way. */
  const scheduleOf = (device: Device, channel: Channel) => {
    const rows = sql.ofDevice.all(device.id) as Row[];
    const handed = new Map(rows.map((row) => [row.announcementId, row]));
    const lastShown = Math.max(...rows.map(({ shownAt }) => shownAt ?? -Infinity));
    return unreadOf(device.playerId).map((announcement) => {
      const { freeAt, shownAt, channel: former } = handed.get(announcement.id) ?? NEVER;
      const remindAt = shownAt === null ? 0 : shownAt + (announcement.remindEvery ?? Infinity) * HOUR;
      // A page in view takes over what was pushed to its browser and not shown.
      const isTakenOver = channel === 'popup' && former === 'push';
      return {
        announcement,
        dueAt: Math.max(lastShown + BETWEEN_SHOWINGS, remindAt, isTakenOver ? 0 : freeAt),
      };
    });
  };

  return {
    /**
     * Hands the device the latest announcement that it still has to show. The other moment is that of the next one: never,
     * once the device has been told everything.
     */
    claim(device: Device, channel: Channel, now: number): { delivery?: Delivery; nextAt: number } {
      const schedule = scheduleOf(device, channel);
      const next = schedule.find(({ dueAt }) => dueAt <= now);
      const nextAt = () => schedule.reduce((first, { dueAt }) => Math.min(first, dueAt), Infinity);
      if (!next) return { nextAt: nextAt() };
      const { announcement } = next;
      const lease = randomBytes(24).toString('base64url');
      const freeAt = now + CHANNELS[channel].life;
      sql.lease.run({ deviceId: device.id, announcementId: announcement.id, lease, channel, freeAt });
      next.dueAt = freeAt;
      return { delivery: { lease, announcement }, nextAt: nextAt() };
    },
    /** The notice is accepted as long as its lease runs and it was not read or withdrawn meanwhile; else it must go. */
    acknowledge(lease: string, isShown: boolean, now: number): { accepted: boolean; deviceId?: string } {
      const held = sql.leased.get(lease, now) as Leased | undefined;
      if (!held) return { accepted: false };
      const { deviceId, announcementId, playerId, channel } = held;
      const freeAt = isShown ? now : now + CHANNELS[channel].pause;
      sql.settle.run({ lease, freeAt, shownAt: isShown ? now : null });
      return { accepted: unreadOf(playerId).some(({ id }) => id === announcementId), deviceId };
    },
  };
}
