// @vitest-environment happy-dom

import { beforeEach, expect, it, vi } from 'vitest';
import { createGame, LOCAL_PLAYER, viewFor } from '../../../shared/game';
import { html } from '../../../shared/markup';
import { REFUSALS, type RefusalCode } from '../../../shared/protocol/refusals';
import type { Room } from '../../../shared/protocol/room';
import { found } from '../../core/fixtures';
import '../../core/boot';
import { emit, on } from '../../core/events';
import { installHub } from '../../core/hub';
import { initialState } from '../../core/initial-state';
import { disconnectRoom } from '../../core/room-stream';
import { type State, state } from '../../core/state';
import { setMode, setRoute } from '../../core/whereabouts';
import { pending, whenFree } from '../../shell/busy';
import { closeModal, dialogKind, modal } from '../../shell/dialog';
import { navigation, recordRoute, routeSnapshot } from '../../shell/navigation';
import { navigate } from '../../shell/router';
import { monitorDepartedRoom } from './departed';
import { connectOnline, leaveUnreachableTable, recoverWhenReachable } from './entry';
import { joinInvitation } from './join-invitation';
import { leaveOnlineTable, leaveRoom, synchronizeRoomView } from './session';

const HOME = 'https://jeu.example';
const CODE = 'AB12CD';
const players = [LOCAL_PLAYER, 'other'].map((id) => ({ id, name: id }));
const game = viewFor(createGame({ players, seed: 3 }), LOCAL_PLAYER);
const room = (changes: Partial<Room> = {}) =>
  ({ code: CODE, serverTime: 1, members: [], ...changes }) as Room;
const atTable = room({ game });

/** Every request, without those that open a session or say who the player is. */
let asked: string[];
/**
 * Keyed by message type, such as `leaveTable`, by the last part of the path, such as `status`, or
 * by the whole path. The short key is looked up first; a request without an entry is answered with
 * `{}`.
 */
let answers: Record<string, () => unknown>;
/**
 * Without a `code` the JSON has no such field at all, so the client has just the text and the
 * status to go by.
 */
const refuse = (error: string, status = 400, code?: RefusalCode) =>
  Response.json({ error, code }, { status });
const toasted = () => document.getElementById('toast-root')!.textContent;

const SESSION: Record<string, unknown> = {
  '/health': { service: 'Korvane' },
  '/v1/me': { id: LOCAL_PLAYER, name: 'Joueur' },
  '/v1/profile': {},
};

beforeEach(() => {
  disconnectRoom();
  asked = [];
  answers = { [`/v1/rooms/${CODE}/join`]: () => atTable };
  vi.stubGlobal('fetch', async (address: string, { body }: RequestInit) => {
    const { origin, pathname } = new URL(address);
    // A stream stays open, so its promise never settles. `/v1/rooms/AB12CD/events` split at the
    // slashes has the room's code at index 3.
    if (pathname.endsWith('/events'))
      return new Promise(() => asked.push(`stream ${pathname.split('/')[3]}`));
    if (SESSION[pathname]) return Response.json(SESSION[pathname]);
    // The type in the body wins over the last part of the path: a `leave` sent to `/message` is
    // recorded as `leave`, a question to `/status`, which has no type, as `status`.
    const type = JSON.parse(String(body ?? '{}')).type ?? pathname.split('/').at(-1);
    asked.push(origin === HOME ? type : `${origin} ${type}`);
    const answer = await (answers[type] ?? answers[pathname])?.();
    return answer instanceof Response ? answer : Response.json(answer ?? {});
  });
  document.body.innerHTML =
    '<div id="app"></div><div id="modal-root"></div><div id="network-status"></div><div id="toast-root"></div>';
  const session = { id: LOCAL_PLAYER, token: 't', recoveryToken: 'session.t' };
  Object.assign(state, initialState({ data: {}, recovered: false }), {
    server: HOME,
    auths: { [HOME]: session, 'https://ailleurs.example': session },
  });
  Object.assign(state.online, { recoveringActive: false, recoveryError: '', pendingInvitation: undefined });
  installHub({
    render: vi.fn(),
    pending,
    modal,
    closeModal,
    synchronizeRoomView,
    recordRoute,
    whenFree,
    // Notes only the route and the mode; it asks nothing and closes no dialog. The test that
    // depends on the real router installs it itself.
    navigate(route) {
      setRoute(route);
      if (route === 'online') setMode('online');
      return true;
    },
  });
});

