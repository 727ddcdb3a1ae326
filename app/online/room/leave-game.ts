/*
 * Asks before the player gives up a place in another room, and holds the caller's continuation
 * until the answer. A later question replaces the continuation of an earlier one.
 */
import { registerActions } from '../../core/actions';
import { hub } from '../../core/hub';
import { state } from '../../core/state';
import { button, html } from '../../kit';

let agreed: () => Promise<unknown> = async () => {};

/** The place may be on another device or in another tab. */
export function askToLeaveGame(goOn: () => Promise<unknown>): void {
  agreed = goOn;
  hub.modal(
    'Quitter l’autre salon ?',
    html`<p>Vous avez une place dans un autre salon, peut-être sur un autre appareil. Si vous partez, les autres y restent sans vous, et un robot finit votre partie si elle a commencé.</p>${button(
      'Garder ma place',
      'close-modal',
      { class: 'wide primary' },
    )}${button('Quitter l’autre salon', 'leave-game', { class: 'wide' })}`,
  );
}

registerActions({
  'leave-game': {
    waiting: 'Changement de salon…',
    async run() {
      hub.closeModal();
      // If this rejects, the lines below are skipped and the noted table stays, so the player can
      // still return to it.
      await agreed();
      state.online.table = undefined;
      hub.render();
    },
  },
});
