import * as THREE from 'three';
import { ROOM_LAYER } from '../natural-context';
import type { TimeOfDay } from './configuration';

const LIGHT = {
  day: { sky: ['#c7deed', '#716045', 0.7], sun: ['#ffe7c4', 1.15] },
  night: { sky: ['#7187b1', '#28211b', 0.16], sun: ['#a9bbdf', 0.26] },
} as const;

/** Lamps of the room reach what is on its layer only. */
function addLight(root: THREE.Object3D, light: THREE.Light, ...at: [x: number, y: number, z: number]): void {
  // The sun is as far away from a small room.
  light.position.set(...at).divideScalar(root.scale.x);
  light.layers.set(ROOM_LAYER);
  root.add(light);
}

export function lightRoom(root: THREE.Object3D, time: TimeOfDay): void {
  const { sky, sun } = LIGHT[time];
  addLight(root, new THREE.HemisphereLight(...sky), 0, 1, 0);
  const light = new THREE.DirectionalLight(...sun);
  light.castShadow = true;
  light.shadow.mapSize.set(1024, 1024);
  // Bias is a share of this depth: over a longer one, shadows would begin well away from the feet that throw them.
  Object.assign(light.shadow.camera, { left: -11, right: 11, top: 11, bottom: -11, near: 1, far: 32 });
  light.shadow.bias = -0.001;
  // Else a floor under a slanting sun throws shadows on itself.
  light.shadow.normalBias = 0.05;
  light.shadow.camera.layers.set(ROOM_LAYER);
  addLight(root, light, -5, 10, -8);
}

export function lightPiece(root: THREE.Object3D): void {
  addLight(root, new THREE.HemisphereLight('#e9eff4', '#64553d', 0.7), 0, 1, 0);
  addLight(root, new THREE.DirectionalLight('#ffe5c3', 1.2), 4, 6, 5);
}

/**
 * The room's sun sees the room's layer only, where the table is not. Invisible copies of its meshes throw its shadow,
 * always at full size, however far the page's own table has grown since it appeared.
 */
export function addTableShadow(root: THREE.Object3D, table: THREE.Object3D): void {
  const unseen = new THREE.MeshBasicMaterial({ colorWrite: false, depthWrite: false });
  table.updateWorldMatrix(true, true);
  root.updateWorldMatrix(true, false);
  const isOwn = root.scale.x === 1;
  const size = isOwn ? 1 / (table.scale.x || 1) : 1;
  const toRoom = root.matrixWorld
    .clone()
    .invert()
    .multiply(new THREE.Matrix4().makeScale(size, size, size));
  table.traverseVisible((part) => {
    const { geometry, castShadow, matrixWorld } = part as THREE.Mesh;
    if (!geometry || !castShadow) return;
    const shadow = new THREE.Mesh(geometry, unseen);
    shadow.name = 'Ombre de la table';
    shadow.userData.sharedGeometry = true;
    shadow.castShadow = true;
    shadow.matrixAutoUpdate = false;
    shadow.matrix.multiplyMatrices(toRoom, matrixWorld);
    root.add(shadow);
  });
}
