/*
 * Fits the orbit camera's limits to what is on show. `legacyNavigationBounds` measures the scene
 * and hands the box to one shared guard, then `constrainLegacyNavigation` applies it, with extra
 * rules for rooms and sparse objects. Constraining does nothing until bounds have been set.
 * Clearing keeps the guard for the next bounds, while disposing drops it and a later call makes a
 * new one.
 */
import { Box3 } from 'three';
import { page } from '../page';
import {
  type CameraNavigation,
  createCameraNavigation,
  geometryBox,
  isMesh,
  navigationBounds,
} from './camera-navigation';
import { isPanorama } from './foundations';
import { ensureNaturalContext } from './natural-context';
import { materialsOf, type SurfacePoint, sparseViewMinimum, sparseViewPoints } from './sparse-view';
import { bridge, currentTable } from './state';

/** Where the floor under a table lies. */
const STUDIO_FLOOR = -1.709;
/** An eye in a room stays this much above what it looks at. */
const ABOVE_TARGET = 0.025;

let guard: CameraNavigation | undefined;
let active = false;
/** One looks around in a room: the eye never sinks below its target. */
let roomOrbit = false;
let sparse: { points: SurfacePoint[]; minimum: number } | undefined;

export const isNavigationActive = (): boolean => active;

function roomBounds(): Box3 {
  const box = new Box3();
  const room = page.kvNaturalRoomRoot;
  room?.updateWorldMatrix(true, true);
  room?.traverseVisible((node) => {
    if (isMesh(node) && !isPanorama(node) && materialsOf(node).some((one) => one.visible && one.colorWrite))
      box.union(geometryBox(node).clone().applyMatrix4(node.matrixWorld));
  });
  return box;
}

/** Curtains and the arched lamp are mostly air. */
function isSparse(): boolean {
  const piece = page.kvNaturalRoomRoot?.userData.config?.inspect;
  return piece?.category === 'curtains' || (piece?.category === 'floorlamp' && piece.model === 'arc');
}

/** Keeps the camera near what is shown: the table, one object, or the room around them. */
export function legacyNavigationBounds(): void {
  if (!bridge.ready || bridge.mode === 'game' || page.kvLibraryActive) return;
  const object = page.kvInspectionObject;
  const inRoom = !object && (bridge.visitMode || ['room', 'interior', 'exterior'].includes(bridge.lastView));
  const bounds = navigationBounds(object ?? currentTable());
  if (inRoom) bounds.union(roomBounds());
  // With nothing to measure, the limits set earlier stay in force.
  if (bounds.isEmpty()) return;

  const context = ensureNaturalContext();
  const outside = Boolean(context) && bridge.naturalView === 'exterior';
  if (inRoom && outside) bounds.union(context!.bounds);
  const room = page.kvNaturalRoomRoot;
  // Outside, the terrain's height comes first, otherwise the context's floor. If that gives
  // nothing, a room with children lends its own height, and failing that the floor is at -1.709.
  const floorY =
    (outside ? context!.terrainWorldY : context?.floorWorldY) ??
    (room?.children.length ? room.position.y : STUDIO_FLOOR);

  guard ??= createCameraNavigation(page.camera, page.controls);
  guard.setBounds({ bounds, mode: inRoom ? 'interior' : 'object', floorY });
  active = true;
  roomOrbit = inRoom && !outside;
  // The minimum is read before constraining raises `minDistance`; read later, it would take a
  // sparse limit for the plain one.
  sparse =
    object && isSparse()
      ? { points: sparseViewPoints(object), minimum: page.controls.minDistance }
      : undefined;
  constrainLegacyNavigation();
}

export function constrainLegacyNavigation(): void {
  if (!guard || !active) return;
  const { camera, controls } = page;
  guard.constrain();
  if (roomOrbit) {
    controls.maxPolarAngle = Math.PI / 2 - ABOVE_TARGET;
    const lowest = controls.target.y + ABOVE_TARGET;
    // The angle alone is not enough close up: at a distance of 0.5 it leaves about 0.0125 of
    // height, so the eye is lifted to 0.025 and turned back to its target.
    if (camera.position.y < lowest) {
      camera.position.y = lowest;
      camera.lookAt(controls.target);
    }
  }
  if (sparse) {
    const free = bridge.universeMode ? page.kvLibraryViewportFrame?.() : undefined;
    controls.minDistance = sparseViewMinimum(camera, controls, sparse.points, sparse.minimum, free);
    // The first pass ran before this `minDistance` was known.
    guard.constrain();
  }
}

export function clearLegacyNavigation(): void {
  if (active) guard?.setBounds(null);
  active = false;
  roomOrbit = false;
  sparse = undefined;
}

export function disposeNavigation(): void {
  guard?.dispose();
  guard = undefined;
  active = false;
}
