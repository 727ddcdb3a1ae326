/*
 * Finds the handler for a message's type. The commands of the waiting room and of the salons are
 * joined here with those of the game, and handlerOf looks them up. A command made here first
 * checks the message against its shape, and then, where it has conditions, the sender's role or
 * the state of the game; what is not allowed is thrown as a Refusal.
 */
import { z } from 'zod';
import { changeConversation } from '../../shared/conversation';
import { SUITS } from '../../shared/game';
import type { RoomMessage } from '../../shared/protocol/room';
import { Refusal } from '../core/http';
import { command, type Handler, hostCommand } from './command';
import { exclude, leave } from './membership';
import { canJoinTable, canReclaim, leaveTable, playAction, reclaimSeat, startTournament } from './play';
import { updateParticipant } from './record';
import { SALON_COMMANDS } from './salons';
import { WAITING_COMMANDS } from './waiting';

const version = z.int().optional();
/**
 * The type picks the shape, so a 'play' without cardIds is refused, while a suit sent along with a
 * 'draw' is just dropped.
 */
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

const goAway = command({}, ({ room, id }) => leave(room, id));

/** What a room understands. Two things have two names, which pages have used at different places. */
const COMMANDS: Record<RoomMessage['type'], Handler> = {
  ...WAITING_COMMANDS,
  ...SALON_COMMANDS,
  action: command({ action }, ({ room, id }, input) => playAction(room, id, input.action)),
  watchHand: command({ targetId }, ({ room, id }, input) => {
    // An empty targetId passes the check and is stored as undefined, so the player then watches no
    // hand.
    updateParticipant(room, id, { watchId: input.targetId || undefined });
  }),
  reclaimTurn: command({}, ({ room, id }) => {
    if (!canReclaim(room, id)) throw new Refusal(409, 'Il n’y a pas de main à reprendre pour l’instant.');
    reclaimSeat(room, id);
  }),
  leaveTable: command({ withdraws: z.boolean().default(true) }, ({ room, id }, { withdraws }) =>
    leaveTable(room, id, withdraws),
  ),
  'return-lobby': command({}, ({ room, id }) => leaveTable(room, id, false)),
  joinTable: command({}, ({ room, id }) => {
    if (!canJoinTable(room, id))
      throw new Refusal(409, 'Vous ne pouvez pas rejoindre cette table pour l’instant.');
    updateParticipant(room, id, { atTable: true });
  }),
  'rematch-start': hostCommand({}, ({ room }) => {
    // The finished game is still in the room, which is why this can't be a waitingCommand: that
    // refuses as long as there is a game. A room without one fails this test, too.
    if (room.game?.phase !== 'tournamentOver') {
      throw new Refusal(409, 'Le tournoi n’est pas terminé.');
    }
    startTournament(room);
  }),
  kick: hostCommand({ targetId }, ({ room }, input) => exclude(room, input.targetId)),
  leaveSalon: goAway,
  leave: goAway,
  conversation: hostCommand(
    { settings: z.unknown().optional(), targetId: z.unknown().optional(), muted: z.unknown().optional() },
    ({ room }, change) => {
      const memberIds = room.participants.map((person) => person.id);
      try {
        // Assigned anew, not edited in place: the record is a shallow copy, and tellMembers
        // compares the conversation with the earlier one to decide whether to broadcast it.
        room.conversation = changeConversation(room.conversation, change, memberIds);
      } catch (error) {
        throw new Refusal(400, (error as Error).message);
      }
    },
  ),
};

export function handlerOf(type: string): Handler {
  // The type is whatever the page sent. A plain lookup would also find inherited names such as
  // 'constructor'.
  if (!Object.hasOwn(COMMANDS, type))
    throw new Refusal(400, 'Votre page n’est plus à jour. Rechargez-la, puis réessayez.');
  return COMMANDS[type as RoomMessage['type']];
}
