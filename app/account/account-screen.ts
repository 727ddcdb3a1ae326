import { registerActions } from '../core/actions';
import { emit } from '../core/events';
import { hub } from '../core/hub';
import { persist } from '../core/persist';
import { currentSession, serverUrl } from '../core/server';
import { session } from '../core/session';
import { state } from '../core/state';
import { toast } from '../core/toast';
import { button, header, html, listRow, type Markup } from '../kit/index';

/** What a guest can do about the profile that the server keeps. Nobody can register yet. */
export const accountScreen = (): Markup =>
  html`<div class="profile-part stack">${header('Mon compte', 'Vous jouez avec un profil invité.')}${
    currentSession()?.revoked ? endedGuest() : guest()
  }</div>`;

const endedGuest = () =>
  html`<section class="panel stitched stack"><h2>Cette session invitée a été déconnectée.</h2><p>Votre pseudo, votre avatar et vos parties contre les robots sont toujours sur cet appareil.</p><div class="cluster">${button(
    'Continuer avec un nouveau profil invité',
    'renew-guest',
    { class: 'primary' },
  )}${button('Restaurer un profil', 'restore-profile')}</div></section>`;

const guest = () =>
  html`<section class="panel stitched stack"><h2>Votre code de récupération</h2><p>Il retrouve votre profil invité sur un autre appareil. Gardez-le pour vous : il donne accès à votre profil.</p><div class="cluster">${button(
    'Afficher mon code',
    'show-recovery',
    { class: 'primary', icon: 'eye' },
  )}${button('Restaurer un profil', 'restore-profile', { icon: 'refresh' })}</div></section>
<div class="rows">${way('rotate-code', 'lock', 'Renouveler mon code', 'L’ancien code et les autres appareils n’ouvrent plus ce profil.')}${way(
    'delete-profile',
    'close',
    'Supprimer mon profil serveur',
    'Vos données sur cet appareil restent.',
  )}</div>
<p class="muted">L’inscription avec une adresse e-mail viendra dans une prochaine version. Votre profil invité sera conservé.</p>`;

const way = (action: string, symbol: string, title: string, text: string) =>
  listRow(title, html`data-action="${action}"`, { icon: symbol, text, end: 'chevron' });

/** The server has forgotten the old profile, which therefore opens nothing any more. */
const renewGuest = () =>
  hub.pending('Ouverture de votre profil…', async () => {
    delete state.auths[serverUrl()];
    persist();
    emit('korvane-account-changed');
    hub.render();
    await session();
    toast('Votre nouveau profil invité est prêt.');
  });

registerActions({ 'renew-guest': renewGuest });
