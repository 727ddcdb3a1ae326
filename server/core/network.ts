import { isIP, isIPv4, isIPv6 } from 'node:net';
import type { Context } from 'hono';
import { crowded, type Env } from './http';
import type { NetworkLimit } from './limits';
import { rateLimit } from './rate-limit';
import type { Timers } from './timers';

/** The network of everybody on this machine itself. */
const HERE = 'localhost';
/** Those whose address says nothing share one. */
const UNKNOWN = 'unknown';

/**
 * Anybody gets 2^80 addresses of IPv6 for nothing: those count as one. They are no more players than a carrier has behind
 * one of IPv4.
 */
function networkOfAddress(address: string): string {
  const plain = address.replace(/^::ffff:(?=\d+\.)/i, '');
  if (plain === '::1' || plain.startsWith('127.')) return HERE;
  if (isIPv4(plain)) return plain;
  if (!isIPv6(plain)) return UNKNOWN;
  // A row of zeros may be left out, in one place.
  const [start = [], end = []] = plain.split('::').map((part) => part.split(':').filter(Boolean));
  const zeros = Array(Math.max(0, 8 - start.length - end.length)).fill('0');
  const groups = [...start, ...zeros, ...end].slice(0, 3);
  return groups.map((group) => Number.parseInt(group, 16).toString(16)).join(':');
}

/** Some proxies write the port too. */
const withoutPort = (entry: string) =>
  /^\[(.+)\](:\d+)?$|^([\d.]+):\d+$/.exec(entry)?.slice(1).find(isIP) ?? entry;

/** Long enough for what proxies on this machine write. */
const NOTES = 200;

/**
 * Behind a proxy on this machine all players would share its address. It notes theirs at the end of a list, whose
 * beginning is what the sender claims; when it is another proxy here that has asked, that one's note stands before.
 */
export function networkOf({ env }: Pick<Context<Env>, 'env'>): string {
  const { socket, headers } = env?.incoming ?? {};
  const network = networkOfAddress(socket?.remoteAddress ?? '');
  const noted = network === HERE && headers?.['x-forwarded-for'];
  if (!noted) return network;
  const networks = String(noted)
    .slice(-NOTES)
    .split(',')
    .map((entry) => networkOfAddress(withoutPort(entry.trim())));
  return networks.findLast((other) => other !== HERE) ?? network;
}

/** Whether somebody on this machine itself asks. */
export const isHere = (c: Context<Env>): boolean => networkOf(c) === HERE;

/**
 * Lets through what one network may ask for. What a known player asks counts for that player first, and for the network
 * only beyond `each`: so whoever has asked for little gets through, whatever the neighbours do. Those whom nobody knows
 * yet share what the network has, and come again in a moment when that is used up; for those who do there is as much.
 * This machine itself is let through: behind a proxy that notes no addresses everybody would pay for one.
 */
export function networkLimit(timers: Pick<Timers, 'now'>, { most, per, each = 0 }: NetworkLimit) {
  const ofNetwork = rateLimit(timers, { most, per });
  const ofAwaited = rateLimit(timers, { most, per });
  const ofPlayer = rateLimit(timers, { most: each, per });
  return (c: Context<Env>, player: string | undefined = c.get('playerId'), amount = 1): void => {
    const network = networkOf(c);
    if (network === HERE) return;
    if (each && player && !ofPlayer.isSpent(player)) {
      ofPlayer.spend(player, amount);
      return;
    }
    const limit = c.get('isAwaited') ? ofAwaited : ofNetwork;
    // Who comes again has another share, which is rarely used up as well.
    if (amount > 0 && limit.wait(network)) throw crowded(ofAwaited.wait(network));
    limit.spend(network, amount);
  };
}

interface Place {
  player: string;
  isNewcomer: boolean;
  giveWay: () => void;
}

/**
 * Keeps what one network has of something at the same time within bounds. When there is no room left, the oldest place
 * of whoever holds most goes to somebody who holds less; newcomers, whom anybody can make up, give way to all others.
 * `giveWay` ends what the place is held for; the returned function tells that it has ended.
 */
export function networkCrowd(most: number, isNewcomer: (player: string) => boolean) {
  const crowds = new Map<string, Set<Place>>();
  return (c: Context<Env>, giveWay: () => void): (() => void) => {
    const network = networkOf(c);
    const places = crowds.get(network) ?? new Set();
    const player = c.get('playerId');
    const place = { player, isNewcomer: isNewcomer(player), giveWay };
    if (places.size >= most && network !== HERE) {
      const greedy = greediest(places, place);
      if (!greedy) throw crowded(0);
      places.delete(greedy);
      greedy.giveWay();
    }
    crowds.set(network, places.add(place));
    return () => {
      places.delete(place);
      if (places.size === 0 && crowds.get(network) === places) crowds.delete(network);
    };
  };
}

/** More than anybody holds. */
const MANY = 1000;

/** The oldest place of the player who holds most, unless the one who asks would then hold as many. */
function greediest(places: Set<Place>, asking: Place): Place | undefined {
  const counts = new Map<string, number>();
  const heldBy = ({ player, isNewcomer }: Place) => counts.get(player) ?? (isNewcomer ? MANY : 0);
  for (const place of places) counts.set(place.player, heldBy(place) + 1);
  const [greedy, held] = [...counts].reduce((one, other) => (other[1] > one[1] ? other : one));
  return held > heldBy(asking) + 1 ? [...places].find(({ player }) => player === greedy) : undefined;
}
