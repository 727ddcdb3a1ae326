import { REQUEST_ID } from '../../shared/protocol/session';

const careful = new Set<string>();

/** This server gives a request that comes again its first answer. */
export const noteCareful = (server: string): void => void careful.add(server);
export const isCareful = (server: string): boolean => careful.has(server);

/** Other servers may turn a page from elsewhere away because of a header that they don't know. */
export const idHeader = (server: string, id: string | undefined): Record<string, string> =>
  id && isCareful(server) ? { [REQUEST_ID]: id } : {};

/** Nobody tries more unanswered requests than these again. */
const MOST = 30;

/** What was asked for and got no answer, with the id that it had. The server may have heard it all the same. */
const unheard = new Map<string, string>();

export function takeUnheard(wish: string): string | undefined {
  const id = unheard.get(wish);
  unheard.delete(wish);
  return id;
}

export function noteUnheard(wish: string, id: string): void {
  unheard.set(wish, id);
  const [oldest] = unheard.keys();
  if (unheard.size > MOST) unheard.delete(oldest!);
}
