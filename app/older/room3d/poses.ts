import type { Room } from './record';
import { shownSalon } from './salon';
import type { RoomPose } from './seats';

/** Metres for one percent of the flat salon. */
const SHARE = 0.09;
/** From where each piece of the flat salon is measured. */
const ORIGINS: Record<string, [x: number, y: number]> = {
  table: [50, 89],
  mascot: [69, 76],
  deck: [53, 73],
  'object-plant': [88, 91],
  'object-lamp': [15, 80],
  'object-robot': [80, 75],
  'object-hourglass': [43, 73],
};
const ELSEWHERE: [number, number] = [50, 75];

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
  const [x, y] = ORIGINS[key] ?? ELSEWHERE;
  return {
    x: base.x + ((placed?.x ?? x) - x) * SHARE,
    y: base.y,
    z: base.z + ((placed?.y ?? y) - y) * SHARE,
    rotation: 0,
    scale: (placed?.scale ?? 100) / 100,
  };
}
