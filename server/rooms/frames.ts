import type { Room, StreamMessage } from '../../shared/protocol/room';
import { newsOf, type Parts, partsOf, withoutParts } from '../../shared/protocol/room-news';

/** A message as the event streams carry it, made once for all who hear it. */
export const frameOf = (message: StreamMessage): string => `data: ${JSON.stringify(message)}\n\n`;

/** The room as one member sees it, on its way to the member's pages. */
export interface RecordFrame {
  /** What a page holds that has been shown this record. */
  readonly parts: Parts;
  /** For a page that holds these parts, if it keeps any; nearly always all pages of a member hold the same. */
  textFor(held: Parts | undefined): string;
}

/** The record is made when the first page takes it: while pages wait for their turn, another one may replace it. */
export function recordFrame(look: () => Room): RecordFrame {
  const texts = new Map<Parts | undefined, string>();
  let seen: { room: Room; parts: Parts } | undefined;
  const see = () => {
    if (!seen) {
      const room = look();
      seen = { room, parts: partsOf(room) };
    }
    return seen;
  };
  return {
    get parts() {
      return see().parts;
    },
    textFor: (held) => {
      const { room, parts } = see();
      const text =
        texts.get(held) ??
        frameOf(
          held
            ? { type: 'room', room: withoutParts(room) as Room, news: newsOf(parts, held) }
            : { type: 'room', room },
        );
      texts.set(held, text);
      return text;
    },
  };
}
