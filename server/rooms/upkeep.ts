import { resolveAutomaticTurns, withDealTime } from '../../shared/game';
import { logError } from '../core/log';
import { removeRoom } from './changing';
import { keepStreamsAlive } from './listening';
import { install, type LiveRooms } from './live';
import { newListingId } from './new-room';
import { humansOf, isAttended, type RoomRecord } from './record';
import { roomView } from './view';

const SECOND = 1000;
const MINUTE = 60 * SECOND;
const IDLE_LIFE = 24 * 60 * MINUTE;

const EXPIRED = 'Ce salon s’est fermé après 24 heures sans activité.';

/** Nobody is connected after a start: everybody's time stands still since the server went away. */
export function restoreRooms(rooms: LiveRooms): void {
  const { storage, talkRules } = rooms;
  const lastAlive = storage.lastAlive() ?? 0;
  storage.load((saved) => {
    const record = restored(saved, lastAlive);
    // A damaged record shows here, and not once its players are back.
    for (const { id } of humansOf(record)) roomView(record, id, lastAlive, talkRules);
    install(rooms, record);
  });
}

function restored(record: RoomRecord, stoppedAt: number): RoomRecord {
  const away = Object.fromEntries(humansOf(record).map(({ id }) => [id, stoppedAt]));
  return {
    ...record,
    // Rooms written by an earlier version of this program lack what came later.
    listingId: record.listingId ?? newListingId(),
    entryRequests: record.entryRequests ?? [],
    inviteCode: record.inviteCode ?? record.code,
    voices: [],
    game: record.game && resolveAutomaticTurns(withDealTime(record.game)),
    away: { ...away, ...record.away },
    stoppedAt: record.stoppedAt ?? stoppedAt,
  };
}

/** What is done again and again for as long as the server runs. */
export function startUpkeep(rooms: LiveRooms): void {
  every(rooms, SECOND, () => keepStreamsAlive(rooms));
  every(rooms, SECOND, () => noteAlive(rooms));
  every(rooms, SECOND, () => removeUnused(rooms));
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
  let removed = 0;
  for (const room of rooms.byCode.values()) {
    const { record } = room;
    if (now - record.usedAt <= IDLE_LIFE && !isForsaken(record, now)) continue;
    do if (++removed > REMOVED_AT_ONCE) return;
    while (rooms.storage.removeRecording(record.code));
    removeRoom(rooms, room, EXPIRED);
  }
}

/** Players whom a search has brought together don't come back to a room that all of them have left. */
const isForsaken = ({ discovery, game, stoppedAt }: RoomRecord, now: number) =>
  discovery?.kind === 'match' && !game && stoppedAt !== null && now - stoppedAt > 10 * MINUTE;
