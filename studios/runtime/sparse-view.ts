import {
  BackSide,
  FrontSide,
  type Material,
  Matrix3,
  type Mesh,
  type Object3D,
  type PerspectiveCamera,
  Vector3,
} from 'three';
import type { OrbitControls } from 'three/examples/jsm/controls/OrbitControls';
import { type CameraNavigation, isMesh, type NavigationBounds } from './camera-navigation';

// A curtain or an arched lamp leaves most of its box empty: a camera inside that box would look at nothing. So the
// camera keeps far enough away that at least one point of the surface stays in the picture.

export interface SurfacePoint {
  position: Vector3;
  normal: Vector3 | null;
  side: Material['side'];
}

/** What is free of the frame. */
export interface View {
  width: number;
  height: number;
  fullWidth: number;
  fullHeight: number;
}

export const materialsOf = ({ material }: { material?: Material | Material[] }): Material[] =>
  ([] as (Material | undefined)[]).concat(material).filter((one): one is Material => Boolean(one));

const isSeen = (material: Material) => material.visible && material.colorWrite && material.opacity > 0;

/** Points spread over the visible surface of an object, in the world. */
export function sparseViewPoints(root: Object3D, budget = 768): SurfacePoint[] {
  root.updateWorldMatrix(true, true);
  const meshes: Mesh[] = [];
  root.traverseVisible((node) => {
    if (isMesh(node) && node.geometry.attributes.position && materialsOf(node).some(isSeen))
      meshes.push(node);
  });
  const quota = Math.max(3, Math.floor(budget / meshes.length));

  return meshes.flatMap((mesh) => {
    const { position, normal } = mesh.geometry.attributes;
    const toWorld = new Matrix3().getNormalMatrix(mesh.matrixWorld);
    const { side } = materialsOf(mesh)[0]!;
    const step = Math.max(1, Math.ceil(position!.count / quota));
    const points: SurfacePoint[] = [];
    for (let index = 0; index < position!.count; index += step)
      points.push({
        position: new Vector3().fromBufferAttribute(position!, index).applyMatrix4(mesh.matrixWorld),
        normal: normal
          ? new Vector3().fromBufferAttribute(normal, index).applyMatrix3(toWorld).normalize()
          : null,
        side: side ?? FrontSide,
      });
    return points;
  });
}

function faces({ normal, side }: SurfacePoint, towardsEye: Vector3): boolean {
  if (!normal) return true;
  const facing = normal.dot(towardsEye);
  if (side === FrontSide) return facing >= -0.05;
  return side === BackSide ? facing <= 0.05 : true;
}

/** The smallest distance from the target at which some of the surface is in the picture. */
export function sparseViewMinimum(
  camera: PerspectiveCamera,
  controls: OrbitControls,
  points: readonly SurfacePoint[] | null | undefined,
  normalMinimum: number,
  view?: View | null,
): number {
  const direction = camera.position.clone().sub(controls.target);
  if (!points?.length || direction.length() < 1e-6) return normalMinimum;
  direction.normalize();
  const right = camera.up.clone().cross(direction);
  if (right.length() < 1e-6) right.set(1, 0, 0);
  right.normalize();
  const up = direction.clone().cross(right);

  const tangent = Math.tan((camera.fov * Math.PI) / 360) * 0.9;
  const tall = Math.max(0.001, tangent * (view ? view.height / view.fullHeight : 1));
  const wide = Math.max(0.001, tangent * camera.aspect * (view ? view.width / view.fullWidth : 1));

  let nearest = Number.POSITIVE_INFINITY;
  for (const point of points) {
    if (!faces(point, direction)) continue;
    const from = point.position.clone().sub(controls.target);
    const away = Math.max(4 * camera.near, Math.abs(from.dot(right)) / wide, Math.abs(from.dot(up)) / tall);
    nearest = Math.min(nearest, from.dot(direction) + away);
  }
  if (!Number.isFinite(nearest)) return normalMinimum;
  return Math.min(controls.maxDistance, Math.max(normalMinimum, 1.12 * nearest + 0.025));
}

export interface SparseViewNavigation extends CameraNavigation {
  /** The object to keep in sight; it is measured anew only when it or its revision changes. */
  setSparseRoot(root?: Object3D | null, revision?: unknown): void;
}

/** A camera navigation that also keeps a sparse object in sight. */
export function createSparseViewNavigation(
  camera: PerspectiveCamera,
  controls: OrbitControls,
  navigation: CameraNavigation,
  { viewport }: { viewport?: () => View | null | undefined } = {},
): SparseViewNavigation {
  let points: SurfacePoint[] | null = null;
  let sampled: { root: Object3D; revision: unknown; points: SurfacePoint[] } | null = null;
  let normalMinimum = controls.minDistance;
  /** Where the camera was when the smallest distance was last worked out. */
  let seenFrom = '';
  let minimum = normalMinimum;

  return {
    snapshot: navigation.snapshot,

    setBounds(wanted?: NavigationBounds | null) {
      navigation.setBounds(wanted);
      normalMinimum = controls.minDistance;
      points = null;
      seenFrom = '';
      if (!wanted) sampled = null;
    },

    setSparseRoot(root, revision = root) {
      if (root && (sampled?.root !== root || sampled.revision !== revision))
        sampled = { root, revision, points: sparseViewPoints(root) };
      points = root ? sampled!.points : null;
      seenFrom = '';
    },

    constrain() {
      if (!points) return navigation.constrain();
      controls.minDistance = normalMinimum;
      navigation.constrain();
      const view = viewport?.() ?? null;
      const key = [
        ...camera.position.toArray(),
        ...controls.target.toArray(),
        ...camera.up.toArray(),
        camera.fov,
        camera.aspect,
        camera.near,
        ...(view ? [view.width, view.height, view.fullWidth, view.fullHeight] : []),
      ].join();
      if (key !== seenFrom) {
        seenFrom = key;
        minimum = sparseViewMinimum(camera, controls, points, normalMinimum, view);
      }
      controls.minDistance = minimum;
      return navigation.constrain();
    },

    dispose() {
      points = null;
      sampled = null;
      navigation.dispose();
    },
  };
}
