import type { Writable } from 'node:stream';
import type { RecordOnItsWay, Room, SocialMessage } from '../../shared/protocol/room';
import type { VoiceList } from '../../shared/protocol/talk';
import type { Timers } from '../core/timers';
import { createTurns } from '../core/turns';
import { applyRequest, type Edit } from './changing';
import { hear, hearAction, listen, type StreamOptions } from './listening';
import { freeCode, install, type LiveRooms, noteNewcomers } from './live';
import type { RoomPeople } from './people';
import type { RoomRecord, RoomWithoutCode } from './record';
import { findRoom, roomAt, wakeLastLeft } from './sleeping';
import type { Glance, RoomStorage } from './storage';
import { NO_RULES, type TalkRules } from './talk/rules';
import { broadcast, dismiss, publish, send, timeIn, viewFor, voiceList } from './telling';
import { startUpkeep } from './upkeep';
import { roomView } from './view';

export interface Rooms extends RoomPeople, Pick<TalkRules, 'isBlocked'> {
  find(code: string): RoomRecord | undefined;
  /** The room that newcomers enter with this code. */
  findByInvite(inviteCode: string): RoomRecord | undefined;
  /** The rooms in which somebody is, or was a short while ago. There may be any number of others. */
  awake(): Iterable<RoomRecord>;
  isAwake(code: string): boolean;
  /** What somebody outside may be told of the room, which need not wake for that. */
  glance(code: string): Glance | undefined;
  /** Since when nobody is in the room; nothing while somebody is. The room need not wake for that. */
  leftAt(code: string): number | undefined;
  /** Calls the listener when a player has got a place in a room. */
  onEnter(listener: (playerId: string, code: string) => void): void;
  /** Calls the listener when a member's page asks how the room stands, as it does while it is seen and no game runs. */
  onLook(listener: (playerId: string, code: string) => void): void;
  noteLook(playerId: string, code: string): void;
  add(record: RoomWithoutCode): RoomRecord;
  /** Applies an edit as a whole: on disk first, then told to every member. An edit that throws changes nothing. */
  change(code: string, edit: Edit): RoomRecord;
  /** Sends the members a message; an edit that comes with it is not told otherwise. */
  tell(code: string, message: SocialMessage, edit?: Edit): void;
  /** Sends a message to one player alone, who hears it while in a room. */
  tellPlayer(playerId: string, message: SocialMessage): void;
  /** Closes the player's pages of the room, and says why. */
  dismiss(playerId: string, reason: string, keepsSeat: boolean): void;
  /** Changes who takes part in live voice, of which the members hear by a message of its own. */
  changeVoices(code: string, memberId: string, edit: Edit): VoiceList;
  /** A moment of the room's own time, later than all that its members know. */
  timeIn(code: string): number;
  /** The room as it is now, or as it was when it was closed. */
  view(room: RoomRecord, viewerId: string): Room;
  /** Makes the response an event stream of the member, compressed or not. The returned function ends it. */
  listen(code: string, memberId: string, response: Writable, options: StreamOptions): () => void;
  /** Notes that the page behind a stream is still there; false when that stream is closed. */
  hear(code: string, memberId: string, streamId: string): boolean;
  /** Notes that a page has acted; tells which record of the room its stream is bringing it, if any. */
  hearAction(code: string, memberId: string, page: string): RecordOnItsWay | undefined;
  close(): void;
}

/** The rooms as the rest of the server knows them. */
export function createRooms(
  storage: RoomStorage,
  timers: Timers,
  turns = createTurns(timers),
  talkRules: TalkRules = NO_RULES,
): Rooms {
  const rooms: LiveRooms = {
    storage,
    timers,
    turns,
    talkRules,
    byCode: new Map(),
    enterListeners: [],
    lookListeners: [],
    woken: 0,
    closed: false,
  };
  const { byCode } = rooms;
  const { whereIs, placesOf, roomsWithWordsOf } = storage;
  wakeLastLeft(rooms);
  startUpkeep(rooms);

  const find = (code: string) => findRoom(rooms, code)?.record;
  /** Nobody listens in a room that sleeps. */
  const whereAwake = (playerId: string) => byCode.get(whereIs(playerId) ?? '');

  return {
    isBlocked: talkRules.isBlocked,
    find,
    findByInvite: (inviteCode) => find(storage.findByInvite(inviteCode) ?? ''),
    awake: function* () {
      for (const code of byCode.keys()) yield find(code)!;
    },
    isAwake: (code) => byCode.has(code),
    glance: (code) => byCode.get(code)?.record ?? storage.glance(code),
    leftAt: storage.leftAt,
    whereIs,
    placesOf,
    roomsWithWordsOf,
    onEnter: (listener) => void rooms.enterListeners.push(listener),
    onLook: (listener) => void rooms.lookListeners.push(listener),
    noteLook: (playerId, code) => {
      for (const listener of rooms.lookListeners) listener(playerId, code);
    },
    add: (input) => {
      const code = freeCode(rooms);
      const record = { code, inviteCode: code, ...input };
      storage.save({}, record);
      install(rooms, record);
      noteNewcomers(rooms, { participants: [] }, record);
      return record;
    },
    change: (code, edit) => {
      const room = roomAt(rooms, code);
      applyRequest(rooms, room, edit);
      publish(rooms, room);
      return room.record;
    },
    tell: (code, message, edit) => {
      const room = roomAt(rooms, code);
      if (edit) applyRequest(rooms, room, edit);
      broadcast(rooms, room, message);
    },
    tellPlayer: (playerId, message) => {
      const room = whereAwake(playerId);
      if (room) send(room, playerId, message);
    },
    dismiss: (playerId, reason, keepsSeat) => {
      const room = whereAwake(playerId);
      if (room) dismiss(room, playerId, reason, keepsSeat);
    },
    changeVoices: (code, memberId, edit) => {
      const room = roomAt(rooms, code);
      applyRequest(rooms, room, edit);
      return voiceList(rooms, room, memberId);
    },
    timeIn: (code) => timeIn(rooms, roomAt(rooms, code)),
    view: (record, viewerId) => {
      const room = byCode.get(record.code);
      return room ? viewFor(rooms, room, viewerId) : roomView(record, viewerId, timers.now(), talkRules);
    },
    listen: (...asked) => listen(rooms, ...asked),
    hear: (...asked) => hear(rooms, ...asked),
    hearAction: (...asked) => hearAction(rooms, ...asked),
    close: () => {
      rooms.closed = true;
      storage.noteAlive(timers.now());
      for (const room of byCode.values()) room.callOff();
    },
  };
}
