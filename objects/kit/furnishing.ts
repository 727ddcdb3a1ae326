import type { DirectionalLight, Mesh, Object3D, Texture, WebGLRenderTarget } from 'three';
import type { ModelSettings } from '../../shared/object-registry';
import type {
  CollectionObject,
  CommandResult,
  FrameView,
  ObjectOptions,
  TableInRoom,
  Three,
} from '../contract';
import { backdrop, EVENING, EVENING_EXPOSURE, moodOf, reflections, studioLights } from './light';
import type { Views } from './model';
import { cloth } from './surfaces';
import { type Fused, fuse, weld } from './weld';
import { around, createWorkshop, type Point, type Workshop } from './workshop';

export interface Frame {
  elapsed: number;
  step: number;
  eye?: { x: number; y: number; z: number };
  /** Only in a composed salon. */
  table?: TableInRoom;
  game: boolean;
  config: ModelSettings;
}

/** What a recipe makes: named parts, and how they behave. */
export interface Piece {
  parts: Object3D[];
  playSurfaceY?: number;
  /** In a salon, where lamps hang over the cards. */
  underLamps?: (game: boolean) => void;
  seatSurfaceY?: number;
  /** Where wall pieces hang from; 0 for all that stands on the floor. */
  hungAt?: number;
  /** How far each part moves when the object is taken apart. */
  apart?: [part: Object3D, by: Point][];
  /** Hidden when the player puts the accessories away. */
  extras?: Object3D[];
  /** In a salon its parts are drawn as one, as long as nobody takes it apart. */
  fused?: boolean;
  /** Radius of the stand on which it is shown alone; none for rooms and hanging pieces. */
  stand?: number;
  /** How far the studio's lights have to reach when there is no stand. */
  reach?: number;
  /** Rooms light themselves, and whatever stands in them. */
  ownLights?: boolean;
  tick?: (frame: Frame) => void;
}

export interface Furnishing {
  defaults: ModelSettings;
  /** The settings that need new meshes; all others are shown by moving, hiding or lighting what is there. */
  rebuildOn: string[];
  /** The setting that names the mood of the light. */
  moodKey: string;
  /** The settings that take the object apart and that show its accessories. */
  apartKey?: string;
  extrasKey?: string;
  seed: number;
  /** An authored collection keeps its stand out of the camera's way. */
  authored?: boolean;
  /** Of the models of the same collection, those that one leafs through; all when it isn't said. */
  isNeighbour?: (id: string) => boolean;
  views(config: ModelSettings): Views;
  /** `alone`: shown on its stand, where larger accessories have room. */
  build(shop: Workshop, config: ModelSettings, alone: boolean): Piece;
  /** Commands beyond those that flip one setting: the settings they change. */
  commands?: Record<string, (config: ModelSettings) => ModelSettings>;
}

/** The settings that a command flips. */
const TOGGLES: Record<string, string[]> = {
  toggleExploded: ['explodedView', 'exploded'],
  toggleCutaway: ['smartCutaway'],
  toggleAccessories: ['showTableDecor', 'showCushionAndOttoman'],
  toggleLamps: ['lampsEnabled'],
  toggleAutoRotate: ['autoOrbit', 'autoRotate'],
  toggleBox: ['boxOpen'],
  flipCard: ['cardFlipped'],
  toggleFan: ['fanned'],
  flipAll: ['deckAllFlipped'],
  toggleFoil: ['foilEnabled'],
  toggleSound: ['soundEnabled'],
};

const HOST_ACTIONS = new Set([
  ...['rotateLeft', 'rotateRight', 'tiltUp', 'tiltDown', 'zoomIn', 'zoomOut', 'resetCamera', 'inspectPart'],
]);

