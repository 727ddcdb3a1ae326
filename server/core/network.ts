import { isIPv6 } from 'node:net';
import type { Context } from 'hono';
import type { Env } from './http';
import { rateLimit } from './rate-limit';
import type { Timers } from './timers';

/** The network of everybody on this machine itself. */
const HERE = 'localhost';

/** A household has one IPv4 address, but 2^64 of IPv6: those count as one. */
function networkOfAddress(address: string): string {
  const plain = address.replace(/^::ffff:(?=\d+\.)/i, '');
  if (plain === '::1' || plain.startsWith('127.')) return HERE;
  if (!isIPv6(plain)) return plain;
  // A row of zeros may be left out, in one place.
  const [start = [], end = []] = plain.split('::').map((part) => part.split(':').filter(Boolean));
  const zeros = Array(Math.max(0, 8 - start.length - end.length)).fill('0');
  const groups = [...start, ...zeros, ...end].slice(0, 4);
  return groups.map((group) => Number.parseInt(group, 16).toString(16)).join(':');
}

/** Behind a proxy on this machine all players would share its address; it notes theirs at the end of a list. */
export function networkOf({ env, req }: Context<Env>): string {
  const network = networkOfAddress(env?.incoming?.socket.remoteAddress ?? '');
  const noted = network === HERE && req.header('X-Forwarded-For')?.split(',').at(-1)?.trim();
  return noted ? networkOfAddress(noted) : network;
}

/**
 * Refuses what one network asks for too often. This machine itself is let through: behind a proxy that notes no
 * addresses everybody would pay for one.
 */
export function networkLimit(timers: Pick<Timers, 'now'>, most: number, stretch: number) {
  const limit = rateLimit(timers, most, stretch);
  return (c: Context<Env>): void => {
    const network = networkOf(c);
    if (network === HERE) return;
    limit.take(network, 'Trop de demandes viennent de votre réseau. Réessayez un peu plus tard.');
  };
}
