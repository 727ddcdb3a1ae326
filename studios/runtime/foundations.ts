import * as THREE from 'three';
import { type FloorSlab, findFloorSlab, geometryBox, isBackdrop, isMesh } from './camera-navigation';

/** The slab that a room stands on, in the room's own frame. */
export interface ContextFloor extends FloorSlab {
  /** The box of its upper outline: a round slab may be narrower at the top. */
  topBounds: THREE.Box3;
  top: number;
  bottom: number;
}

/** What was built under and around a room. */
export interface Surroundings {
  /** In the room's frame: the floor from the ground to the top of the architecture, stairs included. */
  bounds: THREE.Box3;
  ground: number;
  /** Nothing stands in the way at the front. */
  open: boolean;
  /** How far the room's own landscape reaches below its floor. */
  landscapeDepth: number;
  foundationHeight: number;
}

/** Nothing of the surroundings counts as part of the room or of an object. */
export const SURROUNDING_MARKS = {
  kvRoomContext: true,
  kvEnvironment: true,
  kvBackdrop: true,
  kvBackground: true,
};

/** A sphere around everything, painted with the far distance. */
export const isPanorama = ({ geometry }: THREE.Mesh): boolean =>
  geometry?.type === 'SphereGeometry' && (geometry as THREE.SphereGeometry).parameters.radius >= 30;

export function findContextFloor(room: THREE.Object3D): ContextFloor | null {
  const floor = findFloorSlab(room);
  if (!floor) return null;
  const { mesh, bounds } = floor;
  const { type } = mesh.geometry;
  const topBounds = bounds.clone();
  const { radiusTop, height } = (mesh.geometry as THREE.CylinderGeometry).parameters ?? {};
  if (type === 'CylinderGeometry' && radiusTop > 0) {
    topBounds.makeEmpty();
    for (let point = 0; point < 48; point++) {
      const angle = (point / 48) * 2 * Math.PI;
      const rim = new THREE.Vector3(Math.sin(angle) * radiusTop, height / 2, Math.cos(angle) * radiusTop);
      topBounds.expandByPoint(rim.applyMatrix4(mesh.matrix));
    }
  }
  return { ...floor, topBounds, top: bounds.max.y, bottom: bounds.min.y };
}

/** The boxes of a room's own parts, in its frame: hidden ones too, backgrounds not. */
function partBoxes(room: THREE.Object3D): THREE.Box3[] {
  const toRoom = room.matrixWorld.clone().invert();
  const boxes: THREE.Box3[] = [];
  const collect = (node: THREE.Object3D) => {
    if (node !== room && isBackdrop(node)) return;
    if (isMesh(node) && !isPanorama(node))
      boxes.push(geometryBox(node).clone().applyMatrix4(toRoom.clone().multiply(node.matrixWorld)));
    node.children.forEach(collect);
  };
  collect(room);
  return boxes;
}

/** Whether one can step out of the room at its front edge. */
function frontIsOpen(room: THREE.Object3D, { topBounds, top }: ContextFloor): boolean {
  const edge = topBounds.max.z;
  const from = new THREE.Vector3((topBounds.min.x + topBounds.max.x) / 2, top + 0.28, edge + 1.2);
  const direction = new THREE.Vector3(0, 0, -1).transformDirection(room.matrixWorld);
  const ray = new THREE.Raycaster(from.applyMatrix4(room.matrixWorld), direction);
  ray.layers.enableAll();
  return !ray.intersectObject(room, true).some(({ point }) => {
    const { z } = room.worldToLocal(point.clone());
    return z > edge - 0.2 && z < edge + 0.3;
  });
}

const STEP = { height: 0.18, tread: 0.28 };

/** Stairs from the floor's edge down to the ground, running outwards along +z. */
function stairs(top: number, ground: number, width: number, count: number): THREE.BufferGeometry {
  const height = (top - ground) / count;
  const profile = new THREE.Shape();
  profile.moveTo(0, ground - 0.025);
  profile.lineTo(0, top);
  for (let step = 0; step < count; step++) {
    profile.lineTo((step + 1) * STEP.tread, top - step * height);
    profile.lineTo((step + 1) * STEP.tread, top - (step + 1) * height);
  }
  profile.lineTo(count * STEP.tread, ground - 0.025);
  profile.closePath();
  return new THREE.ExtrudeGeometry(profile, { depth: width, bevelEnabled: false })
    .translate(0, 0, -width / 2)
    .rotateY(-Math.PI / 2);
}

function stoneOf(floor: THREE.Mesh): THREE.Color {
  const [material] = ([] as THREE.Material[]).concat(floor.material) as THREE.MeshStandardMaterial[];
  const own = material?.color ?? new THREE.Color(0x8a8276);
  return own.clone().lerp(new THREE.Color(0x696960), 0.65).multiplyScalar(0.67);
}

/**
 * Puts a room that floats above nothing on solid ground: a foundation of stone with its plinth, stairs where the front
 * is open, and land as far as one can see. Everything goes into `root`, in the room's frame.
 */
