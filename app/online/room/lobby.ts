/*
 * Draws the online page from the shared state: the recovery view while a recovery runs, otherwise
 * the room, as a waiting room until it has a game record. The waiting room works out once whether
 * the player is host and hands that on to the parts that differ for him. The parts only build
 * markup; their buttons name actions such as 'start-room' and 'leave-room', which are registered
 * elsewhere, and 'start-early', registered here. That action puts a question in front of
 * 'start-room' when a reserved place would be lost.
 */
import type { GameRules } from '../../../shared/game';
import type { Room } from '../../../shared/protocol/room';
import { registerActions } from '../../core/actions';
import { hub } from '../../core/hub';
import { codeForNewcomers } from '../../core/invitations';
import { currentIdentity } from '../../core/server';
import { state } from '../../core/state';
import { button, fact, header, html, listRow, type Markup } from '../../kit';
import { disclosure } from '../../kit/disclosure';
import { conversationButton } from '../../table/conversation-button';
import { entryRequests, policyOf, roomAdmissionControls } from './admissions-view';
import { roomDecorPanel } from './decor';
import { hindrance } from './hindrance';
import { hostControls } from './host-controls';
import { memberCards, seats } from './member-cards';
import { ownName } from './own-name';
import { privateRoomHostFields } from './private-room';
import { sessionRecovery } from './recovery';
import { tableLobby } from './table-lobby';
import './lobby.css';

/**
 * Only these two states have a text of their own; for any other value the invitation falls back to
 * 'Connexion…'.
 */
const CONNECTION: Record<string, string> = { connected: 'Connecté', reconnecting: 'Reconnexion…' };

/** The room that the player is in, or the search for it after an interruption. */
export function online(): Markup | undefined {
  // Recovery is asked about first, so a room that is still in the state is not drawn while it
  // runs. Without a recovery or a room there is nothing to draw.
  const { recoveringActive, room } = state.online;
  if (recoveringActive) return sessionRecovery();
  return room && (room.game ? tableLobby(room) : waitingRoom(room));
}

function waitingRoom(room: Room): Markup {
  const isHost = room.hostId === currentIdentity();
  // The class is for the host alone, since a guest can't answer requests; his page stays the same
  // however many are waiting.
  const isKnocked = isHost && policyOf(room).requests.length > 0;
  return html`<div class="waiting-room private${isKnocked && ' knocked'}">${header(
    room.name || 'Votre table privée',
    'Les mains restent privées pendant le jeu. Après Zobra, vous pouvez choisir une main à observer.',
    html`<div class="cluster">${conversationButton()}${button('Quitter le salon', 'leave-room', { icon: 'logOut' })}</div>`,
  )}
<div class="lobby-table"><section class="lobby-scene">${invitation(room)}<div class="lobby-felt">${memberCards(room, isHost)}</div></section>
${start(room, isHost)}</div>
${entryRequests(room, isHost)}
<aside class="lobby-settings" aria-label="Configuration du salon">${isHost && configuration(room)}${roomDecorPanel()}${rules(room)}</aside><div class="rows">${listRow('Mes amis et leurs salons', html`data-route="friends"`, { icon: 'users' })}</div></div>`;
}

function invitation(room: Room): Markup {
  const { connection } = state.online;
  // Only 'connected' lights the dot. While reconnecting, for instance, the dot is dimmed beside
  // 'Reconnexion…'.
  const isConnected = connection === 'connected';
  return html`<div class="room-invitation"><div class="code-plate"><h2>Invitez vos amis</h2><p class="room-code">${codeForNewcomers(room)}</p><span class="connection"><i class="${isConnected ? 'dot' : 'dot dimmed'}"></i>${CONNECTION[connection] ?? 'Connexion…'}</span></div><div class="cluster">${button(
    'Copier le code',
    'copy-code',
    { icon: 'copy' },
  )}${button('Lien et QR code', 'invite-friends', { icon: 'users' })}</div></div>`;
}