// A game alone leads to the cards. A game with `inLobby`, or no game, leads to the waiting room,
// and `lobby` in the kept session says which it was.
it.each<[string, Partial<Room>, string, boolean]>([
  ['whose table the player sits at', { game }, 'game', false],
  ['whose lobby the player stands in', { game, inLobby: true }, 'online', true],
  ['that waits', {}, 'online', true],
])('enters a room %s, and finds it again at the next start', async (_, record, route, lobby) => {
  answers[`/v1/rooms/${CODE}/join`] = () => room(record);
  await connectOnline(CODE);
  expect(state).toMatchObject({ lastRoom: CODE, page: { route, mode: 'online' } });
  expect(state.activeSession).toMatchObject({ code: CODE, server: HOME, lobby });
  // The stream may start after `connectOnline` has settled, hence the wait; the order shows that
  // it comes after the join.
  await vi.waitFor(() => expect(asked).toEqual(['join', `stream ${CODE}`]));
});

it('keeps the chosen cards for as long as the turn lasts', () => {
  const chosen = game.hand[0]!.id;
  const turnOf = (currentPlayerId: string) => {
    state.online.room = room({ game: { ...game, currentPlayerId } });
    synchronizeRoomView();
    return state.table.selected;
  };
  Object.assign(state.page, { mode: 'online', route: 'game' });
  Object.assign(state.table, { selected: [chosen, 'played'] });
  // `played` is not in the hand and drops out, while the card still held stays chosen as long as
  // it is the player's turn.
  expect(turnOf(LOCAL_PLAYER)).toEqual([chosen]);
  expect(turnOf('other')).toEqual([]);
});

it('opens the table in front of whatever dialog the waiting room had open', () => {
  Object.assign(state.page, { mode: 'online', route: 'online' });
  navigation.init(routeSnapshot());
  modal('Inviter à votre table', html``);
  state.online.room = room();
  synchronizeRoomView();
  // Shows that the dialog is really open and that a room still waiting leaves it alone; without
  // this the empty kind below would prove nothing.
  expect(dialogKind()).not.toBe('');
  state.online.room = atTable;
  synchronizeRoomView();
  expect([state.page.route, dialogKind()]).toEqual(['game', '']);
});

const active = (lobby: boolean) => ({ mode: 'online', code: CODE, server: HOME, lobby }) as const;
const GONE = 'Ce salon n’est plus disponible. Vous pouvez lancer une nouvelle recherche.';

const REWORDED = 'Dit autrement.';

// A recovery that led to the lobby ends on the online page with one general text, whatever the
// code. One that led to the cards ends at home with the server's own words. Of these answers, only
// `tournament-left` leaves a `departedRoom` to watch.
it.each<[boolean, RefusalCode, string, string, Partial<State>]>([
  [true, 'room-full', GONE, 'online', {}],
  [true, 'room-closed', GONE, 'online', {}],
  [true, 'room-moderated', GONE, 'online', {}],
  [true, 'room-playing', GONE, 'online', {}],
  [true, 'room-missing', GONE, 'online', {}],
  [false, 'room-missing', REWORDED, 'home', { departedRoom: undefined }],
  [false, 'room-moderated', REWORDED, 'home', { departedRoom: undefined }],
  [
    ...([false, 'tournament-left', REWORDED, 'home'] as const),
    { departedRoom: { code: CODE, server: HOME, finished: false } },
  ],
])('gives a recovery up (lobby: %s) when the answer is %s', async (lobby, refusal, told, route, left) => {
  Object.assign(state, { activeSession: active(lobby) });
  Object.assign(state.online, { recoveringActive: true });
  Object.assign(state.page, { route: 'game', mode: 'online' });
  answers[`/v1/rooms/${CODE}/join`] = () => refuse(REWORDED, 400, refusal);
  await connectOnline(CODE);
  expect(toasted()).toBe(told);
  expect(state).toMatchObject({
    activeSession: undefined,
    lastRoom: '',
    ...left,
    page: { route },
    online: { recoveringActive: false },
  });
});

