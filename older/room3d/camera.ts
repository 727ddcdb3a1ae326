import { Spherical, Vector3 } from 'three';
import { keepSalon } from '../../app/salon/edited-salon';
import type { Point } from '../../shared/salon-record';
import { clamp } from '../../shared/values';
import type { Room } from './record';
import { isSalonView, shownSalon } from './salon';

/** How near and how far, how steep and how flat the salon may be looked at. */
export const REACH = { near: 3.5, far: 13, steep: 0.15, flat: Math.PI / 2 - 0.08 };
const START: Point = [5.5, 4.3, 6.4];
const EYE_LEVEL = 0.8;
const VIEWS: Record<string, Point> = { front: [0, 4.2, 8.5], back: [0, 4.2, -8.5], top: [0, 10, 0.2] };

/** The player finds the own salon again as it was last looked at. */
export function saveCamera(room: Room): void {
  if (room.mode !== 'salon') return;
  shownSalon(room).camera3d = {
    position: room.camera.position.toArray(),
    target: room.controls.target.toArray(),
  };
  keepSalon();
}

function look({ camera, controls, requestDraw }: Room, from: Point, at: Point): void {
  camera.position.fromArray(from);
  controls.target.fromArray(at);
  controls.update();
  requestDraw();
}

export function resetCamera(room: Room, isSaved = true): void {
  look(room, START, [0, EYE_LEVEL, 0]);
  if (isSaved) saveCamera(room);
}

/** Where the camera stands when a salon opens. */
export function openCamera(room: Room): void {
  const { position, target } = shownSalon(room).camera3d ?? {};
  if (position?.length === 3 && target?.length === 3) look(room, position, target);
  else resetCamera(room);
}

/** One of the view buttons. */
export function showView(room: Room, name: string): void {
  if (!isSalonView(room)) return;
  if (name === 'reset') {
    resetCamera(room);
    return;
  }
  const from = Object.hasOwn(VIEWS, name) && VIEWS[name];
  if (!from) return;
  const { x, z } = room.tablePosition;
  look(room, from, [x, EYE_LEVEL, z]);
  saveCamera(room);
}

const TURNS: Record<string, (view: Spherical) => void> = {
  ArrowLeft: (view) => (view.theta -= 0.12),
  ArrowRight: (view) => (view.theta += 0.12),
  ArrowUp: (view) => (view.phi -= 0.1),
  ArrowDown: (view) => (view.phi += 0.1),
  '+': (view) => (view.radius *= 0.9),
  '-': (view) => (view.radius *= 1.1),
};

/** Walks around the salon with the keys. */
export function orbitByKey(room: Room, key: string): void {
  const { camera, controls } = room;
  const view = new Spherical().setFromVector3(camera.position.clone().sub(controls.target));
  TURNS[key]?.(view);
  view.phi = clamp(view.phi, REACH.steep, REACH.flat);
  view.radius = clamp(view.radius, REACH.near, REACH.far);
  look(room, new Vector3().setFromSpherical(view).add(controls.target).toArray(), controls.target.toArray());
  saveCamera(room);
}
