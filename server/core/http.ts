import type { IncomingMessage, RequestListener, ServerResponse } from 'node:http';
import { getRequestListener } from '@hono/node-server';
import type { Context } from 'hono';
import { Hono } from 'hono';
import { bodyLimit } from 'hono/body-limit';
import { compress } from 'hono/compress';
import { cors } from 'hono/cors';
import type { ZodType, z } from 'zod';
import { RuleError } from '../../shared/game';
import {
  CODE_OF_STATUS,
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
  api.use(
    cors({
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
    }),
  );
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
  // Compressing costs more than a short answer; only one that says its length is known to be short.
  api.use(async (c, next) => {
    await next();
    if (!c.res.headers.get('Content-Type')?.startsWith('application/json')) return;
    const content = await c.res.arrayBuffer();
    c.res = new Response(content, c.res);
    c.res.headers.set('Content-Length', String(content.byteLength));
  });
  // A browser hears the refusal only when it could send everything: what comes is read and thrown away.
  api.use(async (c, next) => {
    if (!(Number(c.req.header('Content-Length')) > SIZES.request)) return next();
    c.env?.incoming?.resume();
    return c.json(TOO_LARGE, 413);
  });
  api.use(
    bodyLimit({ maxSize: SIZES.request, onError: (c) => c.json(TOO_LARGE, 413, { Connection: 'close' }) }),
  );
  // Who asks is looked up once everything has arrived: a slow sender's account may be gone by then. Also, the
  // connection serves the next request only once this one has been read to its end.
  api.use(async (c, next) => {
    if (c.req.method === 'POST') await c.req.arrayBuffer();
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
  const text = await c.req.text();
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
