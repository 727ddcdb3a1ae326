import {
  type SectionName,
  type SectionValues,
  SYNC_SECTIONS,
  type SyncChanges,
  type SyncSnapshot,
} from '../../../shared/protocol/account';
import { activeAccount } from '../../core/account-session';
import { api } from '../../core/api';
import { oneTabAtATime } from '../../core/one-tab';
import { change, hearOthers } from '../../core/persist';
import { ServerError } from '../../core/server-errors';
import { meetServer } from '../../core/session';
import { type CloudRecord, type SharedState, state } from '../../core/state';
import { toast } from '../../core/toast';
import { uuid } from '../../core/uuid';
import { loadLibrary } from '../../library/lazy';
import {
  binding,
  changeCloud,
  nextRead,
  ownCloud,
  receiveAccountState,
  refresh,
  sameAccount,
} from './account-state';
import { accountBackup, backUp } from './backups';
import { cloudSummary } from './summary';
import { hasProtectedLocalAccountData } from './untouched';
import {
  applyValues,
  keepThings,
  looksAlike,
  mergeSection,
  same,
  sameSection,
  syncValues,
  valueToSend,
} from './values';

// This device's choices and those of the account: each section is taken over whole where only one side has changed it, and
// put together where both have. One tab at a time speaks with the account, for all of them.

/** Changes that follow each other within this time are sent together. */
const PAUSE_AFTER_SAVE = 900;

type Sections = CloudRecord['sections'];

const awaitsChoice = ({ status }: Pick<CloudRecord, 'status'>) =>
  status === 'choose' || status === 'conflict';

/** Sections whose value here is not the one that was agreed on. */
const dirtySections = (sections: Sections, values = syncValues()): SectionName[] =>
  SYNC_SECTIONS.filter((name) => {
    const saved = sections[name];
    return !saved || !sameSection(name, values[name], saved.value);
  });

export function hasUnsentChanges(): boolean {
  const cloud = ownCloud();
  return cloud !== undefined && (!!cloud.unanswered || dirtySections(cloud.sections).length > 0);
}

const revision = (sections: Sections, name: SectionName) => sections[name]?.revision ?? 0;
const revisions = (sections: Sections = {}) => SYNC_SECTIONS.map((name) => revision(sections, name));

/**
 * The one place in which an agreement changes: together with the choices that were put together from it. What then still
 * differs waits to be sent.
 */
function agree(
  take: (shared: SharedState, sections: Sections) => Partial<CloudRecord> | undefined,
  sections: Sections = {},
): void {
  const owner = binding();
  if (!owner) return;
  change((shared) => {
    // Another tab may have signed the player out just now.
    if (binding() !== owner) return;
    const agreed = { ...sections };
    const question = take(shared, agreed);
    const isDone = !dirtySections(agreed, syncValues(shared)).length;
    shared.cloud = { owner, sections: agreed, status: isDone ? 'synced' : 'ready', ...question };
  });
  refresh();
  // The question stands on the account's page, where the player may not look for weeks.
  if (ownCloud() && awaitsChoice(ownCloud()!) && state.page.route !== 'account') toast(cloudSummary());
}

/** Hears what other devices have changed, and sends what this one has. */
export const pullAccount = (): Promise<void> => oneTabAtATime('account', () => exchange(true));

/** Sends what has been changed here. */
export const syncAccount = (): Promise<void> => oneTabAtATime('account', () => exchange(false));

/** Two devices that are changed at the same time need no more. */
const MOST_ROUNDS = 4;

async function exchange(asksForNews: boolean, rounds = MOST_ROUNDS): Promise<void> {
  hearOthers();
  const cloud = ownCloud();
  if (!activeAccount() || !(cloud || asksForNews)) return;
  const upload = cloud && !awaitsChoice(cloud) ? (cloud.unanswered ?? nextUpload(cloud)) : undefined;
  if (!upload && !asksForNews) return;
  const isCurrent = sameAccount();
  const read = nextRead();
  const before = revisions(cloud?.sections);
  let isTaken = upload !== undefined;
  let reply: SyncSnapshot;
  try {
    await meetServer();
    reply = await (upload
      ? api('/v1/sync', 'POST', { changes: upload.changes } satisfies SyncChanges, false, upload.id)
      : api('/v1/sync'));
  } catch (error) {
    if (!isCurrent()) return;
    if (!upload) throw error;
    if (!(error instanceof ServerError && error.status === 409)) return fail(error as Error);
    isTaken = false;
    reply = error.data as SyncSnapshot;
  }
  // Salons of two players who have never met are compared by what the objects in them can be.
  if (!cloud) await loadLibrary();
  if (!isCurrent()) return;
  receiveAccountState(reply, read);
  // Where browsers have no locks, another tab may have been quicker.
  hearOthers();
  const now = ownCloud();
  if (!same(revisions(now?.sections), before)) return;
  if (!now) meet(reply);
  // Another device may play on while the question stands; the player chooses between what is there by then.
  else if (awaitsChoice(now)) changeCloud((cloud) => (cloud.remote = reply));
  else join(now, reply, isTaken ? upload : undefined);
  // What was put together is new to the others; so is what has been changed here since an upload that got no answer.
  if (ownCloud()?.status === 'ready' && rounds > 1) await exchange(false, rounds - 1);
}

