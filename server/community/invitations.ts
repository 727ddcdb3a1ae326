/*
 * Lets a player in a waiting room invite another one there, and lets both sides list, answer or
 * cancel the invitation. Rows store only what somebody decided; expiry and availability are worked
 * out on each read from the clock and the room, so no job has to update them. Sending checks the
 * room and the target before it writes the row and its notice together. The returned function
 * gives other code the same view of a single invitation that the list route gives.
 */
import { randomBytes } from 'node:crypto';
import { z } from 'zod';
import type { GameInvitation } from '../../shared/protocol/people';
import { body, Refusal } from '../core/http';
import { PLAYER } from '../core/limits';
import { playerLimit } from '../core/rate-limit';
import { entryRefusal } from '../rooms/membership';
import { tableOf } from '../rooms/moving';
import { participantOf } from '../rooms/record';
import { namedRefusal } from '../rooms/refusals';
import type { Glance } from '../rooms/storage';
import type { Services } from '../services';
import type { Notices } from './notices';
import type { Allows } from './privacy';
import { strangersPlaces } from './strangers';

const MINUTE = 60_000;
const INVITATION_LIFE = 5 * MINUTE;
/**
 * Older rows are deleted only when another invitation is sent, so they can stay listed longer than
 * this.
 */
const KEPT_FOR = 24 * 60 * MINUTE;
const MOST_SHOWN = 50;

/**
 * An invitation joined with both players' names, which are read from the players table each time
 * rather than copied.
 */
interface Row {
  id: string;
  senderId: string;
  targetId: string;
  sender: string;
  target: string;
  code: string;
  /**
   * Holds decisions only. 'expired' and 'unavailable' are derived in stateOf and never stored.
   */
  state: 'pending' | 'accepted' | 'declined' | 'cancelled';
  createdAt: number;
}

const newInvitation = z.object({ targetId: z.string().max(64), roomCode: z.string() });
const invitationAnswer = z.object({ action: z.enum(['accept', 'decline', 'cancel']) });

