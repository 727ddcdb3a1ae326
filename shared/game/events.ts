import type { Card, GameEvent, GameEventKind, GameState } from './types';

/** So many events a game remembers. */
const LOG_LENGTH = 70;

/** Returns the new entry, to which the caller may add what the table needs to show it. */
export function addEvent(
  game: GameState,
  text: string,
  kind: GameEventKind = 'system',
  playerId?: string,
  cards?: Card[],
): GameEvent {
  const event: GameEvent = { id: (game.events.at(-1)?.id ?? 0) + 1, text, kind };
  if (playerId !== undefined) event.playerId = playerId;
  if (cards) event.cards = cards;
  game.events.push(event);
  if (game.events.length > LOG_LENGTH) game.events = game.events.slice(-LOG_LENGTH);
  return event;
}

/** The plural s of the word that follows a number. */
export function plural(count: number): string {
  return count > 1 ? 's' : '';
}
