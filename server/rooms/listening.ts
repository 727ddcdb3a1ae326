import type { Writable } from 'node:stream';
import type { RecordOnItsWay } from '../../shared/protocol/room';
import { SIZES } from '../core/limits';
import { applyRequest, applyUnasked, type Edit } from './changing';
import { arrive } from './clock';
import type { LiveRoom, LiveRooms, PageStream } from './live';
import { resumeSeat } from './play';
import { isAway, participantOf } from './record';
import { roomAt } from './sleeping';
import { openStream, type StreamFormat } from './streams';
import { leaveVoices } from './talk/voices';
import { lookAt, publish } from './telling';

/**
 * So long after it was heard a page is asked whether it is still there, and so long after a question without an answer
 * once more. The page itself misses the server when nothing at all has come for 25 seconds.
 */
const ASK_AFTER = 14_000;
const ASK_AGAIN = 8000;
/**
 * What has held the server up makes many pages answer in the same moment. They are asked again at times of their own, or
 * the moves would wait behind thousands of answers each time.
 */
const SPREAD = 5000;

export interface StreamOptions extends StreamFormat {
  /** Names the page that listens. */
  page?: string;
  /** Where it stands. */
  network: string;
}

/** Makes the response an event stream of the member. The returned function ends it. */
export function listen(
  rooms: LiveRooms,
  code: string,
  memberId: string,
  response: Writable,
  { page, network, ...format }: StreamOptions,
): () => void {
  const room = roomAt(rooms, code);
  const listener = { id: memberId, network };
  const inTurn = (work: () => void) => rooms.turns.take(listener, work);
  const onClosed = () => hangUp(rooms, room, memberId, stream);
  const stream: PageStream = {
    ...openStream(response, format, inTurn, onClosed),
    listener,
    page,
    askAt: rooms.timers.now() + ASK_AGAIN,
  };
  const streams = room.streams.get(memberId) ?? new Set();
  room.streams.set(memberId, streams.add(stream));
  if (streams.size > SIZES.pages) [...streams][0]!.close();
  if (isAway(room.record, memberId)) {
    applyRequest(rooms, room, (record, now) => {
      arrive(record, memberId, now);
      resumeSeat(record, memberId);
    });
    publish(rooms, room);
  } else {
    stream.show(lookAt(rooms, room, memberId));
  }
  // A page that answers once is expected to go on: even one that is lost in its first seconds is missed.
  stream.keepAlive();
  return stream.close;
}

function hangUp(rooms: LiveRooms, room: LiveRoom, id: string, stream: PageStream): void {
  const streams = room.streams.get(id);
  streams?.delete(stream);
  if (streams?.size === 0) room.streams.delete(id);
  // Hundreds of pages may go in one moment, and each is told to all who stay.
  rooms.turns.take(stream.listener, () => noteAbsence(rooms, room, id));
}

/** The player's last page has gone, or the one that had the voice. */
function noteAbsence(rooms: LiveRooms, room: LiveRoom, id: string): void {
  const { record } = room;
  const isOver = rooms.closed || rooms.byCode.get(record.code) !== room || !participantOf(record, id);
  if (isOver || isAway(record, id)) return;
  const pages = [...(room.streams.get(id) ?? [])].map(({ page }) => page);
  const voice = record.voices.find((one) => one.id === id);
  const isSilent = voice !== undefined && !pages.includes(voice.page);
  if (pages.length > 0 && !isSilent) return;
  const edit: Edit = (changed, now) => {
    if (isSilent) leaveVoices(changed, id, voice.page);
    if (pages.length === 0) changed.away = { ...changed.away, [id]: now };
  };
  applyUnasked(rooms, room, edit, () => noteAbsence(rooms, room, id));
}

/** Notes that the page behind a stream is still there; false when that stream is closed. */
export function hear(rooms: LiveRooms, code: string, memberId: string, streamId: string): boolean {
  const streams = roomAt(rooms, code).streams.get(memberId) ?? [];
  const stream = [...streams].find(({ id }) => id === streamId);
  if (stream) noteHeard(stream, rooms.timers.now() - Math.random() * SPREAD);
  return stream !== undefined;
}

/** A page that acts is there, and needs no question for a while. Tells which record its stream is bringing it, if any. */
export function hearAction(
  rooms: LiveRooms,
  code: string,
  memberId: string,
  page: string,
): RecordOnItsWay | undefined {
  // It may have been the last member's farewell.
  const room = rooms.byCode.get(code);
  // A former stream of the page may have broken without a word.
  const stream = [...(room?.streams.get(memberId) ?? [])].findLast((one) => one.page === page);
  if (!room || !stream) return undefined;
  noteHeard(stream, rooms.timers.now());
  return room.isShownSoon ? undefined : { code, serverTime: room.publishedTime, isOnItsWay: true };
}

function noteHeard(stream: PageStream, at: number): void {
  stream.hear();
  stream.askAt = at + ASK_AFTER;
}

/** Asks those pages whether they are still there whose time has come. */
export function keepStreamsAlive({ byCode, timers }: LiveRooms): void {
  const now = timers.now();
  for (const room of byCode.values())
    for (const streams of room.streams.values())
      for (const stream of streams) {
        if (stream.askAt > now) continue;
        stream.askAt = now + ASK_AGAIN;
        stream.keepAlive();
      }
}
