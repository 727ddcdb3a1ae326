import type { IncomingMessage, RequestListener, ServerResponse } from 'node:http';
import { promisify } from 'node:util';
import { gzip } from 'node:zlib';
import { getRequestListener } from '@hono/node-server';
import type { Context, MiddlewareHandler } from 'hono';
import { Hono } from 'hono';
import { compress } from 'hono/compress';
import { cors } from 'hono/cors';
import type { ZodType, z } from 'zod';
import { RuleError } from '../../shared/game';
import {
  CODE_OF_STATUS,
  type CrowdedReply,
  type RefusalCode,
  type RefusalReply,
  type RefusalStatus,
} from '../../shared/protocol/refusals';
import { REQUEST_ID } from '../../shared/protocol/session';
import { SIZES } from './limits';
import { logError } from './log';

interface Details extends Record<string, unknown> {
  code?: RefusalCode;
}

/**
 * A request that the server understands and turns down. The sentence is shown to the player as it is; programs go by
 * the code, which follows from the status unless the details hold a more telling one.
 */
export class Refusal extends Error {
  constructor(
    readonly status: RefusalStatus,
    sentence: string,
    readonly details: Details = {},
  ) {
    super(sentence);
  }
}

/**
 * Asks the page to come again in a moment, of so many milliseconds; its player sees no error unless that goes on. Only
 * for what has changed nothing.
 */
export function crowded(wait: number, sentence = CROWD, status: 429 | 503 = 429): Refusal {
  const retryAfterSeconds = Math.min(Math.max(wait, SHORTEST_PAUSE), LONGEST_PAUSE) / 1000;
  return new Refusal(status, sentence, {
    code: 'crowded',
    retryAfterSeconds,
  } satisfies Partial<CrowdedReply>);
}
const CROWD = 'Il y a beaucoup de monde en ce moment. Réessayez dans un instant.';
const SHORTEST_PAUSE = 500;
const LONGEST_PAUSE = 5000;

/** What every refusal looks like to the page. */
const replyOf = (status: RefusalStatus, error: string, details: Details = {}): RefusalReply => ({
  code: CODE_OF_STATUS[status],
  ...details,
  error,
});

export interface Env {
  /** Node's own request and response; absent when a test calls the endpoints directly. */
  Bindings: { incoming?: IncomingMessage; outgoing?: ServerResponse };
  Variables: {
    playerId: string;
    sessionId: string;
    /** Tells a request that changes something from every other one, and is the same when it comes again. */
    request?: string;
    /** It was asked to come again in a moment, and does so now. */
    isAwaited?: boolean;
    /** The text of the answer, when that is JSON. */
    json?: string;
  };
}
export type Api = Hono<Env>;

const NOT_UNDERSTOOD = 'Le serveur n’a pas compris. Rechargez la page, puis réessayez.';

const TOO_LARGE = replyOf(
  413,
  'C’est trop lourd pour le serveur. Essayez avec moins de texte ou une image plus petite.',
);

const OWN_PAGES = "default-src 'self'; style-src 'unsafe-inline'; frame-ancestors 'self'";

/** What stands in front of every endpoint: other origins, size of the body, one shape for every refusal. */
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
  api.use(compress());
  api.use(packJson);
  // A browser hears the refusal only when it could send everything: what comes is read and thrown away.
  api.use(async (c, next) => {
    if (!(Number(c.req.header('Content-Length')) > SIZES.request)) return next();
    c.env?.incoming?.resume();
    return c.json(TOO_LARGE, 413);
  });
  // Who asks is looked up once everything has arrived: a slow sender's account may be gone by then. Also, the
  // connection serves the next request only once this one has been read to its end.
  api.use(async (c, next) => {
    if (c.req.method === 'POST' && !(await receive(c)))
      return c.json(TOO_LARGE, 413, { Connection: 'close' });
    await next();
  });
  api.notFound((c) => c.json(replyOf(404, 'Cette adresse n’existe pas sur ce serveur.'), 404));
  api.onError((error, c) => {
    const { message } = error;
    if (error instanceof Refusal) return c.json(replyOf(error.status, message, error.details), error.status);
    if (error instanceof RuleError) return c.json(replyOf(409, message, { code: 'against-rules' }), 409);
    // The page has gone away while it was sending: nobody waits for an answer, and nothing is wrong here.
    if (c.env?.incoming?.errored) return c.body(null, 400);
    logError(`${c.req.method} ${new URL(c.req.url).pathname}`, error);
    if ((error as { code?: string }).code === 'SQLITE_FULL') {
      const sentence = 'Le serveur ne peut rien enregistrer pour l’instant. Réessayez plus tard.';
      return c.json(replyOf(503, sentence), 503);
    }
    return c.json(replyOf(500, 'Le serveur a rencontré une erreur. Réessayez dans un instant.'), 500);
  });
  return api;
}

