/*
 * Keeps libraries of 3D models and makes the copies that stand in the room. Loading goes through
 * two caches of promises, one for manifests and one for model files, which all libraries have in
 * common. A copy is turned, centred and scaled when it is made, and a table can then be stretched
 * and its felt tinted. Copies share geometry with the library's model, so pruning must spare
 * whatever is still on show.
 */
import {
  Box3,
  Color,
  type ColorRepresentation,
  Group,
  type Material,
  Mesh,
  type Object3D,
  Texture,
  Vector3,
} from 'three';
import type { GLTF } from 'three/addons/loaders/GLTFLoader.js';
import { clone as cloneWithBones } from 'three/addons/utils/SkeletonUtils.js';
import { loadModelFile } from './model-file';
import type { ReferenceModelItem, ReferenceModelManifest } from './model-manifest';
import { recolour } from './recolour';
import type { ReferenceLibrary } from './record';

const manifests = new Map<string, Promise<ReferenceModelManifest>>();
const assets = new Map<string, Promise<GLTF>>();

/** Asks once for each address; what failed is asked for again the next time. */
function once<T>(known: Map<string, Promise<T>>, address: string, load: () => Promise<T>): Promise<T> {
  // The promise is stored before it settles, so callers who come at the same time share one
  // request.
  const request = known.get(address) ?? load();
  known.set(address, request);
  request.catch(() => {
    // After a prune, a newer request may stand under this address; an old failure must not remove
    // it.
    if (known.get(address) === request) known.delete(address);
  });
  return request;
}

/**
 * No dot is allowed before the ending, which rules out climbing with `..` as well as other hosts
 * and query strings.
 */
const LOCAL_MODEL = /^assets\/models\/[a-z0-9/_-]+\.glb$/i;
const isPositive = (length: number) => Number.isFinite(length) && length > 0;
/** Measured point by point: a turned model would seem too large otherwise. */
const boxOf = (object: Object3D) => new Box3().setFromObject(object, true);
const sidesOf = (object: Object3D) => boxOf(object).getSize(new Vector3()).toArray();

interface Wanted {
  /** All models of the manifest without it. */
  ids?: readonly string[] | null;
  includeCandidates?: boolean;
  /**
   * Filled in place and also returned; models it already holds are skipped.
   */
  library?: ReferenceLibrary;
}

/** Completes a library with models of a manifest. */
export async function loadModelLibrary(
  manifestUrl = 'assets/models/reference-models.json',
  { ids = null, includeCandidates = false, library = new Map() }: Wanted = {},
): Promise<ReferenceLibrary> {
  const { models } = await once(manifests, manifestUrl, async (): Promise<ReferenceModelManifest> => {
    const reply = await fetch(manifestUrl);
    if (!reply.ok) throw new Error('Catalogue de modèles 3D indisponible.');
    return reply.json();
  });
  const wanted = models.filter(
    ({ id, runtime, status }) =>
      runtime !== false &&
      (status === 'verified' || (includeCandidates && status === 'awaiting-visual-review')) &&
      (ids?.includes(id) ?? true) &&
      !library.has(id),
  );
  // The first failure rejects the whole call, but the other models go on loading and still enter
  // the library.
  await Promise.all(wanted.map((item) => loadModel(item, library)));
  return library;
}

async function loadModel(item: ReferenceModelItem, library: ReferenceLibrary): Promise<void> {
  const { id, file, sha256 } = item;
  if (!LOCAL_MODEL.test(file)) throw new Error(`Fichier GLB local invalide : ${id}`);
  // With the hash in the address, a changed file counts as a new one in the cache.
  const address = sha256 ? `${file}?v=${encodeURIComponent(sha256)}` : file;
  const { scene, animations } = await once(assets, address, () => loadModelFile(address));
  // An empty or flat scene stops here, since later steps divide by these sides.
  if (!sidesOf(scene).every(isPositive)) throw new Error(`Volume 3D invalide : ${id}`);
  library.set(id, { ...item, cacheKey: address, scene, animations });
}

