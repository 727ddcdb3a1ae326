import type { IncomingMessage, ServerResponse } from 'node:http';
import type { Context, Hono } from 'hono';
import type { ZodType, z } from 'zod';
import {
  CODE_OF_STATUS,
  type CrowdedReply,
  type RefusalCode,
  type RefusalReply,
  type RefusalStatus,
} from '../../shared/protocol/refusals';
import { SIZES } from './limits';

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
export const replyOf = ({ status, message, details }: Refusal): RefusalReply => ({
  code: CODE_OF_STATUS[status],
  ...details,
  error: message,
});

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

/** A request with all that it brings: that has been read before anybody works on it. */
export interface Incoming extends IncomingMessage {
  content?: ArrayBuffer;
}

export interface Env {
  /** Node's own request and response; absent when a test calls the endpoints directly. */
  Bindings: { incoming?: Incoming; outgoing?: ServerResponse };
  Variables: {
    playerId: string;
    sessionId: string;
    /** Tells a request that changes something from every other one, and is the same when it comes again. */
    request?: string;
    /** It was asked to come again in a moment, and does so now. */
    isAwaited?: boolean;
    /** What the answer says, when that is a text. */
    text?: string;
  };
}
export type Api = Hono<Env>;

/** The player whose session is opened by what a request says in its `Authorization` header. */
export type HolderOf = (authorization: string | undefined) => string | undefined;

/** Whether the browser still has what carries this tag. On the way somebody may have weakened it. */
export const isHeld = (c: Context, tag: string): boolean =>
  (c.req.header('If-None-Match') ?? '').split(',').some((held) => held.trim().replace(/^W\//, '') === tag);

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

export const sessionOver = () => new Refusal(401, 'Votre session a expiré. Reconnectez-vous.');

export const notUnderstood = () =>
  new Refusal(400, 'Le serveur n’a pas compris. Rechargez la page, puis réessayez.');

export function parse<S extends ZodType>(schema: S, value: unknown): z.output<S> {
  const result = schema.safeParse(value);
  if (result.success) return result.data;
  const [issue] = result.error.issues;
  // A schema may bring its own sentence for the player; the library's messages are no sentences.
  if (issue?.message.endsWith('.')) throw new Refusal(400, issue.message);
  throw new Refusal(400, 'Cette demande n’a pas abouti. Rechargez la page, puis réessayez.');
}
