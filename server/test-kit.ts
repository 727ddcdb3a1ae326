import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import type { Server } from 'node:http';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { onTestFinished, vi } from 'vitest';
import { chooseBotAction } from '../shared/game';
import type { Card, GameAction, GameView } from '../shared/game/types';
import type { Room, RoomMessage, StreamMessage } from '../shared/protocol/room';
import { REQUEST_ID, type Session } from '../shared/protocol/session';
import { createGameServer } from './app';
import type { Timers } from './core/timers';
import type { SendPush } from './notices/push';
import { createSocket } from './socket';

/** Timers whose time passes only when a test says so. */
export function manualTimers(start = Date.UTC(2026, 0, 1)): Timers & {
  pass(ms: number): void;
  /** Skips a long time in which nothing happens. */
  skip(ms: number): void;
} {
  let now = start;
  let alarms: { at: number; task: () => void }[] = [];
  return {
    now: () => now,
    stopwatch: () => now,
    after: (ms, task) => {
      const alarm = { at: now + ms, task };
      alarms.push(alarm);
      return () => {
        alarms = alarms.filter((other) => other !== alarm);
      };
    },
    pass: (ms) => {
      const end = now + ms;
      for (;;) {
        const next = alarms.filter(({ at }) => at <= end).sort((a, b) => a.at - b.at)[0];
        if (!next) break;
        alarms = alarms.filter((alarm) => alarm !== next);
        now = Math.max(now, next.at);
        next.task();
      }
      now = end;
    },
    skip: (ms) => {
      now += ms;
    },
  };
}

/**
 * Breaks every connection, as a killed server does. What has come over one asks the database until it hears of its end,
 * which is a turn of the event loop after the socket's own.
 */
export async function hangUp(socket: Server): Promise<void> {
  const closed = new Promise((done) => socket.close(done));
  socket.closeAllConnections();
  await closed;
  await new Promise((done) => setTimeout(done));
}

/** A game server behind a real socket. */
export async function serve(options: Partial<Parameters<typeof createGameServer>[0]> = {}) {
  const game = createGameServer({ data: ':memory:', ...options });
  const server = createSocket().on('request', game.answer);
  await new Promise<void>((listening) => server.listen(0, '127.0.0.1', listening));
  const origin = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
  const close = async () => {
    await hangUp(server);
    game.close();
  };
  return { origin, close, api: game.api };
}

/** A game server with a data folder, in whose published files a test can write. */
export async function servePublishing(start?: number, sendPush?: SendPush) {
  const data = mkdtempSync(join(tmpdir(), 'korvane-published-'));
  const timers = manualTimers(start);
  const events = vi.spyOn(console, 'log').mockImplementation(() => {});
  const { origin, close } = await serve({ data, timers, sendPush });
  onTestFinished(async () => {
    events.mockRestore();
    await close();
    rmSync(data, { recursive: true });
  });
  const publish = (name: string, entries: unknown[]) => {
    writeFileSync(join(data, 'published', `${name}.jsonc`), JSON.stringify(entries));
    timers.pass(2000);
  };
  return { origin, timers, publish, data };
}

export interface Reply<T> {
  status: number;
  data: T & { error?: string };
}

/** Everything that arrives on one event stream. */
export interface Listener {
  /** The raw text, as it came. */
  text: string;
  messages: StreamMessage[];
  /** The latest record of the room. */
  readonly room: Room;
  /** Waits until the condition holds for what has arrived. */
  until(condition: (listener: Listener) => unknown): Promise<void>;
  ended: boolean;
  /** As a page does, it answers when the server asks whether it is still there. */
  answers: boolean;
  close(): void;
}

export interface TestPlayer {
  id: string;
  session: Session;
  get<T = Room>(path: string): Promise<Reply<T>>;
  /** With the same `id` the same request comes again. */
  post<T = Room>(path: string, body?: unknown, id?: string): Promise<Reply<T>>;
  /** Sends a room message and expects it to be accepted. */
  say(code: string, message: RoomMessage): Promise<Room>;
  act(code: string, action: GameAction): Promise<Room>;
  /** `page` tells the player's devices and tabs apart. */
  listen(code: string, page?: string): Promise<Listener>;
}

/** `more` are headers that all requests of this player carry. */
export async function player(
  origin: string,
  name: string,
  known?: Session,
  more: Record<string, string> = {},
): Promise<TestPlayer> {
  const headers = { 'Content-Type': 'application/json', Authorization: '', ...more };
  const request = async <T>(method: string, path: string, body?: unknown, id?: string): Promise<Reply<T>> => {
    const text = body === undefined ? undefined : JSON.stringify(body);
    const own: Record<string, string> = id ? { [REQUEST_ID]: id } : {};
    const response = await fetch(origin + path, { method, headers: { ...headers, ...own }, body: text });
    return { status: response.status, data: (await response.json()) as Reply<T>['data'] };
  };
  const session = known ?? (await request<Session>('POST', '/v1/session', { name })).data;
  headers.Authorization = `Bearer ${session.token}`;
  const say = async (code: string, message: RoomMessage) => {
    const { status, data } = await request<Room>('POST', `/v1/rooms/${code}/message`, message);
    if (status !== 200) throw new Error(`${message.type}: ${status} ${data.error}`);
    return data;
  };
  return {
    id: session.id,
    session,
    get: (path) => request('GET', path),
    post: (path, body = {}, id) => request('POST', path, body, id),
    say,
    act: (code, action) => say(code, { type: 'action', action }),
    listen: (code, page = session.id) =>
      listen(`${origin}/v1/rooms/${code}/events?page=${page}`, headers.Authorization),
  };
}

