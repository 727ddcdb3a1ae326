import { SIZES } from './limits';

interface Connection {
  destroy(error: Error): void;
}

/**
 * Keeps within bounds what waits in memory for the connections of one network: requests that are still arriving, or what
 * pages have not read yet. Honest ones take seconds; when it is too much, those end that have taken longest. The returned
 * function notes how many bytes a connection takes now.
 */
export function underWay(most: number = SIZES.underWay) {
  /** Of each network the connections that take anything, the oldest first. */
  const networks = new Map<string, { bytes: Map<Connection, number>; sum: number }>();
  return (network: string, connection: Connection, size: number): void => {
    const waiting = networks.get(network) ?? { bytes: new Map<Connection, number>(), sum: 0 };
    const { bytes } = waiting;
    const note = (one: Connection, size: number) => {
      waiting.sum += size - (bytes.get(one) ?? 0);
      if (size) bytes.set(one, size);
      else bytes.delete(one);
    };
    note(connection, size);
    for (const [oldest] of bytes) {
      if (waiting.sum <= most) break;
      note(oldest, 0);
      oldest.destroy(new Error('Too much is under way'));
    }
    if (bytes.size) networks.set(network, waiting);
    else networks.delete(network);
  };
}
