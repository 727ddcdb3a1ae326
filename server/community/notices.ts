/*
 * Keeps notices about other players in the table social_notices and serves them as a list.
 * createNotices returns the writing side, which also clears a pair's notices when one blocks the
 * other; registerNotices adds the two routes that read the list and mark an entry as read. The two
 * halves share nothing but the table. Whether a notice is still active is never stored: each
 * reading works it out from the present relation or invitation.
 */
import { randomBytes } from 'node:crypto';
import { z } from 'zod';
import type { GameInvitation, SocialNotice, SocialNotices } from '../../shared/protocol/people';
import type { Store } from '../core/database';
import { body } from '../core/http';
import { SIZES } from '../core/limits';
import type { Timers } from '../core/timers';
import type { Services } from '../services';
import type { Relations } from './relations';

const DAY = 24 * 60 * 60_000;
/**
 * Applied when a notice is added, not when the list is read.
 */
const KEPT_FOR = 30 * DAY;

export interface Notices {
  add(playerId: string, type: SocialNotice['type'], actorId: string, invitationId?: string): void;
  /** The request for the player's friendship is taken back. */
  withdrawRequest(playerId: string, actorId: string): void;
}

/**
 * These names are the aliases of the SELECT in registerNotices. Its rows are cast and not checked,
 * so both must change together.
 */
interface Row {
  id: string;
  type: SocialNotice['type'];
  createdAt: number;
  readAt: number | null;
  actorId: string;
  actorName: string;
  invitationId: string | null;
}

/** What other players have asked of somebody or answered. */
export function createNotices(store: Store, { now }: Pick<Timers, 'now'>, { onBlock }: Relations): Notices {
  const forget = store.prepare('DELETE FROM social_notices WHERE created_at < ?');
  // Whoever asks again replaces the question, so that nobody fills another player's page.
  const replace = store.prepare(`
    DELETE FROM social_notices
    WHERE player_id = ? AND actor_id = ? AND type = ? AND type != 'game-invitation'`);
  const save = store.prepare(`
    INSERT INTO social_notices (id, player_id, type, actor_id, invitation_id, created_at)
    VALUES (?, ?, ?, ?, ?, ?)`);
  // Each kind has room of its own: a flood of one hides none of another.
  const dropOldest = store.prepare(`
    DELETE FROM social_notices WHERE id IN (
      SELECT id FROM social_notices WHERE player_id = ? AND type = ?
      ORDER BY created_at DESC, rowid DESC LIMIT -1 OFFSET ${SIZES.friendRequests})`);
  // Takes the pair in both directions and with every type, game invitations included.
  const drop = store.prepare(`
    DELETE FROM social_notices
    WHERE (player_id, actor_id) IN (VALUES (@playerId, @otherId), (@otherId, @playerId))`);
  // Listeners run inside the transaction of block in relations.ts, so an exception here undoes the
  // block too.
  onBlock((playerId, otherId) => void drop.run({ playerId, otherId }));
  return {
    // The first half of a replacement with no new row after it.
    withdrawRequest: (playerId, actorId) => void replace.run(playerId, actorId, 'friend-request'),
    add: (playerId, type, actorId, invitationId) => {
      forget.run(now() - KEPT_FOR);
      replace.run(playerId, actorId, type);
      save.run(randomBytes(16).toString('hex'), playerId, type, actorId, invitationId ?? null, now());
      // Must follow save, so that the new row counts among those kept. OFFSET skips the newest
      // ones and LIMIT -1 takes all the rest; rowid decides between equal times.
      dropOldest.run(playerId, type);
    },
  };
}

const readNotice = z.object({ id: z.string() });

export function registerNotices(
  { api, store, sessions, timers, relations, sanctions }: Services,
  invitationFor: (playerId: string, invitationId: string) => GameInvitation | undefined,
): void {
  const { requirePlayer } = sessions;
  const rows = store.prepare(`
    SELECT social_notices.id, type, social_notices.created_at AS createdAt, read_at AS readAt,
      actor_id AS actorId, name AS actorName, invitation_id AS invitationId
    FROM social_notices JOIN players ON players.id = actor_id
    WHERE player_id = ? ORDER BY social_notices.created_at DESC, social_notices.rowid DESC`);
  // With player_id in the condition, the id of somebody else's notice changes nothing. The check
  // for NULL keeps the time of the first reading.
  const markRead = store.prepare(
    'UPDATE social_notices SET read_at = ? WHERE id = ? AND player_id = ? AND read_at IS NULL',
  );

  // A friend request is active while it still waits for an answer, any other type but an
  // invitation while the two are friends. An invitation that is not found counts as inactive.
  const isActive = (playerId: string, row: Row, invitation?: GameInvitation) => {
    if (row.type === 'game-invitation') return invitation?.state === 'pending';
    const expected = row.type === 'friend-request' ? 'incoming' : 'friends';
    return relations.relationOf(playerId, row.actorId) === expected;
  };

  const noticesOf = (playerId: string): SocialNotices => {
    // Requests from banned players are left out, not deleted: they show again once isBanned says
    // no.
    const isHeard = ({ type, actorId }: Row) => type !== 'friend-request' || !sanctions.isBanned(actorId);
    const notices = (rows.all(playerId) as Row[]).filter(isHeard).map((row): SocialNotice => {
      const invitation = row.invitationId ? invitationFor(playerId, row.invitationId) : undefined;
      return {
        id: row.id,
        type: row.type,
        active: isActive(playerId, row, invitation),
        readAt: row.readAt ?? undefined,
        createdAt: row.createdAt,
        actor: { id: row.actorId, name: row.actorName },
        invitation,
      };
    });
    const isOpen = ({ active, readAt }: SocialNotice) => active && readAt === undefined;
    // Open ones move to the front, and both groups stay newest first. With A read, B open and C
    // inactive, the answer is B, A, C and unreadCount is 1.
    const open = notices.filter(isOpen);
    return {
      unreadCount: open.length,
      notifications: [...open, ...notices.filter((notice) => !isOpen(notice))],
    };
  };

  api.get('/v1/social-notifications', requirePlayer, (c) => c.json(noticesOf(c.get('playerId'))));

  api.post('/v1/social-notifications', requirePlayer, async (c) => {
    const { id } = await body(c, readNotice);
    markRead.run(timers.now(), id, c.get('playerId'));
    return c.json(noticesOf(c.get('playerId')));
  });
}
