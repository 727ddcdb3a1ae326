// @vitest-environment happy-dom

import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { createGameServer, type GameServer } from '../../server/app';
import type { Room } from '../../shared/protocol/room';
import type { Session } from '../../shared/protocol/session';
import { api } from './api';
import { found } from './fixtures';
import { ServerError } from './server-errors';
import './boot';
import { initialState } from './initial-state';
import { persist } from './persist';
import { rememberSave, SAVE_KEY } from './save';
import { session } from './session';
import { installSession } from './session-life';
import { state } from './state';

/**
 * It has no slash at the end, because `currentOrigin` cuts that off before looking up the record,
 * and the fetch stub takes the rest of the address as the path.
 */
const ORIGIN = 'http://localhost:3000';
const HOUR = 60 * 60 * 1000;

let game: GameServer;
/** Every request that reached the server, and every event that would move the player. */
let heard: string[];
/** Answers in place of the server's own, by method and path. */
let instead: Record<string, (options: RequestInit) => Response | Promise<Response>>;

const reply = (status: number, data: unknown) => new Response(JSON.stringify(data), { status });
const held = () => state.auths[ORIGIN]!;

/**
 * They stand in the order in which `askToSignIn` emits them, since tests compare them with the
 * last entries of `heard`.
 */
const EVENTS = ['korvane-account-expired', 'korvane-session-ended'];
// Registered once for all tests: the listener reads the variable `heard` when it fires, and so
// writes into the array of the running test.
for (const name of EVENTS) window.addEventListener(name, () => heard.push(name));

beforeEach(() => {
  game = createGameServer({ data: ':memory:' });
  heard = [];
  instead = {};
  // A request is logged before it is answered, so refused and failing ones count too. Where
  // `instead` has no entry, the optional call yields undefined and `??` passes the request to the
  // game server in memory.
  vi.stubGlobal('fetch', async (address: string, options: RequestInit) => {
    const { method, headers, body } = options;
    const request = `${method} ${address.slice(ORIGIN.length)}`;
    heard.push(request);
    return instead[request]?.(options) ?? game.api.request(address, { method, headers, body });
  });
  // The record is filled in place, because the modules under test hold the same object.
  // `Object.assign` removes no keys, so `catalogPublication` is cleared by name.
  Object.assign(state, initialState({ data: { profile: { name: 'Maud' } }, recovered: false }), {
    server: ORIGIN,
    catalogPublication: undefined,
  });
  localStorage.clear();
  rememberSave(null);
});
afterEach(() => game.close());

it('opens one session for everybody who asks', async () => {
  // The first call puts its opening into `opening.current` before it yields, so the second finds
  // the same server and player id and shares the result.
  const [first, second] = await Promise.all([session(), session()]);
  expect(first).toBe(second);
  expect(first).toBe(held());
  expect(heard).toEqual(['GET /health', 'POST /v1/session', 'GET /v1/me']);
  expect(await api('/v1/me')).toMatchObject({ id: first.id, name: 'Maud' });
  expect(JSON.parse(localStorage.getItem('korvane.v1')!).auths[ORIGIN].id).toBe(first.id);
});

it.each(['guest', 'account'])('is the %s that another tab has become meanwhile', async (kind) => {
  const guest: Session = await api('/v1/session', 'POST', { name: 'Maud' }, true);
  const other = { ...guest, account: kind === 'account' };
  // The other tab's save lands while this tab's request is under way. After the answer
  // `createGuest` calls `hearOthers`, finds a record and does not install the guest that the
  // server has just made.
  instead['POST /v1/session'] = ({ method, headers, body }) => {
    localStorage.setItem(SAVE_KEY, JSON.stringify({ version: 1, auths: { [ORIGIN]: other } }));
    return game.api.request(`${ORIGIN}/v1/session`, { method, headers, body });
  };
  const { id } = await session();
  expect(id).toBe(other.id);
  expect(JSON.parse(localStorage.getItem(SAVE_KEY)!).auths[ORIGIN].id).toBe(id);
});