export const PASSWORD = 'une nuit de cartes';

/** A registered player, signed in. */
export async function member(origin: string, name: string): Promise<TestPlayer> {
  const guest = await player(origin, name);
  const email = `${guest.id}@exemple.fr`;
  const form = { name, email, password: PASSWORD, confirmation: PASSWORD, consent: true };
  const { status, data } = await guest.post<Session>('/v1/account/register', form);
  if (status !== 200) throw new Error(data.error);
  return player(origin, name, data);
}

interface Frame {
  text: string;
  message?: StreamMessage;
  /** The server asks whether the page behind this stream is still there. */
  stream?: string;
}

/** What arrives on an event stream. */
async function* framesOf(response: Response): AsyncGenerator<Frame> {
  const decoder = new TextDecoder();
  let rest = '';
  for await (const chunk of response.body!) {
    const frames = (rest + decoder.decode(chunk, { stream: true })).split('\n\n');
    rest = frames.pop()!;
    for (const frame of frames) {
      const message = frame.startsWith('data: ') ? JSON.parse(frame.slice(6)) : undefined;
      yield { text: `${frame}\n\n`, message, stream: /^: alive (\w+)/.exec(frame)?.[1] };
    }
  }
}

async function listen(url: string, authorization: string): Promise<Listener> {
  const abort = new AbortController();
  const response = await fetch(url, { headers: { Authorization: authorization }, signal: abort.signal });
  if (!response.ok) throw new Error(`${response.status} ${await response.text()}`);
  const waiting = new Set<() => void>();
  const listener: Listener = {
    text: '',
    messages: [],
    get room() {
      const last = listener.messages.findLast((message) => message.type === 'room');
      if (!last) throw new Error('No room record has arrived');
      return last.room;
    },
    until: (condition) =>
      new Promise((resolve, reject) => {
        const timeout = setTimeout(() => reject(new Error(`Waited in vain: ${condition}`)), 60_000);
        const check = () => {
          if (!condition(listener)) return;
          clearTimeout(timeout);
          waiting.delete(check);
          resolve();
        };
        waiting.add(check);
        check();
      }),
    ended: false,
    answers: true,
    close: () => abort.abort(),
  };
  const answer = (stream: string) =>
    fetch(url.replace(/events.*/, 'alive'), {
      method: 'POST',
      headers: { Authorization: authorization },
      body: JSON.stringify({ stream }),
    });
  const read = async () => {
    for await (const { text, stream, message } of framesOf(response)) {
      listener.text += text;
      if (stream && listener.answers) void answer(stream).catch(() => {});
      if (message) listener.messages.push(message);
      for (const check of [...waiting]) check();
    }
  };
  void read()
    .catch(() => {})
    .finally(() => {
      listener.ended = true;
      for (const check of [...waiting]) check();
    });
  await listener.until(({ messages }) => messages.length > 0);
  return listener;
}

/** A sensible move for the player whose view this is, found without knowing any other card. */
export function moveFor(view: GameView, id: string): GameAction {
  const unknown = (count: number, place: string): Card[] =>
    Array.from({ length: count }, (_, index) => ({ id: `${place}-${index}`, rank: '4', suit: 'clubs' }));
  const players = view.players.map((seat) => ({
    ...seat,
    hand: seat.id === id ? view.hand : unknown(seat.cardCount, seat.id),
  }));
  const { top, bankCount } = view;
  const piles = { drawPile: unknown(bankCount, 'bank'), discard: [...unknown(9, 'discard'), top] };
  return {
    ...chooseBotAction({ ...view, ...piles, players, deckCount: 1, seed: 1 }, id),
    version: view.version,
  };
}

export interface TestTable {
  code: string;
  players: TestPlayer[];
  /** The event streams, in the order of the players. */
  streams: Listener[];
}

/** The named people in one room, each with an open stream; the first of them is the host. */
export async function gather(origin: string, names: string[], room: object = {}): Promise<TestTable> {
  const players = await Promise.all(names.map((name) => player(origin, name)));
  const { code } = (await players[0]!.post('/v1/rooms', room)).data;
  const streams: Listener[] = [];
  for (const [index, person] of players.entries()) {
    if (index > 0) await person.post(`/v1/rooms/${code}/join`);
    streams.push(await person.listen(code));
  }
  return { code, players, streams };
}

/** The people play until the round is over. */
export async function playRound({ code, players, streams }: TestTable): Promise<Room> {
  let room = (await players[0]!.get(`/v1/rooms/${code}/presence`)).data;
  while (room.game!.phase === 'playing') {
    const { version, currentPlayerId } = room.game!;
    const onTurn = players.findIndex(({ id }) => id === currentPlayerId);
    await streams[onTurn]!.until((stream) => stream.room.game?.version === version);
    room = await players[onTurn]!.act(code, moveFor(streams[onTurn]!.room.game!, currentPlayerId));
  }
  return room;
}
