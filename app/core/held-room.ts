import type { ChatMessage, Room, SocialMessage } from '../../shared/protocol/room';
import type { VoiceParticipant } from '../../shared/protocol/talk';

const MOST_MESSAGES = 60;

/** Something of the record that was told alone. */
interface Detail {
  name: string;
  serverTime: number;
  put(room: Room): void;
}

/** What a page knows of its room: a record, and what has been told since that record was made. */
export interface HeldRoom {
  room?: Room;
  since?: Detail[];
}

/**
 * Answers and the stream travel apart, so a record may arrive after a newer one of the same room; it is then ignored,
 * and the answer is false. A detail that was told alone stays as long as it is newer than the record, and makes nothing
 * else in it look newer than it is.
 */
export function takeRecord(held: HeldRoom, room: Room): boolean {
  const isSameRoom = held.room?.code === room.code;
  if (isSameRoom && room.serverTime < held.room!.serverTime) return false;
  held.since = isSameRoom ? held.since?.filter(({ serverTime }) => serverTime > room.serverTime) : undefined;
  held.room = room;
  for (const { put } of held.since ?? []) put(room);
  return true;
}

/** Takes what a message tells of the room's record, if it tells anything of that. */
export function takeMessage(held: HeldRoom, message: SocialMessage): void {
  const { room, since = [] } = held;
  const detail = room && detailIn(message, room);
  if (!detail || detail.serverTime < room.serverTime) return;
  const former = since.find(({ name }) => name === detail.name);
  if (former && detail.serverTime < former.serverTime) return;
  held.since = [...since.filter((one) => one !== former), detail];
  detail.put(room);
}

function detailIn(message: SocialMessage, { serverTime: now }: Room): Detail | undefined {
  switch (message.type) {
    case 'chat': {
      const { id, createdAt } = message.message;
      return { name: id, serverTime: createdAt, put: (room) => addMessage(room, message.message) };
    }
    case 'voice-presence': {
      const { type, participants, serverTime } = message;
      return { name: type, serverTime, put: (room) => acceptParticipants(room, participants) };
    }
    case 'conversation-policy': {
      // Former servers don't say when.
      const { type, hostId, conversation, serverTime = now } = message;
      return { name: type, serverTime, put: (room) => void Object.assign(room, { hostId, conversation }) };
    }
  }
}

/** Who takes part in the room's live voice from now on. */
export function acceptParticipants(room: Room, participants: VoiceParticipant[]): void {
  room.voice = { allowed: true, ...room.voice, participants };
}

/** Always a new list: whoever holds the old one can tell that something was said. */
function addMessage(room: Room, message: ChatMessage): void {
  const { messages = [] } = room;
  if (!messages.some(({ id }) => id === message.id))
    room.messages = [...messages, message].slice(-MOST_MESSAGES);
}
