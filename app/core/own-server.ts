import { isLoopbackHost } from './origins';

/** A game server writes this into the pages that it delivers, with its address in the local network. */
const mark = () => globalThis.document?.querySelector<HTMLMetaElement>('meta[name="korvane-game-server"]');

/** The game server that this page comes from; a copy of the page that lies elsewhere has none. */
export const ownServer = (): string | undefined => (mark() ? location.origin : undefined);

/**
 * How other devices reach a server: for them, the address of this very machine would be their own. A server behind
 * a proxy takes itself for a local one, but its players know better.
 */
export const sharedAddress = (server: string): string =>
  (server === ownServer() && isLoopbackHost(location.hostname) && mark()?.content) || server;
