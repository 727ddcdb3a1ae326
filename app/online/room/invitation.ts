import { registerActions } from '../../core/actions';
import { copyText } from '../../core/copy';
import { downloaded } from '../../core/downloaded';
import { on } from '../../core/events';
import { holdPageWhile } from '../../core/hold-page';
import { hub } from '../../core/hub';
import { codeForNewcomers, invitationLinks, parseInvitation } from '../../core/invitations';
import { askShell, native, nativeCall } from '../../core/native';
import { isLoopbackHost } from '../../core/origins';
import { ownServer, sharedAddress } from '../../core/own-server';
import { serverUrl } from '../../core/server';
import { state } from '../../core/state';
import { toast } from '../../core/toast';
import { button, field, html, icon, type Markup, raw } from '../../kit';
import { element } from '../../kit/fill';
import './invitation.css';

/** A link from the page's address or from the Android shell. The player is asked before anything happens. */
export function receiveInvitation(address: string): void {
  const development = native ? askShell('isDevelopment') === true : isLoopbackHost(location.hostname);
  try {
    state.online.pendingInvitation = parseInvitation(address, { development, own: ownServer() });
    hub.render();
  } catch (error) {
    toast((error as Error).message, 'error');
    forgetLink();
  }
}
// A browser finds the link in the address again; the Android application hands it over once.
holdPageWhile(() => native && state.online.pendingInvitation !== undefined);
on('korvane-invitation', (address) => receiveInvitation(String(address)));

const hostOf = (server: string) => new URL(server).host;

/** Who follows the link again, to come back to the table, must not be asked whether to leave it for the room. */
function forgetOwnRoom(): void {
  const { pendingInvitation: invitation, room } = state.online;
  const isOwn = invitation && room && [room.code, room.inviteCode].includes(invitation.code);
  if (!isOwn || invitation.server !== serverUrl()) return;
  state.online.pendingInvitation = undefined;
  forgetLink();
}

/** Stands at the top of every screen until the player has decided. */
export function invitationNotice(): void {
  forgetOwnRoom();
  const { pendingInvitation: invitation } = state.online;
  const link = invitation && `${invitation.server} ${invitation.code}`;
  const main = document.getElementById('main-content');
  const shown = main?.querySelector<HTMLElement>('.invitation-notice');
  if (!main || shown?.dataset.invitation === link) return;
  // Other pages are filled anew, but the table stays, and with it a notice that has been answered.
  if (shown?.contains(document.activeElement)) main.focus({ preventScroll: true });
  shown?.remove();
  if (!invitation) return;
  main.prepend(
    element(
      html`<aside class="invitation-notice" aria-label="Invitation" data-invitation="${link}">${icon('users')}<p><b>Invitation au salon ${invitation.code}</b><small>${hostOf(invitation.server)}</small></p><div class="cluster">${button(
        'Voir l’invitation',
        'view-invitation',
        { class: 'small' },
      )}${button('Ignorer', 'dismiss-invitation', { class: 'link small' })}</div></aside>`,
    ),
  );
}

/** An invitation that has been answered, or can’t be, must not come back with a reload. */
function forgetLink(): void {
  const address = new URL(location.href);
  if (state.online.pendingInvitation || !address.searchParams.has('join')) return;
  address.searchParams.delete('join');
  history.replaceState(history.state, '', address);
}

function dismiss(): void {
  state.online.pendingInvitation = undefined;
  forgetLink();
  hub.render();
}

/** `refusal` is why the last attempt to join failed; the invitation is still there then. */
function view(refusal = ''): void {
  const { pendingInvitation: invitation } = state.online;
  if (!invitation) return;
  const { code, server } = invitation;
  hub.modal(
    'Rejoindre vos amis',
    html`${refusal && html`<p class="notice error" role="alert">${refusal}</p>`}<p>Salon <b>${code}</b></p><p>Serveur : ${hostOf(server)}</p><small>Vous pouvez rejoindre ce serveur ou continuer votre partie actuelle.</small>${button(
      'Rejoindre ce salon',
      'accept-invitation',
      { class: 'wide primary', icon: 'users' },
    )}${appLink(server, code)}`,
  );
}

async function accept(): Promise<void> {
  const { pendingInvitation: invitation } = state.online;
  if (!invitation) return;
  try {
    await hub.pending('Connexion au salon…', () => hub.joinInvitation(invitation));
    forgetLink();
  } catch (error) {
    view((error as Error).message);
  }
}

const linksTo = (server: string, code: string) =>
  invitationLinks(server, code, { development: true, own: server });

/** The Android application refuses a server in the local network, which speaks plain HTTP. */
function appLink(server: string, code: string): Markup | undefined {
  const { app, web, local } = linksTo(server, code);
  if (native || !(local || web.startsWith('https:'))) return undefined;
  return html`<a class="btn wide" href="${app}">Ouvrir dans Korvane Android</a>`;
}

/** The lobby's code can also be passed on as a link. */
export function inviteToRoom(): void {
  const { room } = state.online;
  if (!room || room.game || document.querySelector('[data-action="invite-friends"]')) return;
  document
    .querySelector('[data-action="copy-code"]')
    ?.after(element(button('Lien et QR code', 'invite-friends', { icon: 'users' })));
}

const ownLinks = () => linksTo(sharedAddress(serverUrl()), codeForNewcomers(state.online.room!));

async function invite(): Promise<void> {
  const { web, local } = ownLinks();
  const room = html`<p>Salon <b>${codeForNewcomers(state.online.room!)}</b></p>`;
  hub.modal('Inviter à votre table', html`${room}${local ? onlyHere() : await shareable(web)}`);
}

const onlyHere = () =>
  html`<p class="notice">Cette connexion USB est réservée aux essais. Une adresse publique HTTPS est nécessaire pour inviter un autre téléphone par lien ou QR code.</p>`;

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
  document.querySelector<HTMLInputElement>('#invitation-link')?.select();
  toast('Sélectionnez puis copiez le lien affiché.');
}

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
    if ((error as Error).name !== 'AbortError') throw error;
  }
}

registerActions({
  'view-invitation': () => view(),
  'dismiss-invitation': dismiss,
  'accept-invitation': accept,
  'invite-friends': invite,
  'copy-invitation': () => copy(),
  'share-invitation': share,
});
