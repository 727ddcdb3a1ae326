import type { GameInvitation } from '../../../shared/protocol/people';
import { html, icon, type Markup, nothing, pill } from '../../kit';
import { errorLine } from './markup';
import { dayAndHour } from './moment';
import { current, hasSession } from './network';
import './invitations.css';

const STATES: Record<GameInvitation['state'], string> = {
  pending: 'En attente',
  accepted: 'Acceptée',
  declined: 'Refusée',
  cancelled: 'Annulée',
  expired: 'Expirée',
  unavailable: 'Salon indisponible',
};

export const invitationState = ({ state }: GameInvitation): string => STATES[state] ?? 'Indisponible';

/** Into which room, and until when. */
export function invitationText(invitation: GameInvitation): Markup {
  const { direction, room, state, expiresAt, createdAt } = invitation;
  const date = state === 'pending' ? `Expire le ${dayAndHour(expiresAt)}` : dayAndHour(createdAt);
  return html`<p>${direction === 'incoming' ? 'Vous invite dans' : 'Invitation pour'} <b>${room?.name ?? 'un salon fermé'}</b></p><small>${
    room &&
    html`${room.members}/${room.capacity} places · ${room.rules.cardsPerPlayer ?? 4} cartes · ${room.deckCount} paquet(s)<br>`
  }${date}</small>`;
}

export function invitationAnswers({ id, direction, state }: GameInvitation): Markup {
  if (state !== 'pending') return nothing;
  const answer = (action: string, face: string, text: string, symbol?: string) =>
    html`<button type="button" class="btn ${face}" data-player-action="${action}" data-invitation="${id}">${symbol && icon(symbol)}${text}</button>`;
  return html`<div class="cluster invitation-answers">${
    direction === 'incoming'
      ? html`${answer('invite-decline', '', 'Refuser')}${answer('invite-accept', 'primary', 'Rejoindre', 'play')}`
      : answer('invite-cancel', '', 'Annuler l’invitation')
  }</div>`;
}

const card = (invitation: GameInvitation) => {
  const { direction, sender, target } = invitation;
  return html`<article class="invitation"><header><h3>${(direction === 'incoming' ? sender : target).name}</h3>${pill(invitationState(invitation), 'warn')}</header>${invitationText(invitation)}${invitationAnswers(invitation)}</article>`;
};

/** The invitations that still wait for an answer. */
export function playerInvitationsPanel(): Markup {
  const { invitations, errors } = current();
  const pending = invitations.filter(({ state }) => state === 'pending');
  if (!hasSession() || pending.length === 0) return nothing;
  return html`<section class="panel stitched stack invitations"><h2>Invitations de partie</h2>${pending.map(card)}${errorLine(errors.action)}</section>`;
}
