/*
 * Draws a friends page as pure markup: it starts no loading and handles no taps. The list, the
 * error and the sharing flag are read from the state at each call, while the loading flag and the
 * search panel come from the caller. A list goes to `people`, which splits it into friends,
 * requests received and requests sent; without one, `absent` explains why and offers a way on. The
 * rows share one builder, and `WAYS` supplies the buttons that fit each kind.
 */
import type { Friend, FriendList } from '../../../shared/protocol/friends';
import { accountSession } from '../../core/account-session';
import { state } from '../../core/state';
import { header, html, icon, iconButton, type Markup, nothing } from '../../kit';
import { disclosure } from '../../kit/disclosure';
import './template.css';

/**
 * Used as the key into `WAYS`, so a new kind does not compile until its buttons exist.
 */
type Kind = 'friends' | 'incoming' | 'outgoing';

/** The friends screen; `search` is the panel that finds other players. */
export const navigationFriends = (isLoading: boolean, search: Markup = nothing): Markup =>
  html`<div class="friends stack">${header(
    'Mes amis',
    'Retrouvez vos joueurs et visitez leurs salons.',
    iconButton('Actualiser mes amis', 'refresh', action('refresh')),
  )}${state.friendError && html`<p class="notice error" role="status">${state.friendError}</p>`}${search}${
    state.friendsData ? people(state.friendsData) : absent(isLoading)
  }</div>`;

/**
 * Returns attributes, not an element, and so belongs inside an opening tag. With ("visit", "a") it
 * gives both attributes; with "copy" alone the id is left out.
 */
const action = (name: string, id?: string) =>
  html`data-friend-action="${name}"${id !== undefined && html` data-friend-id="${id}"`}`;

/**
 * Friends and requests received keep their headings at zero and show a sentence instead of rows.
 * Requests sent appear only from one upwards, folded away with their number in the title.
 */
const people = ({ me, friends, incoming, outgoing }: FriendList) =>
  html`<section class="friend-code"><small>Mon code ami</small><b>${me.friendCode}</b>${iconButton(
    'Copier mon code ami',
    'copy',
    action('copy'),
  )}</section>
<div class="screen-grid"><section class="stack"><h2>Mes amis ${friends.length}</h2>${
    friends.length
      ? friendRows(friends, 'friends')
      : html`<div><b>Votre première amitié commence par un code.</b><p class="muted">Vous pouvez aussi ajouter un joueur depuis le salon ou une partie.</p></div>`
  }<p class="notice">${icon('home')}${
    state.salonSynced
      ? 'Votre salon est partagé avec vos amis acceptés.'
      : 'Votre salon sera partagé dès sa synchronisation.'
  }</p></section>
<section class="stack"><h2>Demandes reçues ${incoming.length}</h2>${
    incoming.length ? friendRows(incoming, 'incoming') : html`<p class="muted">Aucune demande en attente.</p>`
  }${
    outgoing.length > 0 &&
    disclosure(
      'friends-outgoing',
      `Demandes envoyées · ${outgoing.length}`,
      undefined,
      friendRows(outgoing, 'outgoing'),
    )
  }<button type="button" class="btn link" data-route="online">${icon('users')}Rejoindre un salon${icon('arrow')}</button></section></div>`;

/**
 * Three outcomes: waiting, a second try for a live account, or the way to sign in.
 */
function absent(isLoading: boolean): Markup {
  const account = accountSession();
  // An account whose session has ended counts as signed out: `{ expired: true }` leads to the
  // login button, an account without that mark to "Réessayer", and no account at all to the login
  // button again.
  const isSignedIn = account && !account.expired;
  // Loading wins over both other cases, as the outcome is still open.
  if (isLoading) return emptyState('Un instant…', 'Chargement de vos amis…');
  return isSignedIn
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
 * Shared by all the cases without a list, so they look alike and are announced alike through the
 * `status` role.
 */
const emptyState = (title: string, text: string, way?: Markup) =>
  html`<section class="empty-state" role="status">${icon('users')}<h2>${title}</h2><p class="muted">${text}</p>${way}</section>`;

/**
 * The monogram is hidden from screen readers because the full name follows. "léo" gives "L", and
 * an empty name gives "?".
 */
const friendRows = (list: readonly Friend[], kind: Kind) =>
  html`<ul class="rows">${list.map(
    (friend) =>
      html`<li class="friend-row"><span class="monogram" aria-hidden="true">${monogram(friend.name)}</span><b>${friend.name}</b>${WAYS[kind](friend)}</li>`,
  )}</ul>`;

/** A whole character, also when it is an emoji. */
const monogram = (name: string) => ([...name][0] ?? '?').toUpperCase();

/**
 * Takes the bare id instead of the friend, and sets the button's words beside the icon. `name` is
 * the action here, not a person's name.
 */
const answer = (text: string, symbol: string, name: string, id: string) =>
  html`<button type="button" class="btn small" ${action(name, id)}>${icon(symbol)}${text}</button>`;

/**
 * Read only while rows are drawn, so it may stand below the functions that use it.
 */
const WAYS: Record<Kind, (friend: Friend) => Markup> = {
  friends: ({ id, name }) =>
    html`${answer('Visiter', 'home', 'visit', id)}${iconButton(`Retirer ${name} de mes amis`, 'close', action('remove', id))}`,
  // Accepting has a button with words, refusing an icon whose label names the person.
  incoming: ({ id, name }) =>
    html`${answer('Accepter', 'check', 'accept', id)}${iconButton(`Refuser la demande de ${name}`, 'close', action('decline', id))}`,
  // Sends `decline` as well: the same action withdraws a request of one's own and refuses one
  // received.
  outgoing: ({ id, name }) =>
    html`<span class="muted">Envoyée</span>${iconButton(`Annuler la demande à ${name}`, 'close', action('decline', id))}`,
};
