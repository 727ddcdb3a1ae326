import { PassThrough } from 'node:stream';
import { text } from 'node:stream/consumers';
import { expect, it } from 'vitest';
import type { Room, StreamMessage } from '../../shared/protocol/room';
import { withNews } from '../../shared/protocol/room-news';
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

it('tells a page that keeps the record only what is new, whatever records it has missed', async () => {
  const response = slowPage();
  const stream = openStream(response, { keepsRecord: true }, () => {});
  const [quiet, lively] = [{ muteAll: true }, { muteAll: false }];
  const record = (tournamentId: string, first: number, last: number, conversation = quiet) => {
    const events = Array.from({ length: last - first + 1 }, (_, index) => ({ id: first + index }));
    return { tournamentId, conversation, game: { rules: { of: tournamentId }, events } } as unknown as Room;
  };
  const shown: Room[] = [];
  const told: [events: number, rules: boolean, conversation: boolean][] = [];
  const read = (frame: Buffer) => {
    const { room } = JSON.parse(String(frame).slice(6)) as StreamMessage & { type: 'room' };
    told.push([room.game!.events.length, 'rules' in room.game!, 'conversation' in room]);
    shown.push(withNews(room, shown.at(-1)));
  };

  const [first, missed, ...others] = [
    record('one', 1, 60),
    record('one', 1, 64, lively),
    record('one', 5, 74),
    record('one', 5, 74, lively),
    record('two', 1, 2, lively),
    record('two', 1, 3, lively),
  ];
  stream.show(recordFrame(first!));
  stream.show(recordFrame(missed!));
  response.on('data', read);
  for (const room of others) {
    stream.show(recordFrame(room));
    await new Promise(setImmediate);
  }
  expect(told).toEqual([
    [60, true, true],
    [14, false, false],
    [0, false, true],
    [2, true, false],
    [1, false, false],
  ]);
  expect(shown).toEqual([first, ...others]);
});
