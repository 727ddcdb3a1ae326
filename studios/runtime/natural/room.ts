/*
 * Builds the furnished room and serves it through the functions that offerNaturalRoom hangs on the
 * page. kvNaturalRoom turns settings into a configuration, waits for its resources and swaps the
 * room only when the configuration has changed. furnish builds shell, furniture, decorations and
 * lights under one root, and settle then adapts lamps and materials. The current room is shared
 * state: kvNaturalRoomView decides what the camera may see of it, and kvNaturalRoomFollow brings
 * matrices, repeated pieces and shadows up to date.
 */
import * as THREE from 'three';
import { page } from '../../page';
import { isMesh } from '../camera-navigation';
import { arrangeCrowd, type CrowdPart, gatherCopies, releaseCrowd } from '../crowd';
import { ROOM_LAYER } from '../natural-context';
import type { NaturalView } from '../offers';
import { materialsOf } from '../sparse-view';
import { createStillShadows } from '../still-shadows';
import { createAssets, type Resources } from './assets';
import { type RoomBuild, startBuild, type Wall } from './build-record';
import { rug } from './carpets';
import { seatTable } from './chairs';
import { configurationOf, isFurnished, MODELS, type NaturalRoomConfig } from './configuration';
import { curtains } from './curtains';
import { addDecoration } from './decorate';
import { showPiece } from './inspection';
import { addTableShadow, lightRoom } from './lights';
import { applyModelSettings, markModel } from './model-settings';
import { merged } from './primitives';
import { releaseRoom } from './release';
import { PAINTED_SKY } from './scenery';
import { architecture, exterior } from './shell';
import { SKY } from './sky';
import { trueColours } from './together';

/** The studio floor under the table. */
const FLOOR = -1.709;

interface Room {
  root: THREE.Group;
  walls: Wall[];
  architecture: THREE.Group | null;
  inspected: THREE.Group | null;
  crowd: CrowdPart[];
  /** Gives back what was made for this room alone. */
  release(): void;
}

function emptyRoom(config: NaturalRoomConfig): Room {
  const root = new THREE.Group();
  root.name = 'Intérieur naturel Korvane';
  root.position.y = FLOOR;
  root.scale.setScalar(config.size);
  root.userData.config = config;
  return { root, walls: [], architecture: null, inspected: null, crowd: [], release() {} };
}

/** Walls or an open terrace; without either, curtains hang by themselves. */
function addShell(build: RoomBuild, root: THREE.Group): THREE.Group | null {
  const { interior, exterior: outside, curtains: style } = build.config;
  if (interior === 'studio' && outside === 'none') {
    if (style !== 'none') curtains(build, root, style, build.material('#a28c68'));
    return null;
  }
  const group = new THREE.Group();
  root.add(group);
  if (interior === 'studio') {
    exterior(build, group);
    markModel(group, `exterior-${outside}`);
    return null;
  }
  group.userData.hasArchitecture = true;
  architecture(build, group, interior);
  return markModel(group, `interior-${interior}`);
}

/** Puts everything on the room's own layer and lets the sky of its hour shine in it. */
function settle(root: THREE.Group, environment: THREE.Texture | undefined): void {
  const size = root.scale.x;
  root.traverse((part) => {
    // Scaling the root moves a lamp but changes neither its strength nor its reach. At size 0.5
    // and decay 1.5 the strength is multiplied by about 0.35, so 2.1 becomes 0.74, and a reach of
    // 13 becomes 6.5. The values change in place, so this may run only once for a room.
    if (part instanceof THREE.PointLight) {
      // Nearer to everything, a lamp has to be weaker.
      part.intensity *= size ** part.decay;
      part.distance *= size;
    }
    if (!isMesh(part)) return;
    part.layers.set(ROOM_LAYER);
    for (const material of materialsOf(part)) {
      if (environment && 'envMapIntensity' in material)
        (material as THREE.MeshStandardMaterial).envMap = environment;
      if (!part.userData.sharedAsset) trueColours(material);
      material.fog = false;
      material.needsUpdate = true;
    }
  });
}

function furnish(config: NaturalRoomConfig, resources: Resources, table: THREE.Object3D | undefined): Room {
  const build = startBuild(config, resources);
  const room = emptyRoom(config);
  const { root } = room;
  // Shared with the build, so walls entered while the shell is made reach the room as well.
  room.walls = build.walls;
  root.userData.hasArchitecture = build.hasArchitecture;
  room.architecture = addShell(build, root);

  if (config.carpet !== 'none') {
    const carpet = new THREE.Group();
    rug(build, carpet, config.carpet);
    root.add(markModel(merged(carpet), `carpet-${config.carpet}`));
  }
  if (config.furniture !== 'none') seatTable(build, root, table);
  const isHoused = build.hasArchitecture || config.exterior !== 'none';
  if (isHoused && table) addTableShadow(root, table);
  for (const kind of config.decorations)
    addDecoration(build, root, kind, config.decorModels[kind] ?? MODELS[kind][0]);
  lightRoom(root, config.timeOfDay);

  if (config.inspect) {
    // Hiding comes before showPiece, so what that call adds under the root is not hidden with the
    // rest. The lights stay on for it.
    for (const part of root.children) if (!(part as THREE.Light).isLight) part.visible = false;
    room.inspected = showPiece(build, root, config.inspect);
    if (room.inspected) root.userData.inspect = true;
  }
  applyModelSettings(root, config.modelSettings);
  settle(root, resources.environments[config.timeOfDay]);
  // Gathered after settle, which therefore has not seen these parts: their layer is set by hand
  // below.
  room.crowd = build.equals.flatMap((equals) => gatherCopies(equals.map(nodesOf), root));
  for (const { part } of room.crowd) part.layers.set(ROOM_LAYER);
  room.release = () => {
    releaseCrowd(room.crowd);
    build.shop.dispose();
  };
  return room;
}

