import { Box3, type Object3D, Raycaster, Vector3 } from 'three';
import { type DecorKind, needsWall } from '../../../shared/decor-kinds';
import { isPreparedModelId, isPreparedObject } from '../../../shared/object-library-ids';
import type { LibraryItem } from '../../../shared/object-registry';
import type { PlacedObject, StudioConfiguration, StudioDecor } from '../../../shared/protocol/studio';
import { asRecord, bounded, isFiniteNumber, isText } from '../../../shared/values';
import { localBounds, solidBounds } from '../visible-bounds';
import { FLOOR_Y, type FloorInfo, type PlacedDecor, type Stage } from './stage';
import { surfacePoint } from './surface-point';

export interface DecorSelection {
  key: string;
  item: LibraryItem;
}

/** Parts of the room that a composed piece takes over from the furnished room. */
const ROOM_PARTS = ['exterior', 'curtains', 'carpet'] as const;

/** The composed pieces around table and seats, each with the place that the salon keeps for it. */
export function decorationSelections({
  library,
  models,
}: Pick<Stage, 'library' | 'models'>): DecorSelection[] {
  const { salon } = library;
  const select = (key: string, category: string, id: unknown): DecorSelection[] => {
    const item = isText(id) && models.get(id);
    return item && item.category === category && isPreparedObject(item) ? [{ key, item }] : [];
  };
  return [
    ...ROOM_PARTS.flatMap((part) => select(part, part, salon[part])),
    ...(salon.decorations ?? []).flatMap((category) => {
      const id = salon.decorModels?.[category];
      const first = select(`decor-${category}`, category, id);
      // Sconces hang in pairs.
      return category === 'sconces' ? [...first, ...select('decor-sconces-1', category, id)] : first;
    }),
    ...(salon.objects ?? []).flatMap((id) => select(id, 'object', id)),
  ];
}

/** Where a piece stands unless told, from -1 to 1 across the floor. */
const PLACES: Record<DecorKind | (typeof ROOM_PARTS)[number], [u: number, v: number]> = {
  plant: [-0.8, -0.65],
  floorlamp: [0.8, -0.65],
  sideboard: [0, -0.82],
  vase: [-0.8, 0.55],
  books: [0.8, 0.55],
  carpet: [0, 0],
  curtains: [0, -1],
  frame: [0, -1],
  sconces: [-0.6, -1],
  exterior: [0, 0],
};
const SUPPORTS: readonly unknown[] = ['floor', 'wall-z', 'wall-x', 'fixed'];
export const isOnWall = (category: string): boolean => needsWall(category) || category === 'curtains';

const hasWalls = ({ roomObject, library }: Stage): boolean =>
  Boolean(roomObject) || ['atelier', 'walnut', 'garden'].includes(library.salon.interior ?? '');

/** These lie under whatever else stands there. */
export const isUnderfoot = (category: string): boolean => ['carpet', 'exterior'].includes(category);

/** How far a wall may stand inside the edge of the floor. */
const WALL_DEPTH = 1.6;
const SEARCH_REACH = 4;
const SEARCH_STEP = 0.2;

/** A model may bring a wish of its own for its place. */
const wishOf = (item: Pick<LibraryItem, 'category'>) => asRecord((item as { placement?: unknown }).placement);

export function supportOf(item: LibraryItem): PlacedObject['support'] {
  const { support } = wishOf(item);
  if (SUPPORTS.includes(support)) return support as PlacedObject['support'];
  return isOnWall(item.category) ? 'wall-z' : 'floor';
}

export interface DecorPlace {
  x: number;
  y: number;
  z: number;
  yaw: number;
  scale: number;
}

/** Where a piece belongs in a room of this size; `surface` is the table's, if it is a composed one. */
export function decorPlace(
  { key, item, support }: Pick<PlacedDecor, 'key' | 'support'> & { item: Pick<LibraryItem, 'category'> },
  ground: number,
  floor: Box3,
  surface: { x: number; y: number; z: number } | undefined,
): DecorPlace {
  const wish = wishOf(item);
  const [usualU, v] = PLACES[item.category as DecorKind] ?? [0.75, 0.7];
  const u = key === 'decor-sconces-1' ? 0.6 : usualU;
  const scale = bounded(wish.scale, 0.1, 4, 1);
  const middle = floor.getCenter(new Vector3());
  const size = floor.getSize(new Vector3());
  const place = {
    x: middle.x + bounded(wish.u, -1, 1, u) * Math.max(0, size.x / 2 - 0.5),
    y: FLOOR_Y - ground * scale,
    z: middle.z + bounded(wish.v, -1, 1, v) * Math.max(0, size.z / 2 - 0.5),
    yaw: isFiniteNumber(wish.rotation) ? wish.rotation : 0,
    scale,
  };
  const hung = place.y + bounded(wish.height, 0.1, 5, 1.5);
  switch (support) {
    case 'wall-z':
      return { ...place, y: hung, z: floor.min.z + 0.08 };
    case 'wall-x':
      return { ...place, y: hung, x: floor.min.x + 0.08, yaw: place.yaw + Math.PI / 2 };
    case 'fixed': {
      const { x, y, z } = surface ?? { x: 0, y: FLOOR_Y, z: 0 };
      return { ...place, x, y: y - ground * scale, z };
    }
    default:
      return place;
  }
}

/** Puts a piece where it belongs on a floor of this size. */
export function putInPlace(
  piece: PlacedDecor,
  floor: Box3,
  surface?: { x: number; y: number; z: number },
): void {
  const { root, object } = piece;
  const { groundY } = object.anchors;
  const bottom = isFiniteNumber(groundY) ? groundY : localBounds(root).min.y;
  const { x, y, z, yaw, scale } = decorPlace(piece, bottom, floor, surface);
  root.position.set(x, y, z);
  root.rotation.set(0, yaw, 0);
  root.scale.setScalar(scale);
}

