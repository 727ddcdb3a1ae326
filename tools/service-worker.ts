import { createHash } from 'node:crypto';
import { readdir, readFile, writeFile } from 'node:fs/promises';
import { join, relative, resolve, sep } from 'node:path';
import { build, type Plugin, type Rolldown } from 'vite';
import { INTERFACE_VERSION } from '../shared/version.ts';
import { OLDEST_BROWSERS } from './oldest-browsers.ts';

/** The oldest Android application that can show this interface. */
const MINIMUM_NATIVE_CODE = 46;
const PAGES = ['index.html', 'migration-status.html'];
/** Sounds, 3D pages, portraits, rooms, Pimlo's other clothes, rare letters: they are stored once somebody uses them. */
const ON_DEMAND =
  /^assets\/((audio|audio-data|textures|models|references|avatars)\/|room-|salon-|card-mascot-|home-screen)|-latin-ext-/;

const digest = (content: string | Buffer) => createHash('sha256').update(content).digest('hex');

async function digests(folder: string): Promise<Record<string, string>> {
  const entries = await readdir(folder, { recursive: true, withFileTypes: true });
  const paths = entries.filter((entry) => entry.isFile()).map((entry) => join(entry.parentPath, entry.name));
  const names = await Promise.all(
    paths.map(async (path) => [relative(folder, path).split(sep).join('/'), digest(await readFile(path))]),
  );
  return Object.fromEntries(names.sort(([a], [b]) => (a! < b! ? -1 : 1)));
}

/** Scripts, styles and fonts that the application's own page can ever load. */
function reached(bundle: Rolldown.OutputBundle): Set<string> {
  const files = new Set<string>();
  const visit = (name: string) => {
    const chunk = bundle[name];
    if (files.has(name) || chunk?.type !== 'chunk') return;
    files.add(name);
    const { importedCss, importedAssets } = chunk.viteMetadata!;
    for (const style of importedCss) files.add(style);
    for (const asset of importedAssets) if (asset.endsWith('.woff2')) files.add(asset);
    for (const next of [...chunk.imports, ...chunk.dynamicImports]) visit(next);
  };
  for (const chunk of Object.values(bundle))
    if (chunk.type === 'chunk' && PAGES.some((page) => chunk.facadeModuleId?.endsWith(`/${page}`)))
      visit(chunk.fileName);
  return files;
}

/** The worker is one plain script: not every browser lets one of this kind import others. */
async function workerScript(id: string, files: Record<string, string>): Promise<string> {
  const result = await build({
    configFile: false,
    logLevel: 'warn',
    publicDir: false,
    define: { BUNDLE: JSON.stringify({ id, files }) },
    build: {
      write: false,
      target: OLDEST_BROWSERS,
      rolldownOptions: {
        input: join(import.meta.dirname, '../worker/sw.ts'),
        output: { format: 'iife', entryFileNames: 'sw.js' },
      },
    },
  });
  const [bundle] = [result].flat() as Rolldown.RolldownOutput[];
  return bundle!.output[0].code;
}

/**
 * What makes the built page an application that installs, opens without a connection and notices new versions: the
 * service worker with the list of what it stores, and the files by which browsers and the Android application know
 * this version. All of it is read off what was built.
 */
export function serviceWorker(): Plugin {
  let folder = '';
  return {
    name: 'korvane-service-worker',
    transformIndexHtml: (page) => page.replace('%VERSION%', INTERFACE_VERSION),
    configResolved({ root, build: { outDir } }) {
      folder = resolve(root, outDir);
    },
    writeBundle: {
      sequential: true,
      order: 'post',
      async handler(_, bundle) {
        const write = (name: string, content: string) => writeFile(join(folder, name), content);
        const modules = [...reached(bundle)].filter((file) => !ON_DEMAND.test(file)).sort();
        await write('version.json', JSON.stringify({ version: INTERFACE_VERSION }));
        // For browsers without a worker; the page has loaded some of them already, and has them at hand.
        await write('ahead.json', JSON.stringify(modules));
        const files = await digests(folder);
        const stored = Object.keys(files).filter(
          (file) =>
            modules.includes(file) ||
            PAGES.includes(file) ||
            ['app.webmanifest', 'version.json'].includes(file) ||
            (file.startsWith('assets/') && !ON_DEMAND.test(file)),
        );
        const short = (digest: string) => digest.slice(0, 12);
        const script = await workerScript(
          short(digest(JSON.stringify(files))),
          Object.fromEntries(stored.map((file) => [file, short(files[file]!)])),
        );
        await write('sw.js', script);
        const manifest = {
          version: INTERFACE_VERSION,
          sequence: 0,
          minimumNativeCode: MINIMUM_NATIVE_CODE,
          files: { ...files, 'sw.js': digest(script) },
        };
        await write('native-bundle.json', JSON.stringify(manifest));
      },
    },
  };
}