const nodesOf = (piece: THREE.Object3D): THREE.Object3D[] => {
  const nodes: THREE.Object3D[] = [];
  piece.traverse((node) => nodes.push(node));
  return nodes;
};

/** How near the camera may come to a wall before it vanishes. */
const CLEAR: Record<Wall['side'], (eye: THREE.Vector3) => boolean> = {
  // True keeps the wall. The eye is measured in the room's own units: at x -5 the wall of side -1
  // stays, at -6 it goes.
  [-1]: ({ x }) => x > -5.5,
  0: ({ z }) => z > -3,
  1: ({ x }) => x < 5.5,
  // A game is seen from above, and no rafter may lie across its cards.
  above: ({ y }) => y < 5.4,
};

/** Offers the furnished room on the page. A room is built as a whole and then takes the place of the last one. */
export function offerNaturalRoom(loadResources = createAssets()): void {
  let room: Room | undefined;
  let lastKey = '';
  let configurationGeneration = 0;
  let roomView: NaturalView = 'auto';
  const keepShadows = createStillShadows();

  // The next room is already complete when this runs, so a failure while building it leaves the
  // last one standing.
  function replaceRoom(next: Room, scene: THREE.Scene) {
    if (room) {
      room.release();
      releaseRoom(room.root);
    }
    room = next;
    scene.add(next.root);
    page.kvNaturalRoomRoot = next.root;
    page.kvInspectionObject = next.inspected;
  }

  page.kvNaturalRoom = async (scene, settings, table, camera, renderer) => {
    // Taken before the wait: if a second call comes while the first still loads, the counter
    // stands at 2, and the first resumes with 1 and leaves without touching the room.
    const generation = ++configurationGeneration;
    const config = configurationOf(settings);
    const key = JSON.stringify(config);
    const resources = isFurnished(config) ? await loadResources(renderer, config) : undefined;
    if (generation !== configurationGeneration) return;
    if (key !== lastKey) {
      replaceRoom(resources ? furnish(config, resources, table) : emptyRoom(config), scene);
      lastKey = key;
      if (resources) camera.layers.enable(ROOM_LAYER);
    }
    page.kvNaturalRoomView!(camera);
  };

  page.kvNaturalRoomView = (camera) => {
    if (!camera || !room) return;
    const eye = camera.getWorldPosition(new THREE.Vector3());
    if (room.architecture) {
      // Brings the eye into the room's units, so that the limits in CLEAR hold at any size: at
      // size 0.5 an eye 2 to the side counts as 4.
      room.architecture.updateWorldMatrix(true, false);
      room.architecture.worldToLocal(eye);
    }
    // From above, nobody sees the horizon.
    const isOnGround = roomView !== 'auto' && !page.kvLibraryActive;
    for (const name of [SKY, PAINTED_SKY]) {
      const sky = room.root.getObjectByName(name);
      // At most one of the two skies shows: SKY on the ground, PAINTED_SKY otherwise.
      if (sky) sky.visible = isOnGround === (name === SKY);
    }
    for (const { group, side, hung } of room.walls) {
      group.visible = !room.inspected && (roomView === 'exterior' || CLEAR[side](eye));
      // Hung things vanish with their wall; during an inspection they keep the visibility they
      // were given.
      if (!room.inspected) for (const piece of hung) piece.visible = group.visible;
    }
  };

  page.kvNaturalRoomFollow = () => {
    if (!room?.root.children.length) return;
    // Matrices come first, so that copies and shadows follow where the pieces stand now.
    room.root.updateWorldMatrix(true, true);
    arrangeCrowd(room.crowd);
    keepShadows(room.root);
  };

  page.kvNaturalRoomSetView = (view) => {
    // Takes effect at the next kvNaturalRoomView; unknown names fall back to auto.
    roomView = view === 'interior' || view === 'exterior' ? view : 'auto';
  };
  page.kvNaturalRoomCancel = () => {
    // A load still under way then finds a different number and drops its result.
    configurationGeneration++;
  };
  page.kvNaturalRoomArchitecture = () => room?.architecture ?? null;

  page.kvNaturalModelSettings = (id, values) => {
    let found = false;
    room?.root.traverse(({ userData }) => {
      found ||= userData.kvLegacyModelId === id;
    });
    if (!room || !found) return false;
    const config = room.root.userData.config as NaturalRoomConfig;
    // Copied, so the caller may go on changing its own object. Without the new key below, the next
    // kvNaturalRoom with these settings would build the room again.
    config.modelSettings[id] = { ...values };
    // The room stands as a configuration with these settings would build it.
    lastKey = JSON.stringify(config);
    applyModelSettings(room.root, config.modelSettings);
    return true;
  };
}
