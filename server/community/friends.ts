/*
 * Serves the routes through which a signed-in player reads the friend list, acts on friend
 * requests, and blocks or unblocks others. An action passes its schema and goes to relations.act;
 * when that reports a change, the target is told to refresh, and a request or an acceptance also
 * leaves a notice. Both friends routes answer through listOf, so a write returns the same filtered
 * list as a read.
 */
import { z } from 'zod';
import type { FriendList } from '../../shared/protocol/friends';
import { body } from '../core/http';
import { PLAYER } from '../core/limits';
import { playerLimit } from '../core/rate-limit';
import type { Services } from '../services';
import type { Notices } from './notices';
import { strangersPlaces } from './strangers';

const friendAction = z.object({
  action: z.enum(['request', 'accept', 'decline', 'remove']),
  targetId: z.string().max(64),
});
const block = z.object({ blocked: z.boolean() });

/** A player's friends, the requests between them, and the players who are kept away. */
export function registerFriends(services: Services, notices: Notices): void {
  const { api, sessions, timers, rooms, relations, sanctions } = services;
  const { requirePlayer } = sessions;
  // Answers don't count: whoever is asked a lot has to give many.
  const limitRequests = playerLimit(timers, PLAYER.friendRequests);
  const limitBlocks = playerLimit(timers, PLAYER.blocks);
  // The arguments are swapped because the request is taken back as if its target had declined it.
  // The notice is withdrawn only if there was still a request to decline.
  const takePlace = strangersPlaces(services, (senderId, targetId) => {
    if (relations.act('decline', targetId, senderId)) notices.withdrawRequest(targetId, senderId);
  });
  /** Whoever is banned reaches nobody with a question, nor with a name taken since. */
  const listOf = (id: string): FriendList => {
    const list = relations.listOf(id);
    // Only incoming requests are filtered; the rest of the list passes through as relations gives
    // it.
    return { ...list, incoming: list.incoming.filter((sender) => !sanctions.isBanned(sender.id)) };
  };
  api.get('/v1/friends', requirePlayer, (c) => c.json(listOf(c.get('playerId'))));

  api.post('/v1/friends', requirePlayer, async (c) => {
    const { action, targetId } = await body(c, friendAction);
    const id = c.get('playerId');
    if (action === 'request') {
      // Both checks stand before relations.act, so a request that they refuse leaves no trace
      // there.
      sanctions.requirePlay(id);
      limitRequests(c);
    }
    // When nothing changes, nobody is notified, but the player still gets the current list.
    if (relations.act(action, id, targetId)) {
      if (action === 'request') {
        takePlace(c, targetId);
        notices.add(targetId, 'friend-request', id);
      }
      if (action === 'accept') notices.add(targetId, 'friend-accepted', id);
      rooms.tellPlayer(targetId, { type: 'friends-updated' });
    }
    return c.json(listOf(id));
  });

  api.get('/v1/me/blocked', requirePlayer, (c) =>
    c.json({ players: relations.blockedBy(c.get('playerId')) }),
  );

  api.post('/v1/players/:id/block', requirePlayer, async (c) => {
    const { blocked } = await body(c, block);
    const id = c.get('playerId');
    const targetId = c.req.param('id');
    if (blocked) {
      // Only blocking is counted; lifting a block never meets this limit.
      limitBlocks(c);
      if (relations.block(id, targetId)) rooms.tellPlayer(targetId, { type: 'friends-updated' });
    } else relations.unblock(id, targetId);
    return c.json({ blocked });
  });
}
