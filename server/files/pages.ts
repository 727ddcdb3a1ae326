import { createHash } from 'node:crypto';
import { createReadStream, readdirSync, readFileSync, statSync } from 'node:fs';
import { readFile } from 'node:fs/promises';
import { extname, join, relative, sep } from 'node:path';
import { setTimeout } from 'node:timers/promises';
import { createGzip } from 'node:zlib';
import type { Context } from 'hono';
import { type Env, isHeld } from '../core/http';
import { isHere } from '../core/network';
import { sendFile, sendPieces } from '../core/sending';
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

interface PageFile {
  path: string;
  type: string;
  /** Where the build has laid the smaller one. */
  compressed?: string;
  digest?: Promise<string>;
  zipped?: Promise<Buffer[]>;
}

/** A build brings a new folder. For a moment there is none, between the former one and the new. */
const BETWEEN_FOLDERS = 100;
const buildTime = (folder: string) => statSync(folder).mtimeMs;

/** What a build has made, by address. */
function listFiles(folder: string) {
  const builtAt = buildTime(folder);
  const entries = readdirSync(folder, { recursive: true, withFileTypes: true });
  const paths = new Set(
    entries.filter((entry) => entry.isFile()).map(({ parentPath, name }) => join(parentPath, name)),
  );
  const files = new Map<string, PageFile>();
  for (const path of paths) {
    if (path.endsWith(COMPRESSED) && paths.has(path.slice(0, -COMPRESSED.length))) continue;
    const name = relative(folder, path).split(sep).join('/');
    const type = TYPES[extname(name)] ?? 'application/octet-stream';
    const file = { path, type, ...(paths.has(path + COMPRESSED) && { compressed: path + COMPRESSED }) };
    files.set(`/${name}`, file);
    if (name.endsWith('index.html')) files.set(`/${name.slice(0, -'index.html'.length)}`, file);
  }
  return { builtAt, files };
}

/** Answers with the file at this address, which begins with a slash; with nothing when there is none. */
export type Folder = (c: Context<Env>, address: string) => Promise<Response | undefined>;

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
  let build = listFiles(folder);

  const answer: Folder = async (c, address) => {
    if (buildTime(folder) !== build.builtAt) build = listFiles(folder);
    const { files } = build;
    const index = files.get('/');
    const file = files.get(decodePath(address));
    if (!file) return undefined;
    // Bundled files carry their digest in their name and never change; the others are asked for again.
    const lasting = address.startsWith('/bundle/');
    c.header('Cache-Control', lasting ? 'public, max-age=31536000, immutable' : 'no-cache');
    c.header('X-Content-Type-Options', 'nosniff');
    if (file.type === TYPES['.html'] && index) {
      const page = readFileSync(index.path, 'utf8');
      for (const [name, value] of Object.entries(pageHeaders(address, policyIn(page)))) c.header(name, value);
      if (file === index) {
        const inNetwork = isHere(c) ? originInNetwork(new URL(c.req.url).origin) : undefined;
        return c.html(markPage(page, inNetwork));
      }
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
    return sendFile(c, file.path, isSame ? c.req.header('Range') : undefined);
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

function decodePath(path: string): string {
  try {
    return decodeURIComponent(path);
  } catch {
    return '';
  }
}
