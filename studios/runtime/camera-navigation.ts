import { Box3, type Camera, Matrix4, type Mesh, type Object3D, type PerspectiveCamera, Vector3 } from 'three';
import type { OrbitControls } from 'three/examples/jsm/controls/OrbitControls';
import { clamp } from '../../shared/values';

export type Corner = [x: number, y: number, z: number];

export interface NavigationBounds {
  bounds: Box3;
  /** Inside a room the eye may be anywhere; it never enters a single object. */
  mode?: 'interior' | 'object';
  floorY?: number | null;
  margin?: number;
}

export interface NavigationResult {
  mode: 'interior' | 'object';
  distance: number;
  near: number;
  far: number;
  floorY: number;
  /** The eye or its target had to move. */
  changed: boolean;
}

export interface CameraNavigation {
  /** Without bounds the camera is free again, within the limits it had at first. */
  setBounds(wanted?: NavigationBounds | null): void;
  constrain(): NavigationResult | null;
  snapshot():
    | (Partial<NavigationResult> & {
        bounds: { min: Corner; max: Corner };
        minDistance: number;
        maxDistance: number;
      })
    | null;
  dispose(): void;
}

export const isBackdrop = ({ userData }: Object3D) =>
  Boolean(userData.kvEnvironment || userData.kvBackground || userData.kvBackdrop);

export const geometryBox = ({ geometry }: Mesh): Box3 => {
  if (!geometry.boundingBox) geometry.computeBoundingBox();
  return geometry.boundingBox!;
};

export const isMesh = (node: Object3D): node is Mesh =>
  Boolean((node as Mesh).isMesh && (node as Mesh).geometry);

/** The world box of what can be seen of a subject; empty when that is nothing. */
export function navigationBounds(
  root: Object3D | null | undefined,
  { ignoreStudioBase = false, ignoreEnvironment = false } = {},
): Box3 {
  const box = new Box3();
  if (!root) return box;
  root.updateWorldMatrix(true, true);
  // An object that was made for an exhibition brings its pedestal along, before its own parts.
  const pedestal = ignoreStudioBase
    ? root.children.slice(0, 3).filter((child) => child.type !== 'Group')
    : [];
  const measure = (node: Object3D) => {
    if (!node.visible || pedestal.includes(node)) return;
    if (ignoreEnvironment && node !== root && isBackdrop(node)) return;
    if (isMesh(node)) box.union(geometryBox(node).clone().applyMatrix4(node.matrixWorld));
    node.children.forEach(measure);
  };
  measure(root);
  return box;
}

/**
 * Whether a direct part of a room, measured in the room's own frame, is a slab that one can walk on. Landscapes lie
 * deeper, in groups of their own, and never count.
 */
const isFloorSlab = ({ min, max }: Box3): boolean =>
  max.y - min.y <= 0.55 && max.x - min.x > 5 && max.z - min.z > 4 && max.y <= 0.4;

export interface FloorSlab {
  mesh: Mesh;
  /** In the room's own frame. */
  bounds: Box3;
  shape: 'circle' | 'rectangle';
}

/** The largest floor slab of a room; `declared` is the only one that counts where a room names its floor. */
export function findFloorSlab(room: Object3D, declared?: Object3D): FloorSlab | null {
  let found: FloorSlab | null = null;
  let largest = 0;
  for (const mesh of declared ? [declared] : room.children) {
    if (!isMesh(mesh)) continue;
    const bounds = geometryBox(mesh).clone().applyMatrix4(matrixWithin(room, mesh));
    const footprint = (bounds.max.x - bounds.min.x) * (bounds.max.z - bounds.min.z);
    if (!isFloorSlab(bounds) || footprint <= largest) continue;
    largest = footprint;
    const isRound = ['CylinderGeometry', 'CircleGeometry'].includes(mesh.geometry.type);
    found = { mesh, bounds, shape: isRound ? 'circle' : 'rectangle' };
  }
  return found;
}

function matrixWithin(room: Object3D, part: Object3D): Matrix4 {
  const matrix = new Matrix4();
  for (let node: Object3D | null = part; node && node !== room; node = node.parent) {
    if (node.matrixAutoUpdate) node.updateMatrix();
    matrix.premultiply(node.matrix);
  }
  return matrix;
}

