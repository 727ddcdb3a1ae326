/*
 * Builds the markup that surrounds a screen: navigation, brand, profile and sound buttons, and the
 * page shell. `framed` takes the finished screen and a function that supplies the parts around it.
 * The buttons carry `data-route` or `data-action` instead of handlers, and the route, name and
 * settings are read from `state` at each call, so a change shows with the next render. Importing
 * the module also registers the `toggle-sound` action.
 */
import { registerActions } from '../app/core/actions';
import { changeSetting } from '../app/core/change-setting';
import { feedback } from '../app/core/feedback';
import { hub } from '../app/core/hub';
import { state } from '../app/core/state';
import { html, icon, iconButton, initials, type Markup } from '../app/kit';
import { ludoShell } from '../app/shell/frame';
import './frame.css';

// What the older frames of the application have in common. They dress like the one that players see.

export type Destination = readonly [route: string, label: string, icon: string];

/**
 * Gives `false` on other routes, which the template has to leave out of the tag.
 */
const current = (route: string) => route === state.page.route && html` aria-current="page"`;

export const link = ([route, label, symbol]: Destination): Markup =>
  html`<button type="button" class="destination${route === state.page.route && ' active'}" data-route="${route}"${current(route)}>${icon(symbol)}<span>${label}</span></button>`;

export const brand = (motto: string): Markup =>
  html`<button type="button" class="brand" data-route="home"><img src="assets/icon.svg" alt="" width="36" height="36"><span>KOR<b>VANE</b></span></button><p class="motto">${motto}</p>`;

/** The way to the player's own page, at the foot of the sidebar. */
export const ownPage = (portrait: Markup, text: string): Markup =>
  html`<button type="button" class="own-page" data-route="profile">${portrait}<span><b>${state.profile.name}</b><small>${text}</small></span></button>`;

export const nameSign = (): Markup => html`<span class="name-sign">${initials(state.profile.name)}</span>`;

export const routeButton = (route: string, label: string, symbol: string): Markup =>
  iconButton(label, symbol, html`data-route="${route}"`);

export const profileButton = (): Markup =>
  html`<button type="button" class="icon-button" data-route="profile" aria-label="Mon profil">${nameSign()}</button>`;

/**
 * The label names what a press will do, the icon what holds now: with sound on, the button offers
 * to cut it and shows `volume`.
 */
export function soundButton(): Markup {
  const { sound } = state.settings;
  return iconButton(
    sound ? 'Couper les effets et la musique' : 'Activer les effets et la musique',
    sound ? 'volume' : 'mute',
    html`data-action="toggle-sound"`,
  );
}

export const tabs = (label: string, destinations: readonly Destination[]): Markup =>
  html`<nav class="bottom-nav five-tabs" aria-label="${label}">${destinations.map(
    ([route, text, symbol]) =>
      html`<button type="button"${route === state.page.route && html` class="active"`} data-route="${route}"${current(route)}><span class="kv-nav-symbol" aria-hidden="true">${icon(symbol)}</span><span>${text}</span></button>`,
  )}</nav>`;

/**
 * `foot` lands in the main column below the content, `after` outside the shell altogether.
 */
interface Frame {
  sidebar: Markup;
  topBar: Markup;
  foot?: Markup;
  after: Markup;
}

/** The page around a screen; at the table nothing stands around it. */
export function framed(content: Markup, frame: () => Frame): Markup {
  // `frame` is a function so that the sidebar and the bars are not even built at the table.
  if (state.page.route === 'game') return ludoShell(content);
  const { sidebar, topBar, foot, after } = frame();
  return html`<div class="app-shell with-sidebar with-tabs"><a class="skip-link" href="#main-content">Aller au contenu</a>
<aside class="sidebar older-sidebar" aria-label="Korvane">${sidebar}</aside>
<div class="main-shell"><header class="topbar">${topBar}</header><main id="main-content" class="content" tabindex="-1"><div class="fade-enter">${content}</div></main>${foot}</div></div>${after}`;
}

registerActions({
  'toggle-sound'() {
    changeSetting('sound', !state.settings.sound);
    hub.render();
    // Read again after the change, so switching sound on gives feedback and switching it off gives
    // none.
    if (state.settings.sound) feedback('tap');
  },
});
