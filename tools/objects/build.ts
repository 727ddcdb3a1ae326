/*
 * Makes the files that describe and serve the objects: the drawing code as bundles, the fonts, the
 * list of files and two generated modules. `buildObjects` first compares a digest of the sources
 * with the stamp of the last build and stops when they agree. Otherwise it checks the previews,
 * gathers the contents in memory and writes them, then the modules and the list. The stamp comes
 * at the very end, so a build that breaks off leaves the old one in place. Paths start at the
 * working directory, which has to be the top folder of the project.
 */
import { createHash } from 'node:crypto';
import { existsSync } from 'node:fs';
import { mkdir, readdir, readFile, writeFile } from 'node:fs/promises';
import { dirname, join } from 'node:path';
import { pathToFileURL } from 'node:url';
import { BUILD_STAMP, FILE_LIST, OBJECT_FILES } from '../../server/files/object-files';
import type { ObjectModelRow, ResourceFile } from '../../shared/object-registry';
import {
  collectionRecord,
  modelId,
  modelRows,
  previewPath,
  resourcePaths,
  runtimePath,
  SOURCES,
} from './collections';
import { FONTS, fontLicense, fontPath, readFont, readFontLicense } from './fonts';
import { bundleRuntime } from './runtime';

const REGISTRY = 'shared/object-registry-data.ts';
const KINDS = 'shared/prepared-models-data.ts';
const STAMP = join(OBJECT_FILES, BUILD_STAMP);

const sha256 = (data: Buffer | string) => createHash('sha256').update(data).digest('hex');

/**
 * An ending that is missing here would give a file without a type, so a new kind of resource needs
 * its line.
 */
const MIMES: Record<string, string> = {
  js: 'text/javascript',
  webp: 'image/webp',
  ttf: 'font/ttf',
  txt: 'text/plain',
};

const packageFile = (name: string) => `node_modules/${name}/package.json`;

/** One digest of everything that the registry is made from. */
async function sourcesDigest(): Promise<string> {
  const folders = ['objects', 'tools/objects'];
  const lists = await Promise.all(
    folders.map((folder) => readdir(folder, { recursive: true, withFileTypes: true })),
  );
  // The package files are there because another version of the bundler or of a font can change the
  // output without touching a source. Sorting makes the digest independent of the order in which
  // folders are read.
  const files = lists
    .flat()
    .filter((entry) => entry.isFile() && /(?<!\.test)\.ts$|\.webp$/.test(entry.name))
    .map((entry) => join(entry.parentPath, entry.name))
    .concat(['vite', ...new Set(FONTS.map(({ slug }) => `@fontsource/${slug}`))].map(packageFile))
    .sort();
  // The path is part of each line, so a renamed file changes the digest too.
  const digests = await Promise.all(files.map(async (file) => `${file} ${sha256(await readFile(file))}`));
  return sha256(digests.join('\n'));
}

/**
 * Collects every missing picture before it throws, so one run names them all. `buildObjects` calls
 * it before the first write, and a failure here leaves the earlier output as it was.
 */
function checkPreviews() {
  const missing = SOURCES.flatMap(({ id: collection, models }) =>
    models.map(({ number, name }) => ({ id: modelId(collection, number), name })),
  ).filter(({ id }) => !existsSync(join('objects', previewPath(id))));
  if (!missing.length) return;
  const lines = missing.map(({ id, name }) => `  ${name}: objects/${previewPath(id)}`);
  const ids = missing.map(({ id }) => id).join(' ');
  throw new Error(
    `These objects have no picture yet:\n${lines.join('\n')}\nMake it with: npm run photograph:objects ${ids}`,
  );
}

async function contents(): Promise<Map<string, Buffer>> {
  const made = new Map<string, Buffer>();
  await Promise.all([
    ...SOURCES.map(async ({ id }) => made.set(runtimePath(id), Buffer.from(await bundleRuntime(id)))),
    ...FONTS.flatMap((font) => [
      readFont(font).then((data) => made.set(fontPath(font), data)),
      readFontLicense(font).then((data) => made.set(fontLicense(font), data)),
    ]),
  ]);
  // From here `made` has to be complete: a path not found in it is read from the objects folder
  // instead. Promise.all keeps the order of the paths, whichever read ends first.
  const paths = resourcePaths();
  return new Map(
    await Promise.all(
      paths.map(async (path) => [path, made.get(path) ?? (await readFile(join('objects', path)))] as const),
    ),
  );
}

