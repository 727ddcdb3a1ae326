import type { Member, Room } from '../../../shared/protocol/room';
import { currentIdentity } from '../../core/server';
import { state } from '../../core/state';
import { button, header, html, icon, type Markup, pill } from '../../kit';
import { disclosure } from '../../kit/disclosure';
import { memberRow } from '../../people/member-row';
import { participantActions } from '../../people/participant-actions';
import { conversationButton } from '../../table/conversation-button';
import { roomAdmissionControls } from '../room/admissions-view';
import { discoveryRoomHostFields } from '../room/capacity-form';
import { roomDecorPanel } from '../room/decor';
import { discoveryRules } from './rules-summary';

/** The waiting room of players who have found each other. */
export function strangersLobby(room: Room): Markup {
  const { members, rules, deckCount, hostId } = room;
  const { kind, name, capacity, voice } = room.discovery!;
  const isHost = hostId === currentIdentity();
  const missing = capacity - members.length;
  const isMatch = kind === 'match';
  const found = missing > 0 ? 'Recherche de joueurs' : 'Votre groupe est complet';
  return html`<div class="waiting-room stack">${header(
    isMatch ? found : name,
    html`${isMatch ? 'Recherche rapide' : 'Salon public'} · ${members.length} / ${capacity} places · ${voice === 'off' ? 'sans vocal' : 'vocal facultatif'}`,
    button('Quitter le salon', 'leave-room', { icon: 'logOut' }),
  )}
<div class="screen-grid"><section class="panel stitched stack">${people(room)}<p class="muted">Vérifiez les règles et le salon avant de confirmer. Un changement de configuration demande une nouvelle confirmation.</p>${
    isMatch && missing > 0 && waitingFor(members.length, capacity)
  }${ways(room, isHost)}</section>
<aside class="panel stack" aria-label="Configuration du salon">${roomAdmissionControls(room, isHost)}${disclosure(
    'lobby-rules',
    'Règles et configuration',
    `${rules.cardsPerPlayer} cartes · ${deckCount} paquet(s)`,
    html`${discoveryRoomHostFields(room, isHost)}${discoveryRules(rules, deckCount)}`,
  )}${roomDecorPanel()}</aside></div></div>`;
}

function people({ members, discovery, hostId }: Room): Markup {
  const { ready } = discovery!;
  const humans = members.filter(({ bot }) => !bot).length;
  const row = (member: Member) => {
    const isReady = member.bot || ready.includes(member.id);
    return memberRow(
      member,
      undefined,
      standing(member, hostId),
      html`${isReady ? pill('Prêt', 'good') : pill('En préparation')}${participantActions(member)}`,
    );
  };
  return html`<div class="lobby-heading"><h2>Autour de la table</h2>${pill(`${ready.length} / ${humans} prêts`)}</div><ul class="rows">${members.map(row)}</ul>`;
}

function standing({ id, bot, connected }: Member, hostId: string): string {
  if (id === hostId) return 'Hôte';
  if (bot) return 'Robot';
  return connected ? 'Connecté' : 'Connexion…';
}

function waitingFor(present: number, capacity: number): Markup {
  const missing = capacity - present;
  const s = missing > 1 ? 's' : '';
  return html`<p class="notice" role="status">${icon('clock')}<span>${present} / ${capacity} joueurs · en attente de ${missing} participant${s} compatible${s}.</span></p>`;
}

/** The shell also holds the start back as long as the bank would be empty. */
function ways({ members, discovery, invitesOpen }: Room, isHost: boolean): Markup {
  const { kind, capacity, ready } = discovery!;
  const isMatch = kind === 'match';
  const isConnected = state.connection === 'connected';
  const isIncomplete = isMatch && members.length !== capacity;
  const isReady = ready.includes(currentIdentity());
  const isEverybodyReady = members.every(({ id, bot }) => bot || ready.includes(id));
  const canStart = members.length > 1 && !isIncomplete && isEverybodyReady && isConnected;
  // One gold button: the next thing to do.
  const readyFace = isReady ? 'btn wide' : 'btn primary wide';
  return html`<button type="button" class="${readyFace}" data-discovery-action="ready" aria-pressed="${String(isReady)}"${
    (!isConnected || isIncomplete) && html` disabled`
  }>${isReady ? html`${icon('check')}Je ne suis plus prêt` : html`${icon('users')}Je suis prêt`}</button>${
    isHost
      ? button('Lancer la partie', 'start-room', {
          class: isReady ? 'primary wide' : 'wide',
          icon: 'play',
          disabled: !canStart,
        })
      : html`<p class="notice">L’hôte lancera la partie lorsque tout le monde sera prêt.</p>`
  }<div class="cluster">${conversationButton()}${
    isMatch &&
    html`<button type="button" class="btn" data-discovery-action="another">Chercher un autre salon</button>`
  }${(invitesOpen || discovery!.invitesOpen) && button('Copier le code du salon', 'copy-code', { icon: 'copy' })}${
    isHost && !isMatch && members.length < capacity && button('Ajouter un robot', 'add-bot', { icon: 'cpu' })
  }</div>`;
}
