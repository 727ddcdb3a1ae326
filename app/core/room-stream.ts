import { emit, on } from './events';
import { nextTask } from './next-task';
import { persist } from './persist';
import { createRoomConnection, type RoomConnection } from './room-connection';
import { hearOfRoom, installRoom } from './room-record';
import { serverUrl } from './server';
import { state } from './state';
import { toast } from './toast';
import { fetchWatched } from './watched-stream';

let connection: RoomConnection | undefined;

/**
 * The stream opens sessions, and a session that ends closes the stream. The start of the core hands the one to
 * the other here, so that their files need not import each other.
 */
export function createRoomStream(session: () => Promise<unknown>): void {
  connection = createRoomConnection({
    state,
    serverUrl,
    session,
    onRoom: (code, room) => {
      installRoom(room);
      state.lastRoom = code;
      persist();
    },
    onMessage: (message) => {
      hearOfRoom(message);
      // At the table a sentence in passing has to do, and it is said once: what shows the dialog afterwards may still be
      // on its way.
      if ('sentence' in message) toast(message.sentence);
      emit('korvane-social', message);
    },
    onDisconnected: () => emit('korvane-disconnected'),
    request: fetchWatched,
  });
  const { reopen, hurry } = connection;
  on('korvane-unreachable', reopen);
  addEventListener('offline', reopen);
  addEventListener('online', hurry);
  followNetwork(async () => {
    reopen();
    await nextTask();
    hurry();
  });
}

/** What was opened over the former network hangs without a word, while whatever is asked for anew is answered. */
function followNetwork(renew: () => void): void {
  const { connection: network } = navigator as { connection?: EventTarget & { type?: string } };
  let type = network?.type;
  // The browser tells of every change in speed as well.
  network?.addEventListener('change', () => {
    if (network.type === type) return;
    type = network.type;
    renew();
  });
}

/** `onUpdate` is called whenever the connection or the room record changed. */
export const connectRoom = (code: string, onUpdate: () => void): void => connection?.connect(code, onUpdate);
export const disconnectRoom = (): void => connection?.disconnect();
