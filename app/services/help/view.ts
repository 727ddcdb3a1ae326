import { accountSession } from '../../core/account-session';
import { currentOwner, isCurrent, onOwnerChange } from '../../core/owner';
import { uuid } from '../../core/uuid';
import { type DraftFields, removeDraft, saveDraft } from './drafts';
import type { HelpCategory } from './questions';

interface Reply {
  message: string;
  /** Goes with every attempt to send this reply, so that it arrives once. */
  key: string;
}

const empty = () => ({
  query: '',
  category: 'all' as HelpCategory,
  /** What stands in the form for a new request. */
  fields: { subject: '', category: 'technical', message: '' } as DraftFields,
  /** The draft that the form edits; also the key under which it is sent. */
  composeKey: '',
  /** Why the form could not be sent or kept. */
  failure: '',
  replies: new Map<string, Reply>(),
});

/** What the player has typed and chosen in the help centre. It outlasts a visit to another page. */
export const view = empty();

const writing = () => ({ ...currentOwner(), isAccount: accountSession() !== undefined });
let writer = writing();

/**
 * Whoever registers or signs in goes on with the letter that was begun as a guest. That of an account waits for its player
 * among the drafts: the next guest may be somebody else.
 */
onOwnerChange(() => {
  const former = writer;
  writer = writing();
  if (isCurrent(former)) return;
  const { fields, composeKey } = view;
  Object.assign(view, empty());
  if (former.isAccount) saveDraft(fields, composeKey || uuid(), {}, former);
  else Object.assign(view, { fields, composeKey });
});

// Whoever has gone to look something up may have left half a reply here when the page is opened anew.
const KEPT = 'korvane.replies';
try {
  view.replies = new Map(JSON.parse(sessionStorage.getItem(KEPT)!));
  addEventListener('pagehide', () => sessionStorage.setItem(KEPT, JSON.stringify([...view.replies])));
} catch {
  // Some browsers keep nothing for pages that they don't trust.
}

export function resetCompose(): void {
  const { fields, composeKey, failure } = empty();
  Object.assign(view, { fields, composeKey, failure });
}

/** The draft is sent or deleted, and so is what the form has of it. */
export function endDraft(key: string): void {
  removeDraft(key);
  if (view.composeKey === key) resetCompose();
}

/** The reply in preparation for this request. */
export function replyTo(ticket: string): Reply {
  const reply = view.replies.get(ticket) ?? { message: '', key: uuid() };
  view.replies.set(ticket, reply);
  return reply;
}
