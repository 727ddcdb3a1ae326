/*
 * Builds what surrounds a club page: sidebar, top bar, foot and mobile tabs. `clubShell` gives
 * `framed` the page's content along with a function that returns these parts, so nothing of them
 * is computed until `framed` calls it. The lists of destinations feed the sidebar and the tabs,
 * while the top bar takes its title from the route in the shared state.
 */
import { native } from '../../app/core/native';
import { state } from '../../app/core/state';
import { html, type Markup, pill } from '../../app/kit';
import {
  brand,
  type Destination,
  framed,
  link,
  nameSign,
  ownPage,
  profileButton,
  routeButton,
  soundButton,
  tabs,
} from '../frame';

/**
 * Looked up through `Object.hasOwn`, so a route without an entry, or one named like an inherited
 * property such as 'constructor', shows 'Korvane' instead.
 */
const TITLES: Readonly<Record<string, string>> = {
  home: 'Le club',
  setup: 'Nouvelle partie',
  online: 'Entre amis',
  friends: 'Mes amis',
  salon: 'Mon salon',
  shop: 'La collection',
  rules: 'Règles du jeu',
  tutorial: 'Apprendre',
  practice: 'Entraînement',
  settings: 'Paramètres',
  profile: 'Mon profil',
  about: 'À propos',
  visit: 'Visite du salon',
};
/**
 * Passed as `MAIN.map(link)`, which also hands `link` the index and the array; a second parameter
 * added to `link` would receive the index.
 */
const MAIN: readonly Destination[] = [
  ['home', 'Le club', 'home'],
  ['setup', 'Jouer', 'play'],
  ['online', 'Entre amis', 'users'],
  ['salon', 'Mon salon', 'layers'],
  ['shop', 'Collection', 'shop'],
  ['tutorial', 'Apprendre', 'book'],
];
const MORE: readonly Destination[] = [
  ['rules', 'Les règles', 'book'],
  ['settings', 'Paramètres', 'settings'],
];
/**
 * Shop and tutorial, which `MAIN` has, give way here to the profile, and two labels are shortened.
 */
const TABS: readonly Destination[] = [
  ['home', 'Accueil', 'home'],
  ['setup', 'Jouer', 'play'],
  ['online', 'Amis', 'users'],
  ['salon', 'Salon', 'layers'],
  ['profile', 'Profil', 'user'],
];

/** The frame of the club's pages. */
export const clubShell = (content: Markup): Markup =>
  framed(content, () => ({
    sidebar: html`${brand('Le plaisir de se retrouver.')}<nav aria-label="Navigation du club">${MAIN.map(link)}</nav><p class="table-waits"><b>Une table vous attend.</b><small>Même sans connexion.</small></p><div>${MORE.map(link)}${ownPage(nameSign(), 'Profil sur cet appareil')}</div>`,
    topBar: html`<button type="button" class="icon-button small-brand" data-route="home" aria-label="Korvane, accueil"><img src="assets/icon.svg" alt="" width="32" height="32"></button><span class="page-name">${
      Object.hasOwn(TITLES, state.page.route) ? TITLES[state.page.route] : 'Korvane'
    }</span>${pill(native ? 'Android' : 'Version web')}${routeButton('friends', 'Mes amis', 'users')}${soundButton()}${profileButton()}`,
    foot: html`<footer class="page-foot"><p class="muted">Korvane · Des cartes, des amis, votre univers.</p><button type="button" data-route="about">À propos & confidentialité</button></footer>`,
    after: tabs('Navigation mobile', TABS),
  }));
