import { CircleGeometry, type ColorRepresentation, Group, Mesh, type Object3D } from 'three';
import { CATALOG, type CatalogItem, type CatalogKind } from '../../shared/catalog';
import { cachedMaterial } from './materials';
import { mergeStatic } from './merge';
import type { Room } from './record';
import { fitReferenceTable, instantiateReferenceModel } from './reference-models';
import type { RoomPose } from './seats';

/** The catalogue's item of that kind and id, else the first of that kind. */
export const slot = (kind: CatalogKind, id?: string): CatalogItem =>
  CATALOG.find((item) => item.kind === kind && item.id === id) ?? CATALOG.find((item) => item.kind === kind)!;

/** Puts a finished piece into the room, where the player can take it by its key. */
export function placePiece<G extends Object3D>(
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

/** A piece made by the library, so many metres high; nothing when the library lacks it. */
export function referenceInstance(
  room: Room,
  id: string,
  key: string,
  pose: RoomPose,
  height: number,
): Group | undefined {
  const model = instantiateReferenceModel(room.library, id, { height });
  if (!model) return undefined;
  const piece = new Group().add(model);
  if (id === 'table-home') {
    fitReferenceTable(model);
    piece.add(feltDisc(room));
  }
  piece.userData.originalModel = id;
  return placePiece(room, piece, key, pose);
}

/** The playing surface of the table, in the felt of the salon. */
function feltDisc({ materials }: Room): Mesh {
  const disc = new Mesh(new CircleGeometry(1, 96), materials.felt);
  disc.rotation.x = -Math.PI / 2;
  disc.scale.set(2.25, 1.17, 1);
  disc.position.y = 1.046;
  disc.receiveShadow = true;
  disc.userData.ownedGeometry = true;
  return disc;
}

export type ModelName = 'table-lounge' | 'chair-club' | 'chair-royal' | 'lamp' | 'plant' | 'hourglass';

/** What each piece is called in the library, and how many metres high it stands. */
const MODELS: Record<ModelName, [id: string, height: number]> = {
  'table-lounge': ['table-home', 1.04],
  'chair-club': ['chair-club', 1.36],
  'chair-royal': ['chair-royal', 1.44],
  lamp: ['object-lamp', 1.81],
  plant: ['object-plant', 1.72],
  hourglass: ['object-hourglass', 0.65],
};

/** A piece of furniture: the library's, else a simple one in the room's own materials. */
export function instanceModel(
  room: Room,
  name: ModelName,
  key: string,
  pose: RoomPose,
  upholstery: ColorRepresentation = '#17604c',
): Object3D {
  const [id, height] = MODELS[name];
  const loaded = referenceInstance(room, id, key, pose, height);
  if (loaded) return loaded;
  const template = room.templates.get(name);
  if (!template) return new Group();
  const piece = template.clone();
  applyModelMaterials(room, piece, name, upholstery);
  mergeStatic(piece);
  return placePiece(room, piece, key, pose);
}

function applyModelMaterials(room: Room, piece: Object3D, name: ModelName, color: ColorRepresentation): void {
  const { felt, walnut, brass, tableBrass } = room.materials;
  const metal = name === 'table-lounge' ? tableBrass : brass;
  piece.traverse((part) => {
    if (!(part instanceof Mesh)) return;
    part.castShadow = part.receiveShadow = true;
    const names = `${part.material.name} ${part.name}`.toLowerCase();
    if (names.includes('felt_emerald_play_surface')) part.material = felt;
    else if (/wood|walnut/.test(names)) part.material = walnut;
    else if (/brass|gold/.test(names)) part.material = metal;
    else if (/upholstery|velvet|cushion/.test(names))
      part.material = cachedMaterial(room, `${name}-${color}`, color, { roughness: 0.82 });
  });
}