/** One more copy of a model, standing on its origin; null when the library lacks it. */
export function instantiateReferenceModel(
  library: ReferenceLibrary,
  id: string,
  { height = 1, rotation = 0 } = {},
): Group | null {
  const entry = library.get(id);
  if (!entry) return null;
  if (!isPositive(height) || !Number.isFinite(rotation))
    throw new RangeError('Dimensions ou orientation du modèle invalides.');
  // A plain clone would leave skinned meshes tied to the bones of the original.
  const model = cloneWithBones(entry.scene);
  model.rotation.y = rotation;
  model.traverse((part) => {
    if (part instanceof Mesh) part.castShadow = part.receiveShadow = true;
  });
  const instance = new Group().add(model);
  const box = boxOf(model);
  const { x, z } = box.getCenter(new Vector3());
  // The shift is made on the inner model and the scale on the group around it, so the foot stays
  // on the origin at any size. A model from 0.5 to 2.5 moves down by 0.5, and for a height of 1.45
  // the group is scaled by 0.725.
  model.position.sub(new Vector3(x, box.min.y, z));
  instance.scale.setScalar(height / (box.max.y - box.min.y));
  instance.userData = { referenceModel: id, source: entry.reference };
  return instance;
}

/** Stretches a table to the size that chairs and piles are placed around. */
export function fitReferenceTable<O extends Object3D>(
  table: O,
  { width = 4.8, height = 1.04, depth = 2.6 } = {},
): O {
  const size = [width, height, depth];
  const sides = sidesOf(table);
  if (![...size, ...sides].every(isPositive)) throw new RangeError('Dimensions de table invalides.');
  // Multiplies because the table usually carries a scale already: at scale 3 and 2.4 wide it goes
  // to 6 for a width of 4.8. Sides are measured along the room's axes, so the table's own node
  // must not be turned; a turn of the model inside it does no harm.
  table.scale.multiply(new Vector3(...size.map((length, axis) => length / sides[axis]!)));
  table.userData.tableDimensions = { width, height, depth };
  return table;
}

/**
 * Green counts by its lead over the stronger of red and blue: below 0.018 a point keeps its
 * colour, above 0.09 it is fully repainted. The shade carries the painted brightness over to the
 * new colour, and the floor of 0.015 keeps a nearly black felt from dividing by almost nothing.
 */
const FELT = `
  float green = smoothstep(0.018, 0.09, diffuseColor.g - max(diffuseColor.r, diffuseColor.b));
  vec3 weights = vec3(0.2126, 0.7152, 0.0722);
  float shade = dot(diffuseColor.rgb, weights) / max(dot(referenceFeltColor, weights), 0.015);
  diffuseColor.rgb = mix(diffuseColor.rgb, referenceFeltColor * shade, green);`;

/** Gives green felt another colour; its grain, and the wood and brass around it, stay as they are. */
export function tintReferenceFelt<O extends Object3D>(table: O, color: ColorRepresentation): O {
  const felt = new Color(color);
  const change = {
    key: 'korvane-reference-felt-v1',
    declares: 'uniform vec3 referenceFeltColor;',
    values: { referenceFeltColor: { value: felt } },
    paint: FELT,
  };
  recolour(table, { referenceFeltColor: felt.getHexString() }, () => change);
  return table;
}

/** Forgets all models but those to keep, and gives back what they held. */
export function pruneModelLibrary(library: ReferenceLibrary, keep: readonly string[]): void {
  for (const [id, { scene, cacheKey }] of library) {
    if (keep.includes(id)) continue;
    // Parts may share materials and textures; the set disposes of each once.
    const held = new Set<{ dispose(): void }>();
    scene.traverse((part) => {
      if (!(part instanceof Mesh)) return;
      held.add(part.geometry);
      for (const material of [part.material].flat() as Material[]) {
        held.add(material);
        for (const value of Object.values(material)) if (value instanceof Texture) held.add(value);
      }
    });
    for (const thing of held) thing.dispose();
    // Otherwise the next load would get the disposed scene from the cache.
    assets.delete(cacheKey);
    library.delete(id);
  }
}
