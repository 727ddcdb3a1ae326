/*
 * Draws the waiting room of a room that carries `discovery`, as markup computed afresh from the
 * `Room` it is given. `strangersLobby` works out whether the player is the host and hands that on
 * to the parts that differ for a host. The head count, the member cards, the buttons and the
 * settings all read the same room, while the buttons also depend on `state.online.connection`.
 * Nothing here acts on a click: the markup only names actions, and `ready` and `another` are keys
 * of `SEARCH_ACTIONS` in the search module.
 */
import type { Member, Room } from '../../../shared/protocol/room';
import { currentIdentity } from '../../core/server';
import { state } from '../../core/state';
import { button, header, html, icon, type Markup, pill } from '../../kit';
import { disclosure } from '../../kit/disclosure';
import { conversationButton } from '../../table/conversation-button';
import { roomAdmissionControls } from '../room/admissions-view';
import { discoveryRoomHostFields } from '../room/capacity-form';
import { roomDecorPanel } from '../room/decor';
import { hindrance } from '../room/hindrance';
import { hostControls } from '../room/host-controls';
import { memberCard, robotPlace } from '../room/member-cards';
import { ownName } from '../room/own-name';
import { discoveryRules } from './rules-summary';
import '../room/lobby.css';
import './strangers.css';

/** The waiting room of players who have found each other. */
export function strangersLobby(room: Room): Markup {
  const { members, hostId } = room;
  // The room must have `discovery`: without it this destructuring throws, and the helpers below
  // rely on the same condition.
  const { kind, name, capacity, voice } = room.discovery!;
  const isHost = hostId === currentIdentity();
  const isMatch = kind === 'match';
  const found = members.length < capacity ? 'Recherche de joueurs' : 'Votre groupe est complet';
  return html`<div class="waiting-room private strangers">${header(
    isMatch ? found : name,
    html`${isMatch ? 'Recherche rapide' : 'Salon public'} · ${members.length} / ${capacity} places · ${voice === 'off' ? 'sans vocal' : 'vocal facultatif'}`,
    html`<div class="cluster">${conversationButton()}${button('Quitter le salon', 'leave-room', { icon: 'logOut' })}</div>`,
  )}
<div class="lobby-table"><section class="lobby-scene">${gathering(room)}<div class="lobby-felt">${people(room, isHost)}</div></section>
<div class="lobby-start">${ownName(room, isHost)}${ways(room, isHost)}</div></div>
<p class="muted">Vérifiez les règles et le salon avant de confirmer. Un changement de configuration demande une nouvelle confirmation.</p>${
    isMatch &&
    html`<div class="cluster"><button type="button" class="btn" data-discovery-action="another">${icon('compass')}Chercher un autre salon</button></div>`
  }
<aside class="lobby-settings" aria-label="Configuration du salon">${settings(room, isHost)}</aside></div>`;
}

/** How many have come, and the code for friends who should join them. */
function gathering({ members, discovery, invitesOpen }: Room): Markup {
  const { kind, capacity } = discovery!;
  // With 2 members and a capacity of 4, `missing` is 2 and the plate reads "2 / 4", waiting for 2
  // "participants compatibles". With 1 missing the plural ending drops out, and with 0 the
  // sentence shrinks to "joueurs".
  const missing = capacity - members.length;
  const s = missing > 1 ? 's' : '';
  return html`<div class="room-invitation"><div class="code-plate" role="status"><p class="room-code">${members.length} / ${capacity}</p><p>${
    kind === 'match' && missing > 0
      ? html`joueurs · en attente de ${missing} participant${s} compatible${s}.`
      : 'joueurs'
  }</p></div>${
    (invitesOpen || discovery!.invitesOpen) &&
    html`<div class="cluster">${button('Copier le code du salon', 'copy-code', { icon: 'copy' })}${button('Lien et QR code', 'invite-friends', { icon: 'users' })}</div>`
  }</div>`;
}

