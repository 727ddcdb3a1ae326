import { Box3, type Object3D, SpotLight, Vector3 } from 'three';
import { needsWall } from '../../../shared/decor-kinds';
import { normalizeDecorLayout } from '../../../shared/decor-placement';
import { isPreparedModelId } from '../../../shared/object-library-ids';
import { isText } from '../../../shared/values';
import { chairRing } from '../chair-ring';
import { solidBounds } from '../visible-bounds';
import {
  decorPlace,
  findFreePlace,
  isOnWall,
  isUnderfoot,
  layoutDecor,
  putInPlace,
  stepAside,
  supportOf,
  wayOffWall,
} from './decor-layout';
import { flatFloor } from './room-fit';
import { COMPOSED_SIZE, FLOOR_Y, type FloorInfo, type PlacedDecor, type Stage } from './stage';

// A salon may hold furniture of both kinds: prepared objects, and the older pieces that the furnished room builds. Those
// are made for the page's own tables and for a room of their own, sixteen metres long.

const CHAIR_REACH = 0.6;
/** What the furnished room, which has lamps of its own, leaves of the light that a table without a room brings along. */
const IN_HOUSE = { day: 0.5, night: 0.12 };
const LAMP = { height: 5, brightness: 4.5 };
/** The walls of a prepared room, before it grows around its table. */
const WALL_HEIGHT = 2.8;
/** What the walls of the furnished room leave free. */
const FURNISHED = new Box3(new Vector3(-7.7, 0, -5.3), new Vector3(7.7, 0, 6.4));
/** From there, a piece is brought forward to the surface of the wall. */
const IN_THE_WALL = 0.5;
const UP = new Vector3(0, 1, 0);

/** The older pieces are as large as the table asks for, and their room holds whatever stands around it. */
export function olderSize({ tableObject, roomObject, floorInfo }: Stage): number {
  const size = tableObject ? COMPOSED_SIZE : 1;
  if (roomObject || !floorInfo) return size;
  const { min, max } = floorInfo.gameBounds;
  const { x, z } = FURNISHED.min;
  return Math.max(size, min[0] / x, max[0] / -x, min[2] / z, max[2] / -z);
}

/** What the older chairs will take up around the table; empty when the salon has none. */
export function olderChairs({ library, tableObject }: Stage, table: Box3): Box3 {
  const { furniture } = library.salon;
  if (!furniture || furniture === 'none' || isPreparedModelId(furniture)) return new Box3();
  const size = tableObject ? COMPOSED_SIZE : 1;
  const { x, z } = chairRing(table.getSize(new Vector3()).divideScalar(size));
  const reach = new Vector3(x + CHAIR_REACH, 0, z + CHAIR_REACH).multiplyScalar(size);
  return new Box3(reach.clone().negate(), reach).translate(table.getCenter(new Vector3()));
}

interface Home {
  position: Vector3;
  scale: number[];
  yaw: number;
}
/** Where the furnished room had a piece. */
const homes = new WeakMap<Object3D, Home>();

/** Gives a piece another place than it was made for; how the player has sized and turned it stays. */
function settle(piece: Object3D, { position, yaw, scale }: Home): void {
  const marks = piece.userData;
  const turned = piece.rotation.y - marks.kvLegacyBaseRotation;
  const grown = piece.scale.x / marks.kvLegacyBaseScale[0];
  marks.kvLegacyBaseScale = scale;
  marks.kvLegacyBaseRotation = yaw;
  piece.position.copy(position);
  piece.scale.fromArray(scale).multiplyScalar(grown);
  piece.rotation.y = yaw + turned;
}

function homeOf(piece: Object3D): Home {
  const { kvLegacyBaseScale: scale, kvLegacyBaseRotation: yaw } = piece.userData;
  if (!homes.has(piece)) homes.set(piece, { position: piece.position.clone(), scale, yaw });
  return homes.get(piece)!;
}

