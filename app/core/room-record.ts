import type { RecordOnItsWay, Room, SocialMessage } from '../../shared/protocol/room';
import { takeMessage, takeRecord } from './held-room';
import { state } from './state';
import { clockOffset } from './table-clock';

/** A record that is on its way takes no longer than the answer that speaks of it, unless the stream has broken. */
const PATIENCE = 2000;

/** Called whenever a record has come. */
const watchers = new Set<() => void>();

/** The one way a room record enters the state; false when a newer one stands there. */
export function installRoom(room: Room): boolean {
  if (!takeRecord(state.online, room)) return false;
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

/** What a message of the stream, or an answer like it, tells of the room enters the state here. */
export const hearOfRoom = (message: SocialMessage): void => takeMessage(state.online, message);
