import { cp, mkdtemp, readdir, readFile, rename, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { INTERFACE_VERSION } from '../shared/version';

export const NEXT_VERSION = '9.0.1';

/**
 * The built pages as a later version would be: another number, another name for every bundled file, and a worker of
 * its own. Returns their folder.
 */
export async function nextVersion(): Promise<string> {
  const folder = await mkdtemp(join(tmpdir(), 'korvane-next-'));
  // What was compressed says what it said before.
  await cp(process.env.KORVANE_TEST_PAGES!, folder, {
    recursive: true,
    filter: (path) => !path.endsWith('.br'),
  });
  const bundle = join(folder, 'bundle');
  const names = await readdir(bundle);
  const renamed = new Map(names.map((name) => [name, name.replace('-', '-next-')]));
  const [former] = /korvane-[0-9a-f]{12}/.exec(await readFile(join(folder, 'sw.js'), 'utf8'))!;
  const named = new RegExp(names.map((name) => name.replaceAll('.', '\\.')).join('|'), 'g');
  const texts = [...names.map((name) => `bundle/${name}`), 'index.html', 'sw.js', 'version.json'];
  for (const file of texts.filter((name) => /\.(js|css|html|json)$/.test(name))) {
    const text = await readFile(join(folder, file), 'utf8');
    const next = text
      .replace(named, (name) => renamed.get(name)!)
      .replaceAll(INTERFACE_VERSION, NEXT_VERSION)
      .replaceAll(former, 'korvane-000000000001');
    await writeFile(join(folder, file), next);
  }
  for (const [name, next] of renamed) await rename(join(bundle, name), join(bundle, next));
  return folder;
}
