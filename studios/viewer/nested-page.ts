/*
 * Shows an item in a same-origin iframe and translates between the viewer's state and the messages
 * that page understands. The frame speaks first: on its `ready` it is sent the viewport, the
 * configuration and, for a room, the view. After that the returned `NestedPage` passes commands
 * down, while `hear` turns answers into reports for the application. Settings changed inside the
 * frame are written back to `viewer.values`, so the next configuration includes them.
 */
import type { LegacyPreviewDescriptor } from '../../shared/legacy-preview';
import type { StudioMessage, StudioWindow } from '../../shared/protocol/studio';
import { asRecord, isFiniteNumber, isRecord, isText } from '../../shared/values';
import { isRoom, type NestedPage, report, type ShownItem, viewer } from './state';

type NestedWindow = Window & StudioWindow & { kvCardStudio?: { dispose(): void }; kvNaturalRoom?: unknown };

const CARD_ACTIONS: Record<string, string> = { 'legacy-flip': 'flip', 'legacy-reset': 'reset' };
const RECENTRE = ['camera-reset', 'recenter'];

/** What the nested page is told first, with the settings of the item laid over it. */
function configuration({ id }: ShownItem, { message }: LegacyPreviewDescriptor) {
  const { values, role, requestId, reduceMotion } = viewer;
  // Every gesture belongs to the model: nobody above this page would scroll by it.
  const shared = { universe: role === 'player', requestId, reduceMotion };
  if (message.source === 'korvane-cards-app') {
    const { open } = values;
    // The later spread wins: a numeric `open` of 45 goes out as 0.45, and any other kind of value
    // is passed on as it was.
    const config = { ...message.config, ...values, ...(isFiniteNumber(open) && { open: open / 100 }) };
    // `shared` is spread last, so the current `requestId` replaces one in the descriptor's
    // message. The `configured` answer is compared with that number.
    return { ...message, config, ...shared };
  }
  // The same settings are laid over both `values` and `effects`, and also stored under the item's
  // id for the decor.
  return {
    ...message,
    values: { ...message.values, ...values },
    effects: { ...message.effects, ...values },
    decor: { ...message.decor, modelSettings: { [id]: values } },
    ...(values.cameraPreset && { view: String(values.cameraPreset) }),
    ...shared,
  };
}

export function openNestedPage(item: ShownItem, descriptor: LegacyPreviewDescriptor): NestedPage {
  const { message } = descriptor;
  const frame = document.createElement('iframe');
  frame.title = item.name;
  // Without `allow-same-origin` the frame would get an opaque origin: `hear` would drop its
  // messages, and `dispose` could not reach its functions.
  frame.sandbox.add('allow-scripts', 'allow-same-origin');
  frame.src = descriptor.src;
  document.body.prepend(frame);

  const tell = (action: string, fields: object = {}) =>
    frame.contentWindow?.postMessage({ source: message.source, action, ...fields }, location.origin);

  const page: NestedPage = {
    configure: () =>
      frame.contentWindow?.postMessage(structuredClone(configuration(item, descriptor)), location.origin),
    run(action) {
      // Names missing from the table pass through unchanged: `legacy-flip` is sent as `flip`,
      // `flipAll` stays `flipAll`.
      if (message.source === 'korvane-cards-app') return tell(CARD_ACTIONS[action] ?? action);
      if (action === 'legacy-advanced') {
        if (viewer.role === 'admin') tell('advanced', { value: true });
        return;
      }
      // Both recentring names become `camera`; the view tells the page whether to frame the object
      // or the scene of its message.
      tell(RECENTRE.includes(action) ? 'camera' : action, {
        view: message.inspect ? 'object' : message.view,
      });
    },
    showRoom: (view) => tell('room-view', { view }),
    tellViewport() {
      if (viewer.viewport) tell('viewport', { viewport: viewer.viewport });
    },
    tellActive: () => tell('active', { value: viewer.isActive }),
    dispose() {
      // Stops listening first, so that nothing the page says while closing is reported or changes
      // the values.
      removeEventListener('message', hear);
      // Has to be read before `frame.remove()`, because a detached frame has no window.
      const nested = frame.contentWindow as NestedWindow | null;
      try {
        nested?.kvStudioDispose?.();
        nested?.kvCardStudio?.dispose();
      } catch {
        // It goes away in any case.
      }
      frame.remove();
    },
  };

  /** Furniture stands in the room around the table; without that part of the page only the table would be seen. */
  const canShow = (nested: NestedWindow) =>
    message.source === 'korvane-cards-app' || item.kind === 'table' || Boolean(nested.kvNaturalRoom);

  const fail = (reason?: unknown) =>
    report({
      type: 'error',
      message: isText(reason) && reason ? reason : 'Le modèle ne peut pas être affiché.',
    });

  function hear({ source, origin, data }: MessageEvent): void {
    // Messages from the application arrive at this same window with the same origin, so the sender
    // is what tells the two apart.
    if (source !== frame.contentWindow || origin !== location.origin || !isRecord(data)) return;
    // Answers are signed with `descriptor.source`, whereas what is sent down is signed with
    // `message.source`.
    if (data.source !== descriptor.source) return;
    switch (data.type as StudioMessage['type']) {
      case 'ready':
        if (!canShow(frame.contentWindow as NestedWindow)) {
          fail();
          break;
        }
        // The room view goes last, since the configuration may carry a view of its own.
        page.tellViewport();
        page.configure();
        if (isRoom()) tell('room-view', { view: viewer.roomView });
        break;
      case 'configured':
        // An answer to an earlier configuration still has the old number and is dropped.
        if (data.requestId === viewer.requestId) report({ type: 'configured', id: item.id });
        break;
      case 'settingschanged':
        // For a key present in both groups, the one in `effects` wins.
        viewer.values = { ...viewer.values, ...asRecord(data.values), ...asRecord(data.effects) } as never;
        report({ type: 'change', id: item.id, values: viewer.values });
        break;
      case 'error':
        report({
          type: 'error',
          message:
            isText(data.message) && data.message ? data.message : 'Le modèle ne peut pas être affiché.',
        });
    }
  }
  addEventListener('message', hear);
  return page;
}