function categoryOf({ userData }: Object3D): string | undefined {
  const { kvLegacyModelId: model, decoration } = userData;
  if (!isText(model) || userData.seat) return undefined;
  return decoration ?? ['carpet', 'curtains'].find((part) => model.startsWith(`${part}-`));
}

/** The older pieces that stand around a table without a room; a room is looked at as a whole. */
export function looseOlderPieces({ naturalRoot, roomObject, floor }: Stage): Object3D[] {
  if (!naturalRoot || roomObject || !floor?.visible) return [];
  return naturalRoot.children.filter((piece) => {
    const category = categoryOf(piece);
    return piece.visible && category !== undefined && !isUnderfoot(category);
  });
}

/** The largest size at which something around the table still lies on the floor. */
function fittingSize({ min, max }: Box3, { contains }: FloorInfo): number {
  let size = 1;
  const lies = () =>
    [min.x, max.x].every((x) => [min.z, max.z].every((z) => contains({ x: x * size, z: z * size })));
  while (size > 0.2 && !lies()) size -= 0.05;
  return size;
}

/** Finds places in a composed room for the pieces that were made for another one. */
function moveIn(stage: Stage, root: Object3D, room: Object3D): void {
  const floor = stage.floorInfo!;
  const ground = new Box3(new Vector3(...floor.bounds.min), new Vector3(...floor.bounds.max));
  const inRoot = (way: Vector3) => way.divideScalar(root.scale.x);
  const taken = [
    new Box3(new Vector3(...floor.gameBounds.min), new Vector3(...floor.gameBounds.max)),
    ...stage.decorEntries
      .filter(({ support, item }) => support === 'floor' && !isUnderfoot(item.category))
      .map((piece) => solidBounds(piece.root)),
  ];
  const met = new Set<string>();
  for (const piece of root.children) {
    const category = categoryOf(piece);
    if (!category) continue;
    const home = homeOf(piece);
    settle(piece, home);
    const support = isOnWall(category) ? 'wall-z' : 'floor';
    const key = met.has(category) ? `decor-${category}-1` : `decor-${category}`;
    met.add(category);
    const { x, y, z } = decorPlace({ key, item: { category }, support }, 0, ground, undefined);
    const position = root.worldToLocal(new Vector3(x, y, z));
    if (category === 'carpet') {
      const size = fittingSize(solidBounds(piece), floor);
      settle(piece, { ...home, scale: home.scale.map((side) => side * size) });
      continue;
    }
    if (category === 'curtains') {
      // They hang from a rod, and reach down to the floor.
      const box = solidBounds(piece);
      const width = (ground.max.x - ground.min.x) / (box.max.x - box.min.x);
      const height = (WALL_HEIGHT * floor.scale) / (box.max.y - FLOOR_Y);
      const size = Math.min(1, 0.9 * width, 0.9 * height);
      position.setY(0).setZ(position.z - (size * box.min.z) / root.scale.x);
      settle(piece, { position, yaw: 0, scale: home.scale.map((side) => side * size) });
    } else settle(piece, { position, yaw: 0, scale: home.scale });
    piece.userData.kvWall = support === 'floor' ? undefined : support;
    if (piece.userData.kvNeedsWall) piece.visible = true;
    if (support === 'floor') {
      const [table] = taken;
      piece.position.add(inRoot(findFreePlace(solidBounds(piece), [table!], floor) ?? new Vector3()));
      stepAside(piece, taken, floor);
    } else piece.position.add(inRoot(wayOffWall({ root: piece, support }, room)));
  }
}

