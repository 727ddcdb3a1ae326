import * as THREE from 'three';
import { signature as page } from '../page';
import { eveningRings } from './composer/backdrop';
import { eveningFloor, fitFloor, rugAlone } from './evening-floor';
import { bridge } from './state';
import { solidBounds } from './visible-bounds';

/** What is left of the light from the sides once only the lamp above the table burns. */
const DUSK = 0.3;

/** Just under the shadow of the table. */
const FLOOR = -1.71;

/** How far the rug comes out from under what stands on it. */
const BORDER = { table: 1.05, composedTable: 0.45, seats: 0.25 };
/** The share of the rug that lies under the table when seats stand on it too. */
const AMONG_SEATS = 0.6;

const floors = new Map<string, THREE.Object3D>();
/** What a floor was last fitted for. */
const fitted = new WeakMap<THREE.Object3D, unknown>();

interface Furniture {
  /** Another value for whatever stands elsewhere. */
  key: unknown;
  bounds(): THREE.Box3;
  border: keyof typeof BORDER;
}

/** The floor of the evening for a game, else a rug alone; what this returns puts it away. */
function lay(scene: THREE.Scene, { key, bounds, border }: Furniture): () => void {
  const isGame = bridge.mode === 'game';
  const isSeated = border === 'seats';
  const kind = `${isGame} ${isSeated}`;
  const floor = floors.get(kind) ?? (isGame ? eveningFloor : rugAlone)(isSeated ? AMONG_SEATS : 1);
  floors.set(kind, floor);
  if (floor.parent !== scene) scene.add(floor);
  if (fitted.get(floor) !== key) fitFloor(floor, bounds(), BORDER[border]);
  fitted.set(floor, key);
  floor.position.y = FLOOR;
  floor.visible = true;
  return () => {
    floor.visible = false;
  };
}

/** Puts a floor under the page's table, if one is shown, and under the chairs around it. */
function layUnderTable(scene: THREE.Scene): (() => void) | undefined {
  const table =
    page.rootTableGroup?.visible !== false && Object.values(page.tableModels).find(({ visible }) => visible);
  if (!table) return undefined;
  const seats = page.kvNaturalRoomRoot?.children.filter(({ userData }) => userData.seat) ?? [];
  const bounds = () => seats.reduce((all, seat) => all.union(solidBounds(seat)), solidBounds(table));
  return lay(scene, { key: seats[0] ?? table, bounds, border: seats.length ? 'seats' : 'table' });
}

/** The same for prepared objects that stand in no room. Their plain floor is seen only where something stands on it. */
export function layUnderObjects(scene: THREE.Scene): (() => void) | undefined {
  const { kvLibraryFloor: plain, kvLibraryState: composed, kvLibrarySeats: seats } = page;
  if (!plain?.visible || !composed?.floor) return undefined;
  const { min, max } = composed.floor.gameBounds;
  const clear = lay(scene, {
    key: plain,
    bounds: () => new THREE.Box3(new THREE.Vector3(...min), new THREE.Vector3(...max)),
    border: seats?.length ? 'seats' : composed.table ? 'composedTable' : 'table',
  });
  const decor = page.kvLibraryDecor?.some(({ support }) => support === 'floor');
  const olderDecor = page.kvNaturalRoomRoot?.children.some(({ userData }) => !userData.seat);
  plain.visible = bridge.mode !== 'game' && Boolean(decor || olderDecor);
  return () => {
    clear();
    plain.visible = true;
  };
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
  scene.background = eveningRings(camera);
  scene.fog = null;
  if (floor) floor.visible = false;
  const clear = layUnderTable(scene);
  return () => {
    Object.assign(scene, { background, fog });
    clear?.();
    if (floor) floor.visible = Boolean(isFloorShown);
  };
}

/**
 * A game at a table with no room around it: one lamp over a round rug, the rest falls into the night. The page's own
 * polished floor comes back with what this returns; the shadow that the table throws there stays.
 */
export function layEvening(scene: THREE.Scene, floor: THREE.Object3D | undefined): () => void {
  const { background, fog } = scene;
  const polished = floor?.children.filter((part) => part.visible && part !== page.contactShadowMesh) ?? [];
  for (const part of polished) part.visible = false;
  const clear = layUnderTable(scene);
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
    clear?.();
  };
}
