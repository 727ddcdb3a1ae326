import type { Box3, Group, Light, Material, Mesh, Object3D, Plane } from 'three';
import type { CollectionObject } from '../../../objects/contract';
import type { LibraryItem, ModelSettings } from '../../../shared/object-registry';
import type {
  ComposedFloor,
  ComposedState,
  InspectedObject,
  PreparedLibrary,
  StudioConfiguration,
} from '../../../shared/protocol/studio';
import type { CrowdPart } from '../crowd';
import type { DecorEntry, NaturalView } from '../offers';
import type { RoomContext } from '../room-context';
import type { createStillShadows } from '../still-shadows';

/** The floor of the table pages. Everything composed stands on it. */
export const FLOOR_Y = -1.709;

/** Every composed playing surface comes to lie this high above the floor. */
export const TABLE_HEIGHT = 0.72;

/** The page's own tables, and all that is made for them, are larger: this is what one of their metres becomes. */
export const COMPOSED_SIZE = TABLE_HEIGHT / (0.08 - FLOOR_Y);

/** A seat model, measured in its own frame; its front is +z. */
export interface SeatShape {
  scale: number;
  box: Box3;
  ground: number;
}

/** One seat model. It is brought to life but never shown; copies of it stand around the table. */
export interface SeatPrototype extends SeatShape {
  object: CollectionObject;
  entry: LibraryItem;
  /** Everything below its root, in the order in which the copies hold it too. */
  nodes: Object3D[];
  /** How each node stood when the copies last followed it. */
  last: number[][];
  clones: Object3D[][];
}

export interface PlacedDecor extends DecorEntry {
  object: CollectionObject;
  item: LibraryItem;
  /** Of the furnished room: the piece vanishes with it. */
  wall?: Object3D | undefined;
}

export interface FloorInfo extends ComposedFloor {
  contains(point: { x: number; z: number }): boolean;
  /** Nothing of the room stands inside this world box. */
  clear(box: Box3): boolean;
}

type Paint = Mesh['material'];

/** What is cut off above the table while a game is drawn. */
export interface GameCutaway {
  plane: Plane;
  meshes: { mesh: Mesh; whole: Paint; cut: Paint }[];
  copies: Material[];
  active: boolean;
  clipping: boolean;
}

/** What decides whether a salon has to be built anew. */
export interface StageKey {
  /** The models in use; an object shown alone is the only one. */
  selected: string[];
  inspect: InspectedObject | null;
  settings: Record<string, ModelSettings>;
  /** Seats to fill, and the seats of the saved salon: these decide where table and room stand. */
  count: number;
  anchorCount: number;
  mode: StudioConfiguration['mode'];
  /** The page's own table, when everything is laid out around that. */
  theme: StudioConfiguration['theme'] | undefined;
  seatStyles: unknown;
  /** Chairs and walls of the furnished room: the composition makes room for the ones and hangs things on the others. */
  older: unknown[];
  versions: unknown[];
}

/** One composed salon, or one object shown alone. */
export interface Stage {
  key: StageKey;
  library: PreparedLibrary;
  models: Map<string, LibraryItem>;
  allowedIds: string[];
  mode: ComposedState['mode'];
  universe: boolean;
  reduceMotion: boolean;
  group: Group;
  /** In the order in which they were made; of two sconces only the last is an instance. */
  objects: CollectionObject[];
  instances: Map<string, CollectionObject>;

  /** The composed table, or the page's own. */
  table?: Object3D | undefined;
  tableObject?: CollectionObject;
  tableEntry?: LibraryItem;
  roomObject?: CollectionObject;
  roomEntry?: LibraryItem;
  inspectionObject?: CollectionObject;
  inspectionEntry?: LibraryItem;
  seatPrototypes: Map<string, SeatPrototype>;
  seatIds: (string | undefined)[];
  seats: Object3D[];
  /** What draws them. */
  crowd: CrowdPart[];
  decorEntries: PlacedDecor[];

  /** Under a salon without a room. */
  floor?: Mesh | undefined;
  floorInfo?: FloorInfo | undefined;
  /** The part of the room that the camera keeps in view. */
  roomFocus?: Box3 | undefined;
  gameRadius: { x: number; z: number };
  /** What table and seats take up, whoever plays: everything else keeps out of it. */
  gameSpace: Box3;

  hostLights: Light[];
  /** What the page's own nodes were like before the composition hid them. */
  visibility: Map<Object3D, boolean>;
  /** Those of them that gave back what they had on the graphics card. */
  resting: WeakSet<Object3D>;
  /** The object whose settings decide on background, exposure and lens. */
  rendererOwner?: string | undefined;
  naturalRoot?: Object3D | undefined;
  roomContext?: RoomContext;
  roomView: NaturalView;
  gameCutaway?: GameCutaway;
  keepShadows: ReturnType<typeof createStillShadows>;
}

/** Settings of a model on this stage. */
export const settingsOf = (stage: Stage, id: string | undefined): ModelSettings =>
  (id !== undefined && stage.key.settings[id]) || {};
