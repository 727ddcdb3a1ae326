import type { Group } from 'three';
import { CATALOG, type CatalogItem, type CatalogKind } from '../../../shared/catalog';
import type { Room } from './record';
import type { RoomPose } from './seats';

/** The catalogue's item of that kind and id, else the first of that kind. */
export const slot = (kind: CatalogKind, id?: string): CatalogItem =>
  CATALOG.find((item) => item.kind === kind && item.id === id) ?? CATALOG.find((item) => item.kind === kind)!;

/** Puts a finished piece into the room, where the player can take it by its key. */
export function placePiece<G extends Group>(
  { furniture, pickable }: Pick<Room, 'furniture' | 'pickable'>,
  piece: G,
  key: string,
  { x, y, z, rotation, scale }: RoomPose,
): G {
  piece.userData.sceneKey = key;
  piece.position.set(x, y, z);
  piece.rotation.y = rotation;
  piece.scale.setScalar(scale);
  furniture.add(piece);
  pickable.push(piece);
  return piece;
}
