import type { DecorLayout } from '../decor-placement';
import type { LibraryItem, ModelSettings, StudioTheme } from '../object-registry';
import type { Salon } from '../salon-record';

// What the application and the frame with a 3D table say to each other. Both have the same origin and speak through
// window messages; `AppMessage` goes down into the frame, `StudioMessage` comes up from it.

export type StudioCollection = StudioTheme['collection'];

/** The five tables of a collection. */
export type ThemeKey = 'casino' | 'tavern' | 'cyber' | 'zen' | 'occult';

/** In pixels of the frame. */
export interface Rectangle {
  x: number;
  y: number;
  width: number;
  height: number;
}

/** How the furnished room around a table looks; every field may be missing. */
export interface StudioDecor {
  interior?: string;
  exterior?: string;
  furniture?: string;
  curtains?: string;
  carpet?: string;
  timeOfDay?: 'day' | 'night';
  decorations?: string[];
  decorModels?: Record<string, string>;
  modelSettings?: Record<string, ModelSettings>;
  seats?: number;
}

/** One older catalogue object, shown alone instead of the table. */
export interface InspectedPiece {
  category: string;
  model: string;
}

/** One prepared object, shown alone or as the room that it is. */
export interface InspectedObject {
  id: string;
  mode: 'object' | 'room';
}

/** The prepared objects of one salon, with everything that the frame needs to build them. */
export interface PreparedLibrary {
  models: LibraryItem[];
  /** Blob addresses of the same origin, by the path of the resource. */
  resourceUrls: Record<string, string>;
  settings: Record<string, ModelSettings>;
  inspect: InspectedObject | null;
  role: 'player';
  allowedModelIds: string[];
  salon: Partial<Salon>;
}

/** Moments of the salon's own editor. */
export interface PlacementMode {
  enabled: boolean;
  /** The key of the selected object, or empty. */
  selected: string;
}

export type StudioView = 'game' | 'orbit' | 'room' | 'top' | 'detail' | 'catalog' | 'object' | RoomView;
export type RoomView = 'interior' | 'exterior';

/** What the frame shows. */
export interface StudioConfiguration {
  /** Comes back in `configured`. */
  requestId: number;
  theme: ThemeKey;
  /** Without it the frame stays in the mode it has. */
  mode?: 'preview' | 'game';
  /** The first camera view, or the name of a camera preset of the object. */
  view?: StudioView | (string & {});
  visit?: boolean;
  /** The salon screen shows the frame. */
  universe?: boolean;
  inspect?: InspectedPiece | null;
  /** Slider values; a missing one goes back to its default. */
  values?: TableTuning;
  effects?: TableEffects;
  decor?: StudioDecor;
  library?: PreparedLibrary;
  placement?: PlacementMode;
  /** The local player first; empty outside a game. */
  playerIds?: string[];
  /** Names one seating: as long as it stays, everybody keeps the seat. */
  seatKey?: string;
  reduceMotion?: boolean;
  graphics?: 'auto' | 'economy' | 'quality';
  active?: boolean;
}

export type TableTuning = Partial<Record<'normal' | 'bump' | 'env' | 'exposure' | 'bloom', number>>;
export type TableEffects = Partial<
  Record<'particles' | 'wireframe' | 'autoRotate' | 'godrays' | 'dynamicLight' | 'sockets', boolean>
>;

/** One step of the salon's editor; distances are shares of half the floor, the turn is in radians. */
export type PlacementStep =
  | { operation: 'select'; key: string }
  | { operation: 'layout'; layout: DecorLayout }
  | { operation: 'reset' }
  | { operation: 'rotate'; delta: number }
  | { operation: 'move'; u: number; v: number };