export function navigationFloorY(room: Object3D): number | null {
  room.updateWorldMatrix(true, false);
  const floor = findFloorSlab(room);
  return floor?.bounds.applyMatrix4(room.matrixWorld).max.y ?? null;
}

/** How far it is from the origin to where the ray leaves the box; null when it never touches the box. */
export function rayExit(origin: Vector3, direction: Vector3, box: Box3): number | null {
  if (direction.length() < 1e-6) return null;
  let enter = Number.NEGATIVE_INFINITY;
  let exit = Number.POSITIVE_INFINITY;
  for (const axis of ['x', 'y', 'z'] as const) {
    const [from, along, min, max] = [origin[axis], direction[axis], box.min[axis], box.max[axis]];
    if (Math.abs(along) < 1e-12) {
      if (from < min || from > max) return null;
      continue;
    }
    const [one, other] = [(min - from) / along, (max - from) / along];
    enter = Math.max(enter, Math.min(one, other));
    exit = Math.min(exit, Math.max(one, other));
    if (enter > exit) return null;
  }
  return Number.isFinite(exit) && exit >= 0 ? exit : null;
}

interface Limits {
  bounds: Box3;
  diagonal: number;
  margin: number;
  mode: 'interior' | 'object';
  floorY: number;
  center: Vector3;
  /** Where the camera may look. */
  targets: Box3;
  /** Where the eye of a single object may not be. */
  solid: Box3;
}

function limitsFor({ bounds, mode, floorY, margin }: NavigationBounds): Limits | null {
  const size = bounds.getSize(new Vector3());
  const diagonal = size.length();
  if (bounds.isEmpty() || !Number.isFinite(diagonal) || diagonal < 1e-8) return null;
  const room = mode === 'interior';
  const distance = Number.isFinite(margin) ? Math.max(0.002, margin!) : Math.max(0.015, 0.015 * diagonal);
  return {
    bounds: bounds.clone(),
    diagonal,
    margin: distance,
    mode: room ? 'interior' : 'object',
    floorY: Number.isFinite(floorY) ? floorY! : bounds.min.y,
    center: bounds.getCenter(new Vector3()),
    targets: room ? bounds.clone() : bounds.clone().expandByVector(size.multiplyScalar(-0.1)),
    solid: bounds.clone().expandByScalar(distance),
  };
}

/** Where the eye has to be to stand outside of a solid object, above its floor. */
function stepOutside(eye: Vector3, target: Vector3, { solid, margin }: Limits, lowest: number): void {
  for (let pass = 0; pass < 2; pass++) {
    const direction = eye.clone().sub(target).normalize();
    const exit = rayExit(target, direction, solid);
    if (exit !== null && eye.distanceTo(target) < exit + margin)
      eye.copy(target).addScaledVector(direction, exit + margin);
    eye.y = Math.max(eye.y, lowest);
  }
  if (!solid.containsPoint(eye)) return;
  // Looking up from below leads out through the bottom, and the floor pushes the eye back in: it leaves sideways.
  const above = new Vector3(target.x, eye.y, target.z);
  const sideways = eye.clone().sub(above);
  if (sideways.length() < 1e-6) sideways.set(0, 0, 1);
  sideways.normalize();
  const exit = rayExit(above, sideways, solid);
  if (exit !== null) eye.copy(above).addScaledVector(sideways, exit + 2 * margin);
}

const STEEPEST = Math.PI - 0.015;

/**
 * Whoever looks up from below ends at the floor, as far away as before: an eye that is only lifted would creep towards
 * what it looks at. Returns how far down the camera may turn.
 */
function stopAtFloor(offset: Vector3, lowest: number): number {
  const distance = offset.length();
  if (Math.abs(lowest) >= distance) return STEEPEST;
  if (offset.y < lowest) {
    const aside = Math.hypot(offset.x, offset.z) || 1;
    const reach = Math.sqrt(distance ** 2 - lowest ** 2) / aside;
    offset.set(offset.x * reach, lowest, offset.z * reach);
  }
  return Math.min(STEEPEST, Math.acos(lowest / distance));
}

