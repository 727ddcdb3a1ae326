import { emit } from '../../core/events';
import { currentSession } from '../../core/server';
import { session } from '../../core/session';
import { state } from '../../core/state';
import { loadLibrary } from '../../library/lazy';

const PAUSE = 30_000;
const isShown = () => ['shop', 'inventory', 'salon'].includes(state.page.route);

let binding = '';
let startedAt = 0;
let busy = false;

/** Whether the library is still on its way. */
export const isLibraryAwaited = (): boolean => busy;

/** Called at every render: keeps what the player may use up to date while objects are on show. */
export async function syncStoreAccess(): Promise<void> {
  if (!isShown()) binding = '';
  if (!isShown() || !state.server || busy) return;
  const current = [state.server, currentSession()?.token, state.page.route].join('|');
  if (binding === current && Date.now() - startedAt < PAUSE) return;
  binding = current;
  startedAt = Date.now();
  busy = true;
  try {
    await session();
    await (await loadLibrary()).libraryReady();
  } catch {
    // The page keeps showing the library that it has.
  }
  busy = false;
  if (isShown()) emit('korvane-refresh');
}

setInterval(() => {
  if (document.visibilityState === 'visible') void syncStoreAccess();
}, PAUSE);