it('tells the server the new name of a guest', async () => {
  await session();
  found.profile.name = 'Maude';
  // The first opening has left `opening.current`, so this one runs in full: `settleProfile`
  // compares 'Maud' from the server with 'Maude' here and posts the new name.
  await session();
  expect(await api('/v1/me')).toMatchObject({ name: 'Maude' });
});

it('renews a guest whose token the server no longer takes, once for all requests', async () => {
  const { id } = await session();
  // Only the token is spoiled; the recovery token still stands, so a renewal can succeed.
  held().token = 'worn-out';
  heard = [];
  const players = await Promise.all([api('/v1/me'), api('/v1/me'), session()]);
  expect(players).toMatchObject([{ id }, { id }, { id }]);
  expect(heard.filter((request) => request === 'POST /v1/session/renew')).toHaveLength(1);
});

it('repeats a request that was on its way while the session was renewed', async () => {
  const { id } = await session();
  held().token = 'worn-out';
  let refuse = () => {};
  // The entry removes itself at its first use: the slow request hangs here, while the next one
  // reaches the real server with the worn-out token and brings about the renewal. The late 401
  // then concerns a token already replaced, and must cause a repeat but no second renewal.
  instead['GET /v1/me'] = () => {
    delete instead['GET /v1/me'];
    return new Promise((resolve) => {
      refuse = () => resolve(reply(401, { error: 'Trop tard.' }));
    });
  };
  const slow = api('/v1/me');
  await api('/v1/me');
  refuse();
  expect(await slow).toMatchObject({ id });
  expect(heard.filter((request) => request === 'POST /v1/session/renew')).toHaveLength(1);
});

it('leaves a profile alone that the player brought back meanwhile', async () => {
  const restored: Session = { id: 'restored', token: 'another' };
  // The record changes before the answer arrives. `assertCurrent` then finds another player id and
  // throws before `applyRights`, which is why the entitlement in the reply never reaches the
  // state.
  instead['GET /v1/me'] = () => {
    installSession(ORIGIN, restored);
    return reply(200, { id: 'guest', token: 'new', name: 'Maud', entitlements: ['korvane.chair.royal'] });
  };
  await expect(session()).rejects.toThrow(/a changé. Relancez votre demande.$/);
  expect(held()).toBe(restored);
  expect(state.entitlements).toEqual([]);
});

it('waits for the new session when the former one is refused while the answer is on its way', async () => {
  const { id, token } = await session();
  const rotate = () => {
    const headers = { Authorization: `Bearer ${token}` };
    return game.api.request('/v1/profile/rotate', { method: 'POST', headers });
  };
  // The exchange is made on the game server directly, past the stubbed fetch, so the page still
  // holds the former token while the new session waits in `renewed`.
  const renewed = await rotate();
  let deliver = () => {};
  instead['POST /v1/profile/rotate'] = () =>
    new Promise((resolve) => {
      deliver = () => resolve(renewed);
    });
  const exchange = api('/v1/profile/rotate', 'POST', {}).then((next) => installSession(ORIGIN, next));
  const other = api('/v1/me');
  // Gives the other request time to be refused before the new session arrives; delivered at once,
  // the answer could hide the case.
  await new Promise((later) => setTimeout(later, 50));
  deliver();
  await exchange;
  expect(await other).toMatchObject({ id });
  expect(heard).not.toContain(EVENTS[1]);
});

it('gives up after one repeat, without ending the session', async () => {
  await session();
  // The entry stays in place, so the repeat is refused as well and a second repeat would show in
  // the count.
  instead['GET /v1/friends'] = () => reply(401, { error: 'Encore non.' });
  await expect(api('/v1/friends')).rejects.toMatchObject({ message: 'Encore non.', status: 401 });
  expect(heard.filter((request) => request === 'GET /v1/friends')).toHaveLength(2);
  expect(held().revoked).toBeUndefined();
});

/**
 * The made-up code keeps the prefix 'session.', so `needsRecoveryCode` is false and no new code is
 * asked for before the renewal. The record is changed in place and returned, which lets tests read
 * its flags afterwards.
 */
const forget = (record: Session) => Object.assign(record, { token: 'gone', recoveryToken: 'session.gone' });

