/*
 * Sends a player's reaction to the room as a passing event: `rooms.tell` gets no function here
 * that would change the room's record. The host's setting and the seat are checked before the pace
 * is charged, so a refusal on those grounds costs the player nothing.
 */
import { randomBytes } from 'node:crypto';
import { z } from 'zod';
import { REACTIONS } from '../../../shared/conversation';
import { body, Refusal } from '../../core/http';
import { PLAYER } from '../../core/limits';
import { rateLimit } from '../../core/rate-limit';
import type { RoomServices } from '../access';
import { seatOf } from '../record';

const reactionInput = z.object({ emoji: z.enum(REACTIONS.map(({ emoji }) => emoji)) });

/** The little pictures that players throw over the table. */
export function registerReactions({ api, sessions, timers, rooms, roomOfMember }: RoomServices): void {
  const reacting = rateLimit(timers, PLAYER.reactions);

  api.post('/v1/rooms/:code/reaction', sessions.requirePlayer, async (c) => {
    const { emoji } = await body(c, reactionInput);
    const room = roomOfMember(c);
    const id = c.get('playerId');
    if (!room.conversation.reactions) throw new Refusal(403, 'L’hôte a désactivé les réactions.');
    if (!seatOf(room.game, id))
      throw new Refusal(409, 'Les réactions sont réservées aux joueurs de la partie.');
    reacting.take(id, 'Doucement ! Attendez un instant avant la prochaine réaction.');
    // The id is new for each accepted request, so the same picture sent twice in a row makes two
    // distinct reactions.
    const reaction = { id: randomBytes(8).toString('hex'), playerId: id, emoji };
    rooms.tell(room.code, { type: 'reaction', reaction });
    return c.json({ reaction });
  });
}