/** The window takes up the back of the furnished room: curtains hang before it, all else on the wall to its left. */
function hangInHouse(pieces: PlacedDecor[], house: Object3D): void {
  const grown = house.scale.x / COMPOSED_SIZE;
  const floor = FURNISHED.clone().expandByScalar(IN_THE_WALL);
  floor.min.multiplyScalar(COMPOSED_SIZE);
  floor.max.multiplyScalar(COMPOSED_SIZE);
  const { min, max } = floor;
  // The side wall is the back one of a room that is turned by a quarter.
  const turned = new Box3(new Vector3(-max.z, 0, min.x), new Vector3(-min.z, 0, max.x));
  for (const piece of pieces) {
    const { root, item } = piece;
    if (!isOnWall(item.category)) continue;
    const isBeside = needsWall(item.category);
    piece.wall = house.getObjectByName(isBeside ? 'Mur gauche' : 'Mur avec fenêtres');
    if (!piece.wall) continue;
    piece.wall.updateWorldMatrix(true, true);
    piece.support = 'wall-z';
    putInPlace(piece, isBeside ? turned : floor);
    if (isBeside) {
      piece.support = 'wall-x';
      root.position.applyAxisAngle(UP, Math.PI / 2);
      root.rotation.y += Math.PI / 2;
    }
    root.scale.multiplyScalar(grown);
    root.position.setY(root.position.y - FLOOR_Y).multiplyScalar(grown);
    root.position.y += FLOOR_Y;
    root.position.add(wayOffWall(piece, piece.wall));
    root.updateWorldMatrix(true, true);
  }
}

/**
 * Brings the prepared pieces into the furnished room. They used to stand where they would without it, which may be outside
 * its walls, and whatever a player has placed in those days still counts from there.
 */
function moveIntoHouse(stage: Stage, house: Object3D): void {
  const { salon } = stage.library;
  const { items } = normalizeDecorLayout(salon.decorLayout, salon);
  const pieces = stage.decorEntries.filter(({ key }) => !items[key] || items[key].inside);
  layoutDecor(stage, pieces);
  hangInHouse(pieces, house);
}

/** At night, in the furnished room, the table has a lamp above it, and the rest lies in the dark. */
function lightTable({ hostLights, group, table }: Stage, room: Object3D | undefined): void {
  const time = room?.userData.config.timeOfDay as keyof typeof IN_HOUSE | undefined;
  for (const light of hostLights) {
    light.userData.strength ??= light.intensity;
    light.intensity = light.userData.strength * (time ? IN_HOUSE[time] : 1);
  }
  const name = 'Lampe de la table';
  group.remove(...group.children.filter((part) => part.name === name));
  if (time !== 'night') return;
  const height = LAMP.height * room!.scale.x;
  const lamp = new SpotLight(0xffdfb0, LAMP.brightness * height ** 2, 0, 0.6, 0.9, 2);
  lamp.name = name;
  lamp.position.y = solidBounds(table!).max.y + height;
  group.add(lamp);
}

/** To be called when the composition or the older pieces have changed. */
export function fitOlderPieces(stage: Stage): void {
  const { naturalRoot: root, roomObject, floor, floorInfo, inspectionObject } = stage;
  if (!root || !floorInfo || inspectionObject) return;
  root.updateWorldMatrix(true, false);
  if (roomObject) {
    moveIn(stage, root, roomObject.root);
    return;
  }
  for (const piece of root.children)
    if (homes.has(piece)) {
      settle(piece, homes.get(piece)!);
      piece.userData.kvWall = undefined;
      piece.userData.kvAside = undefined;
      if (piece.userData.kvNeedsWall) piece.visible = root.userData.hasArchitecture;
    }
  const { interior = 'studio', exterior = 'none' } = root.userData.config ?? {};
  const isHoused = interior !== 'studio' || exterior !== 'none';
  floor!.visible = !isHoused;
  lightTable(stage, isHoused ? root : undefined);
  const standOn = (free: Box3) => {
    free.min.y = free.max.y = FLOOR_Y;
    stage.floorInfo = { ...flatFloor(free), gameBounds: floorInfo.gameBounds };
  };
  standOn(solidBounds(floor!));
  for (const piece of stage.decorEntries)
    Object.assign(piece, { support: supportOf(piece.item), wall: undefined });
  layoutDecor(stage);
  if (!isHoused) return;
  standOn(FURNISHED.clone().applyMatrix4(root.matrixWorld));
  moveIntoHouse(stage, root);
}
