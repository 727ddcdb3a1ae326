import type { StreamMessage } from '../../shared/protocol/room';

/** A message as the event streams carry it, made once for all who hear it. */
export const frameOf = (message: StreamMessage): string => `data: ${JSON.stringify(message)}\n\n`;
