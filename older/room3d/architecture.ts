/*
 * Exchanges the surroundings of the salon when another background is chosen. The id of the
 * standing one is kept on the architecture group, so repeated calls return early. A new
 * environment also sets the sky colour and the sunlight, which it carries in the data of its root.
 */
import { Color } from 'three';
import { createRoomEnvironment } from './environments';
import { texture } from './materials';
import type { Room } from './record';
import { instantiateReferenceModel } from './reference-models';
import { shownSalon } from './salon';

/** Builds the room around the table, unless it stands already. */
export function buildArchitecture(room: Room): void {
  const { architecture, library, scene, sun, host } = room;
  const id = shownSalon(room).background || 'background-lounge';
  if (architecture.userData.background === id) return;
  // `clear` merely detaches the children, so the former environment is disposed separately, while
  // the room still refers to it.
  room.environment?.dispose();
  architecture.clear();
  const built = createRoomEnvironment(id, {
    wood: texture(room, 'assets/textures/room-walnut.webp'),
    parquet: texture(room, 'assets/textures/wood-grain.webp'),
    rug: texture(room, 'assets/textures/room-rug.webp', 4, 5),
    stone: texture(room, 'assets/textures/room-stone.webp', 5, 5),
    plant: instantiateReferenceModel(library, 'object-plant', { height: 1.72 }),
  });
  architecture.add(built.root);
  architecture.userData.background = id;
  room.environment = built;
  scene.background = new Color(built.root.userData.sky);
  sun.color.set(built.root.userData.light);
  if (host) host.dataset.environment = id;
}
