/*
 * Offers a guest whose session was revoked two ways on, and carries out the first: dropping the
 * dead session and opening a new one.
 */
import { registerActions } from '../core/actions';
import { emit } from '../core/events';
import { hub } from '../core/hub';
import { change } from '../core/persist';
import { currentSession, serverUrl } from '../core/server';
import { session } from '../core/session';
import { toast } from '../core/toast';
import { button, html, type Markup } from '../kit/index';

/** The way on for a guest whose profile the server no longer knows; nothing for everybody else. */
export function endedGuest(): Markup | undefined {
  const held = currentSession();
  // A revoked account gets no panel either, since the text and both buttons are about guest
  // profiles.
  if (!held?.revoked || held.account) return undefined;
  return html`<section class="panel stitched stack"><h2>Cette session invitée a été déconnectée.</h2><p>Votre pseudo, votre avatar et vos parties contre les robots sont toujours sur cet appareil.</p><div class="cluster">${button(
    'Continuer avec un nouveau profil invité',
    'renew-guest',
    { class: 'primary' },
  )}${button('Restaurer un profil', 'restore-profile')}</div></section>`;
}

const renewGuest = () =>
  hub.pending('Ouverture de votre profil…', async () => {
    // The revoked entry has to go before session() is asked for a new one. Sessions held for other
    // servers stay.
    change(({ auths }) => void delete auths[serverUrl()]);
    emit('korvane-account-changed');
    hub.render();
    await session();
    toast('Votre nouveau profil invité est prêt.');
  });

registerActions({ 'renew-guest': renewGuest });
