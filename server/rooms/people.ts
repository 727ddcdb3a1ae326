import type { Store } from '../core/database';
import { humansOnlyIn, type RoomRecord } from './record';

export interface RoomPeople {
  /** The code of the one room that the player is in. */
  whereIs(playerId: string): string | undefined;
  /** Whoever changes to another room is in both for a moment: the new one comes first. */
  placesOf(playerId: string): string[];
  /** The codes of the rooms in which the player has said something, also of those that the player has left. */
  roomsWithWordsOf(playerId: string): string[];
}

/** Who is in which room, and who has been there. */
export function peopleStorage(store: Store) {
  const enter = store.prepare('REPLACE INTO room_people (player_id, code, is_here) VALUES (?, ?, 1)');
  const leave = store.prepare('UPDATE room_people SET is_here = 0 WHERE player_id = ? AND code = ?');
  const remove = store.prepare('DELETE FROM room_people WHERE code = ?');
  const places = store
    .prepare('SELECT code FROM room_people WHERE player_id = ? AND is_here ORDER BY id DESC')
    .pluck();
  // Somebody may have been in thousands of rooms, and to wake them all would take seconds.
  const roomsWithWordsOf = store
    .prepare(`
      SELECT code FROM room_people JOIN room_fields USING (code)
      WHERE player_id = @playerId AND field = 'messages' AND instr(value, @playerId)`)
    .pluck();

  return {
    note({ participants = [] }: Partial<RoomRecord>, room: RoomRecord): void {
      const before = { participants };
      for (const { id } of humansOnlyIn(room, before)) enter.run(id, room.code);
      for (const { id } of humansOnlyIn(before, room)) leave.run(id, room.code);
    },
    remove: (code: string) => void remove.run(code),
    whereIs: (playerId: string) => places.get(playerId) as string | undefined,
    placesOf: (playerId: string) => places.all(playerId) as string[],
    roomsWithWordsOf: (playerId: string) => roomsWithWordsOf.all({ playerId }) as string[],
  };
}
