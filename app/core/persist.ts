import { emit } from './events';
import { hear, SAVE_KEY, writeSave } from './save';
import { currentSession } from './server';
import { type SharedState, state } from './state';
import { toast } from './toast';

const MINUTE = 60_000;
/** Longer than this a move is never kept in memory alone. */
const LATEST = 500;

let erased = false;
let lastWarning = Number.NEGATIVE_INFINITY;
let isDue = false;

export type Change = (shared: SharedState) => unknown;

/** After so long every tab has read what another one has written. */
const READ = 2000;

interface Made {
  alter: Change;
  player: string | undefined;
  /** When it was written, and in which write; nothing while there is no room for it. */
  at?: number;
  write?: number;
}

/** The latest changes of this tab. */
let made: Made[] = [];

/** Takes over what other tabs have saved, and makes those changes again that were not in it yet. */
export function hearOthers(): void {
  const former = currentSession() && { ...currentSession()! };
  const heard = hear();
  if (!heard) return;
  const isMissing = ({ at, write }: Made) =>
    at === undefined || (write! > heard.ownWrite && Date.now() - at < READ);
  made = made.filter(isMissing).map(({ alter, player }) => ({ alter, player }));
  // What somebody has chosen isn't the next player's choice. Who has had no session yet is the guest of the first one.
  const isOurs = (player = currentSession()?.account ? '' : currentSession()?.id) =>
    player === currentSession()?.id;
  for (const { alter, player } of made) if (isOurs(player)) alter(state as SharedState);
  const { movesAhead, hasMore } = heard;
  emit('korvane-saved-elsewhere', { former, movesAhead, hasMore });
  if (made.length) write();
}

/**
 * The one way to change what the tabs share. The change is made to what the device holds by now, whichever tab has written it:
 * no tab undoes what was done in another, and what is counted in two counts twice. False when there is no room on the
 * device: the player is told, and it stays in memory.
 */
export function change(alter: Change): boolean {
  hearOthers();
  made.push({ alter, player: currentSession()?.id });
  alter(state as SharedState);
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
  const at = Date.now();
  try {
    const write = writeSave();
    // What is in the save already must not be made a second time after what follows it.
    made = made.filter((one) => (one.at === undefined ? write !== undefined : at - one.at < READ));
    for (const one of made) if (one.at === undefined) Object.assign(one, { at, write });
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
