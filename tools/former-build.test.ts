/*
 * Puts three builds in place one after another in a temporary folder and checks which files are
 * still served.
 */
import { mkdir, mkdtemp, readdir, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { replaceBuild } from './former-build';

test('the files of a build outlive the next build, and no other', async () => {
  const folder = await mkdtemp(join(tmpdir(), 'korvane-test-'));
  const [served, next] = [join(folder, 'served'), join(folder, 'next')];
  const build = async (...names: string[]) => {
    await mkdir(join(next, 'bundle'), { recursive: true });
    for (const name of names) await writeFile(join(next, 'bundle', name), name);
    await replaceBuild(served, next, 'bundle');
    return readdir(join(served, 'bundle'));
  };
  expect(await build('font', 'talk-1')).toEqual(['font', 'talk-1']);
  expect(await build('font', 'talk-2')).toEqual(['font', 'talk-1', 'talk-2']);
  // `talk-1` got the outlived date when the second build came, so the third drops it, while
  // `talk-2` is carried over for the first time. `font` comes with each build.
  expect(await build('font', 'talk-3')).toEqual(['font', 'talk-2', 'talk-3']);
  await rm(folder, { recursive: true });
});
