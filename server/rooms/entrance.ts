import { newcomersLimit } from '../accounts/regulars';
import { body } from '../core/http';
import { NETWORK } from '../core/limits';
import type { Services } from '../services';
import { codeOf, showRoom } from './access';
import { entryRefusal } from './membership';
import { joinRoom, settleIn } from './moving';
import { newRoom, newRoomInput } from './new-room';
import { participantOf, seatOf } from './record';
import { namedRefusal } from './refusals';
import { requireDecks } from './waiting';
import { wrongCodes } from './wrong-codes';

/** How players open a room, and get into one whose code they know. */
export function registerEntrance(services: Services): void {
  const { api, store, sessions, profiles, sanctions, timers, rights, rooms } = services;
  const { requirePlayer } = sessions;
  const tries = wrongCodes(timers);
  const limitRooms = newcomersLimit(store, timers, NETWORK.newRooms);

  api.post('/v1/rooms', requirePlayer, async (c) => {
    const input = await body(c, newRoomInput);
    limitRooms(c);
    const id = c.get('playerId');
    sanctions.requirePlay(id);
    requireDecks(input.deckCount, rights.of(id).deckCount);
    const add = () => rooms.add(newRoom(profiles.personOf(id), input, timers.now(), rights.listOf(id)));
    return showRoom(c, services, settleIn(rooms, id, add));
  });

  api.post('/v1/rooms/:code/join', requirePlayer, (c) => {
    const id = c.get('playerId');
    sanctions.requirePlay(id);
    const code = codeOf(c);
    const known = rooms.find(code);
    if (known && participantOf(known, id)) return showRoom(c, services, known);
    tries.check(c);
    // Whoever has a seat in the tournament, or was shut out, is known by the room's own code.
    const isKnown = known && (seatOf(known.game, id) || known.excludedIds.includes(id));
    const room = isKnown ? known : rooms.findByInvite(code);
    if (room) return showRoom(c, services, joinRoom(rooms, profiles.personOf(id), room.code));
    if (known) throw namedRefusal('code-replaced');
    tries.note(c);
    throw namedRefusal('room-missing');
  });

  api.get('/v1/rooms/:code/status', requirePlayer, (c) => {
    const id = c.get('playerId');
    const room = rooms.find(codeOf(c));
    if (!room || !(participantOf(room, id) || seatOf(room.game, id))) throw namedRefusal('room-gone');
    return c.json({ canReturn: !!participantOf(room, id) || !entryRefusal(room, id, rooms) });
  });
}
