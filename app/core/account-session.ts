import type { Session } from '../../shared/protocol/session';
import { currentSession } from './server';

/** The registered account on the current server, also when its sign-in has ended; nothing for a guest. */
export function accountSession(): Session | undefined {
  const session = currentSession();
  return session?.account ? session : undefined;
}
