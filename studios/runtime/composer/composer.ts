/*
 * Keeps at most one composed stage and replaces, alters or clears it on request. A configuration
 * is turned into a recipe; if its key equals that of the standing stage, the stage is kept,
 * otherwise a new one is built while the old one stays in place until the swap. Commands go to the
 * object itself, and settings that come back from them take the same path as direct changes. After
 * a swap, a settings change or a departure the page's fields are written anew, and other code can
 * read the composition there.
 */
import type { CollectionObject, CommandResult } from '../../../objects/contract';
import type { DecorLayout } from '../../../shared/decor-placement';
import type { ModelSettings } from '../../../shared/object-registry';
import type { ComposedState, StudioConfiguration } from '../../../shared/protocol/studio';
import { isFiniteNumber, isText } from '../../../shared/values';
import { page, type StudioRuntime } from '../../page';
import type { ComposerResult, LibraryContext } from '../offers';
import { buildStage, releaseStage } from './build-stage';
import { naturalDecor } from './decor-layout';
import { createClock, prepareFrame } from './frame-update';
import { commandOf, libraryCommandAllowed, normalizeLibrarySettings } from './library-settings';
import { fitOlderPieces, olderSize } from './older-pieces';
import { recipeOf } from './recipe';
import { fixModelRendering } from './render-fixes';
import { createModuleLoader, type ModuleLoad, stripExhibition } from './runtime-objects';
import { buildSeatClones, syncSeatPoses } from './seat-copies';
import { type Stage, settingsOf } from './stage';
import { layout } from './stage-layout';
import { createStageView, isCameraStep } from './stage-view';
import { surfacePoint } from './surface-point';

function stateOf(stage: Stage): ComposedState {
  const { mode, key, tableEntry, roomEntry, seats, floorInfo } = stage;
  // These two are handed to the page on their own in expose; the state carries only the rest of
  // the floor's data.
  const { contains, clear, ...floor } = floorInfo ?? {};
  return {
    mode,
    inspect: key.inspect?.id ?? null,
    table: tableEntry?.id ?? null,
    interior: roomEntry?.id ?? null,
    seats: seats.length,
    floor: floorInfo ? (floor as NonNullable<ComposedState['floor']>) : null,
  };
}

/** Tells the rest of the page what is composed, or that nothing is. */
function expose(stage?: Stage): void {
  const floor = stage?.floorInfo;
  const offers: Partial<StudioRuntime> = {
    kvLibraryActive: Boolean(stage),
    kvLibraryTable: stage?.table,
    kvLibraryFloor: stage?.floor,
    kvLibrarySeats: stage?.seats ?? [],
    kvLibraryDecor: stage?.decorEntries ?? [],
    kvLibrarySurfacePoint: stage && (() => surfacePoint(stage)),
    kvLibraryFloorContains: floor?.contains,
    kvLibraryPlacementClear: floor?.clear,
    kvLibraryState: stage && stateOf(stage),
  };
  // Without a stage the fields are still present, as undefined, false or empty lists, so the
  // assignment also wipes what an earlier stage left on the page.
  Object.assign(page, offers);
}

const sameSettings = (one: ModelSettings, other: ModelSettings, keys: string[]) =>
  keys.every((key) => one[key] === other[key]);

