import { existsSync } from 'node:fs';
import { copyFile, readdir, rename, rm, stat, utimes } from 'node:fs/promises';
import { join, resolve } from 'node:path';
import type { Plugin } from 'vite';

/** The date of a file that has outlived its build. It doesn't outlive the next one. */
const OUTLIVED = new Date(0);

/** Copies into the new bundle what only the former one has. */
async function keepFormer(former: string, bundle: string): Promise<void> {
  for (const name of await readdir(former)) {
    const { mtimeMs } = await stat(join(former, name));
    const path = join(bundle, name);
    if (mtimeMs === OUTLIVED.getTime() || existsSync(path)) continue;
    await copyFile(join(former, name), path);
    await utimes(path, OUTLIVED, OUTLIVED);
  }
}

/**
 * Puts a finished build in the place of the former one. Whoever has a page open goes on with it: the parts that it
 * downloads later, like the conversation, stay there until the build after.
 */
export async function replaceBuild(folder: string, finished: string, assets: string): Promise<void> {
  const former = `${folder}.former`;
  await rm(former, { recursive: true, force: true });
  if (existsSync(join(folder, assets))) await keepFormer(join(folder, assets), join(finished, assets));
  if (existsSync(folder)) await rename(folder, former);
  await rename(finished, folder);
  await rm(former, { recursive: true, force: true });
}

/**
 * Builds beside the folder that a running server may be serving, and exchanges the two when everything is there. It
 * must be the last of those that write into the built folder.
 */
export function replacesFormerBuild(): Plugin {
  let folder = '';
  let finished = '';
  let assets = '';
  let isWritten = false;
  return {
    name: 'korvane-replaces-former-build',
    apply: 'build',
    config: ({ root = '.', build }) => {
      folder = resolve(root, build?.outDir ?? 'dist');
      return { build: { outDir: `${folder}.next`, emptyOutDir: true } };
    },
    configResolved({ build: { outDir, assetsDir } }) {
      [finished, assets] = [outDir, assetsDir];
    },
    writeBundle: {
      sequential: true,
      order: 'post',
      handler() {
        isWritten = true;
      },
    },
    closeBundle: {
      sequential: true,
      order: 'post',
      async handler() {
        if (isWritten) await replaceBuild(folder, finished, assets);
        isWritten = false;
      },
    },
  };
}
