import { type Field, registerFields } from '../core/actions';
import { gameView } from '../core/game-view';
import { hub } from '../core/hub';
import { roomMessage } from '../core/room-message';
import { state } from '../core/state';
import { touch } from '../kit/parts';

/** Whoever is out of the round chooses whose hand to watch. */
async function watchHand(targetId: string, list: Field): Promise<void> {
  if (!gameView()?.canWatchHands) return;
  try {
    if (state.page.mode === 'online')
      await hub.pending('Chargement de la main…', () => roomMessage({ type: 'watchHand', targetId }));
    else state.table.watchTarget = targetId;
  } finally {
    // When the room refuses, the list names the hand on show again.
    touch(list);
    hub.render();
  }
}

registerFields({ watchPlayer: (_, list) => watchHand(list.value, list) });