/**
 * Draws one card for each member under a count of those who are ready. The empty place for a robot
 * is offered only to the host of a public room that still has space; a match doesn't get one.
 */
function people(room: Room, isHost: boolean): Markup {
  const { members, discovery } = room;
  const { ready, capacity, kind } = discovery!;
  // Robots are left out of the total because they needn't confirm. Two people and one robot, with
  // one id in `ready`, give "1 / 2 prêts".
  const humans = members.filter(({ bot }) => !bot).length;
  const card = (member: Member) => {
    const isReady = member.bot || ready.includes(member.id);
    return memberCard(
      member,
      room,
      standing(member, room),
      isReady ? pill('Prêt', 'good') : pill('En préparation'),
    );
  };
  return html`<div class="felt-heading"><h2>Autour de la table</h2>${pill(`${ready.length} / ${humans} prêts`)}</div><ul class="member-cards with-standing">${members.map(card)}${
    isHost && kind === 'public' && members.length < capacity && robotPlace()
  }</ul>`;
}

/**
 * The order of the tests decides the label: the host is called "Hôte" even while disconnected, and
 * a robot is named as such before its connection is looked at.
 */
function standing({ id, bot, connected }: Member, { hostId }: Room): string {
  if (id === hostId) return 'Hôte';
  if (bot) return 'Robot';
  return connected ? 'Connecté' : 'Connexion…';
}

/**
 * Builds the ready button for everybody and the launch button for the host. The launch needs a
 * full group if it is a match, no obstacle, everybody ready and a live connection. In a match for
 * 3, two members who are both ready still can't start, and their ready buttons are disabled too.
 */
function ways(room: Room, isHost: boolean): Markup {
  const { members, discovery } = room;
  const { kind, capacity, ready } = discovery!;
  const isConnected = state.online.connection === 'connected';
  // Only a match has to fill its capacity exactly; a public room may start with fewer people.
  const isIncomplete = kind === 'match' && members.length !== capacity;
  const isReady = ready.includes(currentIdentity());
  // A robot counts as ready whether or not its id is in the list, otherwise it would block the
  // launch for good.
  const isEverybodyReady = members.every(({ id, bot }) => bot || ready.includes(id));
  // Asked only for a host whose group is complete, so that nobody reads about an obstacle while
  // players are still missing. The result does two jobs: it is drawn above the buttons and it
  // keeps `canStart` false.
  const obstacle = isHost && !isIncomplete && hindrance(room);
  const canStart = !obstacle && !isIncomplete && isEverybodyReady && isConnected;
  // One gold button: the next thing to do.
  return html`${!isHost && html`<p class="notice">L’hôte lancera la partie lorsque tout le monde sera prêt.</p>`}${obstacle}<div class="lobby-ways"><button type="button" class="${isReady ? 'btn' : 'btn primary'}" data-discovery-action="ready" aria-pressed="${String(isReady)}"${
    (!isConnected || isIncomplete) && html` disabled`
  }>${isReady ? html`${icon('check')}Je ne suis plus prêt` : html`${icon('users')}Je suis prêt`}</button>${
    isHost &&
    button('Lancer la partie', 'start-room', {
      class: isReady ? 'primary' : '',
      icon: 'play',
      disabled: !canStart,
    })
  }</div>`;
}

function settings(room: Room, isHost: boolean): Markup {
  const { rules, deckCount } = room;
  const entries = roomAdmissionControls(room, isHost);
  // When there are no admission controls to show, the whole "Entrées du salon" section is left out
  // instead of opening on nothing.
  return html`${entries && disclosure('lobby-entries', 'Configurer le salon', 'Entrées du salon', entries)}${disclosure(
    'lobby-rules',
    'Règles et configuration',
    `${rules.cardsPerPlayer} cartes · ${deckCount} paquet(s)`,
    html`${discoveryRoomHostFields(room, isHost)}${discoveryRules(rules, deckCount)}${hostControls(room)}`,
  )}${roomDecorPanel()}`;
}
