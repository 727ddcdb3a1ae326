import type { Context } from 'hono';
import type { Env } from '../core/http';

const LOOPBACK = /^(localhost|127\.0\.0\.1|\[?::1\]?|::ffff:127\.0\.0\.1)$/;
const FORWARDED = ['Forwarded', 'X-Forwarded-For', 'X-Forwarded-Host', 'X-Real-IP', 'Via'];

const hostOf = (address: string) => (URL.canParse(address) ? new URL(address).hostname : address);

/**
 * Whether the request was made on the machine on which the server runs, and not passed on from elsewhere. A proxy
 * may name neither the sender nor the address that the player sees; it then speaks HTTP 1.0, which no browser does,
 * or the browser says from which page it asks.
 */
export function isOnThisMachine(c: Context<Env>): boolean {
  const { incoming } = c.env ?? {};
  const pages = ['Origin', 'Referer'].flatMap((header) => c.req.header(header) ?? []);
  return (
    incoming?.httpVersion !== '1.0' &&
    [incoming?.socket?.remoteAddress ?? '', c.req.url, ...pages].every((at) => LOOPBACK.test(hostOf(at))) &&
    !FORWARDED.some((header) => c.req.header(header))
  );
}
