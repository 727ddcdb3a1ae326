import type { LibraryItem, ModelSettings } from '../object-registry';
import type { Rectangle } from './studio';

// What the application and the page that shows one object of the library say to each other, through window messages of
// one origin.

export type ViewerAction =
  | {
      type: 'configure';
      requestId: number;
      item: Partial<LibraryItem> & { id: string };
      role: 'player' | 'admin';
      allowedModelIds?: string[];
      values: ModelSettings;
      /** Blob addresses of the same origin, by the path of the resource. */
      resourceUrls: Record<string, string>;
      reduceMotion?: boolean;
    }
  | { type: 'command'; key: string; toolKey?: string; values?: Record<string, unknown> }
  | { type: 'viewport'; viewport: Rectangle }
  | { type: 'active'; value: boolean }
  | { type: 'dispose' };

export type ViewerReport =
  | { type: 'ready' }
  | { type: 'configured'; id: string }
  /** The object's settings changed inside the page. */
  | { type: 'change'; id: string; values: ModelSettings }
  /** A command of the object asks for another one. */
  | { type: 'select-model'; id: string }
  /** With an `action` only that action failed and the picture stands. */
  | { type: 'error'; message: string; action?: Exclude<ViewerAction['type'], 'configure'> };

export type ToViewer = { source: 'korvane-object-preview' } & ViewerAction;
/** `requestId` is that of the last `configure`; there is none before the first. */
export type FromViewer = { source: 'korvane-object-preview'; requestId?: number } & ViewerReport;
