import type { Room, StreamMessage } from '../../shared/protocol/room';
import { withoutLog } from '../../shared/protocol/room-log';

/** A message as the event streams carry it, made once for all who hear it. */
export const frameOf = (message: StreamMessage): string => `data: ${JSON.stringify(message)}\n\n`;

/** The last event that a page has been told, and of which tournament: they are counted anew in each. */
export interface ToldLog {
  tournamentId: string | undefined;
  eventId: number;
}

/** The room as one member sees it, on its way to the member's pages. */
export interface RecordFrame {
  log: ToldLog;
  /** For a page that has been told this much of the log; nearly always all of them know the same. */
  textAfter(told: ToldLog | undefined): string;
}

export function recordFrame(room: Room): RecordFrame {
  const { tournamentId, game } = room;
  const texts = new Map<number, string>();
  return {
    log: { tournamentId, eventId: game?.events.at(-1)?.id ?? 0 },
    textAfter: (told) => {
      const known = told && told.tournamentId === tournamentId ? told.eventId : 0;
      const text =
        texts.get(known) ?? frameOf({ type: 'room', room: known ? withoutLog(room, known) : room });
      texts.set(known, text);
      return text;
    },
  };
}
