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

const savedPart = () => Object.fromEntries(SAVED_FIELDS.map((field) => [field, state[field]]));

const preparations: (() => void)[] = [];
let erased = false;

/** Runs before every save; what it changes in the state is saved with it. */
export const beforePersist = (prepare: () => void) => void preparations.push(prepare);

/** Whoever changes a saved field calls this. It never fails: what cannot be written, it says and keeps in memory. */
export function persist(): boolean {
  if (erased) return false;
  for (const prepare of preparations) prepare();
  try {
    localStorage.setItem(SAVE_KEY, JSON.stringify(savedPart()));
  } catch {
    toast('La sauvegarde de cet appareil est pleine. Libérez de l’espace.', 'error');
    return false;
  }
  emit('korvane-profile-persisted');
  return true;
}

/** Starts again from nothing, at home. The page saves once more while it goes away, which must not undo the removal. */
export function clearLocal(): void {
  localStorage.removeItem(SAVE_KEY);
  erased = true;
  history.replaceState(null, '', `${location.pathname}#home`);
  location.reload();
}
