/*
 * Plays a random evening of ten people on two game servers at once and expects both to answer
 * alike. Dice with a known seed choose who does what; each deed is asked of both servers, and the
 * second answer is put into the names of the first one before the two are compared. People, codes
 * and pages are therefore kept under the first server's names and translated on the way to the
 * second. Now and then what the open pages show and what the second server has saved are checked
 * as well.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { PassThrough } from 'node:stream';
import { expect, it, onTestFinished, vi } from 'vitest';
import type { DirectoryPage, DirectoryRow, OwnRequests } from '../shared/protocol/discovery';
import type { GameInvitation, PresenceReply } from '../shared/protocol/people';
import type { Room, RoomMessage } from '../shared/protocol/room';
import type { Session } from '../shared/protocol/session';
import { createGameServer } from './app';
import { readStore } from './core/database';
import type { Timers } from './core/timers';
import { isQualified, participantOf, type RoomRecord } from './rooms/record';
import type * as Storage from './rooms/storage';
import { manualTimers, moveFor, PASSWORD } from './test-kit';

const SECOND = 1000;

/** What two servers would otherwise leave to chance, and how large the next one takes its rooms for. */
const given = vi.hoisted(() => ({ seed: 1, roomSize: 0 }));
// Both servers must deal the same cards, so the seed is whatever the current step has set, however
// often it is asked for, and shuffling again changes nothing.
vi.mock('./rooms/secrecy', () => ({
  secretSeed: () => given.seed,
  dealAgain: <Game>(game: Game) => game,
  reshuffleBank: <Game>(game: Game) => game,
}));
// All of the real storage stays but the size of a room. It is read once, when a server is created,
// so two servers in one process can take their rooms for differently large.
vi.mock('./rooms/storage', async (original) => {
  const { roomStorage } = await original<typeof Storage>();
  return {
    roomStorage: (store: never) => {
      const { roomSize } = given;
      return { ...roomStorage(store), sizeOf: () => roomSize };
    },
  };
});

/** The same numbers for the same seed. */
function diceOf(seed: number) {
  let state = seed;
  const roll = () => {
    // The shifts and the bitwise or keep everything within 32 bits, and the last shift makes it
    // unsigned, so that a roll is at least 0 and always less than 1.
    state = (state + 0x6d2b79f5) | 0;
    let mixed = Math.imul(state ^ (state >>> 15), 1 | state);
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed;
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32;
  };
  // Whole numbers from 0 up to but not including the end: a roll of 0.99 with an end of 4 gives 3.
  const below = (end: number) => Math.floor(roll() * end);
  return {
    below,
    maybe: (chance: number) => roll() < chance,
    // The list must not be empty, or this gives undefined in spite of its type.
    one: <T>(of: readonly T[]) => of[below(of.length)]!,
  };
}

interface Reply {
  status: number;
  data: unknown;
}
type Page = PassThrough & { latest?: Room };

