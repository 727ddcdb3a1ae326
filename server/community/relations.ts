/*
 * Keeps friendships, friend requests and blocks, and tells listeners when a block begins or ends.
 * Small factories turn SQL into functions of a pair of players, and the actions are built from
 * these. Friendships are stored in both directions, requests and blocks in one. Blocks are also
 * cached per player, so each change to the blocks table has to drop both players from the cache
 * before anybody asks again.
 */
import { randomBytes } from 'node:crypto';
import type { Friend, FriendAction, FriendList, Relation } from '../../shared/protocol/friends';
import { earlierDay } from '../accounts/regulars';
import type { Store } from '../core/database';
import { Refusal } from '../core/http';
import { SIZES } from '../core/limits';
import type { Timers } from '../core/timers';

// Without letters and digits that look alike on paper.
const CODE_SIGNS = '23456789ABCDEFGHJKLMNPQRSTUVWXYZ';
/**
 * There are 32 signs and 256 is a multiple of 32, so each is equally likely. Byte 37 leaves 5 and
 * gives '7'.
 */
const newFriendCode = () =>
  Array.from(randomBytes(8), (byte) => CODE_SIGNS[byte % CODE_SIGNS.length]).join('');

type PairListener = (playerId: string, otherId: string) => void;

/** Of so many players it is known whom they shall not meet; the oldest are forgotten. */
const MOST_KNOWN = 50_000;
/**
 * Shared by all who have no block, which spares a set for each of them.
 */
const NOBODY: ReadonlySet<string> = new Set();

export interface Relations {
  areFriends(playerId: string, otherId: string): boolean;
  /** One of the two has blocked the other. */
  isBlocked(playerId: string, otherId: string): boolean;
  /** How the first player stands to the second, as the first one may know it. */
  relationOf(playerId: string, otherId: string): Relation;
  /**
   * Also writes: a player without a friend code gets one here.
   */
  listOf(playerId: string): FriendList;
  /** True when something has changed that the other player may hear of. */
  act(action: FriendAction, playerId: string, targetId: string): boolean;
  /** Ends whatever there was between the two. True when there was something, which the other player then misses. */
  block(playerId: string, targetId: string): boolean;
  unblock(playerId: string, targetId: string): void;
  /**
   * Names just those whom this player has blocked, not those who have blocked the player.
   */
  blockedBy(playerId: string): Friend[];
  /** Calls the listener when a player has blocked another one. */
  onBlock(listener: PairListener): void;
  /** Calls the listener when a player blocks another one no longer. */
  onUnblock(listener: PairListener): void;
}

