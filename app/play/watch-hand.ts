import { registerFields } from '../core/actions';
import { gameView } from '../core/game-view';
import { hub } from '../core/hub';
import { roomMessage } from '../core/room-message';
import { state } from '../core/state';

/** Whoever is out of the round chooses whose hand to watch. */
async function watchHand(targetId: string): Promise<void> {
  if (!gameView()?.canWatchHands) return;
  if (state.mode === 'online')
    await hub.pending('Chargement de la main…', () => roomMessage({ type: 'watchHand', targetId }));
  else state.watchTarget = targetId;
  hub.render();
}

registerFields({ watchPlayer: (_, { value }) => watchHand(value) });
