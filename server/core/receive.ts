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
 * connection serves the next request only once this one has been read to its end. Tells how many bytes have come.
 */
export function receiveFor(holderOf: (c: Context<Env>) => string | undefined) {
  const noteArrival = countArrivals();
  return async (c: Context<Env>): Promise<number> => {
    const { req, env } = c;
    if (req.method !== 'POST') return 0;
    const [, most = SIZES.request, sender] = REQUESTS.find(([addresses]) => addresses.test(req.path)) ?? [];
    const size = Number(req.header('Content-Length') ?? most);
    if (size > most) throw tooLarge();
    if (size > SIZES.request && sender !== 'anybody' && !holderOf(c)) throw sessionOver();
    if (!env?.incoming) {
      const { byteLength } = await req.arrayBuffer();
      if (byteLength > most) throw tooLarge();
      return byteLength;
    }
    // One piece may be a single byte, and takes a hundred in memory: so they are put together as they come.
    let content = Buffer.allocUnsafeSlow(Math.min(size, SIZES.request));
    let received = 0;
    let hasArrived = () => {};
    try {
      for await (const piece of env.incoming) {
        const needed = received + piece.length;
        if (needed > size) {
          c.header('Connection', 'close');
          throw tooLarge();
        }
        if (needed > content.length) {
          const larger = Buffer.allocUnsafeSlow(Math.min(size, 2 * needed));
          hasArrived = noteArrival(c, env.incoming, larger.length);
          content.copy(larger);
          content = larger;
        }
        received += piece.copy(content, received);
      }
    } finally {
      hasArrived();
    }
    const room = content.buffer;
    const whole = received === room.byteLength ? room : room.slice(0, received);
    // The cache holds promises, whatever its type says.
    req.bodyCache.arrayBuffer = Promise.resolve(whole) as never;
    return received;
  };
}
