import { mkdir, mkdtemp, readdir, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { bringBack, copyAside } from './former-build';

test('the files of a build outlive the next build, and no other', async () => {
  const folder = await mkdtemp(join(tmpdir(), 'korvane-test-'));
  const bundle = join(folder, 'bundle');
  const build = async (...names: string[]) => {
    const aside = await copyAside(bundle);
    await rm(bundle, { recursive: true, force: true });
    await mkdir(bundle);
    for (const name of names) await writeFile(join(bundle, name), name);
    if (aside) await bringBack(aside, bundle);
    return readdir(bundle);
  };
  expect(await build('font', 'talk-1')).toEqual(['font', 'talk-1']);
  expect(await build('font', 'talk-2')).toEqual(['font', 'talk-1', 'talk-2']);
  expect(await build('font', 'talk-3')).toEqual(['font', 'talk-2', 'talk-3']);
  await rm(folder, { recursive: true });
});
