import { randomBytes } from 'node:crypto';
import type { Writable } from 'node:stream';
import type { StreamMessage } from '../../shared/protocol/room';
import { openPacker } from './frame-packer';

/** One open event stream of a member. */
export interface RoomStream {
  readonly id: string;
  send(message: StreamMessage): void;
  /** Sends a comment that the page answers; a page that has stopped answering is let go. */
  keepAlive(): void;
  /** The page has answered. */
  hear(): void;
  /** Ends the stream after what was sent before. */
  close(): void;
}

/** What a page that stopped reading may leave unread before the server lets it go. */
const LONGEST_BACKLOG = 200;
/**
 * A phone that loses its network says nothing, and the connection itself would look open for many minutes. A page that
 * has never answered gets more time; it may be an old one, which never does, and then it opens another stream.
 */
const MOST_UNANSWERED = 2;
const MOST_WITHOUT_ANY = 6;

/**
 * Sends events as the response's body. A page that reads slowly gets the latest record of the room instead of
 * every one since, because each replaces the one before.
 */
export function openStream(response: Writable, zipped: boolean, onClosed: () => void): RoomStream {
  const packer = zipped ? openPacker() : undefined;
  let room = '';
  const others: string[] = [];
  let writing = false;
  let closed = false;
  let ended = false;
  const id = randomBytes(6).toString('hex');
  let unanswered = 0;
  let patience = MOST_WITHOUT_ANY;
  /** Where a long time is skipped, many questions come at once, and no page can answer between them. */
  let justAsked = false;

  const writeNext = () => {
    if (writing || response.destroyed) return;
    const frame = room || others.shift();
    if (!frame) {
      if (closed && !ended) response.end(packer?.finish());
      ended = closed;
      return;
    }
    if (frame === room) room = '';
    writing = true;
    response.write(packer?.pack(frame) ?? frame, () => {
      writing = false;
      writeNext();
    });
  };
  const close = () => {
    if (closed) return;
    closed = true;
    writeNext();
    onClosed();
  };
  const push = (frame: string) => {
    if (closed) return;
    if (others.push(frame) > LONGEST_BACKLOG) close();
    writeNext();
  };
  response.on('error', close);
  response.once('close', () => {
    close();
    ended = true;
    packer?.close();
  });

  return {
    id,
    send: (message) => {
      const frame = `data: ${JSON.stringify(message)}\n\n`;
      if (message.type !== 'room') return push(frame);
      if (!closed) room = frame;
      writeNext();
    },
    keepAlive: () => {
      if (justAsked) return;
      justAsked = true;
      setImmediate(() => {
        justAsked = false;
      });
      if (unanswered === patience) return close();
      unanswered++;
      if (others.length === 0) push(`: alive ${id}\n\n`);
    },
    hear: () => {
      unanswered = 0;
      patience = MOST_UNANSWERED;
    },
    close,
  };
}
