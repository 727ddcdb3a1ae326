import { resolveAutomaticTurns, withDealTime } from '../../shared/game';
import { install, type LiveRoom, type LiveRooms } from './live';
import { humansOf, isAttended, type RoomRecord } from './record';
import { NO_RULES } from './talk/rules';
import { roomView } from './view';

/**
 * So many rooms stay awake after everybody has gone: for a while the directory still shows them, and who lost the line
 * comes back. The others stand on the disk alone, so that neither the server's memory nor its start depends on them.
 */
const MOST_DESERTED = 500;

/** Nobody is there: nothing happens by itself, and the disk knows all about the room. */
const isDeserted = ({ record, streams }: LiveRoom) => streams.size === 0 && !isAttended(record);

/** Lets those rooms sleep that were left first. */
export function letSleep({ byCode }: LiveRooms): void {
  const deserted = [...byCode.values()].filter(isDeserted);
  const leftAt = ({ record }: LiveRoom) => record.stoppedAt!;
  const sleeping = deserted.sort((a, b) => leftAt(b) - leftAt(a)).slice(MOST_DESERTED);
  for (const { record } of sleeping) byCode.delete(record.code);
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
  return record && humansOf(record).length > 0 ? install(rooms, record) : undefined;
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
