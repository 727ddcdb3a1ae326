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
  channel: Channel;
  freeAt: number;
  shownAt: number | null;
}

/** Which device has been handed which announcement. A lease can't be guessed, and counts once. */
export function createDeliveries(store: Store, unreadOf: (playerId: string) => Announcement[]) {
  const sql = {
    find: store.prepare(`
      SELECT channel, free_at AS freeAt, shown_at AS shownAt FROM notice_deliveries
      WHERE device_id = ? AND announcement_id = ?`),
    lastShown: store.prepare('SELECT max(shown_at) FROM notice_deliveries WHERE device_id = ?').pluck(),
    lease: store.prepare(`
      INSERT INTO notice_deliveries (device_id, announcement_id, lease, channel, free_at)
      VALUES (@deviceId, @announcementId, @lease, @channel, @freeAt)
      ON CONFLICT DO UPDATE SET lease = @lease, channel = @channel, free_at = @freeAt`),
    leased: store.prepare(`
      SELECT announcement_id AS announcementId, player_id AS playerId, channel
      FROM notice_deliveries JOIN notice_devices ON notice_devices.id = device_id
        JOIN sessions ON sessions.id = session_id
      WHERE lease = ? AND free_at > ?`),
    settle: store.prepare(`
      UPDATE notice_deliveries SET lease = NULL, free_at = @freeAt, shown_at = coalesce(@shownAt, shown_at)
      WHERE lease = @lease`),
  };

  const isDue = (
    device: Device,
    { id, remindEvery = Infinity }: Announcement,
    channel: Channel,
    now: number,
  ) => {
    const row = sql.find.get(device.id, id) as Row | undefined;
    if (!row) return true;
    if (row.shownAt !== null && row.shownAt + remindEvery * HOUR > now) return false;
    // A page in view takes over what was pushed to its browser and not shown.
    return row.freeAt <= now || (channel === 'popup' && row.channel === 'push');
  };

  return {
    /** Hands the device the latest announcement that it still has to show. */
    claim(device: Device, channel: Channel, now: number): Delivery | undefined {
      const lastShown = sql.lastShown.get(device.id) as number | null;
      if (lastShown !== null && lastShown + BETWEEN_SHOWINGS > now) return undefined;
      const announcement = unreadOf(device.playerId).find((each) => isDue(device, each, channel, now));
      if (!announcement) return undefined;
      const lease = randomBytes(24).toString('base64url');
      const freeAt = now + CHANNELS[channel].life;
      sql.lease.run({ deviceId: device.id, announcementId: announcement.id, lease, channel, freeAt });
      return { lease, announcement };
    },
    /** False when the notice must go: its lease has ended, or it was read or withdrawn meanwhile. */
    acknowledge(lease: string, isShown: boolean, now: number): boolean {
      const held = sql.leased.get(lease, now) as
        | { announcementId: string; playerId: string; channel: Channel }
        | undefined;
      if (!held) return false;
      const freeAt = isShown ? now : now + CHANNELS[held.channel].pause;
      sql.settle.run({ lease, freeAt, shownAt: isShown ? now : null });
      return unreadOf(held.playerId).some(({ id }) => id === held.announcementId);
    },
  };
}
