import type { IncomingMessage } from 'node:http';
import { Refusal, sessionOver } from './http';
import { REQUESTS, SIZES } from './limits';
import { underWay } from './under-way';

const tooLarge = () =>
  new Refusal(413, 'C’est trop lourd pour le serveur. Essayez avec moins de texte ou une image plus petite.');

/**
 * Reads what was sent, straight from the connection: the stream that a `Request` makes of it costs more than all that a
 * move asks of the server. Only whoever brings much has to be known beforehand, or anybody could fill the memory with it.
 */
export function receiver(note = underWay()) {
  return async (incoming: IncomingMessage, network: string, player?: string): Promise<ArrayBuffer> => {
    const [path = ''] = incoming.url!.split('?', 1);
    const [, most = SIZES.request, sender] = REQUESTS.find(([addresses]) => addresses.test(path)) ?? [];
    const size = Number(incoming.headers['content-length'] ?? 0);
    if (size > most) throw tooLarge();
    if (size > SIZES.request && sender !== 'anybody' && !player) throw sessionOver();
    // One piece may be a single byte, and takes a hundred in memory: so they are put together as they come.
    let content = Buffer.allocUnsafeSlow(Math.min(size, SIZES.request));
    let received = 0;
    try {
      for await (const piece of incoming) {
        const needed = received + piece.length;
        if (needed > content.length) {
          const larger = Buffer.allocUnsafeSlow(Math.min(size, 2 * needed));
          note(network, incoming, larger.length);
          content.copy(larger);
          content = larger;
        }
        received += piece.copy(content, received);
      }
    } finally {
      note(network, incoming, 0);
    }
    return content.buffer;
  };
}
