/*
 * Finds the piece that the player has selected for arranging and outlines it in the 3D scene.
 */
import { BoxHelper, type Object3D } from 'three';
import { older } from '../state';
import type { Room } from './record';

/** The player moves furniture about. */
export const isArranging = ({ mode }: Pick<Room, 'mode'>) => mode === 'salon' && !!older.sceneEdit;

/**
 * Undefined when no pickable object carries the selected key; without a selection the table counts
 * as selected.
 */
export const selectedPiece = ({ pickable }: Room): Object3D | undefined =>
  pickable.find(({ userData }) => userData.sceneKey === (older.sceneSelected || 'table'));

/** Draws the outline around the selected piece, over everything else. */
export function selectCurrent(room: Room): void {
  // The old outline goes first, even if no new one follows. Its geometry and material must be
  // disposed by hand, as three.js doesn't free them when an object leaves the scene.
  room.outline?.removeFromParent();
  room.outline?.dispose();
  room.outline = undefined;
  const piece = isArranging(room) && selectedPiece(room);
  if (!piece) return;
  const outline = new BoxHelper(piece, 0xe2bd75);
  Object.assign(outline.material, { depthTest: false, transparent: true, opacity: 0.8 });
  outline.renderOrder = 999;
  room.outline = outline;
  room.scene.add(outline);
}
