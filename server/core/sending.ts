import { createReadStream } from 'node:fs';
import { readFile } from 'node:fs/promises';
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

async function* inTurn(pieces: Iterable<Buffer> | AsyncIterable<Buffer>): AsyncIterable<Buffer> {
  for await (const piece of pieces) {
    await new Promise<void>((go) => {
      if (waiting.push(go) === 1) setImmediate(callNext);
    });
    yield piece;
  }
}

/** Answers with one piece after the other, as fast as they are taken: whoever reads slowly fills no memory. */
export function sendPieces(c: Context<Env>, pieces: Iterable<Buffer> | AsyncIterable<Buffer>, size: number) {
  c.header('Content-Length', String(size));
  return c.body(Pieces.from(inTurn(pieces)) as ReadableStream);
}

/** It is opened when the first piece is taken: never, when somebody only asks how long it is. */
async function* read(path: string, start: number, end: number): AsyncIterable<Buffer> {
  yield* createReadStream(path, { start, end });
}

export interface StoredFile {
  path: string;
  size: number;
}

interface Part {
  first: number;
  last: number;
}

/** Answers with a file, or with a part of it. */
export async function sendFile(c: Context<Env>, { path, size }: StoredFile, part?: Part) {
  if (part) {
    c.status(206);
    c.header('Content-Range', `bytes ${part.first}-${part.last}/${size}`);
  }
  const { first, last } = part ?? { first: 0, last: size - 1 };
  if (size > SHORT) return sendPieces(c, read(path, first, last), last + 1 - first);
  return c.body((await readFile(path)).subarray(first, last + 1));
}
