import { registerActions } from '../../core/actions';
import { api } from '../../core/api';
import { tellFailure } from '../../core/failure';
import { hub } from '../../core/hub';
import type { Invitation } from '../../core/invitations';
import { native } from '../../core/native';
import { serverUrl } from '../../core/server';
import { codeOf } from '../../core/server-errors';
import { state } from '../../core/state';
import { button, html, type Markup } from '../../kit';
import { isShutOut } from './gone';
import { forgetLink, hostOf } from './invitation';
import { joinInvitation } from './join-invitation';
import { linksTo } from './share-invitation';

const ASK_EVERY = 2000;

/** What the open window is about; on a phone a link to another room may come while it is open. */
let shown: Invitation | undefined;

/** `refusal` is why the last attempt to join failed; the invitation is still there then. */
function view(refusal = '', isWaiting = false): void {
  if (!shown) return;
  const { code, server } = shown;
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

function open(): void {
  shown = state.online.pendingInvitation;
  view();
}

async function accept(): Promise<void> {
  const invitation = shown;
  if (!invitation) return;
  try {
    await hub.pending('Connexion au salon…', () => joinInvitation(invitation));
  } catch (error) {
    if (isShutOut(error)) return tellFailure(error as Error);
    const isWaiting = codeOf(error) === 'room-playing' && invitation.server === serverUrl();
    view((error as Error).message, isWaiting);
    if (isWaiting) void enterLater(invitation);
  } finally {
    forgetLink();
  }
}

/** The game that keeps the player out ends at some time, and the dialog leads in if it is still open then. */
async function enterLater({ code }: Invitation): Promise<void> {
  const dialog = document.getElementById('dialog')!;
  do await new Promise((resolve) => setTimeout(resolve, ASK_EVERY));
  while (dialog.isConnected && (document.hidden || (await isPlaying(code))));
  if (dialog.isConnected) await accept();
}

/** Nobody becomes a member by asking. Without an answer the page asks again. */
const isPlaying = (code: string): Promise<boolean> =>
  api(`/v1/rooms/${code}/status`).then(
    (status) => status.isPlaying === true,
    (error) => !isShutOut(error),
  );

/** The Android application refuses a server in the local network, which speaks plain HTTP. */
function appLink(server: string, code: string): Markup | undefined {
  const { app, web, local } = linksTo(server, code);
  if (native || !(local || web.startsWith('https:'))) return undefined;
  return html`<a class="btn wide" href="${app}">Ouvrir dans Korvane Android</a>`;
}

registerActions({ 'view-invitation': open, 'accept-invitation': accept });
