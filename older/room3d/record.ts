import type {
  AnimationClip,
  BoxHelper,
  DirectionalLight,
  Group,
  HemisphereLight,
  Mesh,
  MeshStandardMaterial,
  Object3D,
  OrthographicCamera,
  PerspectiveCamera,
  PointLight,
  Scene,
  Texture,
  Vector3,
  WebGLRenderer,
} from 'three';
import type { OrbitControls } from 'three/addons/controls/OrbitControls.js';
import type { GameView } from '../../shared/game/types';
import type { DeviceStatus, QualityDecision, RenderBudget } from './quality';

/** What the room shows: the player's own salon, a friend's, or the table of a game from above. */
export type RoomMode = 'salon' | 'visit' | 'game';

/** One scripted animation; it alone moves what it moves. */
export interface RoomAction {
  update(time: number): void;
  /** Ends it at once and puts everything back. */
  cancel(): void;
}

/** A seat as it is drawn, with whoever sits on it. */
export interface RoomSeat {
  /** The seated player. */
  id?: string;
  /** `seat-` and the number of the seat. */
  key: string;
  at: Vector3;
  rotation: number;
  scale: number;
  group?: Group;
  /** The head of a figure built here; a loaded figure holds its own still. */
  head?: Mesh;
  /** The height at which that head rests. */
  base?: number;
}

/** One loaded model. Everything placed in the room shares its geometries, materials and textures. */
export interface ReferenceModelEntry {
  id: string;
  /** The picture it was made from. */
  reference?: string;
  /** The address it came from. */
  cacheKey: string;
  scene: Object3D;
  animations: AnimationClip[];
}

export type ReferenceLibrary = Map<string, ReferenceModelEntry>;

/** The architecture around the table. */
export interface EnvironmentBuild {
  /** Named after the background; its `userData` holds the colours `sky` and `light`. */
  root: Group;
  /** What may be hidden: `userData` holds either `wallDirection`, a `Vector3`, or `ceiling`. */
  walls: Group[];
  dispose(): void;
}

/** The materials that the whole room shares. */
export interface RoomMaterials {
  walnut: MeshStandardMaterial;
  brass: MeshStandardMaterial;
  /** Takes the accent of the table on show. */
  tableBrass: MeshStandardMaterial;
  /** Takes the felt colour of the salon. */
  felt: MeshStandardMaterial;
}

/** The piece that the pointer moves. */
export interface RoomDrag {
  piece: Object3D;
  /** From the point where it was taken to its position. */
  offset: Vector3;
  pointer: number;
}

/**
 * The room and everything in it. It is made when a page first shows the room, lives as long as the page, and goes from
 * hand to hand: whoever builds, moves or draws something is given this record.
 */
export interface Room {
  /** The element that shows the canvas, while there is one. */
  host?: HTMLElement;
  mode: RoomMode;
  /** The mode for which the camera was last put in its place. */
  cameraMode?: RoomMode;
  game?: GameView;
  /** A game on a narrow window: the long side of the table runs up the screen. */
  isPortrait: boolean;
  /** Everything that the first picture needs has been loaded. */
  isReady: boolean;

  renderer: WebGLRenderer;
  scene: Scene;
  /** Steered by the controls, for the salons. */
  camera: PerspectiveCamera;
  controls: OrbitControls;
  /** Looks straight down, for games. */
  overhead: OrthographicCamera;
  fill: HemisphereLight;
  sun: DirectionalLight;
  lamp: PointLight;

  architecture: Group;
  /** Table, chairs, props, mascot, deck and companion. */
  furniture: Group;
  /** Those who sit at the table. */
  actors: Group;

  /** Says what the furniture was built from; empty for another build whatever has changed. */
  signature: string;
  /** Where the table stands, at the height of the floor. */
  tablePosition: Vector3;
  tableScale: Vector3;
  seats: RoomSeat[];
  /** Pieces that the player can take; each names itself in `userData.sceneKey`. */
  pickable: Object3D[];
  environment?: EnvironmentBuild;

  materials: RoomMaterials;
  /** Further materials, by name. */
  namedMaterials: Map<string, MeshStandardMaterial>;
  /** By path. */
  textures: Map<string, Texture>;
  /** Simple furniture for what the library lacks, by name. */
  templates: Map<string, Object3D>;
  library: ReferenceLibrary;
  /** The models of the salon on show; the library forgets the others. */
  wantedModels: string[];

  outline?: BoxHelper;
  drag?: RoomDrag;
  action?: RoomAction;
  /** Between the centres of the two piles of a game, in metres. */
  pileDistance: number;

  /** The animation frame that has been asked for, else 0, and the time of the last one that was drawn. */
  frame: number;
  lastDrawn: number;
  budget: RenderBudget;
  device: DeviceStatus;
  /** When the device was last asked about itself. */
  deviceAsked: number;
  quality: QualityDecision;

  /** Asks for one frame. Nothing is drawn unless somebody asks. */
  requestDraw(): void;
  /** Fits cameras and canvas to the page. */
  resize(): void;
  /** Brings the furniture up to date. */
  rebuild(): void;
}
