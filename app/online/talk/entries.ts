/*
 * Turns chat messages into markup for the conversation's log. messageEntry builds the article:
 * others' messages get a portrait, the player's own get the class own instead, and the body is
 * either the text or, for a voice message, the button that recorded draws.
 */
import type { ChatMessage } from '../../../shared/protocol/room';
import { currentIdentity } from '../../core/server';
import { state } from '../../core/state';
import { html, icon, type Markup } from '../../kit';
import { participantAvatar } from '../../people/participants';

export const EMPTY_LOG = html`<p class="muted">La table est calme. Envoyez le premier message.</p>`;

/**
 * Rounds to whole seconds and never goes below zero: 1499 gives 1, 1500 gives 2, -20 gives 0.
 */
export const secondsOf = (ms: number): number => Math.max(0, Math.round(ms / 1000));

const timeOf = (moment: number) =>
  new Date(moment).toLocaleTimeString('fr-FR', { hour: '2-digit', minute: '2-digit' });

/** Who has left the room is remembered by the name alone. */
function portrait(id: string, name: string): Markup {
  const member = state.online.room?.members.find((person) => person.id === id);
  return participantAvatar(member ?? { id, name }, currentIdentity());
}

/**
 * The empty data-audio element must directly follow the button, because playMessage takes the
 * button's next sibling as the place for its player. A message without a duration shows 0 s.
 */
const recorded = ({ id, author, durationMs = 0 }: ChatMessage): Markup =>
  html`<button type="button" class="recorded" data-social="play-message" data-message-id="${id}" aria-label="Écouter le message vocal de ${author}"><span>${icon('play')}</span><progress max="1" value="0" aria-label="Progression du message vocal"></progress><b>${secondsOf(durationMs)} s</b></button><div data-audio hidden></div>`;

export function messageEntry(message: ChatMessage): Markup {
  const { id, kind, authorId, author, createdAt, text } = message;
  const isOwn = authorId === currentIdentity();
  return html`<article class="message ${kind}${isOwn && ' own'}" data-message="${id}">${
    !isOwn && portrait(authorId, author)
  }<div><header><b>${author}</b><time datetime="${new Date(createdAt).toISOString()}">${timeOf(createdAt)}</time></header>${
    kind === 'voice' ? recorded(message) : html`<p>${text}</p>`
  }</div></article>`;
}
