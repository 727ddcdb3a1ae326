import { z } from 'zod';
import type { Sessions } from '../accounts/sessions';
import { type Api, body } from '../core/http';
import type { Rooms } from '../rooms/rooms';
import type { Notices } from './notices';
import type { Relations } from './relations';

const friendAction = z.object({
  action: z.enum(['request', 'accept', 'decline', 'remove']),
  targetId: z.string(),
});

/** A player's friends, the requests between them, and the players who are kept away. */
export function registerFriends(
  api: Api,
  { requirePlayer }: Sessions,
  { tellPlayer }: Rooms,
  relations: Relations,
  notices: Notices,
): void {
  api.get('/v1/friends', requirePlayer, (c) => c.json(relations.listOf(c.get('playerId'))));

  api.post('/v1/friends', requirePlayer, async (c) => {
    const { action, targetId } = await body(c, friendAction);
    const id = c.get('playerId');
    if (relations.act(action, id, targetId)) {
      if (action === 'request') notices.add(targetId, 'friend-request', id);
      if (action === 'accept') notices.add(targetId, 'friend-accepted', id);
      tellPlayer(targetId, { type: 'friends-updated' });
    }
    return c.json(relations.listOf(id));
  });

  api.get('/v1/me/blocked', requirePlayer, (c) =>
    c.json({ players: relations.blockedBy(c.get('playerId')) }),
  );

  api.post('/v1/players/:id/block', requirePlayer, async (c) => {
    const { blocked } = await body(c, z.object({ blocked: z.boolean() }));
    const id = c.get('playerId');
    const targetId = c.req.param('id');
    if (blocked) {
      relations.block(id, targetId);
      tellPlayer(targetId, { type: 'friends-updated' });
    } else relations.unblock(id, targetId);
    return c.json({ blocked });
  });
}
