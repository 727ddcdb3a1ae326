import { PassThrough } from 'node:stream';
import { expect, it, vi } from 'vitest';
import { manualTimers } from '../test-kit';
import { newRoom, newRoomInput } from './new-room';
import { createRooms } from './rooms';

const host = { id: 'ana', name: 'Ana' };

/** A room whose changes go through `write`, and as many open pages of its host. */
function open(pageCount: number, write = () => {}) {
  const timers = manualTimers();
  const storage = {
    save: write,
    remove: write,
    noteAlive: write,
    load: () => [],
    lastAlive: () => undefined,
  };
  const rooms = createRooms(storage, timers);
  const { code } = rooms.add(newRoom(host, newRoomInput.parse({}), timers.now()));
  const pages = Array.from({ length: pageCount }, () => new PassThrough());
  for (const page of pages) rooms.listen(code, host.id, page, { zipped: false });
  return { timers, pages, away: () => rooms.find(code)!.away };
}

it('survives a disk that refuses, and makes up for it later', () => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => {});
  let isFull = false;
  const { timers, pages, away } = open(1, () => {
    if (isFull) throw new Error('The disk is full');
  });
  expect(away()).toEqual({});
  isFull = true;
  pages[0].emit('close');
  timers.pass(10_000);
  expect(away()).toEqual({});
  isFull = false;
  timers.pass(10_000);
  expect(away()).toHaveProperty(host.id);
  log.mockRestore();
});

it('gives nobody more streams than a player needs', async () => {
  const { pages, away } = open(30);
  const openPages = () => pages.filter(({ writableEnded }) => !writableEnded);
  await vi.waitFor(() => expect(openPages()).toEqual(pages.slice(-10)));
  expect(away()).toEqual({});
});