/** Who knows whom, and who wants nothing to do with whom. */
export function createRelations(store: Store, timers: Pick<Timers, 'now'>): Relations {
  const people = (sentence: string) => {
    const statement = store.prepare(`${sentence} LIMIT ${SIZES.people}`);
    return (playerId: string) => statement.all({ playerId }) as Friend[];
  };
  const holds = (sentence: string) => {
    const statement = store.prepare(`SELECT EXISTS (${sentence})`).pluck();
    return (playerId: string, otherId: string) => statement.get({ playerId, otherId }) === 1;
  };
  // The returned function tells whether any row was touched. The actions pass this on as their own
  // result.
  const change = (sentence: string) => {
    const statement = store.prepare(sentence);
    return (playerId: string, otherId: string) => statement.run({ playerId, otherId }).changes > 0;
  };

  const exists = store.prepare('SELECT EXISTS (SELECT 1 FROM players WHERE id = ?)').pluck();
  const friendCode = store.prepare('SELECT friend_code FROM players WHERE id = ?').pluck();
  // IGNORE leaves the row as it was when the code already belongs to somebody else; codeOf then
  // tries another.
  const saveFriendCode = store.prepare('UPDATE OR IGNORE players SET friend_code = ? WHERE id = ?');
  const saveRequest = store.prepare('INSERT INTO friend_requests VALUES (?, ?, ?)');

  const areFriends = holds('SELECT 1 FROM friendships WHERE player_id = @playerId AND friend_id = @otherId');
  const hasAsked = holds(
    'SELECT 1 FROM friend_requests WHERE sender_id = @playerId AND target_id = @otherId',
  );
  const hasBlocked = holds('SELECT 1 FROM blocks WHERE player_id = @playerId AND blocked_id = @otherId');
  // Looks in both directions, so a set holds everybody the player is kept apart from, whoever did
  // the blocking.
  const keptApart = store
    .prepare(`
      SELECT blocked_id FROM blocks WHERE player_id = @playerId
      UNION SELECT player_id FROM blocks WHERE blocked_id = @playerId`)
    .pluck();
  /** Each record of a room asks this of everybody in it, and the answer changes only when somebody blocks. */
  const known = new Map<string, ReadonlySet<string>>();
  const lookUp = (playerId: string) => {
    const found = keptApart.all({ playerId }) as string[];
    const others = found.length ? new Set(found) : NOBODY;
    known.set(playerId, others);
    // A Map keeps the order of insertion, so the first key is the entry added longest ago, however
    // often it has been read since.
    if (known.size > MOST_KNOWN) forget(known.keys().next().value!);
    return others;
  };
  const forget = (...playerIds: string[]) => {
    for (const id of playerIds) known.delete(id);
  };
  // The sets are symmetric, so either player's entry can answer. ?? goes on only when the other
  // has no entry; a plain false from has is already the answer. At most one query is needed, for
  // the first player.
  const isBlocked = (playerId: string, otherId: string) =>
    known.get(otherId)?.has(playerId) ?? (known.get(playerId) ?? lookUp(playerId)).has(otherId);

  const friendsOf = people(`
    SELECT id, name FROM friendships JOIN players ON id = friend_id
    WHERE player_id = @playerId ORDER BY name COLLATE NOCASE, id`);
  // Somebody who is blocked may go on asking: the request looks sent and reaches nobody.
  const incomingOf = people(`
    SELECT id, name FROM friend_requests JOIN players ON id = sender_id
    WHERE target_id = @playerId
      AND NOT EXISTS (SELECT 1 FROM blocks WHERE player_id = @playerId AND blocked_id = sender_id)
    ORDER BY sent_at DESC, id`);
  // Does not leave out targets who have blocked the sender, so the sender cannot tell from this
  // list.
  const outgoingOf = people(`
    SELECT id, name FROM friend_requests JOIN players ON id = target_id
    WHERE sender_id = @playerId ORDER BY sent_at DESC, id`);
  const blockedBy = people(`
    SELECT id, name FROM blocks JOIN players ON id = blocked_id
    WHERE player_id = @playerId ORDER BY name COLLATE NOCASE, id`);

  // Two rows for each friendship, which lets areFriends and friendsOf look in one direction only.
  const befriend = change('INSERT INTO friendships VALUES (@playerId, @otherId), (@otherId, @playerId)');
  const separate = change(`
    DELETE FROM friendships
    WHERE (player_id, friend_id) IN (VALUES (@playerId, @otherId), (@otherId, @playerId))`);
  // Works in both directions, so 'decline' also takes back a request that the player has sent.
  const dropRequests = change(`
    DELETE FROM friend_requests
    WHERE (sender_id, target_id) IN (VALUES (@playerId, @otherId), (@otherId, @playerId))`);
  // Those who are known here wait longest.
  const dropOldRequests = store.prepare(`
    DELETE FROM friend_requests WHERE target_id = @otherId AND sender_id IN (
      SELECT sender_id FROM friend_requests JOIN players ON id = sender_id
      WHERE target_id = @otherId
        AND NOT EXISTS (SELECT 1 FROM blocks WHERE player_id = @otherId AND blocked_id = sender_id)
      ORDER BY sender_id = @playerId DESC, first_round_at <= @earlier DESC, sent_at DESC
      LIMIT -1 OFFSET ${SIZES.friendRequests})`);
  const addBlock = change('INSERT OR IGNORE INTO blocks VALUES (@playerId, @otherId)');
  const removeBlock = change('DELETE FROM blocks WHERE player_id = @playerId AND blocked_id = @otherId');

  const blockListeners: PairListener[] = [];
  const unblockListeners: PairListener[] = [];

  // Mind the order: it is the other one who has asked. A request from somebody the player has
  // blocked does not count.
  const isAskedBy = (playerId: string, otherId: string) =>
    hasAsked(otherId, playerId) && !hasBlocked(playerId, otherId);

  // undefined means that there is no such player, null that no code has been given yet. After each
  // attempt to save, the loop reads again and returns only what is really stored.
  const codeOf = (playerId: string): string => {
    for (;;) {
      const code = friendCode.get(playerId) as string | null | undefined;
      if (code === undefined) throw new Refusal(404, 'Ce joueur n’est plus disponible.');
      if (code) return code;
      saveFriendCode.run(newFriendCode(), playerId);
    }
  };

  const request = (playerId: string, targetId: string) => {
    if (playerId === targetId) throw new Refusal(400, 'Vous ne pouvez pas vous ajouter vous-même.');
    if (!exists.get(targetId)) throw new Refusal(404, 'Ce joueur n’est plus disponible.');
    if (hasBlocked(playerId, targetId)) {
      throw new Refusal(409, 'Débloquez d’abord ce joueur pour lui envoyer une demande.');
    }
    const isKnown = areFriends(playerId, targetId) || hasAsked(playerId, targetId);
    // When the other has already asked, no second request is made; that one waits to be accepted.
    if (isKnown || hasAsked(targetId, playerId)) return false;
    saveRequest.run(playerId, targetId, timers.now());
    // Follows the saving because the new request takes part in the ranking, and takes the first
    // place. Then come senders whose first round is old enough, then the newest. Requests from
    // blocked senders neither take up room nor are removed here.
    dropOldRequests.run({ playerId, otherId: targetId, earlier: earlierDay(timers) });
    // The request is stored either way, but false keeps word of it from a player who has blocked
    // the sender.
    return !hasBlocked(targetId, playerId);
  };

  const accept = (playerId: string, targetId: string) => {
    // Comes before the check for a request, so that accepting twice returns false and does not end
    // in a 404.
    if (areFriends(playerId, targetId)) return false;
    if (!isAskedBy(playerId, targetId)) throw new Refusal(404, 'Cette demande n’est plus disponible.');
    dropRequests(playerId, targetId);
    return befriend(playerId, targetId);
  };

  // All four take the same pair and return a boolean, which lets act choose one by its name.
  const actions = { request, accept, decline: dropRequests, remove: separate };

  return {
    areFriends,
    isBlocked,
    // The order matters: with a request in each direction the answer is 'incoming', unless the
    // player has blocked the other; then it is 'outgoing'.
    relationOf: (playerId, otherId) => {
      if (areFriends(playerId, otherId)) return 'friends';
      if (isAskedBy(playerId, otherId)) return 'incoming';
      return hasAsked(playerId, otherId) ? 'outgoing' : 'none';
    },
    listOf: (playerId) => ({
      me: { friendCode: codeOf(playerId) },
      friends: friendsOf(playerId),
      incoming: incomingOf(playerId),
      outgoing: outgoingOf(playerId),
    }),
    act: store.transaction((action: FriendAction, playerId: string, targetId: string) =>
      actions[action](playerId, targetId),
    ),
    block: (playerId, targetId) => {
      if (playerId === targetId) throw new Refusal(400, 'Vous ne pouvez pas vous bloquer vous-même.');
      if (!exists.get(targetId)) throw new Refusal(404, 'Ce joueur n’est plus disponible.');
      const block = store.transaction(() => {
        // An array, because both deletions must run. With || the requests would stay whenever a
        // friendship had ended.
        const ended = [separate(playerId, targetId), dropRequests(playerId, targetId)];
        const isNew = addBlock(playerId, targetId);
        // Before the listeners, so that one which asks isBlocked gets the new answer.
        forget(playerId, targetId);
        // Blocking somebody a second time adds no row and calls nobody.
        if (isNew) for (const listener of blockListeners) listener(playerId, targetId);
        return ended.includes(true);
      });
      try {
        return block();
      } catch (error) {
        // A listener may have filled the cache again before the failure, with a block that has
        // just been rolled back.
        forget(playerId, targetId);
        throw error;
      }
    },
    unblock: (playerId, targetId) => {
      if (!removeBlock(playerId, targetId)) return;
      // isBlocked can still be true afterwards, namely when the other one blocks this player as
      // well.
      forget(playerId, targetId);
      for (const listener of unblockListeners) listener(playerId, targetId);
    },
    blockedBy,
    onBlock: (listener) => void blockListeners.push(listener),
    onUnblock: (listener) => void unblockListeners.push(listener),
  };
}
