import { constants, createGzip } from 'node:zlib';
import type { StreamMessage } from '../../shared/protocol/room';

/** One open event stream of a member. */
export interface RoomStream {
  send(message: StreamMessage): void;
  /** Sends a comment, so that nobody on the way takes the connection for dead. */
  keepAlive(): void;
  /** Ends the stream after what was sent before. */
  close(): void;
}

/** What a page that stopped reading may leave unread before the server lets it go. */
const LONGEST_BACKLOG = 200;

/**
 * Successive records of a room are nearly the same text: compressed as one long answer, each takes a few
 * hundred bytes instead of ten thousand, which is what a player on a phone pays for.
 */
const ZIP = { memLevel: 6, flush: constants.Z_SYNC_FLUSH };

/**
 * A stream and the answer's body that carries it. A page that reads slowly gets the latest record of the room
 * instead of every one since, because each replaces the one before.
 */
export function openStream(
  zipped: boolean,
  onClosed: () => void,
): { stream: RoomStream; body: ReadableStream<Uint8Array> } {
  const zip = zipped ? createGzip(ZIP) : undefined;
  let controller: ReadableStreamDefaultController<Uint8Array>;
  let room = '';
  const others: string[] = [];
  let writing = false;
  let state: 'open' | 'closing' | 'closed' = 'open';

  const write = (frame: string, done: () => void) => {
    if (zip) return zip.write(frame, done);
    controller.enqueue(Buffer.from(frame));
    return done();
  };
  const writeNext = () => {
    if (writing || state === 'closed' || controller.desiredSize! <= 0) return;
    const frame = room || others.shift();
    if (!frame) {
      if (state === 'closing') finish();
      return;
    }
    if (frame === room) room = '';
    writing = true;
    write(frame, () => {
      writing = false;
      writeNext();
    });
  };
  const finish = () => {
    state = 'closed';
    if (zip) zip.end();
    else controller.close();
  };

  const body = new ReadableStream<Uint8Array>({
    start: (own) => {
      controller = own;
      zip?.on('data', (chunk) => own.enqueue(chunk)).on('end', () => own.close());
    },
    pull: writeNext,
    cancel: () => {
      zip?.removeAllListeners().destroy();
      if (state === 'open') onClosed();
      state = 'closed';
    },
  });
  const push = (frame: string) => {
    if (state === 'open' && others.push(frame) > LONGEST_BACKLOG) close();
    writeNext();
  };
  const close = () => {
    if (state !== 'open') return;
    state = 'closing';
    writeNext();
    onClosed();
  };
  const stream: RoomStream = {
    send: (message) => {
      const frame = `data: ${JSON.stringify(message)}\n\n`;
      if (message.type !== 'room') return push(frame);
      room = frame;
      writeNext();
    },
    keepAlive: () => {
      if (others.length === 0) push(':\n\n');
    },
    close,
  };
  return { stream, body };
}
