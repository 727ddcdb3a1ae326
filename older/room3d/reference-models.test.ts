import { createHash } from 'node:crypto';
import { readFileSync } from 'node:fs';
import { Box3, type BufferGeometry, type Material, Mesh, type Object3D, Vector3 } from 'three';
import { beforeEach, expect, test, vi } from 'vitest';
import type { ReferenceModelManifest } from './model-manifest';
import {
  fitReferenceTable,
  instantiateReferenceModel,
  loadModelLibrary,
  pruneModelLibrary,
} from './reference-models';

// Reads the published models as a browser would; only their pictures stay closed.

const REVIEW = 'assets/models/review-models.json';
const { models }: ReferenceModelManifest = JSON.parse(readFileSync(`public/${REVIEW}`, 'utf8'));
let asked: string[] = [];
let broken = '';
let manifests: Record<string, unknown> = {};

async function answer(request: string | { url: string }) {
  const url = typeof request === 'string' ? request : request.url;
  // Pictures packed inside a model are fetched through blob addresses; they get an empty reply and
  // stay out of the list of requests.
  if (url.startsWith('blob:')) return new Response('');
  asked.push(url);
  if (broken && url.includes(broken)) return new Response('', { status: 500 });
  if (url in manifests) return Response.json(manifests[url]);
  const bytes = readFileSync(`public/${url.split('?')[0]}`);
  // Without a body that can be followed, as some servers send it.
  return {
    ok: true,
    status: 200,
    json: async () => JSON.parse(`${bytes}`),
    // A Node buffer may be a view into a larger block of memory. The copy makes sure that the
    // array buffer holds this file and nothing else.
    arrayBuffer: async () => Uint8Array.from(bytes).buffer,
  };
}

beforeEach(() => {
  vi.stubGlobal('self', globalThis);
  vi.stubGlobal('fetch', answer);
  // Node's own Request refuses relative addresses, which the loader uses here. Keeping the url is
  // enough for the answer function.
  vi.stubGlobal(
    'Request',
    class {
      constructor(readonly url: string) {}
    },
  );
  vi.stubGlobal('createImageBitmap', async () => ({ width: 1, height: 1 }));
  asked = [];
  broken = '';
  manifests = {};
});

const boxOf = (object: Object3D) => new Box3().setFromObject(object, true);

test('every published model is whole, stands on its origin and is as high as it is asked to be', async () => {
  const published = models.filter(({ runtime }) => runtime !== false);
  expect(models).toHaveLength(14);
  expect(published).toHaveLength(11);
  const library = await loadModelLibrary(REVIEW, { includeCandidates: true });
  expect([...library.keys()].sort()).toEqual(published.map(({ id }) => id).sort());
  for (const { id, file, sha256, bytes, height } of published) {
    const content = readFileSync(`public/${file}`);
    // The id stands in the comparison only so that a failure names its model.
    expect([id, createHash('sha256').update(content).digest('hex'), content.length]).toEqual([
      id,
      sha256,
      bytes,
    ]);
    const { min, max } = boxOf(instantiateReferenceModel(library, id, { height })!);
    expect(min.y, id).toBeCloseTo(0, 3);
    expect(max.y, id).toBeCloseTo(height, 3);
    for (const axis of ['x', 'z'] as const) expect(min[axis] + max[axis], id).toBeCloseTo(0, 3);
    // Drawn in its real size, so that nothing around it has to be guessed.
    expect(boxOf(library.get(id)!.scene).max.y, id).toBeCloseTo(height, 1);
  }

  const table = fitReferenceTable(
    instantiateReferenceModel(library, 'table-home', { height: 3, rotation: 1 })!,
  );
  const sides = boxOf(table).getSize(new Vector3()).toArray();
  // The fit measures the table as it stands, so the earlier height of 3 and the turn leave no
  // trace. The height of 1.04 shows as 1 after rounding.
  expect(sides.map((side) => Number(side.toFixed(1)))).toEqual([4.8, 1, 2.6]);
  expect(() => instantiateReferenceModel(library, 'table-home', { height: 0 })).toThrow(RangeError);
  expect(() => fitReferenceTable(table, { width: Number.NaN })).toThrow('Dimensions de table invalides.');
});

test('a library holds what it was asked for, once, and gives back what it forgets', async () => {
  expect((await loadModelLibrary()).size).toBe(0);
  // Without candidates nothing comes back, so no model of this manifest is both verified and meant
  // for use at runtime.
  expect((await loadModelLibrary(REVIEW)).size).toBe(0);
  const wanted = { ids: ['chair-club', 'mascot-royal', 'background-lounge'], includeCandidates: true };
  const library = await loadModelLibrary(REVIEW, wanted);
  expect([...library.keys()]).toEqual(['chair-club']);
  // A missing model is noticed before the height is checked, hence null and no RangeError for the
  // 0.
  expect(instantiateReferenceModel(library, 'mascot-royal', { height: 0 })).toBeNull();

  const gone = new Set<unknown>();
  const held: (BufferGeometry | Material)[] = [];
  library.get('chair-club')!.scene.traverse((part) => {
    if (part instanceof Mesh) held.push(part.geometry, part.material);
  });
  for (const thing of held) (thing as Material).addEventListener('dispose', () => gone.add(thing));
  pruneModelLibrary(library, ['chair-club']);
  expect(gone.size).toBe(0);
  pruneModelLibrary(library, []);
  // The set counts each thing once and the list counts it per mesh, so equal numbers also require
  // that no two meshes of the chair share a geometry or material.
  expect([gone.size, library.size]).toEqual([held.length, 0]);
  asked = [];
  await loadModelLibrary(REVIEW, { ...wanted, library });
  // The manifest is still remembered from before, so the forgotten chair is the only request.
  expect(asked).toEqual([expect.stringMatching(/chair-club\.glb\?v=[0-9a-f]{64}$/)]);
});

test('what failed is asked for again, and no model comes from elsewhere', async () => {
  const item = models.find(({ id }) => id === 'object-hourglass')!;
  // The invented hash gives the file an address that the first test has not already cached.
  const list = (file: string) => ({ models: [{ ...item, file, sha256: 'again', status: 'verified' }] });
  manifests = { 'one.json': list(item.file), 'away.json': list('https://example.org/a.glb') };
  broken = 'one.json';
  await expect(loadModelLibrary('one.json')).rejects.toThrow('Catalogue de modèles 3D indisponible.');
  // The manifest now loads and only the model fails; the next call must ask for that model again.
  broken = '.glb';
  await expect(loadModelLibrary('one.json')).rejects.toThrow();
  broken = '';
  expect((await loadModelLibrary('one.json')).size).toBe(1);
  await expect(loadModelLibrary('away.json')).rejects.toThrow(
    'Fichier GLB local invalide : object-hourglass',
  );
});
