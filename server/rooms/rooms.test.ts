/*
 * Tests the rooms and their recordings through what createRooms and openRecordings return, over an
 * in-memory store and, where time matters, timers that the test moves on by hand. A PassThrough
 * plays the page: the rooms write the event stream into it, and its close event tells them that
 * the page has gone. Some tests replace one part alone, the saving or the taking of turns, to
 * bring about a refusal or a wait at an exact moment. Each test builds its own store, so nothing
 * carries over to the next.
 */
import { PassThrough } from 'node:stream';
import { text } from 'node:stream/consumers';
import { expect, it, vi } from 'vitest';
import { openStore } from '../core/database';
import { createTurns, type Turns } from '../core/turns';
import { manualTimers } from '../test-kit';
import { enter, exclude } from './membership';
import { newRoom, newRoomInput } from './new-room';
import { createRooms } from './rooms';
import { roomStorage } from './storage';
import { openRecordings } from './talk/recordings';

const host = { id: 'ana', name: 'Ana' };

/** A room whose changes go through `write`, and as many open pages of its host. */
function open(pageCount: number, write = () => {}) {
  const timers = manualTimers();
  const storage = roomStorage(openStore(':memory:'));
  const save: typeof storage.save = (...change) => {
    // Runs before the real save, so a write that throws leaves the store as it was.
    write();
    storage.save(...change);
  };
  const rooms = createRooms({ ...storage, save }, timers);
  const { code } = rooms.add(newRoom(host, newRoomInput.parse({}), timers.now()));
  const pages = Array.from({ length: pageCount }, () => new PassThrough());
  for (const page of pages) rooms.listen(code, host.id, page, { network: 'home' });
  return { timers, pages, away: () => rooms.find(code)!.away };
}

it('survives a disk that refuses, and makes up for it later', () => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => {});
  let isFull = false;
  const { timers, pages, away } = open(1, () => {
    if (isFull) throw new Error('The disk is full');
  });
  expect(away()).toEqual({});
  // The disk fills up only now, since adding the room has to be saved first.
  isFull = true;
  pages[0].emit('close');
  // The host would be noted as away by now, but the save throws, and an edit that cannot be saved
  // leaves the record as it was. The next ten seconds show that the note is tried again without a
  // second close event.
  timers.pass(10_000);
  expect(away()).toEqual({});
  isFull = false;
  timers.pass(10_000);
  expect(away()).toHaveProperty(host.id);
  log.mockRestore();
});

it('goes on for everybody while the first who looks on has to wait', () => {
  const timers = manualTimers();
  // Work from the busy network is never run; work from any other network runs at once.
  const take: Turns['take'] = ({ network }, work) => network !== 'busy' && work();
  const rooms = createRooms(roomStorage(openStore(':memory:')), timers, { ...createTurns(timers), take });
  const { code } = rooms.add(newRoom(host, newRoomInput.parse({}), timers.now()));
  rooms.listen(code, host.id, new PassThrough(), { network: 'busy' });
  const request = { id: 'r', userId: 'cleo', name: 'Cléo', state: 'pending' as const, sessionId: '' };
  rooms.change(code, (room, now) => {
    enter(room, { id: 'bo', name: 'Bo' }, now, rooms);
    room.entryRequests = [{ ...request, expiresAt: now + 1000 }];
  });
  rooms.listen(code, 'bo', new PassThrough(), { network: 'free' });
  timers.pass(1000);
  expect(rooms.find(code)!.entryRequests).toEqual([]);
});

it('shows nothing more to whoever was sent away while the page had to wait', async () => {
  const timers = manualTimers();
  // Puts the work off until the test gives control back to the event loop. Listening and the
  // exclusion below follow without a pause, so Bo is out before either page has its turn.
  const take: Turns['take'] = (_, work) => void setImmediate(work);
  const rooms = createRooms(roomStorage(openStore(':memory:')), timers, { ...createTurns(timers), take });
  const { code } = rooms.add(newRoom(host, newRoomInput.parse({}), timers.now()));
  rooms.change(code, (room, now) => enter(room, { id: 'bo', name: 'Bo' }, now, rooms));
  const pages = [new PassThrough(), new PassThrough()];
  for (const page of pages) rooms.listen(code, 'bo', page, { network: 'busy' });
  rooms.change(code, (room) => exclude(room, 'bo'));
  // A stream's text is complete only when the stream has ended, so this also checks that both
  // pages get closed.
  const told = (await Promise.all(pages.map(text))).join('');
  expect(told).toContain('L’hôte vous a fait quitter ce salon.');
  expect(told).not.toContain(rooms.find(code)!.inviteCode);
});

it('gives nobody more streams than a player needs', async () => {
  const { pages, away } = open(30);
  const openPages = () => pages.filter(({ writableEnded }) => !writableEnded);
  // Of 30 pages the first 20 are ended and the newest ten stay open. The ending may take a moment,
  // so the check is repeated until it holds.
  await vi.waitFor(() => expect(openPages()).toEqual(pages.slice(-10)));
  // Ending the surplus streams must not count as the host's leaving.
  expect(away()).toEqual({});
});

it('lets go of old rooms and their recordings little by little, and of no others', () => {
  const store = openStore(':memory:');
  const recordings = openRecordings(store);
  const timers = manualTimers();
  const rooms = createRooms(roomStorage(store), timers);
  const add = () => rooms.add(newRoom(host, newRoomInput.parse({}), timers.now())).code;
  const old = Array.from({ length: 30 }, add);
  const record = (code: string, id: number) =>
    recordings.save(code, `m${id}`, host.id, { type: 'audio/mp4', audio: Buffer.alloc(10) });
  // All 30 go to a single room: dropping them together in one step would exceed the limit of 14
  // below.
  for (let id = 0; id < 30; id++) record(old[0]!, id);
  timers.skip(25 * 60 * 60_000);
  const recent = add();
  record(recent, 99);
  const left = () =>
    (store.prepare('SELECT count(*) FROM recordings').pluck().get() as number) + [...rooms.awake()].length;
  // Starts from 31 recordings and at most 31 awake rooms. Each second has to remove something,
  // which also keeps the loop from running forever.
  for (let before = left(); before > 2; before = left()) {
    timers.pass(1000);
    expect(before - left()).toBeGreaterThan(0);
    expect(before - left()).toBeLessThan(15);
  }
  // The count of two does not tell which two are left.
  expect([[...rooms.awake()].map(({ code }) => code), recordings.find(recent, 'm99')?.type]).toEqual([
    [recent],
    'audio/mp4',
  ]);
});

it('ends a recording that goes while somebody hears it, and puts no other one in its place', () => {
  const recordings = openRecordings(openStore(':memory:'));
  const save = (code: string, word: string) =>
    recordings.save(code, word, host.id, { type: 'audio/mp4', audio: Buffer.alloc(300_000, word) });
  save('A', 'heard');
  const find = () => recordings.find('A', 'heard')!.pieces;
  expect(Buffer.concat([...find()]).equals(Buffer.alloc(300_000, 'heard'))).toBe(true);
  const pieces = find()[Symbol.iterator]();
  // The recording is longer than one piece, so the reader still has something to fetch after this.
  pieces.next();
  recordings.keep('A', []);
  // As long as the one that went, so a reader that compared only lengths could carry on with these
  // bytes.
  save('B', 'secret');
  expect(() => pieces.next()).toThrow('has gone');
});
