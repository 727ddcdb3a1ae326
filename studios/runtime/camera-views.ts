import { Box3, MOUSE, type Object3D, Raycaster, TOUCH, Vector3 } from 'three';
import { page } from '../page';
import { isMesh } from './camera-navigation';
import { ensureNaturalContext } from './natural-context';
import { isHoused } from './rendering';
import { cornersOf } from './seat-framing';
import { send } from './send';
import { materialsOf } from './sparse-view';
import { bridge, collection, currentTable, stopGlide } from './state';
import { visibleBounds } from './visible-bounds';

/** The eye of somebody who stands at a table is this much above its surface. */
const ABOVE_TABLE = 0.62;

function allowOrbit(minDistance?: number, maxDistance?: number): void {
  const { camera, controls } = page;
  camera.up.set(0, 1, 0);
  controls.enabled = !page.kvPlacementEditing;
  if (minDistance) controls.minDistance = minDistance;
  if (maxDistance) controls.maxDistance = maxDistance;
}

/** From the middle of an object along a direction, as far away as it takes to see all of it. */
function standBack(object: Object3D, direction: Vector3, share: number, nearest: number) {
  const { fov, aspect } = page.camera;
  object.updateWorldMatrix(true, true);
  const box = new Box3().setFromObject(object);
  const tall = (fov * Math.PI) / 360;
  const narrower = Math.min(tall, Math.atan(Math.tan(tall) * aspect));
  const reach = box.getSize(new Vector3()).length() / 2;
  const distance = Math.max(nearest, (reach / Math.sin(narrower)) * share);
  const target = box.getCenter(new Vector3());
  return { target, eye: target.clone().addScaledVector(direction.normalize(), distance) };
}

function glideTo(eye: Vector3, target: Vector3): void {
  const { cameraTransition: glide, camera, controls } = page;
  glide.startPos.copy(camera.position);
  glide.startTarget.copy(controls.target);
  glide.endPos.copy(eye);
  glide.endTarget.copy(target);
  glide.progress = 0;
  glide.active = true;
}

function placeAt(eye: Vector3, target: Vector3): void {
  stopGlide();
  page.camera.position.copy(eye);
  page.controls.target.copy(target);
  page.camera.lookAt(target);
  page.controls.update();
}

function isSurface(part: Object3D, table: Object3D): boolean {
  if (!isMesh(part) || !materialsOf(part).some((material) => material.colorWrite)) return false;
  for (let node: Object3D | null = part; node; node = node === table ? null : node.parent)
    if (!node.visible || node.userData.kvHiddenClutter) return false;
  return true;
}

/** How high the playing surface lies, felt for from above. */
function surfaceHeight(): number | undefined {
  const table = currentTable();
  if (!table) return undefined;
  const box = page.kvVisibleGameBounds?.(table) ?? new Box3().setFromObject(table);
  const above = box.getCenter(new Vector3()).setY(box.max.y + 1);
  const ray = new Raycaster(above, new Vector3(0, -1, 0));
  return ray.intersectObject(table, true).find(({ object }) => isSurface(object, table))?.point.y;
}

/** Stands in the furnished room, or before the house; false where there is none. */
function naturalCameraView(view: string): boolean {
  if (bridge.mode === 'game' || page.kvLibraryActive || (view !== 'interior' && view !== 'exterior'))
    return false;
  bridge.naturalView = view;
  const context = ensureNaturalContext();
  const preset = context?.viewPreset(view, page.camera);
  if (!context || !preset) return false;
  const { position, target } = preset;
  const surface = view === 'interior' ? surfaceHeight() : undefined;
  if (surface !== undefined) {
    const lift = Math.max(0, surface + ABOVE_TABLE - position.y);
    position.y += lift;
    target.y += lift;
    context.root.userData.kvHostTableSurfaceY = surface;
  }
  allowOrbit();
  placeAt(position, target);
  page.kvNaturalRoomView?.(page.camera);
  context.update(page.camera, { view });
  return true;
}

/** On the salon screen: puts what the camera looks at into the middle of what the screen leaves free. */
function applyUniverseViewport(): void {
  const free = bridge.universeMode ? page.kvLibraryViewportFrame?.() : undefined;
  if (free) {
    const { camera, controls, cameraTransition: glide } = page;
    const { x, y, width, height, fullWidth, fullHeight } = free;
    const eye = glide.active ? glide.endPos : camera.position;
    const target = glide.active ? glide.endTarget : controls.target;
    const offset = eye
      .clone()
      .sub(target)
      .multiplyScalar(Math.max(fullWidth / width, fullHeight / height));
    eye.copy(target).add(offset);
    controls.maxDistance = Math.max(controls.maxDistance, 2 * offset.length());
    camera.far = Math.max(camera.far, 3 * offset.length() + 50);
    const [right, down] = [fullWidth / 2 - x - width / 2, fullHeight / 2 - y - height / 2];
    camera.setViewOffset(fullWidth, fullHeight, right, down, fullWidth, fullHeight);
  }
  page.camera.updateProjectionMatrix();
}

