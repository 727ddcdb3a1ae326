/*
 * Checks over HTTP when a player who is in one room may go to another. Every test starts with Ana
 * in a running game against a bot, while Bo is free to open rooms. The tests send a request
 * without consent, look for the refusal `seated-elsewhere`, and repeat it with consent where the
 * move should succeed. The last two follow what Ana's devices and her invitations show meanwhile.
 */
import { afterEach, beforeEach, expect, it } from 'vitest';
import type { DirectoryPage, OwnRequest } from '../../shared/protocol/discovery';
import type { GameInvitation, PresenceReply } from '../../shared/protocol/people';
import type { Room } from '../../shared/protocol/room';
import { member, serve, type TestPlayer } from '../test-kit';

let server: Awaited<ReturnType<typeof serve>>;
let ana: TestPlayer;
let bo: TestPlayer;
/** Where Ana has cards in her hand. */
let table: string;

beforeEach(async () => {
  server = await serve();
  // `Promise.all` keeps the order of the names, whichever member is ready first.
  [ana, bo] = await Promise.all(['Ana', 'Bo'].map((name) => member(server.origin, name)));
  table = (await ana.post('/v1/rooms')).data.code;
  await ana.listen(table);
  await ana.say(table, { type: 'addBot' });
  await ana.say(table, { type: 'start' });
});
afterEach(() => server.close());

/** Bo's room, which waits for players. */
const openRoom = async (admissionMode: 'private' | 'request' | 'public') => {
  const { code } = (await bo.post('/v1/rooms', { admissionMode, name: 'Chez Bo' })).data;
  await bo.listen(code);
  return code;
};
/**
 * Takes the first entry, so the room that is meant must be listed first; an empty directory makes
 * this throw.
 */
const listed = async () => (await ana.get<DirectoryPage>('/v1/room-directory?')).data.rooms[0]!.roomId;

/** What Ana's page asks for last, whichever way it takes. */
const WAYS: Record<string, () => Promise<string>> = {
  'a room of her own': async () => '/v1/rooms',
  'a room open to all': async () => '/v1/public-rooms',
  'a code': async () => `/v1/rooms/${await openRoom('private')}/join`,
  'the directory': async () => {
    await openRoom('public');
    return `/v1/room-directory/${await listed()}/join`;
  },
  'a place that was asked for': async () => {
    await openRoom('request');
    const path = `/v1/room-directory/${await listed()}/requests`;
    const { id } = (await ana.post<{ request: OwnRequest }>(path)).data.request;
    await bo.post(`/v1/room-admissions/${id}/respond`, { action: 'accept' });
    return `/v1/room-admissions/${id}/join`;
  },
  'a search': async () => '/v1/matchmaking',
};

it.each(Object.entries(WAYS))('gives up no running game for %s without asking', async (_, way) => {
  // Bo's part is prepared once, here. The same path is then posted twice: first refused, then with
  // `leavesRoom`.
  const path = await way();
  const wishes = { name: 'Chez Ana', players: 2 };
  const isPlaying = async () => (await ana.get(`/v1/rooms/${table}/presence`)).status === 200;
  const refusal = await ana.post(path, wishes);
  expect([refusal.status, refusal.data]).toMatchObject([409, { code: 'seated-elsewhere' }]);
  // The refusal must come before anything is given up: `settleIn` asks for freedom before it makes
  // the new room or leaves the old one.
  expect(await isPlaying()).toBe(true);
  expect((await ana.post(path, { ...wishes, leavesRoom: true })).status).toBe(200);
  expect(await isPlaying()).toBe(false);
});

it('asks nobody who only waits in a room, or has nothing left to play for', async () => {
  const { code } = (await bo.post('/v1/rooms')).data;
  expect((await bo.post('/v1/rooms')).data.code).not.toBe(code);
  // `withdraws` defaults to true, so Ana gives up her place in the tournament and the search has
  // nothing to ask about.
  await ana.say(table, { type: 'leaveTable' });
  expect((await ana.post('/v1/matchmaking', { players: 2 })).status).toBe(200);
});

it('leaves friends who wait for a game to nobody whom a search may find, without asking', async () => {
  const code = await openRoom('private');
  // Ana's own game still runs, so without `leavesRoom` this would be refused.
  await ana.post(`/v1/rooms/${code}/join`, { leavesRoom: true });
  // Whoever enters is marked away until they listen, and somebody away doesn't count as company.
  // Without this stream Bo would seem to wait alone.
  await ana.listen(code);
  const search = (word = {}) => bo.post('/v1/matchmaking', { players: 2, ...word });
  expect((await search()).data).toMatchObject({ code: 'seated-elsewhere' });
  // Naming the room to be replaced is consent enough here, without `leavesRoom`.
  expect((await search({ replacedRoom: code })).status, 'the player wants others').toBe(200);
});

it('asks nobody to give up a game for a room that is full', async () => {
  const { code } = (await bo.post('/v1/rooms', { capacity: 2 })).data;
  // Bo and the bot fill both places.
  await bo.say(code, { type: 'addBot' });
  // Ana sends no consent and still hears `room-full`: `joinRoom` looks for a reason against entry
  // before it asks about her running game.
  expect((await ana.post(`/v1/rooms/${code}/join`)).data).toMatchObject({ code: 'room-full' });
});

it('tells each device of a player where a game of theirs runs, for as long as it is theirs', async () => {
  let sequence = 0;
  const beat = async () => {
    const report = { clientId: 'phone', sequence: ++sequence, platform: 'web', active: true };
    return (await ana.post<PresenceReply>('/v1/presence', report)).data.table;
  };
  // The second beat must name the table again, not only report a change.
  expect([await beat(), await beat()]).toEqual([table, table]);
  await ana.say(table, { type: 'leaveTable' });
  expect(await beat()).toBe(null);
});

it('keeps an invitation open for whoever is still to decide about a running game', async () => {
  await ana.post('/v1/friends', { action: 'request', targetId: bo.id });
  await bo.post('/v1/friends', { action: 'accept', targetId: ana.id });
  await bo.post('/v1/game-invitations', { targetId: ana.id, roomCode: await openRoom('private') });
  const latest = async () =>
    (await ana.get<{ invitations: GameInvitation[] }>('/v1/game-invitations')).data.invitations[0]!;
  const path = `/v1/game-invitations/${(await latest()).id}/respond`;
  const { roomCode } = (await ana.post<{ roomCode: string }>(path, { action: 'accept' })).data;
  // Accepting only hands over the code. The join is refused because of Ana's running game, and the
  // invitation has to stay pending, or she could not decide later; it counts as accepted once she
  // has joined.
  expect((await ana.post(`/v1/rooms/${roomCode}/join`)).status).toBe(409);
  expect((await latest()).state).toBe('pending');
  expect((await ana.post<Room>(`/v1/rooms/${roomCode}/join`, { leavesRoom: true })).status).toBe(200);
  expect((await latest()).state).toBe('accepted');
});
