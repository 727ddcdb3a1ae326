/** The server says something every 10 seconds, if only that it is there. */
const LONGEST_SILENCE = 25_000;

/**
 * Fetches something whose body lasts, and breaks it when nothing has come for too long. A network can go without a
 * word, and what was opened over it, or was about to be, would then wait for ever beside a table that went on.
 */
export async function fetchWatched(address: string, options: RequestInit): Promise<Response> {
  const silent = new AbortController();
  let timer: ReturnType<typeof setTimeout> | undefined;
  const stop = () => clearTimeout(timer);
  const listen = () => {
    stop();
    timer = setTimeout(() => silent.abort(new Error('The server has fallen silent.')), LONGEST_SILENCE);
  };
  options.signal?.addEventListener('abort', () => {
    stop();
    silent.abort();
  });
  listen();
  const response = await fetch(address, { ...options, signal: silent.signal }).catch((error) => {
    stop();
    throw error;
  });
  const body = response.body?.pipeThrough(
    new TransformStream<Uint8Array, Uint8Array>({
      start: listen,
      transform(chunk, controller) {
        listen();
        controller.enqueue(chunk);
      },
      flush: stop,
    }),
  );
  if (!body) stop();
  return body ? new Response(body, response) : response;
}