export function buildSurroundings(
  root: THREE.Group,
  room: THREE.Object3D,
  floor: ContextFloor,
  earth: number,
): Surroundings {
  const { bounds, topBounds, top, bottom, shape } = floor;
  const size = bounds.getSize(new THREE.Vector3());
  const center = bounds.getCenter(new THREE.Vector3());
  const parts = partBoxes(room);
  const source = parts.reduce((all, box) => all.union(box), new THREE.Box3());
  // The land reaches a little into the room's own landscape, so that no gap of light stays between them.
  const lowest = Math.min(bottom - 0.035, source.min.y + 0.008);
  const ground = Number.isFinite(lowest) ? lowest : bottom - 0.1;

  const surface = (color: THREE.Color, roughness: number) =>
    new THREE.MeshStandardMaterial({ color, roughness, metalness: 0 });
  const stone = stoneOf(floor.mesh);
  const foundation = surface(stone, 0.94);
  const trim = surface(stone.clone().multiplyScalar(1.13), 0.87);
  const soil = surface(new THREE.Color(earth).convertSRGBToLinear(), 1);

  function add(name: string, geometry: THREE.BufferGeometry, material: THREE.Material, y: number) {
    const mesh = new THREE.Mesh(geometry, material);
    mesh.name = name;
    mesh.position.set(center.x, y, center.z);
    mesh.castShadow = true;
    mesh.receiveShadow = true;
    Object.assign(mesh.userData, SURROUNDING_MARKS);
    root.add(mesh);
    return mesh;
  }

  const round = shape === 'circle';
  const radius = (Math.min(size.x, size.z) / 2) * 0.985;
  const foundationTop = bottom + 0.008;
  const height = Math.max(0.02, foundationTop - (ground - 0.04));
  const middle = (foundationTop + ground - 0.04) / 2;
  if (round) {
    const wall = new THREE.CylinderGeometry(radius, radius + 0.035, height, 80);
    add('Fondation circulaire continue', wall, foundation, middle);
    const plinth = new THREE.CylinderGeometry(radius + 0.055, radius + 0.075, 0.075, 80);
    add('Plinthe de soubassement', plinth, trim, ground + 0.035);
  } else {
    const [width, depth] = [Math.max(0.1, size.x - 0.035), Math.max(0.1, size.z - 0.035)];
    add('Fondation en maçonnerie continue', new THREE.BoxGeometry(width, height, depth), foundation, middle);
    const plinth = new THREE.BoxGeometry(size.x + 0.08, 0.075, size.z + 0.08);
    add('Plinthe de soubassement', plinth, trim, ground + 0.035);
  }
  if (height > 0.7)
    for (let y = ground + 0.48; y < foundationTop - 0.12; y += 0.48)
      if (round) {
        const joint = new THREE.TorusGeometry(radius + 0.002, 0.006, 4, 80).rotateX(Math.PI / 2);
        add('Joint de pierre', joint, trim, y);
      } else add('Assise de pierre', new THREE.BoxGeometry(size.x - 0.026, 0.012, size.z - 0.026), trim, y);

  const open = frontIsOpen(room, floor);
  const rise = top - ground;
  let run = 0;
  if (open && rise > 0.08 && rise < 5) {
    // Not one step more because a height of exactly two steps was computed a hair too high.
    const count = Math.max(1, Math.ceil(rise / STEP.height - 1e-6));
    const width = Math.min(1.65, 0.22 * size.x);
    const outline = topBounds.getSize(new THREE.Vector3());
    const inset = round ? (outline.z / 2) * (1 - Math.sqrt(1 - (width / outline.x) ** 2)) + 0.02 : 0.025;
    const flight = add('Escalier posé au terrain', stairs(top, ground, width, count), foundation, 0);
    flight.position.z = topBounds.max.z - inset;
    run = count * STEP.tread;
  }

  const side = Math.max(2000, 100 * size.length(), 80 * source.getSize(new THREE.Vector3()).length());
  const land = new THREE.PlaneGeometry(side, side).rotateX(-Math.PI / 2);
  const terrain = add('Terrain extérieur continu', land, soil, ground);
  terrain.castShadow = false;
  terrain.userData.kvTerrain = true;

  const footprint = bounds.clone().expandByVector(new THREE.Vector3(0.3, Number.POSITIVE_INFINITY, 0.3));
  const architecture = parts.filter((box) => footprint.containsPoint(box.getCenter(new THREE.Vector3())));
  const highest = Math.max(top + 2.8, ...architecture.map((box) => box.max.y));

  return {
    bounds: new THREE.Box3(
      new THREE.Vector3(bounds.min.x, ground, bounds.min.z),
      new THREE.Vector3(bounds.max.x, highest, bounds.max.z + run),
    ),
    ground,
    open,
    landscapeDepth: Math.max(0.05, bottom - source.min.y),
    foundationHeight: height,
  };
}
