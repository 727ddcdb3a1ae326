import type { Context } from 'hono';
import { type Env, Refusal } from './http';
import { REQUESTS, SIZES } from './limits';

/** The most that a page sends to this address. */
const sizeFor = (path: string): number =>
  REQUESTS.find(([addresses]) => addresses.test(path))?.[1] ?? SIZES.request;

const tooLarge = () =>
  new Refusal(413, 'C’est trop lourd pour le serveur. Essayez avec moins de texte ou une image plus petite.');

/**
 * Reads what was sent, straight from the connection: the stream that a `Request` makes of it costs more than all that a
 * move asks of the server. Who asks is looked up once everything has arrived: a slow sender's account may be gone by
 * then. Also, the connection serves the next request only once this one has been read to its end.
 */
export async function receive(c: Context<Env>): Promise<void> {
  const { req, env } = c;
  if (req.method !== 'POST') return;
  const most = sizeFor(req.path);
  if (Number(req.header('Content-Length')) > most) throw tooLarge();
  if (!env?.incoming) {
    if ((await req.arrayBuffer()).byteLength > most) throw tooLarge();
    return;
  }
  const pieces: Buffer[] = [];
  let size = 0;
  for await (const piece of env.incoming) {
    size += piece.length;
    if (size > most) {
      c.header('Connection', 'close');
      throw tooLarge();
    }
    pieces.push(piece);
  }
  const { buffer, byteOffset, byteLength } = Buffer.concat(pieces);
  const content = buffer.slice(byteOffset, byteOffset + byteLength);
  // The cache holds promises, whatever its type says.
  req.bodyCache.arrayBuffer = Promise.resolve(content) as never;
}
