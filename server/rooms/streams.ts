import { randomBytes } from 'node:crypto';
import type { Writable } from 'node:stream';
import type { Room } from '../../shared/protocol/room';
import { newsOf, type Parts, partsOf, withoutParts } from '../../shared/protocol/room-news';
import { openPacker } from './frame-packer';
import { frameOf } from './frames';

/** The room as it is now for the member whose page this is; nothing for whoever has left it. */
export type Look = () => Room | undefined;

/** One open event stream of a member. */
export interface RoomStream {
  readonly id: string;
  /** Shows the page the room: now, or as it is once the page has read what was sent before. */
  show(look: Look): void;
  /** Sends a frame of which the page misses none. */
  send(frame: string): void;
  /** Sends a comment that the page answers; a page that has stopped answering is let go. */
  keepAlive(): void;
  /** The page has answered. */
  hear(): void;
  /** Ends the stream after what was sent before, for which the page has a moment. */
  close(): void;
}

/**
 * What a page may leave unread, in bytes, before the server lets it go. To connect the voices of nineteen others at a full
 * table takes 0.2 MB, which a phone gets all at once when it finds its network again.
 */
const LONGEST_BACKLOG = 1_000_000;
/** In this time a page has read the last words, or has stopped reading: then the connection would hold them for minutes. */
const FAREWELL = 10_000;
/**
 * A phone that loses its network says nothing, and the connection itself would look open for many minutes. A page that
 * has never answered gets more time; it may be an old one, which never does, and then it opens another stream.
 */
const MOST_UNANSWERED = 2;
const MOST_WITHOUT_ANY = 7;

const NOTHING: Parts = [];
/** A comment. */
const NO_ROOM = ':\n\n';

export interface StreamFormat {
  zipped?: boolean;
  /** The page keeps the parts of the record that never change. */
  keepsParts?: boolean;
  /** Hears each time how many bytes the page has not read yet. */
  noteUnread?: (bytes: number) => void;
}

/**
 * Sends events as the response's body, each when it is the reader's turn. A page that has to wait, or reads slowly, gets
 * the latest record of the room instead of every one since, because each replaces the one before.
 */
export function openStream(
  response: Writable,
  { zipped, keepsParts, noteUnread = () => {} }: StreamFormat,
  inTurn: (work: () => void) => void,
  onClosed: () => void,
): RoomStream {
  const packer = zipped ? openPacker() : undefined;
  let look: Look | undefined;
  let held: Parts | undefined = keepsParts ? NOTHING : undefined;
  const others: string[] = [];
  /** The bytes of those, and of what the connection has taken and not passed on. */
  let waiting = 0;
  let onItsWay = 0;
  let isBusy = false;
  let closed = false;
  let ended = false;
  const id = randomBytes(6).toString('hex');
  let unanswered = 0;
  let patience = MOST_WITHOUT_ANY;
  /** Where a long time is skipped, many questions come at once, and no page can answer between them. */
  let justAsked = false;

  const recordFrame = (room: Room) => {
    if (!held) return frameOf({ type: 'room', room });
    const parts = partsOf(room);
    const news = newsOf(parts, held);
    held = parts;
    return frameOf({ type: 'room', room: withoutParts(room) as Room, news });
  };
  const nextFrame = () => {
    if (!look) {
      const frame = others.shift()!;
      waiting -= Buffer.byteLength(frame);
      return frame;
    }
    const room = look();
    look = undefined;
    return room ? recordFrame(room) : NO_ROOM;
  };
  const write = () => {
    if (response.destroyed) return;
    const frame = nextFrame();
    const piece = packer?.pack(frame) ?? frame;
    onItsWay = Buffer.byteLength(piece);
    noteUnread(waiting + onItsWay);
    response.write(piece, () => {
      isBusy = false;
      onItsWay = 0;
      if (!response.destroyed) noteUnread(waiting);
      writeNext();
    });
  };
  const writeNext = () => {
    if (isBusy || response.destroyed) return;
    isBusy = look !== undefined || others.length > 0;
    if (isBusy) inTurn(write);
    else if (closed && !ended) {
      ended = true;
      response.end(packer?.finish());
    }
  };
  const close = () => {
    if (closed) return;
    closed = true;
    writeNext();
    if (!response.destroyed) {
      const farewell = setTimeout(() => response.destroy(), FAREWELL).unref();
      response.once('close', () => clearTimeout(farewell));
    }
    onClosed();
  };
  const send = (frame: string) => {
    if (closed || response.destroyed) return;
    others.push(frame);
    waiting += Buffer.byteLength(frame);
    noteUnread(waiting + onItsWay);
    if (waiting > LONGEST_BACKLOG) response.destroy();
    else writeNext();
  };
  response.on('error', close);
  response.once('close', () => {
    close();
    ended = true;
    packer?.close();
    others.length = 0;
    noteUnread(0);
  });

  return {
    id,
    show: (latest) => {
      if (!closed) look = latest;
      writeNext();
    },
    send,
    keepAlive: () => {
      if (justAsked) return;
      justAsked = true;
      setImmediate(() => {
        justAsked = false;
      });
      if (unanswered === patience) return close();
      unanswered++;
      if (others.length === 0) send(`: alive ${id}\n\n`);
    },
    hear: () => {
      unanswered = 0;
      patience = MOST_UNANSWERED;
    },
    close,
  };
}
