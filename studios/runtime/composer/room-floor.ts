import {
  type Box3,
  type BufferGeometry,
  type CircleGeometry,
  type CylinderGeometry,
  Matrix4,
  type Mesh,
  type Object3D,
  type PlaneGeometry,
  Vector3,
} from 'three';
import { type FloorSlab, findFloorSlab, geometryBox, isMesh } from '../camera-navigation';

// What a room's own parts leave free. Everything here is measured while the room stands at the origin in its own size.

export interface Rect {
  minX: number;
  maxX: number;
  minZ: number;
  maxZ: number;
}

export interface RoomFloor {
  mesh: Mesh;
  box: Box3;
  shape: FloorSlab['shape'];
  top: number;
  /** Whether a world point lies on the floor, this far from its edge. */
  contains(point: { x: number; z: number }, inset?: number): boolean;
  /** To be called when the room has moved. */
  refresh(): void;
}

const TOLERANCE = 1e-7;

export const overlap = (a: Rect, b: Rect): boolean =>
  a.minX < b.maxX && a.maxX > b.minX && a.minZ < b.maxZ && a.maxZ > b.minZ;

const worldBox = (mesh: Mesh): Box3 => geometryBox(mesh).clone().applyMatrix4(mesh.matrixWorld);

/** Whether a point of the geometry's own frame lies on it, this far from its edge. */
function outlineOf(mesh: Mesh): (point: Vector3, pad: number) => boolean {
  const geometry = mesh.geometry as BufferGeometry;
  const within = (value: number, from: number, to: number, pad: number) =>
    value >= from + pad - TOLERANCE && value <= to - pad + TOLERANCE;
  switch (geometry.type) {
    case 'CircleGeometry': {
      const { radius } = (geometry as CircleGeometry).parameters;
      return ({ x, y }, pad) => x ** 2 + y ** 2 <= Math.max(0, radius - pad) ** 2 + TOLERANCE;
    }
    case 'CylinderGeometry': {
      const { radiusTop } = (geometry as CylinderGeometry).parameters;
      return ({ x, z }, pad) => x ** 2 + z ** 2 <= Math.max(0, radiusTop - pad) ** 2 + TOLERANCE;
    }
    case 'PlaneGeometry': {
      const { width, height } = (geometry as PlaneGeometry).parameters;
      return ({ x, y }, pad) =>
        within(x, -width / 2, width / 2, pad) && within(y, -height / 2, height / 2, pad);
    }
    default: {
      const { min, max } = geometryBox(mesh);
      return ({ x, z }, pad) => within(x, min.x, max.x, pad) && within(z, min.z, max.z, pad);
    }
  }
}

/** The largest floor slab of a room, which comes to stand at the origin in its own size. */
export function sourceFloor(root: Object3D, declared?: Object3D): RoomFloor {
  root.position.set(0, 0, 0);
  root.scale.setScalar(1);
  root.updateWorldMatrix(true, true);
  const slab = findFloorSlab(root, declared);
  if (!slab) throw new Error('Le plancher de ce salon est introuvable.');

  const { mesh, bounds: box, shape } = slab;
  const isOn = outlineOf(mesh);
  const toFloor = new Matrix4();
  const refresh = () => {
    mesh.updateWorldMatrix(true, false);
    toFloor.copy(mesh.matrixWorld).invert();
  };
  refresh();
  return {
    mesh,
    box,
    shape,
    top: box.max.y,
    refresh,
    // A point's own height doesn't matter: the floor is met at its top.
    contains({ x, z }, inset = 0) {
      const height = box.max.y * root.scale.y + root.position.y;
      return isOn(new Vector3(x, height, z).applyMatrix4(toFloor), inset / root.scale.x);
    },
  };
}

/** A seated player's legs and head lie between these heights above the floor. */
const LOW = 0.05;
const HIGH = 1.55;
const CELL = 0.28;
const AROUND_CELL = 0.03;

const isCurved = ({ geometry, userData }: Mesh, size: Vector3): boolean =>
  userData.kvObstacleFootprint === 'surface' ||
  geometry.type === 'TorusGeometry' ||
  geometry.type === 'TubeGeometry' ||
  (size.y > 2.5 && Math.max(size.x, size.z) > 3 && geometry.type !== 'BoxGeometry');

/** The box around a curved wall would fill the room: only the squares that it passes through are taken. */
function cellsOf(mesh: Mesh, floor: RoomFloor): Rect[] {
  const cells = new Map<string, Rect>();
  const { position } = mesh.geometry.attributes;
  const point = new Vector3();
  for (let index = 0; index < position!.count; index++) {
    point.fromBufferAttribute(position!, index).applyMatrix4(mesh.matrixWorld);
    const height = point.y - floor.top;
    if (height < LOW || height > HIGH) continue;
    const [column, row] = [Math.floor(point.x / CELL), Math.floor(point.z / CELL)];
    const key = `${column} ${row}`;
    if (cells.has(key) || !floor.contains(point)) continue;
    cells.set(key, {
      minX: column * CELL - AROUND_CELL,
      maxX: (column + 1) * CELL + AROUND_CELL,
      minZ: row * CELL - AROUND_CELL,
      maxZ: (row + 1) * CELL + AROUND_CELL,
    });
  }
  return [...cells.values()];
}

/** What stands in a room, seen from above, in the room's own frame. */
export function roomObstacles(root: Object3D, floor: RoomFloor): Rect[] {
  const obstacles: Rect[] = [];
  root.traverse((node) => {
    if (!isMesh(node) || node === floor.mesh) return;
    const box = worldBox(node);
    const size = box.getSize(new Vector3());
    if (size.y < 0.065 || box.max.y < floor.top + 0.08 || box.min.y > floor.top + HIGH) return;
    if (!floor.contains(box.getCenter(new Vector3()))) return;
    if (isCurved(node, size)) obstacles.push(...cellsOf(node, floor));
    else obstacles.push({ minX: box.min.x, maxX: box.max.x, minZ: box.min.z, maxZ: box.max.z });
  });
  return obstacles;
}
