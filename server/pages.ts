/*
 * Maps the files below a folder to web addresses at start and answers GET requests from that map.
 * A file's bytes are read at its first full answer, and its gzip form is made at the first one
 * that accepts it; both then stay in memory on the page's entry. An address that is not in the map
 * goes on to the next handler.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { extname, join, relative, sep } from 'node:path';
import { gzipSync } from 'node:zlib';
import type { Api } from './http';

const TYPES: Record<string, string> = {
  '.css': 'text/css; charset=utf-8',
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.json': 'application/json; charset=utf-8',
  '.png': 'image/png',
  '.svg': 'image/svg+xml',
  '.webmanifest': 'application/manifest+json; charset=utf-8',
  '.webp': 'image/webp',
  '.wav': 'audio/wav',
  '.woff': 'font/woff',
  '.woff2': 'font/woff2',
};

/**
 * What gets compressed. 'image/svg+xml' matches by its second half, and so does
 * 'application/octet-stream', the type of unlisted extensions; PNG, WebP, WAV and fonts go out as
 * they are.
 */
const isText = (type: string) => /^(text|application)\/|svg/.test(type);

interface Page {
  path: string;
  type: string;
  etag: string;
  plain?: Buffer;
  zipped?: Buffer;
}

/**
 * Serves the built application. The files are listed once at start, and an address is looked up in that list:
 * no request can climb out of the folder.
 */
export function registerPages(api: Api, folder: string): void {
  const started = Date.now().toString(36);
  const pages = new Map<string, Page>();
  for (const entry of readdirSync(folder, { recursive: true, withFileTypes: true })) {
    if (!entry.isFile()) continue;
    const path = join(entry.parentPath, entry.name);
    const name = relative(folder, path).split(sep).join('/');
    const type = TYPES[extname(name)] ?? 'application/octet-stream';
    // The start time makes the tags of an earlier run invalid. The number is the size of the map
    // so far: an index.html that comes first gets 0 and fills two entries, so the next file gets
    // 2.
    const page = { path, type, etag: `"${started}-${pages.size}"` };
    pages.set(`/${name}`, page);
    if (name.endsWith('index.html')) pages.set(`/${name.slice(0, -'index.html'.length)}`, page);
  }

  api.get('*', (c, next) => {
    const page = pages.get(decodePath(c.req.path));
    if (!page) return next();
    // Bundled files carry their digest in their name and never change; the others are asked for again.
    c.header(
      'Cache-Control',
      c.req.path.startsWith('/bundle/') ? 'public, max-age=31536000, immutable' : 'no-cache',
    );
    c.header('ETag', page.etag);
    c.header('X-Content-Type-Options', 'nosniff');
    // The headers above also belong to a 304, and the file is not even read for it.
    if (c.req.header('If-None-Match') === page.etag) return Promise.resolve(c.body(null, 304));
    page.plain ??= readFileSync(page.path);
    c.header('Content-Type', page.type);
    if (isText(page.type) && /\bgzip\b/.test(c.req.header('Accept-Encoding') ?? '')) {
      page.zipped ??= gzipSync(page.plain);
      c.header('Content-Encoding', 'gzip');
      c.header('Vary', 'Accept-Encoding');
      return Promise.resolve(c.body(new Uint8Array(page.zipped)));
    }
    return Promise.resolve(c.body(new Uint8Array(page.plain)));
  });
}

/**
 * A broken escape such as '%zz' makes decodeURIComponent throw, and the catch keeps that from
 * failing the request.
 */
function decodePath(path: string): string {
  try {
    return decodeURIComponent(path);
  } catch {
    return '';
  }
}