it.each<[what: string, account?: true, room?: Room]>([
  ['recovery code'],
  ['recovery code, in a room', undefined, { code: 'ABC123' } as Room],
  ['password', true],
])('goes on with the session that another tab was given with a new %s', async (_, account, room) => {
  const { id, token } = await session();
  held().account = account;
  persist();
  const headers = { Authorization: `Bearer ${token}` };
  const answer = await game.api.request('/v1/profile/rotate', { method: 'POST', headers });
  const renewed: Session = { ...(await answer.json()), account };
  const save = JSON.parse(localStorage.getItem(SAVE_KEY)!);
  localStorage.setItem(SAVE_KEY, JSON.stringify({ ...save, auths: { [ORIGIN]: renewed } }));
  state.online.room = room;
  // This tab still holds the former token in memory when it saves here. The renewed record in
  // storage must survive that, or the last check would fail.
  persist();
  expect(await api('/v1/me')).toMatchObject({ id });
  expect(held()).toEqual(renewed);
});

it('leaves an account for good that is just being signed out in another tab', async () => {
  await session();
  Object.assign(held(), { account: true, token: 'gone', details: { email: 'maud@exemple.fr' } });
  persist();
  const former = localStorage.getItem(SAVE_KEY)!;
  localStorage.setItem(
    SAVE_KEY,
    JSON.stringify({ ...JSON.parse(former), profile: { name: 'Zoé' }, auths: {} }),
  );
  // What another tab has saved can be read here a little later.
  const saves = localStorage;
  // Writes reach the real storage while reads still give the former text, so a save built on that
  // text could bring the address back; the test looks for it at the end.
  const setItem = (key: string, text: string) => saves.setItem(key, text);
  vi.stubGlobal('localStorage', { getItem: () => former, setItem });
  // The 100 ms lie well within the 1000 ms that `hearOfSwitch` waits. `hearOthers` then reads a
  // save without the record, `isOpen` is false, and `endSession` returns without an event.
  setTimeout(() => vi.stubGlobal('localStorage', saves), 100);
  await expect(api('/v1/me')).rejects.toBeInstanceOf(ServerError);
  expect(heard, 'nobody is told of an end').not.toContain(EVENTS[1]);
  expect(saves.getItem(SAVE_KEY)).not.toContain('maud@exemple.fr');
  expect(state.profile.name).toBe('Zoé');
});

it('ends a session in use that can no longer be renewed', async () => {
  await session();
  const record = forget(held());
  state.activeSession = { mode: 'online', code: 'AB12CD', server: ORIGIN };
  // No opening is in flight now, so `endGuestSession` does not take this for background work and
  // goes through `endSession`, which tells the player.
  await expect(api('/v1/me')).rejects.toThrow('Ce code de récupération n’est plus valable.');
  expect(heard.slice(-2)).toEqual(EVENTS);
  expect(record).toMatchObject({ expired: true, revoked: true });
  expect(state.activeSession).toBeUndefined();
});

// With half an hour left, or an hour past the end, `needsRenewal` is true and the opening renews
// at once. With 1000 hours left it is false, and only the refused token leads to the renewal.
it.each([
  ['soon', HOUR / 2],
  ['long ago', -HOUR],
  ['as far as the page knows never', 1000 * HOUR],
])('leaves a returning guest in peace whose session ended %s', async (_, remaining) => {
  await session();
  const record = forget(held());
  record.expiresAt = Date.now() + remaining;
  await expect(session()).rejects.toThrow('Ce code de récupération n’est plus valable.');
  expect(record).toMatchObject({ expired: true, revoked: true });
  expect(heard).not.toContain(EVENTS[1]);
  expect(JSON.parse(localStorage.getItem('korvane.v1')!).auths[ORIGIN].revoked).toBe(true);
  // The record was kept with `revoked` set, so `open` stops at its first line instead of making a
  // new guest.
  await expect(session()).rejects.toThrow('Cette session a été déconnectée. Reconnectez-vous.');
});

it('renews a guest session in time, also one from before there were recovery codes', async () => {
  const { id, token } = await session();
  // Half an hour is less than the margin, yet the token still works: `renewGuest` can first fetch
  // a recovery code with it and then renew.
  Object.assign(held(), { expiresAt: Date.now() + HOUR / 2, recoveryToken: undefined });
  heard = [];
  expect(await session()).toMatchObject({ id, recoveryToken: expect.stringMatching(/^session\./) });
  expect(held().token).not.toBe(token);
  expect(heard.slice(0, 3)).toEqual([
    'GET /health',
    'GET /v1/me?sessionRecovery=1',
    'POST /v1/session/renew',
  ]);
});

