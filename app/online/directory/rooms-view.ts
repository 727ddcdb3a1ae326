/*
 * Turns the directory kept in `state.discovery` into the page on which rooms are filtered, looked
 * through and opened. It asks the server for nothing: fields and buttons carry data attributes, by
 * which handlers elsewhere find them. The whole screen is drawn once with its filters, and later
 * answers replace the part under `#directory-rooms`. The form for a new room lies in that part
 * too, so what it shows has to come from the draft in `state` each time.
 */
import type { DirectoryRow } from '../../../shared/protocol/discovery';
import { isSignedIn, isWelcome } from '../../core/account-session';
import { state } from '../../core/state';
import { choices, field, html, icon, iconButton, type Markup } from '../../kit';
import { disclosure, navigationOpen } from '../../kit/disclosure';
import { fill } from '../../kit/fill';
import { tableName } from '../../library/table-name';
import { directoryRoomAction } from '../room/admissions-view';
import { discoveryRules } from './rules-summary';
import { isSearching } from './search-view';
import { LISTED, tableAbove } from './table-above';
import { decksSelect, languageName, languageSelect, rulesSelect, voiceSelect } from './wishes';
import './rooms.css';

/** Tells the page whose wishes a field holds. */
const BOUND = html`data-wish="public"`;

/**
 * The first of each pair is the value of the filter and goes into the query to the server; the
 * second is what the player reads.
 */
const KINDS = [
  ['all', 'Publics et privés visibles'],
  ['public', 'Publics · entrée directe'],
  ['request', 'Privés · sur demande'],
] as const;
/**
 * Here and in the kinds of access `all` stands for no restriction, while voice and language use
 * `any`. The defaults in `filterForm` have to name the same values.
 */
const FORMATS = [
  ['all', 'Tous les formats'],
  ['duel', 'Duel'],
  ['small', '3 à 6 joueurs'],
  ['large', '7 à 20 joueurs'],
] as const;
const VOICES = [
  ['any', 'Tous les modes'],
  ['off', 'Sans vocal'],
  ['optional', 'Vocal disponible'],
] as const;

/**
 * The list gets an element of its own, apart from the filters, so that it can be filled anew while
 * somebody types in the search field.
 */
export const directoryScreen = (): Markup =>
  html`<section class="directory"><div class="directory-head"><h2>Trouver un salon</h2>${iconButton(
    'Actualiser les salons',
    'refresh',
    html`data-discovery-action="refresh"`,
  )}${filterForm()}</div><div id="directory-rooms">${rooms()}</div></section>`;

/** Brings the rooms up to date and leaves the fields above them alone. */
export function redrawRooms(): void {
  // The answer may come when another page is on show; then there is no such element and nothing is
  // drawn. The rooms are in `state` by then and appear with the next full drawing.
  const list = document.querySelector('#directory-rooms');
  if (list) fill(list, rooms());
}

function filterForm(): Markup {
  // Until a filter is touched there may be no filters at all, hence a default for each. Afterwards
  // the values come from the form, under the names of its fields, so a field renamed below must be
  // renamed here as well.
  const {
    q = '',
    kind = 'all',
    format = 'all',
    voice = 'any',
    language = 'any',
  } = state.discovery.publicFilters ?? {};
  // `data-public-filter` on the field makes a change count: the handler then reads the entire
  // form, drops the pages loaded so far and asks again after a short pause.
  const select = (
    label: string,
    name: string,
    entries: typeof KINDS | typeof FORMATS | typeof VOICES,
    value: string,
  ) => field(label, html`<select name="${name}" data-public-filter>${choices(entries, value)}</select>`);
  return html`<form id="public-filter-form" role="search"><label class="search-field"><span class="visually-hidden">Rechercher un salon</span><input type="search" name="q" maxlength="40" placeholder="Nom du salon" autocomplete="off" enterkeyhint="search" value="${q}" data-public-filter>${icon('search')}</label>${disclosure(
    'public-filters',
    'Filtrer les salons',
    undefined,
    html`${select('Accès', 'kind', KINDS, kind)}${select('Places', 'format', FORMATS, format)}${select('Conversation', 'voice', VOICES, voice)}${languageSelect({ language }, html`data-public-filter`)}`,
  )}</form>`;
}

function rooms(): Markup {
  // A failed reading leaves the earlier rooms in place, so the error can stand above a list that
  // is still filled. A next cursor means that the server has more, and brings the button for it.
  const { publicRooms = [], publicNextCursor, publicError } = state.discovery;
  return html`${
    publicError &&
    html`<p class="notice error" role="alert"><span>${publicError}</span><button type="button" class="btn link" data-discovery-action="refresh">Réessayer</button></p>`
  }${publicRooms.length === 0 && isWelcome() && emptyList()}<ul class="room-tables">${publicRooms.map(roomTable)}<li class="new-room">${publicRoomForm()}</li></ul>${
    publicNextCursor &&
    html`<button type="button" class="btn wide" data-discovery-action="more">Afficher davantage de salons</button>`
  }`;
}

