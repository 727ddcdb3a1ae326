import { onDemand } from '../../core/on-demand';
import { state } from '../../core/state';
import { participants } from '../voice/state';
import { policy, talk } from './state';

export const live = onDemand(() => import('../voice/live'));

/**
 * Lets the player hear the others without having to ask for it. As long as nobody in the room has opened the
 * conversation there is nothing to hear, and nothing of live voice is downloaded.
 */
export function listenByItself(): void {
  if (!talk.code || !policy().live || state.online.connection !== 'connected') return;
  const here = live.now();
  if (here) here.joinByItself();
  else if (talk.isOpen || participants().length) {
    live.load().then(
      ({ joinByItself }) => joinByItself(),
      () => {},
    );
  }
}
