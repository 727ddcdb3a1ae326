import type { StudioMessage } from '../../shared/protocol/studio';
import type { Send } from './offers';
import { collection } from './state';

/** Tells the application something; a page that stands alone tells itself, and nobody listens. */
export const send: Send = (type, fields) => {
  const message = { ...fields, source: 'korvane-studio', collection: collection(), type } as StudioMessage;
  window.parent.postMessage(message, location.origin);
};

export const messageOf = (error: unknown): string => String((error as Error | undefined)?.message ?? error);
