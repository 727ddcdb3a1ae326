import { button, html, type Markup } from '../kit/index';

/** Leads to the conversation and says how much of it is new. */
export const conversationButton = (): Markup =>
  button(html`Conversation<span class="badge" data-chat-unread hidden></span>`, 'chat', { icon: 'chat' });
