import { type Object3D, Plane, Raycaster, Vector2, Vector3 } from 'three';
import { keepSalon } from '../../app/salon/edited-salon';
import { clamp } from '../../shared/values';
import { selectRoomObject } from '../stage/select-piece';
import type { Room } from './record';
import { shownSalon } from './salon';
import { facing } from './seats';
import { isArranging, selectCurrent, selectedPiece } from './selection';

/** As far from the middle of the room as furniture goes, in metres. */
const EDGE = 5;
const STEP = 0.15;
const STEPS: Record<string, [x: number, z: number]> = {
  ArrowLeft: [-STEP, 0],
  ArrowRight: [STEP, 0],
  ArrowUp: [0, -STEP],
  ArrowDown: [0, STEP],
};

function rayOf({ camera, renderer }: Room, { clientX, clientY }: PointerEvent): Raycaster {
  const { left, top, width, height } = renderer.domElement.getBoundingClientRect();
  const point = new Vector2(((clientX - left) / width) * 2 - 1, 1 - ((clientY - top) / height) * 2);
  const ray = new Raycaster();
  ray.setFromCamera(point, camera);
  return ray;
}

/** Where a ray meets the height at which a piece stands. */
const meetFloor = ({ ray }: Raycaster, height: number) =>
  ray.intersectPlane(new Plane(new Vector3(0, 1, 0), -height), new Vector3());

function pieceUnder(room: Room, ray: Raycaster): Object3D | undefined {
  let node: Object3D | null | undefined = ray.intersectObjects(room.pickable)[0]?.object;
  while (node && !node.userData.sceneKey) node = node.parent;
  return node ?? undefined;
}

/** A chair keeps looking at the table wherever it goes. */
function moveTo(room: Room, piece: Object3D, x: number, z: number): void {
  const { position, rotation, userData } = piece;
  position.x = clamp(x, -EDGE, EDGE);
  position.z = clamp(z, -EDGE, EDGE);
  if (userData.defaultRotation !== undefined) {
    const turn = facing(position, room.tablePosition);
    rotation.y += turn - userData.defaultRotation;
    userData.defaultRotation = turn;
  }
  storePosition(room, piece);
}

/** Writes into the salon where a piece stands and how far the player has turned it. */
function storePosition(room: Room, { position: { x, y, z }, rotation, userData }: Object3D): void {
  const { positions3d, placements } = shownSalon(room);
  positions3d[userData.sceneKey] = {
    x,
    y,
    z,
    rotation: rotation.y - (userData.defaultRotation ?? 0),
    scale: placements[userData.sceneKey]?.scale ?? 100,
  };
}

/** Saves the salon and builds it anew: when the table has moved, all chairs turn to it. */
function settle(room: Room): void {
  keepSalon();
  room.signature = '';
  room.rebuild();
}

export function pointerDown(room: Room, event: PointerEvent): void {
  if (!isArranging(room) || event.button !== 0) return;
  const ray = rayOf(room, event);
  const piece = pieceUnder(room, ray);
  if (!piece) return;
  selectRoomObject(piece.userData.sceneKey);
  selectCurrent(room);
  room.requestDraw();
  const grip = meetFloor(ray, piece.position.y);
  if (!grip) return;
  room.drag = { piece, offset: piece.position.clone().sub(grip), pointer: event.pointerId };
  room.renderer.domElement.setPointerCapture(event.pointerId);
  event.preventDefault();
}

export function pointerMove(room: Room, event: PointerEvent): void {
  if (room.drag?.pointer !== event.pointerId) return;
  const { piece, offset } = room.drag;
  const grip = meetFloor(rayOf(room, event), piece.position.y);
  if (!grip) return;
  moveTo(room, piece, grip.x + offset.x, grip.z + offset.z);
  room.requestDraw();
}

export function pointerUp(room: Room, { pointerId }: PointerEvent): void {
  if (room.drag?.pointer !== pointerId) return;
  storePosition(room, room.drag.piece);
  room.drag = undefined;
  settle(room);
}

/** The arrows move the selected piece. */
export function moveByKey(room: Room, key: string): void {
  const piece = selectedPiece(room);
  const step = STEPS[key];
  if (!piece || !step) return;
  moveTo(room, piece, piece.position.x + step[0], piece.position.z + step[1]);
  settle(room);
}
