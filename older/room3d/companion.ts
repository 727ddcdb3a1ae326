/*
 * Places the robot, either as an instance of the reference model or, when there is none to be had,
 * as a figure put together from simple shapes. Both ways use the same key and pose, so callers
 * need not know which one they got.
 */
import { BoxGeometry, CapsuleGeometry, CylinderGeometry, Group, SphereGeometry } from 'three';
import { cachedMaterial } from './materials';
import { mergeStatic } from './merge';
import { addPart, SIDES } from './parts';
import { placePiece, referenceInstance } from './pieces';
import type { Room } from './record';
import type { RoomPose } from './seats';

/** The little robot that keeps the player company. */
export function makeCompanion(room: Room, pose: RoomPose): Group {
  const key = 'object-robot';
  const loaded = referenceInstance(room, key, key, pose, 1.1);
  if (loaded) return loaded;

  const robot = new Group();
  // Materials are cached in the room under their names, so a rebuild can ask for them again.
  const metal = cachedMaterial(room, 'robot-metal', 0xb0bdab, { metalness: 0.65, roughness: 0.36 });
  const green = cachedMaterial(room, 'robot-green', 0x2d6854, { metalness: 0.4, roughness: 0.4 });
  const glow = cachedMaterial(room, 'robot-light', 0xf9d793, { emissive: 0xb67c29, emissiveIntensity: 0.4 });

  addPart(robot, new BoxGeometry(0.34, 0.32, 0.28), green, [0, 0.48, 0]);
  addPart(robot, new BoxGeometry(0.43, 0.27, 0.32), metal, [0, 0.8, 0]);
  // The side factor mirrors eyes, legs, feet and arms across the middle.
  for (const side of SIDES) {
    addPart(robot, new SphereGeometry(0.035, 10, 8), glow, [side * 0.1, 0.82, 0.17]);
    addPart(robot, new BoxGeometry(0.09, 0.17, 0.1), metal, [side * 0.1, 0.22, 0]);
    addPart(robot, new BoxGeometry(0.13, 0.07, 0.2), green, [side * 0.1, 0.1, 0.04]);
    addPart(robot, new CapsuleGeometry(0.04, 0.21), metal, [side * 0.25, 0.47, 0]);
  }
  addPart(robot, new CylinderGeometry(0.012, 0.012, 0.14), metal, [0, 1.01, 0]);
  addPart(robot, new SphereGeometry(0.035), glow, [0, 1.1, 0]);
  // Merging comes after the last part and before placing; a part added later would be left out.
  mergeStatic(robot);
  return placePiece(room, robot, key, pose);
}
