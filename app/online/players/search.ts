/*
 * Draws the player search and runs it. Typing stores the text and starts a search after a pause;
 * the search writes players, cursor, loading flag and error into the shared cache, and the results
 * are painted from there. Each search takes a new sequence number, and an answer counts only while
 * its number is the latest and the same cache is current. Further pages go through the same
 * function with the cursor of the last answer.
 */
import type { FoundPlayer } from '../../../shared/protocol/people';
import { api } from '../../core/api';
import { html, icon, type Markup } from '../../kit';
import { fill } from '../../kit/fill';
import { profileAvatar } from '../../people/avatar';
import { nameCard } from '../../people/name-card';
import { syncRemoteAvatars } from '../../people/remote-photos';
import { errorLine, playerAction } from './markup';
import { access, current, type Owner, owner } from './network';
import './search.css';

const LONGEST_TEXT = 40;
const PAUSE_WHILE_TYPING = 350;

/** Finds players by name or friend code. */
export function playerSearchPanel(): Markup {
  const { cache, isHere } = owner();
  return html`<section class="player-search stack"><h2>Retrouver un joueur</h2>${
    isHere() && cache.auth?.account
      ? html`<form id="player-search-form" role="search"><label for="player-search-input" class="visually-hidden">Pseudo ou code ami</label><input id="player-search-input" type="search" name="q" minlength="2" maxlength="${LONGEST_TEXT}" placeholder="Pseudo ou code ami" value="${cache.q}" autocomplete="off" spellcheck="false" data-player-search><button class="btn">Rechercher</button></form><div data-player-search-results>${results()}</div>`
      : html`<p class="muted">Connectez-vous à un compte pour retrouver un joueur par son pseudo.</p><button type="button" class="btn" data-account-mode="login">Se connecter</button>`
  }</section>`;
}

function results(): Markup {
  const { errors, players, next } = current();
  return html`${errorLine(errors.search)}<p class="muted" role="status">${situation()}</p>${
    players.length > 0 && html`<ul class="rows">${players.map(row)}</ul>`
  }${next !== undefined && html`<button type="button" class="btn" ${playerAction('search-more')}>Afficher la suite</button>`}`;
}

/**
 * The order matters: a running search hides the old count, and "no player found" may appear only
 * once a search has been answered.
 */
function situation(): string {
  const { loading, searched, players } = current();
  if (loading.search) return 'Recherche en cours…';
  if (!searched) return 'Recherchez un pseudo ou utilisez le code ami partagé par le joueur.';
  if (players.length === 0) return 'Aucun joueur trouvé. Vérifiez le pseudo ou utilisez son code ami.';
  return `${players.length} joueur${players.length > 1 ? 's' : ''} sur cette page`;
}

const RELATIONS = { friends: 'Ami', outgoing: 'Demande envoyée', incoming: 'Demande reçue', none: '' };

const row = (player: FoundPlayer) =>
  html`<li><button type="button" class="list-row found-player" data-player-open="${player.id}">${portrait(player)}<span><b>${player.name}</b><small>${
    RELATIONS[player.relation] || (player.presence?.online ? 'En ligne' : 'Voir le profil')
  }</small></span>${icon('arrow', 'row-end')}</button></li>`;

const portrait = (player: FoundPlayer) =>
  player.avatar ? profileAvatar(player, '', 'remote') : nameCard(player);

/** Only the answers are drawn anew: the text stays under the player's fingers. */
export function paintResults(): void {
  // The place is missing when the panel isn't on the page or has no search form; the results then
  // wait in the cache for the next drawing.
  const place = document.querySelector('[data-player-search-results]');
  if (!place) return;
  fill(place, results());
  syncRemoteAvatars();
}

let typing: ReturnType<typeof setTimeout> | undefined;
export const stopTyping = (): void => clearTimeout(typing);

/**
 * The text is stored at once, so a redraw during the pause keeps it. Each call restarts the pause:
 * calls at 0, 200 and 400 ms lead to one search at 750 ms.
 */
export function searchWhileTyping(text: string): void {
  current().q = text;
  stopTyping();
  typing = setTimeout(search, PAUSE_WHILE_TYPING, text);
}

/** Looks for players; `more` adds the next page to those on show. */
export async function search(text: string, more = false): Promise<void> {
  // A search started directly would otherwise be followed by a second one from the timer still
  // running.
  stopTyping();
  const cache = current();
  const q = text.trim().slice(0, LONGEST_TEXT);
  // If search 4 starts while 3 is waiting, `cache.sequence` is 4, so 3 neither stores its answer
  // nor clears the loading flag that now belongs to 4.
  const sequence = ++cache.sequence;
  const isLatest = () => current() === cache && cache.sequence === sequence;
  // The field keeps what stands in it: another word may follow the space.
  cache.q = text;
  // Without a selection `paintSheet` leaves an open sheet untouched.
  cache.selected = undefined;
  cache.errors.search = '';
  if (!more) {
    cache.players = [];
    cache.next = undefined;
  }
  // " a " trims to one character and asks nothing. The flag must be cleared here, because an
  // overtaken search no longer does it. The number was already raised, so a late answer can't
  // refill the emptied list.
  if (q.length < 2) {
    Object.assign(cache, { players: [], next: undefined, searched: false });
    cache.loading.search = false;
    paintResults();
    return;
  }
  cache.loading.search = true;
  paintResults();
  let asking: Owner | undefined;
  try {
    asking = await access(true);
    if (!isLatest()) return;
    const query = new URLSearchParams({ q, ...(more && cache.next && { cursor: cache.next }) });
    const { players, nextCursor } = await api(`/v1/players/search?${query}`);
    if (!isLatest() || !asking.isHere()) return;
    // A player who appears on two pages keeps the first position but takes the newer data: a, b
    // followed by b, c gives a, b, c.
    const known = new Map(cache.players.map((player) => [player.id, player]));
    for (const player of players) known.set(player.id, player);
    cache.players = [...known.values()];
    cache.next = nextCursor;
    cache.searched = true;
  } catch (error) {
    // `asking` is undefined when `access` itself failed; that message is shown too, provided that
    // this is still the latest search.
    if (isLatest() && (!asking || asking.isHere())) cache.errors.search = (error as Error).message;
  } finally {
    if (isLatest()) {
      cache.loading.search = false;
      paintResults();
    }
  }
}

export const searchMore = (): Promise<void> => search(current().q, true);
