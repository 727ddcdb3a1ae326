import { state } from '../core/state';
import { button, header, html, icon, listRow, type Markup } from '../kit/index';
import { endedGuest } from './ended-guest';
import './profile/page.css';

const LATER = 'L’inscription avec une adresse e-mail viendra dans une prochaine version.';

/** What a guest can do about the profile that the server keeps. Nobody can register yet. */
export const accountScreen = (): Markup => (state.onboardingPending ? newcomer() : guest());

/** During the first run there is no profile to look after: the page leads on into the game. */
const newcomer = () =>
  html`<div class="profile-part stack">${header('Mon compte', LATER)}
<section class="panel stitched stack"><h2>Jouez dès maintenant</h2><p>Tout le jeu est ouvert aux invités. Si vous avez déjà un code de récupération, il retrouve votre profil.</p><button type="button" class="btn primary big wide" data-onboarding="guest">${icon('play')}Continuer en invité</button>${button(
    'Restaurer un profil',
    'restore-profile',
    { class: 'wide', icon: 'refresh' },
  )}</section></div>`;

const guest = () =>
  html`<div class="profile-part stack">${header(
    'Mon compte',
    `Vous jouez avec un profil invité. ${LATER}`,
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
