import { mkdir, writeFile } from 'node:fs/promises';
import { dirname } from 'node:path';
import { MeshoptEncoder, MeshoptSimplifier } from 'meshoptimizer';
import { seeded } from '../../objects/kit/canvas';
import type { ReferenceModelItem } from '../../older/room3d/model-manifest';
import { FURNITURE } from '../../older/templates/furniture';
import { MODELS } from './list';
import { type Facts, makeModel, NO_FACTS } from './make';

// Makes the models and the simple furniture of the in-page room anew, with their manifests; the files are committed.
//   npm run build:models

/** The same files every time: what looks like chance here always falls alike. */
Math.random = seeded(20);
await Promise.all([MeshoptEncoder.ready, MeshoptSimplifier.ready]);

const FOLDER = 'public/assets/models';

async function save(path: string, content: Buffer | string) {
  await mkdir(dirname(path), { recursive: true });
  await writeFile(path, content);
}

const MARK = /[0-9a-f]{8}(?:-[0-9a-f]{4}){3}-[0-9a-f]{12}/g;

for (const [name, draw] of Object.entries(FURNITURE)) {
  const piece = draw();
  piece.updateMatrixWorld(true);
  // The library names its things by chance; here they count, and stay apart from those of other documents.
  const marks = new Map<string, string>();
  const text = JSON.stringify(piece.toJSON()).replace(MARK, (mark) => {
    if (!marks.has(mark)) marks.set(mark, `${name}-${marks.size}`);
    return marks.get(mark)!;
  });
  await save(`${FOLDER}/${name}.json`, text);
}

const models: ReferenceModelItem[] = [];
for (const { id, height, draw, isFigure = false, note } of MODELS) {
  const referenceFile = `assets/references/${id}.webp`;
  const file = `assets/models/${id}.glb`;
  const original = `.cache/models/${id}.glb`;
  let facts: Facts = NO_FACTS;
  if (draw) {
    const made = makeModel(draw(), isFigure);
    await save(`public/${file}`, made.file);
    await save(original, made.original);
    facts = made.facts;
    console.log(
      `${String(Math.ceil(facts.bytes / 1000)).padStart(6)} kB  ${facts.triangles} triangles  ${id}`,
    );
  }
  models.push({
    ...{ id, reference: referenceFile, referenceFile, file, original, ...facts },
    ...{ status: 'awaiting-visual-review', rotation: 0, height },
    ...(note && { runtime: false, runtimeNote: note }),
  });
}
await save(`${FOLDER}/review-models.json`, `${JSON.stringify({ models }, null, 2)}\n`);
await save(
  `${FOLDER}/reference-models.json`,
  `${JSON.stringify(
    {
      schemaVersion: 1,
      purpose: 'Models that may stand in every room without a further look.',
      status: 'awaiting-source-conversion',
      models: [],
    },
    null,
    2,
  )}\n`,
);
