import type { AudioType } from '../../../shared/protocol/talk';
import type { Store } from '../../core/database';
import { SIZES } from '../../core/limits';

export interface Recording {
  type: AudioType;
  audio: Buffer;
}

export interface Recordings {
  save(code: string, messageId: string, recording: Recording): void;
  find(code: string, messageId: string): Recording | undefined;
  /** Lets go of what belongs to none of these messages, and of the oldest where a room holds too much. */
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

/** All recordings are added up only now and then. */
const LOOK_AFTER = 50;

/** The sound of recorded messages; it ends with the message or with the room. */
export function openRecordings(store: Store): Recordings {
  const insert = store.prepare('INSERT INTO recordings (code, message_id, type, audio) VALUES (?, ?, ?, ?)');
  const find = store.prepare('SELECT type, audio FROM recordings WHERE code = ? AND message_id = ?');
  const keep = store.prepare(`
    DELETE FROM recordings WHERE code = @code AND (
      message_id NOT IN (SELECT value FROM json_each(@ids))
      OR id IN (
        SELECT id FROM (
          SELECT id, sum(length(audio)) OVER (ORDER BY id DESC) AS total FROM recordings WHERE code = @code
        ) WHERE total > @most
      )
    )`);
  const dropOldest = store.prepare(`
    DELETE FROM recordings WHERE id <= (
      SELECT max(id) FROM (SELECT id, sum(length(audio)) OVER (ORDER BY id DESC) AS total FROM recordings)
      WHERE total > ${SIZES.recordingsOfAll}
    )`);
  let saved = 0;
  return {
    save: (code, messageId, { type, audio }) => {
      insert.run(code, messageId, type, audio);
      if (++saved % LOOK_AFTER === 0) dropOldest.run();
    },
    find: (code, messageId) => find.get(code, messageId) as Recording | undefined,
    keep: (code, messageIds) =>
      void keep.run({ code, ids: JSON.stringify(messageIds), most: SIZES.recordingsOfRoom }),
  };
}
