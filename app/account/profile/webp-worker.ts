/*
 * Encodes one picture per message and answers undefined if that fails.
 */
import encode from '@jsquash/webp/encode';

addEventListener('message', async ({ data: [picture, quality] }: MessageEvent<[ImageData, number]>) => {
  postMessage(await encode(picture, { quality }).catch(() => undefined));
});
