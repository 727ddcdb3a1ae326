import type { Context } from 'hono';
import { body, type Env } from '../core/http';
import type { Services } from '../services';
import { codeOf, showRoom } from './access';
import { entryRefusal } from './membership';
import { joinRoom, moving, settleIn } from './moving';
import { newRoom, newRoomInput } from './new-room';
import { participantOf, type RoomRecord, seatOf } from './record';
import { namedRefusal } from './refusals';
import { sizeOfSalon } from './salons';
import { requireDecks } from './waiting';
import { wrongCodes } from './wrong-codes';

/** What a room takes with an evening's words in it. The salons that its members bring are counted apart. */
const ROOM_BYTES = 25_000;

const ownRoom = newRoomInput.extend(moving.shape);

/** How players open a room, and get into one whose code they know. */
export function registerEntrance(services: Services): void {
  const { api, keep, sessions, profiles, sanctions, timers, rights, rooms } = services;
  const { requirePlayer } = sessions;
  const tries = wrongCodes(timers);

  api.post('/v1/rooms', requirePlayer, async (c) => {
    const { leavesRoom, ...input } = await body(c, ownRoom);
    const id = c.get('playerId');
    sanctions.requirePlay(id);
    requireDecks(input.deckCount, rights.of(id).deckCount);
    const add = () => {
      const room = newRoom(profiles.personOf(id), input, timers.now(), rights.listOf(id));
      keep(c, ROOM_BYTES + sizeOfSalon(room.selectedSalon));
      return rooms.add(room);
    };
    return showRoom(c, services, settleIn(rooms, id, leavesRoom, add));
  });

  /** The room that the code leads the player to. Trying out codes is slowed down. */
  const roomBehind = (c: Context<Env>): RoomRecord => {
    const id = c.get('playerId');
    const code = codeOf(c);
    const known = rooms.find(code);
    if (known && participantOf(known, id)) return known;
    tries.check(c);
    // Whoever has a seat in the tournament, or was shut out, is known by the room's own code.
    const isKnown = known && (seatOf(known.game, id) || known.excludedIds.includes(id));
    const room = isKnown ? known : rooms.findByInvite(code);
    if (room) return room;
    if (known) throw namedRefusal('code-replaced');
    tries.note(c);
    throw namedRefusal('room-missing');
  };

  api.post('/v1/rooms/:code/join', requirePlayer, async (c) => {
    const { leavesRoom } = await body(c, moving);
    const id = c.get('playerId');
    sanctions.requirePlay(id);
    const { code } = roomBehind(c);
    return showRoom(c, services, joinRoom(rooms, profiles.personOf(id), code, leavesRoom));
  });

  // Whoever waits for the end of a game asks again and again, and is no member for that.
  api.get('/v1/rooms/:code/status', requirePlayer, (c) => {
    const id = c.get('playerId');
    const room = roomBehind(c);
    const refusal = participantOf(room, id) ? undefined : entryRefusal(room, id, rooms);
    const code = refusal?.details.code;
    if (code === 'room-moderated') throw refusal;
    return c.json({ canReturn: !refusal, isPlaying: code === 'room-playing' });
  });
}
