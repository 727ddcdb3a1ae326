import type { IncomingMessage } from 'node:http';
import { Refusal, sessionOver } from './http';
import { REQUESTS, SIZES } from './limits';

const tooLarge = () =>
  new Refusal(413, 'C’est trop lourd pour le serveur. Essayez avec moins de texte ou une image plus petite.');

/**
 * Reads what was sent, straight from the connection: the stream that a `Request` makes of it costs more than all that a
 * move asks of the server. Only whoever brings much has to be known beforehand, or anybody could fill the memory with it.
 * Honest large requests arrive within seconds: when too much is on its way from one network, those end that have taken
 * longest.
 */
export function receiver() {
  /** Of each network the oldest first, with the bytes that it takes. */
  const networks = new Map<string, Map<IncomingMessage, number>>();
  const makeRoom = (network: string, incoming: IncomingMessage, size: number) => {
    const arriving = networks.get(network) ?? new Map<IncomingMessage, number>();
    networks.set(network, arriving.set(incoming, size));
    let sum = 0;
    for (const size of arriving.values()) sum += size;
    for (const [oldest, size] of arriving) {
      if (sum <= SIZES.arriving) break;
      sum -= size;
      arriving.delete(oldest);
      oldest.destroy(new Error('Too much is on its way'));
    }
  };
  const hasArrived = (network: string, incoming: IncomingMessage) => {
    const arriving = networks.get(network);
    arriving?.delete(incoming);
    if (arriving?.size === 0) networks.delete(network);
  };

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
          makeRoom(network, incoming, larger.length);
          content.copy(larger);
          content = larger;
        }
        received += piece.copy(content, received);
      }
    } finally {
      hasArrived(network, incoming);
    }
    return content.buffer;
  };
}
