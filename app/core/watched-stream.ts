/** The server says something at least every 15 seconds on a stream, if only that it is there. */
const LONGEST_SILENCE = 25_000;
/** Bytes a second that go out on a very bad line. */
const SLOWEST_LINE = 10_000;

/** To such an answer there is nothing more to hear, and no browser takes another body for it than the one that it has. */
const WITHOUT_BODY = [204, 205, 304];

const sizeOf = (body: RequestInit['body']) => (body instanceof Blob ? body.size : String(body ?? '').length);

/**
 * Fetches something and breaks it when nothing has come for too long, however long all of it takes: a network can go
 * without a word, and what was opened over it, or was about to be, would then wait for ever. Nobody sees how much of
 * what is sent has gone out, so a large body has the time that it needs on a slow line.
 */
export async function fetchWatched(
  address: string,
  options: RequestInit,
  longestSilence = LONGEST_SILENCE,
): Promise<Response> {
  const silent = new AbortController();
  let timer: ReturnType<typeof setTimeout> | undefined;
  const stop = () => clearTimeout(timer);
  const listen = (patience = longestSilence) => {
    stop();
    timer = setTimeout(() => silent.abort(new Error('The server has fallen silent.')), patience);
  };
  options.signal?.addEventListener('abort', () => {
    stop();
    silent.abort();
  });
  listen(longestSilence + (1000 * sizeOf(options.body)) / SLOWEST_LINE);
  const response = await fetch(address, { ...options, signal: silent.signal }).catch((error) => {
    stop();
    throw error;
  });
  if (!response.body || WITHOUT_BODY.includes(response.status)) {
    stop();
    return response;
  }
  const body = response.body.pipeThrough(
    new TransformStream<Uint8Array, Uint8Array>({
      start: () => listen(),
      transform(chunk, controller) {
        listen();
        controller.enqueue(chunk);
      },
      flush: stop,
    }),
  );
  return new Response(body, response);
}
