import type { LibraryItem } from '../../../shared/object-registry';
import type { FromViewer, ToViewer } from '../../../shared/protocol/object-viewer';
import { hub } from '../../core/hub';
import { state } from '../../core/state';
import { ensureObjectResources, libraryTools } from '../../library/library';

/**
 * Lays the object itself over its picture as soon as it can be turned around. Where that fails, for want of a
 * connection or of WebGL, the picture stays.
 */
export async function showObject(stage: HTMLElement, { id, name }: LibraryItem): Promise<void> {
  const { urls } = await ensureObjectResources(id);
  if (!stage.isConnected) return;
  const frame = document.createElement('iframe');
  frame.title = `${name} en 3D`;
  frame.src = 'studios/object-preview.html';

  const configuration: ToViewer = {
    source: 'korvane-object-preview',
    type: 'configure',
    requestId: 1,
    item: { id, name, tools: libraryTools(id) },
    role: 'player',
    allowedModelIds: [id],
    values: state.salon.modelSettings?.[id] ?? {},
    resourceUrls: urls,
  };

  function begin(viewer: Window) {
    viewer.addEventListener('pagehide', () => removeEventListener('message', hear));
    // A click into the frame takes the keyboard along.
    viewer.addEventListener('keydown', ({ key }) => key === 'Escape' && hub.closeModal());
    viewer.postMessage(configuration, location.origin);
  }

  function hear({ source, data }: MessageEvent<FromViewer>) {
    const viewer = frame.contentWindow;
    if (!viewer || source !== viewer) return;
    if (data.type === 'ready') begin(viewer);
    if (data.type === 'configured') frame.dataset.shown = 'true';
    if (data.type === 'error') frame.remove();
  }
  addEventListener('message', hear);
  stage.append(frame);
}
