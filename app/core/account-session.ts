import type { Session } from '../../shared/protocol/session';
import { currentSession } from './server';

/** The registered account on the current server, also when its sign-in has ended; nothing for a guest. */
export function accountSession(): Session | undefined {
  const session = currentSession();
  return session?.account ? session : undefined;
}

/** The account that is signed in; nothing once its session has ended. */
export function activeAccount(): Session | undefined {
  const account = accountSession();
  return account?.expired ? undefined : account;
}

/** Strangers meet under accounts; a guest sees the ways to them and can't use them. */
export const isSignedIn = (): boolean => activeAccount() !== undefined;

/** Whoever has not confirmed the address yet is turned away by the server, and need not be told again and again. */
export const isWelcome = (): boolean => isSignedIn() && !activeAccount()!.details?.verificationRequired;
