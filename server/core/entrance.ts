import type { RequestListener, ServerResponse } from 'node:http';
import { getRequestListener } from '@hono/node-server';
import { type Api, crowded, type HolderOf, type Incoming, notUnderstood, Refusal, replyOf } from './http';
import { SIZES, THREAD } from './limits';
import { networkOf } from './network';
import { receiver } from './receive';
import { systemTimers } from './timers';
import { createTurns, whenDone } from './turns';
import { underWay } from './under-way';

/** Long answers are sent in pieces, of which no more than one waits here. */
const PIECE = 128 * 1024;

/** What is refused before any endpoint hears of it has cost next to nothing, and its answer must not cost more. */
function refuse(outgoing: ServerResponse, refusal: Refusal): void {
  outgoing.statusCode = refusal.status;
  outgoing.setHeader('Content-Type', 'application/json').setHeader('Access-Control-Allow-Origin', '*');
  outgoing.end(JSON.stringify(replyOf(refusal)));
}

/**
 * Answers Node's own requests. Before anything is worked out it is clear who asks: by that one's turn all of it is done, and
 * to that one it is put down.
 */
export function listenerOf(
  api: Api,
  turns = createTurns(systemTimers),
  holderOf: HolderOf = () => undefined,
): RequestListener {
  const answer = getRequestListener(api.fetch, {
    // It would cut a long upload after half a second, and the sender would never see the answer.
    autoCleanupIncoming: false,
    errorHandler: () => Response.json(replyOf(notUnderstood()), { status: 400 }),
  });
  const noteUnderWay = underWay();
  const receive = receiver(noteUnderWay);
  /** Large photos that nobody reads, asked for a thousand times, would fill the memory until their connections are given up. */
  const noteUnread = (network: string, outgoing: ServerResponse) => {
    if (!outgoing.writableEnded || outgoing.writableLength <= PIECE) return;
    noteUnderWay(network, outgoing, outgoing.writableLength);
    outgoing.once('close', () => noteUnderWay(network, outgoing, 0));
  };
  /** Where nobody can be looked up, what comes next fails as well, and says so to the page. */
  const playerBehind: HolderOf = (authorization) => {
    try {
      return holderOf(authorization);
    } catch {
      return undefined;
    }
  };

  return async (incoming: Incoming, outgoing) => {
    const { url = '', headers, method } = incoming;
    const network = networkOf({ env: { incoming } });
    const player = playerBehind(headers.authorization);
    // A page asks for its files once, and would stay empty without them: whoever wants other things waits elsewhere.
    const newcomers = `${network} ${url.startsWith('/v1/') ? 'new' : 'files'}`;
    const asker = player ? { id: player, network } : { id: newcomers, network, people: THREAD.newcomers };
    let refusal: Refusal | undefined;
    try {
      if (url.length > SIZES.address) throw notUnderstood();
      if (method === 'POST') incoming.content = await receive(incoming, network, player);
    } catch (error) {
      // The page may also have gone away while it was sending.
      if (!(error instanceof Refusal)) return;
      refusal = error;
      // What has not been read yet is thrown away: a browser hears the answer only once it could send everything.
      incoming.resume();
    }
    const work = () => {
      // Nobody may wait for the answer any more.
      if (outgoing.destroyed) return;
      if (refusal) refuse(outgoing, refusal);
      else void answer(incoming, outgoing).then(() => noteUnread(network, outgoing));
      const charge = turns.measure();
      whenDone(() => charge(asker, THREAD.request));
    };
    const weight = 1 + Math.floor((incoming.content?.byteLength ?? 0) / SIZES.request);
    const turnAway = () => refuse(outgoing, crowded(1000, undefined, 503));
    turns.take(asker, work, { weight, turnAway });
  };
}
