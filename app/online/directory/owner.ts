import { accountSession } from '../../core/account-session';
import { currentSession } from '../../core/server';
import { unchanged } from '../../core/stale';
import { state } from '../../core/state';

/** Strangers meet under accounts; a guest sees the ways to them and can't use them. */
export function isSignedIn(): boolean {
  const account = accountSession();
  return account !== undefined && !account.expired;
}

/** Whoever has not confirmed the address yet is turned away by the server, and need not be told again and again. */
export const isWelcome = (): boolean => isSignedIn() && !accountSession()!.details?.verificationRequired;

/** Whether the answer to what is asked now still belongs to the player who has asked. */
export const sameOwner = () => unchanged(() => [state.server, currentSession()?.id]);
