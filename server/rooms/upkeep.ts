import { logError } from '../core/log';
import { removeRoom } from './changing';
import { keepStreamsAlive } from './listening';
import type { LiveRooms } from './live';
import { isAttended } from './record';
import { isForsaken, letSleep } from './sleeping';

const SECOND = 1000;
const MINUTE = 60 * SECOND;
const IDLE_LIFE = 24 * 60 * MINUTE;

const EXPIRED = 'Ce salon s’est fermé après 24 heures sans activité.';

/** What is done again and again for as long as the server runs. */
export function startUpkeep(rooms: LiveRooms): void {
  every(rooms, SECOND, () => keepStreamsAlive(rooms));
  every(rooms, SECOND, () => noteAlive(rooms));
  every(rooms, SECOND, () => removeUnused(rooms));
  every(rooms, SECOND, () => letSleep(rooms));
}

function every(rooms: LiveRooms, ms: number, task: () => void): void {
  const run = () => {
    if (rooms.closed) return;
    rooms.timers.after(ms, run);
    try {
      task();
    } catch (error) {
      // A full disk, for one, must not end every table.
      logError('The upkeep of the rooms has failed', error);
    }
  };
  rooms.timers.after(ms, run);
}

function noteAlive({ byCode, storage, timers }: LiveRooms): void {
  if ([...byCode.values()].some(({ record }) => isAttended(record))) storage.noteAlive(timers.now());
}

/** Rooms, and recordings in them: to overwrite one takes some milliseconds, and everybody at the other tables waits. */
const REMOVED_AT_ONCE = 5;

function removeUnused(rooms: LiveRooms): void {
  const now = rooms.timers.now();
  const forsaken = [...rooms.byCode.values()].filter(({ record }) => isForsaken(record, now));
  const unused = rooms.storage.unusedSince(now - IDLE_LIFE, REMOVED_AT_ONCE);
  const codes = new Set([...forsaken.map(({ record }) => record.code), ...unused]);
  let removed = 0;
  for (const code of codes) {
    do if (++removed > REMOVED_AT_ONCE) return;
    while (rooms.storage.removeRecording(code));
    removeRoom(rooms, code, EXPIRED);
  }
}