it('gives a table up without touching the game against robots behind it', async () => {
  // The real router is needed here, since the stub never opens anything: the empty modal root
  // shows that leaving raised no question about the offline game.
  installHub({ navigate });
  const offline = createGame({ players, seed: 3 });
  Object.assign(state, { activeSession: active(false), offline });
  Object.assign(state.online, { recoveringActive: true });
  Object.assign(state.page, { route: 'game', mode: 'online' });
  answers[`/v1/rooms/${CODE}/join`] = () => refuse(REFUSALS['room-missing'], 404);
  await connectOnline(CODE);
  expect(state).toMatchObject({ page: { route: 'home', mode: 'offline' } });
  expect(document.getElementById('modal-root')!.childElementCount).toBe(0);
});

it('stays in the room that was entered while the last one was still looked for', async () => {
  Object.assign(state, { activeSession: active(false) });
  Object.assign(state.online, { recoveringActive: true });
  let answerLate = (_: Response) => {};
  answers[`/v1/rooms/${CODE}/join`] = () => new Promise((resolve) => (answerLate = resolve));
  answers['/v1/rooms/FFFFFF/join'] = () => room({ code: 'FFFFFF' });
  const search = connectOnline(CODE);
  await vi.waitFor(() => expect(asked).toEqual(['join']));
  await joinInvitation({ code: 'FFFFFF', server: HOME });
  // This late answer would lead to the table of AB12CD. It has to be dropped, because another room
  // is held by now.
  answerLate(Response.json(atTable));
  await search;
  expect(state).toMatchObject({
    lastRoom: 'FFFFFF',
    online: { room: { code: 'FFFFFF' } },
    page: { route: 'online' },
  });
});

it('keeps a recovery that may still succeed, with the reason of the last failure', async () => {
  Object.assign(state, { activeSession: active(false) });
  Object.assign(state.online, { recoveringActive: true });
  // A 503 says nothing about the room itself, so the recovery stays open, and the error reaches
  // the caller as well as `recoveryError`.
  answers[`/v1/rooms/${CODE}/join`] = () => refuse('Le serveur redémarre.', 503);
  await expect(connectOnline(CODE)).rejects.toThrow('Le serveur redémarre.');
  expect(state).toMatchObject({ online: { recoveringActive: true, recoveryError: 'Le serveur redémarre.' } });
});

it('leaves a table that could not be reached before it shows the room', async () => {
  Object.assign(state, { activeSession: active(false) });
  Object.assign(state.online, { recoveringActive: true });
  answers.leaveTable = () => room({ game, inLobby: true });
  await leaveUnreachableTable();
  // The exit has to follow the join directly; whatever is sent after these two requests is of no
  // concern here.
  expect(asked.slice(0, 2)).toEqual(['join', 'leaveTable']);
  expect(state).toMatchObject({ activeSession: { lobby: true }, page: { route: 'online' } });
  expect(state.activeSession).not.toHaveProperty('pendingTableExit');
});

