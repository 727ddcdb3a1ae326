import { button, html, type Markup } from '../kit/index';

/** How many messages wait; its text and name are filled in with every drawing. */
export const unreadBadge = html`<span class="badge" role="img" data-chat-unread hidden></span>`;

/** Leads to the conversation and says how much of it is new. */
export const conversationButton = (): Markup =>
  button(html`Conversation${unreadBadge}`, 'chat', { icon: 'chat' });
