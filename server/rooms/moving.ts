import { z } from 'zod';
import { enter, entryRefusal, leave, type Person } from './membership';
import { humansOf, isAway, isQualified, isRunning, participantOf, type RoomRecord } from './record';
import { namedRefusal } from './refusals';
import type { Rooms } from './rooms';

/** What each request that leads into a room may say: the player knows that the room where they are goes on without them. */
export const moving = z.object({ leavesRoom: z.boolean().default(false) });

/** The room in whose running tournament the player has a place that would be lost elsewhere. */
export function tableOf(rooms: Rooms, id: string): RoomRecord | undefined {
  const room = rooms.find(rooms.whereIs(id) ?? '');
  return room && isQualified(room.game, id) ? room : undefined;
}

/** Others wait there with the player for the next game. */
const hasCompany = (room: RoomRecord, id: string) =>
  !isRunning(room.game) && humansOf(room).some((other) => other.id !== id && !isAway(room, other.id));

/** Nobody gives up a running game without having been asked. */
export function requireFreedom(rooms: Rooms, id: string, leavesRoom: boolean): void {
  if (!leavesRoom && tableOf(rooms, id)) throw namedRefusal('seated-elsewhere');
}

/** Nor does anybody leave friends who wait with them for whomever a search may find. */
export function requireParting(rooms: Rooms, id: string, leavesRoom: boolean): void {
  requireFreedom(rooms, id, leavesRoom);
  const room = rooms.find(rooms.whereIs(id) ?? '');
  if (!leavesRoom && room && hasCompany(room, id)) throw namedRefusal('seated-elsewhere');
}

/** A room that has slept may turn out to be over. */
export function leaveRoom(rooms: Rooms, id: string, code = rooms.whereIs(id) ?? ''): void {
  if (rooms.find(code)) rooms.change(code, (room) => leave(room, id));
}

/** A player is in one room at a time, but loses the old one only for a new one, be it after a restart in between. */
export function settleIn(
  rooms: Rooms,
  id: string,
  leavesRoom: boolean,
  newRoom: () => RoomRecord,
): RoomRecord {
  requireFreedom(rooms, id, leavesRoom);
  const room = newRoom();
  for (const code of rooms.placesOf(id)) if (code !== room.code) leaveRoom(rooms, id, code);
  return room;
}

/** For a member of the room it changes nothing. */
export function joinRoom(rooms: Rooms, person: Person, code: string, leavesRoom: boolean): RoomRecord {
  const { id } = person;
  const room = rooms.find(code)!;
  const isMember = participantOf(room, id) !== undefined;
  // Nobody is asked to give up a game for a room that doesn't take them.
  const refusal = isMember ? undefined : entryRefusal(room, id, rooms);
  if (refusal) throw refusal;
  const isHere = rooms.whereIs(id) === code;
  return settleIn(rooms, id, leavesRoom || isHere, () =>
    isMember ? room : rooms.change(code, (room, now) => enter(room, person, now, rooms)),
  );
}
