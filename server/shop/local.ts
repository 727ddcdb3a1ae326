import type { Context } from 'hono';
import type { Env } from '../http';

const LOOPBACK = /^(localhost|127\.0\.0\.1|\[?::1\]?|::ffff:127\.0\.0\.1)$/;
const FORWARDED = ['Forwarded', 'X-Forwarded-For', 'X-Forwarded-Host', 'X-Real-IP', 'Via'];

/** Whether the request was made on the machine on which the server runs, and not passed on from elsewhere. */
export function isOnThisMachine(c: Context<Env>): boolean {
  const sender = c.env?.incoming?.socket?.remoteAddress ?? '';
  return (
    LOOPBACK.test(sender) &&
    LOOPBACK.test(new URL(c.req.url).hostname) &&
    !FORWARDED.some((header) => c.req.header(header))
  );
}
