import * as THREE from 'three';
import { backdrop, EVENING } from '../../objects/kit/light';
import { signature as page } from '../page';
import { hangBackdrop } from './composer/backdrop';
import { eveningFloor, fitFloor } from './evening-floor';
import { solidBounds } from './visible-bounds';

/** What is left of the light from the sides once only the lamp above the table burns. */
const DUSK = 0.3;

/** Just under the shadow of the table. */
const FLOOR = -1.71;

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

let evening: THREE.Object3D | undefined;
let laidFor: THREE.Object3D | undefined;

/**
 * A game at a table with no room around it: one lamp over a round rug, the rest falls into the night. The page's own
 * polished floor comes back with what this returns; the shadow that the table throws there stays.
 */
export function layEvening(scene: THREE.Scene, floor: THREE.Object3D | undefined): () => void {
  const { background, fog } = scene;
  evening ??= eveningFloor();
  if (evening.parent !== scene) scene.add(evening);
  const polished = floor?.children.filter((part) => part.visible && part !== page.contactShadowMesh) ?? [];
  for (const part of polished) part.visible = false;
  const table = Object.values(page.tableModels).find(({ visible }) => visible);
  if (table && laidFor !== table) {
    fitFloor(evening, solidBounds(table));
    laidFor = table;
  }
  evening.position.y = FLOOR;
  evening.visible = true;
  scene.fog = null;
  const lamps = scene.children.filter(
    (child): child is THREE.DirectionalLight => 'isDirectionalLight' in child,
  );
  const strengths = lamps.map(({ intensity }) => intensity);
  for (const lamp of lamps) lamp.intensity *= DUSK;
  return () => {
    Object.assign(scene, { background, fog });
    lamps.forEach((lamp, index) => {
      lamp.intensity = strengths[index]!;
    });
    for (const part of polished) part.visible = true;
    evening!.visible = false;
  };
}
