import type { CodeReply } from '../../../shared/protocol/account';
import { asRecord } from '../../../shared/values';
import { accountSession } from '../../core/account-session';
import { ServerError } from '../../core/server-errors';
import { state } from '../../core/state';
import { paintResendButtons, type ResendOptions } from './resend';

/** What the next code is for: confirming an address, the new one if `pending`, or choosing a new password. */
export interface CodeScope {
  purpose: 'verify' | 'reset';
  pending?: boolean;
}

const PAUSE = 60;

/** The address of a forgotten password; it stays while the player goes from one form to the next. */
export const recovery = { email: '' };

/** From when on each address may be sent another code. */
const resendTimes = new Map<string, number>();

function scopeKey({ purpose, pending = false }: CodeScope): string {
  const subject = purpose === 'reset' ? recovery.email.toLowerCase() : (accountSession()?.id ?? '');
  return [state.server, subject, purpose, pending].join('|');
}

export function resendTime(scope: CodeScope): number {
  const { verificationChallenge, emailChangeChallenge } = accountSession()?.details ?? {};
  const told = scope.pending ? emailChangeChallenge : verificationChallenge;
  const known = scope.purpose === 'verify' ? (told?.resendAt ?? 0) : 0;
  return Math.max(resendTimes.get(scopeKey(scope)) ?? 0, known);
}

const actionOf = ({ purpose, pending }: CodeScope): ResendOptions['action'] =>
  purpose === 'reset' ? 'reset-code' : pending ? 'resend-pending' : 'resend';

function wait(scope: CodeScope, until: number): void {
  resendTimes.set(scopeKey(scope), until);
  const buttons = document.querySelectorAll<HTMLElement>(`[data-account-action="${actionOf(scope)}"]`);
  for (const { dataset } of buttons) dataset.accountResendAt = String(resendTime(scope));
  paintResendButtons();
}

/** A code has been sent. */
export function rememberResend(reply: Partial<CodeReply>, scope: CodeScope): void {
  const { resendAt, resendAfterSeconds = PAUSE } = reply;
  wait(scope, resendAt || Date.now() + resendAfterSeconds * 1000);
}

/** The server may have refused because it was too early, and then says for how long. */
export function rememberRefusal(error: unknown, scope: CodeScope): void {
  const seconds = error instanceof ServerError ? Number(asRecord(error.data).retryAfterSeconds) : 0;
  if (seconds > 0) wait(scope, Date.now() + seconds * 1000);
}

setInterval(() => state.page.route === 'account' && paintResendButtons(), 1000);
