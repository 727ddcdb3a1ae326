/*
 * Turns key presses in the salon view into moves, of a piece while arranging and of the camera
 * otherwise. Unlisted keys, and all keys in other views, keep their usual effect in the browser.
 */
import { moveByKey } from './arrange';
import { orbitByKey, resetCamera } from './camera';
import type { Room } from './record';
import { isSalonView } from './salon';
import { isArranging } from './selection';

const KEYS = ['ArrowLeft', 'ArrowRight', 'ArrowUp', 'ArrowDown', 'Home', '+', '-'];

export function pressKey(room: Room, event: KeyboardEvent): void {
  // The minus of some keyboards is the real one.
  const key = event.key === '−' ? '-' : event.key;
  if (!KEYS.includes(key) || !isSalonView(room)) return;
  event.preventDefault();
  if (key === 'Home') resetCamera(room);
  else if (isArranging(room)) moveByKey(room, key);
  else orbitByKey(room, key);
  room.requestDraw();
}
