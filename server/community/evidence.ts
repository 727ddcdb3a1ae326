import type { ChatMessage } from '../../shared/protocol/room';
import { SIZES } from '../core/limits';
import { participantOf } from '../rooms/record';
import type { Rooms } from '../rooms/rooms';
import type { Services } from '../services';

/** What stood on the reporting player's screen, as far as words can say it. */
export interface Seen {
  bio?: string;
  languages?: string;
  /** Only of a report that was made there. */
  room?: { name: string; messages: readonly ChatMessage[] };
}

export interface Evidence {
  /** Notes what the report is about: by tomorrow the player may look otherwise, and the room be gone. */
  take(reportId: string, reporterId: string, targetId: string, roomCode: string): void;
}

export function keepEvidence(
  { store, rooms }: Pick<Services, 'store'> & { rooms: Pick<Rooms, 'find'> },
  most: number = SIZES.evidence,
): Evidence {
  const profile = store.prepare(`
    SELECT profile ->> 'bio' AS bio, profile ->> 'languages' AS languages, image AS photo
    FROM players LEFT JOIN photos ON player_id = id AND profile ->> 'avatar' = 'photo' WHERE id = ?`);
  const save = store.prepare(
    'INSERT INTO report_evidence (report_id, size, seen, photo) VALUES (?, ?, ?, ?)',
  );
  const total = store.prepare('SELECT sum(size) FROM report_evidence').pluck();
  // Nobody pushes others' reports out with many of their own.
  const dropOne = store.prepare(`
    DELETE FROM report_evidence WHERE report_id = (
      SELECT id FROM reports JOIN report_evidence ON report_id = id WHERE reporter_id = (
        SELECT reporter_id FROM reports JOIN report_evidence ON report_id = id
        GROUP BY reporter_id ORDER BY sum(size) DESC LIMIT 1)
      ORDER BY created_at LIMIT 1)`);

  return {
    take: (reportId, reporterId, targetId, roomCode) => {
      const { photo, ...words } = profile.get(targetId) as Seen & { photo: Buffer | null };
      const room = rooms.find(roomCode);
      const isThere = room && participantOf(room, reporterId);
      const seen: Seen = { ...words, ...(isThere && { room: { name: room.name, messages: room.messages } }) };
      const text = JSON.stringify(seen);
      save.run(reportId, text.length + (photo?.length ?? 0), text, photo);
      while ((total.get() as number) > most) dropOne.run();
    },
  };
}
