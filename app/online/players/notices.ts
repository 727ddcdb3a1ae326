/*
 * Draws the social part of the notifications page from the shared cache: a header with the unread
 * count, then the list or a sentence that explains why there is none. Each entry puts together who
 * acted, what happened and the buttons that fit, and borrows the invitation pieces for game
 * invitations. The buttons name their action in data attributes; reading and changing happen
 * elsewhere.
 */
import type { SocialNotice } from '../../../shared/protocol/people';
import { html, iconButton, type Markup } from '../../kit';
import { moment, shortMoment } from '../../kit/moment';
import { nameCard } from '../../people/name-card';
import { invitationAnswers, invitationRoom, invitationState, invitationTerms } from './invitations';
import { errorLine, playerAction } from './markup';
import { current, hasSession } from './network';
import './notices.css';

/** What friends and other players have asked or answered; a part of the page of notifications. */
export function socialNotificationsPanel(): Markup {
  const { notices, errors } = current();
  // Without a usable session the count is 0, even if the cache still holds notices.
  const unread = hasSession() ? (notices?.unreadCount ?? 0) : 0;
  // The two error lines differ in origin: the upper one tells of a failed reading of the notices,
  // the lower one of a failed action.
  return html`<section class="social-notices stack"><header><h2>Amis et invitations</h2>${
    unread > 0 && html`<span class="badge">${unread}<span class="visually-hidden"> non lues</span></span>`
  }${iconButton('Actualiser les invitations', 'refresh', playerAction('refresh-notices'))}</header>${errorLine(errors.notices)}${list()}${errorLine(errors.action)}</section>`;
}

const sentence = (text: string) => html`<p class="muted" role="status">${text}</p>`;

function list(): Markup {
  const { notices, loading } = current();
  if (!hasSession()) return sentence('Connectez-vous pour retrouver vos demandes et invitations.');
  // `notices` is undefined until a first reading succeeds, which is not the same as an empty list.
  // A later reading doesn't bring "Chargement…" back, since the old list is still there to show.
  if (!notices) return sentence(loading.notices ? 'Chargement…' : 'Vos demandes apparaîtront ici.');
  if (notices.notifications.length === 0) return sentence('Aucune demande ni invitation pour le moment.');
  return html`<ul class="social-notice-list">${notices.notifications.map(entry)}</ul><p class="muted">Les notifications actives non lues apparaissent en premier.</p>`;
}

function entry(notice: SocialNotice): Markup {
  const { id, actor, active, readAt, createdAt, invitation } = notice;
  // A notice that is no longer active counts as read even without `readAt`, so it gets no button
  // to mark it.
  const isRead = readAt !== undefined || !active;
  return html`<li class="social-notice${isRead && ' read'}">${nameCard(actor)}<header><b>${actor.name}</b>${
    invitation && html`<span>${invitationState(invitation)}</span>`
  }${moment(createdAt, shortMoment)}</header><div class="notice-words">${words(notice)}</div><div class="cluster">${ways(notice)}${
    !isRead &&
    html`<button type="button" class="btn link" data-player-action="read-notice" data-notification="${id}">Marquer comme lue</button>`
  }</div></li>`;
}

function words({ type, active, invitation }: SocialNotice): Markup {
  if (type === 'game-invitation')
    return invitation
      ? html`${invitationRoom(invitation)}${invitationTerms(invitation)}`
      : html`<p>Cette invitation n’est plus disponible.</p>`;
  // Whatever is neither a game invitation nor a friend request is worded as an accepted
  // friendship, so a new type needs its own branch above this line.
  if (type !== 'friend-request') return html`<p>a accepté votre demande d’amitié.</p>`;
  return html`<p>${active ? 'vous a envoyé une demande d’amitié.' : 'Demande d’amitié traitée.'}</p>`;
}

function ways({ type, active, actor, invitation }: SocialNotice): Markup | undefined {
  if (type === 'game-invitation') return invitation && invitationAnswers(invitation);
  // Accepting and refusing make sense for an active friend request alone; a handled one and an
  // accepted friendship lead to the list of friends.
  if (type !== 'friend-request' || !active)
    return html`<button type="button" class="btn link" data-route="friends">Mes amis</button>`;
  return html`<button type="button" class="btn" ${playerAction('friend-accept', actor.id)}>Accepter</button><button type="button" class="btn" ${playerAction('friend-decline', actor.id)}>Refuser</button>`;
}
