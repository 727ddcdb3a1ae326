import type { RequestListener, ServerResponse } from 'node:http';
import type { Socket } from 'node:net';
import { promisify } from 'node:util';
import { gzip, gzipSync } from 'node:zlib';
import { getRequestListener } from '@hono/node-server';
import type { Context, MiddlewareHandler } from 'hono';
import { Hono } from 'hono';
import { compress } from 'hono/compress';
import { cors } from 'hono/cors';
import { RuleError } from '../../shared/game';
import { CODE_OF_STATUS, type RefusalReply, type RefusalStatus } from '../../shared/protocol/refusals';
import { REQUEST_ID } from '../../shared/protocol/session';
import { type Api, type Env, notUnderstood, Refusal } from './http';
import { logError } from './log';
import { receiveFor } from './receive';
import { takeTurns } from './request-turns';
import { awaitReturns } from './returning';
import { systemTimers } from './timers';
import { createTurns } from './turns';

/** What every refusal looks like to the page. */
const replyOf = ({ status, message, details }: Refusal): RefusalReply => ({
  code: CODE_OF_STATUS[status],
  ...details,
  error: message,
});

const OWN_PAGES = "default-src 'self'; style-src 'unsafe-inline'; frame-ancestors 'self'";

/** What stands in front of every endpoint: other origins, whose turn it is, one shape for every refusal. */
export function createApi(
  holderOf: (c: Context<Env>) => string | undefined = () => undefined,
  turns = createTurns(systemTimers),
): Api {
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
  api.use(compress());
  api.use(packJson);
  api.use(awaitReturns());
  api.use(takeTurns(turns, holderOf, receiveFor(holderOf)));
  const refuse = (c: Context<Env>, refusal: Refusal) => c.json(replyOf(refusal), refusal.status);
  api.notFound((c) => refuse(c, new Refusal(404, 'Cette adresse n’existe pas sur ce serveur.')));
  api.onError((error, c) => {
    // What it has not read yet is thrown away: a browser hears the answer only once it could send everything.
    if (error instanceof Refusal) {
      c.env?.incoming?.resume();
      return refuse(c, error);
    }
    if (error instanceof RuleError)
      return refuse(c, new Refusal(409, error.message, { code: 'against-rules' }));
    // The page has gone away while it was sending: nobody waits for an answer, and nothing is wrong here.
    if (c.env?.incoming?.errored) return c.body(null, 400);
    logError(`${c.req.method} ${new URL(c.req.url).pathname}`, error);
    const isFull = (error as { code?: string }).code === 'SQLITE_FULL';
    return refuse(
      c,
      isFull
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
 * Compresses an answer in one go. Its text is kept from when it was written: to take it out of the answer again costs
 * more than to compress it.
 */
const packJson: MiddlewareHandler<Env> = async (c, next) => {
  c.json = ((value: unknown, status?: RefusalStatus, headers?: Record<string, string>) => {
    const text = JSON.stringify(value);
    c.set('json', text);
    return c.newResponse(text, status, { 'Content-Type': 'application/json', ...headers });
  }) as typeof c.json;
  await next();
  const text = c.get('json');
  if (text === undefined) return;
  const { status, headers } = c.res;
  if (text.length < SHORT) headers.set('Content-Length', String(Buffer.byteLength(text)));
  else if (/\bgzip\b/.test(c.req.header('Accept-Encoding') ?? '')) {
    const content = text.length < LONG ? gzipSync(text, PACKING) : await pack(text, PACKING);
    headers.set('Content-Encoding', 'gzip');
    headers.append('Vary', 'Accept-Encoding');
    // Otherwise both answers would be merged.
    c.res = undefined;
    c.res = new Response(content, { status, headers });
  }
};

/**
 * How long an idle connection stays open, in milliseconds. The page asks something every few seconds, and a new encrypted
 * connection costs a player more than the question.
 */
export const LINE_KEPT = 75_000;

/** Answers Node's own requests; also one so broken that it reaches no endpoint gets its sentence. */
export function listenerOf(api: Api): RequestListener {
  const answer = getRequestListener(api.fetch, {
    // It would cut a long upload after half a second, and the sender would never see the answer.
    autoCleanupIncoming: false,
    errorHandler: () => Response.json(replyOf(notUnderstood()), { status: 400 }),
  });
  const latest = new WeakMap<Socket, ServerResponse>();
  return (incoming, outgoing) => {
    const { socket } = incoming;
    // Browsers wait for each answer. One that is heard may not have quite ended here, but none queues behind it: whoever
    // asks on and on without listening would fill the memory with answers.
    const former = latest.get(socket);
    if (former && !former.socket && !former.writableFinished) return void socket.destroy();
    latest.set(socket, outgoing);
    return void answer(incoming, outgoing);
  };
}
