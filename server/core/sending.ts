import { closeSync, createReadStream, fstatSync, openSync, readFileSync } from 'node:fs';
import { finished } from 'node:stream';
import { ReadableStream as Pieces } from 'node:stream/web';
import type { Context } from 'hono';
import type { Env } from './http';

/** To hand over something in pieces takes longer than to send all of it, when it is shorter than this. */
const SHORT = 64 * 1024;

/** So many pieces go out before the server looks who else has come, however many are waited for. */
const AT_ONCE = 8;
const waiting: (() => void)[] = [];

function callNext(): void {
  for (const go of waiting.splice(0, AT_ONCE)) go();
  if (waiting.length) setImmediate(callNext);
}

/**
 * Ends with the last of the promised bytes. The pieces say only a moment later that no more of them come, and by then a
 * browser has asked for the next thing over the same connection.
 */
async function* inTurn(
  pieces: Iterable<Buffer> | AsyncIterable<Buffer>,
  size: number,
): AsyncIterable<Buffer> {
  let left = size;
  for await (const piece of pieces) {
    await new Promise<void>((go) => {
      if (waiting.push(go) === 1) setImmediate(callNext);
    });
    yield piece;
    left -= piece.length;
    if (left <= 0) return;
  }
}

/** Answers with one piece after the other, as fast as they are taken: whoever reads slowly fills no memory. */
export function sendPieces(c: Context<Env>, pieces: Iterable<Buffer> | AsyncIterable<Buffer>, size: number) {
  c.header('Content-Length', String(size));
  return c.body(Pieces.from(inTurn(pieces, size)) as ReadableStream);
}

/** Some browsers play a sound only when they get it piece by piece. */
function byteRange(header: string | undefined, size: number): { first: number; last: number } | undefined {
  const [, from, to] = /^bytes=(\d+)-(\d*)$/.exec(header ?? '') ?? [];
  const first = Number(from);
  const last = Math.min(size - 1, to ? Number(to) : size - 1);
  return first <= last ? { first, last } : undefined;
}

/**
 * Answers with a file, or with the part of it that the `Range` header names. It is opened before its length is told: at any
 * moment a new build may put another one in its place.
 */
export function sendFile(c: Context<Env>, path: string, range?: string): Response {
  const file = openSync(path, 'r');
  const { size } = fstatSync(file);
  const part = byteRange(range, size);
  if (part) {
    c.status(206);
    c.header('Content-Range', `bytes ${part.first}-${part.last}/${size}`);
  }
  const { first, last } = part ?? { first: 0, last: size - 1 };
  if (size > SHORT) {
    const content = createReadStream(path, { fd: file, start: first, end: last });
    // Some only ask how long it is, and others leave before the first piece, or have left already.
    if (c.env?.outgoing) finished(c.env.outgoing, () => content.destroy());
    return sendPieces(c, content, last + 1 - first);
  }
  try {
    return c.body(new Uint8Array(readFileSync(file)).subarray(first, last + 1));
  } finally {
    closeSync(file);
  }
}
