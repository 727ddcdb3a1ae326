/** The server says something every 15 seconds, if only that it is there. */
const LONGEST_SILENCE = 40_000;

/**
 * A response whose body breaks when nothing has come for too long. A network can go without a word, and what
 * was opened over it would then wait for ever beside a table that went on.
 */
export function watched(response: Response, signal?: AbortSignal | null): Response {
  if (!response.body) return response;
  let timer: ReturnType<typeof setTimeout> | undefined;
  const stop = () => clearTimeout(timer);
  const listen = (controller: TransformStreamDefaultController) => {
    stop();
    timer = setTimeout(() => controller.error(new Error('The stream has fallen silent.')), LONGEST_SILENCE);
  };
  const body = response.body.pipeThrough(
    new TransformStream<Uint8Array, Uint8Array>({
      start: listen,
      transform(chunk, controller) {
        listen(controller);
        controller.enqueue(chunk);
      },
      flush: stop,
    }),
  );
  signal?.addEventListener('abort', stop);
  return new Response(body, response);
}
