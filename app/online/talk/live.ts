import { OutdatedError } from '../../core/downloaded';
import { onDemand } from '../../core/on-demand';
import { state } from '../../core/state';
import { participants, voice } from '../voice/state';
import { policy, talk } from './state';
import { showConversation } from './view';

export const live = onDemand(() => import('../voice/live'));

const RETRY_PAUSE = 3000;
let isMissing = false;

/**
 * Lets the player hear the others without having to ask for it. As long as nobody in the room has opened the
 * conversation there is nothing to hear, and nothing of live voice is downloaded.
 */
export function listenByItself(): void {
  if (!talk.code || !policy().live || state.online.connection !== 'connected') return;
  const here = live.now();
  if (here) here.joinByItself();
  else if (!isMissing && (talk.isOpen || participants().length)) {
    live.load().then(({ joinByItself }) => joinByItself(), missLive);
  }
}

function missLive(error: Error): void {
  isMissing = true;
  if (error instanceof OutdatedError) {
    voice.error = error.message;
    showConversation();
    return;
  }
  // Nothing else may happen in the room that would be a reason to try again.
  setTimeout(() => {
    isMissing = false;
    listenByItself();
  }, RETRY_PAUSE);
}