/** Where nothing stands yet: as near as possible to the place that was meant. */
export function findFreePlace(
  box: Box3,
  taken: readonly Box3[],
  { contains, clear }: FloorInfo,
): Vector3 | undefined {
  const isFree = (at: Box3) =>
    [at.min, at.max].every(({ x }) => contains({ x, z: at.min.z }) && contains({ x, z: at.max.z })) &&
    clear(at) &&
    !taken.some((other) => other.intersectsBox(at));
  for (let distance = 0; distance <= SEARCH_REACH; distance += SEARCH_STEP)
    for (let turn = 0; turn < (distance ? 16 : 1); turn++) {
      const angle = (turn / 8) * Math.PI;
      const way = new Vector3(Math.cos(angle), 0, Math.sin(angle)).multiplyScalar(distance);
      if (isFree(box.clone().translate(way))) return way;
    }
  return undefined;
}

/** Walls have a thickness, a curve, or a chimney in front of them: a piece hangs on whatever it would be hidden by. */
export function wayOffWall(
  { root, support }: Pick<PlacedDecor, 'root' | 'support'>,
  room: Object3D,
): Vector3 {
  const box = solidBounds(root);
  const { x, y, z } = box.getCenter(new Vector3());
  const axis = support === 'wall-x' ? 'x' : 'z';
  const along = support === 'wall-x' ? 'z' : 'x';
  const towardsWall = new Vector3().setComponent(axis === 'x' ? 0 : 2, -1);
  const spots = [0.1, 0.5, 0.9].map((share) => {
    const from = new Vector3(x, y, z);
    from[along] = box.min[along] + share * (box.max[along] - box.min[along]);
    from[axis] = box.min[axis] + WALL_DEPTH;
    const ray = new Raycaster(from, towardsWall, 0, WALL_DEPTH);
    ray.layers.enableAll();
    const [hit] = ray.intersectObject(room, true);
    return hit ? hit.point[axis] : box.min[axis];
  });
  return new Vector3().setComponent(axis === 'x' ? 0 : 2, Math.max(...spots) - box.min[axis]);
}

/**
 * Makes room for the neighbours that came first. How far is noted: once the player has given a piece its place, it stays
 * there, whoever comes or goes beside it.
 */
export function stepAside(piece: Object3D, taken: Box3[], floor: FloorInfo): void {
  const aside = findFreePlace(solidBounds(piece), taken, floor) ?? new Vector3();
  if (piece.parent) aside.divide(piece.parent.getWorldScale(new Vector3()));
  piece.userData.kvAside = aside;
  piece.position.add(aside);
  taken.push(solidBounds(piece));
}

/** The table need not stand in the middle of its room, and its carpet lies under it as far as the floor reaches. */
function layUnderTable(carpet: Object3D, game: Box3, { contains }: FloorInfo): void {
  const middle = game.getCenter(new Vector3());
  const before = carpet.position.clone();
  const lies = () => {
    const { min, max } = solidBounds(carpet);
    return [min.x, max.x].every((x) => [min.z, max.z].every((z) => contains({ x, z })));
  };
  for (let share = 1; share > 0; share -= 0.1) {
    carpet.position.set(
      before.x + (middle.x - before.x) * share,
      before.y,
      before.z + (middle.z - before.z) * share,
    );
    if (lies()) return;
  }
  carpet.position.copy(before);
}

export function layoutDecor(stage: Stage, pieces = stage.decorEntries): void {
  const { gameSpace: game } = stage;
  const floor = stage.floorInfo!;
  const ground = new Box3(new Vector3(...floor.bounds.min), new Vector3(...floor.bounds.max));
  const surface = surfacePoint(stage);
  const taken = [game];
  for (const piece of pieces) {
    const { root, support, item } = piece;
    root.userData.kvAside = undefined;
    putInPlace(piece, ground, surface);
    if (support === 'floor' && !isUnderfoot(item.category)) {
      // The usual place may be taken by the room's own furniture.
      root.position.add(findFreePlace(solidBounds(root), [game], floor) ?? new Vector3());
      stepAside(root, taken, floor);
    }
    if (item.category === 'carpet') layUnderTable(root, game, floor);
    if (stage.roomObject && support.startsWith('wall'))
      root.position.add(wayOffWall(piece, stage.roomObject.root));
    if (needsWall(item.category)) {
      root.userData.kvNeedsWall = true;
      root.visible = hasWalls(stage);
    }
    root.updateWorldMatrix(true, true);
  }
}

/** What the furnished room still has to add to a composition. */
export function naturalDecor(stage: Stage, { decor = {} }: Pick<StudioConfiguration, 'decor'>): StudioDecor {
  const nothing = { interior: 'studio', exterior: 'none' };
  if (stage.inspectionObject)
    return {
      ...nothing,
      furniture: 'none',
      curtains: 'none',
      carpet: 'none',
      decorations: [],
      decorModels: {},
      seats: 0,
    };
  const composed = new Set(stage.decorEntries.map(({ item }) => item.category));
  return {
    ...decor,
    ...(stage.roomObject && nothing),
    ...(isPreparedModelId(stage.library.salon.furniture) && { furniture: 'none' }),
    ...Object.fromEntries(ROOM_PARTS.filter((part) => composed.has(part)).map((part) => [part, 'none'])),
    decorations: (decor.decorations ?? []).filter((category) => !composed.has(category)),
  };
}
