import type { GameRules } from '../../../shared/game';
import { MOST_PLACES } from '../../../shared/limits';
import type { Member, Room } from '../../../shared/protocol/room';
import { hub } from '../../core/hub';
import { codeForNewcomers } from '../../core/invitations';
import { currentIdentity } from '../../core/server';
import { state } from '../../core/state';
import { button, fact, header, html, icon, listRow, type Markup, pill } from '../../kit';
import { memberRow } from '../../people/member-row';
import { participantActions } from '../../people/participant-actions';
import { conversationButton } from '../../table/conversation-button';
import { tableLobby } from '../../table/lobby';
import { roomAdmissionControls } from './admissions-view';
import { roomDecorPanel } from './decor';
import { privateRoomHostFields } from './private-room';
import { sessionRecovery } from './recovery';
import './lobby.css';

const CONNECTION: Record<string, string> = { connected: 'Connecté', reconnecting: 'Reconnexion…' };

/** The room that the player is in, or the search for it after an interruption. */
export function online(): Markup | undefined {
  const { recoveringActive, room } = state;
  if (recoveringActive) return sessionRecovery();
  return room && (room.game ? tableLobby(room) : waitingRoom(room));
}

function waitingRoom(room: Room): Markup {
  const isHost = room.hostId === currentIdentity();
  return html`<div class="waiting-room stack">${header(
    room.name || 'Votre table privée',
    'Les mains restent privées pendant le jeu. Après Zobra, vous pouvez choisir une main à observer.',
    html`<div class="cluster">${conversationButton()}${button('Quitter le salon', 'leave-room', { icon: 'logOut' })}</div>`,
  )}${
    hub.isReady('friends') &&
    html`<div class="rows">${listRow('Mes amis et leurs salons', html`data-route="friends"`, { icon: 'users' })}</div>`
  }
<div class="screen-grid"><section class="panel stitched stack">${invitation(room)}<hr>${people(room)}${state.profile.name === 'Joueur' && nameless()}${
    isHost
      ? hostActions(room)
      : html`<p class="notice">L’hôte lancera la partie quand tout le monde sera prêt.</p>`
  }</section>
<aside class="panel stack" aria-label="Configuration du salon">${roomAdmissionControls(room, isHost)}${privateRoomHostFields(room, isHost)}${roomDecorPanel()}${ruleSummary(room)}</aside></div></div>`;
}

function invitation(room: Room): Markup {
  const { connection } = state;
  return html`<div class="room-invitation"><h2>Invitez vos amis</h2><p class="room-code">${codeForNewcomers(room)}</p><div class="cluster">${button(
    'Copier le code',
    'copy-code',
    { icon: 'copy' },
  )}<span class="connection">${dot(connection === 'connected')}${CONNECTION[connection] ?? 'Connexion…'}</span></div></div>`;
}

const dot = (isLit: boolean) => html`<i class="${isLit ? 'dot' : 'dot dimmed'}"></i>`;

const people = ({ members, capacity, hostId }: Room) =>
  html`<div class="lobby-heading"><h2>Joueurs à la table</h2>${pill(`${members.length} / ${capacity ?? MOST_PLACES}`)}</div>
<ul class="rows">${members.map((member) => memberRow(member, member.id === hostId && ' · hôte', presence(member), html`${participantActions(member)}${dot(member.connected)}`))}</ul>`;

/** Everybody begins with the same name, and two of them can't be told apart at the table. */
const nameless = () =>
  html`<div><p class="muted">Vos amis vous voient sous le nom « Joueur ».</p><button type="button" class="btn link" data-route="profile">${icon('edit')}Choisir mon pseudo</button></div>`;

function presence({ bot, connected }: Member): string {
  if (bot) return 'Robot';
  return connected ? 'Connecté' : 'En attente de connexion';
}

/** The shell also holds the start back as long as the bank would be empty. */
const hostActions = ({ members, capacity }: Room) =>
  html`<div class="cluster">${button('Ajouter un robot', 'add-bot', {
    icon: 'cpu',
    disabled: members.length >= (capacity ?? MOST_PLACES),
  })}${button('Lancer la partie', 'start-room', {
    class: 'primary',
    icon: 'play',
    disabled: members.length < 2 || state.connection !== 'connected',
  })}</div>${members.length < 2 && html`<p class="notice">Il faut au moins deux joueurs : invitez un ami ou ajoutez un robot.</p>`}`;

const DEFENCES: readonly [name: string, rule: keyof GameRules, on: string, off: string][] = [
  ['Valet', 'jackBlocksJoker', 'activé', 'désactivé'],
  ['roi', 'kingTransfers', 'activé', 'désactivé'],
  ['reine', 'queenTargets', 'activée', 'désactivée'],
];

function ruleSummary({ rules, deckCount }: Room): Markup {
  const defences = DEFENCES.map(([name, rule, on, off]) => `${name} ${rules[rule] ? on : off}`);
  return html`<h2>Règles du salon</h2>${fact(
    'layers',
    `${rules.cardsPerPlayer} cartes par joueur`,
    `${deckCount} paquet(s) · 7 : +${rules.sevenPenalty} · joker : +${rules.jokerPenalty}`,
  )}${fact('shield', 'Défenses', defences.join(' · '))}<p class="muted">Après Zobra, les joueurs ayant vidé leur main peuvent observer les cartes d’un joueur choisi. Les règles sont figées au lancement.</p>`;
}