/** How far before the eye the ground comes into the picture, at its lower edge. */
function groundDepth(
  { fov, view }: PerspectiveCamera,
  eye: Vector3,
  target: Vector3,
  floorY: number,
): number {
  const down = (eye.y - target.y) / eye.distanceTo(target);
  // A picture that is moved aside shows up to twice as much on one side.
  const edge = Math.tan((fov * Math.PI) / 360) * (view?.enabled ? 2 : 1);
  const fall = down + edge * Math.sqrt(1 - Math.min(1, down ** 2));
  return fall > 0 ? (0.9 * (eye.y - floorY)) / fall : Number.POSITIVE_INFINITY;
}

/** Keeps the camera where there is something to see: near the subject, above its floor, never inside an object. */
export function createCameraNavigation(camera: PerspectiveCamera, controls: OrbitControls): CameraNavigation {
  const own = {
    near: camera.near,
    far: camera.far,
    minDistance: controls.minDistance,
    maxDistance: controls.maxDistance,
    minPolarAngle: controls.minPolarAngle,
    maxPolarAngle: controls.maxPolarAngle,
  };
  let limits: Limits | null = null;
  let last: NavigationResult | null = null;
  let disposed = false;

  function setClipping(near: number, far: number) {
    if (camera.near === near && camera.far === far) return;
    camera.near = near;
    camera.far = far;
    camera.updateProjectionMatrix();
  }

  function release() {
    limits = null;
    last = null;
    const { near, far, ...orbit } = own;
    Object.assign(controls, orbit);
    setClipping(near, far);
  }

  return {
    setBounds(wanted) {
      if (disposed) return;
      const next = wanted?.bounds ? limitsFor(wanted) : null;
      if (!next) return release();
      limits = next;
      controls.minDistance = Math.max(0.015, 0.003 * next.diagonal);
      controls.maxDistance = Math.max(4, 10 * next.diagonal);
      controls.minPolarAngle = 0.015;
      controls.maxPolarAngle = STEEPEST;
    },

    constrain() {
      if (disposed || !limits) return null;
      const { targets, floorY, margin, diagonal, center, mode } = limits;
      const { target } = controls;
      const eye = camera.position;
      const eyeBefore = eye.clone();
      const targetBefore = target.clone();
      const lowest = floorY + margin;

      target.clamp(targets.min, targets.max);
      target.y = Math.min(Math.max(target.y, lowest), Math.max(targets.max.y, lowest));
      eye.add(target).sub(targetBefore);

      const offset = eye.clone().sub(target);
      if (offset.length() < 1e-6) offset.set(0, 0.5, 1);
      offset.clampLength(controls.minDistance, controls.maxDistance);
      controls.maxPolarAngle = stopAtFloor(offset, lowest - target.y);
      eye.copy(target).add(offset);
      eye.y = Math.max(eye.y, lowest);
      if (mode === 'object') stepOutside(eye, target, limits, lowest);

      // From far away, thin layers would shine through each other if the view began right before the eye.
      const free = Math.min(limits.bounds.distanceToPoint(eye) / 5, groundDepth(camera, eye, target, floorY));
      setClipping(
        Math.max(free, clamp(diagonal / 1000, 0.002, 0.1)),
        Math.max(100, controls.maxDistance + 4 * diagonal, eye.distanceTo(center) + 2 * diagonal),
      );
      const changed = eye.distanceTo(eyeBefore) > 1e-7 || target.distanceTo(targetBefore) > 1e-7;
      if (changed) lookAt(camera, target);
      last = { mode, distance: eye.distanceTo(target), near: camera.near, far: camera.far, floorY, changed };
      return last;
    },

    snapshot() {
      if (!limits) return null;
      const { mode, bounds, floorY } = limits;
      return {
        ...last,
        mode,
        bounds: { min: bounds.min.toArray() as Corner, max: bounds.max.toArray() as Corner },
        floorY,
        minDistance: controls.minDistance,
        maxDistance: controls.maxDistance,
      };
    },

    dispose() {
      if (disposed) return;
      release();
      disposed = true;
    },
  };
}

function lookAt(camera: Camera, target: Vector3) {
  camera.lookAt(target);
  camera.updateMatrixWorld();
}
