/*
 * Assembles a salon, or one inspected object, in a group that is not yet in the scene, and takes
 * such a group apart again. An empty stage is filled step by step: table, room, one prototype for
 * each seat model, decoration, then seat copies and layout, all stored on the stage that the later
 * steps are given. Loading waits between these steps, so a newer configuration can end a build
 * midway. The same release therefore serves half-filled and finished stages.
 */
import {
  Box3,
  DirectionalLight,
  Group,
  HemisphereLight,
  type Light,
  type Object3D,
  type WebGLRenderTarget,
} from 'three';
import type { CollectionObject } from '../../../objects/contract';
import type { LibraryItem } from '../../../shared/object-registry';
import type { StudioConfiguration, ThemeKey } from '../../../shared/protocol/studio';
import type { LibraryContext } from '../offers';
import { createRoomContext } from '../room-context';
import { createStillShadows } from '../still-shadows';
import { decorationSelections, supportOf } from './decor-layout';
import { releaseGameCutaway } from './game-cutaway';
import { type Recipe, seatModel } from './recipe';
import { type createModuleLoader, makeObject, type Presentation } from './runtime-objects';
import { buildSeatClones, removeSeatCopies } from './seat-copies';
import type { Stage } from './stage';
import { layout, releaseFloor } from './stage-layout';

function emptyStage({ key, ...recipe }: Recipe, wanted: StudioConfiguration): Stage {
  const group = new Group();
  group.name = 'Objets préparés · salon Korvane';
  group.userData.kvObjectLibrary = true;
  return {
    ...recipe,
    key,
    mode: wanted.mode ?? 'universe',
    universe: Boolean(wanted.universe),
    reduceMotion: Boolean(wanted.reduceMotion),
    group,
    objects: [],
    instances: new Map(),
    seatPrototypes: new Map(),
    seatIds: [],
    seats: [],
    crowd: [],
    decorEntries: [],
    gameRadius: { x: 0, z: 0 },
    gameSpace: new Box3(),
    hostLights: [],
    visibility: new Map(),
    resting: new WeakSet(),
    roomView: 'auto',
    keepShadows: createStillShadows(),
  };
}

/** A salon without a room has no lamps of its own. */
function hostLights(): Light[] {
  const key = new DirectionalLight(0xfff3df, 4.8);
  key.position.set(4, 7, 6);
  key.castShadow = true;
  key.shadow.mapSize.set(1024, 1024);
  key.shadow.radius = 7;
  key.shadow.normalBias = 0.03;
  const fill = new DirectionalLight(0x9bcaff, 1.2);
  fill.position.set(-5, 3, -5);
  return [new HemisphereLight(0xffffff, 0x1a2940, 1.55), key, fill];
}

/** Thrown through a build when a newer configuration has come in between. */
class Superseded extends Error {}

interface Build {
  context: LibraryContext;
  moduleFor: ReturnType<typeof createModuleLoader>;
  isWanted(): boolean;
}

/**
 * Builds a whole salon out of sight. Nothing comes back, and nothing of it stays, when it is no longer wanted or cannot
 * stand.
 */
export async function buildStage(
  recipe: Recipe,
  wanted: StudioConfiguration,
  build: Build,
): Promise<Stage | undefined> {
  // Created outside the try, so the catch can release whatever was already put on it when a load
  // fails halfway.
  const stage = emptyStage(recipe, wanted);
  try {
    await fill(stage, recipe, build);
    return stage;
  } catch (error) {
    releaseStage(stage, build.context);
    // Being overtaken is an ordinary end and yields undefined. Any other error is passed on to the
    // caller, after the same release.
    if (error instanceof Superseded) return undefined;
    throw error;
  }
}

