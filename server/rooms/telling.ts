import type { Room, SocialMessage } from '../../shared/protocol/room';
import type { VoiceList } from '../../shared/protocol/talk';
import { frameOf } from './frames';
import type { LiveRoom, LiveRooms } from './live';
import { participantOf, type RoomRecord } from './record';
import type { Look } from './streams';
import { voicesFor } from './talk/voices';
import { roomView } from './view';

/**
 * The room's own time. Whoever tells something of the room asks for it in the moment in which they look: it is later than
 * all that was told before, so that a page can tell which of two is newer, however they travel.
 */
export function timeIn({ timers }: LiveRooms, room: LiveRoom): number {
  room.time = Math.max(timers.now(), room.time + 1);
  return room.time;
}

export const viewFor = (rooms: LiveRooms, room: LiveRoom, viewerId: string): Room =>
  roomView(room.record, viewerId, timeIn(rooms, room), rooms.talkRules);

/** Sends the message to all pages of one member. */
export const send = (room: LiveRoom, id: string, message: SocialMessage): void =>
  sendFrame(room, id, frameOf(message));

function sendFrame(room: LiveRoom, id: string, frame: string): void {
  for (const stream of room.streams.get(id) ?? []) stream.send(frame);
}

/** Sends the message to every member who has not blocked its author, nor been blocked. */
export function broadcast({ talkRules }: LiveRooms, room: LiveRoom, message: SocialMessage): void {
  const frame = frameOf(message);
  const authorId = message.type === 'chat' ? message.message.authorId : undefined;
  for (const id of room.streams.keys()) {
    // The page of whoever has left may go on listening for a moment.
    if (!participantOf(room.record, id)) continue;
    if (!authorId || id === authorId || !talkRules.isBlocked(id, authorId)) sendFrame(room, id, frame);
  }
}

/**
 * What changes within this time travels as one record: a member whose page sends one message after the other keeps
 * neither the server nor the others' pages busy. A table has to be quicker than any player to meet it.
 */
const BETWEEN_RECORDS = 100;

/** Shows every member the room: at once, or a moment later together with what else changes until then. */
export function publish(rooms: LiveRooms, room: LiveRoom): void {
  if (room.isShownSoon) return;
  const pause = room.publishedAt + BETWEEN_RECORDS - performance.now();
  if (pause <= 0) {
    publishNow(rooms, room);
    return;
  }
  room.isShownSoon = true;
  setTimeout(() => {
    room.isShownSoon = false;
    if (rooms.byCode.get(room.record.code) === room) publishNow(rooms, room);
  }, pause).unref();
}

function publishNow(rooms: LiveRooms, room: LiveRoom): void {
  room.publishedAt = performance.now();
  room.publishedTime = timeIn(rooms, room);
  for (const [id, streams] of room.streams)
    for (const stream of streams) stream.show(lookAt(rooms, room, id));
}

/** What the member's pages are shown when it is their turn. The page of whoever has left may listen a moment longer. */
export const lookAt =
  (rooms: LiveRooms, room: LiveRoom, id: string): Look =>
  () =>
    participantOf(room.record, id) && viewFor(rooms, room, id);

export const voiceList = (rooms: LiveRooms, room: LiveRoom, viewerId: string): VoiceList => ({
  participants: voicesFor(room.record, viewerId, rooms.talkRules),
  serverTime: timeIn(rooms, room),
});

/** Tells those members for whom something has changed who takes part in live voice. */
export function tellVoices(rooms: LiveRooms, room: LiveRoom, before: RoomRecord): void {
  const serverTime = timeIn(rooms, room);
  for (const id of room.streams.keys()) {
    const known = JSON.stringify(voicesFor(before, id, rooms.talkRules));
    const participants = voicesFor(room.record, id, rooms.talkRules);
    if (JSON.stringify(participants) !== known)
      send(room, id, { type: 'voice-presence', participants, serverTime });
  }
}

/** Tells all pages of somebody who may not be here any longer why, and ends their streams. */
export function dismiss(room: LiveRoom, id: string, reason: string, keepsSeat = false): void {
  for (const stream of room.streams.get(id) ?? []) {
    stream.send(frameOf({ type: 'discovery-closed', code: room.record.code, reason, keepsSeat }));
    stream.close();
  }
}