/** A server whose time passes when the test says so, and which can be started again. */
function house(roomSize: number) {
  const data = mkdtempSync(join(tmpdir(), 'korvane-evenings-'));
  const timers = manualTimers();
  let lives = 0;
  // Each start gets a number of its own. What an earlier life has put off still comes due in the
  // shared timers, but finds another number and does nothing, as if its process had ended.
  const start = () => {
    const life = ++lives;
    const after: Timers['after'] = (ms, task) => timers.after(ms, () => life === lives && task());
    // It has to be set before the server is created, which reads it then.
    given.roomSize = roomSize;
    return createGameServer({ data, timers: { ...timers, after } });
  };
  let game = start();
  const incoming = { socket: { remoteAddress: '127.0.0.1' }, headers: {} };
  // Asks the server directly, without a network. With an outgoing page the answer is a stream that
  // goes to that page, so there is no JSON to read unless the request was refused.
  const ask = async (token: string, path: string, body?: string, outgoing?: Page): Promise<Reply> => {
    const method = body ? 'POST' : 'GET';
    const headers = { Authorization: `Bearer ${token}` };
    const request = new Request(`http://localhost${path}`, { method, headers, body });
    const reply = await game.api.fetch(request, { incoming, outgoing } as never);
    return { status: reply.status, data: outgoing && reply.ok ? null : await reply.json() };
  };
  onTestFinished(() => {
    game.close();
    rmSync(data, { recursive: true });
  });
  return {
    ask,
    pass: (ms: number) => {
      // In a long time little happens.
      if (ms > 1000 * SECOND) timers.skip(ms - SECOND);
      timers.pass(Math.min(ms, 1000 * SECOND));
    },
    open: async (token: string, code: string): Promise<[Reply, Page]> => {
      // A stream in memory plays the part of the response; the two empty functions are there
      // because a plain stream lacks them.
      const page: Page = Object.assign(new PassThrough(), { writeHead: () => {}, flushHeaders: () => {} });
      page.on('data', (frame) => {
        // Only what begins with data counts, and of that only the latest room is kept, so a page
        // always holds what a player would see now.
        const told = /^data: (.*)/.exec(String(frame))?.[1];
        const message = told && JSON.parse(told);
        if (message?.type === 'room') page.latest = message.room;
      });
      return [await ask(token, `/v1/rooms/${code}/events`, undefined, page), page];
    },
    // The folder and the timers stay, so the next life begins with what the former one has saved,
    // at the same time of day.
    restart: () => {
      game.close();
      game = start();
    },
    // Reads the database itself rather than asking the server, so rooms that are asleep are found
    // too. Each field of a room has a row of its own, and the rows with the same code are put
    // together again.
    rooms: () => {
      const store = readStore(data);
      const fields = store.prepare('SELECT code, field, value FROM room_fields').all();
      store.close();
      const rooms: Record<string, RoomRecord> = {};
      for (const { code, field, value } of fields as Record<'code' | 'field' | 'value', string>[])
        Object.assign((rooms[code] ??= {} as RoomRecord), { [field]: JSON.parse(value) });
      return Object.values(rooms);
    },
  };
}

/** Ids, codes and tokens: what one server calls so, the other one calls otherwise. */
const NAME = /[\w.-]{6,}/g;
/**
 * Nothing may be left over: "ABCDEF" is a name, while "Salut" is too short and a sentence keeps
 * its spaces.
 */
const isName = (text: string) => text.replace(NAME, '') === '';
/** The rooms' own time goes on by a millisecond with each look. */
const TIMES = ['serverTime', 'createdAt'];

/**
 * Id, token and code are those of the first server, and have to be translated before the second
 * one is asked.
 */
interface Person extends Session {
  name: string;
  /** One on each server. */
  pages: [Page, Page][];
  /** The room that the player's pages know. */
  code?: string;
}

/**
 * Two servers are asked the same, and must answer alike: one on which everything stays awake, and one on which rooms fall
 * asleep as soon as they may. That one is also killed now and then, or else brings strangers together, whose searches no
 * restart survives.
 */
