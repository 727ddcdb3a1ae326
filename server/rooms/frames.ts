import type { Room, StreamMessage } from '../../shared/protocol/room';
import { knownOf, newsOf, type Told, toldBy } from '../../shared/protocol/room-news';

/** A message as the event streams carry it, made once for all who hear it. */
export const frameOf = (message: StreamMessage): string => `data: ${JSON.stringify(message)}\n\n`;

/** The room as one member sees it, on its way to the member's pages. */
export interface RecordFrame {
  told: Told;
  /** For a page that has been told this much; nearly always all of them know the same. */
  textAfter(told: Told | undefined): string;
}

export function recordFrame(room: Room): RecordFrame {
  const texts = new Map<string, string>();
  return {
    told: toldBy(room),
    textAfter: (told) => {
      const known = told && knownOf(room, told);
      const key = known ? `${known.eventsUpTo} ${known.parts}` : '';
      const text =
        texts.get(key) ?? frameOf({ type: 'room', room: known ? (newsOf(room, known) as Room) : room });
      texts.set(key, text);
      return text;
    },
  };
}
