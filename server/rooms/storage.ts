import type { Store } from '../core/database';
import type { RoomRecord } from './record';
import { resultStorage } from './results';

export interface RoomStorage {
  /** Writes the fields that differ from the record as it was, and the results of a round that has ended; all or none. */
  save(before: Partial<RoomRecord>, room: RoomRecord): void;
  remove(code: string): void;
  load(): RoomRecord[];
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
  const read = store.prepare('SELECT code, field, value FROM room_fields');
  const noteAlive = store.prepare(
    `INSERT INTO server_life (id, alive_at) VALUES (1, ?) ON CONFLICT (id) DO UPDATE SET alive_at = excluded.alive_at`,
  );
  const lastAlive = store.prepare('SELECT alive_at FROM server_life').pluck();

  const noteResults = resultStorage(store);

  return {
    save: store.transaction((before: Partial<RoomRecord>, room: RoomRecord) => {
      for (const field of Object.keys(room) as (keyof RoomRecord)[]) {
        if (room[field] !== before[field]) write.run(room.code, field, JSON.stringify(room[field]));
      }
      noteResults(before, room);
    }),
    remove: store.transaction((code: string) => {
      remove.run(code);
      removeRecordings.run(code);
    }),
    load: () => {
      const rooms = new Map<string, Record<string, unknown>>();
      for (const { code, field, value } of read.iterate() as Iterable<
        Record<'code' | 'field' | 'value', string>
      >) {
        if (!rooms.has(code)) rooms.set(code, {});
        rooms.get(code)![field] = JSON.parse(value);
      }
      return [...rooms.values()] as unknown as RoomRecord[];
    },
    noteAlive: (now) => void noteAlive.run(now),
    lastAlive: () => lastAlive.get() as number | undefined,
  };
}
