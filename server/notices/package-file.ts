import { createReadStream, statSync } from 'node:fs';
import { Readable } from 'node:stream';
import type { Context } from 'hono';
import { type Env, Refusal } from '../core/http';

/** Sends an Android application, piece by piece: it is large. */
export function sendPackage(c: Context<Env>, path: string): Response {
  const size = statSync(path, { throwIfNoEntry: false })?.size;
  if (size === undefined) throw new Refusal(404, 'L’application Android n’est pas disponible ici.');
  return c.body(Readable.toWeb(createReadStream(path)) as ReadableStream, 200, {
    'Content-Type': 'application/vnd.android.package-archive',
    'Content-Disposition': 'attachment; filename="korvane.apk"',
    'Content-Length': String(size),
    'Cache-Control': 'no-cache',
  });
}