/** The model that comes before or after, among those that the player may use. */
export function neighbour(
  id: string,
  action: string,
  { allowedModelIds }: ObjectOptions,
  isNeighbour: (id: string) => boolean = () => true,
): CommandResult | undefined {
  const step = { previousModel: -1, nextModel: 1 }[action];
  if (!step) return;
  const collection = id.slice(0, -3);
  const ids = (allowedModelIds ?? [])
    .filter((other) => other.slice(0, -3) === collection && isNeighbour(other))
    .sort();
  if (!ids.length) return;
  const at = ids.indexOf(id);
  const next = at < 0 ? ids[0]! : ids[(at + step + ids.length) % ids.length]!;
  return { hostAction: 'selectModel', id: next };
}

export function createFurnishing(
  THREE: Three,
  options: ObjectOptions,
  furnishing: Furnishing,
): CollectionObject {
  const { defaults, rebuildOn, moodKey, apartKey = '', extrasKey = '', authored } = furnishing;
  const alone = options.presentation === 'studio';
  const root = new THREE.Group();
  root.name = options.id;
  if (authored) root.userData.kvAuthoredCollection = true;
  options.scene?.add(root);

  let config: ModelSettings = { ...defaults, ...options.config };
  let shop = createWorkshop(THREE, furnishing.seed);
  let piece: Piece;
  let home: Map<Object3D, Point>;
  let fused: Fused | undefined;
  let opening = config[apartKey] === true ? 1 : 0;
  // Made on first use: in a salon, only one object's settings drive the picture.
  let scenery: { mood: unknown; background: Texture; environment: Texture | null } | undefined;

  function clear() {
    releaseShadows(root);
    root.clear();
    shop.dispose();
  }

  function build() {
    clear();
    shop = createWorkshop(THREE, furnishing.seed);
    piece = furnishing.build(shop, config, alone);
    if (!alone) piece.underLamps?.(options.mode === 'game');
    for (const part of piece.parts) weld(shop, part);
    for (const extra of piece.extras ?? []) extra.visible = config[extrasKey] !== false;
    fused = piece.fused && !alone ? fuse(shop, piece.parts) : undefined;
    home = new Map((piece.apart ?? []).map(([part]) => [part, part.position.toArray() as Point]));
    if (alone && piece.stand) root.add(...stand(shop, piece.stand));
    root.add(...piece.parts);
    light();
    show();
  }

  function light() {
    if (!alone || piece.ownLights) return;
    const before = root.getObjectByName('Éclairage');
    if (before) {
      releaseShadows(before);
      root.remove(before);
    }
    root.add(studioLights(THREE, Math.max(0.6, piece.stand ?? piece.reach ?? 1), moodOf(config[moodKey])));
  }

  function show() {
    for (const extra of piece.extras ?? []) extra.visible = config[extrasKey] !== false;
    for (const [part, by] of piece.apart ?? []) {
      const [x, y, z] = home.get(part)!;
      part.position.set(x + by[0] * opening, y + by[1] * opening, z + by[2] * opening);
    }
    for (const mesh of fused?.whole ?? []) mesh.visible = opening === 0;
    for (const mesh of fused?.loose ?? []) mesh.visible = opening !== 0;
  }

  function configure(next: ModelSettings) {
    const before = config;
    config = { ...config, ...next };
    const reshaping = fused ? [...rebuildOn, extrasKey] : rebuildOn;
    if (reshaping.some((key) => config[key] !== before[key])) return build();
    if (config[moodKey] !== before[moodKey]) light();
    show();
  }

  function currentScenery() {
    if (!scenery || scenery.mood !== config[moodKey]) {
      disposeScenery();
      const mood = isEvening() ? EVENING : moodOf(config[moodKey]);
      scenery = {
        mood: config[moodKey],
        background: backdrop(THREE, mood),
        environment: options.renderer ? reflections(THREE, options.renderer, mood) : null,
      };
    }
    return scenery;
  }

  /**
   * In a composed salon every object answers for the same evening, unless the player chose another mood: whichever was
   * changed last decides on the picture.
   */
  const isEvening = () => Boolean(options.mode) && !alone && moodOf(config[moodKey]) === moodOf('signature');

  function disposeScenery() {
    scenery?.background.dispose();
    scenery = undefined;
  }

  build();
  return {
    root,
    get config() {
      return config;
    },
    get framing() {
      const presets = furnishing.views(config);
      return { default: Object.values(presets)[0]!, presets, fov: Number(config.fov ?? 40) };
    },
    get renderSettings() {
      const { background, environment } = currentScenery();
      const evening = isEvening();
      const usual = Number(defaults.exposure ?? 1.12);
      const exposure = Number(config.exposure ?? usual);
      return {
        background: evening && options.mode === 'game' ? null : background,
        environment,
        exposure: evening ? (exposure / usual) * EVENING_EXPOSURE : exposure,
        fov: Number(config.fov ?? 40),
      };
    },
    get anchors() {
      const { playSurfaceY, seatSurfaceY, hungAt = 0 } = piece;
      return {
        // Shown alone, an object stands on a base that its host then leaves out of the frame.
        ...(!alone && { groundY: hungAt }),
        ...(playSurfaceY !== undefined && { playSurfaceY }),
        ...(seatSurfaceY !== undefined && { seatSurfaceY }),
      };
    },
    get inspectables() {
      return piece.parts.filter((part) => part.userData.name);
    },
    configure,
    update(elapsed: number, step: number, view?: FrameView) {
      const wanted = config[apartKey] === true ? 1 : 0;
      if (opening !== wanted) {
        opening += (wanted - opening) * (1 - Math.exp(-7 * step));
        if (Math.abs(wanted - opening) < 0.002) opening = wanted;
        show();
      }
      const eye = view && ('position' in view ? view.position : view.camera?.position);
      const table = view && 'table' in view ? view.table : undefined;
      const game = options.mode === 'game';
      piece.tick?.({ elapsed, step, config, game, ...(eye && { eye }), ...(table && { table }) });
    },
    command(action: string) {
      const keys = TOGGLES[action]?.filter((key) => key in config);
      if (keys?.length) {
        configure(Object.fromEntries(keys.map((key) => [key, !config[key]])));
        return { config };
      }
      const change = furnishing.commands?.[action];
      if (change) {
        configure(change(config));
        return { config, hostAction: 'frameGallery' };
      }
      return HOST_ACTIONS.has(action)
        ? { hostAction: action }
        : neighbour(options.id, action, options, furnishing.isNeighbour);
    },
    dispose() {
      root.parent?.remove(root);
      clear();
      disposeScenery();
    },
  };
}