it('returns to the room still held when an invitation is refused', async () => {
  await connectOnline(CODE);
  const held = state.online.room!;
  // With cards in play the invitation would not be followed at all, so the player is put in the
  // lobby first.
  state.online.room = { ...held, inLobby: true };
  found.entitlements = ['bought'];
  const invitation = { code: 'FFFFFF', server: 'https://ailleurs.example' };
  state.online.pendingInvitation = invitation;
  answers['/v1/rooms/FFFFFF/join'] = () => refuse(REFUSALS['room-full']);
  asked = [];
  await expect(joinInvitation(invitation)).rejects.toThrow(REFUSALS['room-full']);
  expect(state).toMatchObject({
    server: HOME,
    entitlements: ['bought'],
    online: { pendingInvitation: invitation },
  });
  // One request went to the other server; then the stream of the room still held is opened again
  // at home.
  await vi.waitFor(() => expect(asked).toEqual([`${invitation.server} join`, `stream ${CODE}`]));
});

it('keeps no invitation to a room that is gone, and keeps one that has come meanwhile', async () => {
  const [gone, later] = ['AAAAAA', 'BBBBBB'].map((code) => ({ code, server: HOME }));
  state.online.pendingInvitation = gone;
  // The code says that the room is gone, so the invitation goes with it, whereas the refusal in
  // the test above leaves its invitation in place.
  answers['/v1/rooms/AAAAAA/join'] = () => refuse(REFUSALS['room-missing'], 404, 'room-missing');
  await expect(joinInvitation(gone)).rejects.toThrow(REFUSALS['room-missing']);
  expect(state.online.pendingInvitation).toBeUndefined();
  state.online.pendingInvitation = later;
  await joinInvitation({ code: CODE, server: HOME });
  expect(state.online.pendingInvitation).toBe(later);
});

it('does not take somebody from their cards for an invitation', async () => {
  // `connectOnline` has brought the player to a table with a game, so the invitation is left for
  // later and nothing is sent.
  await connectOnline(CODE);
  asked = [];
  const invitation = { code: 'FFFFFF', server: HOME };
  state.online.pendingInvitation = invitation;
  await joinInvitation(invitation);
  expect(asked).toEqual([]);
  expect(state.online.pendingInvitation).toBe(invitation);
});

it('joins the last room that was found while another action ran', async () => {
  let finish = () => {};
  // Stays unfinished until `finish` is called, which keeps the hub busy while both rooms are
  // announced. Only the later of the two may be joined.
  const running = pending('Un instant…', () => new Promise<void>((done) => (finish = done)));
  emit('korvane-discovery-join', 'FFFFFF');
  emit('korvane-discovery-join', CODE);
  expect(asked).toEqual([]);
  finish();
  await running;
  await vi.waitFor(() => expect(state.online.room?.code).toBe(CODE));
  expect(asked.filter((request) => request === 'join')).toHaveLength(1);
});

// The event is heard in both cases. The toast comes only away from the online page, where the form
// shows the reason.
it.each([
  ['under the form of the search', 'online', ''],
  ['as a message on any other page', 'notifications', REFUSALS['room-full']],
])('says %s why a room that was found can’t be entered', async (_, route, told) => {
  setRoute(route);
  const heard = vi.fn();
  const stop = on('korvane-discovery-error', heard);
  answers[`/v1/rooms/${CODE}/join`] = () => refuse(REFUSALS['room-full']);
  emit('korvane-discovery-join', CODE);
  await vi.waitFor(() => expect(heard).toHaveBeenCalledWith(REFUSALS['room-full']));
  stop();
  expect(toasted()).toBe(told);
});

// One refusal is recognised with status 400 and a telling text, the other with status 404 and a
// text that says nothing. Each response is made once per row and its body can be read only once,
// so a second request could not read it again.
it.each([
  ['the table', leaveOnlineTable, refuse('Ce salon est introuvable. Vérifiez le code.')],
  ['the room', leaveRoom, refuse('Inconnu.', 404)],
])('closes a vanished room when the player leaves %s', async (_, leave, refusal) => {
  await connectOnline(CODE);
  answers.leaveTable = answers.leaveSalon = () => refusal;
  await leave();
  expect(toasted()).toBe('Ce salon n’est plus disponible.');
  expect(state).toMatchObject({
    activeSession: undefined,
    online: { room: undefined },
    page: { route: 'online' },
  });
});

