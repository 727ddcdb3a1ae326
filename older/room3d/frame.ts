/*
 * Draws the room on request and goes on only while something keeps it busy. A request schedules
 * one tick, which advances the action and the controls, hides walls, nods a head, renders, and
 * asks again if needed. The order matters, because walls are judged by the camera position that
 * the controls have just set.
 */
import type { Object3D, Vector3 } from 'three';
import { wantsMotion } from '../../app/table/calls/place';
import { applyQuality } from './device';
import { updateRenderBudget } from './quality';
import type { Room } from './record';
import { isSalonView } from './salon';

const LOW_CEILING = 4.5;
const BETWEEN = 4.8;
const VERDICT_EVERY = 30;

export const isOnShow = ({ host }: Room): boolean => !!host?.isConnected && !document.hidden;

/** Asks for one frame. The room stands still, and draws nothing, until somebody asks. */
export function requestDraw(room: Room): void {
  // room.frame marks a pending frame, so many requests before the next tick end in a single one.
  if (!room.frame && isOnShow(room)) room.frame = requestAnimationFrame((time) => tick(room, time));
}

/** Takes away the walls between the viewer and the table. */
function cutWalls(room: Room): void {
  const { environment, camera, tablePosition } = room;
  const isSalon = isSalonView(room);
  const fromTable = camera.position.clone().sub(tablePosition);
  // wallDirection has length 1, so the product tells how far the camera is from the table towards
  // that wall. With the camera 6 out at +z, the wall on that side gives 6 and is hidden, while the
  // opposite one gives -6 and stays.
  const isSeen = ({ userData }: Object3D) =>
    userData.ceiling
      ? camera.position.y < LOW_CEILING
      : fromTable.dot(userData.wallDirection as Vector3) < BETWEEN;
  for (const wall of environment?.walls ?? []) wall.visible = isSalon && isSeen(wall);
}

/** A robot on turn nods while it thinks; all other heads rest. */
function nod({ mode, game, seats }: Room, time: number): boolean {
  const current = game?.players.find(({ id }) => id === game.currentPlayerId);
  const heads = seats.filter(({ head }) => head);
  const isThinking = mode === 'game' && heads.length > 0 && !!current?.bot && wantsMotion();
  // Heads not on turn are set back to base at each tick, so none stays where its last nod left it.
  for (const { id, head, base } of heads)
    head!.position.y = base! + (isThinking && id === current.id ? Math.sin(time * 0.002) * 0.025 : 0);
  return isThinking;
}

function tick(room: Room, time: number): void {
  // Cleared first, or requestDraw would take this frame for a pending one and schedule nothing
  // more.
  room.frame = 0;
  if (!isOnShow(room)) return;
  const { frameInterval } = room.quality;
  // During an action, frames that come too early are put off, with a tolerance of 2 ms: at an
  // interval of 33, a frame after 31 ms is drawn and one after 30 waits.
  if (room.action && frameInterval && time - room.lastDrawn < frameInterval - 2) {
    requestDraw(room);
    return;
  }
  room.lastDrawn = time;
  room.action?.update(time);
  const isTurning = isSalonView(room) && room.controls.update();
  cutWalls(room);
  const isThinking = nod(room, time);
  draw(room);
  if (isTurning || isThinking || room.drag || room.action) requestDraw(room);
}

function draw(room: Room): void {
  const { renderer, scene, camera, overhead, outline } = room;
  outline?.update();
  const before = performance.now();
  renderer.render(scene, isSalonView(room) ? camera : overhead);
  room.budget = updateRenderBudget(room.budget, performance.now() - before);
  if (room.budget.count! % VERDICT_EVERY === 0) applyQuality(room);
}
