import { logError } from '../core/log';
import { nextEvent } from './automatic';
import { followTurn, stopTime } from './clock';
import { freeCode, type LiveRoom, type LiveRooms, noteNewcomers } from './live';
import { humansOf, humansOnlyIn, participantOf, type RoomRecord } from './record';
import { followVoices } from './talk/voices';
import { broadcast, dismiss, publish, tellVoices, timeIn } from './telling';

const MINUTE = 60_000;
const RETRY = 5000;
/** By then the page that left the room has closed its stream; what is still open is another page. */
const FAREWELL = 2000;

const EXCLUDED = 'L’hôte vous a fait quitter ce salon.';
const LEFT = 'Vous avez quitté ce salon.';

export type Edit = (room: RoomRecord, now: number) => void;

/** Applies an edit as a whole: on disk first, then to the room and to what follows from it. */
function apply(rooms: LiveRooms, room: LiveRoom, edit: Edit): void {
  const now = rooms.timers.now();
  const before = room.record;
  const record = { ...before };
  edit(record, now);
  record.inviteCode ||= freeCode(rooms);
  followTurn(before, record, now);
  stopTime(record, now);
  followVoices(record);
  rooms.storage.save(before, record);
  room.record = record;
  noteNewcomers(rooms, before, record);
  tellMembers(rooms, room, before);
  if (humansOf(record).length === 0) removeRoom(rooms, record.code, LEFT);
  else waitForNext(rooms, room);
}

/** What the members hear of a change beside the room itself. */
function tellMembers(rooms: LiveRooms, room: LiveRoom, before: RoomRecord): void {
  dismissFormerMembers(rooms, room, before);
  const { hostId, conversation, voices } = room.record;
  const isSame =
    conversation === before.conversation ||
    JSON.stringify(conversation) === JSON.stringify(before.conversation);
  if (!isSame) {
    const serverTime = timeIn(rooms, room);
    broadcast(rooms, room, { type: 'conversation-policy', hostId, conversation, serverTime });
  }
  if (voices !== before.voices || !isSame) tellVoices(rooms, room, before);
}

function dismissFormerMembers(rooms: LiveRooms, room: LiveRoom, before: RoomRecord): void {
  for (const { id } of humansOnlyIn(before, room.record)) {
    if (room.record.excludedIds.includes(id)) dismiss(room, id, EXCLUDED);
    else {
      rooms.timers.after(FAREWELL, () => {
        if (!participantOf(room.record, id)) dismiss(room, id, LEFT);
      });
    }
  }
}

/** A change that somebody asked for, and that therefore keeps the room from ending as idle. */
export function applyRequest(rooms: LiveRooms, room: LiveRoom, edit: Edit): void {
  apply(rooms, room, (record, now) => {
    edit(record, now);
    if (now - record.usedAt >= MINUTE) record.usedAt = now;
  });
}

/** A change that nobody asked for, so that nobody could hear of its failure either. It is then tried again, which the returned function calls off. */
export function applyUnasked(
  rooms: LiveRooms,
  room: LiveRoom,
  edit: Edit,
  again: () => void,
): (() => void) | undefined {
  try {
    apply(rooms, room, edit);
    publish(rooms, room);
  } catch (error) {
    logError(`Room ${room.record.code} tries again in a moment`, error);
    return rooms.timers.after(RETRY, again);
  }
}

/** Lets the first thing happen that happens by itself. */
function waitForNext(rooms: LiveRooms, room: LiveRoom): void {
  const { timers, turns } = rooms;
  room.callOff();
  const event = nextEvent(room.record);
  if (!event) return;
  let isOver = false;
  const happen = () => {
    if (isOver) return;
    isOver = true;
    const callOff = applyUnasked(rooms, room, event.happen, () => waitForNext(rooms, room));
    if (callOff) room.callOff = callOff;
  };
  const stopTimer = timers.after(Math.max(0, event.at - timers.now()), () => {
    // It happens for those who look on, as soon as it is the turn of one of them.
    for (const [page] of room.streams.values()) {
      if (isOver) break;
      turns.take(page!.listener, happen);
    }
    if (room.streams.size === 0) happen();
  });
  room.callOff = () => {
    isOver = true;
    stopTimer();
  };
}

export function removeRoom({ byCode, storage }: LiveRooms, code: string, reason: string): void {
  const room = byCode.get(code);
  room?.callOff();
  byCode.delete(code);
  storage.remove(code);
  // Nobody hears of the end of a room that sleeps.
  if (!room) return;
  for (const { id } of humansOf(room.record)) dismiss(room, id, reason);
}
