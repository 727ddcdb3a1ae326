import { fetchInTurn } from '../../shared/protocol/crowd';
import type { Room, SocialMessage, StreamMessage } from '../../shared/protocol/room';
import { KEEPS_PARTS, recordReader } from '../../shared/protocol/room-news';
import type { Session } from '../../shared/protocol/session';
import { nextTask } from './next-task';
import { pageId } from './page-id';

export type ConnectionState = 'disconnected' | 'connecting' | 'reconnecting' | 'connected';

export interface RoomConnectionOptions<Timer = unknown> {
  state: { auths: Record<string, Session>; online: { connection: ConnectionState } };
  serverUrl(): string;
  /** Opens or renews the session of the current server and leaves it in the state. */
  session(): Promise<unknown>;
  onRoom(code: string, room: Room): void;
  onMessage(message: SocialMessage): void;
  /** The stream is lost and will be opened again. */
  onDisconnected(): void;
  request?: (address: string, options: RequestInit) => Promise<Response>;
  setTimer?: (callback: () => void, delay: number) => Timer;
  clearTimer?: (timer: Timer) => void;
}

export interface RoomConnection {
  connect(code: string, onUpdate: () => void): void;
  disconnect(): void;
  /** Something tells that the network is gone: the open stream is given up for a new one. */
  reopen(): void;
  /** The network is back: what waits for its next try has it now. */
  hurry(): void;
}

const LONGEST_PAUSE = 8000;
/** A session that ends within this time is renewed before it opens a stream. */
const SESSION_MARGIN = 60_000;
/** The server asks whether the page is still there. */
const KEEP_ALIVE = /^: alive (\w+)$/;
const FRAME_END = /\r?\n\r?\n/;

/** The text that one server-sent event carries; empty for comments, which only keep the stream open. */
function frameData(frame: string): string {
  return frame
    .split(/\r?\n/)
    .filter((line) => line.startsWith('data:'))
    .map((line) => line.slice('data:'.length).replace(/^ /, ''))
    .join('\n');
}

/**
 * Holds at most one event stream, and opens it again for as long as the player stays in the room. Any wait may
 * outlast what it was started for (the room, the server, the player's session), so everything that follows one
 * asks first whether it still counts.
 */