/** Bundles the drawing code, unpacks the fonts, and writes the registry with every file's digest. */
export async function buildObjects(): Promise<void> {
  const digest = await sourcesDigest();
  // If one of the three is gone, the stamp counts as empty, which no digest equals, and everything
  // is built anew.
  const stamp = [REGISTRY, KINDS, STAMP].every(existsSync) ? await readFile(STAMP, 'utf8') : '';
  if (stamp === digest) return;

  checkPreviews();
  const files = new Map<string, ResourceFile>();
  for (const [path, data] of await contents()) {
    const mime = MIMES[path.split('.').pop()!]!;
    files.set(path, { path, mime, sha256: sha256(data), bytes: data.length });
    await mkdir(dirname(join(OBJECT_FILES, path)), { recursive: true });
    await writeFile(join(OBJECT_FILES, path), data);
  }
  await writeFile(REGISTRY, registryModule(files));
  await writeFile(KINDS, kindsModule());
  await writeFile(join(OBJECT_FILES, FILE_LIST), JSON.stringify([...files.values()]));
  // Last: a running server takes the new files when this one changes.
  await writeFile(STAMP, digest);
}

/** The first download needs to know which models exist, and nothing else of them. */
function kindsModule(): string {
  const lists = SOURCES.map((source) => {
    const kinds = new Map(source.models.map(({ number, kind }) => [number, kind]));
    const list = Array.from({ length: Math.max(...kinds.keys()) }, (_, index) => kinds.get(index + 1) ?? '-');
    // A kind equal to the one before becomes an empty word. Stool, stool, a gap and bench are
    // joined as stool, nothing, dash and bench, with two spaces after stool, so a reader has to
    // split at single spaces.
    const runs = list.map((kind, index) => (kind === list[index - 1] ? '' : kind));
    return `  '${source.id}': '${runs.join(' ')}',`;
  });
  return `// Made by tools/objects/build.ts; changes here are lost.

/** The kind of each number of a collection: nothing where it is that of the number before, - where no model has it. */
export const PREPARED_KINDS: Readonly<Record<string, string>> = {
${lists.join('\n')}
};
`;
}

function registryModule(files: Map<string, ResourceFile>): string {
  const collections = SOURCES.map((source) => collectionRecord(source, files));
  // Both lists follow the order of SOURCES, so the index finds the hash of the model's own
  // collection.
  const rows = SOURCES.flatMap((source, index) => modelRows(source, collections[index]!.sourceHash));
  // Most models share what is written in these, so the page that loads this file gets each only once.
  const shared = new Map(
    (['presentation', 'configSchema', 'defaults', 'presentationCommands'] as const).map((key) => [
      key as string,
      [...new Set(rows.flatMap((row) => (row[key] ? [JSON.stringify(row[key])] : [])))],
    ]),
  );
  // Writes a model as source text. A shared field becomes its place in the SHARED list; the same
  // JSON text went into that list, so `indexOf` finds it.
  const row = (model: ObjectModelRow) =>
    `  { ${Object.entries(model)
      .map(([key, value]) => {
        const text = JSON.stringify(value);
        return `${key}: ${shared.has(key) ? `SHARED.${key}[${shared.get(key)!.indexOf(text)}]!` : text}`;
      })
      .join(', ')} },`;
  // In the generated module, the settings, defaults, tools and commands that a row lacks are taken
  // from its collection when the module is loaded.
  return `// Made by tools/objects/build.ts; changes here are lost.
import type { ObjectCollection, ObjectModel, ObjectModelRow, ResourceFile } from './object-registry';

export const OBJECT_REGISTRY_VERSION = 2;

export const OBJECT_COLLECTIONS: ObjectCollection[] = ${JSON.stringify(collections)};

type Shared = 'presentation' | 'configSchema' | 'defaults' | 'presentationCommands';
const SHARED: { [Key in Shared]: NonNullable<ObjectModelRow[Key]>[] } = {
${[...shared].map(([key, texts]) => `  ${key}: [\n${texts.map((text) => `    ${text},`).join('\n')}\n  ],`).join('\n')}
};

const MODEL_ROWS: ObjectModelRow[] = [
${rows.map(row).join('\n')}
];

const collectionsById = new Map(OBJECT_COLLECTIONS.map((collection) => [collection.id, collection]));

export const OBJECT_MODELS: ObjectModel[] = MODEL_ROWS.map((row) => {
  const collection = collectionsById.get(row.collection)!;
  return {
    ...row,
    configSchema: row.configSchema ?? collection.configSchema,
    defaults: row.defaults ?? collection.defaults,
    sourceTools: row.sourceTools ?? collection.sourceTools,
    presentationCommands: row.presentationCommands ?? collection.presentationCommands,
  };
});

export const OBJECT_RESOURCE_FILES: ResourceFile[] = [
${[...files.values()].map((file) => `  ${JSON.stringify(file)},`).join('\n')}
];
`;
}

// Builds only when started as a script; an import just gets `buildObjects`.
if (import.meta.url === pathToFileURL(process.argv[1] ?? '').href) await buildObjects();
