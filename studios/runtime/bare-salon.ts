import * as THREE from 'three';
import { backdrop, EVENING } from '../../objects/kit/light';
import { signature as page } from '../page';
import { hangBackdrop } from './composer/backdrop';
import { eveningFloor, fitFloor, rugAlone } from './evening-floor';
import { solidBounds } from './visible-bounds';

/** What is left of the light from the sides once only the lamp above the table burns. */
const DUSK = 0.3;

/** Just under the shadow of the table. */
const FLOOR = -1.71;

let rings: THREE.Texture | undefined;
let rug: THREE.Object3D | undefined;
/** The table for which a floor was last fitted. */
const fitted = new WeakMap<THREE.Object3D, THREE.Object3D>();

/** Puts a floor under the page's table, if one is shown. */
function layUnderTable(scene: THREE.Scene, floor: THREE.Object3D): void {
  if (floor.parent !== scene) scene.add(floor);
  const table =
    page.rootTableGroup?.visible !== false && Object.values(page.tableModels).find(({ visible }) => visible);
  if (table && fitted.get(floor) !== table) {
    fitFloor(floor, solidBounds(table));
    fitted.set(floor, table);
  }
  floor.position.y = FLOOR;
  floor.visible = Boolean(table);
}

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
  rug ??= rugAlone();
  layUnderTable(scene, rug);
  return () => {
    Object.assign(scene, { background, fog });
    rug!.visible = false;
    if (floor) floor.visible = Boolean(isFloorShown);
  };
}

let evening: THREE.Object3D | undefined;

/**
 * A game at a table with no room around it: one lamp over a round rug, the rest falls into the night. The page's own
 * polished floor comes back with what this returns; the shadow that the table throws there stays.
 */
export function layEvening(scene: THREE.Scene, floor: THREE.Object3D | undefined): () => void {
  const { background, fog } = scene;
  evening ??= eveningFloor();
  const polished = floor?.children.filter((part) => part.visible && part !== page.contactShadowMesh) ?? [];
  for (const part of polished) part.visible = false;
  layUnderTable(scene, evening);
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
