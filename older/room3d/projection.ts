import type { Vector3 } from 'three';
import type { Room } from './record';
import { isSalonView } from './salon';
import { tableArena } from './surface';

interface ScreenPoint {
  x: number;
  y: number;
}

/** Where a point of the room is seen, in percent of the host; in a game, in percent of the table arena. */
export function project(room: Room, point: Vector3): ScreenPoint {
  const isSalon = isSalonView(room);
  const seen = point.clone().project(isSalon ? room.camera : room.overhead);
  const share = { x: (seen.x + 1) * 50, y: (1 - seen.y) * 50 };
  const arena = !isSalon && tableArena()?.getBoundingClientRect();
  if (!arena) return share;
  const host = room.host!.getBoundingClientRect();
  return {
    x: ((host.left + (share.x * host.width) / 100 - arena.left) / arena.width) * 100,
    y: ((host.top + (share.y * host.height) / 100 - arena.top) / arena.height) * 100,
  };
}
