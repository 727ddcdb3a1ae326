import {
  type SectionName,
  type SectionValues,
  SYNC_SECTIONS,
  type SyncChanges,
  type SyncSnapshot,
} from '../../../shared/protocol/account';
import { activeAccount } from '../../core/account-session';
import { api } from '../../core/api';
import { ServerError } from '../../core/server-errors';
import { type CloudRecord, state } from '../../core/state';
import { toast } from '../../core/toast';
import { loadLibrary } from '../../library/lazy';
import {
  binding,
  isSavingQuietly,
  nextRead,
  ownCloud,
  receiveAccountState,
  refresh,
  sameAccount,
  saveQuietly,
} from './account-state';
import { accountBackup, backUp } from './backups';
import { cloudSummary } from './summary';
import { hasProtectedLocalAccountData } from './untouched';
import { applyValues, mergeSection, same, sameSection, syncValues, valueToSend } from './values';

/** Changes that follow each other within this time are sent together. */
const PAUSE_AFTER_SAVE = 900;

const awaitsChoice = ({ status }: CloudRecord) => status === 'choose' || status === 'conflict';

/** The account that has just been registered here: its choices are those of this device, whatever the server has. */
let registered: string | undefined;
export const keepChoicesOf = (owner: string | undefined): void => {
  registered = owner;
};

/** Sections whose value here is not the one that the server has. */
function dirtySections({ sections }: CloudRecord, values = syncValues()): SectionName[] {
  return SYNC_SECTIONS.filter((name) => {
    const saved = sections[name];
    return !saved || !sameSection(name, values[name], saved.value);
  });
}

export function hasUnsentChanges(): boolean {
  const cloud = ownCloud();
  return cloud !== undefined && dirtySections(cloud).length > 0;
}

function show(): void {
  saveQuietly();
  refresh();
}

const valuesIn = ({ sections }: SyncSnapshot, names: readonly SectionName[] = SYNC_SECTIONS) =>
  Object.fromEntries(names.map((name) => [name, sections[name]?.value]));

/** The server's copy becomes that of this device, but for what has been changed here since it was sent. */
function accept(reply: SyncSnapshot, sent?: SectionValues): void {
  const values = syncValues();
  const names = SYNC_SECTIONS.filter((name) => !sent || same(values[name], sent[name]));
  applyValues(valuesIn(reply, names));
  unsent = [];
  const { sections } = reply;
  state.cloud = { owner: binding()!, sections, status: 'synced' };
  show();
}

/** Nothing is replaced before the player has chosen. */
function ask(reply: SyncSnapshot, question: Partial<CloudRecord> & Pick<CloudRecord, 'status'>): void {
  const { sections } = ownCloud() ?? reply;
  state.cloud = { owner: binding()!, sections, remote: reply, ...question };
  show();
  // The question stands on the account's page, where the player may not look for weeks.
  if (state.page.route !== 'account') toast(cloudSummary());
}

/** Hears what other devices have changed, and sends what this one has. */
export async function pullAccount(): Promise<void> {
  if (!activeAccount()) return;
  const isCurrent = sameAccount();
  const before = ownCloud()?.sections;
  const read = nextRead();
  const reply = await api('/v1/sync');
  // Salons are compared by what the objects in them can be.
  await loadLibrary();
  if (!isCurrent()) return;
  receiveAccountState(reply, read);
  const cloud = ownCloud();
  if (!cloud) return meet(reply);
  if (awaitsChoice(cloud)) {
    // Another device may play on while the question stands; the player chooses between what is there by then.
    cloud.remote = reply;
    return saveQuietly();
  }

  const revision = ({ sections }: Pick<SyncSnapshot, 'sections'>, name: SectionName) =>
    sections[name]?.revision ?? 0;
  const older = SYNC_SECTIONS.filter((name) => revision(cloud, name) > revision(reply, name));
  if (older.length) {
    // What was sent meanwhile, here or in another tab, is newer than this reply.
    if (cloud.sections !== before) return;
    backUp();
    return ask(reply, { status: 'conflict', rollbackConflicts: older, conflictReason: 'older-remote' });
  }
  recognizeOwn(cloud, reply);
  if (dirtySections(cloud).length) return syncAccount();
  if (cloud.status !== 'synced' || !same(reply.sections, cloud.sections)) accept(reply);
}

/** The account's copy and this device meet for the first time. */
function meet(reply: SyncSnapshot): Promise<void> | void {
  const values = syncValues();
  const isNew = registered === binding();
  registered = undefined;
  const differs = SYNC_SECTIONS.some((name) => {
    const saved = reply.sections[name];
    return saved && !sameSection(name, values[name], saved.value);
  });
  if (!differs || isNew) return sendOver(reply.sections);
  if (hasProtectedLocalAccountData(state)) ask(reply, { status: 'choose' });
  else accept(reply);
}

/** What this device holds is to take the place of the server's copy, section by section where they differ. */
function prepare(sections: CloudRecord['sections']): void {
  const cloud: CloudRecord = { owner: binding()!, sections, status: 'ready' };
  if (!dirtySections(cloud).length) cloud.status = 'synced';
  unsent = [];
  state.cloud = cloud;
  show();
}

