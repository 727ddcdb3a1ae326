import { type Box3, Vector3 } from 'three';
import type { CollectionObject } from '../../../objects/contract';
import { overlap, type Rect, type RoomFloor, roomObstacles, sourceFloor } from './room-floor';
import { FLOOR_Y, type FloorInfo, type Stage } from './stage';

/** How much a room may grow, step by step, until table and seats find room in it. */
const ATTEMPTS = 36;
const GROWTH = 0.15;
/** Kept free around table and seats. */
const MARGIN = 0.1;

interface Spot {
  scale: number;
  /** In the room's own, unscaled frame. */
  x: number;
  z: number;
}

/** The middle line first, then ever farther to both sides. */
function* aside(middle: number, step: number): Generator<number> {
  yield middle;
  for (let index = 1; index <= 12; index++) {
    yield middle - index * step;
    yield middle + index * step;
  }
}

/**
 * Looks for a free spot for something this large: the room as small as possible, then as far in front as possible, then
 * near the middle line. The back half of a room belongs to its furniture.
 */
export function findSpot(
  { box, contains }: Pick<RoomFloor, 'box' | 'contains'>,
  obstacles: readonly Rect[],
  half: { x: number; z: number },
): Spot | undefined {
  const middle = box.getCenter(new Vector3());
  const size = box.getSize(new Vector3());
  const step = Math.max(0.16, size.z / 28);
  for (let attempt = 0; attempt < ATTEMPTS; attempt++) {
    const scale = 1 + GROWTH * attempt;
    const [rx, rz, pad] = [half.x / scale, half.z / scale, MARGIN / scale];
    const last = Math.max(middle.z, box.min.z + rz + pad);
    for (let z = box.max.z - rz - pad; z >= last; z -= step)
      for (const x of aside(middle.x, size.x / 28)) {
        const corners = [-rx, rx].flatMap((dx) => [-rz, rz].map((dz) => ({ x: x + dx, z: z + dz })));
        const taken = { minX: x - rx - pad, maxX: x + rx + pad, minZ: z - rz - pad, maxZ: z + rz + pad };
        if (
          corners.every((corner) => contains(corner, pad)) &&
          !obstacles.some((obstacle) => overlap(obstacle, taken))
        )
          return { scale, x, z };
      }
  }
  return undefined;
}

/** Moves and enlarges the room until table and seats stand on a free spot of its floor. */
export function placeInsideRoom(stage: Stage, room: CollectionObject, game: Box3): void {
  const { root } = room;
  const floor = sourceFloor(root);
  const obstacles = roomObstacles(root, floor);
  const half = {
    x: Math.max(Math.abs(game.min.x), Math.abs(game.max.x)),
    z: Math.max(Math.abs(game.min.z), Math.abs(game.max.z)),
  };
  const spot = findSpot(floor, obstacles, half);
  if (!spot)
    throw new Error(
      'Ce salon ne comporte pas encore une zone libre assez grande pour cette table et ces sièges.',
    );

  const { scale, x, z } = spot;
  root.scale.setScalar(scale);
  root.position.set(-x * scale, FLOOR_Y - floor.top * scale, -z * scale);
  root.updateWorldMatrix(true, true);
  floor.refresh();
  const bounds = floor.mesh.geometry.boundingBox!.clone().applyMatrix4(floor.mesh.matrixWorld);
  stage.roomFocus = bounds.clone();
  stage.roomFocus.max.y = FLOOR_Y + 6 * scale;
  stage.floorInfo = {
    shape: floor.shape,
    scale,
    zone: { x, z },
    bounds: corners(bounds),
    gameBounds: corners(game),
    obstacles: obstacles.length,
    contains: (point) => floor.contains(point),
    clear(box) {
      root.updateWorldMatrix(true, false);
      const { min, max } = box.clone().applyMatrix4(root.matrixWorld.clone().invert());
      const rect = { minX: min.x, maxX: max.x, minZ: min.z, maxZ: max.z };
      return !obstacles.some((obstacle) => overlap(obstacle, rect));
    },
  };
}

/** A floor on which nothing of a room stands. */
export const flatFloor = (bounds: Box3): Omit<FloorInfo, 'gameBounds'> => ({
  shape: 'rectangle',
  scale: 1,
  zone: { x: 0, z: 0 },
  bounds: corners(bounds),
  obstacles: 0,
  contains: ({ x, z }) => bounds.containsPoint(new Vector3(x, bounds.min.y, z)),
  clear: () => true,
});

export const corners = ({ min, max }: Box3) => ({
  min: [min.x, min.y, min.z] as [number, number, number],
  max: [max.x, max.y, max.z] as [number, number, number],
});
