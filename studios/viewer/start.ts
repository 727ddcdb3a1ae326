/*
 * Connects the viewer page to the application around it: checks incoming messages, passes each to
 * the handler for its type, and sends back what fails at once as an error report. Drawing is asked
 * for after each handled message and each resize.
 */
import type { ToViewer, ViewerAction } from '../../shared/protocol/object-viewer';
import type { StudioWindow } from '../../shared/protocol/studio';
import { isRecord } from '../../shared/values';
import { runCommand } from './commands';
import { configure } from './configure';
import { keepDrawing, resize } from './engine';
import { disposeViewer } from './release';
import { report, SOURCE, viewer } from './state';

/**
 * Ties each handler to its own message type, so a new kind of `ViewerAction` does not compile
 * until it has one.
 */
type Actions = {
  [Type in ViewerAction['type']]: (message: Extract<ViewerAction, { type: Type }>) => unknown;
};

const ACTIONS: Actions = {
  configure,
  command: runCommand,
  viewport({ viewport }) {
    viewer.viewport = viewport;
    // The application has tools of its own at the bottom; the page's texts and buttons go to the top then.
    document.body.classList.add('under-tools');
    document.body.style.setProperty('--top', `${viewport.y + 8}px`);
    // The horizontal centre of the free area: x 100 and width 600 give 400px.
    document.body.style.setProperty('--middle', `${viewport.x + viewport.width / 2}px`);
    resize();
    viewer.nested?.tellViewport();
  },
  active({ value }) {
    viewer.isActive = value;
    viewer.nested?.tellActive();
  },
  dispose: disposeViewer,
};

addEventListener('message', ({ source, origin, data }: MessageEvent) => {
  if (source !== parent || origin !== location.origin || !isRecord(data) || data.source !== SOURCE) return;
  const message = data as unknown as ToViewer;
  // Looks at own keys alone, so a type such as `toString` finds no handler.
  if (!Object.hasOwn(ACTIONS, message.type)) return;
  try {
    (ACTIONS[message.type] as (message: ViewerAction) => unknown)(message);
    keepDrawing();
  } catch (failure) {
    const action = message.type as Exclude<ViewerAction['type'], 'configure'>;
    report({ type: 'error', message: (failure as Error).message, action });
  }
});
addEventListener('resize', () => {
  resize();
  keepDrawing();
});
// A persisted page may come back from the browser's back/forward cache, and it must still have its
// viewer then.
addEventListener('pagehide', ({ persisted }) => {
  if (!persisted) disposeViewer();
});
// The same hook that `openNestedPage` calls on the page inside its frame.
(window as StudioWindow).kvStudioDispose = disposeViewer;
// Sent last, when the listener is already in place to hear the reply.
report({ type: 'ready' });
