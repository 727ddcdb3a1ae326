import { type BufferGeometry, type Material, Mesh, type Object3D } from 'three';

type Place = readonly [x: number, y: number, z: number];

/**
 * Adds one simple shape to a piece of the room. Its geometry belongs to the scene and goes with the piece at the next
 * rebuild.
 */
export function addPart<G extends BufferGeometry>(
  piece: Object3D,
  geometry: G,
  material: Material | Material[],
  [x, y, z]: Place,
): Mesh<G> {
  const part = new Mesh(geometry, material as Material);
  part.position.set(x, y, z);
  part.castShadow = part.receiveShadow = true;
  part.userData.ownedGeometry = true;
  piece.add(part);
  return part;
}

/** Left and right. */
export const SIDES = [-1, 1] as const;
