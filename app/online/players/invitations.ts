/*
 * Turns the game invitations in the shared cache into markup. Small pieces give the room, the
 * terms, the state and the answer buttons, and the panel joins them into one card for each pending
 * invitation. The list of notices uses the same pieces, so a change to one shows in both places.
 * Nothing is sent from here: the buttons carry an action name and the invitation's id in their
 * data attributes.
 */
import type { GameInvitation } from '../../../shared/protocol/people';
import { html, icon, type Markup, nothing, pill } from '../../kit';
import { shortMoment } from '../../kit/moment';
import { LISTED, tableAbove } from '../directory/table-above';
import { errorLine } from './markup';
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

/**
 * The type can't vouch for what a server reply holds at run time, hence the fallback for a state
 * that isn't in the table.
 */
export const invitationState = ({ state }: GameInvitation): string => STATES[state] ?? 'Indisponible';

/** Into which room the player is called. */
export const invitationRoom = ({ direction, room }: GameInvitation): Markup =>
  html`<p>${direction === 'incoming' ? 'Vous invite dans' : 'Invitation pour'} <b>${room?.name ?? 'un salon fermé'}</b></p>`;

/** What is played there, and until when the invitation holds. */
export function invitationTerms({ room, state, expiresAt, createdAt }: GameInvitation): Markup {
  const date = state === 'pending' ? `Expire le ${shortMoment(expiresAt)}` : shortMoment(createdAt);
  // Without a room the date stands alone. With 3 members, a capacity of 4, 2 decks and no
  // `cardsPerPlayer`, the line reads "3/4 places · 4 cartes · 2 paquet(s)".
  return html`<small>${
    room &&
    html`${room.members}/${room.capacity} places · ${room.rules.cardsPerPlayer ?? 4} cartes · ${room.deckCount} paquet(s)<br>`
  }${date}</small>`;
}

export function invitationAnswers({ id, direction, state }: GameInvitation): Markup {
  // A settled invitation keeps its text in the notices but loses its buttons.
  if (state !== 'pending') return nothing;
  const answer = (action: string, face: string, text: string, symbol?: string) =>
    html`<button type="button" class="btn ${face}" data-player-action="${action}" data-invitation="${id}">${symbol && icon(symbol)}${text}</button>`;
  return html`<div class="cluster invitation-answers">${
    direction === 'incoming'
      ? html`${answer('invite-decline', '', 'Refuser')}${answer('invite-accept', 'primary', 'Rejoindre', 'play')}`
      : answer('invite-cancel', '', 'Annuler l’invitation')
  }</div>`;
}

function card(invitation: GameInvitation): Markup {
  const { id, direction, sender, target, room } = invitation;
  // The heading names the other side: the sender of an incoming invitation, the target of one's
  // own.
  const { name } = direction === 'incoming' ? sender : target;
  return html`<article class="invitation">${
    room && tableAbove(LISTED, { places: room.capacity, people: room.members, seed: id })
  }<div><header><h3>${name}</h3>${pill(invitationState(invitation), 'warn')}</header>${invitationRoom(invitation)}</div>${invitationTerms(invitation)}${invitationAnswers(invitation)}</article>`;
}

/** The invitations that still wait for an answer. */
export function playerInvitationsPanel(): Markup {
  const { invitations, errors } = current();
  // The cache keeps invitations in whatever state the server sent them, so settled ones are
  // dropped here.
  const pending = invitations.filter(({ state }) => state === 'pending');
  if (!hasSession() || pending.length === 0) return nothing;
  return html`<section class="panel stitched stack invitations"><h2>Invitations de partie</h2>${pending.map(card)}${errorLine(errors.action)}</section>`;
}
