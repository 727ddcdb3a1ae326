import { fetchInTurn } from '../../shared/protocol/crowd';
import type { Room, SocialMessage, StreamMessage } from '../../shared/protocol/room';
import { KEEPS_PARTS, recordReader } from '../../shared/protocol/room-news';
import type { Session } from '../../shared/protocol/session';
import { frameData, framesIn } from './event-frames';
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

/** The room that the player is in, until the page connects to another one or to none. */
interface Visit {
  readonly code: string;
  readonly onUpdate: () => void;
  /** How often the stream could not be opened since it last was open. */
  failures: number;
}

/** Calls that come before the next task are served by one. */
function asOne(task: () => void): () => void {
  let isDue = false;
  return () => {
    if (isDue) return;
    isDue = true;
    void nextTask().then(() => {
      isDue = false;
      task();
    });
  };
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
  let visit: Visit | undefined;
  /** The one attempt to listen that counts. */
  let attempt: AbortController | undefined;
  let retry: unknown;
  /** Ends the latest stream as if the network had broken it. */
  let breakOff = () => {};

  function stop(): void {
    if (retry !== undefined) clearTimer(retry);
    retry = undefined;
    attempt?.abort();
    breakOff();
  }

  function disconnect(): void {
    visit = undefined;
    state.online.connection = 'disconnected';
    stop();
  }

  function connect(code: string, onUpdate: () => void): void {
    disconnect();
    visit = { code, onUpdate, failures: 0 };
    void listen(visit);
  }

  function reopen(): void {
    if (state.online.connection === 'connected') breakOff();
  }

  function hurry(): void {
    if (!visit || state.online.connection === 'connected') return;
    // What was asked for before may wait for a line that no longer exists.
    stop();
    visit.failures = 0;
    void listen(visit);
  }

  async function lastingSession(server: string): Promise<Session | undefined> {
    const held = state.auths[server];
    if (!held || (held.expiresAt ?? Infinity) < Date.now() + SESSION_MARGIN) await session();
    return state.auths[server];
  }

  /** Holds a stream until it ends, whatever the reason, and has the next one follow. */
  async function listen(mine: Visit): Promise<void> {
    const { code, onUpdate } = mine;
    const server = serverUrl();
    const own = new AbortController();
    attempt = own;
    let opener: Session | undefined;

    const isWanted = () => visit === mine && serverUrl() === server;
    const isCurrent = () => isWanted() && !own.signal.aborted;
    /** A renewal makes a new record, and the stream then belongs to an old one. */
    const isBound = () => isCurrent() && state.auths[server] === opener;
    const isSamePlayer = () => {
      const held = state.auths[server];
      return !opener || held === opener || (held?.id === opener.id && !held.revoked && !held.expired);
    };
    const updateSoon = asOne(() => {
      if (isBound()) onUpdate();
    });
    const unpack = recordReader();

    const ask = (path: string, more: RequestInit = {}) => {
      const headers = { Authorization: `Bearer ${opener!.token}`, ...more.headers };
      const options = { ...more, headers, signal: own.signal };
      return fetchInTurn(() => request(`${server}/v1/rooms/${code}/${path}`, options), isBound);
    };

    /** A stream that the server has closed meanwhile may still look open from here. */
    async function isKnown(stream: string): Promise<boolean> {
      const headers = { 'Content-Type': 'application/json' };
      const response = await ask('alive', { method: 'POST', headers, body: JSON.stringify({ stream }) });
      await response.text();
      return response.status !== 409;
    }

    function handle(message: StreamMessage): void {
      if (message.type !== 'room') onMessage(message);
      else if (message.room.code === code) {
        onRoom(code, unpack(message));
        updateSoon();
      }
    }

    async function readStream(): Promise<void> {
      state.online.connection = mine.failures ? 'reconnecting' : 'connecting';
      onUpdate();
      if (!isCurrent()) return;
      opener = await lastingSession(server);
      if (!opener || !isCurrent()) return;

      const { ok, body } = await ask(`events?page=${pageId}&${KEEPS_PARTS}`);
      const reader = body?.getReader();
      const close = () => void reader?.cancel().catch(() => {});
      if (!reader || !ok || !isBound()) return close();
      breakOff = close;
      state.online.connection = 'connected';
      mine.failures = 0;
      onUpdate();
      try {
        if (!isBound()) return;
        for await (const frame of framesIn(reader)) {
          if (!isBound()) return;
          const [, stream] = KEEP_ALIVE.exec(frame) ?? [];
          const data = frameData(frame);
          if (stream) void isKnown(stream).then((known) => known || close(), close);
          if (data) handle(JSON.parse(data));
          if (!isBound()) return;
        }
      } finally {
        close();
      }
    }

    // No failure of the stream is shown: the state's connection says all that there is to say.
    await readStream().catch(() => {});
    const goesOn = isCurrent() && isSamePlayer();
    own.abort();
    if (!goesOn) return;
    state.online.connection = 'reconnecting';
    onDisconnected();
    if (isWanted()) onUpdate();
    if (!isWanted()) return;
    retry = setTimer(() => void listen(mine), Math.min(LONGEST_PAUSE, 1000 * 2 ** mine.failures++));
  }

  return { connect, disconnect, reopen, hurry };
}
