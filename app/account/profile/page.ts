import { accountSession, activeAccount } from '../../core/account-session';
import { type GameResult, state } from '../../core/state';
import { header, html, icon, iconButton, listRow, type Markup, pill } from '../../kit';
import { disclosure } from '../../kit/disclosure';
import { day } from '../../kit/moment';
import { type ResultRow, resultRows } from '../../kit/results';
import { profileAvatar } from '../../people/avatar';
import { accountResults, ownCloud } from '../sync/account-state';
import { cloudSummary } from '../sync/summary';
import { avatarPicker } from './avatar-picker';
import { profileDetails } from './details';
import './page.css';
import { backToProfile, profilePart } from './part';
import { profilePrivacy } from './privacy';

const PARTS = new Map<string | undefined, () => Markup>([
  ['edit', profileDetails],
  ['avatar', profileAvatars],
  ['privacy', profilePrivacy],
]);

/** The player's own page, or the part of it that is being changed. */
export const fullProfile = (): Markup => (PARTS.get(state.account.profileView) ?? overview)();

function profileAvatars(): Markup {
  return profilePart(
    'Mon avatar',
    html`${avatarPicker()}<p class="muted">Votre choix est enregistré automatiquement.</p><div>${backToProfile('Terminer', 'primary')}</div>`,
  );
}

const part = (view: string) => html`data-profile-view="${view}"`;

function overview(): Markup {
  const isConnected = activeAccount() !== undefined;
  return html`${header('Mon profil')}<div class="profile">
<section class="panel stitched identity">${identity()}${results(isConnected)}</section>
<nav class="rows" aria-label="Réglages du profil">${menu(isConnected)}</nav>
${recentGames()}${!isConnected && html`<p class="muted">Votre progression invitée est conservée sur cet appareil.</p>`}</div>`;
}

function identity(): Markup {
  const { name, bio } = state.profile;
  const account = accountSession();
  const status = account
    ? account.expired
      ? 'Reconnectez-vous à votre compte'
      : 'Compte connecté'
    : 'Profil invité';
  return html`<button type="button" class="own-portrait" aria-label="Modifier mon avatar ou ma photo" ${part('avatar')}>${profileAvatar()}${icon('edit')}</button>
<div><h2>${name}</h2><p class="muted">${status}</p>${
    account?.details?.emailVerified && !account.expired && pill('Adresse vérifiée', 'good', 'check')
  }</div>${iconButton('Modifier mon profil', 'edit', part('edit'), 'raised')}${bio && html`<p class="bio">${bio}</p>`}`;
}

const figures = (...entries: [label: string, value: number][]) =>
  html`<dl class="figures">${entries.map(
    ([label, value]) => html`<div><dt>${label}</dt><dd>${Number(value) || 0}</dd></div>`,
  )}</dl>`;

function localResults(note: string): Markup {
  const { played, won, rounds } = state.stats;
  return html`${figures(['Parties', played], ['Victoires', won], ['Manches', rounds])}<small>${note}</small>`;
}

/** An account counts its online games on the server; what was played on this device stands apart. */
function results(isConnected: boolean): Markup {
  if (!isConnected) return localResults('Résultats des parties jouées sur cet appareil.');
  const official = accountResults();
  return html`<section class="stack" aria-label="Résultats en ligne du compte"><h3>Résultats en ligne</h3>${
    official
      ? html`${figures(
          ['Parties terminées', official.totals.completed],
          ['Victoires', official.totals.wins],
          ['Manches', official.hands.completed],
        )}<small>Résultats officiels du compte, communs à vos appareils.</small>`
      : html`<small>Synchronisez votre compte pour afficher vos résultats en ligne.</small>`
  }${disclosure(
    'profile-local-results',
    'Résultats conservés sur cet appareil',
    undefined,
    localResults(
      'Parties en ligne et hors ligne observées ici. Ces compteurs locaux ne modifient pas le classement.',
    ),
  )}</section>`;
}

/** What the player has to know of the account: a question that waits, else the address. */
const accountLine = () => (!ownCloud()?.remote && accountSession()?.details?.email) || cloudSummary();

function menu(isConnected: boolean): Markup {
  const rows: readonly [attrs: Markup, symbol: string, title: string, text: string][] = [
    [part('edit'), 'user', 'Modifier mon profil', 'Pseudo, présentation et langues'],
    [html`data-route="salon"`, 'home', 'Mon univers', 'Personnaliser mon salon'],
    [
      html`data-account-mode="login"`,
      'shield',
      isConnected ? 'Mon compte et sécurité' : 'Créer un compte ou se connecter',
      isConnected ? accountLine() : 'Retrouver mon profil sur mes appareils',
    ],
    [html`data-route="devices"`, 'monitor', 'Mes appareils', 'Voir et déconnecter mes sessions'],
    [part('privacy'), 'lock', 'Confidentialité', 'Recherche, présence, invitations et visites'],
  ];
  return html`${rows.map(([attrs, symbol, title, text]) =>
    listRow(title, attrs, { icon: symbol, text, end: 'chevron' }),
  )}`;
}

function recentGames(): Markup {
  const games = state.stats.history.slice(0, 3);
  return html`<section class="recent-games"><div><h2>Dernières parties</h2><button type="button" class="btn link" data-route="history">Tout voir${icon('arrow')}</button></div>${
    games.length
      ? resultRows('Dernières parties', games.map(recentGame))
      : html`<p class="muted">Vos prochaines parties apparaîtront ici.</p>`
  }</section>`;
}

const recentGame = ({ won, date, players, mode }: GameResult): ResultRow => ({
  won,
  icon: won ? 'award' : 'play',
  title: won ? 'Victoire' : 'Partie terminée',
  text: [day(date), `${players} joueurs`].filter(Boolean).join(' · '),
  end: html`<span>${mode === 'online' ? 'En ligne' : 'En local'}</span>`,
});
