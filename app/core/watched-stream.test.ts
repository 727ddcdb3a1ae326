import { expect, test, vi } from 'vitest';
import { watched } from './watched-stream';

test('a stream that says nothing for long is broken, and its connection is given up', async () => {
  vi.useFakeTimers();
  let source!: ReadableStreamDefaultController<Uint8Array>;
  const cancel = vi.fn();
  const start = (controller: typeof source) => {
    source = controller;
  };
  const reader = watched(new Response(new ReadableStream({ start, cancel }))).body!.getReader();
  for (const sign of [1, 2, 3]) {
    await vi.advanceTimersByTimeAsync(30_000);
    source.enqueue(Uint8Array.of(sign));
    expect((await reader.read()).value).toEqual(Uint8Array.of(sign));
  }
  const next = expect(reader.read()).rejects.toThrow('silent');
  await vi.advanceTimersByTimeAsync(40_000);
  await next;
  expect(cancel).toHaveBeenCalled();
});