export type StudioAction =
  | ({ action: 'configure' } & StudioConfiguration)
  | { action: 'viewport'; viewport: Rectangle }
  | { action: 'active'; value: boolean }
  | { action: 'card-motion'; value: boolean }
  | { action: 'library-settings' | 'object-settings'; id: string; values: ModelSettings }
  | {
      action: 'library-command' | 'object-command';
      id: string;
      key: string;
      actionName?: string;
      toolKey?: string;
      payload?: Record<string, unknown>;
    }
  | ({ action: 'placement' } & PlacementStep)
  | { action: 'camera'; view: StudioView }
  | { action: 'room-view'; view: RoomView | 'auto' }
  /** While visiting: what one finger does, or a step nearer or farther (a factor of the distance). */
  | { action: 'navigate'; pan?: boolean; zoom?: number }
  | { action: 'tuning'; values: TableTuning }
  | { action: 'advanced'; value: boolean }
  | { action: 'rotate' | 'prop' | 'deal' | 'flip' | 'reset' };

export type AppMessage = { source: 'korvane-app' } & StudioAction;

/** Where a player's label belongs, in shares of the application's rectangle. */
export interface SeatPosition {
  playerId: string;
  seatIndex: number;
  x: number;
  y: number;
}

/** Where the table and its players appear in the picture. */
export interface SeatLayout {
  /** The roster as it was given, the local player first. */
  playerIds: string[];
  positions: SeatPosition[];
  /** In pixels, like the height. */
  labelWidth: number;
  labelHeight: number;
  /** The share of the rectangle that the scene may fill. */
  framing: number;
  /** The middle of the playing surface, in shares of the rectangle. */
  table: { x: number; y: number };
  viewport: Rectangle;
  /** The corners of the table's box, then of each seat's, from -1 to 1 across the rectangle. */
  bounds: { x: number; y: number; z: number }[][];
}

/** An object of the salon's editor. */
export interface PlacedObject {
  key: string;
  modelId: string;
  label: string;
  support: 'floor' | 'wall-x' | 'wall-z' | 'fixed';
  movable: boolean;
}

/** What the composed salon tells about itself. */
export interface ComposedState {
  mode: 'game' | 'preview' | 'universe';
  inspect: string | null;
  table: string | null;
  interior: string | null;
  seats: number;
  floor: ComposedFloor | null;
}

type Corner = [x: number, y: number, z: number];

export interface ComposedFloor {
  shape: 'circle' | 'rectangle';
  /** How much the room was enlarged. */
  scale: number;
  zone: { x: number; z: number };
  bounds: { min: Corner; max: Corner };
  gameBounds: { min: Corner; max: Corner };
  obstacles: number;
}

export type StudioReport =
  /** `themes` are the tables that are built already. */
  | { type: 'ready'; themes: ThemeKey[]; revision: string }
  | {
      type: 'configured';
      requestId: number;
      theme: ThemeKey | 'all';
      mode: 'preview' | 'game';
      models: ThemeKey[];
      interior: string;
      library: ComposedState | null;
    }
  /** With an `action` only that action failed and the scene stands; without, the picture is lost. */
  | { type: 'error'; message: string; action?: Exclude<StudioAction['action'], 'configure'> }
  | { type: 'notice'; message: string }
  | ({ type: 'seat-layout'; theme: ThemeKey | 'all' } & SeatLayout)
  | { type: 'page-scroll'; deltaX: number; deltaY: number }
  | { type: 'object-settings'; id: string; values: ModelSettings }
  /** `id` is the object that ran the command, or the model that a `selectModel` asks for. */
  | { type: 'host-action'; id: string; action: string; [result: string]: unknown }
  | {
      type: 'placement-state';
      enabled: boolean;
      selected: string;
      layout: DecorLayout;
      objects: PlacedObject[];
    }
  | { type: 'placement-change'; layout: DecorLayout }
  | { type: 'placement-notice'; message: string }
  | { type: 'settingschanged'; theme: ThemeKey | 'all'; values: TableTuning; effects: TableEffects }
  | { type: 'closeadvanced' };

export type StudioMessage = { source: 'korvane-studio'; collection: StudioCollection } & StudioReport;

/** What the application calls on the window of the frame itself. */
export interface StudioWindow {
  /** False while the graphics card still works on the last picture. Missing where that can't be asked. */
  kvStudioFrameReady?(): boolean;
  /** Told while cards fly over the table: the frame keeps still then. */
  kvStudioCardMotion?(flying: boolean): void;
  /** Gives everything back; the page is of no use afterwards. */
  kvStudioDispose?(): void;
}
