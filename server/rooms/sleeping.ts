import { resolveAutomaticTurns, withDealTime } from '../../shared/game';
import { install, type LiveRoom, type LiveRooms } from './live';
import { humansOf, isAttended, type RoomRecord } from './record';
import { NO_RULES } from './talk/rules';
import { roomView } from './view';

const MINUTE = 60_000;

/**
 * Some hundred rooms stay awake after everybody has gone: for a while the directory still shows them, and who lost the line
 * comes back. The others stand on the disk alone, so that neither the server's memory nor its start depends on them. So many
 * bytes are written there for those that stay; in memory they take a few times as much.
 */
const MOST_DESERTED = 10_000_000;

/** Nobody is there: nothing happens by itself, and the disk knows all about the room. */
const isDeserted = ({ record, streams }: LiveRoom) => streams.size === 0 && !isAttended(record);

/** Players whom a search has brought together don't come back to a room that all of them have left. */
export const isForsaken = ({ discovery, game, stoppedAt }: RoomRecord, now: number) =>
  discovery?.kind === 'match' && !game && stoppedAt !== null && now - stoppedAt > 10 * MINUTE;

/** A record that changes is another one. */
const sizes = new WeakMap<RoomRecord, number>();
function sizeOf({ storage }: LiveRooms, record: RoomRecord): number {
  const size = sizes.get(record) ?? storage.sizeOf(record.code);
  sizes.set(record, size);
  return size;
}

/** Lets those rooms sleep that were left first. */
export function letSleep(rooms: LiveRooms): void {
  const leftAt = ({ record }: LiveRoom) => record.stoppedAt!;
  const deserted = [...rooms.byCode.values()].filter(isDeserted).sort((a, b) => leftAt(b) - leftAt(a));
  let awake = 0;
  for (const { record } of deserted) {
    awake += sizeOf(rooms, record);
    if (awake > MOST_DESERTED) rooms.byCode.delete(record.code);
  }
  rooms.woken = 0;
}

/** The room with this code, which wakes if it is asleep. */
export function findRoom(rooms: LiveRooms, code: string): LiveRoom | undefined {
  const room = rooms.byCode.get(code) ?? wake(rooms, code);
  if (room) dropLateRequests(rooms, room);
  return room;
}

export function roomAt(rooms: LiveRooms, code: string): LiveRoom {
  const room = findRoom(rooms, code);
  if (!room) throw new Error(`There is no room ${code}`);
  return room;
}

function wake(rooms: LiveRooms, code: string): LiveRoom | undefined {
  const record = rooms.storage.load(code, restored);
  // A full disk may have kept a room that its last player has left.
  if (!record || humansOf(record).length === 0) return undefined;
  if (isForsaken(record, rooms.timers.now())) {
    rooms.storage.remove(code);
    return undefined;
  }
  rooms.woken += sizeOf(rooms, record);
  if (rooms.woken > MOST_DESERTED) letSleep(rooms);
  return install(rooms, record);
}

/** After a start everybody's time has stood still since the server went away. */
export function wakeLastLeft(rooms: LiveRooms): void {
  rooms.storage.stopAll();
  for (const code of rooms.storage.lastLeft(MOST_DESERTED)) wake(rooms, code);
}

function restored(saved: RoomRecord): RoomRecord {
  const { game, stoppedAt } = saved;
  // Whoever was there when the server went away has been away since.
  const away = Object.fromEntries(humansOf(saved).map(({ id }) => [id, stoppedAt!]));
  const record: RoomRecord = {
    ...saved,
    voices: [],
    game: game && resolveAutomaticTurns(withDealTime(game)),
    away: { ...away, ...saved.away },
  };
  // A damaged record shows here, and not once its players are back.
  for (const { id } of humansOf(record)) roomView(record, id, stoppedAt!, NO_RULES);
  return record;
}

/** A place that was kept is free when its time is up, whoever is there to see it. */
function dropLateRequests({ timers }: LiveRooms, room: LiveRoom): void {
  const { entryRequests } = room.record;
  const open = entryRequests.filter(({ expiresAt }) => expiresAt > timers.now());
  if (open.length < entryRequests.length) room.record = { ...room.record, entryRequests: open };
}
