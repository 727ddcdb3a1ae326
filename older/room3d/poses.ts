import { pose } from '../../app/table/game-chairs';
import type { Room } from './record';
import { shownSalon } from './salon';
import type { RoomPose } from './seats';

/** Metres for one percent of the flat salon. */
const SHARE = 0.09;
/** Where the player has put a piece, in the room or on the flat salon; else the place given. */
export function savedPose(
  room: Pick<Room, 'mode'>,
  key: string,
  base: Omit<RoomPose, 'rotation' | 'scale'>,
): RoomPose {
  const { positions3d, placements } = shownSalon(room);
  const saved = positions3d[key];
  const placed = placements[key];
  if (saved)
    return {
      x: saved.x,
      y: saved.y ?? base.y,
      z: saved.z,
      rotation: saved.rotation ?? 0,
      scale: (placed?.scale ?? saved.scale ?? 100) / 100,
    };
  // Both salons have a usual place for each piece, and the same way from there.
  const usual = pose(key, {});
  return {
    x: base.x + ((placed?.x ?? usual.x) - usual.x) * SHARE,
    y: base.y,
    z: base.z + ((placed?.y ?? usual.y) - usual.y) * SHARE,
    rotation: 0,
    scale: (placed?.scale ?? 100) / 100,
  };
}
