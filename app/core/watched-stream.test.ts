/*
 * Checks against a fake clock that fetchWatched gives up after silence, not after a total time.
 * The stubbed fetch ties the abort signal to what a real one does: it rejects before the answer
 * and breaks the body after it. Clock and stub are undone after each test.
 */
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
    // The fetch has already resolved by then, so an abort can only reach the reader through the
    // body.
    void broken.then(() => source.error(signal!.reason));
    // A stream calls start while it is constructed, so the source is set before send can be used.
    return new Response(new ReadableStream({ start: (controller) => void (source = controller) }));
  });
  return { send: (sign: number) => source.enqueue(Uint8Array.of(sign)) };
}

test('a stream that says nothing for long is broken', async () => {
  const server = fakeServer(true);
  const reader = (await fetchWatched('/', {})).body!.getReader();
  // Three waits of 20 s exceed the 25 s limit together, but each chunk starts it anew.
  for (const sign of [1, 2, 3]) {
    await vi.advanceTimersByTimeAsync(20_000);
    server.send(sign);
    expect((await reader.read()).value).toEqual(Uint8Array.of(sign));
  }
  const next = expect(reader.read()).rejects.toThrow('silent');
  await vi.advanceTimersByTimeAsync(25_000);
  await next;
});

// 1,000,000 bytes at 10,000 a second add 100 s to the usual 25.
test.each([
  [0, 25_000],
  // A voice message of 30 seconds takes 40 at 200 kbit/s.
  [1_000_000, 125_000],
])('so is a request of %i bytes that nobody answers for %i ms', async (size, patience) => {
  fakeServer(false);
  const ended = vi.fn();
  void fetchWatched('/', { body: new Blob(['-'.repeat(size)]) }).catch(ended);
  await vi.advanceTimersByTimeAsync(patience - 1);
  expect(ended).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(1);
  expect(ended).toHaveBeenCalled();
});

test('an answer that says only that nothing has changed is handed on', async () => {
  const unchanged = new Response(null, { status: 304 });
  // Browsers give it an empty body, and take none for another answer like it.
  vi.stubGlobal('fetch', async () =>
    Object.defineProperty(unchanged, 'body', { value: new Blob().stream() }),
  );
  // A rebuilt response would throw here, as 304 allows no body.
  expect((await fetchWatched('/', {})).status).toBe(304);
});
