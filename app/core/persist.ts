import { emit } from './events';
import { hear, SAVE_KEY, writeSave } from './save';
import { type SharedState, state } from './state';
import { toast } from './toast';

const MINUTE = 60_000;
/** Longer than this a move is never kept in memory alone. */
const LATEST = 500;

let erased = false;
let lastWarning = Number.NEGATIVE_INFINITY;
let isDue = false;

export type Change = (shared: SharedState) => unknown;

/** Made here while the device had no room for it. */
let unwritten: Change[] = [];

/** Takes over what other tabs have saved, which lacks what could not be written here. */
export function hearOthers(): void {
  if (hear()) for (const alter of unwritten) alter(state as SharedState);
}

/**
 * The one way to change what the tabs share. The change is made to what the device holds by now, whichever tab has written it:
 * no tab undoes what was done in another, and what is counted in two counts twice. False when there is no room on the
 * device: the player is told, and it stays in memory.
 */
export function change(alter: Change): boolean {
  hearOthers();
  alter(state as SharedState);
  unwritten.push(alter);
  return write();
}

/** Whoever changes where this tab is, or the local game, calls this. */
export function persist(): boolean {
  hearOthers();
  return write();
}

/** It never fails: what cannot be written, it says and keeps in memory. */
function write(): boolean {
  isDue = false;
  if (erased) return false;
  try {
    writeSave();
  } catch {
    // At the table every move is saved: the warning must not cover it all evening.
    if (Date.now() - lastWarning >= MINUTE) {
      lastWarning = Date.now();
      toast('La sauvegarde de cet appareil est pleine. Libérez de l’espace.', 'error');
    }
    return false;
  }
  unwritten = [];
  lastWarning = Number.NEGATIVE_INFINITY;
  emit('korvane-profile-persisted');
  return true;
}

/**
 * As `persist`, for the moves of a game: the cards fly first, and what they have changed is written in the next quiet
 * moment. A page that is hidden or left writes at once, and so does one that the Android shell puts to sleep: no quiet
 * moment may come any more.
 */
export function persistSoon(): void {
  if (document.hidden || state.page.appSuspended) persist();
  else if (!isDue) plan();
}

function plan(): void {
  isDue = true;
  const writeNow = () => {
    if (isDue) persist();
  };
  // Not every browser says when it is idle.
  if ('requestIdleCallback' in globalThis) requestIdleCallback(writeNow, { timeout: LATEST });
  else setTimeout(writeNow, LATEST / 5);
}

/** Starts again from nothing, at home. The page saves once more while it goes away, which must not undo the removal. */
export function clearLocal(): void {
  erased = true;
  localStorage.removeItem(SAVE_KEY);
  history.replaceState(null, '', `${location.pathname}#home`);
  location.reload();
}
