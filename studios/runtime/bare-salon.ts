import * as THREE from 'three';
import { backdrop, EVENING } from '../../objects/kit/light';
import { hangBackdrop } from './composer/backdrop';

let rings: THREE.Texture | undefined;

/**
 * A salon that is no more than a table stands before the rings of light that lie behind a furnished one; the page's own
 * floor and mist would swallow it. What this returns puts them back.
 */
export function clearAround(
  scene: THREE.Scene,
  camera: THREE.PerspectiveCamera,
  floor: THREE.Object3D | undefined,
): () => void {
  const { background, fog } = scene;
  const isFloorShown = floor?.visible;
  rings ??= backdrop(THREE, EVENING);
  hangBackdrop(rings, camera);
  scene.background = rings;
  scene.fog = null;
  if (floor) floor.visible = false;
  return () => {
    Object.assign(scene, { background, fog });
    if (floor) floor.visible = Boolean(isFloorShown);
  };
}
