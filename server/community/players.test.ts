/*
 * Checks player search, privacy and sign-out of devices over HTTP. Each test gets a fresh server
 * and a signed-in member, Ana, from whose side the helper find searches. The test with thousands
 * of players is different: it fills a store on disk first and then starts a second server on that
 * folder.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, it } from 'vitest';
import type { FriendList } from '../../shared/protocol/friends';
import type { FoundPlayers, SignedInDevices } from '../../shared/protocol/people';
import type { Session } from '../../shared/protocol/session';
import { openStore } from '../core/database';
import { member, PASSWORD, player, serve, type TestPlayer } from '../test-kit';

let server: Awaited<ReturnType<typeof serve>>;
let ana: TestPlayer;

beforeEach(async () => {
  server = await serve();
  ana = await member(server.origin, 'Ana');
});
afterEach(() => server.close());

/**
 * An empty cursor spreads to nothing, so the first search goes out without that parameter.
 */
const find = async (q: string, cursor = '') =>
  (await ana.get<FoundPlayers>(`/v1/players/search?${new URLSearchParams({ q, ...(cursor && { cursor }) })}`))
    .data;

it('finds a player by the beginning of the name, and shows what that player lets strangers and friends see', async () => {
  const ines = await player(server.origin, 'Inès');
  const code = (await ines.get<FriendList>('/v1/friends')).data.me.friendCode.toLowerCase();
  // Saves the profile before searching, so each call shows the effect of just the choices passed
  // to it. The invisible control signs around the bio must be gone from the answer.
  const see = async (privacy: object, q = 'INE') => {
    await ines.post('/v1/profile', { avatar: 'gold', bio: '\u202eBonsoir\u009b', privacy });
    return (await find(q)).players;
  };
  // Presence is missing here because its default is for friends, and toEqual treats undefined like
  // an absent field.
  const nothingShared = [
    { id: ines.id, name: 'Inès', avatar: 'gold', bio: 'Bonsoir', relation: 'none', canInvite: false },
  ];
  expect(await see({})).toEqual(nothingShared);
  expect(await see({ presence: 'everyone', invites: 'everyone' })).toMatchObject([
    { presence: { online: false }, canInvite: true },
  ]);
  expect(await see({ search: 'nobody' })).toEqual([]);
  // The code finds her although she hides from searches, and in small letters too.
  expect(await see({ search: 'nobody' }, code)).toEqual(nothingShared);
  expect(await see({ search: 'friends' })).toEqual([]);

  await ana.post('/v1/friends', { action: 'request', targetId: ines.id });
  await ines.post('/v1/friends', { action: 'accept', targetId: ana.id });
  await ines.post('/v1/presence', { clientId: 'a', sequence: 2, platform: 'web', active: true });
  // Carries a lower sequence than the report before it, so it is refused and she stays online.
  await ines.post('/v1/presence', { clientId: 'a', sequence: 1, platform: 'web', active: false });
  expect(await see({ search: 'friends' })).toMatchObject([
    { relation: 'friends', presence: { online: true }, canInvite: true },
  ]);
  // Blocking also ends the friendship, and neither name nor code finds her afterwards.
  await ines.post(`/v1/players/${ana.id}/block`, { blocked: true });
  expect([await see({}), await see({}, code)]).toEqual([[], []]);
});

it('answers in pages, takes signs of patterns for letters, and nothing from guests', async () => {
  // One sign that is looked up as eighteen letters.
  const long = 'ﷺ'.repeat(14);
  // One more than a page holds. The fourteen long signs alone make 252 letters of each key, and
  // the cursor has to carry them.
  await Promise.all(Array.from({ length: 21 }, (_, index) => player(server.origin, `Zoé_${index}${long}`)));
  const first = await find('zoe_');
  const second = await find('zoe_', first.nextCursor);
  expect([first.players.length, second.players.length, second.nextCursor]).toEqual([20, 1, undefined]);
  // No player may appear on both pages.
  expect(new Set([...first.players, ...second.players].map(({ id }) => id)).size).toBe(21);
  expect((await find('zoe%')).players).toEqual([]);
  expect((await (await player(server.origin, 'Max')).get('/v1/players/search?q=ana')).status).toBe(403);
});

it('finds a player behind any number of others who want to be found by nobody', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'korvane-search-'));
  const store = openStore(folder);
  const add = store.prepare(
    "INSERT INTO players (id, name, name_key, profile, created_at) VALUES (?, 'Zoé', 'zoe', ?, 0)",
  );
  const hidden = JSON.stringify({ privacy: { search: 'nobody' } });
  store.transaction(() => {
    // All share one key, so the id decides the order, and digits sort before the letters of
    // 'last'. With 1000 rows looked at per request, the 2500 hidden ones fill two empty pages and
    // half of a third, which then reaches 'last'.
    for (let index = 1000; index < 3500; index++) add.run(`${index}`, hidden);
    add.run('last', '{}');
  })();
  // Closed before the server opens the same folder.
  store.close();
  const large = await serve({ data: folder });
  const seeker = await member(large.origin, 'Ana');
  const found: string[] = [];
  let cursor: string | undefined = '';
  // The bound of nine keeps a cursor that never ends from hanging the test; the last expectation
  // then fails instead.
  for (let page = 0; cursor !== undefined && page < 9; page++) {
    const query = new URLSearchParams({ q: 'zoé', cursor });
    const { data } = await seeker.get<FoundPlayers>(`/v1/players/search?${query}`);
    found.push(...data.players.map(({ id }) => id));
    cursor = data.nextCursor;
  }
  await large.close();
  rmSync(folder, { recursive: true });
  expect([found, cursor]).toEqual([['last'], undefined]);
});

it('disconnects the other devices of the player alone', async () => {
  const other = await member(server.origin, 'Léo');
  const { data } = await ana.post<Session>('/v1/account/login', {
    identifier: `${ana.id}@exemple.fr`,
    password: PASSWORD,
  });
  const phone = await player(server.origin, 'Ana', data);
  const devicesOf = async (person: TestPlayer) =>
    (await person.get<SignedInDevices>('/v1/me/sessions')).data.sessions;
  // Ana's own current session and Léo's are in the list on purpose: both must survive.
  const ids = [...(await devicesOf(ana)), ...(await devicesOf(other))].map(({ id }) => id);
  await ana.post('/v1/me/sessions', { ids });
  expect((await phone.get('/v1/me')).status).toBe(401);
  expect((await other.get('/v1/me')).status).toBe(200);
  expect(await devicesOf(ana)).toMatchObject([{ current: true }]);
});
