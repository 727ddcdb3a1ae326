/*
 * Carries out the commands that reach the viewer. `runCommand` looks the tool up and offers its
 * action to a nested viewer, or else to the camera, and only what the camera does not know goes on
 * to `runHere`. There it recentres, inspects a part or asks the object itself, whose answer may
 * change settings, move the camera or request another model.
 */
import { Box3, Vector3 } from 'three';
import type { CollectionObject } from '../../objects/contract';
import type { ViewerAction } from '../../shared/protocol/object-viewer';
import { isFiniteNumber } from '../../shared/values';
import { fixModelRendering } from '../runtime/composer/render-fixes';
import { applyAppearance, frameObject } from './appearance';
import { moveCamera, placeCamera } from './camera-presets';
import { refreshBounds } from './navigation';
import { playCardSound } from './sounds';
import { report, showStatus, viewer } from './state';
import { toolsOf, valuesFor } from './values';

const CENTRED = ['resetCamera', 'camera-reset', 'recenter'];

/** Looks at one part from near by: the one that is asked for by its number, else the next. */
function inspectPart(wanted: unknown): void {
  const { object, engine, focus } = viewer;
  const parts = object?.inspectables ?? [];
  // After the last part it starts over. A focus that is not in the list gives -1 + 1, hence the
  // first part; an empty list gives NaN, finds no part and ends below, as does a number out of
  // range.
  const next = focus ? (parts.indexOf(focus) + 1) % parts.length : 0;
  const index = isFiniteNumber(wanted) ? wanted : next;
  const part = parts[index];
  if (!part || !engine) return;
  viewer.focus = part;
  refreshBounds();
  const bounds = new Box3().setFromObject(part);
  // The distance is 1.7 times the part's diagonal: 1.7 for a diagonal of 1, but 0.4 rather than
  // 0.17 for one of 0.1.
  const radius = Math.max(0.4, bounds.getSize(new Vector3()).length() * 1.7);
  const target = bounds.getCenter(new Vector3()).toArray() as [number, number, number];
  placeCamera(engine.camera, engine.controls, { theta: 0.5, phi: 1.1, radius, target });
  showStatus(part.userData.name || part.name || `Élément ${index + 1}`);
}

/** The object changed itself; everybody who keeps its settings hears of it. */
function keepChanges(): void {
  const { object, item, values } = viewer;
  // The object's config is spread last and so wins over the older settings.
  viewer.values = valuesFor(item!, { ...values, ...object!.config });
  object!.configure(viewer.values);
  fixModelRendering(object!.root, item!.id);
  // The camera stays where the user has put it.
  applyAppearance({ reframe: false });
  report({ type: 'change', id: item!.id, values: viewer.values });
}

function runHere(object: CollectionObject, action: string, values: Record<string, unknown> = {}): void {
  if (CENTRED.includes(action)) frameObject();
  else if (action === 'inspectPart') inspectPart(values.index);
  else {
    const result = object.command(action, values);
    if (result?.config) keepChanges();
    if (result?.hostAction === 'frameGallery' || result?.hostAction === 'cameraConfig')
      applyAppearance({ reframe: true });
    // The model is not switched here; the request is only reported.
    if (result?.hostAction === 'selectModel' && result.id) report({ type: 'select-model', id: result.id });
    void playCardSound(action);
  }
}

export function runCommand({ key, toolKey = key, values }: Extract<ViewerAction, { type: 'command' }>): void {
  const { item, role, nested, engine, object } = viewer;
  if (!item) return;
  const tools = toolsOf(item);
  // Asking for an own property keeps inherited names such as `constructor` from passing as tools.
  const tool = Object.hasOwn(tools, toolKey) ? tools[toolKey] : undefined;
  if (tool?.type !== 'command' || (role === 'player' && tool.allowed === false)) return;
  const action = tool.action ?? key;
  // `moveCamera` comes first and returns true for its own steps, so an object never receives an
  // action such as `zoomIn`.
  if (nested) nested.run(action);
  else if (engine && object && !moveCamera(engine.camera, engine.controls, action))
    runHere(object, action, values);
}
