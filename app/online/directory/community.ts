/*
 * Chooses what the online page shows: the lobby of a room among strangers, what `online()` draws,
 * or else the entrance with its tabs. The entrance reads the chosen tab from
 * `state.discovery.communityTab`, which the control at the end sets before it asks for a new
 * drawing. News stands above the tab's own screen, and `endedGuest()` can take the place of both.
 * The discovery state also helps to decide how long the page is held.
 */
import { endedGuest } from '../../account/ended-guest';
import { accountSession } from '../../core/account-session';
import { registerControls } from '../../core/actions';
import { holdPageWhile } from '../../core/hold-page';
import { hub } from '../../core/hub';
import { state } from '../../core/state';
import { header, html, icon, type Markup } from '../../kit';
import { runningGame } from '../../screens/home';
import { admissionRequests } from '../room/admissions-view';
import { online } from '../room/lobby';
import '../room/closed-room';
import './follow';
import { isSignedIn, isWelcome } from '../../core/account-session';
import { privateWays } from './private-ways';
import { directoryScreen } from './rooms-view';
import { isSearching, searchNotice, searchScreen } from './search-view';
import { strangersLobby } from './strangers';
import './community.css';

/** The online page: the room that the player is in, or the ways into one. */
export function communityScreen(): Markup {
  const { room, recoveringActive } = state.online;
  // A discovery room has its own lobby only while it has no game and nothing is being recovered;
  // in the other cases `online()` is asked first.
  if (room?.discovery && !room.game && !recoveringActive) return strangersLobby(room);
  return online() ?? entrance();
}

/**
 * An entry holds the tab's key, its label, its icon and the function that draws it; `entrance()`
 * calls only that of the chosen tab.
 */
const AMONG_STRANGERS = [
  ['search', 'Recherche', 'compass', searchScreen],
  ['public', 'Annuaire', 'users', directoryScreen],
] as const;
const AMONG_FRIENDS = ['private', 'Créer ou rejoindre', 'shield', privateWays] as const;

/** What a guest can use comes first. */
const tabs = () => (isSignedIn() ? [...AMONG_STRANGERS, AMONG_FRIENDS] : [AMONG_FRIENDS, ...AMONG_STRANGERS]);

function entrance(): Markup {
  const offered = tabs();
  // Without a choice the first tab opens: the search for a player who is signed in, the private
  // ways for a guest.
  const current = state.discovery.communityTab ?? offered[0]![0];
  // Both orders of the tabs hold the same three keys, so a chosen tab is still found after signing
  // in or out.
  const [, , , screen] = offered.find(([tab]) => tab === current)!;
  return html`<div class="community">${header(
    'Jouer en ligne',
    'Votre table, vos amis, vos prochains adversaires.',
    html`<button type="button" class="btn link" data-route="friends">${icon('users')}Mes amis</button>`,
  )}<div class="sewn-tabs community-tabs" role="group" aria-label="Trouver une partie">${offered.map(
    ([tab, name, symbol]) =>
      html`<button type="button" data-community-tab="${tab}" aria-pressed="${String(tab === current)}">${icon(symbol)}${name}</button>`,
  )}</div>${endedGuest() ?? html`${news(current)}${screen()}`}</div>`;
}

/** What concerns the player whatever the tab. */
const news = (tab: string): Markup =>
  html`${runningGame()}${
    isSearching() &&
    tab !== 'search' &&
    html`<section class="search-news panel">${searchNotice()}<button type="button" class="btn" data-discovery-action="cancel">Annuler</button></section>`
  }${tab !== 'private' && !isWelcome() && missingAccount()}${admissionRequests()}`;

/** What still stands between the player and the others. */
function missingAccount(): Markup {
  const notice = (text: string, way: Markup) =>
    html`<div class="missing-account"><p class="notice">${icon('info')}${text}</p>${way}</div>`;
  // `news()` asks for this notice only when `isWelcome()` is false, and not on the private tab,
  // which therefore shows no such request.
  if (isSignedIn()) {
    return notice(
      'Confirmez votre adresse e-mail pour rencontrer d’autres joueurs.',
      html`<button type="button" class="btn small" data-route="account">Mon compte</button>`,
    );
  }
  // A session that is there without counting as signed in leads to the words for coming back;
  // without one the player is invited to sign in.
  return notice(
    accountSession()
      ? 'Reconnectez-vous pour retrouver votre place.'
      : 'Connectez-vous pour jouer en groupe et retrouver vos salons.',
    html`<button type="button" class="btn small" data-account-mode="login">Se connecter</button>`,
  );
}

/** Whoever searches is called from any page, and reads on this one why the search has ended. A room ends it, too. */
holdPageWhile(() => {
  // Checked before the rest, so that an error or notice left in the state cannot hold the page
  // once there is a room.
  if (state.online.room) return false;
  const { searchError, publicRoomNotice } = state.discovery;
  return isSearching() || (state.page.route === 'online' && Boolean(searchError || publicRoomNotice));
});

registerControls({
  communityTab(tab) {
    // The cast checks nothing: the value must be one of the keys in the lists above, as
    // `data-community-tab` gives it.
    state.discovery.communityTab = tab as typeof state.discovery.communityTab;
    hub.render();
  },
});
