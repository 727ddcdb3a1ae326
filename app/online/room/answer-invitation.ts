import { registerActions } from '../../core/actions';
import { api } from '../../core/api';
import { hub } from '../../core/hub';
import type { Invitation } from '../../core/invitations';
import { native } from '../../core/native';
import { serverUrl } from '../../core/server';
import { codeOf } from '../../core/server-errors';
import { state } from '../../core/state';
import { button, html, type Markup } from '../../kit';
import { saysRoomIsGone } from './gone';
import { forgetLink, hostOf } from './invitation';
import { linksTo } from './share-invitation';

const KNOCK_EVERY = 10_000;

/** `refusal` is why the last attempt to join failed; the invitation is still there then. */
function view(refusal = '', isWaiting = false): void {
  const { pendingInvitation: invitation } = state.online;
  if (!invitation) return;
  const { code, server } = invitation;
  hub.modal(
    'Rejoindre vos amis',
    html`${refusal && html`<p class="notice error" role="alert">${refusal}</p>`}${
      isWaiting && html`<p>Gardez cette fenêtre ouverte : vous entrerez à ce moment-là.</p>`
    }<p>Salon <b>${code}</b></p><p>Serveur : ${hostOf(server)}</p><small>Vous pouvez rejoindre ce serveur ou continuer votre partie actuelle.</small>${button(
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
    const isWaiting = codeOf(error) === 'room-playing' && invitation.server === serverUrl();
    view((error as Error).message, isWaiting);
    if (isWaiting) enterLater(invitation);
  }
}

/** The game that keeps the player out ends at some time, and the dialog leads in if it is still open then. */
function enterLater({ code }: Invitation): void {
  const dialog = document.getElementById('dialog')!;
  const timer = setInterval(async () => {
    if (dialog.isConnected && (document.hidden || !(await isDecided(code)))) return;
    clearInterval(timer);
    // It may have been closed while the server was asked.
    if (dialog.isConnected) await accept();
  }, KNOCK_EVERY);
}

const isDecided = (code: string): Promise<boolean> =>
  api(`/v1/rooms/${code}/join`, 'POST', {}).then(() => true, saysRoomIsGone);

/** The Android application refuses a server in the local network, which speaks plain HTTP. */
function appLink(server: string, code: string): Markup | undefined {
  const { app, web, local } = linksTo(server, code);
  if (native || !(local || web.startsWith('https:'))) return undefined;
  return html`<a class="btn wide" href="${app}">Ouvrir dans Korvane Android</a>`;
}

registerActions({ 'view-invitation': () => view(), 'accept-invitation': accept });
