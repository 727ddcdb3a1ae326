/*
 * Keeps foundations and land attached to a room, and answers with heights and camera places in
 * world space. update, the getters and viewPreset for a known view go through ensure, which
 * compares a key of the floor, rebuilds the parts when it differs and then lets follow lay the
 * root over the room. The measuring helpers read floor and built unchecked, so they may run only
 * after ensure has returned true. Even reading a getter can therefore rebuild the parts.
 */
import * as THREE from 'three';
import {
  buildSurroundings,
  type ContextFloor,
  findContextFloor,
  SURROUNDING_MARKS,
  type Surroundings,
} from './foundations';
import type { NaturalView } from './offers';

export interface RoomContext {
  readonly root: THREE.Group;
  /** Follows the room, which may have moved or got another floor. Nothing comes back for a room without one. */
  update(camera?: unknown, options?: { view?: string }): RoomHeights | undefined;
  /** A camera place in the world; null where the view or the room offers none. */
  viewPreset(view: string, camera?: { fov?: number; aspect?: number }): RoomViewPreset | null;
  /**
   * In world space, and an empty box when there is no floor.
   */
  readonly bounds: THREE.Box3;
  readonly floorWorldY: number | null;
  readonly terrainWorldY: number | null;
  dispose(): void;
}

export interface RoomHeights {
  view: NaturalView;
  floorY: number;
  terrainY: number;
  floorWorldY: number;
  terrainWorldY: number;
}

export interface RoomViewPreset {
  position: THREE.Vector3;
  target: THREE.Vector3;
  bounds: THREE.Box3;
}

interface RoomOptions {
  id?: string;
  model?: { id: string; name: string } | null;
  parent?: THREE.Object3D | null;
  /** The colour of the land. */
  earth?: number;
}

const NIGHT_PANORAMA = 'atelier-horizons-10';
/** The walls of these rooms are their first groups, and open towards the eye. */
const FOLDING_ROOM = /^atelier-rooms-\d\d$/;
/**
 * Counted after other kinds of children have been left out, so a mesh between the groups doesn't
 * shift the count.
 */
const WALLS = 5;

const isSceneObject = (value: unknown): value is THREE.Object3D =>
  Boolean((value as THREE.Object3D | null)?.isObject3D);

