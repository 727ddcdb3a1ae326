import { cleanText } from '../../../shared/clean-text';
import type { ChatMessage } from '../../../shared/protocol/room';
import { sayAloud } from '../../core/aloud';
import { apiOnce } from '../../core/api';
import { hearOfRoom } from '../../core/room-record';
import { currentIdentity } from '../../core/server';
import { codeOf } from '../../core/server-errors';
import { gameSound } from '../../core/sound';
import { state } from '../../core/state';
import { newMessages, panelPart, policy, talk } from './state';
import { showConversation } from './view';

/** What nobody has answered may have arrived all the same: a test for that, and what lets go of it then. */
const unheard = new Map<() => boolean, () => void>();

/**
 * Looks for messages that the player has not met yet. A record of the room may bring them as well as a message
 * of their own, and after a lost connection it is the only one that does.
 */
export function hearMessages(): void {
  for (const [hasArrived, letGo] of unheard) {
    if (!hasArrived()) continue;
    unheard.delete(hasArrived);
    letGo();
  }
  const foreign = newMessages().filter(({ authorId }) => authorId !== currentIdentity());
  if (!foreign.length) return;
  gameSound('message');
  if (talk.isOpen) return;
  talk.unread += foreign.length;
  for (const { author, kind, text } of foreign)
    sayAloud(kind === 'voice' ? `Message vocal de ${author}.` : `${author} : ${text}`);
}

interface Saying {
  /** Is given the messages that the player has already met. */
  send(known: ReadonlySet<string>): Promise<ChatMessage>;
  /** Whether a new message of the player's own is this one. */
  isIt(message: ChatMessage): boolean;
  letGo(): void;
}

/** Says something in the room, and lets go of it once it stands in the conversation. */
export async function say({ send, isIt, letGo }: Saying): Promise<void> {
  const { room } = state.online;
  if (!room || talk.isSending) return;
  const known = new Set(room.messages?.map(({ id }) => id));
  const isHere = () => state.online.room?.code === room.code;
  const isOwn = (message: ChatMessage) =>
    message.authorId === currentIdentity() && !known.has(message.id) && isIt(message);
  const hasArrived = () => isHere() && !!state.online.room!.messages?.some(isOwn);
  talk.isSending = true;
  showConversation();
  try {
    const message = await send(known);
    if (!isHere()) return;
    hearOfRoom({ type: 'chat', message });
    letGo();
    hearMessages();
  } catch (error) {
    if (codeOf(error) !== 'unheard') throw error;
    if (!hasArrived()) {
      unheard.set(hasArrived, letGo);
      throw error;
    }
    letGo();
  } finally {
    talk.isSending = false;
    showConversation();
  }
}

export async function sendMessage(): Promise<void> {
  const text = talk.draft.trim();
  if (!text) return;
  if (!policy().text) throw new Error('L’hôte a désactivé les messages écrits.');
  await say({
    // Who reads it already says the same thing twice.
    send: (known) =>
      apiOnce(`/v1/rooms/${state.online.room!.code}/chat`, { text }, ({ id }) => known.has(id)),
    isIt: (message) => message.text === cleanText(text),
    // What was typed meanwhile is the next message.
    letGo: () => talk.draft.trim() === text && clearField(),
  });
}

function clearField(): void {
  talk.draft = '';
  const field = panelPart<HTMLTextAreaElement>('textarea');
  if (field) field.value = '';
}
