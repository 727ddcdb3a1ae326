import type { Store } from '../core/database';
import { humansOnlyIn, type RoomRecord } from './record';

export interface RoomPeople {
  /** The code of the one room that the player is in. */
  whereIs(playerId: string): string | undefined;
  /** Whoever changes to another room is in both for a moment: the new one comes first. */
  placesOf(playerId: string): string[];
  /** Also of those that the player has left. */
  everyRoomOf(playerId: string): string[];
}

/** Who is in which room, and who has been there. */
export function peopleStorage(store: Store) {
  const enter = store.prepare('REPLACE INTO room_people (player_id, code, is_here) VALUES (?, ?, 1)');
  const leave = store.prepare('UPDATE room_people SET is_here = 0 WHERE player_id = ? AND code = ?');
  const remove = store.prepare('DELETE FROM room_people WHERE code = ?');
  const places = store
    .prepare('SELECT code FROM room_people WHERE player_id = ? AND is_here ORDER BY id DESC')
    .pluck();
  const everyRoomOf = store.prepare('SELECT code FROM room_people WHERE player_id = ?').pluck();

  return {
    note({ participants = [] }: Partial<RoomRecord>, room: RoomRecord): void {
      const before = { participants };
      for (const { id } of humansOnlyIn(room, before)) enter.run(id, room.code);
      for (const { id } of humansOnlyIn(before, room)) leave.run(id, room.code);
    },
    remove: (code: string) => void remove.run(code),
    whereIs: (playerId: string) => places.get(playerId) as string | undefined,
    placesOf: (playerId: string) => places.all(playerId) as string[],
    everyRoomOf: (playerId: string) => everyRoomOf.all(playerId) as string[],
  };
}
