import type { Availability } from '../../../shared/protocol/account';
import type { AccountDetails } from '../../../shared/protocol/session';
import { activeAccount } from '../../core/account-session';
import { api } from '../../core/api';
import { currentSession, serverUrl } from '../../core/server';
import { changeSession } from '../../core/session-life';
import { unchanged } from '../../core/stale';
import { saveFile } from '../save-file';

let latest = 0;

/** Brings what the page knows of the account up to date; nothing when there is none, or the answer comes too late. */
export async function refreshAccountDetails(): Promise<AccountDetails | undefined> {
  const account = activeAccount();
  if (!account) return undefined;
  latest++;
  const isCurrent = unchanged(() => [latest, serverUrl(), activeAccount()?.id]);
  const details = await api('/v1/account');
  if (!isCurrent()) return undefined;
  changeSession((session) => (session.details = details));
  return details;
}

export async function exportAccount(): Promise<void> {
  await saveFile('korvane-compte.json', await api('/v1/account/export'));
}

/** Whether a name or an address is still free; for a guest the own name is. */
export async function checkAccountAvailability(input: {
  name?: string;
  email?: string;
}): Promise<Availability> {
  const isCurrent = unchanged(() => [serverUrl(), currentSession()?.id]);
  // A session that has ended would only be refused.
  const anonymous = !currentSession() || currentSession()!.revoked;
  const reply = await api('/v1/account/availability', 'POST', input, anonymous);
  if (!isCurrent()) throw new Error('Le compte a changé. Relancez votre vérification.');
  return reply;
}
