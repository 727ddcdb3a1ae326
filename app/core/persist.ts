import { asRecord, type UnknownRecord } from '../../shared/values';
import { emit } from './events';
import { type SavedState, state } from './state';
import { toast } from './toast';

export const SAVE_KEY = 'korvane.v1';

const SAVED_FIELDS = Object.keys({
  version: true,
  profile: true,
  rules: true,
  salon: true,
  settings: true,
  stats: true,
  salonPresets: true,
  tutorial: true,
  tutorialDone: true,
  quickGuideDone: true,
  offline: true,
  offlineId: true,
  setup: true,
  server: true,
  auths: true,
  entitlements: true,
  catalogPublication: true,
  inventoryAccess: true,
  ownedDecks: true,
  lastRoom: true,
  departedRoom: true,
  feedbackDrafts: true,
  rulePresets: true,
  matchmakingPreferences: true,
  publicRoomDraft: true,
  privateRoomDraft: true,
  spectatorRoom: true,
  activeSession: true,
  cloud: true,
} satisfies Record<keyof SavedState, true>) as (keyof SavedState)[];

/** The save as this page has last read or written it, and the page's own fields at that moment. */
let lastText: string | null = null;
let lastFields = new Map<string, string | undefined>();

const fieldTexts = () => new Map(SAVED_FIELDS.map((field) => [field, JSON.stringify(state[field])]));

/** The state has just been made from this save. */
export function rememberSave(text: string | null): void {
  lastText = text;
  lastFields = fieldTexts();
}

/** The whole save of another tab that has written since this page did; nothing when none has. */
function savedElsewhere(): UnknownRecord | undefined {
  const text = localStorage.getItem(SAVE_KEY);
  if (text === lastText) return undefined;
  const saved = asRecord(JSON.parse(text ?? '{}'));
  return 'version' in saved ? saved : undefined;
}

/** Every tab holds the whole state, and an idle one must not undo what was played in another. */
function write(): void {
  const fields = fieldTexts();
  const texts = new Map(fields);
  const elsewhere = savedElsewhere();
  for (const [field, text] of elsewhere ? fields : []) {
    if (text === lastFields.get(field)) texts.set(field, JSON.stringify(elsewhere![field]));
  }
  const entries = [...texts].filter(([, text]) => text !== undefined);
  const save = `{${entries.map(([field, text]) => `"${field}":${text}`).join()}}`;
  localStorage.setItem(SAVE_KEY, save);
  lastText = save;
  lastFields = fields;
}

/** Brings back the game that was played on in another tab while this one was out of sight. */
export function takeGameBack(): void {
  try {
    const elsewhere = savedElsewhere() as Partial<SavedState> | undefined;
    if (!elsewhere) return;
    const { offline, offlineId, stats } = elsewhere;
    Object.assign(state, { offline, offlineId, ...(stats && { stats }) });
    for (const field of ['offline', 'offlineId', 'stats'] as const)
      lastFields.set(field, JSON.stringify(state[field]));
  } catch {
    // What can't be read is not played on.
  }
}

const preparations: (() => void)[] = [];
let erased = false;

/** Runs before every save; what it changes in the state is saved with it. */
export const beforePersist = (prepare: () => void) => void preparations.push(prepare);

/** Whoever changes a saved field calls this. It never fails: what cannot be written, it says and keeps in memory. */
export function persist(): boolean {
  if (erased) return false;
  for (const prepare of preparations) prepare();
  try {
    write();
  } catch {
    toast('La sauvegarde de cet appareil est pleine. Libérez de l’espace.', 'error');
    return false;
  }
  emit('korvane-profile-persisted');
  return true;
}

/** Starts again from nothing, at home. The page saves once more while it goes away, which must not undo the removal. */
export function clearLocal(): void {
  erased = true;
  localStorage.removeItem(SAVE_KEY);
  history.replaceState(null, '', `${location.pathname}#home`);
  location.reload();
}
