import { emit } from './events';
import { SAVE_KEY, writeSave } from './save';
import { toast } from './toast';

const preparations: (() => void)[] = [];
let erased = false;

/** Runs before every save; what it changes in the state is saved with it. */
export const beforePersist = (prepare: () => void) => void preparations.push(prepare);

/** Whoever changes a saved field calls this. It never fails: what cannot be written, it says and keeps in memory. */
export function persist(): boolean {
  if (erased) return false;
  for (const prepare of preparations) prepare();
  try {
    writeSave();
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
