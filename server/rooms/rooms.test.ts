import { PassThrough } from 'node:stream';
import { expect, it, vi } from 'vitest';
import { manualTimers } from '../test-kit';
import { newRoom, newRoomInput } from './new-room';
import { createRooms } from './rooms';

it('survives a disk that refuses, and makes up for it later', () => {
  const timers = manualTimers();
  const log = vi.spyOn(console, 'error').mockImplementation(() => {});
  let isFull = false;
  const write = () => {
    if (isFull) throw new Error('The disk is full');
  };
  const storage = {
    save: write,
    remove: write,
    noteAlive: write,
    load: () => [],
    lastAlive: () => undefined,
  };
  const rooms = createRooms(storage, timers);
  const host = { id: 'ana', name: 'Ana' };
  const { code } = rooms.add(newRoom(host, newRoomInput.parse({}), timers.now()));
  const response = new PassThrough();
  rooms.listen(code, host.id, response, false);
  expect(rooms.find(code)!.away).toEqual({});

  isFull = true;
  response.emit('close');
  timers.pass(10_000);
  expect(rooms.find(code)!.away).toEqual({});
  isFull = false;
  timers.pass(10_000);
  expect(rooms.find(code)!.away).toHaveProperty(host.id);
  log.mockRestore();
});
