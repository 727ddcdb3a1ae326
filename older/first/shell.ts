/*
 * Builds the frame around a page and runs Pimlo's advice in it. Whether he is talking is one flag,
 * `older.mascotOpen`, which the actions set through `showMascot` before drawing again. While the
 * frame is built, the button shows the flag as its expanded state and `isAdvising` decides whether
 * the bubble follows the tabs. Drawing can thus also change the flag: it is cleared when the
 * mascot is switched off in the settings.
 */
import { registerActions } from '../../app/core/actions';
import { hub } from '../../app/core/hub';
import { state } from '../../app/core/state';
import { mascotAsset } from '../../app/core/theme';
import { button, html, type Markup } from '../../app/kit';
import { profileAvatar } from '../../app/people/avatar';
import { showAdvice } from '../../app/play/dialogs';
import { mascotHint } from '../../app/table/advice';
import {
  brand,
  type Destination,
  framed,
  link,
  ownPage,
  profileButton,
  routeButton,
  soundButton,
  tabs,
} from '../frame';
import { older } from '../state';
import './first.css';

/**
 * Exported for other modules; the top bar of this frame greets the player by name instead of
 * showing a title.
 */
export const routeNames: Readonly<Record<string, string>> = {
  home: 'Accueil',
  setup: 'Nouvelle partie',
  game: 'La table',
  online: 'Entre amis',
  tutorial: 'Didacticiel',
  rules: 'Règles de la partie',
  settings: 'Paramètres',
  salon: 'Mon univers',
  shop: 'Boutique',
  profile: 'Mon profil',
  about: 'À propos',
  friends: 'Mes amis',
  visit: 'Visiter un salon',
};

const MAIN: readonly Destination[] = [
  ['home', 'Accueil', 'home'],
  ['setup', 'Jouer', 'play'],
  ['online', 'Entre amis', 'users'],
  ['tutorial', 'Didacticiel', 'book'],
  ['salon', 'Mon univers', 'layers'],
  ['shop', 'Boutique', 'shop'],
];
const MORE: readonly Destination[] = [
  ['rules', 'Règles', 'settings'],
  ['settings', 'Paramètres', 'settings'],
  ['about', 'À propos', 'info'],
];
/**
 * Friends and shop are left to the sidebar's `MAIN`. The profile stands here but in neither
 * sidebar list, as `ownPage` and `profileButton` are there for it.
 */
const TABS: readonly Destination[] = [
  ['home', 'Accueil', 'home'],
  ['setup', 'Jouer', 'play'],
  ['tutorial', 'Apprendre', 'book'],
  ['salon', 'Mon univers', 'layers'],
  ['profile', 'Profil', 'user'],
];

/** The application's first frame, in which Pimlo speaks up from the top bar. */
export const legacyShell = (content: Markup): Markup =>
  framed(content, () => ({
    sidebar: html`${brand('VOS CARTES. VOTRE UNIVERS.')}<nav aria-label="Navigation principale">${MAIN.map(link)}</nav><div>${MORE.map(link)}${ownPage(profileAvatar(), 'Votre espace personnel')}</div>`,
    topBar: html`<span class="page-name">Bienvenue à la table, ${state.profile.name}</span>${routeButton('friends', 'Mes amis', 'users')}${soundButton()}${
      state.settings.mascot ? pimlo() : routeButton('tutorial', 'Ouvrir le didacticiel', 'help')
    }${routeButton('settings', 'Paramètres', 'settings')}${profileButton()}`,
    after: html`${tabs('Navigation mobile', TABS)}${isAdvising() && advice()}`,
  }));

/** Whoever switches Pimlo off does not find him talking when he is back. */
const isAdvising = () => (older.mascotOpen &&= state.settings.mascot);

/**
 * `aria-expanded` is worked out before `isAdvising` runs for the same frame. Both still agree,
 * because the button is drawn only while the mascot is switched on, and then `&&=` leaves the flag
 * as it was.
 */
const pimlo = () =>
  html`<button type="button" class="icon-button pimlo-button" data-action="mascot" aria-label="Demander une astuce à Pimlo" aria-expanded="${String(older.mascotOpen)}"><img src="${mascotAsset()}" alt="" width="200" height="236"></button>`;

/**
 * Called only when the bubble is to be shown, so `mascotHint` is not asked otherwise, and is asked
 * anew at each drawing. The role 'status' lets screen readers announce the text without moving the
 * focus.
 */
const advice = () =>
  html`<section class="bubble pimlo-advice" role="status"><h2>Pimlo, votre carte complice</h2><p>${mascotHint()}</p>${button('D’accord !', 'close-mascot', { class: 'small' })}</section>`;

/** Pimlo with or without something to say. */
export const companion = (text = ''): Markup =>
  html`<div class="companion"><button type="button" data-action="mascot" aria-label="Aide de Pimlo"><img src="${mascotAsset()}" alt="" width="200" height="236"></button>${text && html`<p class="bubble">${text}</p>`}</div>`;

function showMascot(isOpen: boolean): void {
  // Must precede `render`, since the frame reads the flag while it is drawn.
  older.mascotOpen = isOpen;
  hub.render();
}

// On the route 'game' the flag stays untouched. Elsewhere a press turns it round, so a second
// press closes the bubble, whereas `close-mascot` sets it to false however often it runs.
registerActions({
  // At the table his advice is a dialog, which follows the game.
  mascot: () => (state.page.route === 'game' ? showAdvice() : showMascot(!older.mascotOpen)),
  'close-mascot': () => showMascot(false),
});