async function evening(seed: number, steps: number, isKilled: boolean): Promise<void> {
  const { below, maybe, one } = diceOf(seed);
  // Rooms of size 0 never weigh anything, so this is the server that shows how it should be.
  const calm = house(0);
  const restless = house(isKilled ? 11_000_000 : 4_000_000);
  let isChecking = false;
  const log: string[] = [];
  // The last twelve entries go into the message of a failure, to show what led to it.
  const story = () => log.slice(-12).join('\n');

  // From each name on the first server to its counterpart on the second. Names not met yet are
  // left as they are.
  const twins = new Map<string, string>();
  const translate = (text: string) => text.replace(NAME, (name) => twins.get(name) ?? name);
  /** What the second server says in the words of the first one. */
  const inWordsOf = (first: unknown, second: unknown): unknown => {
    if (typeof first === 'string' && typeof second === 'string') {
      // The first time two names stand in the same place they become a pair for the whole evening.
      // If "room-a1" has been paired with "room-b7", then "room-b7" is read as "room-a1" from then
      // on, and anything else in that place stays as it is and fails the comparison.
      if (first !== second && !twins.has(first) && isName(first) && isName(second)) twins.set(first, second);
      return twins.get(first) === second ? first : second;
    }
    // Numbers, and whatever has no counterpart, stay as they are, so that the comparison itself
    // shows the difference.
    if (!first || !second || typeof first !== 'object' || typeof second !== 'object') return second;
    if (Array.isArray(second)) return second.map((part, at) => inWordsOf((first as unknown[])[at], part));
    const parts = Object.entries(second).map(([key, part]) => {
      const other = (first as Record<string, unknown>)[key];
      return [key, TIMES.includes(key) ? other : inWordsOf(other, part)];
    });
    return Object.fromEntries(parts);
  };
  // Refusals must be alike too, but give undefined, so that callers go on only after a success.
  // What they get are the first server's data.
  const compare = <T>(first: Reply, second: Reply): T | undefined => {
    expect({ ...second, data: inWordsOf(first.data, second.data) }, story()).toEqual(first);
    return first.status === 200 ? (first.data as T) : undefined;
  };
  const pass = (ms: number) => {
    log.push(`${ms} ms pass`);
    for (const server of [calm, restless]) server.pass(ms);
  };
  // Every request that can change a room for both goes through here or through a like pair of
  // calls. A step that asked only one server would make them drift apart.
  const ask = async <T = Room>(token: string, path: string, body?: object): Promise<T | undefined> => {
    const text = body && JSON.stringify(body);
    log.push(`${path} ${text ?? ''}`);
    // Both requests have begun before either is awaited, so time can pass for both while they are
    // under way.
    const replies = [
      calm.ask(token, path, text),
      restless.ask(translate(token), translate(path), text && translate(text)),
    ];
    // While the request is read its room may fall asleep.
    if (!isChecking && maybe(0.05)) pass(SECOND);
    const [first, second] = await Promise.all(replies);
    return compare<T>(first!, second!);
  };

  // Everybody begins with a session; a member then registers with its token and goes on with the
  // session that this returns.
  const arrive = async (name: string, isMember: boolean): Promise<Person> => {
    let session = (await ask<Session>('', '/v1/session', { name }))!;
    if (isMember) {
      const form = { name, password: PASSWORD, confirmation: PASSWORD, consent: true };
      session = (await ask<Session>(session.token, '/v1/account/register', {
        ...form,
        email: `${name}@exemple.fr`,
      }))!;
    }
    return { ...session, name, pages: [] };
  };
  const people: Person[] = [];
  for (let number = 0; number < 10; number++)
    people.push(await arrive(`Player${number}`, !isKilled && number < 5));
  // Joining draws from this list, perhaps before anybody has opened a room, so it must not begin
  // empty.
  const codes = ['ABCDEF'];
  /** Pages that are open on the home screen: whose they are, and where each server has said last that a game of theirs runs. */
  const devices = ['phone', 'tablet', 'desktop'].map((clientId) => ({
    clientId,
    sequence: 0,
    owner: '',
    tables: [] as (string | null | undefined)[],
  }));

  // Whoever has no room yet asks for one called "undefined", and the servers must agree on that
  // answer as well.
  const look = ({ token, code }: Person) => ask(token, `/v1/rooms/${code}/presence`);
  const say = ({ token, code }: Person, message: RoomMessage) =>
    ask(token, `/v1/rooms/${code}/message`, message);
  const open = async (person: Person) => {
    const { name, token, code, pages } = person;
    // At most three pages for each person, as if on several devices.
    if (!code || pages.length > 2) return;
    log.push(`${name} opens ${code}`);
    const [first, mine] = await calm.open(token, code);
    const [second, other] = await restless.open(translate(token), translate(code));
    compare(first, second);
    // The two pages are kept as a pair, so that they are later closed together on both servers.
    if (first.status === 200) pages.push([mine, other]);
  };
  const hangUp = async ({ name, pages }: Person) => {
    log.push(`${name} goes`);
    for (const page of pages.splice(0).flat()) page.destroy();
    // The streams tell of their closing only after this code has given way, so the servers learn
    // of it before the next deed.
    await new Promise(setImmediate);
  };
  const enter = async (person: Person, way: string, wishes: object = {}) => {
    const room = await ask(person.token, way, { ...wishes, leavesRoom: maybe(0.3) });
    if (!room) return;
    person.code = room.code;
    // A room may be known by two codes. Both are remembered once, for others to try.
    for (const code of [room.code, room.inviteCode ?? room.code]) if (!codes.includes(code)) codes.push(code);
    if (maybe(0.8)) await open(person);
  };
  const openRoom = (person: Person) =>
    enter(person, '/v1/rooms', {
      capacity: 2 + below(4),
      admissionMode: one(['private', 'private', 'request', 'public']),
      rules: { cardsPerPlayer: 2 + below(3) },
    });
  // Only the six latest codes, so that people meet in the same rooms instead of trying old ones.
  const join = (person: Person) => enter(person, `/v1/rooms/${one(codes.slice(-6))}/join`);

  /** The next thing that somebody does who has come to play. */
  const play = async (person: Person): Promise<unknown> => {
    // One step towards a game: find a room, open its page, then whatever its state calls for.
    const room = person.code && (await look(person));
    if (!room) return maybe(0.2) ? openRoom(person) : join(person);
    if (person.pages.length === 0) return open(person);
    const { game, hostId, members, discovery } = room;
    if (game?.phase === 'playing') {
      // Whoever was drawn, the move is made by the player on turn. When that is none of the people
      // here, nothing is done, and the game goes on only as time passes.
      const onTurn = people.find(({ id }) => id === game.currentPlayerId);
      if (!onTurn) return;
      // That player's own pages may know another room by now, so the code is taken from this one.
      // The move is chosen from the view that this player gets, not from that of the person who
      // was drawn.
      const seat = { ...onTurn, code: room.code };
      const view = (await look(seat))?.game;
      return view && say(seat, { type: 'action', action: moveFor(view, seat.id) });
    }
    if (game?.phase === 'roundOver') return say(person, { type: 'action', action: { type: 'nextRound' } });
    if (discovery && !discovery.ready.includes(person.id))
      return say(person, { type: 'ready', ready: true, revision: discovery.revision });
    if (hostId !== person.id) return;
    return say(person, { type: game ? 'rematch-start' : members.length > 1 ? 'start' : 'addBot' });
  };

  // Much of this makes no sense at the moment it is asked, such as kicking oneself. That is
  // welcome, since refusals are compared too.
  const meddle = (person: Person) =>
    say(
      person,
      one<RoomMessage>([
        { type: 'leaveTable' },
        { type: 'joinTable' },
        { type: 'reclaimTurn' },
        { type: 'leave' },
        { type: 'kick', targetId: one(people).id },
        { type: 'watchHand', targetId: one(people).id },
        { type: 'conversation', targetId: person.id, muted: maybe(0.5) },
      ]),
    );
  const block = (person: Person) =>
    ask(person.token, `/v1/players/${one(people).id}/block`, { blocked: maybe(0.3) });
  const invite = ({ token, code }: Person) =>
    ask(token, '/v1/game-invitations', { targetId: one(people).id, roomCode: code ?? '' });
  // Takes the first invitation in the list, accepts it half of the time, and enters the room if
  // the answer names one.
  const answer = async (person: Person) => {
    const path = '/v1/game-invitations';
    const list = await ask<{ invitations: GameInvitation[] }>(person.token, path);
    const [latest] = list?.invitations ?? [];
    const action = one(['accept', 'accept', 'decline', 'cancel']);
    const reply =
      latest && (await ask<{ roomCode?: string }>(person.token, `${path}/${latest.id}/respond`, { action }));
    if (reply?.roomCode) await enter(person, `/v1/rooms/${reply.roomCode}/join`);
  };
  const goForGood = async (person: Person) => {
    await ask(person.token, '/v1/profile/delete', { confirm: 'SUPPRIMER', password: PASSWORD });
    await hangUp(person);
    // The newcomer takes the same place in the list, so there are always ten. The length of the
    // log, which only grows, keeps the names apart.
    people[people.indexOf(person)] = await arrive(`Newcomer${log.length}`, false);
  };
  const beat = async (person: Person) => {
    const device = one(devices);
    const { clientId, owner } = device;
    // What the servers have said was meant for the former owner, and the next one must not inherit
    // it.
    if (owner !== person.id) Object.assign(device, { owner: person.id, tables: [] });
    const text = JSON.stringify({ clientId, sequence: ++device.sequence, platform: 'web', active: true });
    const replies = [
      await calm.ask(person.token, '/v1/presence', text),
      await restless.ask(translate(person.token), '/v1/presence', text),
    ];
    // A reply may leave the table out, which means that what this server said before still holds.
    // So the remembered state is compared, not the reply, and no table at all counts as null.
    const [first, second] = replies.map(({ data, status }, server) => {
      const { table } = data as PresenceReply;
      if (table !== undefined) device.tables[server] = table;
      return { status, data: device.tables[server] ?? null };
    });
    compare(first!, second!);
  };

  const search = ({ token }: Person) =>
    ask(token, '/v1/matchmaking', { players: 2 + below(2), leavesRoom: maybe(0.3) });
  const askSearch = async (person: Person) => {
    const ticket = await ask<{ roomCode?: string }>(person.token, '/v1/matchmaking');
    if (!ticket?.roomCode) return;
    person.code = ticket.roomCode;
    await open(person);
  };
  const cancelSearch = ({ token }: Person) => ask(token, '/v1/matchmaking/cancel', {});
  const find = async (person: Person) => {
    const path = '/v1/room-directory';
    // Rooms in which nobody is may be asleep, and stand in no directory.
    const attended = async (server: typeof calm, token: string) => {
      const { status, data } = await server.ask(token, path);
      const seen = server.rooms().filter(({ stoppedAt }) => stoppedAt === null);
      const rows = (data as DirectoryPage).rooms?.filter(({ roomId }) =>
        seen.some(({ listingId }) => listingId === roomId),
      );
      // Sorted by name, because ids are paired by their place in the list. A refusal has no rooms,
      // and is compared as it came.
      return { status, data: rows?.sort((a, b) => (a.name < b.name ? -1 : 1)) ?? data };
    };
    const rooms = compare<DirectoryRow[]>(
      await attended(calm, person.token),
      await attended(restless, translate(person.token)),
    );
    if (!rooms?.length) return;
    // A public room can be entered at once; with any other one asks to be let in.
    const { roomId, mode } = one(rooms);
    if (mode === 'public') await enter(person, `${path}/${roomId}/join`);
    else await ask(person.token, `${path}/${roomId}/requests`, {});
  };
  const takePlace = async (person: Person) => {
    const path = '/v1/room-admissions';
    const [request] = (await ask<OwnRequests>(person.token, path))?.requests ?? [];
    if (!request) return;
    const action = maybe(0.8) ? 'accept' : 'decline';
    // The test doesn't know who may decide, so everybody tries until one answer is accepted.
    for (const { token } of people) if (await ask(token, `${path}/${request.id}/respond`, { action })) break;
    // Tried after a refusal as well: both servers must then turn the person away alike.
    await enter(person, `${path}/${request.id}/join`);
  };
  const kill = async () => {
    pass(SECOND);
    // Of those who have gone in the same moment robots replace the first in the room first.
    const order: string[] = [];
    for (const person of people)
      if (person.pages.length) order.push(...((await look(person))?.members ?? []).map(({ id }) => id));
    log.push('The server is killed');
    // Only the second server is killed, but the pages of both are closed next, so that both see
    // the same people go.
    restless.restart();
    const placeOf = ({ id }: Person) => order.indexOf(id);
    for (const person of people.toSorted((a, b) => placeOf(a) - placeOf(b))) await hangUp(person);
  };

  const checkAll = async () => {
    // While this is set, asking lets no time pass, so nothing moves on between a page's latest
    // room and the one it is compared with.
    isChecking = true;
    // What is shown a moment later together with other things.
    await new Promise((done) => setTimeout(done, 120));
    for (const person of people) {
      const room = await look(person);
      // Pages that have ended, or still show another room, say nothing about this one. The rest,
      // on both servers, must have reached the same version of the game.
      for (const { latest, writableEnded } of person.pages.flat())
        if (room && latest?.code === room.code && !writableEnded)
          expect(latest.game?.version, `${person.name}\n${story()}`).toBe(room.game?.version);
    }
    const rooms = restless.rooms();
    for (const person of people) {
      const id = translate(person.id);
      // Looks at everything that the second server has saved, where ids are its own. Nobody may
      // count as a player in more than one running or sleeping room.
      const games = rooms.filter((room) => participantOf(room, id) && isQualified(room.game, id));
      expect(games.length, `${person.name} plays in several rooms\n${story()}`).toBeLessThan(2);
    }
    isChecking = false;
  };

  const deeds: [often: number, deed: (person: Person) => Promise<unknown>][] = [
    [160, play],
    [40, async () => pass(SECOND * one([1, 1, 1, 1, 1, 2, 2, 5, 5, 5, 10, 10, 31, 60, 130, 700, 20_000]))],
    [16, beat],
    [8, meddle],
    [6, hangUp],
    [4, open],
    [4, join],
    [4, ({ token, code }) => ask(token, `/v1/rooms/${code}/chat`, { text: 'Salut' })],
    [3, ({ token }) => ask(token, '/v1/profile', { name: `Called${below(100)}` })],
    [
      3,
      ({ token, code }) =>
        ask(token, `/v1/rooms/${code}/admission-policy`, { mode: 'request', open: maybe(0.7) }),
    ],
    [3, ({ token }) => ask(token, `/v1/rooms/${one(codes)}/status`)],
    [3, block],
    [3, answer],
    [2, invite],
    [2, openRoom],
    [1, goForGood],
  ];
  // Searches don't survive a restart, so an evening has either these deeds or the killing. With it
  // the numbers add up to 266, so 4 of 266 makes about six kills in 400 steps.
  if (isKilled) deeds.push([4, kill]);
  else deeds.push([10, askSearch], [3, search], [2, cancelSearch], [4, find], [4, takePlace]);
  // Each deed lies in the urn as often as its number says, so that a plain draw respects the
  // weights.
  const urn = deeds.flatMap(([often, deed]) => Array<typeof deed>(often).fill(deed));

  for (let step = 1; step <= steps; step++) {
    // Drawn once for each step and before the deed, so both servers find the same seed while they
    // carry it out.
    given.seed = below(2 ** 31);
    await one(urn)(one(people));
    // With 400 steps this happens eight times, the last time after the final deed.
    if (step % 50 === 0) await checkAll();
  }
}

/** For a long night: EVENINGS=200 FIRST=1000 npx vitest run server/evenings.test.ts */
const { EVENINGS = 2, FIRST = 16 } = process.env;
/**
 * Without any settings these are the seeds 16 and 17: the even one is an evening with kills, the
 * odd one an evening with strangers.
 */
const seeds = Array.from({ length: Number(EVENINGS) }, (_, index) => Number(FIRST) + index);
it.each(seeds)('plays evening %i as if no room ever slept and no server ended', async (seed) => {
  // Other chance in the servers must fall alike too. The test's own dice don't use this function,
  // so they still vary.
  vi.spyOn(Math, 'random').mockReturnValue(0.5);
  vi.spyOn(console, 'log').mockImplementation(() => {});
  onTestFinished(() => void vi.restoreAllMocks());
  await evening(seed, 400, seed % 2 === 0);
});