/** Stands a room on its own piece of land, so that it can be seen from outside and walked into. */
export function createRoomContext(
  instance: { root: unknown },
  { id = '', model = null, parent = null, earth: land }: RoomOptions = {},
): RoomContext {
  if (!isSceneObject(instance.root)) throw new Error('Le salon n’a pas de scène 3D.');
  let room = instance.root;
  let floor: ContextFloor | null = null;
  let floorKey = '';
  let built: Surroundings | null = null;
  let view: NaturalView = 'auto';
  let disposed = false;
  let forcedWalls: { wall: THREE.Object3D; visible: boolean }[] = [];

  const ids = [id, model?.id ?? ''];
  // A given colour of 0, black, is kept, since only null and undefined fall through to the
  // defaults.
  const earth = land ?? (ids.includes(NIGHT_PANORAMA) ? 0x202b39 : 0x344136);
  const folds = ids.some((one) => FOLDING_ROOM.test(one));

  const root = new THREE.Group();
  root.name = `Terrain et fondations · ${model?.name || id || room.name || 'salon'}`;
  // follow writes the matrix itself; with automatic updates three.js would overwrite it from
  // position, rotation and scale.
  root.matrixAutoUpdate = false;
  Object.assign(root.userData, SURROUNDING_MARKS);

  // Taking a mesh out of the tree doesn't free its graphics memory, so geometry and material are
  // disposed of first. Children must be meshes with a single material.
  function release() {
    for (const mesh of root.children as THREE.Mesh[]) {
      mesh.geometry.dispose();
      (mesh.material as THREE.Material).dispose();
    }
    root.clear();
    built = null;
  }

  function follow() {
    const home = room.parent ?? parent;
    if (home && root.parent !== home) home.add(root);
    room.updateWorldMatrix(true, false);
    home?.updateWorldMatrix(true, false);
    // The root's matrix becomes inverse(home) · room, both in world space. For a room that hangs
    // in home this is its own local matrix; for one without a parent it still lands in the right
    // place under the given parent.
    root.matrix.copy(room.matrixWorld);
    if (home) root.matrix.premultiply(home.matrixWorld.clone().invert());
    root.matrixWorldNeedsUpdate = true;
  }

  function restoreWalls() {
    // These walls were forced visible, so one that is hidden by now was hidden by someone else and
    // stays so.
    for (const { wall, visible } of forcedWalls) if (wall.parent && wall.visible) wall.visible = visible;
    forcedWalls = [];
  }

  // Names what the surroundings were built for. The mesh's local matrix is included, but not the
  // room's, so moving the room costs no rebuild. Of several materials only the first counts.
  const keyOf = ({ mesh }: ContextFloor) => {
    const material = ([] as THREE.Material[]).concat(mesh.material)[0] as
      | THREE.MeshStandardMaterial
      | undefined;
    mesh.updateMatrix();
    return [mesh.id, mesh.geometry.id, material?.id, material?.color?.getHex(), ...mesh.matrix.elements].join(
      '|',
    );
  };

  /** Brings the surroundings up to date; false when there is no room to surround. */
  function ensure(): boolean {
    if (disposed) return false;
    root.visible = isSceneObject(instance.root);
    if (!isSceneObject(instance.root)) return false;
    if (instance.root !== room) {
      restoreWalls();
      room = instance.root;
      floor = null;
      floorKey = '';
    }
    if (floor?.mesh.parent !== room) floor = findContextFloor(room);
    if (!floor) return false;
    const key = keyOf(floor);
    if (key !== floorKey) {
      // Searches again, because a changed floor may have another top and other bounds than the
      // ones held here.
      floor = findContextFloor(room);
      if (!floor) return false;
      floorKey = keyOf(floor);
      release();
      room.updateWorldMatrix(true, true);
      built = buildSurroundings(root, room, floor, earth);
      Object.assign(root.userData, {
        floorLocalY: floor.top,
        terrainLocalY: built.ground,
        foundationDepth: built.foundationHeight,
        sourceLandscapeDepth: built.landscapeDepth,
      });
    }
    follow();
    return true;
  }

  // Measured at the middle of the floor, which matters once a room is tilted. In a room raised by
  // 1, a local height of 0 gives 1.
  function worldHeight(localY: number): number {
    const { x, z } = floor!.bounds.getCenter(new THREE.Vector3());
    return new THREE.Vector3(x, localY, z).applyMatrix4(room.matrixWorld).y;
  }

  // Cloned first, since applyMatrix4 changes a box in place.
  const worldBounds = () => built!.bounds.clone().applyMatrix4(room.matrixWorld);

  function inside(): RoomViewPreset {
    const { bounds, top } = floor!;
    const size = bounds.getSize(new THREE.Vector3());
    const { x, z } = bounds.getCenter(new THREE.Vector3());
    const place = (...at: [number, number, number]) =>
      new THREE.Vector3(...at).applyMatrix4(room.matrixWorld);
    return {
      position: place(x + 0.1 * size.x, top + 1.58, bounds.max.z - 0.18 * size.z),
      target: place(x, top + 1.32, z - 0.2 * size.z),
      bounds: worldBounds(),
    };
  }

  function outside({ fov = 44, aspect = 1 }: { fov?: number; aspect?: number }): RoomViewPreset {
    const bounds = worldBounds();
    // Half the vertical angle in radians: 44° gives 22°, about 0.384.
    const tall = (fov * Math.PI) / 360;
    const wide = Math.atan(Math.tan(tall) * aspect);
    const reach = bounds.getSize(new THREE.Vector3()).length() / 2;
    // Backs off until a sphere around the bounds fits the narrower half angle, plus 13 %. With a
    // reach of 5 and 22° that is 5 / 0.375 · 1.13, about 15.1; a portrait picture has the smaller
    // angle across and needs more.
    const distance = (reach / Math.sin(Math.min(tall, wide))) * 1.13;
    const target = bounds.getCenter(new THREE.Vector3());
    const direction = new THREE.Vector3(0.85, 0.62, built!.open ? 1.22 : -1.22).normalize();
    return { position: target.clone().addScaledVector(direction, distance), target, bounds };
  }

  ensure();
  // Without a floor ensure stops before follow, so the root still has to be attached here.
  if (!root.parent) (room.parent ?? parent)?.add(root);

  return {
    root,
    update(_camera, options = {}) {
      if (!ensure()) return undefined;
      forcedWalls = [];
      view = options.view === 'interior' || options.view === 'exterior' ? options.view : 'auto';
      if (view === 'exterior' && folds)
        for (const wall of room.children.filter((child) => child.type === 'Group').slice(0, WALLS)) {
          // The former state has to be noted before the next line overwrites it.
          forcedWalls.push({ wall, visible: wall.visible });
          wall.visible = true;
        }
      return {
        view,
        floorY: floor!.top,
        terrainY: built!.ground,
        floorWorldY: worldHeight(floor!.top),
        terrainWorldY: worldHeight(built!.ground),
      };
    },
    viewPreset(wanted, camera = {}) {
      if ((wanted !== 'interior' && wanted !== 'exterior') || !ensure()) return null;
      return wanted === 'interior' ? inside() : outside(camera);
    },
    get bounds() {
      return ensure() ? worldBounds() : new THREE.Box3();
    },
    get floorWorldY() {
      return ensure() ? worldHeight(floor!.top) : null;
    },
    get terrainWorldY() {
      return ensure() ? worldHeight(built!.ground) : null;
    },
    dispose() {
      if (disposed) return;
      restoreWalls();
      release();
      root.parent?.remove(root);
      floor = null;
      // From here on ensure answers false, so update returns undefined, the heights are null and
      // the bounds empty.
      disposed = true;
    },
  };
}
