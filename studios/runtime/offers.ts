import type * as THREE from 'three';
import type { OrbitControls } from 'three/examples/jsm/controls/OrbitControls';
import type { DecorLayout } from '../../shared/decor-placement';
import type { LibraryItem, ModelSettings } from '../../shared/object-registry';
import type {
  ComposedState,
  InspectedPiece,
  PlacedObject,
  PlacementStep,
  Rectangle,
  RoomView,
  SeatLayout,
  StudioConfiguration,
  StudioDecor,
  StudioReport,
  ThemeKey,
} from '../../shared/protocol/studio';

// What the rings of the runtime (frame and bridge, composer, the salon's editor, furnished room) offer each other on
// the page. Every ring fills in its own functions and may be missing altogether.

type Fields<Type> = Omit<Extract<StudioReport, { type: Type }>, 'type'>;

/** Tells the application something. */
export type Send = <Type extends StudioReport['type']>(type: Type, fields: Fields<Type>) => void;

/** The parts of the page as the composer and the salon's editor receive them with every configuration. */
export interface LibraryContext {
  THREE: typeof THREE;
  scene: THREE.Scene;
  camera: THREE.PerspectiveCamera;
  renderer: THREE.WebGLRenderer;
  controls: OrbitControls;
  tableModels: Partial<Record<ThemeKey, THREE.Group>>;
  currentTheme: ThemeKey | 'all';
  rootTableGroup: THREE.Group;
  emit: Send;
  stopCameraTransition(): void;
}

/** The part of the frame that the application leaves free. */
export interface FreeRectangle extends Rectangle {
  fullWidth: number;
  fullHeight: number;
}

export type NaturalView = RoomView | 'auto';

interface FrameOffers {
  /** The rectangle that the application last named; the game and the salon screen read it under their own names. */
  kvGameViewport?: Rectangle;
  kvLibraryViewport?: Rectangle;
  kvSeatRoster?: string[];
  kvGameSeatKey?: string;
  kvSeatLayout?: SeatLayout;
  /** The box of what can be seen of an object; empty when that is nothing. */
  kvVisibleGameBounds(object: THREE.Object3D): THREE.Box3;
}

export interface ComposerResult {
  /** A composition is shown. */
  active: boolean;
  /** It was built anew. */
  changed?: boolean;
  /** What the furnished room still adds to it. */
  naturalDecor?: StudioDecor;
  /** How large that is next to the composition. */
  naturalSize?: number;
  /** One object is shown alone. */
  inspect?: boolean;
  /** A newer configuration came in between. */
  cancelled?: boolean;
}

export interface DecorEntry {
  key: string;
  modelId: string;
  root: THREE.Object3D;
  label: string;
  support: PlacedObject['support'];
}

interface ComposerOffers {
  kvLibraryConfigure(context: LibraryContext, configuration: StudioConfiguration): Promise<ComposerResult>;
  kvLibrarySettings(id: string, values: ModelSettings): ModelSettings | undefined;
  kvLibraryCommand(key: string, payload: Record<string, unknown>): Record<string, unknown> | undefined;
  /** True when the composer has framed the camera. */
  kvLibraryCamera(view: string): boolean;
  /** Prepares the composed objects for one picture; what it returns puts the scene back. */
  kvLibraryBeforeRender(): (() => void) | undefined;
  kvLibraryNaturalReady(): void;
  kvLibraryNormalizeSettings(
    model: LibraryItem,
    values: ModelSettings,
    allowedIds?: readonly string[],
  ): ModelSettings;
  kvLibraryViewportFrame(): FreeRectangle | undefined;
  kvLibraryDispose(): void;

  kvLibraryActive: boolean;
  kvLibraryTable?: THREE.Object3D;
  /** What a composition without a room stands on. */
  kvLibraryFloor?: THREE.Object3D;
  kvLibrarySeats: THREE.Object3D[];
  kvLibraryDecor: DecorEntry[];
  /** Nothing when the table is not a composed one. */
  kvLibrarySurfacePoint?(): THREE.Vector3 | undefined;
  kvLibraryFloorContains?(point: THREE.Vector3): boolean;
  kvLibraryPlacementClear?(box: THREE.Box3): boolean;
  kvLibraryState?: ComposedState;
}

interface PlacementOffers {
  kvConfigurePlacement(context: LibraryContext, configuration: StudioConfiguration, draw: () => void): void;
  /** Puts every moved object back where its maker had it. */
  kvPlacementRestore(): void;
  /** The same, and returns the arrangement for `kvPlacementResume`. */
  kvPlacementSuspend(): DecorLayout | undefined;
  kvPlacementResume(layout: DecorLayout | undefined): void;
  kvPlacementCommand(step: PlacementStep): boolean;
  kvPlacementDispose(): void;
  kvPlacementEditing: boolean;
  kvGamePlacement?: { valid: boolean; invalid: string[]; tablePreserved: true };
}

export interface NaturalRoomSettings extends StudioDecor {
  game?: boolean;
  inspect?: InspectedPiece | null;
  table?: string;
  /** 1 around the page's own tables, which are built larger than life; less around a composed one. */
  size?: number;
}

interface NaturalRoomOffers {
  /** Settles once the room stands, or once it is known that nothing changes. */
  kvNaturalRoom(
    scene: THREE.Scene,
    settings: NaturalRoomSettings,
    table: THREE.Object3D | undefined,
    camera: THREE.PerspectiveCamera,
    renderer: THREE.WebGLRenderer,
  ): Promise<void>;
  /** Hides the walls between the camera and the table. */
  kvNaturalRoomView(camera: THREE.Camera): void;
  kvNaturalRoomSetView(view: NaturalView): void;
  /** Before each picture: what is drawn together follows the pieces that have moved, and so do the shadows. */
  kvNaturalRoomFollow(): void;
  kvNaturalRoomCancel(): void;
  kvNaturalRoomArchitecture(): THREE.Object3D | null;
  kvNaturalModelSettings(id: string, values: ModelSettings): boolean;
  /** Its `userData` holds `config` (the settings it was built with), `hasArchitecture` and `inspect`. */
  kvNaturalRoomRoot?: THREE.Group;
  /** The one object that is shown instead of the room. */
  kvInspectionObject?: THREE.Object3D | null;
}

declare module '../page' {
  interface StudioRuntime extends FrameOffers, ComposerOffers, PlacementOffers, NaturalRoomOffers {}
}
