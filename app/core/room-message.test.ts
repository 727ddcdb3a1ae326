// @vitest-environment happy-dom

import { beforeEach, expect, it, vi } from 'vitest';
import type { ChatMessage, Room } from '../../shared/protocol/room';
import { found } from './fixtures';
import './boot';
import { initialState } from './initial-state';
import { roomMessage } from './room-message';
import { hearOfRoom, installRoom } from './room-record';
import { state } from './state';

const ORIGIN = 'http://localhost:3000';
const room = (serverTime: number, changes: Partial<Room> = {}) =>
  ({ code: 'AB12CD', serverTime, ...changes }) as Room;

/** Answers the message that is on its way. */
let answer: (record: Room) => void;

beforeEach(() => {
  // Every request hangs until the test calls `answer`, which settles the latest request only. The
  // tests call it straight after `roomMessage`, so that function has to reach `fetch` without
  // waiting for anything first.
  vi.stubGlobal(
    'fetch',
    () => new Promise((resolve) => (answer = (record) => resolve(Response.json(record)))),
  );
  Object.assign(state, initialState({ data: {}, recovered: false }), {
    server: ORIGIN,
    auths: { [ORIGIN]: { id: 'me', token: 't' } },
  });
  Object.assign(state.online, { room: room(10) });
});

it('keeps the newest record of a room, however the records travel', async () => {
  const reply = roomMessage({ type: 'ready' });
  // The record of 30 overtakes the answer of 20. `installRoom` then refuses the older one, and
  // `roomMessage` returns what stands in the state, not what it received.
  installRoom(room(30, { name: 'newest' }));
  answer(room(20, { name: 'late' }));
  expect(await reply).toMatchObject({ name: 'newest' });
  expect(state.online.room).toMatchObject({ name: 'newest' });

  // Times are compared within one room only: 5 replaces 30 here because the code differs.
  installRoom(room(5, { code: 'FFFFFF' }));
  expect(state.online.room!.code).toBe('FFFFFF');
});

it('waits for the record that the stream is bringing, and asks for one that does not come', async () => {
  vi.useFakeTimers();
  const onItsWay = (serverTime: number) => answer({ ...room(serverTime), isOnItsWay: true } as never);
  const first = roomMessage({ type: 'ready' });
  onItsWay(20);
  await vi.advanceTimersByTimeAsync(100);
  // The answer promised time 20, so a record of 15 must not end the wait; the next one does. Both
  // come within the 2000 ms of `PATIENCE`.
  installRoom(room(15, { name: 'on the way before' }));
  await vi.advanceTimersByTimeAsync(100);
  installRoom(room(20, { name: 'awaited' }));
  expect(await first).toMatchObject({ name: 'awaited' });

  const reopen = vi.fn();
  addEventListener('korvane-unreachable', reopen);
  const second = roomMessage({ type: 'ready' });
  onItsWay(30);
  // 3000 ms outlast `PATIENCE`, so `recordOf` emits the event and asks for the record itself. That
  // request has replaced `answer` by the next line.
  await vi.advanceTimersByTimeAsync(3000);
  answer(room(30, { name: 'asked for' }));
  vi.useRealTimers();
  expect(await second).toMatchObject({ name: 'asked for' });
  expect(reopen).toHaveBeenCalledOnce();
});

it.each<[string, () => void]>([
  ['the server', () => void (state.server = 'https://autre.example')],
  ['the player', () => void (found.auths[ORIGIN] = { id: 'other', token: 'o' })],
  ['the room', () => void (state.online.room = room(1, { code: 'FFFFFF' }))],
  ['the room for none', () => void (state.online.room = undefined)],
])('refuses an answer after the player exchanged %s', async (_, change) => {
  const reply = roomMessage({ type: 'ready' });
  change();
  // Read after the change, so that identity proves that the refused answer was not installed.
  const { room: now } = state.online;
  answer(room(20));
  await expect(reply).rejects.toThrow('La connexion à la table a changé. Relancez votre demande.');
  expect(state.online.room).toBe(now);
});

it('lets a player leave a waiting room that the stream has closed already', async () => {
  const reply = roomMessage({ type: 'leaveSalon' });
  // The room had no `game`, so `leaveSalon` may find it gone: the answer is accepted, but not
  // installed, which would bring the room back.
  state.online.room = undefined;
  answer(room(20));
  await reply;
  expect(state.online.room).toBeUndefined();
  await expect(roomMessage({ type: 'ready' })).rejects.toThrow('Rejoignez d’abord un salon.');
});

it('keeps the last messages, each once and each time in a new list', () => {
  const say = (id: number) =>
    hearOfRoom({ type: 'chat', message: { id: String(id), createdAt: 10 + id } as ChatMessage });
  // One more than the list holds: number 1 drops out, and 2 to 61 stay.
  for (let id = 1; id <= 61; id++) say(id);
  const { messages } = state.online.room!;
  say(61);
  expect(state.online.room!.messages).toBe(messages);
  expect(messages!.map(({ id }) => Number(id))).toEqual(Array.from({ length: 60 }, (_, index) => index + 2));
  // The list taken before must keep its 60 entries, since a new message goes into a new array.
  say(62);
  expect(messages).toHaveLength(60);
  expect(state.online.room!.messages).not.toBe(messages);
});
