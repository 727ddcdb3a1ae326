import { existsSync } from 'node:fs';
import { copyFile, mkdtemp, readdir, rm, stat, utimes } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join, resolve } from 'node:path';
import type { Plugin } from 'vite';

/** The date of a file that has outlived its build. It doesn't outlive the next one. */
const OUTLIVED = new Date(0);

/** Copies the files of the last build, which the next one is about to remove. */
export async function copyAside(bundle: string): Promise<string | undefined> {
  if (!existsSync(bundle)) return undefined;
  const aside = await mkdtemp(join(tmpdir(), 'korvane-former-'));
  for (const name of await readdir(bundle)) {
    const { mtimeMs } = await stat(join(bundle, name));
    if (mtimeMs !== OUTLIVED.getTime()) await copyFile(join(bundle, name), join(aside, name));
  }
  return aside;
}

/** Puts back what the new build has no more. */
export async function bringBack(aside: string, bundle: string): Promise<void> {
  for (const name of await readdir(aside)) {
    const path = join(bundle, name);
    if (existsSync(path)) continue;
    await copyFile(join(aside, name), path);
    await utimes(path, OUTLIVED, OUTLIVED);
  }
  await rm(aside, { recursive: true });
}

/**
 * Whoever has a page open while a new version is built goes on with it: the parts that it downloads later, like the
 * conversation, stay there until the build after.
 */
export function formerBuild(): Plugin {
  let bundle = '';
  let aside: string | undefined;
  return {
    name: 'korvane-former-build',
    apply: 'build',
    configResolved({ root, build: { outDir, assetsDir } }) {
      bundle = join(resolve(root, outDir), assetsDir);
    },
    async buildStart() {
      aside = await copyAside(bundle);
    },
    closeBundle: {
      sequential: true,
      order: 'post',
      async handler() {
        if (aside) await bringBack(aside, bundle);
        aside = undefined;
      },
    },
  };
}
