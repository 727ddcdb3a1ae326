import type { Room } from '../../../shared/protocol/room';
import { downloaded } from '../../core/downloaded';
import { onDemand } from '../../core/on-demand';
import { sameView } from '../../core/same-view';
import { state } from '../../core/state';

/** Only who is in a room has somebody to talk to; nobody else downloads the conversation. */
const conversation = onDemand(() => import('./conversation'));

/** Binds the conversation to the room that the player is in now; called with every drawing of the page. */
export function syncSocial(room?: Room): void {
  const here = conversation.now();
  if (here) here.syncSocial(room);
  else if (state.page.mode === 'online' && room) {
    conversation.load().then(
      (loaded) => loaded.syncSocial(state.online.room),
      () => {},
    );
  }
}

export const isSocialOpen = (): boolean => conversation.now()?.isSocialOpen() ?? false;
export const closeSocial = (): void => conversation.now()?.closeSocial();

export async function openSocial(): Promise<void> {
  const isHere = sameView();
  const { syncSocial: bind, openSocial: open } = await conversation.load();
  bind(state.online.room);
  if (isHere()) open();
}

/** Ends every recording and live voice, because the player leaves the room. */
export const stopCommunications = (): void => conversation.now()?.stopCommunications();
/** The page is used again: whatever the system has stopped meanwhile goes on. */
export const resumeCommunications = (): void => conversation.now()?.resumeCommunications();

/** The state of live voice, for the connection diagnostic. */
export const voiceDiagnostic = async () =>
  (await downloaded(import('../voice/diagnostic'))).voiceDiagnostic();