/** Invitations to the room in which a player waits for others. Returns how to find one that a player may see. */
export function registerInvitations(
  services: Services,
  notices: Notices,
  allows: Allows,
): (playerId: string, id: string) => GameInvitation | undefined {
  const { api, store, sessions, rooms, timers, relations, sanctions } = services;
  const { requirePlayer } = sessions;
  const { now } = timers;
  const limitInvitations = playerLimit(timers, PLAYER.invitations);
  // The inner joins drop an invitation when either player has no row left in players.
  const select = `
    SELECT game_invitations.id, sender_id AS senderId, target_id AS targetId, sender.name AS sender,
      target.name AS target, room_code AS code, state, game_invitations.created_at AS createdAt
    FROM game_invitations
    JOIN players AS sender ON sender.id = sender_id JOIN players AS target ON target.id = target_id`;
  // The find statement also matches the asking player against both sides, so somebody else's
  // invitation looks like one that doesn't exist.
  const sql = {
    find: store.prepare(`${select} WHERE game_invitations.id = @id AND @playerId IN (sender_id, target_id)`),
    list: store.prepare(`
      ${select} WHERE sender_id = @playerId OR target_id = @playerId
      ORDER BY game_invitations.created_at DESC, game_invitations.rowid DESC LIMIT ${MOST_SHOWN}`),
    waiting: store
      .prepare(`
      SELECT EXISTS (SELECT 1 FROM game_invitations
      WHERE sender_id = ? AND target_id = ? AND room_code = ? AND state = 'pending' AND created_at > ?)`)
      .pluck(),
    add: store.prepare(`INSERT INTO game_invitations VALUES (?, ?, ?, ?, 'pending', ?)`),
    answer: store.prepare('UPDATE game_invitations SET state = ? WHERE id = ?'),
    forget: store.prepare('DELETE FROM game_invitations WHERE created_at < ?'),
    // Their notices go with them.
    withdraw: store.prepare(`
      DELETE FROM game_invitations WHERE sender_id = ? AND target_id = ? AND state = 'pending'`),
    dropBetween: store.prepare(`
      DELETE FROM game_invitations
      WHERE (sender_id, target_id) IN (VALUES (@playerId, @otherId), (@otherId, @playerId))`),
  };
  // A block removes the invitations in both directions and in every state, answered ones included.
  relations.onBlock((playerId, otherId) => void sql.dropBetween.run({ playerId, otherId }));
  // The callback gets sender and target in the order of the statement's placeholders. Only pending
  // rows go; answered ones stay.
  const takePlace = strangersPlaces(services, (...asked) => void sql.withdraw.run(...asked));

  /** The room that the invitation leads to. Whoever was thrown out of it calls nobody in. */
  const roomOf = ({ code, senderId }: Row): Glance | undefined => {
    const room = rooms.glance(code);
    return room?.excludedIds.includes(senderId) || sanctions.isBanned(senderId) ? undefined : room;
  };

  /** Pages ask again and again, also for those of the last day: only one that still holds wakes its room. */
  const stateOf = (row: Row, room: Glance | undefined): GameInvitation['state'] => {
    // The order counts: a stored answer outlives the room and the clock, and the cheap checks come
    // before the one that looks the room up in full.
    if (row.state !== 'pending') return row.state;
    // A player who came in by another way counts as having accepted, even if the row is still
    // pending.
    if (room && participantOf(room, row.targetId)) return 'accepted';
    // An invitation created at 0 is still good at 299,999 ms and expired at 300,000.
    if (row.createdAt + INVITATION_LIFE <= now()) return 'expired';
    const open = room && rooms.find(row.code);
    return open && !entryRefusal(open, row.targetId, rooms) ? 'pending' : 'unavailable';
  };

  const view = (row: Row, playerId: string): GameInvitation => {
    const room = roomOf(row);
    return {
      id: row.id,
      direction: row.targetId === playerId ? 'incoming' : 'outgoing',
      state: stateOf(row, room),
      sender: { name: row.sender },
      target: { name: row.target },
      room: room && {
        name: room.name,
        members: room.participants.length,
        capacity: room.capacity,
        rules: { cardsPerPlayer: room.rules.cardsPerPlayer },
        deckCount: room.deckCount,
      },
      createdAt: row.createdAt,
      expiresAt: row.createdAt + INVITATION_LIFE,
    };
  };

  const find = (playerId: string, id: string) => sql.find.get({ id, playerId }) as Row | undefined;

  api.get('/v1/game-invitations', requirePlayer, (c) => {
    const playerId = c.get('playerId');
    const rows = sql.list.all({ playerId }) as Row[];
    return c.json({ invitations: rows.map((row) => view(row, playerId)) });
  });

  api.post('/v1/game-invitations', requirePlayer, async (c) => {
    const { targetId, roomCode } = await body(c, newInvitation);
    const playerId = c.get('playerId');
    // Stands before the other checks, so refused invitations and second taps count as well.
    limitInvitations(c);
    sanctions.requirePlay(playerId);
    const room = rooms.find(roomCode);
    if (!room || !participantOf(room, playerId)) throw namedRefusal('room-gone');
    if (participantOf(room, targetId)) throw new Refusal(409, 'Ce joueur est déjà dans votre salon.');
    if (!allows(targetId, 'invites', playerId)) {
      throw new Refusal(403, 'Ce joueur ne reçoit pas vos invitations de partie.');
    }
    // Asked on behalf of the target, so nobody is invited to a room that would turn them away at
    // this moment.
    const refusal = entryRefusal(room, targetId, rooms);
    if (refusal) throw refusal;
    // A second tap, or another member's page that hadn't heard of the first one.
    if (sql.waiting.get(playerId, targetId, roomCode, now() - INVITATION_LIFE)) return c.json({ sent: true });
    if (!relations.areFriends(playerId, targetId)) takePlace(c, targetId);
    const id = randomBytes(16).toString('hex');
    // The invitation and its notice are stored together or not at all. The target is told only
    // afterwards, so a page that asks at once finds both.
    store.transaction(() => {
      sql.forget.run(now() - KEPT_FOR);
      sql.add.run(id, playerId, targetId, roomCode, now());
      notices.add(targetId, 'game-invitation', playerId, id);
    })();
    rooms.tellPlayer(targetId, { type: 'social-updated' });
    return c.json({ sent: true });
  });

  api.post('/v1/game-invitations/:id/respond', requirePlayer, async (c) => {
    const { action } = await body(c, invitationAnswer);
    const playerId = c.get('playerId');
    const row = find(playerId, c.req.param('id'));
    // Only the sender may cancel, and only the target may accept or decline. The wrong side gets
    // the same 404 as for an unknown id.
    const isMine = row && (action === 'cancel' ? row.senderId : row.targetId) === playerId;
    if (!isMine) throw new Refusal(404, 'Cette invitation n’est plus disponible.');
    // The glance comes first, so a room is not looked up in full for a sender who was thrown out
    // or banned.
    const room = roomOf(row) && rooms.find(row.code);
    const state = stateOf(row, room);
    // An answer whose reply got lost is given again.
    const answer = ({ accept: 'accepted', decline: 'declined', cancel: 'cancelled' } as const)[action];
    // Repeating an answer passes, while changing it does not: accepting a declined invitation
    // gives 409. An unavailable one can still be answered, so that it can be declined or
    // cancelled.
    if (state !== answer && state !== 'pending' && state !== 'unavailable') {
      throw new Refusal(409, 'Cette invitation n’est plus disponible.');
    }
    // Whoever already sits in the room needs no entry check, so a repeated acceptance still
    // returns the code.
    const refusal = room && !participantOf(room, playerId) ? entryRefusal(room, playerId, rooms) : undefined;
    // The game that keeps the player out may be over before the invitation is.
    if (action === 'accept' && refusal?.details.code === 'room-playing') throw refusal;
    // Who is about to be asked whether to give up a running game may still say no.
    const isUndecided = action === 'accept' && tableOf(rooms, playerId) !== undefined;
    // A repeated answer neither writes again nor tells the other side a second time.
    if (row.state !== answer && !isUndecided) {
      sql.answer.run(answer, row.id);
      rooms.tellPlayer(playerId === row.senderId ? row.targetId : row.senderId, { type: 'social-updated' });
    }
    // An acceptance without a code means that it was noted but the room is gone or closed to this
    // player.
    return c.json(action === 'accept' && room && !refusal ? { roomCode: room.inviteCode } : {});
  });

  return (playerId, id) => {
    const row = find(playerId, id);
    return row && view(row, playerId);
  };
}