/**
 * Shown to players who may ask the server. For the others the list is never read, and the words
 * about loading would stay for good.
 */
function emptyList(): Markup {
  const { publicLoaded, publicError } = state.discovery;
  let words = ['Aucun salon disponible', 'Modifiez vos filtres ou ouvrez votre propre table.'];
  // The error is looked at first: when the very first reading fails, `publicLoaded` is still
  // false, and the page would go on saying that it loads.
  if (publicError) words = ['Les salons sont indisponibles', 'Vous pouvez réessayer dans un instant.'];
  else if (!publicLoaded) words = ['Chargement des salons…', 'Nous recherchons les tables ouvertes.'];
  return html`<div class="empty-state" role="status">${icon('users')}<h3>${words[0]}</h3><p class="muted">${words[1]}</p></div>`;
}

/**
 * 1 gives "· 1 robot" and 3 gives "· 3 robots". With none it gives false, and the line leaves the
 * part out. The space in front doesn't break, so the dot stays with the word before it.
 */
const counted = (count: number, one: string, many: string) =>
  count > 0 && `\u00a0· ${count} ${count > 1 ? many : one}`;

/**
 * Uses the room's id in the names of both disclosures, so that those of one room are told from
 * those of the next.
 */
function roomTable(room: DirectoryRow): Markup {
  const {
    roomId,
    name,
    members,
    capacity,
    mode,
    hostName,
    bots,
    reserved,
    language,
    voice,
    rules,
    deckCount,
  } = room;
  // The id serves as the seed because it stays the same from one reading to the next, whereas the
  // place in the list may change.
  const guests = {
    places: capacity,
    people: members,
    bots,
    reserved,
    playing: room.state === 'playing',
    seed: roomId,
  };
  // The class ` between` is for small tables with a seat left: 3 of 4 gets it, 4 of 4 and 3 of 5
  // don't. Robots and reserved places don't count here.
  return html`<li class="room-table"><div class="table-frame">${tableAbove(LISTED, guests)}<div class="table-words${capacity <= 4 && members < capacity && ' between'}"><h3>${name}</h3><p><b class="seat-count">${members} / ${capacity}</b><span>Chez ${hostName}${counted(bots, 'robot', 'robots')}${counted(reserved, 'place réservée', 'places réservées')}</span></p></div></div>
<div class="room-facts"><p><b>${mode === 'request' ? 'Privé · sur demande' : 'Public · entrée directe'}</b><small>${languageName(language)} · ${voice === 'off' ? 'Sans vocal' : 'Vocal facultatif'}</small></p>${directoryRoomAction(room, isSignedIn())}${disclosure(
    `room-${roomId}`,
    'Règles et table',
    undefined,
    html`<p>${tableName(room.tableId) ?? 'Table Korvane'}</p>${discoveryRules(rules, deckCount, roomId)}`,
  )}</div></li>`;
}

/**
 * The fields are disabled as one during a search and for guests. The notice stands outside the
 * fieldset and is hidden while there is nothing to say. Whether the form is open is asked anew at
 * each drawing, since the element itself may be replaced.
 */
function publicRoomForm(): Markup {
  const { publicRoomDraft: draft = {} } = state;
  const { publicRoomNotice } = state.discovery;
  return html`<details class="disclosure" data-navigation-disclosure="public-create"${navigationOpen('public-create') && html` open`}><summary>${icon('plus')}<b>Créer un salon public</b><small>Ouvrez votre table aux autres joueurs</small>${icon('chevron', 'row-end')}</summary>
<form id="public-room-form" class="panel"><fieldset class="stack"${(isSearching() || !isSignedIn()) && html` disabled`}><legend class="visually-hidden">Configuration du salon public</legend>${field(
    'Nom du salon',
    html`<input type="text" name="name" required minlength="3" maxlength="40" autocomplete="off" placeholder="La table du soir" value="${draft.name}" ${BOUND}>`,
  )}<div class="wish-fields">${field(
    'Nombre de places',
    html`<input type="number" name="seats" inputmode="numeric" min="2" max="20" step="1" required value="${draft.seats ?? 4}" ${BOUND}>`,
  )}${rulesSelect(draft, BOUND)}${languageSelect(draft, BOUND)}${voiceSelect(draft, BOUND)}${decksSelect(draft, BOUND)}</div><button type="submit" class="btn primary big wide">${icon('plus')}Publier le salon</button></fieldset><p class="notice error" role="status"${!publicRoomNotice && html` hidden`}>${publicRoomNotice}</p></form></details>`;
}
