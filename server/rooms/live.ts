import { randomBytes } from 'node:crypto';
import type { Timers } from '../core/timers';
import type { Asker, Turns } from '../core/turns';
import { type EntryRequest, humansOf, type RoomRecord } from './record';
import type { RoomStorage } from './storage';
import type { RoomStream } from './streams';
import type { TalkRules } from './talk/rules';

/** An open event stream, and the page that listens to it. */
export type PageStream = RoomStream & {
  /** Who listens, and where. */
  listener: Asker;
  page?: string;
  /** When the page is next asked whether it is still there. */
  askAt: number;
};

/** A room, and what the server holds for it only while it runs. */
export interface LiveRoom {
  record: RoomRecord;
  /** The open streams of each member. */
  streams: Map<string, Set<PageStream>>;
  /** Calls off whatever would happen next by itself. */
  callOff: () => void;
  /** The room's own time: the latest moment of which somebody was told. */
  time: number;
  /** When the members were last shown the room, by the computer's own clock, and whether they soon will be again. */
  publishedAt: number;
  isShownSoon: boolean;
  /** The room's own time then. The records that the streams bring are later. */
  publishedTime: number;
}

/** All rooms of the server. The functions of this folder that change or tell something are handed this record. */
export interface LiveRooms {
  readonly storage: RoomStorage;
  readonly timers: Timers;
  readonly turns: Turns;
  readonly talkRules: TalkRules;
  readonly byCode: Map<string, LiveRoom>;
  /** The codes that newcomers enter with, and the rooms that they lead to. */
  readonly invites: Map<string, string>;
  /** The one room that each player is in. */
  readonly whereabouts: Map<string, string>;
  readonly enterListeners: ((playerId: string, code: string) => void)[];
  readonly lookListeners: ((playerId: string, code: string) => void)[];
  /** The server is going down. */
  closed: boolean;
}

export function roomAt(rooms: LiveRooms, code: string): LiveRoom {
  const room = rooms.byCode.get(code);
  if (!room) throw new Error(`There is no room ${code}`);
  recordNow(rooms, room);
  return room;
}

/** The room without the requests whose time is up: a place that was kept is free then, whoever is there to see it. */
export function recordNow({ timers }: LiveRooms, room: LiveRoom): RoomRecord {
  const { record } = room;
  const isOpen = ({ expiresAt }: EntryRequest) => expiresAt > timers.now();
  if (!record.entryRequests.every(isOpen)) {
    room.record = { ...record, entryRequests: record.entryRequests.filter(isOpen) };
  }
  return room.record;
}

/** Neither a room's own code nor one that newcomers use. */
export function freeCode({ byCode, invites }: LiveRooms): string {
  for (;;) {
    const code = randomBytes(3).toString('hex').toUpperCase();
    if (!byCode.has(code) && !invites.has(code)) return code;
  }
}

export function install(rooms: LiveRooms, record: RoomRecord): void {
  const room: LiveRoom = {
    record,
    streams: new Map(),
    callOff: () => {},
    time: 0,
    publishedAt: -Infinity,
    isShownSoon: false,
    publishedTime: 0,
  };
  rooms.byCode.set(record.code, room);
  noteMembers(rooms, record);
  rooms.invites.set(record.inviteCode, record.code);
}

/** Whoever is new in the room is in no other one. */
export function noteMembers({ whereabouts, enterListeners }: LiveRooms, record: RoomRecord): void {
  for (const { id } of humansOf(record)) {
    if (whereabouts.get(id) === record.code) continue;
    whereabouts.set(id, record.code);
    for (const listener of enterListeners) listener(id, record.code);
  }
}

/** The player has left the room with this code, and may have entered another one already. */
export function forgetMember({ whereabouts }: LiveRooms, id: string, code: string): void {
  if (whereabouts.get(id) === code) whereabouts.delete(id);
}
