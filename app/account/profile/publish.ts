import { api } from '../../core/api';
import { on } from '../../core/events';
import { currentSession, serverUrl } from '../../core/server';
import { state } from '../../core/state';

const PAUSE_AFTER_SAVE = 400;

/** What each guest session has last told its server. */
const published = new Map<string, string>();
let running: Promise<void> | undefined;

/** Shows the others a guest's present name and portrait. It never fails; the next save or room tries again. */
export function publishGuestProfile(): Promise<void> {
  running ??= publish()
    .catch(() => {})
    .finally(() => {
      running = undefined;
    });
  return running;
}

/** Goes on until the server has the profile as it is: it may change on the way. */
async function publish(): Promise<void> {
  for (;;) {
    const session = currentSession();
    if (!session || session.account) return;
    const key = `${serverUrl()}:${session.id}`;
    const profile = JSON.stringify(state.profile);
    if (published.get(key) === profile) return;
    await api('/v1/profile', 'POST', state.profile);
    if (currentSession()?.id === session.id) published.set(key, profile);
  }
}

let timer: ReturnType<typeof setTimeout> | undefined;
on('korvane-profile-persisted', () => {
  clearTimeout(timer);
  timer = setTimeout(publishGuestProfile, PAUSE_AFTER_SAVE);
});
