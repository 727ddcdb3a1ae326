import type { IncomingMessage } from 'node:http';
import type { Context } from 'hono';
import type { Env } from './http';
import { SIZES } from './limits';
import { networkOf } from './network';

/**
 * Adds up what has come so far of the large requests that are on their way from each network. Honest ones arrive within
 * seconds: when it is too much, those end that have taken longest. The returned function tells that one has arrived.
 */
export function countArrivals() {
  /** Of each network the oldest first, with the bytes that it takes. */
  const networks = new Map<string, Map<IncomingMessage, number>>();
  return (c: Context<Env>, incoming: IncomingMessage, size: number): (() => void) => {
    const network = networkOf(c);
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
    return () => {
      arriving.delete(incoming);
      if (!arriving.size && networks.get(network) === arriving) networks.delete(network);
    };
  };
}
