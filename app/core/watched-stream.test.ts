import { afterEach, expect, test, vi } from 'vitest';
import { fetchWatched } from './watched-stream';

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

/** A server that has accepted the connection and sends when the test says so. */
function fakeServer(answers: boolean) {
  vi.useFakeTimers();
  let source!: ReadableStreamDefaultController<Uint8Array>;
  vi.stubGlobal('fetch', async (_: string, { signal }: RequestInit) => {
    const broken = new Promise((resolve) => signal!.addEventListener('abort', resolve));
    if (!answers) {
      await broken;
      throw signal!.reason;
    }
    void broken.then(() => source.error(signal!.reason));
    return new Response(new ReadableStream({ start: (controller) => void (source = controller) }));
  });
  return { send: (sign: number) => source.enqueue(Uint8Array.of(sign)) };
}

test('a stream that says nothing for long is broken', async () => {
  const server = fakeServer(true);
  const reader = (await fetchWatched('/', {})).body!.getReader();
  for (const sign of [1, 2, 3]) {
    await vi.advanceTimersByTimeAsync(20_000);
    server.send(sign);
    expect((await reader.read()).value).toEqual(Uint8Array.of(sign));
  }
  const next = expect(reader.read()).rejects.toThrow('silent');
  await vi.advanceTimersByTimeAsync(25_000);
  await next;
});

test('so is a request that nobody answers', async () => {
  fakeServer(false);
  const response = expect(fetchWatched('/', {})).rejects.toThrow('silent');
  await vi.advanceTimersByTimeAsync(25_000);
  await response;
});