async function sendOver(sections: CloudRecord['sections']): Promise<void> {
  prepare(sections);
  await syncAccount();
}

let upload: { owner: string | undefined; work: Promise<void> } | undefined;
const MOST_UNSENT = 10;
/** What was sent in vain, the latest first; only a further change is a reason to try again at once. */
let unsent: SectionValues[] = [];

/** An answer may get lost after the server has taken a change, which is then nobody else's. */
function recognizeOwn(cloud: CloudRecord, { sections }: SyncSnapshot): void {
  for (const name of SYNC_SECTIONS) {
    const saved = sections[name];
    if (saved && unsent.some((values) => sameSection(name, values[name], saved.value)))
      cloud.sections = { ...cloud.sections, [name]: saved };
  }
}

/** Sends what has been changed here. One upload runs at a time. */
export async function syncAccount(): Promise<void> {
  if (upload) return upload.owner === binding() ? upload.work : undefined;
  const cloud = ownCloud();
  if (!activeAccount() || !cloud || awaitsChoice(cloud)) return;
  if (!dirtySections(cloud).length) return;
  const work = send(cloud).finally(() => {
    upload = undefined;
  });
  upload = { owner: binding(), work };
  await work;
  const now = ownCloud();
  if (now && ['ready', 'synced'].includes(now.status) && dirtySections(now).length) schedule();
}

/** What became of it stands in the account's record. */
async function send(cloud: CloudRecord): Promise<void> {
  const isCurrent = sameAccount();
  const read = nextRead();
  const values = syncValues();
  const changes = Object.fromEntries(
    dirtySections(cloud, values).map((name) => {
      const { revision = 0, value } = cloud.sections[name] ?? {};
      return [name, { revision, value: valueToSend(name, values[name], value) }];
    }),
  );
  try {
    const reply = await api('/v1/sync', 'POST', { changes } satisfies SyncChanges);
    if (!isCurrent()) return;
    receiveAccountState(reply, read);
    accept(reply, values);
  } catch (error) {
    if (!isCurrent()) return;
    const { status = 0, data } = error instanceof ServerError ? error : {};
    if (status === 409) return joinOthers(data as SyncSnapshot, read);
    // Only the player can make room on the server, and is told once.
    if (status === 413 && !same(unsent[0], values)) toast((error as Error).message, 'error');
    unsent = [values, ...unsent].slice(0, MOST_UNSENT);
    ownCloud()!.status = status === 401 ? 'expired' : 'offline';
    show();
  }
}

/**
 * What this device and the account hold, put together. Where both have changed the same thing, `local` says whose
 * stays; so it does where the two have never agreed.
 */
function together(
  { sections, status, rollbackConflicts = [] }: CloudRecord,
  remote: SyncSnapshot,
  local: boolean,
  clash?: () => void,
): Partial<SectionValues> {
  const values = syncValues();
  const strangers = status === 'choose' ? SYNC_SECTIONS : rollbackConflicts;
  const merged = SYNC_SECTIONS.map((name) => {
    const copies = [values[name], remote.sections[name]?.value];
    if (!local) copies.reverse();
    const base = strangers.includes(name) ? copies[1] : sections[name]?.value;
    return [name, mergeSection(name, [base, ...copies], clash)];
  });
  return Object.fromEntries(merged);
}

/** Other devices have changed something meanwhile. Only what was changed here too is a question. */
async function joinOthers(reply: SyncSnapshot, read: number): Promise<void> {
  receiveAccountState(reply, read);
  const cloud = ownCloud()!;
  recognizeOwn(cloud, reply);
  let clashes = false;
  const merged = together(cloud, reply, true, () => (clashes = true));
  if (clashes) {
    backUp();
    ask(reply, { status: 'conflict' });
    return;
  }
  applyValues(merged);
  prepare(reply.sections);
  if (dirtySections(ownCloud()!).length) await send(ownCloud()!);
}

let timer: ReturnType<typeof setTimeout> | undefined;
function schedule(): void {
  clearTimeout(timer);
  timer = setTimeout(syncAccount, PAUSE_AFTER_SAVE);
}

/** The page has saved something; it may be one of the player's choices. */
export function followSave(): void {
  const cloud = ownCloud();
  if (isSavingQuietly() || !cloud || awaitsChoice(cloud) || cloud.status === 'expired') return;
  if (cloud.status !== 'offline' || !same(unsent[0], syncValues())) schedule();
}

/** The player keeps this device's choices, or takes the account's. */
export async function chooseAccountData(local: boolean): Promise<void> {
  const cloud = ownCloud();
  if (!cloud?.remote) return;
  backUp();
  applyValues(together(cloud, cloud.remote, local));
  await sendOver(cloud.remote.sections);
}

/** Exchanges this device's choices with the copy that was kept of earlier ones. */
export async function restoreAccountBackup(): Promise<void> {
  const copy = accountBackup();
  if (!copy) throw new Error('Aucune copie de ce compte n’est conservée sur cet appareil.');
  backUp();
  applyValues(copy.values);
  const cloud = ownCloud();
  if (cloud) await sendOver((cloud.remote ?? cloud).sections);
  else show();
}
