import { randomBytes } from 'node:crypto';
import type { Timers } from '../core/timers';
import type { Asker, Turns } from '../core/turns';
import { humansOnlyIn, type RoomRecord } from './record';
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

/** The rooms of the server. The functions of this folder that change or tell something are handed this record. */
export interface LiveRooms {
  readonly storage: RoomStorage;
  readonly timers: Timers;
  readonly turns: Turns;
  readonly talkRules: TalkRules;
  /** Those that are awake. The storage knows the others as well. */
  readonly byCode: Map<string, LiveRoom>;
  readonly enterListeners: ((playerId: string, code: string) => void)[];
  readonly lookListeners: ((playerId: string, code: string) => void)[];
  /** The bytes of all rooms that have woken since it was last looked which may sleep. */
  woken: number;
  /** The server is going down. */
  closed: boolean;
}

/** Neither a room's own code nor one that newcomers use. */
export function freeCode({ storage }: LiveRooms): string {
  for (;;) {
    const code = randomBytes(3).toString('hex').toUpperCase();
    if (!storage.isTaken(code)) return code;
  }
}

export function install({ byCode }: LiveRooms, record: RoomRecord): LiveRoom {
  const room: LiveRoom = {
    record,
    streams: new Map(),
    callOff: () => {},
    time: 0,
    publishedAt: -Infinity,
    isShownSoon: false,
    publishedTime: 0,
  };
  byCode.set(record.code, room);
  return room;
}

/** Tells who has come into the room. */
export function noteNewcomers(
  { enterListeners }: LiveRooms,
  before: Pick<RoomRecord, 'participants'>,
  record: RoomRecord,
): void {
  for (const { id } of humansOnlyIn(record, before))
    for (const listener of enterListeners) listener(id, record.code);
}