it('fetches nobody back who has gone on from the lobby before the answer came', async () => {
  await connectOnline(CODE);
  const left = room({ game, inLobby: true });
  // Plays the case where the room's record is faster than the answer: the lobby is shown, the
  // player goes on to the home page, and only then does the request return.
  answers.leaveTable = () => {
    state.online.room = left;
    synchronizeRoomView();
    expect(state.page.route).toBe('online');
    setRoute('home');
    return left;
  };
  await leaveOnlineTable();
  expect(state.page.route).toBe('home');
});

it('lets the player leave without a connection, and tells the room later', async () => {
  await connectOnline(CODE);
  // Answers with HTML instead of JSON, as a proxy may when the server behind it is down. Being a
  // function, it gives each request a fresh response.
  const silence = () => new Response('<h1>502</h1>', { status: 502 });
  answers.leaveTable = answers.leaveSalon = answers.leave = silence;
  await leaveOnlineTable();
  expect(state).toMatchObject({
    page: { route: 'online' },
    online: { room: undefined, recoveringActive: true },
  });
  // Once the server answers, the recovery delivers the exit from the table that was left without
  // it, and the record with `inLobby` ends the recovery.
  answers.leaveTable = () => room({ game, inLobby: true });
  await recoverWhenReachable();
  expect(state).toMatchObject({ online: { recoveringActive: false, room: { inLobby: true } } });

  await leaveRoom();
  expect(state).toMatchObject({ activeSession: undefined, online: { room: undefined } });
  await monitorDepartedRoom();
  asked = [];
  answers.leave = () => refuse('Trop de demandes à la fois.', 429);
  await monitorDepartedRoom();
  answers.leave = () => room();
  // The `leave` refused above is still pending, so the first pass sends it again and then asks for
  // `status`. The second pass asks for `status` alone, because `pending` is gone: four requests in
  // all.
  for (let pass = 0; pass < 2; pass++) await monitorDepartedRoom();
  expect(asked).toEqual(['leave', 'leave', 'status', 'status']);
});

it('offers the way back only to who watched', async () => {
  await connectOnline(CODE);
  await leaveRoom();
  expect(state.spectatorRoom).toBeUndefined();
  await connectOnline(CODE);
  // With the player's id in `finishedIds` they are only watching a game that goes on, and then a
  // way back is kept.
  state.online.room!.game = { ...game, finishedIds: [LOCAL_PLAYER] };
  await leaveRoom();
  expect(state.spectatorRoom).toEqual({ code: CODE, server: HOME, userId: LOCAL_PLAYER });
});

it('tells once that a tournament left behind has ended, and offers the way back', async () => {
  state.departedRoom = { code: CODE, server: HOME, finished: false };
  // The request is recorded before it is answered: the first `status` sees one entry and gives
  // false, the second sees two and gives true. The other two passes send nothing, since the room
  // is `finished`.
  answers.status = () => ({ canReturn: asked.length > 1 });
  for (let pass = 0; pass < 4; pass++) await monitorDepartedRoom();
  expect(asked).toEqual(['status', 'status']);
  expect(toasted()).toBe('Le tournoi quitté est terminé. Vous pouvez revenir au salon.');
  expect(state.spectatorRoom).toEqual({ code: CODE, server: HOME, userId: LOCAL_PLAYER });
});

it.each(['room-gone', 'room-moderated'] as const)('asks no more about a room after %s', async (refusal) => {
  state.departedRoom = { code: CODE, server: HOME, finished: false, pending: true };
  answers.leave = () => refuse(REFUSALS[refusal], 403);
  // The refused `leave` makes the first pass forget the departed room before it asks for any
  // `status`, and the second pass finds nothing to do.
  for (let pass = 0; pass < 2; pass++) await monitorDepartedRoom();
  expect(asked).toEqual(['leave']);
});
