import type { AudioType } from '../../../shared/protocol/talk';
import type { Store } from '../../core/database';
import { SIZES } from '../../core/limits';

export interface Recording {
  type: AudioType;
  audio: Buffer;
}

/** A recording that is read piece by piece, as its listener takes it: a slow one holds none of it in memory. */
interface StoredRecording {
  type: AudioType;
  size: number;
  pieces: Iterable<Buffer>;
}

export interface Recordings {
  save(code: string, messageId: string, authorId: string, recording: Recording): void;
  find(code: string, messageId: string): StoredRecording | undefined;
  /** Lets go of what belongs to none of these messages, and of what is too much for one room. */
  keep(code: string, messageIds: readonly string[]): void;
}

/** How each kind of recording begins, and where. The listeners' browsers would open whatever else it is. */
const BEGINNINGS: Record<AudioType, [sign: string, at: number]> = {
  'audio/webm;codecs=opus': ['\x1a\x45\xdf\xa3', 0],
  'audio/mp4': ['ftyp', 4],
  'audio/ogg;codecs=opus': ['OggS', 0],
};

export function isRecording({ type, audio }: Recording): boolean {
  const [sign, at] = BEGINNINGS[type];
  return audio.toString('latin1', at, at + sign.length) === sign;
}

const PIECE = 128 * 1024;

/** All recordings are added up only now and then. */
const LOOK_AFTER = 10;

/**
 * What is too much of these recordings: the oldest of whoever holds most go first, so that nobody pushes out the others'.
 * To each belongs what its author holds from there to the latest one, and the largest such sums go. The sizes are taken
 * from their index beforehand, or the sound itself would be copied into the sums.
 */
const tooMuch = (which: string, most: number) => `
  WITH sizes AS MATERIALIZED (SELECT id, author_id, length(audio) AS size FROM recordings ${which})
  SELECT id FROM (
    SELECT id, sum(size) OVER (ORDER BY held, id) AS total FROM (
      SELECT id, size, sum(size) OVER (PARTITION BY author_id ORDER BY id DESC) AS held FROM sizes
    )
  ) WHERE total > ${most}`;

/** The sound of recorded messages; it ends with the message or with the room. */
export function openRecordings(store: Store): Recordings {
  const insert = store.prepare(
    'INSERT INTO recordings (code, message_id, author_id, type, audio) VALUES (?, ?, ?, ?, ?)',
  );
  const find = store.prepare(
    'SELECT type, length(audio) AS size FROM recordings WHERE code = ? AND message_id = ?',
  );
  const read = store
    .prepare(`SELECT substr(audio, ?, ${PIECE}) FROM recordings WHERE code = ? AND message_id = ?`)
    .pluck();
  function* piecesOf(code: string, messageId: string, size: number) {
    for (let from = 1; from <= size; from += PIECE) {
      const piece = read.get(from, code, messageId) as Buffer | undefined;
      if (!piece) throw new Error('A recording has gone while somebody was fetching it');
      yield piece;
    }
  }
  const keep = store.prepare(`
    DELETE FROM recordings WHERE code = @code AND (
      message_id NOT IN (SELECT value FROM json_each(@ids))
      OR id IN (${tooMuch('WHERE code = @code', SIZES.recordingsOfRoom)})
    )`);
  const makeRoom = store.prepare(
    `DELETE FROM recordings WHERE id IN (${tooMuch('', SIZES.recordingsOfAll)})`,
  );
  let saved = 0;
  return {
    save: (code, messageId, authorId, { type, audio }) => {
      insert.run(code, messageId, authorId, type, audio);
      if (++saved % LOOK_AFTER === 0) makeRoom.run();
    },
    find: (code, messageId) => {
      const found = find.get(code, messageId) as { type: AudioType; size: number } | undefined;
      return found && { ...found, pieces: piecesOf(code, messageId, found.size) };
    },
    keep: (code, messageIds) => void keep.run({ code, ids: JSON.stringify(messageIds) }),
  };
}
