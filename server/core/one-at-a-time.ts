import type { IncomingMessage, Server, ServerResponse } from 'node:http';
import type { Socket } from 'node:net';

/** What Node keeps with a connection. It names none of it in its manual, and has kept it since its first versions. */
interface Connection extends Socket {
  parser?: { onIncoming(incoming: IncomingMessage, isKept: boolean): number };
  _httpMessage?: ServerResponse | null;
}
/** By this answer Node reads no further. */
const ENOUGH = 2;

/**
 * Node reads 64 kB at once, and hands over every request and every little piece that it finds in there, whatever has
 * become of the connection: some hundred of those, and nobody else is heard for seconds. Browsers wait for each answer and
 * say how long a request is, so whoever doesn't is cut off. One that has its answer may be quicker than the note here that
 * it was sent.
 */
export function takeOneAtATime(server: Server): void {
  const guard = (socket: Connection) => {
    const { parser } = socket;
    if (!parser) return;
    const take = parser.onIncoming;
    /** The answer during whose last moments the latest request has come. */
    let overtaken: ServerResponse | undefined;
    parser.onIncoming = (incoming, isKept) => {
      const sending = socket._httpMessage ?? undefined;
      if (sending && (!sending.writableEnded || sending === overtaken)) {
        socket.destroy();
        return ENOUGH;
      }
      overtaken = sending;
      if (!incoming.headers['transfer-encoding']) return take(incoming, isKept);
      socket.end('HTTP/1.1 411 Length Required\r\nConnection: close\r\n\r\n');
      return ENOUGH;
    };
  };
  // An encrypted connection has a parser only from then on.
  server.on('connection', guard).on('secureConnection', guard);
}
