/*
 * Ties each message type of a room to a handler and to the shape its input must have. `handlerOf`
 * picks the handler, which parses the input, refuses anyone but the host where `hostMessage` wraps
 * it, and then works on the record. The handlers written here change the record in place and
 * return nothing, so they report a failure by throwing.
 */
import { z } from 'zod';
import { changeConversation } from '../../shared/conversation';
import { SUITS } from '../../shared/game';
import type { RoomMessage } from '../../shared/protocol/room';
import { Refusal } from '../core/http';
import { exclude, leave } from './membership';
import { type Handler, hostMessage, message } from './message';
import { canJoinTable, canReclaim, leaveTable, playAction, reclaimSeat, startTournament } from './play';
import { updateParticipant } from './record';
import { SALON_MESSAGES } from './salons';
import { WAITING_MESSAGES } from './waiting';

const version = z.int().optional();
const action = z.discriminatedUnion('type', [
  z.object({ type: z.literal('nextRound'), version }),
  z.object({ type: z.literal('draw'), version }),
  z.object({ type: z.literal('pass'), version }),
  z.object({
    type: z.literal('play'),
    cardIds: z.array(z.string().max(40)).max(12),
    suit: z.enum(SUITS).optional(),
    targetId: z.string().max(64).optional(),
    version,
  }),
]);
const targetId = z.string().max(64);

/** Every message that a room understands. */
const MESSAGES: Record<RoomMessage['type'], Handler> = {
  ...WAITING_MESSAGES,
  ...SALON_MESSAGES,
  action: message({ action }, ({ room, id }, input) => playAction(room, id, input.action)),
  watchHand: message({ targetId }, ({ room, id }, input) => {
    // An empty `targetId` is stored as undefined, so no empty id stays in the record.
    updateParticipant(room, id, { watchId: input.targetId || undefined });
  }),
  reclaimTurn: message({}, ({ room, id }) => {
    // The check comes before the change, since a handler that throws must leave the record as it
    // was.
    if (!canReclaim(room, id)) throw new Refusal(409, 'Il n’y a pas de main à reprendre pour l’instant.');
    reclaimSeat(room, id);
  }),
  leaveTable: message({ withdraws: z.boolean().default(true) }, ({ room, id }, { withdraws }) =>
    leaveTable(room, id, withdraws),
  ),
  'return-lobby': message({}, ({ room, id }) => leaveTable(room, id, false)),
  joinTable: message({}, ({ room, id }) => {
    if (!canJoinTable(room, id))
      throw new Refusal(409, 'Vous ne pouvez pas rejoindre cette table pour l’instant.');
    updateParticipant(room, id, { atTable: true });
  }),
  'rematch-start': hostMessage({}, ({ room }) => {
    // Without a game the phase is undefined, so such a room is refused just like one whose
    // tournament still runs.
    if (room.game?.phase !== 'tournamentOver') {
      throw new Refusal(409, 'Le tournoi n’est pas terminé.');
    }
    startTournament(room);
  }),
  kick: hostMessage({ targetId }, ({ room }, input) => exclude(room, input.targetId)),
  leaveSalon: message({}, ({ room, id }) => leave(room, id)),
  leave: message({}, ({ room, id }) => leave(room, id)),
  conversation: hostMessage(
    { settings: z.unknown().optional(), targetId: z.unknown().optional(), muted: z.unknown().optional() },
    ({ room }, change) => {
      const memberIds = room.participants.map((person) => person.id);
      // The three fields arrive as unknown, so checking them falls to `changeConversation`. When
      // it throws, nothing is assigned and the sender gets its message with a 400.
      try {
        room.conversation = changeConversation(room.conversation, change, memberIds);
      } catch (error) {
        throw new Refusal(400, (error as Error).message);
      }
    },
  ),
};

export function handlerOf(type: string): Handler {
  // A plain lookup would also find inherited names: `constructor` would pass for a handler. Asking
  // for own keys also makes the cast below hold.
  if (!Object.hasOwn(MESSAGES, type))
    throw new Refusal(400, 'Votre page n’est plus à jour. Rechargez-la, puis réessayez.');
  return MESSAGES[type as RoomMessage['type']];
}
