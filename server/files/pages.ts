import { createHash } from 'node:crypto';
import { createReadStream, readdirSync, statSync } from 'node:fs';
import { readFile } from 'node:fs/promises';
import { extname, join, relative, sep } from 'node:path';
import { setTimeout } from 'node:timers/promises';
import { createGzip } from 'node:zlib';
import type { Context } from 'hono';
import { type Env, isHeld } from '../core/http';
import { isHere } from '../core/network';
import { type StoredFile, sendFile, sendPieces } from '../core/sending';
import type { Services } from '../services';
import { markPage, originInNetwork } from './page-mark';
import { pageHeaders, policyIn } from './page-policy';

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

/** What the build lays beside a file that is smaller when it is compressed. */
const COMPRESSED = '.br';

interface PageFile extends StoredFile {
  type: string;
  compressed?: StoredFile;
  digest?: Promise<string>;
  zipped?: Promise<Buffer[]>;
}

function listFiles(folder: string): Map<string, PageFile> {
  const entries = readdirSync(folder, { recursive: true, withFileTypes: true }).filter((entry) =>
    entry.isFile(),
  );
  const stored = new Map<string, StoredFile>();
  for (const { parentPath, name } of entries) {
    const path = join(parentPath, name);
    stored.set(path, { path, size: statSync(path).size });
  }
  const files = new Map<string, PageFile>();
  for (const [path, { size }] of stored) {
    if (path.endsWith(COMPRESSED) && stored.has(path.slice(0, -COMPRESSED.length))) continue;
    const name = relative(folder, path).split(sep).join('/');
    const type = TYPES[extname(name)] ?? 'application/octet-stream';
    const file = { path, size, type, compressed: stored.get(path + COMPRESSED) };
    files.set(`/${name}`, file);
    if (name.endsWith('index.html')) files.set(`/${name.slice(0, -'index.html'.length)}`, file);
  }
  return files;
}

/** Answers with the file at this address, which begins with a slash; with nothing when there is none. */
export type Folder = (c: Context<Env>, address: string) => Promise<Response | undefined>;

/** A build brings a new folder. For a moment there is none, between the former one and the new. */
const BETWEEN_FOLDERS = 100;
const buildTime = (folder: string) => statSync(folder).mtimeMs;

/** By its content: a new build leaves most files as they were, and nobody should fetch them again. */
const digestOf = async (path: string) =>
  createHash('sha256')
    .update(await readFile(path))
    .digest('base64url')
    .slice(0, 16);

const isCompressible = ({ compressed, type }: PageFile) => !!compressed || isText(type);

/** In which form the browser gets the file: the smallest that it takes. */
function codingFor(file: PageFile, header = ''): 'br' | 'gzip' | '' {
  const takes = (name: string) =>
    new RegExp(`\\b${name}\\b(?!\\s*;\\s*q=0(\\.0*)?\\s*(,|$))`, 'i').test(header);
  if (file.compressed && takes('br')) return 'br';
  return isCompressible(file) && takes('gzip') ? 'gzip' : '';
}

const PIECE = 128 * 1024;

/** Made once, when somebody asks for it: browsers take Brotli only over a secure connection. */
const zipped = (file: PageFile): Promise<Buffer[]> =>
  (file.zipped ??= createReadStream(file.path)
    .compose(createGzip({ chunkSize: PIECE }))
    .toArray());

/**
 * A built application. An address is looked up in a list of its files: no request can climb out of the folder. The list
 * is made anew after another build.
 */
export function openFolder(folder: string): Folder {
  let builtAt = buildTime(folder);
  let files = listFiles(folder);
  let policy: Promise<string> | undefined;

  const answer: Folder = async (c, address) => {
    if (buildTime(folder) !== builtAt) {
      builtAt = buildTime(folder);
      files = listFiles(folder);
      policy = undefined;
    }
    const index = files.get('/');
    const file = files.get(decodePath(address));
    if (!file) return undefined;
    // Bundled files carry their digest in their name and never change; the others are asked for again.
    const lasting = address.startsWith('/bundle/');
    c.header('Cache-Control', lasting ? 'public, max-age=31536000, immutable' : 'no-cache');
    c.header('X-Content-Type-Options', 'nosniff');
    if (file.type === TYPES['.html'] && index) {
      policy ??= readFile(index.path, 'utf8').then(policyIn);
      for (const [name, value] of Object.entries(pageHeaders(address, await policy))) c.header(name, value);
    }
    if (file === index) {
      const inNetwork = isHere(c) ? originInNetwork(new URL(c.req.url).origin) : undefined;
      return c.html(markPage(await readFile(file.path, 'utf8'), inNetwork));
    }
    const coding = codingFor(file, c.req.header('Accept-Encoding'));
    if (isCompressible(file)) c.header('Vary', 'Accept-Encoding');
    file.digest ??= digestOf(file.path);
    const tag = `"${await file.digest}${coding}"`;
    c.header('ETag', tag);
    if (isHeld(c, tag)) return c.body(null, 304);
    c.header('Content-Type', file.type);
    if (coding) c.header('Content-Encoding', coding);
    if (coding === 'gzip') {
      const pieces = await zipped(file);
      const size = pieces.reduce((sum, { length }) => sum + length, 0);
      return sendPieces(c, pieces, size);
    }
    if (file.compressed && coding) return sendFile(c, file.compressed);
    const isSame = (c.req.header('If-Range') ?? tag) === tag;
    return sendFile(c, file, isSame ? byteRange(c.req.header('Range'), file.size) : undefined);
  };

  return (c, address) =>
    answer(c, address).catch(async (error) => {
      if (error.code !== 'ENOENT') throw error;
      await setTimeout(BETWEEN_FOLDERS);
      return answer(c, address);
    });
}

/** Serves the built application to everybody. */
export function registerPages({ api }: Pick<Services, 'api'>, folder: string): void {
  const answer = openFolder(folder);
  api.get('*', async (c, next) => (await answer(c, c.req.path)) ?? next());
}

/** Some browsers play a sound only when they get it piece by piece. */
function byteRange(header: string | undefined, size: number): { first: number; last: number } | undefined {
  const [, from, to] = /^bytes=(\d+)-(\d*)$/.exec(header ?? '') ?? [];
  const first = Number(from);
  const last = Math.min(size - 1, to ? Number(to) : size - 1);
  return first <= last ? { first, last } : undefined;
}

function decodePath(path: string): string {
  try {
    return decodeURIComponent(path);
  } catch {
    return '';
  }
}
