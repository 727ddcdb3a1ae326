import { z } from 'zod';
import { normalizeRules } from '../../shared/game';
import type { GameRules } from '../../shared/game/types';
import type { MatchmakingTicket, RoomLanguage } from '../../shared/protocol/discovery';
import { STRANGER_GRACE } from '../rooms/clock';
import { isKeptApart } from '../rooms/kept-apart';
import { enter, entryRefusal } from '../rooms/membership';
import { leaveRoom, requireFreedom, requireParting, settleIn } from '../rooms/moving';
import { newRoom, newRoomInput } from '../rooms/new-room';
import { humansOf, isAway, isFull, participantOf, type RoomRecord, voiceOf } from '../rooms/record';
import { capacity, deckCount, rules } from '../rooms/waiting';
import type { Services } from '../services';
import { ownSalons } from './own-salons';

const SECOND = 1000;
/**
 * A page asks every seven seconds while it is seen, about the search and then about the room that waits. Who has missed
 * two questions would not come to the table.
 */
const PRESENT = 16 * SECOND;
/** A page that is not seen asks nothing, and its player finds the search as it was. */
const SEARCH_LIFE = 15 * 60 * SECOND;
/** No room lasts longer without anybody's doing, and its players have nothing left to find again. */
const REMEMBERED = 24 * 60 * 60 * SECOND;
/** Whoever leaves a room for another search meets the same people again only if nobody else comes. */
const RETURN = 20 * SECOND;

const FREED = 'Votre place a été libérée pendant votre absence.';
const MOVED = 'Une autre table attend aussi des joueurs : la vôtre la rejoint.';
const JOINED = 'Une autre table qui attendait aussi rejoint la vôtre.';

const decks = deckCount.default(1);
/** What players choose alike in a search and in a public room. */
export const tableWishes = z.object({
  players: capacity,
  decks,
  rules: z.enum(['classic', 'custom']).default('classic'),
  customRules: rules.optional(),
  language: z.enum(['any', 'fr', 'en']).default('any'),
  voice: z.enum(['optional', 'off']).default('optional'),
});
type Wishes = z.output<typeof tableWishes>;

export const rulesOf = ({ rules, customRules }: Wishes): GameRules =>
  (rules === 'custom' && customRules) || normalizeRules();

interface Search {
  readonly playerId: string;
  readonly wishes: Wishes;
  /** What must be the same for everybody at a table. */
  readonly game: string;
  readonly since: number;
  /** The room that the player has left for this search. */
  readonly leftRoom?: string;
  /** The room in which it has ended, and whether the player's page has heard of that. */
  found?: { roomCode: string; isTold: boolean };
}

const gameOf = (players: number, decks: number, rules: Readonly<GameRules>) =>
  `${players} ${decks} ${JSON.stringify(rules)}`;

const speakAlike = (one: RoomLanguage, other: RoomLanguage) =>
  one === other || one === 'any' || other === 'any';
const commonLanguage = (one: RoomLanguage, other: RoomLanguage) => (one === 'any' ? other : one);

export interface Matchmaking {
  /** Where the player's search has got to; asking is also what keeps it going. */
  ask(playerId: string): MatchmakingTicket;
  /**
   * Leaves the room that the player is in. One that an earlier search has found is what the player looks for, unless
   * it is the one to be replaced. Only whoever agrees to it loses a running game.
   */
  search(
    playerId: string,
    wishes: Wishes,
    room: { leavesRoom: boolean; replacedRoom?: string },
  ): MatchmakingTicket;
  cancel(playerId: string): MatchmakingTicket;
}

/**
 * Brings players who want the same game into one waiting room. The room opens as soon as two of them fit, and
 * fills up while they wait there.
 */
