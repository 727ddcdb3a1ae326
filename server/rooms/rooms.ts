import { randomBytes } from 'node:crypto';
import type { Writable } from 'node:stream';
import { resolveAutomaticTurns } from '../../shared/game';
import type { Room, StreamMessage } from '../../shared/protocol/room';
import type { VoiceList } from '../../shared/protocol/talk';
import { logError } from '../core/log';
import type { Timers } from '../core/timers';
import { nextEvent } from './automatic';
import { arrive, followTurn, stopTime } from './clock';
import { newListingId } from './new-room';
import { resumeSeat } from './play';
import { humansOf, isAttended, isAway, participantOf, type RoomRecord, type RoomWithoutCode } from './record';
import type { RoomStorage } from './storage';
import { openStream, type RoomStream } from './streams';
import { NO_RULES, type TalkRules } from './talk/rules';
import { followVoices, leaveVoices, voicesFor } from './talk/voices';
import { roomView } from './view';

const MINUTE = 60_000;
const IDLE_LIFE = 24 * 60 * MINUTE;
const KEEP_ALIVE = 10_000;
const RETRY = 5000;
/** By then the page that left the room has closed its stream; what is still open is another page. */
const FAREWELL = 2000;
/** More pages than a player has open; each stream holds memory, and the oldest gives way to the next one. */
const MOST_STREAMS = 20;

const EXCLUDED = 'L’hôte vous a fait quitter ce salon.';
const LEFT = 'Vous avez quitté ce salon.';
const EXPIRED = 'Ce salon s’est fermé après 24 heures sans activité.';

interface StreamOptions {
  zipped: boolean;
  /** Names the page that listens. */
  page?: string;
}

interface LiveRoom {
  record: RoomRecord;
  streams: Map<string, Set<RoomStream & { page?: string }>>;
  /** Calls off whatever would happen next by itself. */
  callOff: () => void;
  lastViewTime: number;
}

type Edit = (room: RoomRecord, now: number) => void;

export interface Rooms {
  find(code: string): RoomRecord | undefined;
  /** The room that newcomers enter with this code. */
  findByInvite(inviteCode: string): RoomRecord | undefined;
  all(): Iterable<RoomRecord>;
  /** The code of the one room that the player is in. */
  whereIs(playerId: string): string | undefined;
  /** Calls the listener when a player has got a place in a room. */
  onEnter(listener: (playerId: string, code: string) => void): void;
  add(record: RoomWithoutCode): RoomRecord;
  /** Applies an edit as a whole: on disk first, then told to every member. An edit that throws changes nothing. */
  change(code: string, edit: Edit): RoomRecord;
  /** Sends the members a message; an edit that comes with it is not told otherwise. */
  tell(code: string, message: StreamMessage, edit?: Edit): void;
  /** Sends a message to one player alone, who hears it while in a room. */
  tellPlayer(playerId: string, message: StreamMessage): void;
  /** Changes who takes part in live voice, of which the members hear by a message of its own. */
  changeVoices(code: string, memberId: string, edit: Edit): VoiceList;
  view(room: RoomRecord, viewerId: string): Room;
  /** Makes the response an event stream of the member, compressed or not. The returned function ends it. */
  listen(code: string, memberId: string, response: Writable, options: StreamOptions): () => void;
  /** Notes that the page behind a stream is still there; false when that stream is closed. */
  hear(code: string, memberId: string, streamId: string): boolean;
  close(): void;
}

