import { createHash } from 'node:crypto';
import { copyFile, mkdir, readdir, readFile, rename, rm, stat, utimes, writeFile } from 'node:fs/promises';
import { join, resolve } from 'node:path';
import { promisify } from 'node:util';
import { brotliCompress, constants } from 'node:zlib';
import type { Plugin } from 'vite';

const compress = promisify(brotliCompress);

/** What was compressed before, by the digest of its content: most files are the same from build to build. */
const KEPT = join(import.meta.dirname, '../.cache/brotli');
const KEPT_FOR = 14 * 24 * 60 * 60_000;

/** They are compressed already, or are asked for piece by piece. */
const LEFT_ALONE = /\.(webp|png|jpe?g|woff2?|wav|br)$/;

/** The widest window that browsers unpack: the music repeats itself many megabytes apart. */
const LARGEST_WINDOW = 24;

async function compressed(content: Buffer): Promise<string> {
  const path = join(KEPT, createHash('sha256').update(content).digest('hex'));
  const now = new Date();
  try {
    await utimes(path, now, now);
  } catch {
    const result = await compress(content, {
      params: {
        [constants.BROTLI_PARAM_QUALITY]: constants.BROTLI_MAX_QUALITY,
        [constants.BROTLI_PARAM_LGWIN]: LARGEST_WINDOW,
        [constants.BROTLI_PARAM_SIZE_HINT]: content.length,
      },
    });
    // Builds may run side by side: a file stands under its name only when it is whole.
    const aside = `${path}.${process.pid}`;
    await writeFile(aside, result);
    await rename(aside, path);
  }
  return path;
}

async function forgetOld(): Promise<void> {
  for (const name of await readdir(KEPT)) {
    const { mtimeMs } = await stat(join(KEPT, name));
    if (Date.now() - mtimeMs > KEPT_FOR) await rm(join(KEPT, name), { force: true });
  }
}

/** Lays beside every file that gains by it the same file compressed as `.br`, which the server sends in its place. */
export async function compressFiles(folder: string): Promise<void> {
  await mkdir(KEPT, { recursive: true });
  const entries = await readdir(folder, { recursive: true, withFileTypes: true });
  const paths = entries
    .filter((entry) => entry.isFile() && !LEFT_ALONE.test(entry.name))
    .map((entry) => join(entry.parentPath, entry.name));
  await Promise.all(
    paths.map(async (path) => {
      const content = await readFile(path);
      const smaller = await compressed(content);
      if ((await stat(smaller)).size < content.length) await copyFile(smaller, `${path}.br`);
    }),
  );
  await forgetOld();
}

/** Must come after everything that writes into the built folder. */
export function compressedFiles(): Plugin {
  let folder = '';
  let say: (text: string) => void;
  return {
    name: 'korvane-compressed-files',
    apply: 'build',
    configResolved({ root, build: { outDir }, logger }) {
      folder = resolve(root, outDir);
      say = logger.info;
    },
    writeBundle: {
      sequential: true,
      order: 'post',
      handler() {
        say('compressing files, which takes up to half a minute the first time...');
        return compressFiles(folder);
      },
    },
  };
}
