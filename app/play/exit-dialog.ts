import { isSpectator, tournamentRunning } from '../core/game-session';
import { gameView } from '../core/game-view';
import { hub, type RouteSnapshot } from '../core/hub';
import { currentIdentity } from '../core/server';
import { state } from '../core/state';
import { button, html } from '../kit';

export interface ExitTarget {
  route: string;
  /** The entry of the route history that the player moved to, when the way out was the back button. */
  historyIndex?: number;
  snapshot?: Partial<RouteSnapshot>;
}

/** Where the player wanted to go when the table asked whether to leave it. */
export const pendingExit: { target?: ExitTarget } = {};

export function exitGameDialog(): void {
  const game = gameView();
  if (!tournamentRunning(game) || isSpectator(game, currentIdentity())) {
    hub.navigate(pendingExit.target?.route ?? 'home');
    return;
  }
  const online = state.page.mode === 'online';
  hub.modal(
    'Quitter la table ?',
    html`<p>Vous avez encore des cartes. Un robot prendra votre place pour que la partie continue.</p><p>${
      online && 'Vous reviendrez dans le salon. Vous pourrez y discuter ou le quitter séparément. '
    }Vous ne pourrez pas reprendre cette main avant la prochaine partie.</p>${button(
      'Rester à la table',
      'close-modal',
      { class: 'wide primary', icon: 'play' },
    )}${button(online ? 'Retourner au salon' : 'Confirmer mon abandon', 'confirm-exit-game', {
      class: 'wide',
      icon: 'back',
    })}`,
    'exit-game',
  );
}
