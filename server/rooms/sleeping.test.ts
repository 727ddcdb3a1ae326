/*
 * Checks that a room outlasts both its sleep, when it is dropped from memory, and the killing of
 * the server, with its hand, its players' places and the time left for a turn intact. Servers run
 * one after the other on the same store and clock, so what a later one knows of a room must come
 * from what an earlier one saved. Where a room has to fall asleep, its test leaves it without open
 * pages, crowds the server with large rooms and lets a second pass. The last test instead writes a
 * database file in the older layout and opens it with the present code.
 */
import { mkdtempSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { PassThrough } from 'node:stream';
import Database from 'better-sqlite3';
import { expect, it } from 'vitest';
import { chooseBotAction } from '../../shared/game';
import { openStore, storeFile } from '../core/database';
import { STEPS } from '../core/database-steps';
import type { Timers } from '../core/timers';
import { manualTimers } from '../test-kit';
import { enter, leave } from './membership';
import { joinRoom, leaveRoom } from './moving';
import { newRoom, newRoomInput } from './new-room';
import { playAction, startTournament } from './play';
import { participantOf } from './record';
import { createRooms, type Rooms } from './rooms';
import { roomStorage } from './storage';

const SECOND = 1000;
const HOUR = 3600 * SECOND;
const ana = { id: 'ana', name: 'Ana' };
const bo = { id: 'bo', name: 'Bo' };

/** Servers one after the other, each killed when the next one starts. */
function house() {
  const store = openStore(':memory:');
  const timers = manualTimers();
  let lives = 0;
  const start = () => {
    // Each server keeps its own number, and its tasks run only while that number is the newest:
    // once the second has started, 1 === 2 is false and the timers of the first do nothing. Nobody
    // calls close, so a killed server gets no last chance to note that it was alive.
    const life = ++lives;
    const after: Timers['after'] = (ms, task) => timers.after(ms, () => life === lives && task());
    return createRooms(roomStorage(store), { ...timers, after });
  };
  const open = (rooms: Rooms, host = ana) =>
    rooms.add(newRoom(host, newRoomInput.parse({}), timers.now())).code;
  const come = (rooms: Rooms, code: string, ...people: (typeof ana)[]) =>
    people.map(({ id }) => {
      const page = new PassThrough();
      rooms.listen(code, id, page, { network: id });
      return page;
    });
  /** Other rooms are left with much in them. */
  const crowd = (rooms: Rooms) => {
    for (let other = 0; other < 12; other++) {
      // Each room has a host of its own, since whereIs gives one room per player.
      const code = open(rooms, { id: `guest-${other}`, name: 'Eve' });
      rooms.change(code, (room) => {
        // Twelve names of a million characters come to about 12 MB, enough for the tests to find
        // the quiet room asleep a second later.
        room.name = 'x'.repeat(1_000_000);
      });
    }
  };
  return { timers, start, open, come, crowd };
}

const awake = (rooms: Rooms) => [...rooms.awake()].map(({ code }) => code);

function move(rooms: Rooms, code: string): void {
  const game = rooms.find(code)!.game!;
  const id = game.currentPlayerId;
  // The action carries the version of the game it was chosen from, which ties it to that state.
  rooms.change(code, (room) => playAction(room, id, { ...chooseBotAction(game, id), version: game.version }));
}

it('goes on with a hand that its players have left, after the room has slept and the server was killed', () => {
  const { timers, start, open, come, crowd } = house();
  const before = start();
  const code = open(before);
  before.change(code, (room, now) => enter(room, bo, now, before));
  const pages = come(before, code, ana, bo);
  before.change(code, startTournament);
  for (let moves = 0; moves < 3; moves++) move(before, code);
  timers.pass(5 * SECOND);
  for (const page of pages) page.emit('close');
  // Taken at the moment the players leave, to be compared with what the next server brings back.
  const { game, turn } = before.find(code)!;
  const left = turn!.deadline - timers.now();

  timers.pass(SECOND);
  crowd(before);
  timers.pass(SECOND);
  expect(awake(before)).not.toContain(code);
  const after = start();
  timers.pass(HOUR);
  expect(after.glance(code)).toMatchObject({ participants: [ana, bo], capacity: 4 });
  expect(awake(after), 'who looks from outside wakes nobody').not.toContain(code);
  // The new server wakes rooms by itself when it starts, so the check above is not met merely by
  // an empty list.
  expect(awake(after).length).toBeGreaterThan(5);

  expect([after.whereIs('ana'), after.findByInvite(code)?.code]).toEqual([code, code]);
  come(after, code, ana, bo);
  const room = after.find(code)!;
  expect([room.game, room.away]).toEqual([game, {}]);
  // 1 + 1 + 3600 seconds have gone by since the players left, yet the deadline is as far off as it
  // was then: it has moved on by the time in which nobody was there.
  expect(room.turn!.deadline - timers.now()).toBe(left);
  move(after, code);
  expect(after.find(code)!.game!.version).toBe(game!.version + 1);
});

it.each([0, 1])(
  'leaves a player who was changing rooms when the server was killed in one of the two (%i)',
  (chosen) => {
    const { start, open, come } = house();
    const before = start();
    const former = open(before);
    before.change(former, (room, now) => {
      // Two places, both taken, so Ana can come back only to the one she still holds.
      room.capacity = 2;
      enter(room, bo, now, before);
    });
    come(before, former, ana, bo);
    before.change(former, startTournament);
    const next = open(before, { id: 'zoe', name: 'Zoé' });
    // Ana enters the next room without leaving the former one, which is how things stand on disk
    // when the server dies halfway through a change of rooms.
    before.change(next, (room, now) => enter(room, ana, now, before));

    const after = start();
    const rooms = [former, next];
    // Joining either room has to settle it: she stays in the chosen one and is taken out of the
    // other, so 0 gives [true, false] and 1 gives [false, true].
    joinRoom(after, ana, rooms[chosen]!, false);
    expect(after.whereIs('ana')).toBe(rooms[chosen]);
    const isThere = (code: string) => participantOf(after.find(code)!, 'ana') !== undefined;
    expect(rooms.map(isThere)).toEqual([chosen === 0, chosen === 1]);
  },
);

it('leads nobody back to strangers who have long gone', () => {
  const { timers, start, crowd } = house();
  const rooms = start();
  const discovery = { kind: 'match' as const, language: 'any' as const };
  const { code } = rooms.add(newRoom(ana, { ...newRoomInput.parse({}), discovery }, timers.now()));
  rooms.change(code, (room, now) => enter(room, bo, now, rooms));
  timers.pass(SECOND);
  crowd(rooms);
  timers.pass(SECOND);
  expect(awake(rooms)).not.toContain(code);
  timers.pass(11 * 60 * SECOND);
  // Bo never left by himself, but has shown no page for over eleven minutes. When Ana goes, he no
  // longer keeps the room alive, and nothing leads him back to it.
  leaveRoom(rooms, 'ana');
  expect([rooms.find(code), rooms.whereIs('bo')]).toEqual([undefined, undefined]);
});

it('gives nobody’s time away while the server goes and comes several times', () => {
  const { timers, start, open, come } = house();
  const first = start();
  const code = open(first);
  first.change(code, (room, now) => enter(room, bo, now, first));
  come(first, code, ana, bo);
  first.change(code, startTournament);
  timers.pass(10 * SECOND);
  const left = first.find(code)!.turn!.deadline - timers.now();

  // The first server dies with both pages open, so no close event tells when the players went.
  const second = start();
  // Zoé keeps the second server in use for an hour in which nobody comes to the table. That hour
  // must not be taken off the turn either.
  come(second, open(second, { id: 'zoe', name: 'Zoé' }), { id: 'zoe', name: 'Zoé' });
  timers.pass(HOUR);
  const third = start();
  come(third, code, ana, bo);
  expect(third.find(code)!.turn!.deadline - timers.now()).toBe(left);
});

it('takes over the rooms of the version before, in which nobody could look them up', () => {
  // A real file, because an in-memory database belongs to the connection that opened it, and here
  // two connections open the same data in turn.
  const folder = mkdtempSync(join(tmpdir(), 'korvane-rooms-'));
  const { timers, start, open } = house();
  const rooms = start();
  const code = open(rooms);
  rooms.change(code, (room, now) => enter(room, bo, now, rooms));
  const message = {
    id: 'm',
    kind: 'text' as const,
    authorId: 'bo',
    author: 'Bo',
    text: 'Salut',
    createdAt: 1,
  };
  rooms.change(code, (room) => {
    room.messages = [message];
    leave(room, 'bo');
  });

  const former = new Database(storeFile(folder));
  // The index of the first step that names room_people is also the number of steps before it, so
  // it serves both to cut the list and as user_version. Some step has to keep that name, or
  // findIndex gives -1.
  const done = STEPS.findIndex((step) => step.includes('room_people'));
  for (const step of STEPS.slice(0, done)) former.exec(step);
  former.pragma(`user_version = ${done}`);
  const write = former.prepare('INSERT INTO room_fields VALUES (?, ?, ?)');
  // One row for each field, as JSON. Without listingId, since the test expects that taking over an
  // old room supplies one.
  for (const [field, value] of Object.entries(rooms.find(code)!))
    if (field !== 'listingId') write.run(code, field, JSON.stringify(value));
  // Text that does not parse, a null and a list of plain strings: none is a list of people with
  // ids, and none may stop the sound room from being taken over. The last one names Ana, who must
  // still be found in her real room.
  for (const torn of ['{"torn', 'null', '["ana"]']) write.run(torn, 'participants', torn);
  former.close();

  const store = openStore(folder);
  const found = createRooms(roomStorage(store), timers);
  // Bo has left, so he is nowhere; his message stays, so the room still counts among those with
  // his words.
  expect(['ana', 'bo'].map(found.whereIs)).toEqual([code, undefined]);
  expect(['ana', 'bo'].map(found.roomsWithWordsOf), 'she has said nothing').toEqual([[], [code]]);
  expect(found.findByInvite(code)).toMatchObject({ messages: [message], listingId: expect.any(String) });
  store.close();
});
