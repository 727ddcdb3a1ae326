import type { ChatMessage, RecordOnItsWay, Room } from '../../shared/protocol/room';
import type { VoiceList } from '../../shared/protocol/talk';
import { state } from './state';
import { clockOffset } from './table-clock';

const MOST_MESSAGES = 60;
/** A record that is on its way takes no longer than the answer that speaks of it, unless the stream has broken. */
const PATIENCE = 2000;

/** Called whenever a record has come. */
const watchers = new Set<() => void>();

/**
 * The one way a room record enters the state. Replies, polls and the stream travel apart, so a record may
 * arrive after a newer one of the same room; it is then ignored, and the answer is false.
 */
export function installRoom(room: Room): boolean {
  const held = state.online.room;
  if (held?.code === room.code && room.serverTime < held.serverTime) return false;
  state.online.room = room;
  // A page out of sight draws the record later, and its turn has gone on meanwhile.
  clockOffset(room);
  for (const look of watchers) look();
  return true;
}

/** Waits until the stream has brought a record, or the player is elsewhere; false when it doesn't come. */
export const arrivalOf = ({ code, serverTime }: RecordOnItsWay): Promise<boolean> =>
  new Promise((resolve) => {
    const end = (hasArrived: boolean) => {
      clearTimeout(timer);
      watchers.delete(look);
      resolve(hasArrived);
    };
    const look = () => {
      const { room } = state.online;
      if (room?.code !== code || room.serverTime >= serverTime) end(true);
    };
    const timer = setTimeout(end, PATIENCE, false);
    watchers.add(look);
    look();
  });

/** The player is in no room any more, and the next start looks for none. */
export function forgetRoom(): void {
  state.online.room = undefined;
  state.activeSession = undefined;
  state.lastRoom = '';
}

/** Always a new list: whoever holds the old one can tell that something was said. */
export function addRoomMessage(message: ChatMessage): void {
  const { room } = state.online;
  const messages = room?.messages ?? [];
  if (!room || messages.some(({ id }) => id === message.id)) return;
  room.messages = [...messages, message].slice(-MOST_MESSAGES);
}

/**
 * A message of the stream. The stream keeps the order of things, so the held record is as new as the message, and
 * a late answer from before it must not take the message away again.
 */
export function hearRoomMessage(message: ChatMessage): void {
  const { room } = state.online;
  if (!room) return;
  addRoomMessage(message);
  room.serverTime = Math.max(room.serverTime, message.createdAt);
}

/** Lists, records and answers travel apart; a list that is older than the held record is known to be over. */
export function acceptParticipants({ participants, serverTime }: VoiceList): void {
  const { room } = state.online;
  if (!room || serverTime < room.serverTime) return;
  room.voice = { allowed: true, ...room.voice, participants };
  room.serverTime = serverTime;
}