it('ends an account session that the server refuses, and never renews it', async () => {
  await session();
  Object.assign(held(), { account: true, token: 'gone' });
  await expect(api('/v1/me')).rejects.toBeInstanceOf(ServerError);
  expect(heard.slice(-2)).toEqual(EVENTS);
  expect(heard).not.toContain('POST /v1/session/renew');
});

// `open` compares the server again after each of these three waits. The player leaves during the
// request, and the answer that still comes from the former server must not be written.
it.each(['GET /health', 'POST /v1/session', 'GET /v1/me'])(
  'writes nothing for a player who went elsewhere during %s',
  async (request) => {
    const method = request.split(' ')[0];
    instead[request] = () => {
      state.server = 'http://elsewhere.example';
      return game.api.request(`${ORIGIN}${request.split(' ')[1]}`, {
        method,
        headers: { Authorization: `Bearer ${state.auths[ORIGIN]?.token}` },
        ...(method === 'POST' && { body: '{}' }),
      }) as Promise<Response>;
    };
    await expect(session()).rejects.toThrow(/a changé. Relancez votre demande.$/);
    expect(state.auths['http://elsewhere.example']).toBeUndefined();
    expect(state.catalogPublication).toBeUndefined();
  },
);

/** Turns the first such request away, as a server does that has too much to do. */
function crowd(request: string, meanwhile = () => {}): string[] {
  const ids: string[] = [];
  const [method, path] = request.split(' ');
  instead[request] = ({ headers, body }) => {
    ids.push(new Headers(headers).get('X-KV-Request')!);
    if (ids.length > 1) return game.api.request(`${ORIGIN}${path}`, { method, headers, body });
    // `meanwhile` runs after 5 ms, before the 20 ms that the reply asks the client to wait, so it
    // changes the state between the refusal and a repeat.
    setTimeout(meanwhile, 5);
    return reply(503, { code: 'crowded', error: 'Trop de monde.', retryAfterSeconds: 0.02 });
  };
  return ids;
}

it('comes back with the same request when the server is crowded', async () => {
  await session();
  const ids = crowd('POST /v1/profile');
  expect(await api('/v1/profile', 'POST', { name: 'Maude' })).toMatchObject({ name: 'Maude' });
  // The same id twice marks the second request as a repeat; `expect.any(String)` also rules out
  // null, which a missing header would give.
  expect(ids).toEqual([expect.any(String), ids[0]]);
});

it('asks nothing more for a player who has left the crowd', async () => {
  await session();
  const ids = crowd('POST /v1/profile', () => {
    found.auths[ORIGIN] = { id: 'other', token: 'other' };
  });
  await expect(api('/v1/profile', 'POST', { name: 'Maude' })).rejects.toMatchObject({ code: 'crowded' });
  expect(ids).toHaveLength(1);
});

// The errors are matched in part: the refusal's `data` also holds the `error` sentence, though
// only `left` is named here.
it.each<[string, () => Response, object]>([
  [
    'no answer',
    () => {
      // Thrown inside the async stub, this becomes a rejected promise, as when `fetch` cannot
      // reach a server.
      throw new TypeError('refused');
    },
    { message: 'Serveur inaccessible. Vérifiez votre connexion Internet.' },
  ],
  [
    'a page instead of data',
    () => new Response('<html>'),
    { message: 'Le service Korvane est momentanément indisponible.' },
  ],
  [
    'a refusal',
    () => reply(409, { error: 'Complet.', left: 2 }),
    { message: 'Complet.', status: 409, data: { left: 2 } },
  ],
  ['a refusal without words', () => reply(500, {}), { message: 'La demande a échoué.', status: 500 }],
])('has a sentence for %s', async (_, answer, error) => {
  instead['GET /health'] = answer;
  await expect(api('/health', 'GET', undefined, true)).rejects.toMatchObject(error);
});