/** What is sent is written down first: a tab that closes before the answer leaves the next one a way to ask for it. */
function nextUpload({ sections }: CloudRecord): CloudRecord['unanswered'] {
  const values = syncValues();
  const dirty = dirtySections(sections, values);
  if (!dirty.length) return undefined;
  const changes = dirty.map((name) => {
    const value = valueToSend(name, values[name], sections[name]?.value);
    return [name, { revision: revision(sections, name), value }];
  });
  const upload = { id: uuid(), changes: Object.fromEntries(changes) as Sections };
  changeCloud((cloud) => (cloud.unanswered = upload));
  return upload;
}

/** The account's copy and this device meet for the first time. */
function meet(reply: SyncSnapshot): void {
  const { sections } = reply;
  const values = syncValues();
  const differs = SYNC_SECTIONS.some((name) => {
    const saved = sections[name];
    return saved && !looksAlike(name, values[name], saved.value);
  });
  const asks = differs && hasProtectedLocalAccountData(state);
  agree((shared, agreed) => {
    if (asks) return { status: 'choose', remote: reply };
    applyValues(shared, Object.fromEntries(SYNC_SECTIONS.map((name) => [name, sections[name]?.value])));
    Object.assign(agreed, sections);
    return undefined;
  });
}

/**
 * What both sides have made of what they had agreed on; `taken` is what the server has had from here since. Only where both
 * have changed the same thing is there a question, and nothing of that section is replaced before its answer.
 */
function join(cloud: CloudRecord, reply: SyncSnapshot, taken: CloudRecord['unanswered']): void {
  const hasNews = !same(revisions(cloud.sections), revisions(reply.sections));
  if (cloud.status === 'synced' && !cloud.unanswered && !hasNews) return;
  const rollbackConflicts = SYNC_SECTIONS.filter(
    (name) => revision(cloud.sections, name) > revision(reply.sections, name),
  );
  if (rollbackConflicts.length) {
    backUp();
    const question = { status: 'conflict', conflictReason: 'older-remote', rollbackConflicts } as const;
    agree(() => ({ ...question, remote: reply }), cloud.sections);
    return;
  }
  let clashes = false;
  agree((shared, agreed) => {
    const values = syncValues(shared);
    for (const name of SYNC_SECTIONS) {
      const theirs = reply.sections[name];
      if (!theirs) continue;
      const base = taken?.changes[name] ?? agreed[name];
      let clash = false;
      const merged = mergeSection(name, [base?.value, values[name], theirs.value], () => (clash = true));
      if (clash) clashes = true;
      else {
        applyValues(shared, { [name]: merged });
        agreed[name] = theirs;
      }
    }
    return clashes ? { status: 'conflict', remote: reply } : undefined;
  }, cloud.sections);
  if (clashes) backUp();
}

/** What the server has refused it hasn't taken, and will not take another time. */
const isRefused = (status: number) => status >= 400 && status < 500 && ![401, 408, 429].includes(status);

/** The choices with which the last upload failed; only a further change is a reason to try again at once. */
let failed: SectionValues | undefined;

function fail(error: Error): void {
  const { status = 0 } = error instanceof ServerError ? error : {};
  const values = syncValues();
  // Only the player can make room on the server, and is told once.
  if (status === 413 && !same(failed, values)) toast(error.message, 'error');
  failed = values;
  changeCloud((cloud) => {
    cloud.status = status === 401 ? 'expired' : 'offline';
    if (isRefused(status)) delete cloud.unanswered;
  });
  refresh();
}

let timer: ReturnType<typeof setTimeout> | undefined;

/** The page has saved something; it may be one of the player's choices. */
export function followSave(): void {
  const cloud = ownCloud();
  if (!cloud || awaitsChoice(cloud) || cloud.status === 'expired') return;
  clearTimeout(timer);
  timer = setTimeout(() => {
    if (ownCloud()?.status !== 'offline' || !same(failed, syncValues())) void syncAccount();
  }, PAUSE_AFTER_SAVE);
}

/** The player keeps this device's choices, or takes the account's as they are. */
export async function chooseAccountData(local: boolean): Promise<void> {
  hearOthers();
  const { remote, sections: agreed = {}, status, rollbackConflicts = [] } = ownCloud() ?? {};
  if (!remote) return;
  backUp();
  agree((shared) => {
    const values = syncValues(shared);
    const changed = dirtySections(agreed, values);
    for (const name of SYNC_SECTIONS) {
      const theirs = remote.sections[name]?.value;
      if (!theirs) continue;
      const isOlder = rollbackConflicts.includes(name);
      const isKept = status === 'choose' || isOlder || changed.includes(name);
      const base = isOlder ? theirs : status === 'choose' ? undefined : agreed[name]?.value;
      const chosen = isKept ? values[name] : theirs;
      const own = keepThings(name, chosen, [base, values[name], theirs]);
      applyValues(shared, { [name]: local ? own : theirs });
    }
  }, remote.sections);
  await syncAccount();
}

/** Exchanges this device's choices with the copy that was kept of earlier ones. */
export async function restoreAccountBackup(): Promise<void> {
  const copy = accountBackup();
  if (!copy) throw new Error('Aucune copie de ce compte n’est conservée sur cet appareil.');
  backUp();
  const cloud = ownCloud();
  if (!cloud) {
    change((shared) => applyValues(shared, copy.values));
    refresh();
    return;
  }
  agree(
    (shared) => {
      applyValues(shared, copy.values);
      return undefined;
    },
    (cloud.remote ?? cloud).sections,
  );
  await syncAccount();
}