export function createRoomConnection({
  state,
  serverUrl,
  session,
  onRoom,
  onMessage,
  onDisconnected,
  request = (address, options) => fetch(address, options),
  setTimer = (callback, delay) => setTimeout(callback, delay),
  clearTimer = (timer) => clearTimeout(timer as number),
}: RoomConnectionOptions): RoomConnection {
  let generation = 0;
  let running: AbortController | undefined;
  let retry: unknown;
  let connectedCode = '';
  let giveUp = () => {};
  let tryNow = () => {};

  function disconnect(): void {
    generation++;
    const stopped = running;
    running = undefined;
    if (retry !== undefined) clearTimer(retry);
    retry = undefined;
    connectedCode = '';
    state.online.connection = 'disconnected';
    stopped?.abort();
  }

  function connect(code: string, onUpdate: () => void): void {
    disconnect();
    connectedCode = code;
    const mine = generation;
    let failures = 0;

    async function attempt(): Promise<void> {
      if (generation !== mine || connectedCode !== code) return;
      const server = serverUrl();
      const abort = new AbortController();
      running = abort;
      let opener: Session | undefined;
      let cancelBody: (() => Promise<void>) | undefined;
      let isUpdating = false;
      const read = recordReader();

      const holder = () => state.auths[server];
      const isSelected = () => generation === mine && connectedCode === code && serverUrl() === server;
      const isCurrent = () => isSelected() && running === abort && !abort.signal.aborted;
      /** A renewal makes a new record, and the stream then belongs to an old one. */
      const isBound = () => isCurrent() && holder() === opener;
      const isSamePlayer = () => {
        const held = holder();
        return !!held && held.id === opener?.id && !held.revoked && !held.expired;
      };
      const release = () => {
        const cancel = cancelBody;
        cancelBody = undefined;
        cancel?.().catch(() => {});
      };
      abort.signal.addEventListener('abort', release);

      /** The stream ends here as if the network had broken it, and is opened again. */
      const breakOff = () => {
        if (state.online.connection === 'connected' && isCurrent()) release();
      };
      giveUp = breakOff;

      /** A stream that the server has closed meanwhile may still look open from here. */
      async function answer(stream: string): Promise<void> {
        try {
          const options = {
            method: 'POST',
            headers: { Authorization: `Bearer ${opener!.token}`, 'Content-Type': 'application/json' },
            body: JSON.stringify({ stream }),
            signal: abort.signal,
          };
          const address = `${server}/v1/rooms/${code}/alive`;
          const response = await fetchInTurn(() => request(address, options), isBound);
          await response.text();
          if (response.status === 409) breakOff();
        } catch {
          breakOff();
        }
      }

      function handle(message: StreamMessage): void {
        if (message.type !== 'room') onMessage(message);
        else if (message.room.code === code) {
          onRoom(code, read(message));
          updateSoon();
        }
      }

      /** Records that have piled up while the page was busy are shown as one. */
      function updateSoon(): void {
        if (isUpdating) return;
        isUpdating = true;
        void nextTask().then(() => {
          isUpdating = false;
          if (isBound()) onUpdate();
        });
      }

      /** Returns or throws when the stream has come to its end, whatever the reason. */
      async function listen(): Promise<void> {
        state.online.connection = failures ? 'reconnecting' : 'connecting';
        onUpdate();
        if (!isCurrent()) return;
        const held = holder();
        if (!held || (held.expiresAt ?? Infinity) < Date.now() + SESSION_MARGIN) await session();
        if (!isCurrent()) return;
        opener = holder();
        if (!opener) return;

        const options = { headers: { Authorization: `Bearer ${opener.token}` }, signal: abort.signal };
        const address = `${server}/v1/rooms/${code}/events?page=${pageId}&${KEEPS_PARTS}`;
        const response = await fetchInTurn(() => request(address, options), isBound);
        const { body } = response;
        cancelBody = () => body?.cancel() ?? Promise.resolve();
        if (!isBound() || !response.ok || !body) return;
        state.online.connection = 'connected';
        failures = 0;
        onUpdate();
        if (!isBound()) return;

        const reader = body.getReader();
        cancelBody = () => reader.cancel();
        const decoder = new TextDecoder();
        let text = '';
        while (isBound()) {
          const { done, value } = await reader.read();
          if (done || !isBound()) return;
          text += decoder.decode(value, { stream: true });
          for (let end = FRAME_END.exec(text); end; end = FRAME_END.exec(text)) {
            const frame = text.slice(0, end.index);
            const data = frameData(frame);
            const [, stream] = KEEP_ALIVE.exec(frame) ?? [];
            text = text.slice(end.index + end[0].length);
            if (stream) void answer(stream);
            if (data) handle(JSON.parse(data));
            if (!isBound()) return;
          }
        }
      }

      // No failure of the stream is shown: the state's connection says all that there is to say.
      await listen().catch(() => {});
      const again = isCurrent() && (!opener || holder() === opener || isSamePlayer());
      abort.abort();
      release();
      if (running === abort) running = undefined;
      if (!again) return;
      state.online.connection = 'reconnecting';
      onDisconnected();
      if (!isSelected()) return;
      onUpdate();
      if (!isSelected()) return;
      retry = setTimer(
        () => {
          retry = undefined;
          void attempt();
        },
        Math.min(LONGEST_PAUSE, 1000 * 2 ** failures++),
      );
    }

    tryNow = () => {
      if (generation !== mine || state.online.connection === 'connected') return;
      if (retry !== undefined) clearTimer(retry);
      retry = undefined;
      failures = 0;
      // What was asked for before may wait for a line that no longer exists.
      const stopped = running;
      running = undefined;
      stopped?.abort();
      void attempt();
    };
    void attempt();
  }

  return { connect, disconnect, reopen: () => giveUp(), hurry: () => tryNow() };
}