/**
 * Reads what was sent, straight from the connection: the stream that a `Request` makes of it costs more than all that a
 * move asks of the server. False when it is too much.
 */
async function receive({ req, env }: Context<Env>): Promise<boolean> {
  if (!env?.incoming) return (await req.arrayBuffer()).byteLength <= SIZES.request;
  const pieces: Buffer[] = [];
  let size = 0;
  for await (const piece of env.incoming) {
    size += piece.length;
    if (size > SIZES.request) return false;
    pieces.push(piece);
  }
  const { buffer, byteOffset, byteLength } = Buffer.concat(pieces);
  const content = buffer.slice(byteOffset, byteOffset + byteLength);
  // The cache holds promises, whatever its type says.
  req.bodyCache.arrayBuffer = Promise.resolve(content) as never;
  return true;
}

const pack = promisify(gzip);
/** Compressing costs more than a shorter answer. */
const SHORT = 1024;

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
    const content = await pack(text, { level: 3 });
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
  return getRequestListener(api.fetch, {
    // It would cut a long upload after half a second, and the sender would never see the answer.
    autoCleanupIncoming: false,
    errorHandler: () => Response.json(replyOf(400, NOT_UNDERSTOOD), { status: 400 }),
  });
}

/** Whether the browser still has what carries this tag. On the way somebody may have weakened it. */
export const isHeld = (c: Context, tag: string): boolean =>
  (c.req.header('If-None-Match') ?? '').split(/\s*,\s*/).some((held) => held.replace(/^W\//, '') === tag);

/** More levels than any page sends. Whatever walks through a bottomless value runs out of stack. */
const MOST_LEVELS = 100;
const isDeeper = (value: unknown, levels: number): boolean =>
  typeof value === 'object' &&
  value !== null &&
  (levels === 0 || Object.values(value).some((part) => isDeeper(part, levels - 1)));

/** Reading a text with a million little values takes longer than any player should wait for another one. */
function isIntricate(text: string): boolean {
  if (text.length <= SIZES.values) return false;
  let values = 0;
  for (let at = 0; at < text.length; at++) {
    const sign = text[at];
    if ((sign === ',' || sign === '[' || sign === '{') && ++values > SIZES.values) return true;
  }
  return false;
}

/** The checked body of a request; an absent body counts as an empty object. */
export async function body<S extends ZodType>(c: Context, schema: S): Promise<z.output<S>> {
  const text = new TextDecoder().decode(await c.req.arrayBuffer());
  if (isIntricate(text)) throw notUnderstood();
  let value: unknown;
  try {
    value = text === '' ? {} : JSON.parse(text);
  } catch {
    throw notUnderstood();
  }
  if (isDeeper(value, MOST_LEVELS)) throw notUnderstood();
  return parse(schema, value);
}

const notUnderstood = () => new Refusal(400, NOT_UNDERSTOOD);

export function parse<S extends ZodType>(schema: S, value: unknown): z.output<S> {
  const result = schema.safeParse(value);
  if (result.success) return result.data;
  const [issue] = result.error.issues;
  // A schema may bring its own sentence for the player; the library's messages are no sentences.
  if (issue?.message.endsWith('.')) throw new Refusal(400, issue.message);
  throw new Refusal(400, 'Cette demande n’a pas abouti. Rechargez la page, puis réessayez.');
}
