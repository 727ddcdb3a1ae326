import { MOST_PLACES } from '../../../shared/limits';
import type { Member, Room } from '../../../shared/protocol/room';
import { currentIdentity } from '../../core/server';
import { button, html, icon, type Markup, pill } from '../../kit';
import { participantActions, participantNameButton } from '../../people/participant-actions';
import { participantAvatar } from '../../people/participants';
import './member-cards.css';

export const seats = ({ capacity }: Room): number => capacity ?? MOST_PLACES;

/** Everybody in the room as a card on the felt; the host fills a free place with a robot. */
export function memberCards(room: Room, isHost: boolean): Markup {
  const { members } = room;
  const isFull = members.length >= seats(room);
  return html`<div class="felt-heading"><h2>Joueurs à la table</h2>${pill(`${members.length} / ${seats(room)}`)}</div>
<ul class="member-cards">${members.map((member) => memberCard(member, room, presence(member)))}${isHost && !isFull && robotPlace()}</ul>${isHost && isFull && button('Ajouter un robot', 'add-bot', { icon: 'cpu', disabled: true })}`;
}

export const robotPlace = (): Markup =>
  html`<li><button type="button" class="free-place" data-action="add-bot">${icon('cpu')}Ajouter un robot</button></li>`;

/** Names of more letters have two small lines on a small card. */
const SHORT_NAME = 8;

/** `standing` says how things are with the member, `more` whatever a room of strangers adds. */
export function memberCard(member: Member, { hostId }: Room, standing: string, more?: Markup): Markup {
  const me = currentIdentity();
  const { id, name, connected } = member;
  return html`<li class="${id === me ? 'member-card own' : 'member-card'}"><div class="member-paper">${id === hostId && html`<em>hôte</em>`}${participantAvatar(member, me)}<span class="name-plate${name.length > SHORT_NAME && ' long'}">${participantNameButton(member)}</span></div><small><i class="${connected ? 'dot' : 'dot dimmed'}"></i>${standing}</small>${more}${participantActions(member)}</li>`;
}

function presence({ bot, connected }: Member): string {
  if (bot) return 'Robot';
  return connected ? 'Connecté' : 'En attente de connexion';
}
