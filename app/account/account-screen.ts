import { button, header, html, listRow, type Markup } from '../kit/index';
import { endedGuest } from './ended-guest';
import './profile-page.css';

/** What a guest can do about the profile that the server keeps. Nobody can register yet. */
export const accountScreen = (): Markup =>
  html`<div class="profile-part stack">${header(
    'Mon compte',
    'Vous jouez avec un profil invité. L’inscription avec une adresse e-mail viendra dans une prochaine version.',
  )}${endedGuest() ?? serverProfile()}</div>`;

const serverProfile = () =>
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
  )}</div>`;

const way = (action: string, symbol: string, title: string, text: string) =>
  listRow(title, html`data-action="${action}"`, { icon: symbol, text, end: 'chevron' });
