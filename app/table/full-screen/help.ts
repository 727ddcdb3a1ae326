/*
 * Answers a full-screen help event with a French explanation in a modal. The single entry point
 * first checks that the game is on show with nothing over it, then picks the text from the kind,
 * browser and reason of the event, and adds a button that closes the modal. It only explains:
 * neither the display nor the game state is changed here.
 */
import type { KorvaneEvents } from '../../core/events';
import { hub } from '../../core/hub';
import { state } from '../../core/state';
import { button, html, type Markup } from '../../kit';
import { isSocialOpen } from '../../online/talk/door';
import './help.css';

type Help = KorvaneEvents['korvane-fullscreen-help'];

const paragraphs = (...texts: string[]): Markup => html`${texts.map((text) => html`<p>${text}</p>`)}`;

/**
 * The kind is tested before the reason, so an 'ios' help gets the home screen steps even when its
 * reason is 'blocked'. Whatever matches no test ends in the general text about an unsupported
 * browser.
 */
function explanation({ kind, browser, reason }: Help): Markup {
  if (kind === 'standalone') {
    return paragraphs(
      'Korvane est déjà ouvert en mode application, sans barre d’adresse du navigateur. Vous pouvez continuer votre partie.',
    );
  }
  if (kind === 'ios') return homeScreenSteps(browser);
  if (reason === 'blocked') {
    return paragraphs(
      'Le navigateur bloque actuellement le plein écran de cette page. Vous pouvez continuer votre partie dans cet affichage.',
      'Après la partie, essayez d’ouvrir le jeu directement dans un onglet Chrome, Edge ou Firefox à jour.',
    );
  }
  return paragraphs(
    'Ce navigateur ne propose pas de commande plein écran pour cette page. Le bouton reste accessible pour vous expliquer les possibilités.',
    'Vous pouvez continuer ainsi, ou ouvrir le jeu dans un navigateur compatible après la partie.',
  );
}

/**
 * Only the exact value 'chrome' gives the Chrome wording; a missing or other browser gets the
 * Safari step. The rest is shared.
 */
const homeScreenSteps = (browser?: string): Markup =>
  html`<p>Le plein écran du jeu n’est pas disponible dans cet onglet. Vous pouvez ouvrir Korvane comme une application, sans barre d’adresse.</p>
<ol class="steps"><li>${
    browser === 'chrome'
      ? 'Dans Chrome, touchez Partager à droite de la barre d’adresse.'
      : 'Dans Safari, ouvrez le menu Partager.'
  }</li><li>Choisissez « Ajouter à l’écran d’accueil ».</li><li>Si « Ouvrir comme app web » est proposé, activez cette option, puis confirmez avec « Ajouter ».</li><li>Après la partie, ouvrez Korvane depuis sa nouvelle icône.</li></ol>
<p>Faites ces étapes après la partie. Cette aide ne ferme pas votre table.</p>`;

/** Explains why the table's full-screen button can't do what it says; never over something else. */
export function fullScreenHelp(help: Help): void {
  // A help that comes at the wrong moment is dropped, not kept for later.
  if (state.page.route !== 'game' || state.page.appSuspended || hub.dialogKind() || isSocialOpen()) return;
  hub.modal(
    help.kind === 'standalone' ? 'Mode application actif' : 'Affichage plein écran',
    html`${explanation(help)}${button('Reprendre la partie', 'close-modal', { class: 'wide primary', icon: 'play' })}`,
    'fullscreen-help',
  );
}
