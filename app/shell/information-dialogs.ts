/*
 * Builds the privacy and credits dialogs and registers the actions that open them. Importing the
 * module is what registers them: rare-actions.ts loads it at the first press of either name and
 * then dispatches that name again. The markup is built at each opening, so the privacy dialog
 * follows the server and the session of that moment.
 */
import { INTERFACE_VERSION } from '../../shared/version';
import { registerActions } from '../core/actions';
import { hub } from '../core/hub';
import { currentSession } from '../core/server';
import { state } from '../core/state';
import { button, html } from '../kit/index';

/**
 * The text ends with the server buttons, and serverProfile is called only when state.server is
 * set. If the current session has an account, it gives a link to the account page. Without one,
 * whether for lack of a session or as a guest, it gives the buttons for the recovery code and for
 * restoring a profile. Deleting the server profile is offered in both cases.
 */
function showPrivacy(): void {
  hub.modal(
    'Vos données dans Korvane',
    html`<p>Votre profil, vos préférences et vos parties hors ligne sont enregistrés sur cet appareil. Avec un compte, le profil et la personnalisation peuvent aussi être synchronisés avec le serveur.</p>
<p>En ligne, les autres joueurs voient votre pseudo, votre avatar, vos actions et votre nombre de cartes. Votre main reste privée, sauf pour les observateurs que les règles autorisent.</p>
<p>Le chat affiche les 60 messages les plus récents. Un historique des conversations écrites qu’un signalement concerne est archivé à part, pour l’assistance et les exports autorisés, pendant 180 jours par défaut après son traitement, selon le réglage du serveur. Il reste conservé après la fermeture du salon. Le vocal en direct n’est pas enregistré.</p>
<p>C’est le serveur qui dit quels objets vous pouvez utiliser. Ses administrateurs peuvent accorder, retirer ou rétablir un objet, et chaque changement est noté.</p>
<p>Les données d’un compte se consultent et se suppriment depuis « Mon compte ». En invité, conservez votre code de récupération avant de changer d’appareil.</p>
${state.server && serverProfile()}`,
  );
}

/** What the player can do about the profile that the server keeps. */
const serverProfile = () =>
  html`<div class="cluster">${
    currentSession()?.account
      ? html`<button type="button" class="btn link" data-route="account">Mon compte</button>`
      : html`${button('Afficher mon code', 'show-recovery')}${button('Renouveler mon code', 'rotate-code')}${button(
          'Restaurer un profil',
          'restore-profile',
        )}`
  }${button('Supprimer mon profil serveur', 'delete-profile')}</div>`;

function showCredits(): void {
  hub.modal(
    'Crédits et licences',
    html`<p><b>Korvane</b> · version ${INTERFACE_VERSION}</p>
<p>Les figures des cartes classiques ont été dessinées pour le projet.</p>
<p>Les polices Sora et Calistoga sont distribuées sous la licence SIL Open Font License 1.1.</p>
<p>Les illustrations du salon, de Pimlo et des objets ont été créées pour le projet. Les effets sonores et les musiques sont originaux.</p>
<p>Chaque modèle 3D garde son propre moteur d’affichage et ses réglages.</p>
<p>Les sources, les consignes et les licences de tout ce que nous avons utilisé accompagnent le projet.</p>`,
  );
}

// These names must match the ones that rare-actions.ts lists for this module, because its second
// dispatch finds the handlers by name.
registerActions({ privacy: showPrivacy, credits: showCredits });
