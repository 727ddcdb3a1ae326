import { LOG_LENGTH } from '../game/events';
import type { Room } from './room';

/**
 * The log of a game makes two thirds of a room's record, and a page that listens has nearly all of it. A page that names
 * this in the address of its stream is told each event once, and puts the log together itself.
 */
export const KEEPS_LOG = 'keepsLog';

/** The record without the events that its reader has, up to this one. */
export function withoutLog(room: Room, eventsUpTo: number): Room {
  const { game } = room;
  if (!game) return room;
  return { ...room, eventsUpTo, game: { ...game, events: game.events.filter(({ id }) => id > eventsUpTo) } };
}

/** The record with its whole log again, out of the one that came before it on the same stream. */
export function withLog(room: Room, former: Room | undefined): Room {
  const { eventsUpTo, ...rest } = room;
  const { game } = rest;
  if (!game || eventsUpTo === undefined) return room;
  const known = former?.game?.events.filter(({ id }) => id <= eventsUpTo) ?? [];
  return { ...rest, game: { ...game, events: [...known, ...game.events].slice(-LOG_LENGTH) } };
}
