import { promisify } from 'node:util';
import { gzip, gzipSync } from 'node:zlib';
import type { Context, MiddlewareHandler } from 'hono';
import { Hono } from 'hono';
import { cors } from 'hono/cors';
import { RuleError } from '../../shared/game';
import type { RefusalStatus } from '../../shared/protocol/refusals';
import { REQUEST_ID } from '../../shared/protocol/session';
import { type Api, crowded, type Env, Refusal, replyOf } from './http';
import { logError } from './log';
import { awaitReturns } from './returning';

const OWN_PAGES = "default-src 'self'; style-src 'unsafe-inline'; frame-ancestors 'self'";

/** What stands in front of every endpoint: other origins, what has been read, one shape for every refusal. */
export function createApi(): Api {
  const api: Api = new Hono<Env>();
  const allowOthers = cors({
    origin: '*',
    allowHeaders: [
      'Authorization',
      'Content-Type',
      'Accept',
      'If-None-Match',
      'X-Audio-Duration',
      'X-KV-Installation',
      'X-KV-Platform',
      REQUEST_ID,
      'X-KV-Version',
    ],
    exposeHeaders: ['ETag'],
    maxAge: 86_400,
  });
  // Whatever is set before the answer is there makes the server put it together twice.
  api.use(async (c, next) => {
    if (c.req.method === 'OPTIONS') return allowOthers(c, next);
    await next();
    c.res.headers.set('Access-Control-Allow-Origin', '*');
    c.res.headers.set('Access-Control-Expose-Headers', 'ETag');
  });
  // Whatever else comes as a page is small, brings its own looks, and stands in no stranger's frame.
  api.use(async (c, next) => {
    await next();
    const { headers } = c.res;
    if (!headers.get('Content-Type')?.startsWith('text/html') || headers.has('Content-Security-Policy'))
      return;
    c.header('Content-Security-Policy', OWN_PAGES);
    c.header('X-Frame-Options', 'SAMEORIGIN');
  });
  api.use(packText);
  api.use(awaitReturns());
  api.use((c, next) => {
    const content = c.env?.incoming?.content;
    // The cache holds promises, whatever its type says.
    if (content) c.req.bodyCache.arrayBuffer = Promise.resolve(content) as never;
    return next();
  });
  const refuse = (c: Context<Env>, refusal: Refusal) => c.json(replyOf(refusal), refusal.status);
  api.notFound((c) => refuse(c, new Refusal(404, 'Cette adresse n’existe pas sur ce serveur.')));
  api.onError((error, c) => {
    if (error instanceof Refusal) return refuse(c, error);
    if (error instanceof RuleError)
      return refuse(c, new Refusal(409, error.message, { code: 'against-rules' }));
    logError(`${c.req.method} ${new URL(c.req.url).pathname}`, error);
    const { code } = error as { code?: string };
    // A slow disk, for one, has kept the database from being written: that has changed nothing.
    if (code === 'SQLITE_BUSY') return refuse(c, crowded(0, undefined, 503));
    return refuse(
      c,
      code === 'SQLITE_FULL'
        ? new Refusal(503, 'Le serveur ne peut rien enregistrer pour l’instant. Réessayez plus tard.')
        : new Refusal(500, 'Le serveur a rencontré une erreur. Réessayez dans un instant.'),
    );
  });
  return api;
}

const pack = promisify(gzip);
const PACKING = { level: 3 };
/** Compressing costs more than a shorter answer. */
const SHORT = 1024;
/** To hand an answer to another thread and back takes longer than to compress one that is shorter than this. */
const LONG = 40_000;

/**
 * Compresses what is said in words, in one go. The text is kept from when it was written: to take it out of the answer again
 * costs more than to compress it.
 */
const packText: MiddlewareHandler<Env> = async (c, next) => {
  const sendAs =
    (type?: string) =>
    (content: string | null, status?: RefusalStatus, headers?: Record<string, string>): Response => {
      c.set('text', typeof content === 'string' ? content : undefined);
      return c.newResponse(content, status, type ? { 'Content-Type': type, ...headers } : headers);
    };
  const sendJson = sendAs('application/json');
  c.body = sendAs() as typeof c.body;
  c.html = sendAs('text/html; charset=UTF-8') as typeof c.html;
  c.json = ((value: unknown, ...rest: []) => sendJson(JSON.stringify(value), ...rest)) as typeof c.json;
  await next();
  const text = c.get('text');
  if (text === undefined) return;
  const { headers } = c.res;
  if (text.length < SHORT) return headers.set('Content-Length', String(Buffer.byteLength(text)));
  headers.append('Vary', 'Accept-Encoding');
  if (!/\bgzip\b/.test(c.req.header('Accept-Encoding') ?? '')) return;
  const content = text.length < LONG ? gzipSync(text, PACKING) : await pack(text, PACKING);
  headers.set('Content-Encoding', 'gzip');
  const { status } = c.res;
  // Otherwise both answers would be merged.
  c.res = undefined;
  c.res = new Response(content, { status, headers });
};
