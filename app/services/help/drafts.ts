import { SUPPORT_CATEGORIES } from '../../../shared/protocol/support';
import { asRecord, isText } from '../../../shared/values';
import { currentOwner, type Owner } from '../../core/owner';
import { change } from '../../core/persist';
import { state } from '../../core/state';

/** A request to the team that the player has begun and that waits on this device. */
export interface SupportDraft {
  /** Also the request's client key, so that sending it twice makes one request. */
  id: string;
  subject: string;
  category: string;
  message: string;
  /** The category's label. */
  kind: string;
  createdAt: number;
  /** The session that saved it, or `local`. */
  ownerId: string;
  server: string;
}

export type DraftFields = Pick<SupportDraft, 'subject' | 'category' | 'message'>;

const MOST_DRAFTS = 30;

/** The labels of earlier versions, which saved no category. */
const FORMER_KINDS = new Map([
  ['Compte', 'account'],
  ['Confirmation d’e-mail', 'email'],
  ['Règle du jeu', 'game'],
  ['Problème technique', 'technical'],
  ['Vocal', 'technical'],
  ['Boutique et objets', 'shop'],
  ['Achat', 'payment'],
  ['Signaler un comportement', 'report'],
]);

function messageOf({ message, description, expected }: Record<string, unknown>): string {
  if (isText(message)) return message;
  const text = isText(description) ? description : '';
  return isText(expected) && expected ? `${text}\n\nRésultat attendu : ${expected}` : text;
}

/** Drafts of earlier versions had other fields; from here on they read like those of today. */
function readDraft(entry: unknown): SupportDraft {
  const stored = asRecord(entry);
  const text = (name: string) => (isText(stored[name]) ? (stored[name] as string) : '');
  return {
    id: text('id'),
    subject: text('subject') || text('kind') || 'Demande en préparation',
    category: text('category') || (FORMER_KINDS.get(text('kind')) ?? 'other'),
    message: messageOf(stored),
    kind: text('kind'),
    createdAt: Number(stored.createdAt),
    ownerId: text('ownerId') || 'local',
    server: text('server'),
  };
}

/** The drafts that whoever plays now may see: their own on this server, and those saved without a session. */
export function visibleDrafts({ server, playerId }: Owner = currentOwner()): SupportDraft[] {
  return state.feedbackDrafts
    .filter((entry) => !asRecord(entry).serverId)
    .map(readDraft)
    .filter(
      (draft) =>
        draft.ownerId === 'local' ||
        (draft.ownerId === playerId && (!draft.server || draft.server === server)),
    );
}

const idOf = (entry: unknown) => asRecord(entry).id;

/** Keeps the fields under the key, in place of what stood there; an empty form leaves no draft. */
export function saveDraft(
  { subject, category, message }: DraftFields,
  key: string,
  categories: Record<string, string>,
  { server, playerId }: Owner = currentOwner(),
): boolean {
  if (!subject && !message) return false;
  const draft: SupportDraft = {
    id: key,
    subject: subject || 'Demande en préparation',
    category,
    message,
    kind: categories[category] ?? (SUPPORT_CATEGORIES as Record<string, string>)[category] ?? 'Autre demande',
    createdAt: Date.now(),
    ownerId: playerId ?? 'local',
    server,
  };
  change((shared) => {
    const drafts = [...shared.feedbackDrafts];
    const place = drafts.findIndex((entry) => idOf(entry) === key);
    if (place >= 0) drafts[place] = draft;
    else drafts.unshift(draft);
    shared.feedbackDrafts = drafts.slice(0, MOST_DRAFTS);
  });
  return true;
}

export function removeDraft(key: string): void {
  if (!visibleDrafts().some(({ id }) => id === key)) return;
  change((shared) => {
    shared.feedbackDrafts = shared.feedbackDrafts.filter((entry) => idOf(entry) !== key);
  });
}
