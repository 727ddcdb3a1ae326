import { LOG_LENGTH } from '../game/events';
import type { Room } from './room';

/**
 * Two thirds of a room's record are the log of its game, and half of the rest stays as it is for a whole evening. A page
 * that names this in the address of its stream is told each event, and each of these parts, only when it is new, and puts
 * the record together itself.
 */
export const KEEPS_RECORD = 'keepsRecord';

/** Every record has them, and records that agree in one share it. */
const LASTING = ['rules', 'conversation', 'decor'] as const;
type Lasting = (typeof LASTING)[number];

/** What a page knows that was shown a record. */
export interface Told {
  /** Events are counted anew in each tournament, and its rules stay. */
  tournamentId: string | undefined;
  eventId: number;
  lasting: readonly unknown[];
}

export const toldBy = (room: Room): Told => ({
  tournamentId: room.tournamentId,
  eventId: room.game?.events.at(-1)?.id ?? 0,
  lasting: LASTING.map((name) => room[name]),
});

/** The record without what its reader knows: the events up to this one, and these parts. */
export interface Known {
  eventsUpTo: number;
  parts: Lasting[];
}

export function knownOf(room: Room, { tournamentId, eventId, lasting }: Told): Known {
  return {
    eventsUpTo: tournamentId === room.tournamentId ? eventId : 0,
    parts: LASTING.filter((name, index) => room[name] === lasting[index]),
  };
}

export function newsOf(room: Room, { eventsUpTo, parts }: Known): Partial<Room> {
  const news: Partial<Room> = { ...room };
  for (const name of parts) delete news[name];
  if (!room.game || !eventsUpTo) return news;
  const { rules: _, ...game } = room.game;
  const events = game.events.filter(({ id }) => id > eventsUpTo);
  return { ...news, eventsUpTo, game: { ...game, events } as Room['game'] };
}

/** The whole record again, out of the one that came before it on the same stream. */
export function withNews(news: Room, former: Room | undefined): Room {
  if (!former) return news;
  const { eventsUpTo, ...rest } = news;
  const room: Room = { ...Object.fromEntries(LASTING.map((name) => [name, former[name]])), ...rest };
  if (!room.game || eventsUpTo === undefined) return room;
  const known = former.game!.events.filter(({ id }) => id <= eventsUpTo);
  const events = [...known, ...room.game.events].slice(-LOG_LENGTH);
  return { ...room, game: { ...room.game, rules: former.game!.rules, events } };
}
