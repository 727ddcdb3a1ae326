import type { PlayerView } from '../../shared/game/types';

/**
 * Where a piece of the room stands: metres with the floor at height 0, the rotation in radians about the vertical.
 * A piece looks along its own +z.
 */
export interface RoomPose {
  x: number;
  y: number;
  z: number;
  rotation: number;
  /** A factor. */
  scale: number;
}

type FloorPlace = Pick<RoomPose, 'x' | 'z'>;

/** Where the table stands and how much it has grown. */
export interface TablePlace {
  x?: number;
  z?: number;
  scaleX?: number;
  scaleZ?: number;
  /** The long side of the table runs up the screen. */
  portrait?: boolean;
}

export interface OverheadBounds {
  portrait: boolean;
  left: number;
  right: number;
  top: number;
  bottom: number;
}

const MOST_SEATS = 20;

/** The rotation with which a piece looks from one place of the floor at another. */
export const facing = (from: FloorPlace, to: FloorPlace) => Math.atan2(to.x - from.x, to.z - from.z);

/** Who sits at the table, the local player first, the others in the order of play. */
export function seatedPlayers<P extends Pick<PlayerView, 'id' | 'eliminated'>>(
  players: readonly P[],
  localId: string,
): P[] {
  const seated = players.filter(({ eliminated }) => !eliminated);
  const own = Math.max(
    0,
    seated.findIndex(({ id }) => id === localId),
  );
  return [...seated.slice(own), ...seated.slice(0, own)];
}

/** Seats on an ellipse around the table, the first nearest to the viewer, all of them looking at its centre. */
export function seatLayout(
  count: number,
  { x = 0, z = 0, scaleX = 1, scaleZ = 1, portrait = false }: TablePlace = {},
): RoomPose[] {
  if (!Number.isInteger(count) || count < 0 || count > MOST_SEATS)
    throw new RangeError('Le salon accepte de 0 à 20 sièges.');
  const scale = Math.min(1, Math.max(0.68, 9 / count));
  return Array.from({ length: count }, (_, index) => {
    const angle = (index / count) * 2 * Math.PI + (portrait ? Math.PI : Math.PI / 2);
    const dx = Math.cos(angle) * 2.9 * scaleX;
    const dz = Math.sin(angle) * 1.82 * scaleZ;
    return { x: x + dx, y: 0, z: z + dz, rotation: Math.atan2(-dx, -dz), scale };
  });
}

/** What the camera above the table must take in so that the table and its chairs fill an area of the screen. */
export function overheadFrame(
  width: number,
  height: number,
  scaleX = 1,
  scaleZ = 1,
  portrait = height > width,
): OverheadBounds {
  const aspect = width / Math.max(1, height);
  const alongX = Math.max(3.9, 3.7 * scaleX);
  const alongZ = Math.max(2.55, 2.4 * scaleZ);
  const [across, up] = portrait ? [alongZ, alongX] : [alongX, alongZ];
  const top = Math.max(up, across / aspect) * 1.04;
  const right = top * aspect;
  return { portrait, left: -right, right, top, bottom: -top };
}
