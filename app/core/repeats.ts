import { REQUEST_ID } from '../../shared/protocol/session';
import { uuid } from './uuid';

/** Nobody tries more unanswered requests than these again. */
const MOST = 30;

const careful = new Set<string>();

/** This server gives a request that comes again its first answer. */
export const noteCareful = (server: string): void => void careful.add(server);
export const isCareful = (server: string): boolean => careful.has(server);

/** Other servers may turn a page from elsewhere away because of a header that they don't know. */
export const idHeader = (server: string, id: string | undefined): Record<string, string> =>
  id && isCareful(server) ? { [REQUEST_ID]: id } : {};

/** What was asked for and got no answer, with the id that it had. The server may have heard it all the same. */
const unheard = new Map<string, string>();

/** The id for a request that changes something. Who asks for the same again, after no answer, asks with the same id. */
export function idFor(wish: string): { id: string; isRepeated: boolean } {
  const former = unheard.get(wish);
  unheard.delete(wish);
  return { id: former ?? uuid(), isRepeated: former !== undefined };
}

export function noteUnheard(wish: string, id: string): void {
  unheard.set(wish, id);
  const [oldest] = unheard.keys();
  if (unheard.size > MOST) unheard.delete(oldest!);
}

const repeated = new WeakSet<object>();
export const noteRepeated = (reply: object): void => void repeated.add(reply);

/**
 * Asks once more when the answer is that to an earlier press, whose effect the player had in view already at this one:
 * then they want a second robot, or say the same thing twice.
 */
export async function askAnew<Reply extends object>(
  ask: () => Promise<Reply>,
  isInView: (reply: Reply) => boolean,
): Promise<Reply> {
  const reply = await ask();
  return repeated.has(reply) && isInView(reply) ? ask() : reply;
}
