import { isIP, isIPv4, isIPv6 } from 'node:net';
import type { Context } from 'hono';
import { type Env, Refusal } from './http';
import type { Limit } from './limits';
import { rateLimit } from './rate-limit';
import type { Timers } from './timers';

/** The network of everybody on this machine itself. */
const HERE = 'localhost';
/** Those whose address says nothing share one. */
const UNKNOWN = 'unknown';

/** A household has one IPv4 address, but 2^72 of IPv6 and more: those count as one. */
function networkOfAddress(address: string): string {
  const plain = address.replace(/^::ffff:(?=\d+\.)/i, '');
  if (plain === '::1' || plain.startsWith('127.')) return HERE;
  if (isIPv4(plain)) return plain;
  if (!isIPv6(plain)) return UNKNOWN;
  // A row of zeros may be left out, in one place.
  const [start = [], end = []] = plain.split('::').map((part) => part.split(':').filter(Boolean));
  const zeros = Array(Math.max(0, 8 - start.length - end.length)).fill('0');
  const groups = [...start, ...zeros, ...end].slice(0, 4).map((group) => Number.parseInt(group, 16));
  // Half of the fourth group is the household's own.
  return groups.map((group, index) => (index === 3 ? group >> 8 : group).toString(16)).join(':');
}

/** Some proxies write the port too. */
const withoutPort = (entry: string) =>
  /^\[(.+)\](:\d+)?$|^([\d.]+):\d+$/.exec(entry)?.slice(1).find(isIP) ?? entry;

/**
 * Behind a proxy on this machine all players would share its address. It notes theirs at the end of a list, whose
 * beginning is what the sender claims; when it is another proxy here that has asked, that one's note stands before.
 */
export function networkOf({ env, req }: Context<Env>): string {
  const network = networkOfAddress(env?.incoming?.socket.remoteAddress ?? '');
  const noted = network === HERE ? (req.header('X-Forwarded-For')?.split(',') ?? []) : [];
  const networks = noted.map((entry) => networkOfAddress(withoutPort(entry.trim())));
  return networks.findLast((other) => other !== HERE) ?? network;
}

const TOO_MUCH = 'Trop de demandes viennent de votre réseau. Réessayez un peu plus tard.';

/**
 * Refuses what one network asks for too often. This machine itself is let through: behind a proxy that notes no
 * addresses everybody would pay for one.
 */
export function networkLimit(timers: Pick<Timers, 'now'>, most: Limit) {
  const limit = rateLimit(timers, most);
  return (c: Context<Env>): void => {
    const network = networkOf(c);
    if (network === HERE) return;
    limit.take(network, TOO_MUCH);
  };
}

/** Refuses what one network has too much of at the same time. The returned function tells that one has ended. */
export function networkCrowd(most: number) {
  const present = new Map<string, number>();
  return (c: Context<Env>): (() => void) => {
    const network = networkOf(c);
    const count = present.get(network) ?? 0;
    if (count >= most && network !== HERE) throw new Refusal(429, TOO_MUCH);
    present.set(network, count + 1);
    return () => {
      const left = present.get(network)! - 1;
      if (left) present.set(network, left);
      else present.delete(network);
    };
  };
}
