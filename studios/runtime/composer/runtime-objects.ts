import * as THREE from 'three';
import type { CollectionObject, CollectionRuntime } from '../../../objects/contract';
import type { LibraryItem } from '../../../shared/object-registry';
import type { PreparedLibrary } from '../../../shared/protocol/studio';
import { isText } from '../../../shared/values';
import { isMesh } from '../camera-navigation';
import type { LibraryContext } from '../offers';
import { materialsOf } from '../sparse-view';
import { fixModelRendering } from './render-fixes';
import { type Stage, settingsOf } from './stage';

export type Presentation = 'object' | 'studio';

const DELIVERED = /^\/v1\/object-library\/resources\/[0-9a-f]{64}$/;

type Drawn = Pick<LibraryItem, 'collection' | 'resourceRefs'>;
type Downloads = Pick<PreparedLibrary, 'resourceUrls'>;

/** Where the code that draws a model lies. It runs in this page, so it comes from the verified download or not at all. */
export function runtimeUrl(
  { collection, resourceRefs }: Drawn,
  { resourceUrls }: Downloads,
  page = location.href,
): string {
  const path = `runtime/${collection}.js`;
  if (!resourceRefs.includes(path)) throw new Error('Le moteur de cet objet est absent.');
  const address: unknown = resourceUrls[path];
  if (!isText(address)) throw new Error('Les ressources du modèle ne sont pas téléchargées.');
  const url = new URL(address, page);
  const known = url.protocol === 'blob:' || (/^https?:$/.test(url.protocol) && DELIVERED.test(url.pathname));
  if (url.origin !== new URL(page).origin || !known)
    throw new Error('La ressource du modèle ne provient pas du téléchargement contrôlé.');
  return url.href;
}

export type ModuleLoad = (url: string) => Promise<CollectionRuntime>;

/** Loads each module once. Nothing comes back when the answer is no longer wanted. */
export function createModuleLoader(load: ModuleLoad = (url) => import(/* @vite-ignore */ url)) {
  const loading = new Map<string, Promise<CollectionRuntime>>();
  return async function moduleFor(
    model: Drawn,
    library: Downloads,
    isWanted: () => boolean,
  ): Promise<CollectionRuntime | undefined> {
    const url = runtimeUrl(model, library);
    if (!loading.has(url)) {
      const started = load(url);
      loading.set(url, started);
      started.catch(() => loading.delete(url));
    }
    const module = await loading.get(url)!;
    if (!isWanted()) return undefined;
    if (typeof module.createCollectionObject !== 'function' || module.COLLECTION_ID !== model.collection)
      throw new Error('Le moteur reçu ne correspond pas à cet objet.');
    await module.prepareCollectionAssets?.({ resourceUrls: library.resourceUrls, document });
    return isWanted() ? module : undefined;
  };
}

/** In a salon nothing stands on the pedestal of its exhibition. */
export function stripExhibition(
  { root }: CollectionObject,
  { kind }: LibraryItem,
  presentation: Presentation,
): void {
  if (presentation === 'studio' || (kind !== 'table' && kind !== 'furniture')) return;
  for (const part of root.children.slice(0, 3)) {
    if (part.visible || part.type === 'Group' || 'isLight' in part || !isMesh(part)) continue;
    root.remove(part);
    part.geometry.dispose();
    for (const material of materialsOf(part)) material.dispose();
  }
}

/** A light shines towards a node of its own, which has to move along with the object. */
function sourceLightTargets(root: THREE.Object3D): void {
  const targets: THREE.Object3D[] = [];
  root.traverse((node) => {
    const { target } = node as THREE.DirectionalLight;
    if ('isLight' in node && target && !target.parent) targets.push(target);
  });
  if (targets.length) root.add(...targets);
}

/** Frames that pass before an object is first seen, so that nothing is caught halfway. */
const WARM_UP = 45;

/** Brings a model to life for this stage. */
export function makeObject(
  module: CollectionRuntime,
  model: LibraryItem,
  stage: Stage,
  { renderer, camera }: Pick<LibraryContext, 'renderer' | 'camera'>,
  presentation: Presentation = 'object',
): CollectionObject {
  const object = module.createCollectionObject(THREE, {
    id: model.id,
    config: settingsOf(stage, model.id),
    presentation,
    mode: stage.mode,
    renderer,
    camera,
    resourceUrls: stage.library.resourceUrls,
    allowedModelIds: stage.allowedIds,
    classicFaces: true,
  });
  const { root } = object;
  stage.objects.push(object);
  stage.instances.set(model.id, object);
  root.userData.kvLibraryId = model.id;
  fixModelRendering(root, model.id);
  stripExhibition(object, model, presentation);
  sourceLightTargets(root);
  for (let frame = 0; frame < WARM_UP; frame++) object.update(0, 1 / 60, { camera });
  return object;
}
