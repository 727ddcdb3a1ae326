// @vitest-environment happy-dom
import { beforeEach, expect, it, onTestFinished, vi } from 'vitest';
import { createGameServer } from '../../server/app';
import { member, player, type TestPlayer } from '../../server/test-kit';
import type { BotPace } from '../../shared/bots/thinking';
import type { FriendAction } from '../../shared/protocol/friends';
import type { Room } from '../../shared/protocol/room';
import { connectOnline, createRoom } from '../online/room/entry';
import { sendMessage } from '../online/talk/messages';
import { talk } from '../online/talk/state';
import { api } from './api';
import './boot';
import { installHub } from './hub';
import { initialState } from './initial-state';
import { persist } from './persist';
import { roomMessage } from './room-message';
import { installRoom } from './room-record';
import { disconnectRoom } from './room-stream';
import { session } from './session';
import { state } from './state';

/**
 * Both the address that the page plays on and the key under which Ana's session is kept in
 * `auths`.
 */
const ORIGIN = 'http://localhost:3000';

let ana: TestPlayer;
let bo: TestPlayer;
/** Where somebody else waits. */
let elsewhere: string;
/** The server hears every wish, and none of its answers arrives. */
let losesAnswers: boolean;
/** The room of which the last such answer tells. */
let unseen: string;

// Every test gets its own server in memory, with Ana as the player of this page and Bo as a guest
// in her room. `fetch` is replaced before `session` and `createRoom` run, so that what they fetch
// reaches this server.
beforeEach(async () => {
  const game = createGameServer({ data: ':memory:' });
  onTestFinished(() => {
    disconnectRoom();
    // Nothing is left to be saved once the page of this test is gone.
    persist();
    game.close();
  });
  losesAnswers = false;
  vi.stubGlobal('fetch', async (address: string, { method, headers, body }: RequestInit = {}) => {
    // The room's record comes with the answers alone.
    if (address.includes('/events')) return new Promise(() => {});
    // The server handles the request before the answer is dropped: a lost wish has taken effect
    // all the same.
    const answer = await game.api.request(address, { method, headers, body });
    if (!losesAnswers || method !== 'POST') return answer;
    // Read here because the page never gets to see it. Where an answer carries no `code`, this
    // becomes undefined.
    unseen = (await answer.json()).code;
    // A real `fetch` also rejects with a TypeError when the connection fails.
    throw new TypeError('lost');
  });
  [ana, bo] = await Promise.all(['Ana', 'Bo'].map((name) => member(ORIGIN, name)));
  Object.assign(state, initialState({ data: { profile: { name: 'Ana' } }, recovered: false }), {
    server: ORIGIN,
    auths: { [ORIGIN]: ana.session },
  });
  installHub({ render() {}, navigate: () => true });
  await session();
  // Cléo opens this room with a client of her own, so the page isn't in it until a test enters it.
  elsewhere = (await (await player(ORIGIN, 'Cléo')).post('/v1/rooms')).data.code;
  await createRoom();
  // Bo can only join after `createRoom`, which puts the code into the state.
  await bo.post(`/v1/rooms/${state.online.room!.code}/join`);
});

/**
 * Makes a wish whose answer is lost, and checks that the page noticed. Answers arrive again
 * afterwards, so the undoing and the second try run normally.
 */
async function inVain(wish: () => Promise<unknown>): Promise<void> {
  losesAnswers = true;
  await expect(wish()).rejects.toThrow('Serveur inaccessible');
  losesAnswers = false;
}

/**
 * Read anew at each call, since some wishes take the page to another room.
 */
const own = () => state.online.room!.code;
/**
 * Outcomes are mostly taken from the server, not from what the page believes.
 */
const presence = async () => (await ana.get(`/v1/rooms/${own()}/presence`)).data;
const memberIds = async () => (await presence()).members.map(({ id }) => id);
/**
 * Whoever is in the room besides Ana and Bo.
 */
