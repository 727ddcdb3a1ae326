/*
 * Shows players the rooms that they could enter or ask to enter, as filtered pages, and finds one
 * of them by its listing id. Each room that may be listed becomes a row, the rows are filtered and
 * sorted, and rooms hidden from this viewer are left out while the page fills. `find` applies the
 * same two visibility checks, so it doesn't open what the list would withhold.
 */
import { z } from 'zod';
import type { DirectoryPage, DirectoryRow } from '../../shared/protocol/discovery';
import { nameKey } from '../accounts/records';
import type { Timers } from '../core/timers';
import { isKeptApart } from '../rooms/kept-apart';
import {
  humansOf,
  isAway,
  isFull,
  isRunning,
  type RoomRecord,
  reservedPlaces,
  voiceOf,
} from '../rooms/record';
import { namedRefusal } from '../rooms/refusals';
import type { Rooms } from '../rooms/rooms';
import type { Relations } from './relations';

const PAGE = 24;
/** A room that everybody has left alone this long is no longer shown; it comes back with its host. */
const DESERTED = 5 * 60_000;

/**
 * Lowest and highest capacity, both included: a room for 6 is small, one for 7 is large.
 */
const FORMATS = { duel: [2, 2], small: [3, 6], large: [7, 20] } as const;

/**
 * The defaults filter nothing and start at the first room. `nextCursor` goes out as a string,
 * hence the coercion back to a number.
 */
export const directoryQuery = z.object({
  q: z.string().trim().max(40).default(''),
  kind: z.enum(['all', 'public', 'request']).default('all'),
  format: z.enum(['all', 'duel', 'small', 'large']).default('all'),
  voice: z.enum(['any', 'off', 'optional']).default('any'),
  language: z.enum(['any', 'fr', 'en']).default('any'),
  cursor: z.coerce.number().int().min(0).default(0),
});
type Query = z.output<typeof directoryQuery>;

function stateOf(room: RoomRecord): DirectoryRow['state'] {
  // Between two games the host answers no requests.
  if (isRunning(room.game) || (room.game && room.admission.mode === 'request')) return 'playing';
  // The order decides when several hold: a full room whose host is away reads as `full`.
  if (!room.admission.open) return 'closed';
  if (isFull(room)) return 'full';
  return isAway(room, room.hostId) ? 'host-away' : 'open';
}

function rowOf(room: RoomRecord): DirectoryRow {
  const { participants, hostId, discovery, admission } = room;
  // Private rooms never get this far, as `isListed` has dropped them. Only a public row carries
  // the room's code; the others are known by `roomId` alone.
  const mode = admission.mode === 'public' ? 'public' : 'request';
  return {
    roomId: room.listingId,
    code: mode === 'public' ? room.code : undefined,
    name: room.name,
    members: participants.length,
    capacity: room.capacity,
    mode,
    hostName: participants.find(({ id }) => id === hostId)!.name,
    bots: participants.length - humansOf(room).length,
    reserved: reservedPlaces(room),
    language: discovery?.language ?? 'any',
    voice: voiceOf(room),
    tableId: room.selectedSalon.salon.table,
    rules: room.rules,
    deckCount: room.deckCount,
    state: stateOf(room),
  };
}

/**
 * A room with language `any` matches every language asked for. Names are compared through
 * `nameKey` on both sides.
 */
const isWanted = (row: DirectoryRow, { q, kind, format, voice, language }: Query) =>
  (kind === 'all' || row.mode === kind) &&
  (format === 'all' || (row.capacity >= FORMATS[format][0] && row.capacity <= FORMATS[format][1])) &&
  (voice === 'any' || row.voice === voice) &&
  (language === 'any' || row.language === 'any' || row.language === language) &&
  nameKey(row.name).includes(nameKey(q));

export interface Directory {
  list(viewerId: string, query: Query): DirectoryPage;
  /** The room that the viewer has found in the directory. */
  find(viewerId: string, roomId: string): RoomRecord;
}

/** The rooms that players outside may see: public ones, and private ones whose host takes requests. */
export function createDirectory(
  rooms: Rooms,
  relations: Pick<Relations, 'isBlocked'>,
  { now }: Pick<Timers, 'now'>,
): Directory {
  // A stopped room is listed for 4:59 and gone at 5:00; `stoppedAt` is null while it isn't
  // stopped.
  const isListed = ({ admission, stoppedAt }: RoomRecord) =>
    admission.mode !== 'private' && (stoppedAt === null || now() - stoppedAt < DESERTED);
  const isHidden = (room: RoomRecord, viewerId: string) =>
    room.excludedIds.includes(viewerId) || isKeptApart(relations, room, viewerId);

  return {
    list: (viewerId, query) => {
      // Sorting is stable in JavaScript, so the reversed order survives within both groups.
      const found = [...rooms.awake()]
        .filter(isListed)
        .map((room) => ({ room, row: rowOf(room) }))
        .filter(({ row }) => isWanted(row, query))
        // The newest first, and those that can be entered before the others.
        .reverse()
        .sort((a, b) => Number(b.row.state === 'open') - Number(a.row.state === 'open'));
      const page: DirectoryRow[] = [];
      // The cursor is a position among the rooms found, hidden ones included. With 30 found and 2
      // hidden among the first 26, the page has its 24 rows at position 26, and the next page
      // starts there.
      let next = query.cursor;
      for (; next < found.length && page.length < PAGE; next++) {
        const { room, row } = found[next]!;
        if (!isHidden(room, viewerId)) page.push(row);
      }
      return { rooms: page, nextCursor: next < found.length ? String(next) : undefined };
    },
    find: (viewerId, roomId) => {
      for (const room of rooms.awake()) {
        // Unknown, unlisted and hidden rooms end in the same refusal, so the answer doesn't tell
        // an excluded player that the room exists. A full or closed room is still found.
        if (room.listingId === roomId && isListed(room) && !isHidden(room, viewerId)) return room;
      }
      throw namedRefusal('room-gone');
    },
  };
}
