import { readdirSync, statSync } from 'node:fs';
import { readFile } from 'node:fs/promises';
import { extname, join, relative, sep } from 'node:path';
import { promisify } from 'node:util';
import { gzip } from 'node:zlib';
import type { Context } from 'hono';
import type { Env } from '../core/http';
import type { Services } from '../services';
import { markPage } from './page-mark';

const TYPES: Record<string, string> = {
  '.css': 'text/css; charset=utf-8',
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.json': 'application/json; charset=utf-8',
  '.png': 'image/png',
  '.svg': 'image/svg+xml',
  '.webmanifest': 'application/manifest+json; charset=utf-8',
  '.webp': 'image/webp',
  '.wasm': 'application/wasm',
  '.wav': 'audio/wav',
  '.woff': 'font/woff',
  '.woff2': 'font/woff2',
};

const isText = (type: string) => /^(text|application)\/|svg/.test(type);
const compress = promisify(gzip);

interface PageFile {
  path: string;
  type: string;
  etag: string;
  zipped?: Promise<Buffer>;
}

function listFiles(folder: string): Map<string, PageFile> {
  const files = new Map<string, PageFile>();
  for (const entry of readdirSync(folder, { recursive: true, withFileTypes: true })) {
    if (!entry.isFile()) continue;
    const path = join(entry.parentPath, entry.name);
    const name = relative(folder, path).split(sep).join('/');
    const { size, mtimeMs } = statSync(path);
    const etag = `"${size.toString(36)}-${Math.trunc(mtimeMs).toString(36)}"`;
    const file = { path, type: TYPES[extname(name)] ?? 'application/octet-stream', etag };
    files.set(`/${name}`, file);
    if (name.endsWith('index.html')) files.set(`/${name.slice(0, -'index.html'.length)}`, file);
  }
  return files;
}

/** Answers with the file at this address, which begins with a slash; with nothing when there is none. */
export type Folder = (c: Context<Env>, address: string) => Promise<Response | undefined>;

/** A build empties the folder and fills it again. */
const buildTime = (folder: string) => statSync(folder).mtimeMs;

/**
 * A built application. An address is looked up in a list of its files: no request can climb out of the folder. The list
 * is made anew when a page is asked for after another build.
 */
export function openFolder(folder: string): Folder {
  let builtAt = buildTime(folder);
  let files = listFiles(folder);

  return async (c, address) => {
    const isPage = address.endsWith('/') || address.endsWith('.html');
    if (isPage && buildTime(folder) !== builtAt) {
      builtAt = buildTime(folder);
      files = listFiles(folder);
    }
    const index = files.get('/');
    const file = files.get(decodePath(address));
    if (!file) return undefined;
    // Bundled files carry their digest in their name and never change; the others are asked for again.
    const lasting = address.startsWith('/bundle/');
    c.header('Cache-Control', lasting ? 'public, max-age=31536000, immutable' : 'no-cache');
    c.header('X-Content-Type-Options', 'nosniff');
    if (file === index) {
      return c.html(markPage(await readFile(file.path, 'utf8'), new URL(c.req.url).origin));
    }
    c.header('ETag', file.etag);
    if (c.req.header('If-None-Match') === file.etag) return c.body(null, 304);
    c.header('Content-Type', file.type);
    if (isText(file.type) && /\bgzip\b/.test(c.req.header('Accept-Encoding') ?? '')) {
      file.zipped ??= readFile(file.path).then((content) => compress(content));
      c.header('Content-Encoding', 'gzip');
      c.header('Vary', 'Accept-Encoding');
      return c.body(new Uint8Array(await file.zipped));
    }
    const content = new Uint8Array(await readFile(file.path));
    const range = byteRange(c.req.header('Range'), content.length);
    if (!range) return c.body(content);
    c.header('Content-Range', `bytes ${range.first}-${range.last}/${content.length}`);
    return c.body(content.subarray(range.first, range.last + 1), 206);
  };
}

/** Serves the built application to everybody. */
export function registerPages({ api }: Pick<Services, 'api'>, folder: string): void {
  const answer = openFolder(folder);
  api.get('*', async (c, next) => (await answer(c, c.req.path)) ?? next());
}

/** Some browsers play a sound only when they get it piece by piece. */
function byteRange(header: string | undefined, size: number): { first: number; last: number } | undefined {
  const [, first, last] = /^bytes=(\d+)-(\d*)$/.exec(header ?? '') ?? [];
  if (first === undefined || Number(first) >= size) return undefined;
  return { first: Number(first), last: Math.min(size - 1, last ? Number(last) : size - 1) };
}

function decodePath(path: string): string {
  try {
    return decodeURIComponent(path);
  } catch {
    return '';
  }
}
