import { createHash } from 'node:crypto';
import type { Context, MiddlewareHandler } from 'hono';
import type { ContentfulStatusCode } from 'hono/utils/http-status';
import { REQUEST_ID } from '../../shared/protocol/session';
import type { Env, HolderOf } from './http';
import { SIZES } from './limits';
import { networkOf } from './network';
import type { Timers } from './timers';

interface Answer {
  /** Only the session that has asked may hear it again. */
  isPrivate: boolean;
  status: ContentfulStatusCode;
  type: string;
  content: string | ArrayBuffer;
}

interface KeptAnswer extends Answer {
  at: number;
}

/** What the lists take in memory for each answer, however short it is. */
const ENTRY = 1024;
const sizeOf = (content: Answer['content']) =>
  ENTRY + (typeof content === 'string' ? content.length : content.byteLength);

/** A page that found nobody there asks again when its player does, perhaps after a tunnel. */
const KEPT_FOR = 10 * 60_000;

const digest = (text: string, body = new Uint8Array()) =>
  createHash('sha256').update(text).update(body).digest('hex');

/** Only who sends the very same thing, with the same right to it, gets the same answer. */
async function markOf({ req }: Context<Env>, id: string): Promise<string> {
  const head = [id, req.path, req.header('Authorization'), ''].join('\n');
  return digest(head, new Uint8Array(await req.arrayBuffer()));
}

/**
 * A page without a session is known by its installation: a phone comes out of a tunnel in another network. Anybody can
 * make up either, and a long one: as a digest all take the same room.
 */
const askerOf = (c: Context<Env>) =>
  digest(c.req.header('Authorization') || c.req.header('X-KV-Installation') || networkOf(c));

/** The last answers of each session, or of each installation that has none yet. */
export function keptAnswers({ now }: Pick<Timers, 'now'>) {
  /** Both are in the order of time, the oldest first. */
  const askers = new Map<string, { answers: Map<string, KeptAnswer>; bytes: number; askedAt: number }>();
  let allBytes = 0;
  const isOld = ({ at }: KeptAnswer) => now() - at >= KEPT_FOR;
  return {
    find: (asker: string, mark: string): Answer | undefined => {
      const answer = askers.get(asker)?.answers.get(mark);
      return answer && !isOld(answer) ? answer : undefined;
    },
    add: (asker: string, mark: string, answer: Answer) => {
      // It would push out all the others, and then go itself.
      if (sizeOf(answer.content) > SIZES.answerBytes) return;
      const { answers, bytes } = askers.get(asker) ?? { answers: new Map<string, KeptAnswer>(), bytes: 0 };
      let size = bytes + sizeOf(answer.content);
      for (const [mark, oldest] of answers) {
        if (answers.size < SIZES.answers && size <= SIZES.answerBytes && !isOld(oldest)) break;
        answers.delete(mark);
        size -= sizeOf(oldest.content);
      }
      answers.set(mark, { ...answer, at: now() });
      allBytes += size - bytes;
      askers.delete(asker);
      askers.set(asker, { answers, bytes: size, askedAt: now() });
      for (const [silent, { bytes, askedAt }] of askers) {
        if (now() - askedAt < KEPT_FOR && allBytes <= SIZES.allAnswerBytes) break;
        askers.delete(silent);
        allBytes -= bytes;
      }
    },
  };
}

/**
 * When a connection breaks before the answer, nobody knows whether the server has heard the request: the browser sends
 * it again, or the player does. So each request that changes something carries an id of its own, and whoever comes with
 * the same one gets the first answer. A refusal has changed nothing: after it the request may be tried again. A session
 * that has ended since hears nothing more, except how it was ended.
 */
export function answerOnce(timers: Pick<Timers, 'now'>, holderOf: HolderOf): MiddlewareHandler<Env> {
  const kept = keptAnswers(timers);
  const running = new Map<string, Promise<Answer>>();

  return async (c, next) => {
    const id = c.req.header(REQUEST_ID);
    if (c.req.method !== 'POST' || !id) return next();
    const holder = () => holderOf(c.req.header('Authorization'));
    const mark = await markOf(c, id);
    const asker = askerOf(c);
    const known = kept.find(asker, mark) ?? running.get(mark);
    // Whatever waited here without need would let the same request in twice.
    const first = known && (await known);
    if (first && (!first.isPrivate || holder())) {
      const { content, status, type } = first;
      return c.body(content, status, { 'Content-Type': type });
    }

    c.set('request', mark.slice(0, 16));
    const run = async (): Promise<Answer> => {
      await next();
      let content: Answer['content'] | undefined = c.get('text');
      if (content === undefined) {
        content = await c.res.arrayBuffer();
        c.res = new Response(content, c.res);
      }
      const type = c.res.headers.get('Content-Type') ?? '';
      const status = c.res.status as ContentfulStatusCode;
      const answer = { isPrivate: holder() !== undefined, status, type, content };
      // Before it counts as answered: somebody may ask again in the same moment.
      if (c.res.ok) kept.add(asker, mark, answer);
      return answer;
    };
    const answering = run().finally(() => running.delete(mark));
    running.set(mark, answering);
    await answering;
  };
}
