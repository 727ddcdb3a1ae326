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

const AT_HOME: Place = { u: 0, v: 0, rotation: 0 };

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

/** Where an object stands that the player has not moved. */
export function homeOf({ root, position, aside, support }: PlacementEntry, ground: Ground): Place {
  if (!aside.lengthSq()) return AT_HOME;
  const [from, to] = [position, position.clone().add(aside)].map((at) =>
    root.parent ? root.parent.localToWorld(at.clone()) : at,
  );
  return { ...AT_HOME, ...shareOf(to!.sub(from!), support, ground) };
}

export function putHome({ root, position, aside, rotation }: PlacementEntry): void {
  root.position.copy(position).add(aside);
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

function liesOnFloor(box: Box3, { contains }: Ground): boolean {
  const { min, max } = box;
  const corners = [min.x, max.x].flatMap((x) => [min.z, max.z].map((z) => ({ x, z })));
  return !box.isEmpty() && corners.every(contains);
}

/** Whether an object's whole box lies on the floor and stands in nothing of the room. */
export const hasRoom = (box: Box3, ground: Ground): boolean => liesOnFloor(box, ground) && ground.clear(box);

function hangsOnWall({ support }: PlacementEntry, box: Box3, ground: Ground): boolean {
  const axis = support === 'wall-x' ? 'z' : 'x';
  const { min, max } = shrunk(box);
  const floor = ground.box;
  return (
    !box.isEmpty() &&
    min[axis] >= floor.min[axis] &&
    max[axis] <= floor.max[axis] &&
    min.y >= floor.min.y &&
    max.y <= floor.min.y + ground.wallHeight
  );
}

const shrunk = (box: Box3): Box3 => box.clone().expandByScalar(-TOUCH);

function sharedArea(one: Box3, other: Box3): number {
  if (!one.intersectsBox(other)) return 0;
  const { x, z } = one.clone().intersect(other).getSize(new Vector3());
  return x * z;
}

/**
 * How much an object stands in others, or in the room: 0 where it has room, infinite beyond the floor. The boxes around
 * a round table and a turned chair may meet although both stand free, so this can be more than 0 from the start.
 */
export function crowding(entry: PlacementEntry, entries: readonly PlacementEntry[], ground: Ground): number {
  if (entry.support === 'fixed') return 0;
  if (entry.support !== 'floor') return hangsOnWall(entry, solidBounds(entry.root), ground) ? 0 : Infinity;
  const moved =
    entry.key === 'table' ? entries.filter(({ key }) => key === 'table' || isSeatKey(key)) : [entry];
  const others = entries
    .filter((other) => other.support === 'floor' && !isCarpet(other) && !moved.includes(other))
    .map(({ root }) => shrunk(solidBounds(root)))
    .filter((box) => !box.isEmpty());
  let crowded = 0;
  for (const one of moved) {
    const box = solidBounds(one.root);
    if (!liesOnFloor(box, ground)) return Infinity;
    if (isCarpet(one)) continue;
    if (!ground.clear(box)) crowded += 1;
    const core = shrunk(box);
    if (!core.isEmpty()) for (const other of others) crowded += sharedArea(core, other);
  }
  return crowded;
}
