/*
 * Matches the drawing to the size of the page. The salon camera only needs a new aspect, while the
 * overhead camera is sized and shifted so that the table fills the arena although the canvas
 * covers the whole host. A frame is requested only when that aiming succeeded or a salon is on
 * show.
 */
import { Vector2, Vector3 } from 'three';
import { positionGameUI } from './overlay';
import type { Room } from './record';
import { isSalonView } from './salon';
import { overheadFrame } from './seats';
import { tableArena } from './surface';

const ABOVE = 15;

export const isNarrow = () => innerWidth <= 600;

/** Fits the canvas and the cameras to the host, and in a game the table to the arena. */
export function resize(room: Room): void {
  const { host, renderer, camera } = room;
  const box = host?.getBoundingClientRect();
  if (!box || box.width < 1 || box.height < 1) return;
  const [width, height] = [Math.round(box.width), Math.round(box.height)];
  const size = renderer.getSize(new Vector2());
  // Setting the size clears the canvas, so it happens only on a real change.
  if (size.x !== width || size.y !== height) renderer.setSize(width, height, false);
  camera.aspect = box.width / box.height;
  camera.updateProjectionMatrix();
  if (!isSalonView(room) && !aimFromAbove(room, box)) return;
  room.requestDraw();
}

/** Says whether there is a new picture to draw. */
function aimFromAbove(room: Room, host: DOMRect): boolean {
  const arena = tableArena()?.getBoundingClientRect();
  if (!arena || arena.height < 1) return false;
  // The new direction is stored before the rebuild, so a resize called from there would not enter
  // this branch again.
  if (room.isPortrait !== isNarrow()) {
    room.isPortrait = isNarrow();
    room.signature = '';
    room.rebuild();
    return false;
  }

  const { overhead, tablePosition, tableScale, isPortrait } = room;
  const { top } = overheadFrame(arena.width, arena.height, tableScale.x, tableScale.z, isPortrait);
  // Pixels per metre. An arena 600 high with a top of 2 gives 150, and a host 900 high then sees 3
  // metres each way.
  const pixels = arena.height / (2 * top);
  overhead.top = host.height / (2 * pixels);
  overhead.bottom = -overhead.top;
  overhead.right = host.width / (2 * pixels);
  overhead.left = -overhead.right;

  // The table shows in the middle of the arena, wherever that lies in the host.
  const up = isPortrait ? new Vector3(1, 0, 0) : new Vector3(0, 0, -1);
  const right = isPortrait ? new Vector3(0, 0, 1) : new Vector3(1, 0, 0);
  // The camera moves against the shift: at 100 pixels per metre, an arena centred 50 pixels to the
  // right moves it half a metre left.
  const centre = tablePosition
    .clone()
    .addScaledVector(right, (host.width / 2 - (arena.left - host.left + arena.width / 2)) / pixels)
    .addScaledVector(up, (arena.top - host.top + arena.height / 2 - host.height / 2) / pixels);
  overhead.up.copy(up);
  overhead.position.copy(centre).setY(centre.y + ABOVE);
  overhead.lookAt(centre);
  overhead.updateProjectionMatrix();
  // Projecting a point reads these matrices directly, so they cannot wait for the next render.
  overhead.updateMatrixWorld();
  positionGameUI(room);
  return true;
}
