import type { Object3D, PerspectiveCamera, Scene, WebGLRenderer } from 'three';
import type { CollectionObject, ResourceUrls } from '../../objects/contract';
import type { ModelSettings, ObjectDefinition, ToolSchema } from '../../shared/object-registry';
import type { FromViewer, ViewerReport } from '../../shared/protocol/object-viewer';
import type { Rectangle, RoomView } from '../../shared/protocol/studio';
import type { NaturalView } from '../runtime/offers';
import type { RoomContext } from '../runtime/room-context';
import type { SparseViewNavigation } from '../runtime/sparse-view';
import type { GuardedControls } from './camera-presets';

export const SOURCE = 'korvane-object-preview';

/** The known definition of an object with what the application says about it. */
export type ShownItem = ObjectDefinition & { tools?: ToolSchema };

/** What the viewer's own pictures are drawn with. */
export interface Engine {
  scene: Scene;
  camera: PerspectiveCamera;
  renderer: WebGLRenderer;
  controls: GuardedControls;
  navigation: SparseViewNavigation;
}

/** A studio page inside this one. It speaks a language of its own, which is translated both ways. */
export interface NestedPage {
  /** Shows the item with its current settings. */
  configure(): void;
  run(action: string): void;
  showRoom(view: RoomView): void;
  tellViewport(): void;
  tellActive(): void;
  dispose(): void;
}

export interface Viewer {
  role: 'player' | 'admin';
  allowedIds: string[];
  item?: ShownItem;
  /** The item whose object or page is shown. */
  shownId?: string | undefined;
  requestId?: number;
  values: ModelSettings;
  resourceUrls: ResourceUrls;
  /** Grows with every configuration; whoever waited and finds another number drops its result. */
  ticket: number;
  object?: CollectionObject | undefined;
  engine?: Engine | undefined;
  /** Shows objects of the older catalogue, in place of an engine of our own. */
  nested?: NestedPage | undefined;
  viewport?: Rectangle;
  isActive: boolean;
  /** Nothing moves on its own, and what the player moves is there at once. */
  reduceMotion: boolean;
  isDisposed: boolean;
  /** The part that is looked at by itself. */
  focus?: Object3D | undefined;
  roomContext?: RoomContext | undefined;
  roomView: NaturalView;
}

export const viewer: Viewer = {
  role: 'admin',
  allowedIds: [],
  values: {},
  resourceUrls: {},
  ticket: 0,
  isActive: true,
  reduceMotion: false,
  isDisposed: false,
  roomView: 'exterior',
};

export const isRoom = () => viewer.item?.kind === 'interior';

export function report(message: ViewerReport): void {
  const { requestId } = viewer;
  const whole: FromViewer = { ...message, source: SOURCE, ...(requestId !== undefined && { requestId }) };
  parent.postMessage(whole, location.origin);
}

export function showStatus(text: string): void {
  document.getElementById('preview-status')!.textContent = text;
}
