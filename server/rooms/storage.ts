import type { Store } from '../core/database';
import { logError } from '../core/log';
import { peopleStorage, type RoomPeople } from './people';
import type { RoomRecord } from './record';
import { resultStorage } from './results';

/** What somebody outside may be told of a room. */
export type Glance = Pick<
  RoomRecord,
  'name' | 'participants' | 'excludedIds' | 'capacity' | 'rules' | 'deckCount'
>;

export interface RoomStorage extends RoomPeople {
  /** Writes the fields that differ from the record as it was, and the results of a round that has ended; all or none. */
  save(before: Partial<RoomRecord>, room: RoomRecord): void;
  remove(code: string): void;
  /** Removes one of a room's recordings beforehand; false when there is none left. */
  removeRecording(code: string): boolean;
  /** Reads a room. One that can't be read, or isn't taken, is set aside. */
  load(code: string, take: (saved: RoomRecord) => RoomRecord): RoomRecord | undefined;
  /** Reads only that of the room. */
  glance(code: string): Glance | undefined;
  /** The code of the room that newcomers enter with this one. */
  findByInvite(inviteCode: string): string | undefined;
  /** Whether a room has this code, or had it for newcomers last. */
  isTaken(code: string): boolean;
  /** How many bytes are written of a room. */
  sizeOf(code: string): number;
  /** Since when nobody is in the room. */
  leftAt(code: string): number | undefined;
  /** The codes of the rooms that people have left last, until all of them have so many bytes. */
  lastLeft(most: number): string[];
  /** The codes of rooms in which nobody has done anything since then. */
  unusedSince(time: number, most: number): string[];
  /** Notes that the server is up, so that a later start knows how long it was away. */
  noteAlive(now: number): void;
  /** After a start: the rooms in which people were have stood still since the server was last up. */
  stopAll(): void;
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
  const read = store.prepare('SELECT field, value FROM room_fields WHERE code = ?').raw();
  const readGlance = store
    .prepare(`
      SELECT field, value FROM room_fields
      WHERE code = ? AND field IN ('name', 'participants', 'excludedIds', 'capacity', 'rules', 'deckCount')`)
    .raw();
  const findByInvite = store
    .prepare(`SELECT code FROM room_fields WHERE field = 'inviteCode' AND value = json_quote(?)`)
    .pluck();
  const leftAt = store
    .prepare(`SELECT json_extract(value, '$') FROM room_fields WHERE code = ? AND field = 'stoppedAt'`)
    .pluck();
  // Both times are numbers written as JSON, and `null` counts as none.
  const lastLeft = store
    .prepare(`
      SELECT code FROM room_fields WHERE field = 'stoppedAt' ORDER BY CAST(value AS INTEGER) DESC`)
    .pluck();
  const sizeOf = store.prepare('SELECT sum(octet_length(value)) FROM room_fields WHERE code = ?').pluck();
  const unusedSince = store
    .prepare(`
      SELECT code FROM room_fields WHERE field = 'usedAt' AND CAST(value AS INTEGER) < ? LIMIT ?`)
    .pluck();
  const stopAll = store.prepare(`
    UPDATE room_fields SET value = coalesce((SELECT alive_at FROM server_life), 0)
    WHERE field = 'stoppedAt' AND CAST(value AS INTEGER) = 0`);
  const keepDamaged = store.prepare(
    'INSERT INTO damaged_rooms SELECT ?, code, field, value FROM room_fields WHERE code = ?',
  );
  const noteAlive = store.prepare(
    `INSERT INTO server_life (id, alive_at) VALUES (1, ?) ON CONFLICT (id) DO UPDATE SET alive_at = excluded.alive_at`,
  );

  const people = peopleStorage(store);
  const noteResults = resultStorage(store);

  const removeRoom = store.transaction((code: string) => {
    remove.run(code);
    removeRecordings.run(code);
    people.remove(code);
  });
  const setAside = store.transaction((code: string) => {
    keepDamaged.run(Date.now(), code);
    removeRoom(code);
  });

  const recordOf = <Result>(code: string, rows: unknown[], take: (saved: RoomRecord) => Result) => {
    const fields = rows as [string, string][];
    if (!fields.length) return undefined;
    try {
      const saved = Object.fromEntries(fields.map(([name, value]) => [name, JSON.parse(value)]));
      return take(saved as unknown as RoomRecord);
    } catch (error) {
      logError(`Room ${code} is damaged; the table damaged_rooms keeps what is left of it`, error);
      setAside(code);
      return undefined;
    }
  };

  return {
    ...people,
    save: store.transaction((before: Partial<RoomRecord>, room: RoomRecord) => {
      for (const field of Object.keys(room) as (keyof RoomRecord)[]) {
        if (room[field] !== before[field]) write.run(room.code, field, JSON.stringify(room[field]));
      }
      people.note(before, room);
      noteResults(before, room);
    }),
    remove: removeRoom,
    removeRecording: (code) => removeRecording.run(code).changes > 0,
    load: (code, take) => recordOf(code, read.all(code), take),
    glance: (code) => recordOf(code, readGlance.all(code), (saved) => saved),
    findByInvite: (inviteCode) => findByInvite.get(inviteCode) as string | undefined,
    isTaken: (code) => read.get(code) !== undefined || findByInvite.get(code) !== undefined,
    sizeOf: (code) => sizeOf.get(code) as number,
    leftAt: (code) => (leftAt.get(code) as number | null | undefined) ?? undefined,
    lastLeft: (most) => {
      const codes: string[] = [];
      let total = 0;
      for (const code of lastLeft.iterate() as Iterable<string>) {
        total += sizeOf.get(code) as number;
        if (total > most) break;
        codes.push(code);
      }
      return codes;
    },
    unusedSince: (time, most) => unusedSince.all(time, most) as string[],
    noteAlive: (now) => void noteAlive.run(now),
    stopAll: () => void stopAll.run(),
  };
}
