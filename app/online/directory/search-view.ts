/*
 * Draws the tab on which a player looks for others: the table with its guests, the form of wishes
 * and the explanation. The search ticket in `state.discovery` decides between two faces. While it
 * says `searching`, the table follows the ticket, the form is locked and a button to cancel
 * appears; otherwise the table follows the wishes. Table and notice can be drawn without the form,
 * so that news of the search doesn't disturb the fields.
 */
import { clamp } from '../../../shared/values';
import { isSignedIn } from '../../core/account-session';
import { state } from '../../core/state';
import { mascotAsset } from '../../core/theme';
import { field, html, icon, type Markup } from '../../kit';
import { disclosure } from '../../kit/disclosure';
import { element } from '../../kit/fill';
import { plant } from './figures';
import { ownSeat, SEARCH, tableAbove, WIDE_SEARCH } from './table-above';
import { decksSelect, languageSelect, rulesSelect, voiceSelect } from './wishes';
import './search.css';

/** Tells the page whose wishes a field holds. */
const BOUND = html`data-wish="search"`;

/**
 * No ticket counts as no search, and so does one with another status, such as `idle` or `matched`.
 */
export const isSearching = () => state.discovery.searchTicket?.status === 'searching';

export function searchScreen(): Markup {
  // The button to cancel stands outside the form, whose fieldset is disabled during a search and
  // would disable it as well.
  return html`<div class="search-screen">${searchTable()}${
    isSearching() &&
    html`<button type="button" class="btn big wide" data-discovery-action="cancel">Annuler</button>`
  }${wishesForm()}${explanation()}</div>`;
}

/** The table at which the player will sit, with whoever is there already. */
function searchTable(): Markup {
  const { matchmakingPreferences } = state;
  const { searchTicket } = state.discovery;
  const searching = isSearching();
  // A running search is shown with the number it was started with, not with the one in the form's
  // preferences.
  const wished = searching ? searchTicket?.preferences?.players : matchmakingPreferences.players;
  // The wish may be text or missing. "4" gives 4, nothing or 0 gives 2, 4.6 gives 5, and 25 is
  // held at 20.
  const places = clamp(Math.round(Number(wished)) || 2, 2, 20);
  // The player is at the table from the start, so a ticket that has no count yet, or a count of 0,
  // still shows one person.
  const people = searching ? searchTicket?.playersFound || 1 : 1;
  const guests = { places, people, own: true };
  // The table is put in twice, in two layouts with the same guests; no choice between them is made
  // here.
  return html`<section class="search-table${searching && ' searching'}"><div class="table-frame">${tableAbove(SEARCH, guests)}${tableAbove(WIDE_SEARCH, guests)}<div class="table-words">${
    searching
      ? searchNotice()
      : html`<h2>Une table à votre mesure</h2><p>Les joueurs compatibles vous rejoignent dans le même salon d’attente.</p>`
  }</div></div>${ownSeat()}${
    state.settings.mascot &&
    html`<img class="table-pimlo" src="${mascotAsset()}" alt="" width="66" height="78">`
  }${plant()}</section>`;
}

/** How the search stands; the other tabs show it too. */
export function searchNotice(): Markup {
  // Without a ticket this still draws, with one player and "vocal facultatif", as only `off` means
  // no voice.
  const { playersFound, preferences } = state.discovery.searchTicket ?? {};
  const voice = preferences?.voice === 'off' ? 'sans vocal' : 'vocal facultatif';
  return html`<div role="status"><h2>Recherche en cours</h2><p><b>${playersFound || 1} / ${preferences?.players}</b> joueurs compatibles · ${voice}</p></div>`;
}

/**
 * Replaces the table alone, so the form below keeps its focus and what was typed. On a page
 * without the table nothing happens.
 */
export function redrawSearchTable(): void {
  document.querySelector('.search-table')?.replaceWith(element(searchTable()));
}

function wishesForm(): Markup {
  // The fields show the saved wishes, also during a search. The error stands outside the fieldset,
  // as in the form for a public room.
  const { matchmakingPreferences: wishes } = state;
  const { searchError } = state.discovery;
  const searching = isSearching();
  return html`<form id="matchmaking-form" class="stack"><fieldset class="stack"${(searching || !isSignedIn()) && html` disabled`}><legend class="visually-hidden">Préférences de recherche</legend><div class="field-pair">${field(
    'Nombre de joueurs',
    html`<input type="number" name="players" inputmode="numeric" min="2" max="20" step="1" required value="${wishes.players ?? 2}" ${BOUND}>`,
  )}${rulesSelect(wishes, BOUND)}</div>${disclosure(
    'match-preferences',
    'Autres préférences',
    'Langue, conversation et paquets',
    html`${languageSelect(wishes, BOUND)}<div class="field-pair">${voiceSelect(wishes, BOUND)}${decksSelect(wishes, BOUND)}</div>`,
  )}<button type="submit" class="btn primary big wide">${icon('compass')}${searching ? 'Recherche en cours' : 'Rechercher une partie'}</button></fieldset><p class="notice error" role="status"${!searchError && html` hidden`}>${searchError}</p></form>`;
}

/**
 * Shown as a numbered list, so the order tells what comes first.
 */
const STEPS = [
  ['Choisissez vos préférences.', 'Le nombre de joueurs et les règles doivent correspondre.'],
  ['Rejoignez la même table.', 'Les joueurs arrivent au fur et à mesure dans le salon.'],
  ['Confirmez que vous êtes prêt.', 'Une fois le groupe complet, l’hôte lance la partie.'],
];

const explanation = () =>
  html`<aside class="search-steps" aria-label="Comment se retrouver ?"><h2>Comment se retrouver ?</h2><ol>${STEPS.map(
    ([title, text]) => html`<li><p><b>${title}</b><span>${text}</span></p></li>`,
  )}</ol><p>Vous pouvez annuler la recherche ou choisir un autre salon avant de jouer.</p></aside>`;