const releaseShadows = (node: Object3D) =>
  node.traverse((light) => {
    if ('shadow' in light) ((light as DirectionalLight).shadow?.map as WebGLRenderTarget | null)?.dispose();
  });

/** A low round stage with a sewn edge. Plain meshes, first in the root: hosts know the stand by that. */
function stand(shop: Workshop, radius: number): Mesh[] {
  const { mesh, paint, pole, ring } = shop;
  const top = mesh(
    pole(radius * 1.02, 0.06, radius, 72),
    paint(0x8c3219, { rough: 0.95, surface: cloth }),
    [0, -0.06, 0],
  );
  const brass = paint(0xf7b733, { rough: 0.35, metal: 0.7 });
  const edge = mesh(ring(radius * 1.01, 0.008), brass, [0, -0.012, 0], [Math.PI / 2, 0, 0]);
  const seam = around(
    25,
    (angle): Point => [Math.sin(angle) * radius * 0.92, 0.002, Math.cos(angle) * radius * 0.92],
  );
  const stitch = shop.stitches(
    [...seam, seam[0]!],
    paint(0xfff6e3, { rough: 0.9 }),
    [0, 1, 0],
    radius * 0.06,
  );
  const base = [top, edge, stitch];
  for (const piece of base) piece.userData.kvEnvironment = true;
  return base;
}
