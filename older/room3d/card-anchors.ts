import { Vector3 } from 'three';
import type { Room } from './record';
import { isSalonView } from './salon';

export interface CardAnchor {
  x: number;
  y: number;
  width: number;
  height: number;
}

const UP = new Vector3(0, 1, 0);

/** A rectangle of the size of a card over the hands of everybody at the table, in pixels of the page. */
export function cardAnchors(room: Room): Map<string, CardAnchor> {
  const anchors = new Map<string, CardAnchor>();
  if (isSalonView(room) || !room.host || !room.isReady) return anchors;
  const host = room.host.getBoundingClientRect();
  const width = innerWidth <= 600 ? 34 : 52;
  const height = 1.4 * width;
  for (const { id, at, rotation, scale } of room.seats) {
    const hands = new Vector3(0, 1.06, 0.62).multiplyScalar(scale).applyAxisAngle(UP, rotation).add(at);
    const seen = hands.project(room.overhead);
    anchors.set(id!, {
      x: host.left + ((seen.x + 1) * host.width) / 2 - width / 2,
      y: host.top + ((1 - seen.y) * host.height) / 2 - height / 2,
      width,
      height,
    });
  }
  return anchors;
}
