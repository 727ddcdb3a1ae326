const FRAME_END = /\r?\n\r?\n/;

/** The frames of a stream of server-sent events, one after the other, until it ends. */
export async function* framesIn(reader: ReadableStreamDefaultReader<Uint8Array>): AsyncGenerator<string> {
  const decoder = new TextDecoder();
  let text = '';
  for (;;) {
    const { done, value } = await reader.read();
    if (done) return;
    text += decoder.decode(value, { stream: true });
    for (let end = FRAME_END.exec(text); end; end = FRAME_END.exec(text)) {
      const frame = text.slice(0, end.index);
      text = text.slice(end.index + end[0].length);
      yield frame;
    }
  }
}

/** The text that one event carries; empty for comments, which only keep the stream open. */
export const frameData = (frame: string): string =>
  frame
    .split(/\r?\n/)
    .filter((line) => line.startsWith('data:'))
    .map((line) => line.slice('data:'.length).replace(/^ /, ''))
    .join('\n');
