/*
 * Registers the one entry point through which a decoration is ordered by kind and model, as a side
 * effect of being loaded. It checks the order, lets the matching builder fill an empty group, and
 * sets the result on the floor. An unknown order or a builder that fails gives null, upon which
 * addDecoration falls back to its plain piece.
 */
import type { Group } from 'three';
import { page } from '../../../page';
import { isDecoration, type MODELS } from '../configuration';
import { type Blocks, createBlocks, type DecorationTools } from './blocks';
import { books } from './books';
import { frame } from './frames';
import { floorlamp } from './lamps';
import { plant } from './plants';
import { sconces } from './sconces';
import { sideboard } from './sideboards';
import { vase } from './vases';

declare module '../../../page' {
  interface StudioRuntime {
    /** One decoration, standing on its own floor; nothing for a model that is not of its kind. */
    kvBuildDecoration(kind: string, model: string, api: Partial<DecorationTools>): Group | null;
  }
}

/** Only a plant can fail: when its leaves were never loaded. */
type Build = (blocks: Blocks) => unknown;

/**
 * Keyed by MODELS, so a kind or model listed there without a builder does not compile.
 */
const BUILDERS: { [Kind in keyof typeof MODELS]: Record<(typeof MODELS)[Kind][number], Build> } = {
  plant,
  sconces,
  floorlamp,
  sideboard,
  vase,
  books,
  frame,
};

page.kvBuildDecoration = (kind, model, api) => {
  if (!api.T || !isDecoration(kind) || !Object.hasOwn(BUILDERS[kind], model)) return null;
  const { T } = api;
  const root = new T.Group();
  root.name = `Décoration · ${kind} · ${model}`;
  Object.assign(root.userData, { decoration: kind, model });
  const build = (BUILDERS[kind] as Record<string, Build>)[model]!;
  // Most builders return nothing, so the test must be for false itself.
  if (build(createBlocks(api as DecorationTools, root)) === false) return null;

  root.updateWorldMatrix(true, true);
  const lowest = new T.Box3().setFromObject(root).min.y;
  // An empty group has no finite lowest point and is left alone. The children are moved, not the
  // root, because addDecoration sets the root's position afterwards and would undo the shift. The
  // arc lamp's foot starts at 0.025, so its parts go down by that much.
  if (Number.isFinite(lowest) && Math.abs(lowest) > 0.00001)
    for (const part of root.children) part.position.y -= lowest;
  return root;
};
