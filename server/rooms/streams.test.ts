import { PassThrough } from 'node:stream';
import { text } from 'node:stream/consumers';
import { expect, it } from 'vitest';
import type { Room, StreamMessage } from '../../shared/protocol/room';
import { withLog } from '../../shared/protocol/room-log';
import { recordFrame } from './frames';
import { openStream } from './streams';

/** A page that reads slowly: what is written meanwhile waits. */
const slowPage = () => new PassThrough({ highWaterMark: 1 });

it('gives a slow reader every message, but only the latest of the records that wait', async () => {
  const response = slowPage();
  let closed = 0;
  const stream = openStream(response, {}, () => closed++);
  const show = (serverTime: number) => stream.show(recordFrame({ serverTime } as Room));
  show(1);
  show(2);
  stream.send('"a"');
  show(3);
  stream.send('"b"');
  show(4);
  stream.close();
  expect((await text(response)).match(/\d|"[ab]"/g)).toEqual(['1', '4', '"a"', '"b"']);
  expect(closed).toBe(1);
});

it('tells a page that keeps the log each event once, whatever records it has missed', async () => {
  const response = slowPage();
  const stream = openStream(response, { keepsLog: true }, () => {});
  const logOf = (first: number, last: number) =>
    Array.from({ length: last - first + 1 }, (_, index) => ({ id: first + index }));
  const show = (tournamentId: string, first: number, last: number) =>
    stream.show(recordFrame({ tournamentId, game: { events: logOf(first, last) } } as Room));
  const shown: Room[] = [];
  const told: number[] = [];
  const read = (frame: Buffer) => {
    const { room } = JSON.parse(String(frame).slice(6)) as StreamMessage & { type: 'room' };
    told.push(room.game!.events.length);
    shown.push(withLog(room, shown.at(-1)));
  };

  show('one', 1, 60);
  show('one', 1, 64);
  show('one', 5, 74);
  response.on('data', read);
  for (const [tournamentId, first, last] of [
    ['one', 5, 74],
    ['two', 1, 2],
    ['two', 1, 3],
  ] as const) {
    await new Promise(setImmediate);
    show(tournamentId, first, last);
  }
  await new Promise(setImmediate);
  expect(told).toEqual([60, 14, 0, 2, 1]);
  expect(shown.map(({ game }) => game!.events)).toEqual(
    [
      [1, 60],
      [5, 74],
      [5, 74],
      [1, 2],
      [1, 3],
    ].map(([first, last]) => logOf(first!, last!)),
  );
});
