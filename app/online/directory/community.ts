import { endedGuest } from '../../account/ended-guest';
import { accountSession } from '../../core/account-session';
import { registerControls, registerForms } from '../../core/actions';
import { hub } from '../../core/hub';
import { roomCodeIn } from '../../core/invitations';
import { state } from '../../core/state';
import { button, field, header, html, icon, type Markup } from '../../kit';
import { admissionRequests } from '../room/admissions-view';
import { online } from '../room/lobby';
import { privateRoomCreationFields } from '../room/private-room';
import '../room/closed-room';
import './follow';
import { isSignedIn } from './owner';
import { directoryScreen } from './rooms-view';
import { isSearching, searchNotice, searchScreen } from './search-view';
import { strangersLobby } from './strangers';
import './community.css';

/** A page drawn anew, or a code that was refused, must not cost the player the typing. */
let typedCode = '';

/** The online page: the room that the player is in, or the ways into one. */
export function communityScreen(): Markup {
  const { room, recoveringActive } = state;
  if (room?.discovery && !room.game && !recoveringActive) return strangersLobby(room);
  return online() ?? entrance();
}

const TABS = [
  ['search', 'Recherche', 'compass', searchScreen],
  ['public', 'Annuaire', 'users', directoryScreen],
  ['private', 'Créer ou rejoindre', 'shield', privateWays],
] as const;

function entrance(): Markup {
  const current = state.communityTab ?? 'search';
  const [, , , screen] = TABS.find(([tab]) => tab === current)!;
  return html`<div class="community">${header(
    'Jouer en ligne',
    'Votre table, vos amis, vos prochains adversaires.',
    hub.isReady('friends')
      ? html`<button type="button" class="btn link" data-route="friends">${icon('users')}Mes amis</button>`
      : undefined,
  )}<div class="community-tabs" role="group" aria-label="Trouver une partie">${TABS.map(
    ([tab, name, symbol]) =>
      html`<button type="button" data-community-tab="${tab}" aria-pressed="${String(tab === current)}">${icon(symbol)}${name}</button>`,
  )}</div>${endedGuest() ?? html`${news(current)}${screen()}`}</div>`;
}

/** What concerns the player whatever the tab. */
const news = (tab: string): Markup =>
  html`${
    isSearching() &&
    tab !== 'search' &&
    html`<section class="search-news panel">${searchNotice()}<button type="button" class="btn" data-discovery-action="cancel">Annuler</button></section>`
  }${!isSignedIn() && signInNotice()}${admissionRequests()}`;

const signInNotice = () =>
  html`<div class="sign-in-notice"><p class="notice">${icon('info')}${
    accountSession()
      ? 'Reconnectez-vous pour retrouver votre place.'
      : 'Connectez-vous pour jouer en groupe et retrouver vos salons.'
  }</p><button type="button" class="btn" data-account-mode="login">Se connecter</button></div>`;

function privateWays(): Markup {
  return html`<div class="private-ways"><form class="join-by-code stack"><h2>${icon('shield')}J’ai un code d’invitation</h2>${field(
    'Code du salon',
    html`<input type="text" id="invite-code" maxlength="6" placeholder="ABCDEF" autocapitalize="characters" autocomplete="off" spellcheck="false" enterkeyhint="go" value="${typedCode}">`,
  )}${button('Rejoindre le salon', 'join-room', { class: 'wide', iconAfter: 'arrow' })}<p class="muted">Demandez le code à l’hôte du salon.</p></form>
<form class="create-room panel stitched stack"><h2>Créer votre salon</h2><p class="muted">Choisissez les places, les règles et la manière de vous rejoindre.</p>${privateRoomCreationFields()}${button(
    'Créer mon salon',
    'create-room',
    { class: 'primary big wide', icon: 'plus' },
  )}</form></div>`;
}

document.addEventListener('input', ({ target }) => {
  const { id, value } = target as HTMLInputElement;
  if (id === 'invite-code') typedCode = value;
});

/** The field holds six characters, and would cut off the end of a code that comes with anything before it. */
document.addEventListener('paste', (event) => {
  const field = event.target as HTMLInputElement;
  const code = field.id === 'invite-code' && roomCodeIn(event.clipboardData?.getData('text') ?? '');
  if (!code) return;
  event.preventDefault();
  field.value = code;
  typedCode = code;
});

const pressOnlyButton = (form: HTMLFormElement) =>
  form.querySelector<HTMLElement>('[data-action="join-room"], [data-action="create-room"]')!.click();
registerForms({ '.join-by-code': pressOnlyButton, '.create-room': pressOnlyButton });
registerControls({
  communityTab(tab) {
    state.communityTab = tab as typeof state.communityTab;
    hub.render();
  },
});
