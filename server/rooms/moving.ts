import { enter, leave, type Person } from './membership';
import type { RoomRecord } from './record';
import type { Rooms } from './rooms';

export function leaveRoom(rooms: Rooms, id: string, code = rooms.whereIs(id)): void {
  if (code) rooms.change(code, (room) => leave(room, id));
}

/** A player is in one room at a time, but loses the old one only for a new one. */
export function settleIn(rooms: Rooms, id: string, newRoom: () => RoomRecord): RoomRecord {
  const former = rooms.whereIs(id);
  const room = newRoom();
  if (former && former !== room.code) leaveRoom(rooms, id, former);
  return room;
}

export const joinRoom = (rooms: Rooms, person: Person, code: string): RoomRecord =>
  settleIn(rooms, person.id, () => rooms.change(code, (room, now) => enter(room, person, now, rooms)));
