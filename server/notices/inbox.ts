/*
 * Answers what a player has still to read, and marks it as read. Announcements and sanctions share
 * one table of read ids: for the first it decides what is listed, for the second only whether it
 * is shown as new. The returned functions give the notifications the same view, so an announcement
 * read here is no longer unread there.
 */
import { z } from 'zod';
import type { Announcement, Inbox } from '../../shared/protocol/notices';
import { body } from '../core/http';
import type { Services } from '../services';
import { publishedAnnouncements } from './announcements';

const MOST_SHOWN = 10;

export interface Reading {
  /** Those that hold now, the latest first. */
  announcements(): Announcement[];
  /** What the player hasn't read yet, the latest first. */
  unreadOf(playerId: string): Announcement[];
}

const readAnnouncement = z.object({ id: z.string() });

/** What the house has to say to a player: unread announcements, and what is held against them. */
export function registerInbox({ api, store, sessions, published, sanctions, timers }: Services): Reading {
  const { requirePlayer } = sessions;
  const announcements = publishedAnnouncements(published, timers);
  const sql = {
    read: store.prepare('SELECT announcement_id FROM read_announcements WHERE player_id = ?').pluck(),
    markRead: store.prepare(
      'INSERT OR IGNORE INTO read_announcements (player_id, announcement_id) VALUES (?, ?)',
    ),
  };
  const readBy = (playerId: string) => new Set(sql.read.all(playerId));
  const unreadOf = (playerId: string) => {
    const read = readBy(playerId);
    return announcements().filter(({ id }) => !read.has(id));
  };
  const sanctionsOf = (playerId: string) => {
    const held = sanctions.sanctionsOf(playerId);
    // Most of the cost is the query, so it is left out when nothing is held against the player.
    const read = held.length ? readBy(playerId) : new Set();
    return held.map((sanction) => ({ ...sanction, isNew: !read.has(sanction.id) }));
  };

  api.get('/v1/inbox', requirePlayer, (c) => {
    const playerId = c.get('playerId');
    const unread = unreadOf(playerId);
    // `slice` makes a new array, so the `unshift` below leaves `unread` and its count as they are.
    const shown: Inbox['announcements'] = unread.slice(0, MOST_SHOWN);
    // Whoever follows a notice finds its announcement, be it read or old.
    const wanted = announcements().find(({ id }) => id === c.req.query('announcement'));
    // An announcement already among those shown is not repeated. One that is unread but beyond the
    // tenth place is added with `isRead` false, so the list can hold eleven.
    if (wanted && !shown.some(({ id }) => id === wanted.id))
      shown.unshift({ ...wanted, isRead: !unread.some(({ id }) => id === wanted.id) });
    const inbox: Inbox = {
      announcements: shown,
      sanctions: sanctionsOf(playerId),
      unreadCount: unread.length,
    };
    return c.json(inbox);
  });

  api.post('/v1/inbox/read', requirePlayer, async (c) => {
    const { id } = await body(c, readAnnouncement);
    const playerId = c.get('playerId');
    // Only ids that the player can see now are stored, so made-up ones take no room. The answer is
    // the same either way.
    const isKnown = [...announcements(), ...sanctions.sanctionsOf(playerId)].some((one) => one.id === id);
    if (isKnown) sql.markRead.run(playerId, id);
    return c.json({ read: true });
  });

  return { announcements, unreadOf };
}
