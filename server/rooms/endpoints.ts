/*
 * Puts the rooms together and connects them with the rest of the server. registerRooms creates
 * them, lets them follow what happens to players, and hands the completed services to each group
 * of endpoints. A message of the game passes the check of membership, the test for repeats and the
 * rate limit before its handler is looked up; the edit itself then runs inside a single
 * rooms.change.
 */
import { z } from 'zod';
import { body } from '../core/http';
import { PLAYER } from '../core/limits';
import { playerLimit } from '../core/rate-limit';
import type { Services } from '../services';
import { findRoomOfMember, type RoomServices, showRoom } from './access';
import { handlerOf } from './commands';
import { registerEntrance } from './entrance';
import { registerEvents } from './events';
import { introduceAnew } from './membership';
import { leaveRoom } from './moving';
import type { RoomRecord } from './record';
import { createRooms, type Rooms } from './rooms';
import { sizeOfSalon } from './salons';
import { followSanctions } from './sanctions';
import { roomStorage } from './storage';
import { iceServers, NO_HELP } from './talk/ice-servers';
import { registerMessages } from './talk/messages';
import { registerReactions } from './talk/reactions';
import type { TalkRules } from './talk/rules';
import { registerVoice } from './talk/voice';

const KEPT_REQUESTS = 30;

/** The rooms in which people play together, and everything that their members ask of them. */
export function registerRooms(others: Omit<Services, 'rooms'>): Rooms {
  const talkRules: TalkRules = {
    ...others.sanctions,
    ...others.relations,
    iceServers: (playerId, now) => iceServers(others.voices ?? NO_HELP, playerId, now),
  };
  // The order counts: the rooms need the rules of talk, and findRoomOfMember below needs the
  // rooms.
  const rooms = createRooms(roomStorage(others.store), others.timers, others.turns, talkRules);
  const services = { ...others, rooms, talkRules };
  const roomServices: RoomServices = { ...services, roomOfMember: findRoomOfMember(services) };

  followPlayers(services);
  followSanctions(services);
  registerEntrance(services);
  registerEvents(roomServices);
  registerGame(roomServices);
  registerMessages(roomServices);
  registerReactions(roomServices);
  registerVoice(roomServices);
  return rooms;
}

/** What becomes of a player elsewhere shows in the room at once. */
function followPlayers({ sessions, profiles, relations, rooms }: Services): void {
  sessions.onDelete((id) => leaveRoom(rooms, id));
  profiles.onChange((id) => {
    const room = rooms.find(rooms.whereIs(id) ?? '');
    if (room) rooms.change(room.code, (room) => introduceAnew(room, profiles.personOf(id)));
  });
  const areTogether = (id: string, otherId: string) => {
    const code = rooms.whereIs(id);
    // Two players who are in no room both have undefined here, and would count as together without
    // the first test.
    return code !== undefined && code === rooms.whereIs(otherId);
  };
  // At the same table, the two lose each other's words and voices, and have them back.
  const showAnew = (id: string, otherId: string) => {
    const code = rooms.whereIs(id) ?? '';
    // The edit is empty on purpose: going through rooms.change is what shows the room again. A
    // room that is not awake is left alone.
    if (areTogether(id, otherId) && rooms.isAwake(code)) rooms.change(code, () => {});
  };
  relations.onBlock(showAnew);
  relations.onUnblock(showAnew);
  profiles.showPhotos(areTogether);
}

/**
 * Loose, because the handler parses the same message again with its own shape; a strict or plain
 * object would refuse or drop the fields it needs.
 */
const anyMessage = z.looseObject({ type: z.string(), page: z.string().optional() });

/** The room as it is, and what its members do there. */
function registerGame(services: RoomServices): void {
  const { api, keep, sessions, timers, rooms, rights, roomOfMember } = services;
  const limitMessages = playerLimit(timers, PLAYER.roomMessages);

  api.get('/v1/rooms/:code/presence', sessions.requirePlayer, (c) => {
    const room = roomOfMember(c);
    const reply = showRoom(c, services, room);
    rooms.noteLook(c.get('playerId'), room.code);
    return reply;
  });

  api.post('/v1/rooms/:code/message', sessions.requirePlayer, async (c) => {
    const message = await body(c, anyMessage);
    const room = roomOfMember(c);
    const [id, request] = [c.get('playerId'), c.get('request')];
    // A request that is sent again gets the room as it is now. It is not carried out twice, and as
    // this comes before the limit, it doesn't count there either.
    if (request && room.requests?.includes(request)) return showRoom(c, services, room);
    limitMessages(c);
    const ownSalon = ({ proposals }: RoomRecord) => proposals.find(({ ownerId }) => ownerId === id);
    const handle = handlerOf(message.type);
    const call = { id, rights: () => rights.listOf(id), decks: () => rights.of(id).deckCount };
    const change = (changed: RoomRecord) => {
      handle({ ...call, room: changed }, message);
      // Only the difference is counted: a salon of 7000 that replaces one of 5000 adds 2000, and a
      // smaller one gives a negative number. This has to follow the handler, since 'changed' holds
      // the new salon only then, while 'room' still holds the old one.
      if (message.type === 'proposeSalon')
        keep(c, sizeOfSalon(ownSalon(changed)) - sizeOfSalon(ownSalon(room)));
      // A new array, as the old one still belongs to the record before the change. The 31st
      // request pushes out the oldest.
      if (request) changed.requests = [...(changed.requests ?? []), request].slice(-KEPT_REQUESTS);
    };
    const changed = rooms.change(room.code, change);
    // A sender that names no page, or for whom hearAction has nothing to return, gets the whole
    // view of the room.
    const onItsWay = message.page && rooms.hearAction(room.code, id, message.page);
    return onItsWay ? c.json(onItsWay) : showRoom(c, services, changed);
  });
}
