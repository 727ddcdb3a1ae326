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

/** Says whether the text that was sent in vain has arrived all the same; the field lets go of it then. */
let hasArrived = () => false;

/**
 * Looks for messages that the player has not met yet. A record of the room may bring them as well as a message
 * of their own, and after a lost connection it is the only one that does.
 */
export function hearMessages(): void {
  if (hasArrived()) clearField();
  const foreign = newMessages().filter(({ authorId }) => authorId !== currentIdentity());
  if (!foreign.length) return;
  gameSound('message');
  if (talk.isOpen) return;
  talk.unread += foreign.length;
  for (const { author, kind, text } of foreign)
    sayAloud(kind === 'voice' ? `Message vocal de ${author}.` : `${author} : ${text}`);
}

/** Waits for a message of the player's own with the text that stands in the field now. */
function arrival(known: ReadonlySet<string>): () => boolean {
  const { code } = state.online.room!;
  const text = talk.draft;
  const isIt = (message: ChatMessage) =>
    message.authorId === currentIdentity() && message.text === cleanText(text) && !known.has(message.id);
  return () =>
    talk.draft === text && state.online.room?.code === code && !!state.online.room.messages?.some(isIt);
}

export async function sendMessage(): Promise<void> {
  const text = talk.draft.trim();
  const { room } = state.online;
  if (!room || talk.isSending || !text) return;
  if (!policy().text) throw new Error('L’hôte a désactivé les messages écrits.');
  talk.isSending = true;
  const known = new Set(room.messages?.map(({ id }) => id));
  const isSaid = arrival(known);
  showConversation();
  try {
    // Who reads it already says the same thing twice.
    const message = await apiOnce(`/v1/rooms/${room.code}/chat`, { text }, ({ id }) => known.has(id));
    if (state.online.room?.code !== room.code) return;
    hearOfRoom({ type: 'chat', message });
    hearMessages();
    // What was typed meanwhile is the next message.
    if (talk.draft.trim() === text) clearField();
  } catch (error) {
    if (codeOf(error) !== 'unheard') throw error;
    hasArrived = isSaid;
    if (!hasArrived()) throw error;
    clearField();
  } finally {
    talk.isSending = false;
    showConversation();
  }
}

function clearField(): void {
  hasArrived = () => false;
  talk.draft = '';
  const field = panelPart<HTMLTextAreaElement>('textarea');
  if (field) field.value = '';
}
