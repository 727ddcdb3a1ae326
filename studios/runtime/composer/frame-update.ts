import { Color, type Fog, type FogExp2, type Object3D, Vector3 } from 'three';
import type { LibraryContext, NaturalView } from '../offers';
import { applyGameCutaway, restoreGameCutaway } from './game-cutaway';
import { syncSeatPoses } from './seat-copies';
import type { Stage } from './stage';
import { settingsOf } from './stage';
import { surfacePoint } from './surface-point';

/** Longer pauses are slept through. */
const LONGEST_STEP = 0.1;

/** Time as the composed objects know it. */
export function createClock(now = () => performance.now()) {
  let last = 0;
  let elapsed = 0;
  return {
    /** Seconds shown so far, which stand still without motion, and seconds since the last picture. */
    tick(moving: boolean) {
      const time = now();
      const step = last ? Math.min(LONGEST_STEP, Math.max(0, (time - last) / 1000)) : 0;
      last = time;
      if (moving) elapsed += step;
      return { elapsed, step };
    },
    pause() {
      last = 0;
    },
  };
}

function advance(
  stage: Stage,
  { camera }: LibraryContext,
  { elapsed, step }: { elapsed: number; step: number },
) {
  const { objects, roomObject, roomContext, roomView, inspectionEntry } = stage;
  for (const object of objects) {
    // A room opens its walls towards the eye, which it knows in its own frame.
    const view =
      object === roomObject
        ? { position: object.root.worldToLocal(camera.getWorldPosition(new Vector3())) }
        : { camera };
    object.update(elapsed, step, view);
  }
  const asked = settingsOf(stage, inspectionEntry?.id).cameraPreset as NaturalView | undefined;
  const view = stage.mode === 'game' ? 'auto' : roomView !== 'auto' ? roomView : (asked ?? 'auto');
  roomContext?.update(camera, { view });
  syncSeatPoses(stage);
}

/** Remembers how the page had a node before it is put out of sight. */
function show(stage: Stage, node: Object3D, visible: boolean): void {
  if (!stage.visibility.has(node)) stage.visibility.set(node, node.visible);
  node.visible = visible && stage.visibility.get(node)!;
}

function hidePageScene(stage: Stage, { scene, rootTableGroup }: LibraryContext): void {
  const { inspectionObject: alone, tableObject, naturalRoot, seats, group } = stage;
  for (const node of scene.children) {
    if (node === group || node.userData.kvPlacementOutline) continue;
    const kept = node === rootTableGroup ? !tableObject : node === naturalRoot;
    show(stage, node, kept && !alone);
  }
  const taken = new Set(seats.map(({ userData }) => userData.seatIndex));
  for (const node of naturalRoot?.children ?? [])
    if (node.userData.seat && taken.has(node.userData.seatIndex)) show(stage, node, false);
}

/** Prepares one picture of the composition; what it returns puts the page's own settings back. */
export function prepareFrame(
  stage: Stage,
  context: LibraryContext,
  time: { elapsed: number; step: number },
): () => void {
  const { scene, renderer } = context;
  restoreGameCutaway(stage, renderer);
  advance(stage, context, time);
  hidePageScene(stage, context);

  const { instances, rendererOwner, inspectionObject, roomObject, tableObject } = stage;
  const owner =
    (rendererOwner && instances.get(rendererOwner)) || inspectionObject || roomObject || tableObject;
  const wanted = owner?.renderSettings;
  const { background, fog, environment } = scene;
  const { toneMappingExposure, physicallyCorrectLights } = renderer;
  scene.background = wanted?.background ?? new Color(0x0a1224);
  scene.fog = null;
  scene.environment = wanted?.environment ?? environment;
  renderer.toneMappingExposure = wanted?.exposure || 1.12;
  renderer.physicallyCorrectLights = true;
  applyGameCutaway(stage, renderer, surfacePoint(stage));

  return () => {
    restoreGameCutaway(stage, renderer);
    Object.assign(scene, { background, fog: fog as Fog | FogExp2 | null, environment });
    Object.assign(renderer, { toneMappingExposure, physicallyCorrectLights });
  };
}