async function fill(stage: Stage, recipe: Recipe, { context, moduleFor, isWanted }: Build): Promise<void> {
  const { models, library } = recipe;
  const { inspect, count, anchorCount } = recipe.key;
  const make = async (model: LibraryItem, presentation?: Presentation): Promise<CollectionObject> => {
    // A loader that returns nothing counts as overtaken; the throw then leaves the whole fill at
    // once, whichever piece was being made.
    const module = await moduleFor(model, library, isWanted);
    if (!module) throw new Superseded();
    return makeObject(module, model, stage, context, presentation);
  };
  const show = (object: CollectionObject) => {
    stage.group.add(object.root);
    return object;
  };

  // An inspected object stands alone: this branch makes no seats, decoration, layout or host
  // lights.
  if (inspect) {
    const model = models.get(inspect.id)!;
    stage.inspectionObject = show(await make(model, 'studio'));
    stage.inspectionEntry = model;
    stage.rendererOwner = model.id;
    if (model.kind === 'table') stage.table = stage.inspectionObject.root;
  } else {
    const { salon } = library;
    const table = salon.table && models.get(salon.table);
    if (table) {
      stage.tableObject = show(await make(table));
      stage.tableEntry = table;
    }
    const room = salon.interior && models.get(salon.interior);
    if (room) {
      stage.roomObject = show(await make(room));
      stage.roomEntry = room;
    }
    stage.table = stage.tableObject?.root ?? authoredTable(context);
    // Runs to the larger of the two numbers: with a count of 2 and an anchorCount of 6, six places
    // are given a seat id. If all six name one model it is made only once, because the id is noted
    // before the check for an existing prototype.
    for (let index = 0; index < Math.max(count, anchorCount); index++) {
      const entry = seatModel(recipe, index);
      stage.seatIds[index] = entry?.id;
      if (!entry || stage.seatPrototypes.has(entry.id)) continue;
      const object = await make(entry);
      const unmeasured = { scale: 1, ground: 0, box: new Box3() };
      stage.seatPrototypes.set(entry.id, { ...unmeasured, object, entry, nodes: [], last: [], clones: [] });
    }
    for (const { key, item } of decorationSelections(stage)) {
      const object = show(await make(item));
      const { root } = object;
      root.userData.kvPlacementKey = key;
      root.name = `${item.name} · ${key}`;
      const support = supportOf(item);
      stage.decorEntries.push({ key, modelId: item.id, root, object, item, label: item.name, support });
    }
    buildSeatClones(stage);
    layout(stage);
    // A Map keeps the order of insertion, so this is the model of the first place that has one. It
    // becomes the owner only when there is neither a room nor a chosen table.
    const [firstSeat] = stage.seatPrototypes.keys();
    stage.rendererOwner = stage.roomEntry?.id ?? stage.tableEntry?.id ?? firstSeat;
    if (!stage.roomObject) {
      stage.hostLights = hostLights();
      stage.group.add(...stage.hostLights);
    }
  }

  // A context is made for a composed room or an inspected interior. For any other inspected object
  // the instance stays undefined, as roomObject is not set in that branch.
  const instance = stage.inspectionEntry?.kind === 'interior' ? stage.inspectionObject : stage.roomObject;
  const model = stage.inspectionEntry ?? stage.roomEntry;
  if (instance && model)
    stage.roomContext = createRoomContext(instance, { id: model.id, model, parent: stage.group });
}

/** The page's own table, in its full size: it may only just have begun to grow into it. */
function authoredTable({ tableModels, currentTheme, rootTableGroup }: LibraryContext): Object3D {
  const table = tableModels[currentTheme as ThemeKey];
  table?.scale.setScalar(1);
  // Without a model for the current theme, the page's table group takes its place.
  return table ?? rootTableGroup;
}

/** Gives everything back and puts the page's own scene in sight again. */
export function releaseStage(
  stage: Stage,
  { renderer, rootTableGroup }: Pick<LibraryContext, 'renderer' | 'rootTableGroup'>,
): void {
  releaseGameCutaway(stage, renderer);
  stage.roomContext?.dispose();
  // A build that was given up never reached the scene, so its group may have no parent.
  stage.group.parent?.remove(stage.group);
  removeSeatCopies(stage);
  for (const object of stage.objects) object.dispose();
  releaseFloor(stage);
  // A hemisphere light has no shadow, and a directional light gets its map only once its shadow
  // has been rendered, hence the optional steps.
  for (const light of stage.hostLights)
    ((light as DirectionalLight).shadow?.map as WebGLRenderTarget | null)?.dispose();
  // Nodes that have lost their parent since their visibility was noted are left alone, except the
  // root table group, which is restored in either case.
  for (const [node, visible] of stage.visibility)
    if (node.parent || node === rootTableGroup) node.visible = visible;
  stage.group.clear();
}
