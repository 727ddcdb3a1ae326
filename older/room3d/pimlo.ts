/*
 * Puts the mascot into the room, from the library if its model is loaded and otherwise built from
 * simple shapes. Both ways end in `placePiece` under the key `mascot`, so moving and saving treat
 * them alike. The built figure takes its materials from the room's cache, while its geometries are
 * its own and go at the next rebuild.
 */
import {
  BoxGeometry,
  CapsuleGeometry,
  CatmullRomCurve3,
  ConeGeometry,
  ExtrudeGeometry,
  Group,
  Shape,
  SphereGeometry,
  TubeGeometry,
  Vector3,
} from 'three';
import { dressPimlo } from './dress-pimlo';
import { cachedMaterial } from './materials';
import { addPart, SIDES } from './parts';
import { placePiece, referenceInstance, slot } from './pieces';
import type { Room } from './record';
import { shownSalon } from './salon';
import type { RoomPose } from './seats';

/** These wear the classic figure's body. */
const DRESSED = ['mascot-mint', 'mascot-royal'];

/**
 * Loading and placing both ask here, so they agree on the model: `mascot-mint` and a missing
 * variant give `mascot-classic`, and an undressed variant gives itself.
 */
export const mascotModel = (variant?: string): string =>
  !variant || DRESSED.includes(variant) ? 'mascot-classic' : variant;

/** The salon's mascot: the library's figure, else a playing card with a face, arms and legs. */
export function makePimlo(room: Room, place: Omit<RoomPose, 'rotation'>): Group {
  const variant = shownSalon(room).mascot || 'mascot-classic';
  const pose = { ...place, rotation: 0 };
  const loaded = referenceInstance(room, mascotModel(variant), 'mascot', pose, 1.35);
  if (loaded) return dressPimlo(loaded, variant, { fiber: room.materials.felt.map });

  const pimlo = new Group();
  const ivory = cachedMaterial(room, 'pimlo-ivory', 0xf2e7c9, { roughness: 0.52 });
  // The variant is part of the name, so each one keeps its own colour in the cache.
  const green = cachedMaterial(room, `pimlo-${variant}`, slot('mascot', variant).color || '#175b40', {
    roughness: 0.42,
  });
  const dark = cachedMaterial(room, 'pimlo-dark', 0x202d24, { roughness: 0.5 });
  const shine = cachedMaterial(room, 'pimlo-shine', 0xffffff);

  // Raised by 0.26 to leave room for legs and feet. The front of the card lies at 0.065 + 0.02 =
  // 0.085, and the face is set around and before it.
  addPart(pimlo, cardBody(), ivory, [0, 0.26, 0]);
  for (const side of SIDES) {
    const eye = side * 0.14;
    addPart(pimlo, new SphereGeometry(0.1, 14, 10), ivory, [eye, 0.91, 0.08]);
    addPart(pimlo, new SphereGeometry(0.062, 12, 8), green, [eye, 0.91, 0.155]);
    addPart(pimlo, new SphereGeometry(0.035, 10, 7), dark, [eye, 0.91, 0.2]);
    // The offset is not mirrored, so the light falls on the same side of both eyes.
    addPart(pimlo, new SphereGeometry(0.018, 7, 5), shine, [eye - 0.02, 0.935, 0.225]);
    addPart(pimlo, new CapsuleGeometry(0.04, 0.24, 2, 8), green, [side * 0.13, 0.18, 0]);
    addPart(pimlo, new BoxGeometry(0.19, 0.08, 0.23), green, [side * 0.13, 0.04, 0.08]);
    addPart(pimlo, new CapsuleGeometry(0.043, 0.29), ivory, [side * 0.41, 0.66, 0.02]).rotation.z =
      side * 0.35;
    addPart(pimlo, new SphereGeometry(0.07, 10, 8), ivory, [side * 0.46, 0.52, 0.03]);
    // Three-sided cones turned by a quarter, each 0.15 long with its middle 0.075 from the centre,
    // so that their tips meet there like a bow tie.
    addPart(pimlo, new ConeGeometry(0.08, 0.15, 3), green, [side * 0.075, 0.54, 0.09]).rotation.z =
      (side * Math.PI) / 2;
  }
  addPart(pimlo, smile(), dark, [0, 0.71, 0.09]);
  return placePiece(room, pimlo, 'mascot', pose);
}

/** A card with round corners, standing on its lower edge. */
function cardBody(): ExtrudeGeometry {
  // `side` is half the width. The outline starts after the lower left corner and runs
  // anticlockwise back to it.
  const [side, top, corner] = [0.33, 0.92, 0.075];
  const card = new Shape()
    .moveTo(corner - side, 0)
    .lineTo(side - corner, 0)
    .quadraticCurveTo(side, 0, side, corner)
    .lineTo(side, top - corner)
    .quadraticCurveTo(side, top, side - corner, top)
    .lineTo(corner - side, top)
    .quadraticCurveTo(-side, top, -side, top - corner)
    .lineTo(-side, corner)
    .quadraticCurveTo(-side, 0, corner - side, 0);
  return new ExtrudeGeometry(card, {
    depth: 0.065,
    bevelSegments: 3,
    bevelSize: 0.025,
    bevelThickness: 0.02,
  });
}

function smile(): TubeGeometry {
  const points = Array.from({ length: 21 }, (_, index) => {
    // Runs from π to 2π, the lower half of an ellipse: from (-0.14, 0) through (0, -0.09) to
    // (0.14, 0).
    const angle = Math.PI * (1 + index / 20);
    return new Vector3(Math.cos(angle) * 0.14, Math.sin(angle) * 0.09, 0);
  });
  return new TubeGeometry(new CatmullRomCurve3(points), 20, 0.012, 5);
}
