import { emit } from './events';
import { SAVE_KEY, writeSave } from './save';
import { state } from './state';
import { toast } from './toast';

const MINUTE = 60_000;
/** Longer than this a move is never kept in memory alone. */
const LATEST = 500;

const preparations: (() => void)[] = [];
let erased = false;
let lastWarning = Number.NEGATIVE_INFINITY;
let isDue = false;

/** Runs before every save; what it changes in the state is saved with it. */
export const beforePersist = (prepare: () => void) => void preparations.push(prepare);

/** Whoever changes a saved field calls this. It never fails: what cannot be written, it says and keeps in memory. */
export function persist(): boolean {
  isDue = false;
  if (erased) return false;
  for (const prepare of preparations) prepare();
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
  const write = () => {
    if (isDue) persist();
  };
  // Not every browser says when it is idle.
  if ('requestIdleCallback' in globalThis) requestIdleCallback(write, { timeout: LATEST });
  else setTimeout(write, LATEST / 5);
}

/** Starts again from nothing, at home. The page saves once more while it goes away, which must not undo the removal. */
export function clearLocal(): void {
  erased = true;
  localStorage.removeItem(SAVE_KEY);
  history.replaceState(null, '', `${location.pathname}#home`);
  location.reload();
}