function gameView(): void {
  stopGlide();
  const { camera, controls, currentTheme } = page;
  const layout = page.kvFrameGame?.(currentTable(), camera, controls, page.kvSeatRoster);
  if (layout) send('seat-layout', { ...layout, theme: currentTheme });
}

const CLOSE_UP = { signature: 'grazing', interactive: 'macro' };

/** One of the page's own places; narrow windows see it from farther away. */
function authoredView(view: string): void {
  const room = view === 'room';
  allowOrbit(bridge.visitMode ? 0.12 : bridge.originalMinDistance, bridge.visitMode ? 80 : room ? 40 : 14);
  const preset = { top: 'topdown', detail: CLOSE_UP[collection()] }[view];
  page.setCameraPreset(preset ?? 'orbit');
  if (preset) return;
  if (room) glideTo(new Vector3(7, 5.8, 10), new Vector3(0, -0.4, 0));
  stepBack(room ? 0.9 : 1.5);
}

/** So far from its target that the eye sees all of a box, in a picture that reaches this far to each side at distance 1. */
function distanceFor(box: Box3, eye: Vector3, target: Vector3, wide: number, tall: number): number {
  const away = eye.clone().sub(target).normalize();
  const right = new Vector3(0, 1, 0).cross(away).normalize();
  const up = away.clone().cross(right);
  const distances = cornersOf(box).map((corner) => {
    const from = corner.sub(target);
    return from.dot(away) + Math.max(Math.abs(from.dot(right)) / wide, Math.abs(from.dot(up)) / tall);
  });
  return Math.max(...distances);
}

/** The share of the picture that furniture may fill. */
const FILL = 0.95;

/** Narrow pictures are seen from farther away, and so is furniture around the table. */
function stepBack(share: number): void {
  const { camera, cameraTransition, kvNaturalRoomRoot: furniture } = page;
  const { endPos, endTarget } = cameraTransition;
  const isRoom = Boolean(furniture && isHoused(furniture));
  // On the salon screen the camera steps back once more below, for what the tools cover.
  const free = bridge.universeMode && !isRoom ? page.kvLibraryViewportFrame?.() : undefined;
  const aspect = free ? free.width / free.height : camera.aspect;
  const away = endPos.clone().sub(endTarget);
  if (aspect < 1.5) away.multiplyScalar(share / aspect);
  const box = free && furniture && visibleBounds(furniture);
  if (box && !box.isEmpty()) {
    const half = FILL * Math.tan((camera.fov * Math.PI) / 360);
    const wide = half * Math.max(camera.aspect, aspect);
    const tall = half * Math.max(1, camera.aspect / aspect);
    away.setLength(Math.max(away.length(), distanceFor(box, endPos, endTarget, wide, tall)));
  }
  endPos.copy(endTarget).add(away);
}

function freeView(view: string): void {
  page.camera.clearViewOffset();
  if (page.kvLibraryCamera?.(view)) {
    stopGlide();
    return;
  }
  const table = view === 'catalog' && currentTable();
  const object = view === 'object' && page.kvInspectionObject;
  if (naturalCameraView(view === 'room' ? bridge.naturalView : view)) {
    // The camera stands already.
  } else if (table) {
    table.scale.setScalar(1);
    allowOrbit(0.2, 100);
    const { eye, target } = standBack(table, new Vector3(0.8, 0.7, 1.3), 1.12, 2);
    placeAt(eye, target);
  } else if (object) {
    allowOrbit(0.15, 70);
    const { eye, target } = standBack(object, new Vector3(0.9, 0.58, 1.4), 1.14, 2);
    glideTo(eye, target);
  } else authoredView(view);
  applyUniverseViewport();
}

/** A swing that has not run out yet would carry the camera away from its new place. */
function stopSwing(): void {
  const { controls } = page;
  if (!controls.enableDamping) return;
  controls.enableDamping = false;
  controls.update();
}

/** Brings the camera to a view by its name; an unknown one is the usual look from the side. */
export function cameraView(view: string): void {
  const { controls } = page;
  bridge.lastView = view;
  stopSwing();
  controls.enableDamping = view !== 'game' && !bridge.reduceMotion;
  controls.enablePan = true;
  controls.screenSpacePanning = true;
  controls.autoRotate = false;
  controls.mouseButtons.LEFT = MOUSE.ROTATE;
  controls.touches = { ONE: TOUCH.ROTATE, TWO: TOUCH.DOLLY_PAN };
  if (view === 'game') gameView();
  else freeView(view);
}