function start(room: Room, isHost: boolean): Markup {
  // A guest gets a notice in place of the button, so the obstacle is worked out for the host
  // alone.
  if (!isHost)
    return html`<div class="lobby-start">${ownName(room, isHost)}<p class="notice">L’hôte lancera la partie quand tout le monde sera prêt.</p></div>`;
  // The same value is shown above the button and disables it, so the host can see why he can't
  // start.
  const obstacle = hindrance(room);
  // This class is used only together with an obstacle. One member gives ' lacks-players'; with two
  // or more, whatever hinders the start counts as ' lacks-cards'.
  const lack = room.members.length < 2 ? ' lacks-players' : ' lacks-cards';
  // A request that was accepted leads to 'start-early', which asks first; with none the button
  // starts the room directly. A lost connection disables it even without an obstacle.
  return html`<div class="lobby-start${obstacle && lack}">${ownName(room, isHost)}${obstacle}${button(
    'Lancer la partie',
    expectedNames(room).length ? 'start-early' : 'start-room',
    {
      class: 'primary big wide',
      icon: 'play',
      disabled: Boolean(obstacle) || state.online.connection !== 'connected',
    },
  )}</div>`;
}

/** Those for whom a place is still kept. */
const expectedNames = (room: Room) =>
  policyOf(room)
    .requests.filter(({ state }) => state === 'accepted')
    .map(({ user }) => user.name);

registerActions({
  'start-early'() {
    // The names are read when the button is pressed, not when it was drawn. The French list format
    // turns three of them into 'A, B et C'.
    const names = new Intl.ListFormat('fr').format(expectedNames(state.online.room!));
    hub.modal(
      'Commencer sans attendre ?',
      html`<p>Vous avez réservé une place pour ${names}. Si la partie commence maintenant, cette place est perdue.</p>${button(
        'Attendre',
        'close-modal',
        { class: 'wide primary' },
      )}${button('Lancer la partie', 'start-room', { class: 'wide', icon: 'play' })}`,
    );
  },
});

/**
 * Drawn for the host only, which is why the admission controls get a fixed true.
 */
const configuration = (room: Room) =>
  disclosure(
    'room-configuration',
    'Configurer le salon',
    `${room.name || 'Votre table privée'} · ${seats(room)} places`,
    html`${privateRoomHostFields(room)}<hr>${roomAdmissionControls(room, true)}`,
  );

/**
 * Each row brings its own pair of words because the French adjective agrees with the card: 'reine'
 * needs 'activée'. The keyof type rejects a rule that GameRules doesn't have.
 */
const DEFENCES: readonly [name: string, rule: keyof GameRules, on: string, off: string][] = [
  ['Valet', 'jackBlocksJoker', 'activé', 'désactivé'],
  ['roi', 'kingTransfers', 'activé', 'désactivé'],
  ['reine', 'queenTargets', 'activée', 'désactivée'],
];

function rules(room: Room): Markup {
  const { rules, deckCount } = room;
  // With jackBlocksJoker on and the other two off, the joined line reads 'Valet activé · roi
  // désactivé · reine désactivée'.
  const defences = DEFENCES.map(([name, rule, on, off]) => `${name} ${rules[rule] ? on : off}`);
  const dealt = `${rules.cardsPerPlayer} cartes par joueur`;
  return disclosure(
    'room-rules',
    'Règles du salon',
    `${dealt} · ${deckCount} paquet(s)`,
    html`${fact(
      'layers',
      dealt,
      `${deckCount} paquet(s) · 7 : +${rules.sevenPenalty} · joker : +${rules.jokerPenalty}`,
    )}${fact('shield', 'Défenses', defences.join(' · '))}<p class="muted">Après Zobra, les joueurs ayant vidé leur main peuvent observer les cartes d’un joueur choisi. Les règles sont figées au lancement.</p>${hostControls(room)}`,
  );
}
