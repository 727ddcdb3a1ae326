import { registerActions } from '../../core/actions';
import { on } from '../../core/events';
import { holdPageWhile } from '../../core/hold-page';
import { hub } from '../../core/hub';
import { parseInvitation } from '../../core/invitations';
import { askShell, native } from '../../core/native';
import { isLoopbackHost } from '../../core/origins';
import { ownServer } from '../../core/own-server';
import { serverUrl } from '../../core/server';
import { state } from '../../core/state';
import { toast } from '../../core/toast';
import { button, html, icon, type Markup } from '../../kit';
import { element } from '../../kit/fill';
import './invitation.css';

/** After this time friends no longer wait for somebody who hasn't answered. */
const CALL = 60 * 60_000;
let calledAt = 0;

/** A link from the page's address or from the Android shell. The player is asked before anything happens. */
export function receiveInvitation(address: string): void {
  const development = native ? askShell('isDevelopment') === true : isLoopbackHost(location.hostname);
  try {
    state.online.pendingInvitation = parseInvitation(address, { development, own: ownServer() });
    calledAt = Date.now();
    hub.render();
  } catch (error) {
    toast((error as Error).message, 'error');
    forgetLink();
  }
}
// A browser finds the link in the address again; the Android application hands it over once.
holdPageWhile(() => native && !!state.online.pendingInvitation && Date.now() < calledAt + CALL);
on('korvane-invitation', (address) => receiveInvitation(String(address)));

export const hostOf = (server: string) => new URL(server).host;

/** Who follows the link again, to come back to the table, must not be asked whether to leave it for the room. */
function forgetOwnRoom(): void {
  const { pendingInvitation: invitation, room } = state.online;
  const isOwn = invitation && room && [room.code, room.inviteCode].includes(invitation.code);
  if (!isOwn || invitation.server !== serverUrl()) return;
  state.online.pendingInvitation = undefined;
  forgetLink();
}

/** What calls the player into a room, beside a link. It comes first: such a place isn't kept for long. */
export const reserved: { call?: () => Call | undefined } = {};

type Call = [id: string, words: Markup];

function linkCall(): Call | undefined {
  const { pendingInvitation: invitation } = state.online;
  if (!invitation) return undefined;
  const { code, server } = invitation;
  return [
    `${server} ${code}`,
    html`<p><b>Invitation au salon ${code}</b><small>${hostOf(server)}</small></p><div class="cluster">${button(
      'Voir l’invitation',
      'view-invitation',
      { class: 'small' },
    )}${button('Ignorer', 'dismiss-invitation', { class: 'link small' })}</div>`,
  ];
}

/** Stands at the top of every screen until the player has decided. */
export function invitationNotice(): void {
  forgetOwnRoom();
  const [id, words] = reserved.call?.() ?? linkCall() ?? [];
  const main = document.getElementById('main-content');
  const shown = main?.querySelector<HTMLElement>('.invitation-notice');
  if (!main || shown?.dataset.invitation === id) return;
  // Other pages are filled anew, but the table stays, and with it a notice that has been answered.
  if (shown?.contains(document.activeElement)) main.focus({ preventScroll: true });
  shown?.remove();
  if (!id) return;
  main.prepend(
    element(
      html`<aside class="invitation-notice" aria-label="Invitation" data-invitation="${id}">${icon('users')}${words}</aside>`,
    ),
  );
}

/** An invitation that has been answered, or can’t be, must not come back with a reload. */
export function forgetLink(): void {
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

registerActions({ 'dismiss-invitation': dismiss });
