/*
 * Shows the invitation to the player's current room in a modal and passes its web link on by
 * copying or sharing. The room code and the links are worked out from the state anew for each
 * action, so a room must be there. The modal's buttons name the copy and share actions, which
 * rebuild the link instead of reading it from the field. A link marked local gets a notice in the
 * modal, and copying and sharing it are refused with an error.
 */
import { registerActions } from '../../core/actions';
import { copyText } from '../../core/copy';
import { downloaded } from '../../core/downloaded';
import { hub } from '../../core/hub';
import { codeForNewcomers, invitationLinks } from '../../core/invitations';
import { native, nativeCall } from '../../core/native';
import { sharedAddress } from '../../core/own-server';
import { serverUrl } from '../../core/server';
import { state } from '../../core/state';
import { toast } from '../../core/toast';
import { button, field, html, type Markup, raw } from '../../kit';

export const linksTo = (server: string, code: string) =>
  invitationLinks(server, code, { development: true, own: server });

const ownLinks = () => linksTo(sharedAddress(serverUrl()), codeForNewcomers(state.online.room!));

async function invite(): Promise<void> {
  const { web, local } = ownLinks();
  const room = html`<p>Salon <b>${codeForNewcomers(state.online.room!)}</b></p>`;
  hub.modal('Inviter à votre table', html`${room}${local ? onlyHere() : await shareable(web)}`);
}

const onlyHere = () =>
  html`<p class="notice">Cette connexion USB est réservée aux essais. Une adresse publique HTTPS est nécessaire pour inviter un autre téléphone par lien ou QR code.</p>`;

/**
 * Awaited before the modal opens: the QR renderer is loaded on the first need, and if that fails
 * no modal appears.
 */
async function shareable(web: string): Promise<Markup> {
  const { renderSVG } = await downloaded(import('uqr'));
  const code = raw(renderSVG(web, { ecc: 'M', pixelSize: 4, border: 4 }));
  return html`<div class="invitation-code" role="img" aria-label="QR code pour rejoindre ce salon">${code}</div><small>Scannez ce code ou partagez le lien pour rejoindre la table avant son lancement.</small>${field(
    'Lien d’invitation',
    html`<input type="url" id="invitation-link" readonly value="${web}">`,
  )}${button('Partager l’invitation', 'share-invitation', { class: 'wide primary', icon: 'users' })}${button(
    'Copier le lien',
    'copy-invitation',
    { class: 'wide', icon: 'copy' },
  )}`;
}

function publicLink(): string {
  const { web, local } = ownLinks();
  if (local) throw new Error('Configurez le serveur public HTTPS pour partager cette invitation.');
  return web;
}

async function copy(done = 'Lien copié.'): Promise<void> {
  if (await copyText(publicLink())) {
    toast(done);
    return;
  }
  // Without the modal there is no such field, hence the optional call; with it the link is left
  // selected for copying by hand.
  document.querySelector<HTMLInputElement>('#invitation-link')?.select();
  toast('Sélectionnez puis copiez le lien affiché.');
}

/**
 * Tries the native shell first, then the browser's share sheet, and falls back to the clipboard
 * where neither exists.
 */
async function share(): Promise<void> {
  const url = publicLink();
  if (native) {
    await nativeCall('share', { text: `Rejoins ma table Korvane : ${url}` });
    return;
  }
  if (!navigator.share) return copy('Lien copié, prêt à partager.');
  try {
    await navigator.share({ title: 'Korvane', text: 'Rejoins ma table', url });
  } catch (error) {
    // Closing the share sheet rejects with AbortError; that is the player's choice and no failure
    // to report.
    if ((error as Error).name !== 'AbortError') throw error;
  }
}

registerActions({
  'invite-friends': invite,
  'copy-invitation': () => copy(),
  'share-invitation': share,
});
