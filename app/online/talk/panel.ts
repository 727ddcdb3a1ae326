import { LONGEST_MESSAGE } from '../../../shared/limits';
import type { ChatMessage } from '../../../shared/protocol/room';
import { currentIdentity } from '../../core/server';
import { html, icon, iconButton, type Markup } from '../../kit';
import { reactionChoices } from '../../table/reactions/react';
import './conversation.css';

/** The channels that the host opens and closes. */
const CHANNELS = [
  ['text', 'chat', 'Écrit'],
  ['reactions', 'smile', 'Réactions'],
] as const;
export type Channel = (typeof CHANNELS)[number][0];

const control = (action: string) => html`data-social="${action}"`;

/** Drawn once for each room. What changes in it is brought up to date in place, so that nobody loses the line. */
export const conversationPanel = (): Markup =>
  html`<section class="panel conversation" role="dialog" aria-modal="true" aria-labelledby="conversation-title" tabindex="-1">
<header><h2 id="conversation-title">Conversation</h2>${iconButton(
    'Options de la conversation',
    'settings',
    html`${control('options')} aria-expanded="false" aria-controls="conversation-options"`,
  )}${iconButton('Fermer la conversation', 'close', control('close'))}</header>
<div id="conversation-options" hidden><div class="conversation-reactions" role="group" aria-label="Réactions rapides">${reactionChoices()}</div>
<details class="disclosure conversation-settings" open><summary>Réglages du salon${icon('chevron', 'row-end')}</summary><div>${CHANNELS.map(channelButton)}</div></details></div>
<div class="conversation-log" role="log" aria-live="polite" aria-label="Messages du salon" tabindex="0"></div>
<form class="conversation-composer"><section id="chat-emoji-picker" aria-label="Choisir un émoji" hidden></section>
<label><span class="visually-hidden">Votre message</span><textarea rows="1" data-draft maxlength="${LONGEST_MESSAGE}" placeholder="Votre message…"></textarea></label>
<div>${iconButton(
    'Ajouter un émoji',
    'smile',
    html`${control('emojis')} aria-expanded="false" aria-controls="chat-emoji-picker"`,
  )}<small role="status"></small><button type="submit" class="btn primary" aria-label="Envoyer le message écrit">${icon('send')}</button></div></form>
</section>`;

const channelButton = ([channel, symbol, name]: (typeof CHANNELS)[number]) =>
  html`<button type="button" class="choice" ${control('channel')} data-channel="${channel}">${icon(symbol)}<b>${name}</b><small></small></button>`;

export const EMPTY_LOG = html`<p class="muted">La table est calme. Envoyez le premier message.</p>`;

export const messageEntry = ({ id, authorId, author, createdAt, text }: ChatMessage): Markup =>
  html`<article class="message${authorId === currentIdentity() && ' own'}" data-message="${id}"><header><b>${author}</b><time datetime="${new Date(createdAt).toISOString()}">${timeOf(createdAt)}</time></header><p>${text}</p></article>`;

const timeOf = (moment: number) =>
  new Date(moment).toLocaleTimeString('fr-FR', { hour: '2-digit', minute: '2-digit' });
