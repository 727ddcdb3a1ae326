import { type Box3, Vector3 } from 'three';
import type { DecorPosition } from '../../../shared/decor-placement';
import { solidBounds } from '../visible-bounds';
import { isSeatKey, type PlacementEntry } from './entries';

const UP = new Vector3(0, 1, 0);
/** Things hang this much lower for every whole step down. */
const WALL_STEP = 2;
/** Objects may touch, and a little more. */
const TOUCH = 0.035;

/** The floor on which the player arranges. */
export interface Ground {
  /** Flat, at the height of the floor. */
  box: Box3;
  /** Half its width and depth: one whole step in each direction. */
  half: { x: number; z: number };
  wallHeight: number;
  contains(point: { x: number; z: number }): boolean;
  /** Nothing of the room itself stands in this world box. */
  clear(box: Box3): boolean;
}

export type Place = Pick<DecorPosition, 'u' | 'v' | 'rotation'>;

export const AT_HOME: Place = { u: 0, v: 0, rotation: 0 };

const isCarpet = ({ key }: PlacementEntry) => key === 'carpet';

function worldBase({ root, position }: PlacementEntry): Vector3 {
  root.parent?.updateWorldMatrix(true, false);
  return root.parent ? position.clone().applyMatrix4(root.parent.matrixWorld) : position.clone();
}

/** A way over the floor or along a wall, in metres. */
export function wayOf({ u, v }: Place, support: PlacementEntry['support'], { half }: Ground): Vector3 {
  switch (support) {
    case 'wall-x':
      return new Vector3(0, -v * WALL_STEP, u * half.z);
    case 'wall-z':
      return new Vector3(u * half.x, -v * WALL_STEP, 0);
    case 'fixed':
      return new Vector3();
    default:
      return new Vector3(u * half.x, 0, v * half.z);
  }
}

/** The same way in shares of the floor. */
export function shareOf({ x, y, z }: Vector3, support: PlacementEntry['support'], { half }: Ground) {
  if (support === 'wall-x') return { u: z / half.z, v: -y / WALL_STEP };
  if (support === 'wall-z') return { u: x / half.x, v: -y / WALL_STEP };
  return { u: x / half.x, v: z / half.z };
}

/** A step over the floor as seats count it, which turn with their table. */
export const inTableFrame = (way: Vector3, table: Place | undefined): Vector3 =>
  way.clone().applyAxisAngle(UP, -(table?.rotation ?? 0));

export function putHome({ root, position, rotation }: PlacementEntry): void {
  root.position.copy(position);
  root.rotation.copy(rotation);
  root.updateWorldMatrix(true, true);
}

/** Puts one object where the player wants it. */
function put(
  entry: PlacementEntry,
  place: Place,
  ground: Ground,
  around?: { table: PlacementEntry; place: Place },
) {
  const { root, rotation, support, key } = entry;
  const at = worldBase(entry).add(wayOf(place, support, ground));
  let yaw = place.rotation;
  if (around && isSeatKey(key)) {
    const middle = worldBase(around.table);
    at.sub(middle).applyAxisAngle(UP, around.place.rotation).add(middle);
    at.add(wayOf(around.place, 'floor', ground));
    yaw += around.place.rotation;
  }
  root.position.copy(root.parent ? root.parent.worldToLocal(at) : at);
  root.rotation.copy(rotation);
  if (support === 'wall-x' || support === 'wall-z') root.rotateZ(yaw);
  else root.rotation.y = rotation.y + yaw;
  root.updateWorldMatrix(true, true);
}

/** Puts an object at its place; the table takes all seats along. */
export function arrange(
  entry: PlacementEntry,
  place: Place,
  entries: readonly PlacementEntry[],
  placeOf: (key: string) => Place | undefined,
  ground: Ground,
): void {
  const table = entries.find(({ key }) => key === 'table');
  const tablePlace = entry === table ? place : placeOf('table');
  const around = table && tablePlace && { table, place: tablePlace };
  put(entry, place, ground, around);
  if (entry !== table) return;
  for (const seat of entries)
    if (isSeatKey(seat.key)) put(seat, placeOf(seat.key) ?? AT_HOME, ground, around);
}

/** Whether an object's whole box lies on the floor and stands in nothing of the room. */
export function hasRoom(box: Box3, ground: Ground, touchesRoom = false): boolean {
  if (box.isEmpty()) return false;
  const { min, max } = box;
  const corners = [min.x, max.x].flatMap((x) => [min.z, max.z].map((z) => ({ x, z })));
  return corners.every(ground.contains) && (touchesRoom || ground.clear(box));
}

function hangsOnWall({ support }: PlacementEntry, { min, max }: Box3, { box, wallHeight }: Ground): boolean {
  const axis = support === 'wall-x' ? 'z' : 'x';
  return (
    min[axis] >= box.min[axis] &&
    max[axis] <= box.max[axis] &&
    min.y >= box.min.y &&
    max.y <= box.min.y + wallHeight
  );
}

const shrunk = (box: Box3): Box3 => box.clone().expandByScalar(-TOUCH);

/** Whether an object may stay where it stands now. */
export function isValid(entry: PlacementEntry, entries: readonly PlacementEntry[], ground: Ground): boolean {
  if (entry.support === 'fixed') return true;
  if (entry.support !== 'floor') {
    const box = solidBounds(entry.root);
    return !box.isEmpty() && hangsOnWall(entry, box, ground);
  }
  const moved =
    entry.key === 'table' ? entries.filter(({ key }) => key === 'table' || isSeatKey(key)) : [entry];
  const others = entries
    .filter((other) => other.support === 'floor' && !isCarpet(other) && !moved.includes(other))
    .map(({ root }) => shrunk(solidBounds(root)))
    .filter((box) => !box.isEmpty());
  return moved.every((one) => {
    const box = solidBounds(one.root);
    if (!hasRoom(box, ground, isCarpet(one))) return false;
    const core = shrunk(box);
    return isCarpet(one) || core.isEmpty() || !others.some((other) => other.intersectsBox(core));
  });
}
