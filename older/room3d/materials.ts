/*
 * Creates the room's textures and materials and keeps the reusable ones in maps on the room,
 * textures by path and named materials by name. A second request returns the first object,
 * whatever other arguments it brings.
 */
import {
  type ColorRepresentation,
  MeshStandardMaterial,
  type MeshStandardMaterialParameters,
  RepeatWrapping,
  SRGBColorSpace,
  type Texture,
  TextureLoader,
} from 'three';
import type { Room, RoomMaterials } from './record';

const SHARPNESS = 4;

/** A picture under the given path. Whoever asks for it first says how often it repeats along each side. */
export function texture(
  { renderer, textures, requestDraw }: Pick<Room, 'renderer' | 'textures' | 'requestDraw'>,
  path: string,
  across = 1,
  up = 1,
): Texture {
  const known = textures.get(path);
  if (known) return known;
  // The texture is returned before its picture has arrived; `requestDraw` then shows it.
  const picture = new TextureLoader().load(path, requestDraw);
  picture.colorSpace = SRGBColorSpace;
  picture.wrapS = picture.wrapT = RepeatWrapping;
  picture.repeat.set(across, up);
  // No more than the graphics hardware offers.
  picture.anisotropy = Math.min(renderer.capabilities.getMaxAnisotropy(), SHARPNESS);
  textures.set(path, picture);
  return picture;
}

/** The material of that name. Whoever asks for it first says what it looks like. */
export function cachedMaterial(
  { namedMaterials }: Pick<Room, 'namedMaterials'>,
  name: string,
  color: ColorRepresentation,
  look: MeshStandardMaterialParameters = { roughness: 0.65 },
): MeshStandardMaterial {
  // The name has to contain whatever the look depends on, such as the colour or the mascot's
  // variant, or two looks would share one material.
  const known = namedMaterials.get(name);
  if (known) return known;
  const material = new MeshStandardMaterial({ name, color, ...look });
  namedMaterials.set(name, material);
  return material;
}

export function setupMaterials(room: Pick<Room, 'renderer' | 'textures' | 'requestDraw'>): RoomMaterials {
  const grain = texture(room, 'assets/textures/wood-grain.webp', 2, 1);
  const fibre = texture(room, 'assets/textures/felt-fiber.webp', 5, 3);
  const brass = new MeshStandardMaterial({
    name: 'Brushed brass',
    color: 0xd5aa58,
    metalness: 0.88,
    roughness: 0.27,
  });
  // The table has its own copy of the brass, because `placeTable` recolours it with the table's
  // accent and other brass must not change. The felt is recoloured in the same way.
  return {
    walnut: new MeshStandardMaterial({
      name: 'Walnut wood',
      color: 0xb88155,
      map: grain,
      bumpMap: grain,
      bumpScale: 0.018,
      roughness: 0.46,
      metalness: 0.05,
    }),
    brass,
    tableBrass: brass.clone(),
    felt: new MeshStandardMaterial({
      name: 'Editable felt',
      color: 0x105342,
      map: fibre,
      bumpMap: fibre,
      bumpScale: 0.018,
      roughness: 1,
    }),
  };
}
