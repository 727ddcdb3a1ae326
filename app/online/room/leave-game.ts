import { registerActions } from '../../core/actions';
import { hub } from '../../core/hub';
import { state } from '../../core/state';
import { button, html } from '../../kit';

let agreed: () => Promise<unknown> = async () => {};

/** The cards may lie on another device or in another tab. */
export function askToLeaveGame(goOn: () => Promise<unknown>): void {
  agreed = goOn;
  hub.modal(
    'Quitter votre partie ?',
    html`<p>Vous jouez déjà dans un autre salon, peut-être sur un autre appareil. Si vous partez, un robot y finira le tournoi à votre place.</p>${button(
      'Garder ma place',
      'close-modal',
      { class: 'wide primary' },
    )}${button('Quitter la partie', 'leave-game', { class: 'wide' })}`,
  );
}

registerActions({
  'leave-game': {
    waiting: 'Changement de salon…',
    async run() {
      hub.closeModal();
      await agreed();
      state.online.table = undefined;
      hub.render();
    },
  },
});
