import { api } from '../../core/api';
import { addRoomMessage } from '../../core/room-record';
import { currentIdentity } from '../../core/server';
import { gameSound } from '../../core/sound';
import { state } from '../../core/state';
import { newMessages, panelPart, policy, talk } from './state';
import { showConversation } from './view';

/**
 * Looks for messages that the player has not met yet. A record of the room may bring them as well as a message
 * of their own, and after a lost connection it is the only one that does.
 */
export function hearMessages(): void {
  const foreign = newMessages().filter(({ authorId }) => authorId !== currentIdentity());
  if (!foreign.length) return;
  gameSound('message');
  if (!talk.isOpen) talk.unread += foreign.length;
}

export async function sendMessage(): Promise<void> {
  const text = talk.draft.trim();
  const { room } = state.online;
  if (!room || talk.isSending || !text) return;
  if (!policy().text) throw new Error('L’hôte a désactivé les messages écrits.');
  talk.isSending = true;
  showConversation();
  try {
    const message = await api(`/v1/rooms/${room.code}/chat`, 'POST', { text });
    if (state.online.room?.code !== room.code) return;
    addRoomMessage(message);
    hearMessages();
    // What was typed meanwhile is the next message.
    if (talk.draft.trim() === text) clearField();
  } finally {
    talk.isSending = false;
    showConversation();
  }
}

function clearField(): void {
  talk.draft = '';
  const field = panelPart<HTMLTextAreaElement>('textarea');
  if (field) field.value = '';
}
