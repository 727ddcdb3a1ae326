import { randomInt, randomUUID } from 'node:crypto';
import { subscribe } from 'node:diagnostics_channel';
import type { Socket } from 'node:net';
import { setTimeout as pause } from 'node:timers/promises';
import { type HeldRoom, takeMessage, takeRecord } from '../app/core/held-room';
import { pageId } from '../app/core/page-id';
import { createRoomConnection, type RoomConnectionOptions } from '../app/core/room-connection';
import { moveFor, player, type Reply, type TestPlayer } from '../server/test-kit';
import { VOICE_PROTOCOL } from '../shared/conversation';
import type { GameAction } from '../shared/game/types';
import { inTurn } from '../shared/protocol/crowd';
import type { RecordOnItsWay, Room, RoomMessage } from '../shared/protocol/room';
import type { Session } from '../shared/protocol/session';
import type { VoiceList, VoicePresence } from '../shared/protocol/talk';

/** The people in some of the rooms with which `load.ts` fills a server; it runs several such processes. */
export interface Party {
  origin: string;
  rooms: number;
  people: number;
  robots: number;
  /** Seconds that a person thinks, on average. */
  thinking: number;
  /** Behind which all of them play; without it everybody has one of their own. */
  address?: string;
  /** Seconds after which the line of a page breaks, on average. */
  breaking?: number;
}
const party: Party = JSON.parse(process.argv[2]!);
const { origin } = party;
/** So many rooms of this process open at a time. */
const AT_ONCE = 10;
const isRunning = () => true;
const about = (seconds: number) => (0.5 + Math.random()) * 1000 * seconds;

/** What has happened since the last report. */
const blank = () => ({
  /** How long each move took until the player's event stream brought it back, in milliseconds. */
  delays: [] as number[],
  sent: 0,
  refused: 0,
  frames: 0,
  /** How often a page was left with the older one of two moves. */
  outdated: 0,
  lost: 0,
  /** What came over the line, with all headers. */
  bytes: 0,
  /** Pages that are at their table now, and how long each had to wait for that, in milliseconds. */
  entries: [] as number[],
  /** How often a page had to tell its player that there is no place for them now. */
  turnedAway: 0,
});
export type Report = ReturnType<typeof blank>;
let report = blank();

/** How much of what each open connection has brought is reported already. */
const connections = new Map<Socket, number>();
subscribe('undici:client:connected', (message) => {
  const { socket } = message as { socket: Socket };
  connections.set(socket, 0);
  socket.once('close', () => {
    countBytes(socket);
    connections.delete(socket);
  });
});
function countBytes(socket: Socket): void {
  report.bytes += socket.bytesRead - connections.get(socket)!;
  connections.set(socket, socket.bytesRead);
}

/** Asks as a page does: in its turn. Whoever is turned away, or loses the line, tries again by hand. */
async function insist<T>(ask: () => Promise<Reply<T>>): Promise<T> {
  for (;;) {
    const reply = await inTurn(ask, ({ data }) => data, isRunning).catch(() => undefined);
    if (reply?.status === 200) return reply.data;
    if (!reply) report.lost++;
    else if (report.turnedAway++ < 3) console.error(`${reply.status} ${reply.data.error}`);
    await pause(2000);
  }
}

/** Somebody who opens the game for the first time, and what goes with all requests of that browser. */
async function newcomer(name: string): Promise<[TestPlayer, Record<string, string>]> {
  const headers = {
    'X-KV-Installation': randomUUID(),
    'X-Forwarded-For': party.address ?? `10.${randomInt(256)}.${randomInt(256)}.${randomInt(256)}`,
  };
  const stranger = await player(origin, name, {} as Session, headers);
  const session = await insist(() => stranger.post<Session>('/v1/session', { name }));
  return [await player(origin, name, session, headers), headers];
}

