import { PassThrough } from 'node:stream';
import { text } from 'node:stream/consumers';
import { expect, it } from 'vitest';
import type { ChatMessage, Room, StreamMessage } from '../../shared/protocol/room';
import { openStream } from './streams';

it('gives a slow reader every message, but only the latest of the records that wait', async () => {
  const response = new PassThrough({ highWaterMark: 1 });
  let closed = 0;
  const stream = openStream(response, false, () => closed++);
  const room = (serverTime: number): StreamMessage => ({ type: 'room', room: { serverTime } as Room });
  const chat = (id: string): StreamMessage => ({ type: 'chat', message: { id } as ChatMessage });
  for (const message of [room(1), room(2), chat('a'), room(3), chat('b'), room(4)]) stream.send(message);
  stream.close();
  expect((await text(response)).match(/\d|"[ab]"/g)).toEqual(['1', '4', '"a"', '"b"']);
  expect(closed).toBe(1);
});
