import { createHash } from 'node:crypto';
import { mkdir, readdir, readFile, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { FURNITURE } from '../../app/older/templates/furniture';

const FOLDER = 'public/assets/models';
const STAMP = join(FOLDER, 'stamp');
/** All that the models are drawn with. */
const SOURCES = ['tools/models', 'app/older/templates', 'tools/natural', 'objects/kit'];

async function sourcesDigest(): Promise<string> {
  const hash = createHash('sha256');
  for (const folder of SOURCES)
    for (const file of (await readdir(folder)).sort())
      if (/(?<!\.test)\.ts$/.test(file)) hash.update(file).update(await readFile(join(folder, file)));
  return hash.digest('hex');
}

/** Makes the models of the in-page room and their manifests, unless those at hand come from these sources. */
export async function buildModels(): Promise<void> {
  const digest = await sourcesDigest();
  if ((await readFile(STAMP, 'utf8').catch(() => '')) === digest) return;
  await mkdir(FOLDER, { recursive: true });
  const save = (name: string, content: unknown) =>
    writeFile(join(FOLDER, `${name}.json`), JSON.stringify(content));

  for (const [name, draw] of Object.entries(FURNITURE)) {
    const piece = draw();
    piece.updateMatrixWorld(true);
    await save(name, piece.toJSON());
  }
  await save('reference-models', {
    schemaVersion: 1,
    purpose: 'Models that may stand in every room without a further look.',
    status: 'awaiting-source-conversion',
    models: [],
  });
  await save('review-models', { models: [] });
  await writeFile(STAMP, digest);
}