export function createMatchmaking(services: Services): Matchmaking {
  const { store, rooms, sessions, profiles, relations, rights, timers } = services;
  const { now } = timers;
  const { personOf } = profiles;
  const { isBlocked } = relations;
  const salons = ownSalons(store);
  /** The latest search of each player: still going on, or ended in a room. */
  const searches = new Map<string, Search>();
  const startedAt = now();
  /** When each player was last there: came into a room, or had a page that asked. And since when without a break. The latest last. */
  const seen = new Map<string, { since: number; at: number }>();
  const absenceOf = (playerId: string) => now() - (seen.get(playerId)?.at ?? startedAt);
  const isPresent = (playerId: string) => absenceOf(playerId) <= PRESENT;
  const see = (playerId: string) => {
    const since = isPresent(playerId) ? seen.get(playerId)?.since : undefined;
    seen.delete(playerId);
    seen.set(playerId, { since: since ?? now(), at: now() });
    for (const [id, { at }] of seen) {
      if (now() - at <= REMEMBERED) break;
      seen.delete(id);
      searches.delete(id);
    }
  };
  rooms.onEnter((playerId) => {
    searches.delete(playerId);
    see(playerId);
  });
  sessions.onDelete((playerId) => void searches.delete(playerId));

  const suits = (one: Search, other: Search) =>
    one !== other &&
    one.game === other.game &&
    speakAlike(one.wishes.language, other.wishes.language) &&
    !isBlocked(one.playerId, other.playerId);

  /** Whoever has left takes the own wish along. */
  const languageOf = (room: RoomRecord): RoomLanguage =>
    humansOf(room)
      .map(({ id }) => searches.get(id)?.wishes.language ?? room.discovery!.language)
      .reduce(commonLanguage);

  const accepts = (room: RoomRecord, { playerId, wishes, game, since, leftRoom }: Search) => {
    const { discovery } = room;
    if (discovery?.kind !== 'match' || room.game || room.capacity !== wishes.players) return false;
    return (
      humansOf(room).some(({ id }) => isPresent(id)) &&
      (room.code !== leftRoom || now() - since >= RETURN) &&
      gameOf(room.capacity, room.deckCount, room.rules) === game &&
      speakAlike(languageOf(room), wishes.language) &&
      // Nobody's conversation ends because somebody else comes in.
      (voiceOf(room) === 'off' || wishes.voice === 'optional') &&
      !entryRefusal(room, playerId, relations)
    );
  };

  const roomFor = (search: Search): RoomRecord | undefined => {
    let fullest: RoomRecord | undefined;
    for (const room of rooms.awake()) {
      if (fullest && room.participants.length <= fullest.participants.length) continue;
      if (accepts(room, search)) fullest = room;
    }
    return fullest;
  };

  const partnerFor = (search: Search): Search | undefined => {
    for (const other of searches.values()) {
      if (other.found) continue;
      if (absenceOf(other.playerId) > SEARCH_LIFE) searches.delete(other.playerId);
      else if (isPresent(other.playerId) && suits(search, other)) return other;
    }
    return undefined;
  };

  /** Whoever searches is in no running game, and has nothing to agree to. */
  const seat = (search: Search, newRoom: () => RoomRecord): string => {
    const { code: roomCode } = settleIn(rooms, search.playerId, false, newRoom);
    searches.set(search.playerId, { ...search, found: { roomCode, isTold: false } });
    return roomCode;
  };

  const enterRoom = (code: string, search: Search) =>
    seat(search, () =>
      rooms.change(code, (room, time) => {
        const language = commonLanguage(languageOf(room), search.wishes.language);
        enter(room, { ...personOf(search.playerId), awaited: true }, time, rooms);
        room.discovery = { ...room.discovery!, language };
      }),
    );

  /** Whoever has waited longest becomes the host. */
  const openRoom = (first: Search, second: Search) => {
    const { playerId, wishes } = first;
    const discovery = {
      kind: 'match' as const,
      language: commonLanguage(wishes.language, second.wishes.language),
    };
    // Talking is a choice, silence is a wish.
    const isSilent = [wishes.voice, second.wishes.voice].includes('off');
    const input = newRoomInput.parse({
      capacity: wishes.players,
      deckCount: wishes.decks,
      rules: rulesOf(wishes),
      salon: salons.find(playerId),
    });
    const room = newRoom(
      { ...personOf(playerId), awaited: true },
      { ...input, discovery, isSilent },
      now(),
      rights.listOf(playerId),
    );
    enterRoom(
      seat(first, () => rooms.add(room)),
      second,
    );
  };

  const findTable = (search: Search) => {
    const room = roomFor(search);
    const partner = room ? undefined : partnerFor(search);
    if (room) enterRoom(room.code, search);
    else if (partner) openRoom(partner, search);
  };

  /** Whoever has long been away holds up the others, and finds the search again. */
  const freePlace = (playerId: string, code: string) => {
    rooms.dismiss(playerId, FREED, false);
    leaveRoom(rooms, playerId, code);
    const found = searches.get(playerId)?.found;
    if (found) found.isTold = false;
  };

  /**
   * The searches that have ended in this room, if it may move as a whole: everybody is there and would sit with the
   * others again, nobody is talking, and the host has not closed it to have it as it is.
   */
  const companyOf = (room: RoomRecord): Search[] | undefined => {
    if (!room.admission.open || room.voices.length > 0) return undefined;
    const game = gameOf(room.capacity, room.deckCount, room.rules);
    const company: Search[] = [];
    for (const { id } of humansOf(room)) {
      const search = searches.get(id);
      const isReady = !isAway(room, id) && isPresent(id) && !isKeptApart(relations, room, id);
      if (search?.game !== game || !isReady) return undefined;
      company.push(search);
    }
    return company;
  };

  /** Two groups that have room for each other at one table would otherwise wait side by side. */
  const joinOthers = (room: RoomRecord) => {
    const company = isFull(room) ? undefined : companyOf(room);
    if (!company) return;
    const { length } = company;
    const hasPlaces = ({ participants, capacity }: RoomRecord) =>
      participants.length >= length && participants.length + length <= capacity;
    for (const other of rooms.awake()) {
      if (other.code === room.code || !hasPlaces(other)) continue;
      if (!company.every((search) => accepts(other, search))) continue;
      for (const search of company) {
        rooms.dismiss(search.playerId, MOVED, false);
        enterRoom(other.code, search);
      }
      rooms.tell(other.code, { type: 'news', sentence: JOINED });
      return;
    }
  };

  /** A group that waits for more players goes on searching, with each question of its pages. */
  rooms.onLook((playerId, code) => {
    see(playerId);
    const room = rooms.find(code);
    if (room?.discovery?.kind !== 'match' || room.game) return;
    // No page asks during a game: only whoever has waited for so long can tell that another one is asleep.
    const hasWaited = now() - seen.get(playerId)!.since > STRANGER_GRACE;
    const isTalking = (id: string) => room.voices.some((voice) => voice.id === id);
    const isAsleep = (id: string) => hasWaited && absenceOf(id) > STRANGER_GRACE && !isTalking(id);
    for (const { id } of humansOf(room)) if (isAsleep(id)) freePlace(id, code);
    joinOthers(rooms.find(code)!);
  });

  /** The search that goes on: a place that was given away before the page came to take it leaves it as it was. */
  const openSearch = (playerId: string): Search | undefined => {
    const search = searches.get(playerId);
    const isMissed = search?.found?.isTold === false && rooms.whereIs(playerId) !== search.found.roomCode;
    if (isMissed) search.found = undefined;
    return search?.found ? undefined : search;
  };

  const ticketOf = (playerId: string): MatchmakingTicket => {
    const room = rooms.find(rooms.whereIs(playerId) ?? '');
    if (room?.discovery?.kind === 'match') {
      const status = isAway(room, playerId) ? 'matched' : 'seated';
      return { status, roomCode: room.code, playersFound: room.participants.length };
    }
    const search = searches.get(playerId);
    if (!search || search.found) return { status: 'idle' };
    const { players, decks, language, voice } = search.wishes;
    return {
      status: 'searching',
      // Whoever fits sits at the same table at once.
      playersFound: 1,
      preferences: { players, decks, language, voice },
    };
  };

  const ask = (playerId: string) => {
    const search = openSearch(playerId);
    const isForgotten = absenceOf(playerId) > SEARCH_LIFE;
    see(playerId);
    if (search && isForgotten) searches.delete(playerId);
    else if (search) findTable(search);
    const found = searches.get(playerId)?.found;
    if (found) found.isTold = true;
    return ticketOf(playerId);
  };

  return {
    ask,
    search: (playerId, wishes, { leavesRoom, replacedRoom }) => {
      const ticket = ticketOf(playerId);
      if (ticket.roomCode && ticket.roomCode !== replacedRoom && !leavesRoom) return ticket;
      const isReplaced = replacedRoom !== undefined && replacedRoom === rooms.whereIs(playerId);
      (isReplaced ? requireFreedom : requireParting)(rooms, playerId, leavesRoom);
      leaveRoom(rooms, playerId);
      const game = gameOf(wishes.players, wishes.decks, rulesOf(wishes));
      const leftRoom = searches.get(playerId)?.found?.roomCode;
      // The searches stand in the order of time.
      searches.delete(playerId);
      searches.set(playerId, { playerId, wishes, game, since: now(), leftRoom });
      see(playerId);
      return ask(playerId);
    },
    cancel: (playerId) => {
      // Somebody may have been found a moment ago. Whose page hasn't come to the table yet is not taken there.
      const room = rooms.find(rooms.whereIs(playerId) ?? '');
      if (room && participantOf(room, playerId)?.awaited) leaveRoom(rooms, playerId, room.code);
      searches.delete(playerId);
      return ticketOf(playerId);
    },
  };
}
