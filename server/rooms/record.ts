import type { Difficulty, GameRules, GameState, Player, TurnWindow } from '../../shared/game/types';
import type {
  AdmissionMode,
  BotPace,
  ChatMessage,
  Conversation,
  Discovery,
  SalonProposal,
} from '../../shared/protocol/room';
import type { VoiceParticipant } from '../../shared/protocol/talk';

export interface Participant {
  readonly id: string;
  readonly name: string;
  readonly avatar?: string;
  readonly avatarRevision?: string;
  readonly bot?: true;
  /** Has got the place from a search, and the page has not come yet. */
  readonly awaited?: true;
  /** At the table, not in the room's lobby. */
  readonly atTable?: boolean;
  /** The player whose hand this spectator chose to watch. */
  readonly watchId?: string;
}

/** Somebody who found the room in the directory and asks the host for a place. */
export interface EntryRequest {
  readonly id: string;
  readonly userId: string;
  readonly name: string;
  /** The session of the device that asked. */
  readonly sessionId: string;
  /** An accepted player has a place reserved. */
  readonly state: 'pending' | 'accepted';
  readonly expiresAt: number;
}

export interface Turn {
  readonly playerId: string;
  /** A robot thinks until its deadline; a human's time is up then. */
  readonly robot: boolean;
  readonly window: TurnWindow;
  readonly startedAt: number;
  readonly deadline: number;
  /** Milliseconds of this turn given back because the player's connection was lost. */
  readonly givenBack: number;
}

/**
 * One room as the server keeps it. A change replaces fields and never alters what they hold: that is what lets
 * a refused change leave nothing behind, and only the replaced fields be written to disk.
 */
export interface RoomRecord {
  /** What the room is called among its members, for as long as it lives. */
  code: string;
  /** What newcomers enter with: the same, until somebody is excluded. Empty when a new one is due. */
  inviteCode: string;
  hostId: string;
  participants: readonly Participant[];
  excludedIds: readonly string[];

  name: string;
  capacity: number;
  rules: Readonly<GameRules>;
  deckCount: number;
  pace: BotPace;
  difficulty: Difficulty;
  /** Names the room in the directory, where the code would let everybody in. */
  listingId: string;
  admission: { readonly mode: AdmissionMode; readonly open: boolean };
  entryRequests: readonly EntryRequest[];
  /** Present in rooms that strangers may find. */
  discovery: Readonly<Pick<Discovery, 'kind' | 'language'>> | null;
  /** Rises with every change of what the players agree on before a game. */
  revision: number;
  readyIds: readonly string[];

  selectedSalon: SalonProposal;
  proposals: readonly SalonProposal[];
  conversation: Conversation;
  messages: readonly ChatMessage[];
  /** The latest requests that have changed the room: after a restart one of them may come again. */
  requests?: readonly string[];
  /** Who takes part in live voice, and how their devices say that the microphone stands. */
  voices: readonly VoiceParticipant[];

  tournamentId: string | null;
  game: Readonly<GameState> | null;
  turn: Turn | null;
  /** Until when the next round waits for the host alone: zero once the others have waited long enough, nothing during a round. */
  hostUntil?: number | null;
  /** Consecutive time-outs by player. */
  missedTurns: Readonly<Record<string, number>>;
  /** Players whose seat a robot holds until they take it back. */
  standInIds: readonly string[];

  /** Since when the humans without an open stream are away. */
  away: Readonly<Record<string, number>>;
  /** Since when nobody is there; a table that nobody sees stands still. */
  stoppedAt: number | null;
  /** When somebody last did something here, to the minute. */
  usedAt: number;
}

/** The codes are chosen when the room is added to the others. */
export type RoomWithoutCode = Omit<RoomRecord, 'code' | 'inviteCode'>;

export const participantOf = (room: Pick<RoomRecord, 'participants'>, id: string) =>
  room.participants.find((person) => person.id === id);

/** Places that are kept for somebody else. */
export const reservedPlaces = (room: RoomRecord, id = '') =>
  room.entryRequests.filter(({ state, userId }) => state === 'accepted' && userId !== id).length;

export const isFull = (room: RoomRecord, id?: string) =>
  room.participants.length + reservedPlaces(room, id) >= room.capacity;

/** The host may open a silent room to voices, and close it again. */
export const voiceOf = ({ conversation }: RoomRecord): Discovery['voice'] =>
  conversation.live ? 'optional' : 'off';

export const humansOf = (room: Pick<RoomRecord, 'participants'>) =>
  room.participants.filter(({ bot }) => !bot);

/** The people in this room who are not in the other one, be it the same room at another time. */
export const humansOnlyIn = (
  room: Pick<RoomRecord, 'participants'>,
  other: Pick<RoomRecord, 'participants'>,
): Participant[] =>
  room.participants === other.participants
    ? []
    : humansOf(room).filter(({ id }) => !participantOf(other, id));

export const isAway = (room: RoomRecord, id: string) => id in room.away;

/** Somebody is looking. */
export const isAttended = (room: RoomRecord) => humansOf(room).some(({ id }) => !isAway(room, id));

export const seatOf = (game: Readonly<GameState> | null, id: string): Player | undefined =>
  game?.players.find((player) => player.id === id);

export const isRunning = (game: Readonly<GameState> | null): game is GameState =>
  game !== null && game.phase !== 'tournamentOver';

/** Still in the tournament, in this round or the next. */
export function isQualified(game: Readonly<GameState> | null, id: string): boolean {
  const seat = seatOf(game, id);
  return isRunning(game) && !!seat && !seat.withdrawn && !game.eliminatedIds.includes(id);
}

export function updateParticipant(room: RoomRecord, id: string, change: Partial<Participant>): void {
  room.participants = room.participants.map((person) =>
    person.id === id ? { ...person, ...change } : person,
  );
}

export function without<T>(entries: Readonly<Record<string, T>>, id: string): Readonly<Record<string, T>> {
  if (!(id in entries)) return entries;
  const { [id]: _, ...rest } = entries;
  return rest;
}