/** One player whose page holds the room as every page does, and who answers whenever the game waits for somebody. */
function play([one, headers]: Awaited<ReturnType<typeof newcomer>>, code: string): void {
  const awaited = new Map<number, number>();
  let acting = false;
  const held: HeldRoom = {};

  const say = async (message: RoomMessage) => {
    const id = randomUUID();
    const ask = () => one.post<Room | RecordOnItsWay>(`/v1/rooms/${code}/message`, message, id);
    const { status, data } = await inTurn(ask, ({ data }) => data, isRunning);
    if (status !== 200) throw new Error(`${message.type}: ${status} ${data.error}`);
    if (!('isOnItsWay' in data)) take(data);
  };
  const answer = async (move: number) => {
    const room = held.room!;
    const { game } = room;
    if (!game || acting || game.version !== move) return;
    acting = true;
    const sentAt = performance.now();
    const act = (action: GameAction) => {
      report.sent++;
      awaited.set(game.version + 1, sentAt);
      return say({ type: 'action', action, page: pageId });
    };
    try {
      if (game.phase === 'tournamentOver') {
        if (room.hostId === one.id) await say({ type: 'rematch-start' });
      } else if (game.phase === 'roundOver') {
        if (room.canStartNextRound) await act({ type: 'nextRound', version: game.version });
      } else if (room.canReclaim) await say({ type: 'reclaimTurn' });
      else if (room.turnPlayerId === one.id) await act(moveFor(game, one.id));
    } catch (error) {
      awaited.clear();
      if (report.refused++ < 3) console.error(String(error));
    }
    acting = false;
  };
  const take = (room: Room) => {
    const moveIn = (one: Room | undefined) =>
      (one?.tournamentId === room.tournamentId && one?.game?.version) || 0;
    const latest = Math.max(moveIn(held.room), moveIn(room));
    const isTaken = takeRecord(held, room);
    if (moveIn(held.room) < latest) report.outdated++;
    if (isTaken) setTimeout(answer, about(party.thinking), room.game?.version);
  };
  const hear = (room: Room) => {
    report.frames++;
    for (const [version, sentAt] of awaited) {
      if (!room.game || room.game.version < version) continue;
      report.delays.push(performance.now() - sentAt);
      awaited.delete(version);
    }
    take(room);
  };

  /** As soon as a page has its stream, it listens to the others. */
  const joinVoices = async () => {
    const presence: VoicePresence = { joined: true, page: pageId, protocol: VOICE_PROTOCOL, muted: true };
    const { status, data } = await one.post<VoiceList>(`/v1/rooms/${code}/voice/presence`, presence);
    if (status === 200) takeMessage(held, { type: 'voice-presence', ...data });
  };
  const online: RoomConnectionOptions['state']['online'] = { connection: 'disconnected' };
  let isConnected = false;
  const connection = createRoomConnection({
    state: { auths: { [origin]: one.session }, online },
    serverUrl: () => origin,
    session: async () => {},
    onRoom: (_, room) => hear(room),
    onMessage: (message) => takeMessage(held, message),
    onDisconnected: () => report.lost++,
    request: (address, options) =>
      fetch(address, { ...options, headers: { ...headers, ...options.headers } }),
  });
  connection.connect(code, () => {
    const wasConnected = isConnected;
    isConnected = online.connection === 'connected';
    if (!isConnected || wasConnected) return;
    joinVoices().catch(() => report.lost++);
    if (party.breaking) setTimeout(connection.reopen, about(party.breaking));
  });
}

async function openRoom(): Promise<void> {
  const names = Array.from({ length: party.people }, (_, index) => `Joueur ${index + 1}`);
  const openedAt = performance.now();
  const people = await Promise.all(names.map(newcomer));
  const [host, ...guests] = people.map(([one]) => one) as [TestPlayer, ...TestPlayer[]];
  const { code } = await insist(() => host.post('/v1/rooms', { pace: 'quick', capacity: 20 }));
  for (const guest of guests) await insist(() => guest.post(`/v1/rooms/${code}/join`));
  for (let robot = 0; robot < party.robots; robot++) await host.say(code, { type: 'addBot' });
  for (const one of people) {
    play(one, code);
    report.entries.push(performance.now() - openedAt);
  }
  await insist(() => host.post(`/v1/rooms/${code}/message`, { type: 'start' }));
}

process.on('message', () => {
  for (const socket of connections.keys()) countBytes(socket);
  process.send!(report);
  report = blank();
});
let waiting = party.rooms;
const openRooms = async () => {
  while (waiting-- > 0) await openRoom();
};
await Promise.all(Array.from({ length: AT_ONCE }, openRooms));
process.send!('open');
