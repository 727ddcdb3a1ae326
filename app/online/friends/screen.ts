/*
 * Draws the friends page from the shared online state. `friendsScreen` first lets
 * `syncFriendsRoute` start a refresh if one is due, then passes the loading flag and the search
 * panel to `navigationFriends`. With a list, that draws requests, friends, the player's own code
 * and what was sent; without one, `absent` chooses between waiting, trying again and signing in.
 * The friend buttons hold no handlers, only an action name and an id as data attributes, which the
 * `friendAction` control in `friends.ts` reads.
 */
import type { Friend, FriendList } from '../../../shared/protocol/friends';
import { isSignedIn } from '../../core/account-session';
import { state } from '../../core/state';
import { header, html, icon, iconButton, type Markup } from '../../kit';
import { disclosure } from '../../kit/disclosure';
import { nameCard } from '../../people/name-card';
import '../players/actions';
import { blockedPlayersPanel } from '../players/blocked';
import { playerInvitationsPanel } from '../players/invitations';
import { playerSearchPanel } from '../players/search';
import { isLoadingFriends, syncFriendsRoute } from './friends';
import './screen.css';

/**
 * Chooses the buttons of a row through `WAYS`, whose `Record` type demands an entry for each kind.
 */
type Kind = 'friends' | 'incoming' | 'outgoing';

/** Whom the player knows, who wants to know the player, and how to find others. */
export function friendsScreen(): Markup {
  // This page may be there before everything else that asks for the list.
  syncFriendsRoute();
  // Asked after the sync: a refresh marks itself as running before its first wait, so this very
  // drawing can already say that the list is loading.
  return navigationFriends(isLoadingFriends(), playerSearchPanel());
}

/**
 * An error stands above the list, not in its place: a failed refresh leaves the last list in the
 * state, and it stays readable.
 */
export function navigationFriends(isLoading: boolean, search?: Markup): Markup {
  const { friendsData, friendError } = state.online;
  return html`<div class="friends stack">${header(
    'Mes amis',
    'Retrouvez vos joueurs et visitez leurs salons.',
    iconButton('Actualiser mes amis', 'refresh', action('refresh')),
  )}${friendError && html`<p class="notice error" role="status">${friendError}</p>`}<div class="screen-grid"><div class="stack">${playerInvitationsPanel()}${
    friendsData ? people(friendsData) : absent(isLoading)
  }</div><div class="stack">${search}${friendsData && ownCode(friendsData)}<div class="stack disclosures">${friendsData && sent(friendsData)}${blockedPlayersPanel()}</div><button type="button" class="btn link" data-route="online">${icon('users')}Rejoindre un salon${icon('arrow')}</button></div></div></div>`;
}

/**
 * Compared with undefined, not tested for truth, so an empty id still writes its attribute.
 * Actions for the whole page, such as `refresh`, pass no id.
 */
const action = (name: string, id?: string) =>
  html`data-friend-action="${name}"${id !== undefined && html` data-friend-id="${id}"`}`;

/**
 * Counts the very list whose rows follow, so number and rows cannot disagree.
 */
const heading = (text: string, { length }: readonly Friend[]) =>
  html`<h2>${text} <span class="count">${length}</span></h2>`;

/**
 * Both sections stay when their list is empty and show a sentence in place of the rows. The notice
 * below follows `salonSynced`, which changes apart from the list; `updated` in `friends.ts`
 * therefore redraws for it too.
 */
const people = ({ friends, incoming }: FriendList) =>
  html`<section>${heading('Demandes reçues', incoming)}${
    incoming.length > 0
      ? friendRows(incoming, 'incoming')
      : html`<p class="muted">Aucune demande en attente.</p>`
  }</section>
<section>${heading('Mes amis', friends)}${
    friends.length > 0
      ? friendRows(friends, 'friends')
      : html`<p><b>Votre première amitié commence par un code.</b></p><p class="muted">Vous pouvez aussi ajouter un joueur depuis le salon ou une partie.</p>`
  }<p class="notice">${icon('home')}${
    state.online.salonSynced
      ? 'Votre salon est partagé avec vos amis acceptés.'
      : 'Votre salon sera partagé dès sa synchronisation.'
  }</p></section>`;

/**
 * The copy button carries no code: its handler takes it from the list in the state.
 */
const ownCode = ({ me }: FriendList) =>
  html`<section class="friend-code"><p><small>Mon code ami</small><b>${me.friendCode}</b></p>${iconButton(
    'Copier mon code ami',
    'copy',
    action('copy'),
  )}</section>`;

/**
 * Gives false when nothing was sent, so no empty fold is drawn. Two requests give the title
 * "Demandes envoyées · 2".
 */
const sent = ({ outgoing }: FriendList) =>
  outgoing.length > 0 &&
  disclosure(
    'friends-outgoing',
    `Demandes envoyées · ${outgoing.length}`,
    undefined,
    friendRows(outgoing, 'outgoing'),
  );

function absent(isLoading: boolean): Markup {
  // Comes before the question of the account, so that nobody is told of a failure while an answer
  // is still on its way.
  if (isLoading) return emptyState('Un instant…', 'Chargement de vos amis…');
  return isSignedIn()
    ? emptyState(
        'Retrouvez vos amis',
        'Votre liste n’a pas pu être chargée. Réessayez.',
        html`<button type="button" class="btn" ${action('refresh')}>Réessayer</button>`,
      )
    : emptyState(
        'Retrouvez vos amis',
        'Connectez-vous pour retrouver vos amis.',
        html`<button type="button" class="btn primary" data-account-mode="login">Se connecter</button>`,
      );
}

/**
 * The `status` role lets screen readers announce the change from waiting to a result. `way` is the
 * button that leads on; the waiting state has none.
 */
const emptyState = (title: string, text: string, way?: Markup) =>
  html`<section class="empty-state" role="status">${icon('users')}<h2>${title}</h2><p class="muted">${text}</p>${way}</section>`;

/**
 * `WAYS` is declared further down, which works because rows are built only when the page is drawn,
 * after the module has loaded.
 */
const friendRows = (list: readonly Friend[], kind: Kind) =>
  html`<ul class="rows">${list.map(
    (friend) =>
      html`<li class="friend-row">${nameCard(friend)}<b>${friend.name}</b><span class="friend-ways">${WAYS[kind](friend)}</span></li>`,
  )}</ul>`;

/**
 * The visible text is the same in each row, so the label adds the name: "Visiter Léo" tells a
 * screen reader whose button it is.
 */
const answer = (face: string, text: string, symbol: string, name: string, friend: Friend) =>
  html`<button type="button" class="btn ${face}" ${action(name, friend.id)} aria-label="${text} ${friend.name}">${icon(symbol)}${text}</button>`;

const WAYS: Record<Kind, (friend: Friend) => Markup> = {
  // `remove` only opens the question in `friends.ts`; the friendship ends after the confirmation
  // there.
  friends: (friend) =>
    html`${answer('link', 'Visiter', 'home', 'visit', friend)}${iconButton(`Retirer ${friend.name} de mes amis`, 'close', action('remove', friend.id))}`,
  incoming: (friend) =>
    html`${answer('', 'Accepter', 'check', 'accept', friend)}${iconButton(`Refuser la demande de ${friend.name}`, 'close', action('decline', friend.id))}`,
  // Taking back one's own request uses `decline`, the same action as refusing somebody else's. The
  // server gets only the action and the id, not which of the two was meant.
  outgoing: ({ id, name }) =>
    html`<span class="muted">Envoyée</span>${iconButton(`Annuler la demande à ${name}`, 'close', action('decline', id))}`,
};
