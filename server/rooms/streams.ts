import type { StreamMessage } from '../../shared/protocol/room';

/** One open event stream of a member. */
export interface RoomStream {
  send(message: StreamMessage): void;
  /** A comment: it keeps the connection from being cut as idle. */
  keepAlive(): void;
  close(): void;
}

/** What a client that stops reading may leave unread before the server lets it go. */
const LONGEST_BACKLOG = 200;
const encoder = new TextEncoder();

/**
 * A stream and the response body that carries it. A client that reads slowly gets the latest room record
 * instead of every one since: each replaces the one before.
 */
export function openStream(onClosed: () => void): { stream: RoomStream; body: ReadableStream<Uint8Array> } {
  let room = '';
  const backlog: string[] = [];
  let controller: ReadableStreamDefaultController<Uint8Array> | undefined;
  let closed = false;

  const flush = () => {
    while (controller && (controller.desiredSize ?? 0) > 0) {
      const frame = room || backlog.shift();
      if (!frame) return;
      if (frame === room) room = '';
      controller.enqueue(encoder.encode(frame));
    }
  };
  const close = () => {
    if (closed) return;
    closed = true;
    flushAll();
    controller?.close();
    onClosed();
  };
  const flushAll = () => {
    for (const frame of [room, ...backlog]) if (frame) controller?.enqueue(encoder.encode(frame));
  };

  const body = new ReadableStream<Uint8Array>({
    start: (own) => {
      controller = own;
    },
    pull: flush,
    cancel: () => {
      closed = true;
      onClosed();
    },
  });
  const stream: RoomStream = {
    send: (message) => {
      if (closed) return;
      const frame = `data: ${JSON.stringify(message)}\n\n`;
      if (message.type === 'room') room = frame;
      else if (backlog.push(frame) > LONGEST_BACKLOG) return close();
      flush();
    },
    keepAlive: () => {
      if (closed || backlog.length > 0 || room) return;
      backlog.push(':\n\n');
      flush();
    },
    close,
  };
  return { stream, body };
}