/** Builds the player's salon out of prepared objects, in a page that shows its own table otherwise. */
export function createLibraryComposer(context: LibraryContext, load?: ModuleLoad) {
  /** Every configuration takes the next number; whatever began under an older one stops at its next wait. */
  let generation = 0;
  let stage: Stage | undefined;
  const moduleFor = createModuleLoader(load);
  const clock = createClock();
  const view = createStageView(context, () => stage);
  const { fov: ownLens } = context.camera;

  function setLens(fov: number): void {
    context.camera.fov = fov;
    context.camera.updateProjectionMatrix();
  }

  // An object that names no finite field of view leaves the lens as it is. The page's own lens,
  // noted when the composer was created, returns in leave.
  function takeLens(object: CollectionObject | undefined): void {
    const fov = object?.renderSettings.fov;
    if (isFiniteNumber(fov)) setLens(fov);
  }

  function leave(): ComposerResult {
    const left = stage;
    // Cleared before the release, so that the view, which asks for the stage through a function,
    // no longer finds one that is being taken apart.
    stage = undefined;
    expose();
    if (left) {
      releaseStage(left, context);
      setLens(ownLens);
    }
    view.deactivateNavigation();
    return { active: false };
  }

  const resultOf = (shown: Stage, wanted: StudioConfiguration, changed: boolean): ComposerResult => ({
    active: true,
    changed,
    naturalDecor: naturalDecor(shown, wanted),
    naturalSize: olderSize(shown),
    inspect: Boolean(shown.inspectionObject),
  });

  async function configure(next: LibraryContext, wanted: StudioConfiguration): Promise<ComposerResult> {
    // A configuration that composes nothing takes a number as well, so leaving the salon also ends
    // a build that is still waiting.
    const sequence = ++generation;
    const isWanted = () => sequence === generation;
    if (next.scene !== context.scene) throw new Error('Le moteur de salon a changé.');
    // Written into the same object, because the view and the functions here were all given this
    // one and would not notice a replacement.
    Object.assign(context, next);
    const recipe = recipeOf(wanted);
    if (!recipe) return leave();

    // The keys are compared as text, so the order of their properties counts too. A match keeps
    // every loaded object and takes over only the recipe and the two flags.
    if (stage && JSON.stringify(stage.key) === JSON.stringify(recipe.key)) {
      const { reduceMotion, universe } = wanted;
      Object.assign(stage, recipe, { reduceMotion: Boolean(reduceMotion), universe: Boolean(universe) });
      return resultOf(stage, wanted, false);
    }

    const built = await buildStage(recipe, wanted, { context, moduleFor, isWanted });
    // A build can finish and still be outdated when a newer call arrived during its last wait. It
    // never became the current stage, so it has to be released here.
    if (!built || !isWanted()) {
      if (built) releaseStage(built, context);
      return { active: false, cancelled: true };
    }
    const left = stage;
    stage = built;
    // The old stage goes before visibility is noted below: its release shows again what it had
    // hidden. In the reverse order those nodes would be noted as hidden and stay so after the new
    // stage has left.
    if (left) releaseStage(left, context);
    if (stage.mode === 'game') view.deactivateNavigation();
    // Noted before the new group is added, so the group itself is not among the nodes to restore.
    for (const node of context.scene.children) stage.visibility.set(node, node.visible);
    context.scene.add(stage.group);
    expose(stage);
    takeLens(stage.instances.get(stage.rendererOwner ?? ''));
    clock.pause();
    return resultOf(stage, wanted, true);
  }

  /** The seats around the table hold the parts that their model had when they were copied. */
  function copySeatsAnew(shown: Stage, id: string, before: ModelSettings, after: ModelSettings): void {
    const prototype = shown.seatPrototypes.get(id);
    if (!prototype) return;
    const { object, entry } = prototype;
    const shaping = Object.keys(entry.configSchema).filter(
      (key) => entry.configSchema[key]!.scope === 'object',
    );
    // Only settings of scope 'object' count as shape, and only for a model with a finite groundY.
    // If such a setting goes from 1 to 1.2 the copies are rebuilt; a change in another scope does
    // not do that, unless it is paletteIndex.
    const reshaped = isFiniteNumber(object.anchors.groundY) && !sameSettings(before, after, shaping);
    if (reshaped || before.paletteIndex !== after.paletteIndex) buildSeatClones(shown);
  }

  function settings(id: string, values: ModelSettings): ModelSettings {
    const object = stage?.instances.get(id);
    const model = stage?.models.get(id);
    if (!stage || !object || !model) throw new Error('Cet objet n’est pas présent dans le salon.');
    const before = settingsOf(stage, id);
    // Null, undefined, arrays and nested objects are dropped before the merge, so they cannot
    // overwrite an earlier value.
    const plain = Object.entries(values).filter(([, value]) =>
      ['string', 'number', 'boolean'].includes(typeof value),
    );
    const after = normalizeLibrarySettings(
      model,
      { ...before, ...Object.fromEntries(plain) },
      stage.allowedIds,
    );
    const alone = Boolean(stage.inspectionObject);
    // Of two sconces each is an object of its own.
    const twins = stage.decorEntries.filter((piece) => piece.modelId === id).map((piece) => piece.object);
    // The set keeps an object from being configured twice when the instance under this id is also
    // one of the decoration pieces.
    for (const one of new Set([object, ...twins])) {
      one.configure(after);
      fixModelRendering(one.root, id);
      stripExhibition(one, model, alone ? 'studio' : 'object');
    }
    // The composition now is what a configuration with these settings asks for.
    stage.key.settings[id] = after;
    stage.rendererOwner = id;
    takeLens(object);
    // Comes after the model has been configured, since the copies are made from the parts it has
    // now.
    copySeatsAnew(stage, id, before, after);
    syncSeatPoses(stage, true);
    if (!alone) {
      layout(stage);
      fitOlderPieces(stage);
    }
    expose(stage);
    view.cameraView();
    context.emit('object-settings', { id, values: { ...after } });
    return { ...after };
  }

  function command(name: string, payload: Record<string, unknown> = {}): CommandResult {
    // Without an id the command goes to the inspected object, or else to the one that owns the
    // renderer, which is the last one whose settings were changed.
    const id = isText(payload.id) ? payload.id : (stage?.inspectionEntry?.id ?? stage?.rendererOwner ?? '');
    const object = stage?.instances.get(id);
    const model = stage?.models.get(id);
    if (!stage || !object || !model || !libraryCommandAllowed(model, name))
      throw new Error('Cet outil n’est pas autorisé pour cet objet.');
    const result = object.command(commandOf(model, name)!.action, payload) ?? {};
    // Passing through settings normalises the values and brings them to twins and seat copies too.
    if (result.config) settings(id, result.config);
    const { hostAction: action } = result;
    if (!action) return result;
    if (action === 'selectModel' && !stage.allowedIds.includes(result.id ?? ''))
      throw new Error('Le modèle suivant n’est pas publié.');
    if (action === 'frameGallery' || action === 'resetCamera') view.cameraView();
    if (isCameraStep(action)) view.navigate(action);
    // The result is spread last, so an id of its own replaces that of the commanded object: for
    // selectModel the message names the chosen model.
    context.emit('host-action', { id, action, ...result });
    return result;
  }

  return {
    configure,
    settings,
    command,
    cameraView: view.cameraView,
    beforeRender(): (() => void) | undefined {
      if (!stage) return undefined;
      const time = clock.tick(!stage.reduceMotion);
      stage.group.updateMatrixWorld();
      view.updateNavigation();
      return prepareFrame(stage, context, time);
    },
    /** To be called when the furnished room is built, or when the player has arranged everything anew. */
    naturalReady(decorLayout?: DecorLayout): void {
      if (!stage) return;
      const { library } = stage;
      // Both levels are copied, so the library object that came with the recipe keeps its own
      // layout.
      if (decorLayout) stage.library = { ...library, salon: { ...library.salon, decorLayout } };
      stage.naturalRoot = page.kvNaturalRoomRoot;
      fitOlderPieces(stage);
      expose(stage);
    },
    dispose(): void {
      // Outdates builds that are still waiting; they then release their own stage instead of
      // entering the scene after the composer is gone.
      generation++;
      leave();
      view.dispose();
      clock.pause();
    },
    get active() {
      return Boolean(stage);
    },
    get state() {
      return stage;
    },
  };
}

export type LibraryComposer = ReturnType<typeof createLibraryComposer>;
