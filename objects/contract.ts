import type { Camera, Color, Group, Object3D, Scene, Texture, Vector3, WebGLRenderer } from 'three';
import type { CameraPreset, ModelSettings } from '../shared/object-registry';

/** The 3D library comes from the page, so that a module carries no copy of it and needs no import. */
export type Three = typeof import('three');

/** Addresses of the downloaded files, by their path in the registry. */
export type ResourceUrls = Record<string, string>;

/**
 * What a collection's module exports. The server delivers one such module a collection; the studio pages,
 * the object viewer and the card backs load it from a `blob:` address.
 */
export interface CollectionRuntime {
  COLLECTION_ID: string;
  /** Waited for before anything is drawn; safe to call again. */
  prepareCollectionAssets(options: { resourceUrls: ResourceUrls; document?: Document }): Promise<void>;
  createCollectionObject(THREE: Three, options: ObjectOptions): CollectionObject;
  /** Card models only. Never waits, and needs no renderer: `image` is a canvas. */
  createBackTexture?(THREE: Three, options: BackOptions): Texture;
}

export interface BackOptions {
  id: string;
  config?: ModelSettings;
  resourceUrls?: ResourceUrls;
}

export interface ObjectOptions extends BackOptions {
  /** `object`: one piece of a salon, lit by the salon. `studio`: alone, with a stand and lights of its own. */
  presentation?: 'object' | 'studio';
  /** What the salon is shown for; a room lights a running game in its own way. */
  mode?: 'game' | 'preview' | 'universe';
  /** The root is added to it when given; otherwise the caller places the root. */
  scene?: Scene;
  camera?: Camera;
  renderer?: WebGLRenderer;
  allowedModelIds?: string[];
  /** The application's own card faces, which fill in once their picture has arrived. */
  classicFaceTexture?: (rank: string, family: string) => Texture;
  classicFaces?: boolean;
}

export interface CollectionObject {
  readonly root: Group;
  readonly config: ModelSettings;
  readonly framing: { default: CameraPreset; presets: Record<string, CameraPreset>; fov: number };
  readonly renderSettings: {
    background: Color | Texture | null;
    environment: Texture | null;
    exposure: number;
    fov: number;
  };
  /** Heights in the root's own frame. */
  readonly anchors: { groundY?: number; playSurfaceY?: number; seatSurfaceY?: number };
  /** The parts that can be looked at one by one; `userData.name` holds their French name. */
  readonly inspectables: Object3D[];
  configure(config: ModelSettings): void;
  /** Seconds shown so far, seconds since the last frame, and the eye, in the room's frame for a room. */
  update(elapsed: number, step: number, view?: FrameView): void;
  command(action: string, values?: Record<string, unknown>): CommandResult | undefined;
  dispose(): void;
}

export type FrameView =
  { camera?: Pick<Camera, 'position'> } | (Pick<Camera, 'position'> & { table?: TableInRoom });

/** Where the salon's table stands, in the room's frame; the directions are one metre long. */
export interface TableInRoom {
  /** The middle of its playing surface. */
  at: Vector3;
  /** Towards one end of the table. */
  along: Vector3;
  up: Vector3;
  /** Towards the top of the picture, over the floor; nothing while one looks from the side. */
  top: Vector3;
  /** How much longer the table is than those that are made for such a room. */
  size: number;
  /** The player laid a carpet there; the room takes its own away. */
  carpet: boolean;
}

export interface CommandResult {
  /** The settings after the command; the object already shows them. */
  config?: ModelSettings;
  /** What the host has to do: move its camera, frame anew, or show the model named by `id`. */
  hostAction?: string;
  id?: string;
}
