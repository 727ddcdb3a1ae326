import type { Context } from 'hono';
import { countArrivals } from './arrivals';
import { type Env, Refusal, sessionOver } from './http';
import { REQUESTS, SIZES } from './limits';

const tooLarge = () =>
  new Refusal(413, 'C’est trop lourd pour le serveur. Essayez avec moins de texte ou une image plus petite.');

/**
 * Reads what was sent, straight from the connection: the stream that a `Request` makes of it costs more than all that a
 * move asks of the server. Who asks is looked up once everything has arrived: a slow sender's account may be gone by
 * then. Only whoever brings much has to be known beforehand, or anybody could fill the memory with it. Also, the
 * connection serves the next request only once this one has been read to its end.
 */
export function receiveFor(holderOf: (c: Context<Env>) => string | undefined) {
  const noteArrival = countArrivals();
  return async (c: Context<Env>): Promise<void> => {
    const { req, env } = c;
    if (req.method !== 'POST') return;
    const [, most = SIZES.request, sender] = REQUESTS.find(([addresses]) => addresses.test(req.path)) ?? [];
    const size = Number(req.header('Content-Length') ?? most);
    if (size > most) throw tooLarge();
    const isLarge = size > SIZES.request;
    if (isLarge && sender !== 'anybody' && !holderOf(c)) throw sessionOver();
    if (!env?.incoming) {
      if ((await req.arrayBuffer()).byteLength > most) throw tooLarge();
      return;
    }
    const hasArrived = isLarge ? noteArrival(c, env.incoming, size) : () => {};
    const pieces: Buffer[] = [];
    let received = 0;
    try {
      for await (const piece of env.incoming) {
        received += piece.length;
        if (received > most) {
          c.header('Connection', 'close');
          throw tooLarge();
        }
        pieces.push(piece);
      }
    } finally {
      hasArrived();
    }
    const { buffer, byteOffset, byteLength } = Buffer.concat(pieces);
    const content = buffer.slice(byteOffset, byteOffset + byteLength);
    // The cache holds promises, whatever its type says.
    req.bodyCache.arrayBuffer = Promise.resolve(content) as never;
  };
}
