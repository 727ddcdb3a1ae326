/*
 * Drives openStream with pages that are streams in memory, and checks what reaches a slow reader,
 * how much is held for one that has stopped, and which parts of a record are sent again. A write
 * to such a page stays unfinished until somebody reads, so whatever is shown or sent meanwhile
 * piles up behind it.
 */
import { PassThrough } from 'node:stream';
import { text } from 'node:stream/consumers';
import { expect, it, vi } from 'vitest';
import type { Room } from '../../shared/protocol/room';
import { recordReader } from '../../shared/protocol/room-news';
import { openStream } from './streams';

/** A page that reads slowly: what is written meanwhile waits. */
const slowPage = () => new PassThrough({ highWaterMark: 1 });
const atOnce = (work: () => void) => work();

it('gives a slow reader every message, but only the latest of the records that wait', async () => {
  const response = slowPage();
  let closed = 0;
  const stream = openStream(response, {}, atOnce, () => closed++);
  const made: number[] = [];
  const show = (serverTime: number) =>
    stream.show(() => {
      made.push(serverTime);
      return { serverTime } as Room;
    });
  show(1);
  show(2);
  stream.send('"a"');
  show(3);
  stream.send('"b"');
  show(4);
  // The first record is still on its way, so nothing ends yet: record 4 goes out first, then both
  // messages, then the end. The closing is reported at once, and not again when the response
  // itself closes.
  stream.close();
  expect((await text(response)).match(/\d|"[ab]"/g)).toEqual(['1', '4', '"a"', '"b"']);
  expect(made, 'nothing for nobody').toEqual([1, 4]);
  expect(closed).toBe(1);
});

it('holds little for a page that has stopped reading, and nothing once it is closed', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const pages = [slowPage(), slowPage()] as const;
  const unread = pages.map(() => 0);
  const [flooded, quiet] = pages.map((page, index) => {
    const noteUnread = (bytes: number) => {
      unread[index] = bytes;
    };
    return openStream(page, { noteUnread }, atOnce, () => {});
  });
  const signal = 'é'.repeat(20_000);
  let sent = 0;
  // A signal has 40,000 bytes. The first is on its way and doesn't count as waiting, 25 more make
  // the 1,000,000 that are still allowed, and the 27th destroys the page. The limit of 1000 ends
  // the loop should that never happen.
  for (; !pages[0].destroyed && sent < 1000; sent++) flooded!.send(signal);
  expect(sent, 'all that connects a full table’s voices waits for it').toBeGreaterThan(20);
  expect(sent * Buffer.byteLength(signal)).toBeLessThan(2_000_000);
  for (let time = 0; time < 3; time++) quiet!.send(signal);
  expect(unread[1]).toBe(3 * Buffer.byteLength(signal));
  quiet!.close();
  // Lets the farewell run out, for the quiet page never reads its signals. The close event that
  // sets the count to zero comes later, hence the wait for setImmediate, which isn't faked.
  vi.runAllTimers();
  vi.useRealTimers();
  await new Promise(setImmediate);
  expect(unread).toEqual([0, 0]);
  expect(pages[1].destroyed).toBe(true);
});

it('tells a page that keeps the parts of a record each of them once, whatever records it has missed', async () => {
  const response = slowPage();
  const stream = openStream(response, { keepsParts: true }, atOnce, () => {});
  const thing = (id: string) => ({ id });
  const [rules, quiet, lively] = ['rules', 'quiet', 'lively'].map(thing);
  const [salons, messages, events] = ['s', 'm', 'e'].map((kind) =>
    Array.from({ length: 9 }, (_, index) => thing(`${kind}${index}`)),
  ) as [object[], object[], object[]];
  const record = (conversation: unknown, proposals: object[], said: object[], happened?: object[]) =>
    ({
      rules,
      conversation,
      decor: { selected: salons[0], proposals, locked: happened !== undefined },
      messages: said,
      game: happened ? { round: 1, rules, events: happened } : null,
    }) as unknown as Room;
  const records = [
    record(quiet, salons.slice(0, 3), messages.slice(0, 4)),
    record(lively, salons.slice(0, 4), messages.slice(0, 8)),
    // One salon has changed, and one who wrote has left.
    record(quiet, [salons[0]!, salons[5]!, salons[2]!], [...messages.slice(1, 3), ...messages.slice(4, 6)]),
    record(quiet, [], messages.slice(4, 7), events.slice(0, 4)),
    record(quiet, [], messages.slice(4, 7), events.slice(2, 6)),
    // Somebody is not blocked any more, and the next tournament begins.
    record(lively, [], messages.slice(0, 7), events.slice(7)),
    record(lively, salons.slice(0, 2), messages.slice(0, 7)),
  ];
  const shown: Room[] = [];
  const told: string[] = [];
  const read = recordReader();
  const [first, missed, ...others] = records;
  stream.show(() => first);
  stream.show(() => missed);
  response.on('data', (frame: Buffer) => {
    told.push([...String(frame).matchAll(/"id":"(\w+)"/g)].map(([, id]) => id).join(' '));
    shown.push(read(JSON.parse(String(frame).slice(6))));
  });
  // Data begins to flow after the present code has run, so the first of these still replaces the
  // record that waits. The pause then lets one record through before the next is shown.
  for (const room of others) {
    stream.show(() => room);
    await new Promise(setImmediate);
  }
  expect(shown).toEqual([first, ...others]);
  // What is held belongs to the record sent last: m0 to m3 are told again in the fifth frame
  // because the fourth had m4 to m6 alone. The selected salon s0 stays held throughout, so the
  // last frame brings just s1.
  expect(told).toEqual([
    'rules quiet s0 s0 s1 s2 m0 m1 m2 m3',
    's5 m4 m5',
    'm6 e0 e1 e2 e3',
    'e4 e5',
    'lively m0 m1 m2 m3 e7 e8',
    's1',
  ]);
});
