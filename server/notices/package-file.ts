/*
 * Answers with the Android application as a download under a fixed name, or with 404 where the
 * file is absent.
 */
import { existsSync } from 'node:fs';
import type { Context } from 'hono';
import { type Env, Refusal } from '../core/http';
import { sendFile } from '../core/sending';

/** Sends an Android application, piece by piece: it is large. */
export function sendPackage(c: Context<Env>, path: string): Response {
  if (!existsSync(path)) throw new Refusal(404, 'L’application Android n’est pas disponible ici.');
  c.header('Content-Type', 'application/vnd.android.package-archive');
  c.header('Content-Disposition', 'attachment; filename="korvane.apk"');
  // A browser may keep the file, but must ask whether it is still current before using it again.
  c.header('Cache-Control', 'no-cache');
  return sendFile(c, path);
}
