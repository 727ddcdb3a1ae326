/*
 * Builds the markup around a screen from the current route and state. The route picks one of three
 * frames: bare for the first run, nearly bare for the table and a salon, and full with sidebar,
 * top bar, menu and footer. The parts are plain functions of the route and hold no state; their
 * buttons carry data attributes that listeners elsewhere act on. Conditional pieces rely on the
 * template printing nothing for false.
 */
import { html, type Markup } from '../../shared/markup';
import { state } from '../core/state';
import { iconButton } from '../kit/controls';
import { icon } from '../kit/icon';
import { profileAvatar } from '../people/avatar';
import './frame.css';
import {
  DESTINATIONS,
  type Destination,
  MOBILE_DESTINATIONS,
  mobileDestination,
  mobileNavigationHidden,
  pageName,
} from './frame-routes';
import { isArriving } from './later';
import { notificationBadge, notificationLabel } from './notification-count';

/** A screen inside the frame of its route: bare at the table and during the first run, full elsewhere. */
export function ludoShell(content: Markup): Markup {
  const { route } = state.page;
  const { onboardingPending } = state.screens;
  // The negative tabindex lets scripts focus the page, as the skip link does, without making it a
  // stop for the Tab key.
  const main = html`<main id="main-content" class="content" tabindex="-1">${content}</main>`;
  if (route === 'welcome' || (route === 'account' && onboardingPending)) {
    return html`<div class="app-shell first-run-shell">${main}</div>`;
  }
  // A visit needs a salon to show, and one's own must no longer be arriving; until then the full
  // frame is drawn, though without tabs.
  const isSalon =
    (route === 'visit' && state.online.visitingSalon) || (route === 'salon' && !isArriving(route));
  if (route === 'game' || isSalon) {
    return html`<div class="app-shell game-route"><div class="main-shell">${main}</div></div>`;
  }
  // The class and the tabs themselves hang on this one value, so that they agree. During the first
  // run a route such as "setup" gets the full frame without them.
  const hasTabs = !mobileNavigationHidden(route, onboardingPending);
  return html`<div class="${hasTabs ? 'app-shell with-sidebar with-tabs' : 'app-shell with-sidebar'}">
<a class="skip-link" href="#main-content">Aller au contenu</a>
${sidebar(route)}
<div class="main-shell">${topBar(route)}${menu(route)}${main}
<footer class="page-foot"><button type="button" data-route="legal">Confidentialité et documents${icon('arrow')}</button></footer></div>
</div>${hasTabs && tabs(route)}`;
}

const sidebar = (route: string) => html`<aside class="sidebar" aria-label="Korvane">
<button type="button" class="brand" data-route="home"><img src="assets/icon.svg" alt="" width="36" height="36"><span>KOR<b>VANE</b></span></button>
<nav aria-label="Navigation principale">${DESTINATIONS.map((destination) => entry(destination, route))}</nav>
<button type="button" class="sidebar-foot" data-route="legal">Documents et données</button>
</aside>`;

/** A duel sets the table for two before it opens the new-game screen, so it is no plain way to a route. */
function entry({ route, label, icon: symbol }: Destination, current: string): Markup {
  const active = route === current;
  // The duel attribute is bound in the menu's module, which sets two players and then navigates; a
  // data-route here would skip the first step.
  const target = route === 'setup' ? html`data-ludo-duel` : html`data-route="${route}"`;
  return html`<button type="button" class="${active ? 'destination active' : 'destination'}" ${target}${
    active && html` aria-current="page"`
  }>${icon(symbol)}<span>${label}</span>${active && html`<i class="destination-marker"></i>`}</button>`;
}

/**
 * The menu button is drawn as collapsed because the menu is drawn hidden. Opening it changes both
 * in the page only, so the next render closes it again.
 */
function topBar(route: string): Markup {
  const unread = state.page.notificationUnreadCount;
  return html`<header class="topbar">${
    route !== 'home' && iconButton('Revenir à la page précédente', 'back', html`data-action="back"`)
  }${iconButton(
    'Ouvrir le menu',
    'layers',
    html`data-toggle-ludo-menu aria-controls="ludo-mobile-menu" aria-expanded="false"`,
  )}<span class="page-name">${pageName(route)}</span>
<button type="button" class="icon-button notification-entry" data-route="notifications" aria-label="${notificationLabel(unread)}">${icon('bell')}${notificationBadge(unread)}</button>
${iconButton('Aide et assistance', 'help', html`data-route="help"`)}
<button type="button" class="icon-button profile-entry" data-route="profile" aria-label="Mon profil">${profileAvatar()}</button>
</header>`;
}

/**
 * The id must match the button's aria-controls and the lookup of the code that opens and closes
 * the menu.
 */
const menu = (route: string) =>
  html`<nav id="ludo-mobile-menu" class="frame-menu" aria-label="Menu de l’application" hidden>${DESTINATIONS.map(
    (destination) => entry(destination, route),
  )}</nav>`;

function tabs(route: string): Markup {
  // Tabs compare by family, the sidebar by exact route: on "rules" the "Jouer" tab is lit, while
  // no sidebar entry is.
  const current = mobileDestination(route);
  return html`<nav class="bottom-nav kv-bottom-nav" aria-label="Navigation principale mobile">${MOBILE_DESTINATIONS.map(
    (tab) =>
      html`<button type="button" data-route="${tab.route}"${
        tab.route === current && html` class="active" aria-current="page"`
      }><span class="kv-nav-symbol" aria-hidden="true">${icon(tab.icon)}</span><span class="kv-nav-label">${tab.label}</span></button>`,
  )}</nav>`;
}