export function createRooms(storage: RoomStorage, timers: Timers, talkRules: TalkRules = NO_RULES): Rooms {
  const rooms = new Map<string, LiveRoom>();
  /** The codes that newcomers enter with, and the rooms that they lead to. */
  const invites = new Map<string, string>();
  const whereabouts = new Map<string, string>();
  const enterListeners: ((playerId: string, code: string) => void)[] = [];
  let closed = false;

  /** Neither a room's own code nor one that newcomers use. */
  const freeCode = () => {
    for (;;) {
      const code = randomBytes(3).toString('hex').toUpperCase();
      if (!rooms.has(code) && !invites.has(code)) return code;
    }
  };

  /** Later than the time of every earlier view, so that a page can tell which of two is newer. */
  const nextViewTime = (room: LiveRoom | undefined) => {
    if (!room) return timers.now();
    room.lastViewTime = Math.max(timers.now(), room.lastViewTime + 1);
    return room.lastViewTime;
  };

  const send = (room: LiveRoom, id: string, message: StreamMessage) => {
    for (const stream of room.streams.get(id) ?? []) stream.send(message);
  };

  const broadcast = (room: LiveRoom, message: StreamMessage) => {
    const authorId = message.type === 'chat' ? message.message.authorId : undefined;
    for (const id of room.streams.keys()) {
      if (!authorId || id === authorId || !talkRules.isBlocked(id, authorId)) send(room, id, message);
    }
  };

  const viewOf = (record: RoomRecord, viewerId: string, time: number) =>
    roomView(record, viewerId, time, talkRules);

  const voiceList = (room: LiveRoom, viewerId: string): VoiceList => ({
    participants: voicesFor(room.record, viewerId, talkRules),
    serverTime: nextViewTime(room),
  });

  const tellVoices = (room: LiveRoom, before: RoomRecord) => {
    for (const id of room.streams.keys()) {
      const known = JSON.stringify(voicesFor(before, id, talkRules));
      const list = voiceList(room, id);
      if (JSON.stringify(list.participants) !== known) send(room, id, { type: 'voice-presence', ...list });
    }
  };

  const publish = (room: LiveRoom) => {
    const time = nextViewTime(room);
    for (const [id, streams] of room.streams) {
      if (!participantOf(room.record, id)) continue;
      const message = { type: 'room', room: viewOf(room.record, id, time) } as const;
      for (const stream of streams) stream.send(message);
    }
  };

  const noteWhereabouts = (record: RoomRecord) => {
    for (const { id } of humansOf(record)) {
      if (whereabouts.get(id) === record.code) continue;
      whereabouts.set(id, record.code);
      for (const listener of enterListeners) listener(id, record.code);
    }
  };

  const dismiss = (room: LiveRoom, id: string, reason: string) => {
    for (const stream of room.streams.get(id) ?? []) {
      stream.send({ type: 'discovery-closed', code: room.record.code, reason });
      stream.close();
    }
  };

  const dismissFormerMembers = (room: LiveRoom, before: RoomRecord) => {
    for (const { id } of humansOf(before)) {
      if (participantOf(room.record, id)) continue;
      if (whereabouts.get(id) === before.code) whereabouts.delete(id);
      if (room.record.excludedIds.includes(id)) dismiss(room, id, EXCLUDED);
      else {
        timers.after(FAREWELL, () => {
          if (!participantOf(room.record, id)) dismiss(room, id, LEFT);
        });
      }
    }
  };

  const remove = (room: LiveRoom, reason: string) => {
    const { code } = room.record;
    room.callOff();
    rooms.delete(code);
    invites.delete(room.record.inviteCode);
    storage.remove(code);
    for (const { id } of humansOf(room.record)) {
      if (whereabouts.get(id) === code) whereabouts.delete(id);
      dismiss(room, id, reason);
    }
  };

  /** A change that nobody asked for, so that nobody could hear of its failure either. */
  const applyUnasked = (room: LiveRoom, edit: Edit, again: () => void) => {
    try {
      apply(room, edit);
      publish(room);
    } catch (error) {
      logError(`Room ${room.record.code} tries again in a moment`, error);
      return timers.after(RETRY, again);
    }
  };

  const waitForNext = (room: LiveRoom) => {
    room.callOff();
    const event = nextEvent(room.record);
    if (!event) return;
    room.callOff = timers.after(Math.max(0, event.at - timers.now()), () => {
      const callOff = applyUnasked(room, event.happen, () => waitForNext(room));
      if (callOff) room.callOff = callOff;
    });
  };

  const apply = (room: LiveRoom, edit: Edit) => {
    const now = timers.now();
    const before = room.record;
    const record = { ...before };
    edit(record, now);
    record.inviteCode ||= freeCode();
    followTurn(before, record, now);
    stopTime(record, now);
    followVoices(record);
    storage.save(before, record);
    room.record = record;
    noteWhereabouts(record);
    invites.delete(before.inviteCode);
    invites.set(record.inviteCode, record.code);
    dismissFormerMembers(room, before);
    if (JSON.stringify(record.conversation) !== JSON.stringify(before.conversation)) {
      const { hostId, conversation } = record;
      broadcast(room, { type: 'conversation-policy', hostId, conversation });
    }
    if (before.voices.length || record.voices.length) tellVoices(room, before);
    if (humansOf(record).length === 0) remove(room, LEFT);
    else waitForNext(room);
  };

  /** A change that somebody asked for, and that therefore keeps the room from ending as idle. */
  const applyRequest = (room: LiveRoom, edit: Edit) =>
    apply(room, (record, now) => {
      edit(record, now);
      if (now - record.usedAt >= MINUTE) record.usedAt = now;
    });

  const install = (record: RoomRecord) => {
    const room: LiveRoom = { record, streams: new Map(), callOff: () => {}, lastViewTime: 0 };
    rooms.set(record.code, room);
    noteWhereabouts(record);
    invites.set(record.inviteCode, record.code);
  };

  const get = (code: string) => {
    const room = rooms.get(code);
    if (!room) throw new Error(`There is no room ${code}`);
    return room;
  };

  const hangUp = (room: LiveRoom, id: string, stream: RoomStream) => {
    const streams = room.streams.get(id);
    streams?.delete(stream);
    if (streams?.size === 0) room.streams.delete(id);
    noteAbsence(room, id);
  };

  /** The player's last page has gone, or the one that had the voice. */
  const noteAbsence = (room: LiveRoom, id: string) => {
    const isOver = closed || rooms.get(room.record.code) !== room || !participantOf(room.record, id);
    if (isOver || isAway(room.record, id)) return;
    const pages = [...(room.streams.get(id) ?? [])].map(({ page }) => page);
    const voice = room.record.voices.find((one) => one.id === id);
    const isSilent = voice !== undefined && !pages.includes(voice.page);
    if (pages.length > 0 && !isSilent) return;
    const edit: Edit = (record, now) => {
      if (isSilent) leaveVoices(record, id, voice.page);
      if (pages.length === 0) record.away = { ...record.away, [id]: now };
    };
    applyUnasked(room, edit, () => noteAbsence(room, id));
  };

  const every = (ms: number, task: () => void) => {
    const run = () => {
      if (closed) return;
      timers.after(ms, run);
      try {
        task();
      } catch (error) {
        // A full disk, for one, must not end every table.
        logError('The upkeep of the rooms has failed', error);
      }
    };
    timers.after(ms, run);
  };

  /** Nobody is connected after a start: everybody's time stands still since the server went away. */
  const restore = (record: RoomRecord, stoppedAt: number) => {
    const away = Object.fromEntries(humansOf(record).map(({ id }) => [id, stoppedAt]));
    const restored: RoomRecord = {
      ...record,
      // Rooms written by an earlier version of this program lack what came later.
      listingId: record.listingId ?? newListingId(),
      entryRequests: record.entryRequests ?? [],
      inviteCode: record.inviteCode ?? record.code,
      voices: [],
      game: record.game && resolveAutomaticTurns(record.game),
      away: { ...away, ...record.away },
      stoppedAt: record.stoppedAt ?? stoppedAt,
    };
    // A damaged record shows here, and not once its players are back.
    for (const { id } of humansOf(restored)) viewOf(restored, id, stoppedAt);
    install(restored);
  };

  const lastAlive = storage.lastAlive() ?? 0;
  storage.load((record) => restore(record, lastAlive));
  every(KEEP_ALIVE, () => {
    for (const room of rooms.values())
      for (const streams of room.streams.values()) for (const stream of streams) stream.keepAlive();
  });
  every(1000, () => {
    if ([...rooms.values()].some(({ record }) => isAttended(record))) storage.noteAlive(timers.now());
  });
  /** Players whom a search has brought together don't come back to a room that all of them have left. */
  const isForsaken = ({ discovery, game, stoppedAt }: RoomRecord) =>
    discovery?.kind === 'match' && !game && stoppedAt !== null && timers.now() - stoppedAt > 10 * MINUTE;

  every(10 * MINUTE, () => {
    for (const room of [...rooms.values()])
      if (timers.now() - room.record.usedAt > IDLE_LIFE || isForsaken(room.record)) remove(room, EXPIRED);
  });

  return {
    find: (code) => rooms.get(code)?.record,
    all: function* () {
      for (const { record } of rooms.values()) yield record;
    },
    findByInvite: (inviteCode) => rooms.get(invites.get(inviteCode) ?? '')?.record,
    whereIs: (playerId) => whereabouts.get(playerId),
    onEnter: (listener) => void enterListeners.push(listener),
    add: (input) => {
      const code = freeCode();
      const record = { code, inviteCode: code, ...input };
      storage.save({}, record);
      install(record);
      return record;
    },
    change: (code, edit) => {
      const room = get(code);
      applyRequest(room, edit);
      publish(room);
      return room.record;
    },
    tell: (code, message, edit) => {
      const room = get(code);
      if (edit) applyRequest(room, edit);
      broadcast(room, message);
    },
    tellPlayer: (playerId, message) => {
      const room = rooms.get(whereabouts.get(playerId) ?? '');
      if (room) send(room, playerId, message);
    },
    changeVoices: (code, memberId, edit) => {
      const room = get(code);
      applyRequest(room, edit);
      return voiceList(room, memberId);
    },
    view: (record, viewerId) => viewOf(record, viewerId, nextViewTime(rooms.get(record.code))),
    listen: (code, memberId, response, { zipped, page }) => {
      const room = get(code);
      const stream = { ...openStream(response, zipped, () => hangUp(room, memberId, stream)), page };
      const streams = room.streams.get(memberId) ?? new Set();
      room.streams.set(memberId, streams.add(stream));
      if (streams.size > MOST_STREAMS) [...streams][0]!.close();
      if (isAway(room.record, memberId)) {
        applyRequest(room, (record, now) => {
          arrive(record, memberId, now);
          resumeSeat(record, memberId);
        });
        publish(room);
      } else {
        stream.send({ type: 'room', room: viewOf(room.record, memberId, nextViewTime(room)) });
      }
      // A page that answers once is expected to go on: even one that is lost in its first seconds is missed.
      stream.keepAlive();
      return stream.close;
    },
    hear: (code, memberId, streamId) => {
      const stream = [...(get(code).streams.get(memberId) ?? [])].find(({ id }) => id === streamId);
      stream?.hear();
      return stream !== undefined;
    },
    close: () => {
      closed = true;
      storage.noteAlive(timers.now());
      for (const room of rooms.values()) room.callOff();
    },
  };
}
