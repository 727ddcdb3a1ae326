/*
 * Brings the viewer to the item and settings that a message asks for. `configure` numbers each
 * call, lets `take` write the request into the shared `viewer` state, and then shows either an
 * older object or, through `showPrepared`, one built by a loaded module. Since loading and drawing
 * take time, a newer call may overtake an older one; `isWanted` tells the older call to give up.
 * Success is reported as `configured` for prepared models, and a failure of the latest call as
 * `error`.
 */
import * as THREE from 'three';
import { legacyObjectItems, objectDefinitions } from '../../shared/object-library';
import { isPreparedModelId } from '../../shared/object-library-ids';
import type { ObjectDefinition } from '../../shared/object-registry';
import { OBJECT_MODELS } from '../../shared/object-registry-data';
import type { ViewerAction } from '../../shared/protocol/object-viewer';
import { asRecord } from '../../shared/values';
import { fixModelRendering } from '../runtime/composer/render-fixes';
import { createModuleLoader } from '../runtime/composer/runtime-objects';
import { assertGraphics } from '../runtime/graphics-loss';
import { drawInPeace } from '../runtime/shaders';
import { applyAppearance } from './appearance';
import { classicFaceTexture, faceAddress, RANKS } from './classic-faces';
import { drawFrame, ensureEngine, keepDrawing } from './engine';
import { showOlderObject } from './older-objects';
import { releaseObject } from './release';
import { updateSwitcher } from './room-views';
import { report, type ShownItem, showStatus, viewer } from './state';
import { valuesFor } from './values';

type Configuration = Extract<ViewerAction, { type: 'configure' }>;

/**
 * Looked up by id; if two definitions shared one, the later would win.
 */
const known = new Map<string, ObjectDefinition>(
  objectDefinitions(legacyObjectItems()).map((definition) => [definition.id, definition]),
);

/** Decks show the spades where they ask for a joker of a rank. */
const jokerFaces = Object.fromEntries(
  RANKS.map((rank) => [`assets/cards/jokers-${rank}.webp`, faceAddress(`spades-${rank}`)]),
);

const loadModule = createModuleLoader();

/**
 * Runs without a pause, so two calls cannot mix their state here. It throws for an unknown id
 * before `item` and `values` are replaced.
 */
function take(wanted: Configuration): ShownItem {
  const { item, requestId, role, allowedModelIds, values, resourceUrls } = wanted;
  viewer.requestId = requestId;
  viewer.reduceMotion = Boolean(wanted.reduceMotion);
  const definition = known.get(item.id);
  if (!definition) throw new Error('Ce modèle ne fait pas partie des collections contrôlées.');
  const { configSchema, presentationCommands, resourceRefs, collection } = definition;
  viewer.role = role === 'player' ? 'player' : 'admin';
  viewer.allowedIds = Array.isArray(allowedModelIds) ? allowedModelIds : OBJECT_MODELS.map(({ id }) => id);
  // The message may override fields of the definition, such as a label, but the four fields spread
  // last are put back from the definition.
  const shown: ShownItem = {
    ...definition,
    ...item,
    ...{ configSchema, presentationCommands, resourceRefs, collection },
  };
  viewer.item = shown;
  viewer.values = valuesFor(shown, values);
  // The joker faces come last and replace addresses of the same name in the message.
  viewer.resourceUrls = { ...asRecord(resourceUrls), ...jokerFaces } as Record<string, string>;
  showStatus('');
  viewer.isDisposed = false;
  viewer.isActive = true;
  return shown;
}

/** Shows an object, or the one that is shown with other settings. Only the latest call answers. */
export async function configure(message: Configuration): Promise<void> {
  // If call 1 is still loading when call 2 raises the ticket to 2, `isWanted` of call 1 turns
  // false for good.
  const ticket = ++viewer.ticket;
  const isWanted = () => ticket === viewer.ticket && !viewer.isDisposed;
  try {
    const item = take(message);
    // Compared before anything is shown, because `showPrepared` sets `shownId` to the new id.
    const hasChanged = item.id !== viewer.shownId;
    if (hasChanged) viewer.roomView = 'exterior';
    updateSwitcher();
    if (item.legacy) await showOlderObject(item, hasChanged, isWanted);
    else await showPrepared(item, isWanted);
    keepDrawing();
  } catch (failure) {
    // An overtaken call fails silently, so its message cannot cover the newer object.
    if (!isWanted()) return;
    const { message } = failure as Error;
    showStatus(message);
    report({ type: 'error', message });
  }
}

async function showPrepared(item: ShownItem, isWanted: () => boolean): Promise<void> {
  if (!isPreparedModelId(item.id)) throw new Error('Modèle inconnu.');
  const { resourceUrls } = viewer;
  const address = resourceUrls[`runtime/${item.collection}.js`];
  // Accepts only a blob address made under the page's own origin; a missing entry or an ordinary
  // web address ends in the error.
  if (!address?.startsWith(`blob:${location.origin}/`))
    throw new Error('Le moteur vérifié de ce modèle manque.');
  const module = await loadModule(item, { resourceUrls }, isWanted);
  if (!module) return;

  if (viewer.object && item.id === viewer.shownId) {
    // Read before `configure` is called, to compare the old settings with the new ones. Only these
    // three keys move the camera; a change of colour, say, leaves the view alone.
    const before = viewer.object.config;
    viewer.object.configure(viewer.values);
    const isReframed = ['cameraPreset', 'cameraMode', 'galleryMode'].some(
      (key) => before[key] !== viewer.values[key],
    );
    applyAppearance({ reframe: isReframed });
  } else {
    // The old object goes before the new one is made, since both would use the same scene.
    releaseObject();
    const { scene, camera, renderer } = ensureEngine();
    viewer.object = module.createCollectionObject(THREE, {
      id: item.id,
      config: viewer.values,
      presentation: 'studio',
      scene,
      camera,
      renderer,
      resourceUrls,
      classicFaceTexture,
      classicFaces: viewer.role === 'player',
      allowedModelIds: viewer.allowedIds,
    });
    // Set only after creation has succeeded, so a constructor that throws does not leave its id
    // marked as shown.
    viewer.shownId = item.id;
    applyAppearance({ reframe: true });
  }
  fixModelRendering(viewer.object.root, item.id);
  await drawInPeace(drawFrame, isWanted);
  // The wait for the drawing may have let a newer call in, so the question is asked again before
  // the page and the application are told about this item.
  if (!isWanted()) return;
  // Stands before the report, so that an error thrown here reaches the catch in `configure`
  // instead of following a message of success.
  assertGraphics(ensureEngine().renderer);
  document.body.dataset.modelId = item.id;
  report({ type: 'configured', id: item.id });
}
