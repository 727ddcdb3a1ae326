import { normalizeConversation } from '../../../shared/conversation';
import type { ChatMessage, Conversation } from '../../../shared/protocol/room';
import { currentIdentity } from '../../core/server';
import { state } from '../../core/state';

/** What the conversation knows beside the room's record; none of it outlives the page. */
export const talk = {
  /** The room whose conversation this is; empty without one. */
  code: '',
  /** Messages that have already been heard or counted. */
  known: new Set<string>(),
  isOpen: false,
  unread: 0,
  /** The text that is being written. */
  draft: '',
  isSending: false,
  isChanging: false,
};

/** What the host allows. */
export const policy = (): Conversation =>
  normalizeConversation(state.room?.conversation, state.room?.members.map(({ id }) => id) ?? []);

export const isHost = (): boolean => state.room?.hostId === currentIdentity();

export const writtenMessages = (): ChatMessage[] =>
  state.room?.messages?.filter(({ kind }) => kind === 'text') ?? [];

export const panelPart = <E extends HTMLElement>(selector: string): E | null =>
  document.querySelector<E>(`#social-root ${selector}`);