const robots = async () => (await memberIds()).filter((id) => ![ana.id, bo.id].includes(id));
const texts = async () => (await presence()).messages!.map(({ text }) => text);

/**
 * Returns a step instead of running it, so that the table below can be built before any server
 * exists.
 */
const block = (blocked: boolean) => () => api(`/v1/players/${bo.id}/block`, 'POST', { blocked });
const befriend = (action: FriendAction) => () => api('/v1/friends', 'POST', { action, targetId: bo.id });
const rename = (name: string) => () => api('/v1/profile', 'POST', { name });
const search = () => api('/v1/matchmaking', 'POST', { players: 2, leavesRoom: true });
const openToAll = async () =>
  connectOnline((await api('/v1/public-rooms', 'POST', { name: 'Ouverte', players: 3 })).code);
const leave = (code: string) => api(`/v1/rooms/${code}/message`, 'POST', { type: 'leaveSalon' });
const play = (pace: BotPace) => () => roomMessage({ type: 'pace', pace });
const addRobot = () => roomMessage({ type: 'addBot' });
/**
 * The draft is set at each call, so a repeated wish says exactly the same.
 */
const sayYes = () => {
  talk.draft = 'Oui';
  return sendMessage();
};

type Step = () => Promise<unknown>;

// Here the second wish must count as a new one. With the name: "Anaïs" is heard, "Ana" undoes it,
// and "Anaïs" is asked for again; handing back the first answer would leave "Ana". In the last
// row, reading the first "Oui" takes the place of undoing, so the second is another message and
// both stand.
it.each<[what: string, wish: Step, undo: Step, outcome: Step, expected: unknown]>([
  ['block', block(true), block(false), async () => (await api('/v1/me/blocked')).players!.length, 1],
  [
    'ask for a friend',
    befriend('request'),
    befriend('remove'),
    async () => (await api('/v1/friends')).outgoing.length,
    1,
  ],
  ['take a name', rename('Anaïs'), rename('Ana'), async () => (await api('/v1/me')).name, 'Anaïs'],
  [
    'search',
    search,
    () => api('/v1/matchmaking/cancel', 'POST', {}),
    async () => (await api('/v1/matchmaking')).status,
    'searching',
  ],
  ['open a room', createRoom, () => leave(unseen), async () => (await memberIds()).length, 1],
  ['open a room to all', openToAll, () => leave(unseen), async () => (await memberIds()).length, 1],
  [
    'enter a room',
    () => connectOnline(elsewhere),
    () => leave(elsewhere),
    async () => (await memberIds()).includes(ana.id),
    true,
  ],
  [
    'leave a room',
    () => leave(own()),
    () => connectOnline(own()),
    async () => (await bo.get<Room>(`/v1/rooms/${own()}/presence`)).data.members.length,
    1,
  ],
  ['set the pace', play('quick'), play('normal'), async () => (await presence()).pace, 'quick'],
  [
    'add a robot',
    addRobot,
    async () => roomMessage({ type: 'kick', targetId: (await robots())[0]! }),
    async () => (await robots()).length,
    1,
  ],
  ['say something, read it', sayYes, async () => installRoom(await presence()), texts, ['Oui', 'Oui']],
])('who wants to %s after it was heard and undone gets it', async (_, wish, undo, outcome, expected) => {
  await inVain(wish);
  await undo();
  await wish();
  expect(await outcome()).toEqual(expected);
});

// Nothing happens between the two tries here, so the second must get the outcome of the first: one
// robot, one message. For the room, `unseen` still holds the code from the lost answer, and the
// page must end up in that very room instead of a second one.
it.each<[what: string, wish: Step, outcome: Step, expected: unknown]>([
  ['a robot', addRobot, async () => (await robots()).length, 1],
  ['a message', sayYes, texts, ['Oui']],
  ['a room', createRoom, async () => own() === unseen, true],
])('gives %s once to who asks again for want of an answer', async (_, wish, outcome, expected) => {
  await inVain(wish);
  await wish();
  expect(await outcome()).toEqual(expected);
});
