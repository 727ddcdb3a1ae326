import { api } from '../../core/api';
import { access, currentOwner, isCurrent } from '../../core/owner';
import { openNext } from '../../kit/disclosure';
import type { DraftFields } from './drafts';
import { endDraft } from './view';

/** Sends a new request under its draft's key. False when somebody else plays here by now. */
export async function sendRequest(
  { subject, category, message }: DraftFields,
  key: string,
): Promise<boolean> {
  const owner = currentOwner();
  await access();
  const request = { subject, category, message, clientKey: key };
  const { id } = await api('/v1/support', 'POST', request);
  if (!isCurrent(owner)) return false;
  endDraft(key);
  openNext(`ticket-${id}`);
  return true;
}
