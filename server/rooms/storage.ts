import type { Store } from '../core/database';
import { logError } from '../core/log';
import type { RoomRecord } from './record';
import { resultStorage } from './results';

export interface RoomStorage {
  /** Writes the fields that differ from the record as it was, and the results of a round that has ended; all or none. */
  save(before: Partial<RoomRecord>, room: RoomRecord): void;
  remove(code: string): void;
  /** Removes one of a room's recordings beforehand; false when there is none left. */
  removeRecording(code: string): boolean;
  /** Hands over each room. One that can't be read, or isn't taken, is set aside, and leaves the others alone. */
  load(take: (record: RoomRecord) => void): void;
  /** Notes that the server is up, so that a later start knows how long it was away. */
  noteAlive(now: number): void;
  lastAlive(): number | undefined;
}

export function roomStorage(store: Store): RoomStorage {
  const write = store.prepare(
    `INSERT INTO room_fields (code, field, value) VALUES (?, ?, ?)
     ON CONFLICT (code, field) DO UPDATE SET value = excluded.value`,
  );
  const remove = store.prepare('DELETE FROM room_fields WHERE code = ?');
  const removeRecordings = store.prepare('DELETE FROM recordings WHERE code = ?');
  const removeRecording = store.prepare(
    'DELETE FROM recordings WHERE id = (SELECT id FROM recordings WHERE code = ? LIMIT 1)',
  );
  const codes = store.prepare('SELECT DISTINCT code FROM room_fields').pluck();
  const read = store.prepare('SELECT field, value FROM room_fields WHERE code = ?').raw();
  const keepDamaged = store.prepare(
    'INSERT INTO damaged_rooms SELECT ?, code, field, value FROM room_fields WHERE code = ?',
  );
  const noteAlive = store.prepare(
    `INSERT INTO server_life (id, alive_at) VALUES (1, ?) ON CONFLICT (id) DO UPDATE SET alive_at = excluded.alive_at`,
  );
  const lastAlive = store.prepare('SELECT alive_at FROM server_life').pluck();

  const noteResults = resultStorage(store);

  const removeRoom = store.transaction((code: string) => {
    remove.run(code);
    removeRecordings.run(code);
  });
  const setAside = store.transaction((code: string) => {
    keepDamaged.run(Date.now(), code);
    removeRoom(code);
  });

  return {
    save: store.transaction((before: Partial<RoomRecord>, room: RoomRecord) => {
      for (const field of Object.keys(room) as (keyof RoomRecord)[]) {
        if (room[field] !== before[field]) write.run(room.code, field, JSON.stringify(room[field]));
      }
      noteResults(before, room);
    }),
    remove: removeRoom,
    removeRecording: (code) => removeRecording.run(code).changes > 0,
    load: (take) => {
      for (const code of codes.all() as string[]) {
        try {
          const fields = (read.all(code) as [string, string][]).map(([name, value]) => [
            name,
            JSON.parse(value),
          ]);
          take(Object.fromEntries(fields));
        } catch (error) {
          logError(`Room ${code} is damaged; the table damaged_rooms keeps what is left of it`, error);
          setAside(code);
        }
      }
    },
    noteAlive: (now) => void noteAlive.run(now),
    lastAlive: () => lastAlive.get() as number | undefined,
  };
}
