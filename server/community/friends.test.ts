/*
 * Checks friendships, blocks and the notices they cause, mostly through a real server with two
 * fresh players per test. Requests go out through `act`, and `listsOf` reads back what each side
 * sees, because the two sides may see different things. The last test leaves the server out and
 * works on the relations with a store in memory, to make a write fail halfway.
 */
import { afterEach, beforeEach, expect, it } from 'vitest';
import type { FriendAction, FriendList } from '../../shared/protocol/friends';
import type { SocialNotices } from '../../shared/protocol/people';
import { openStore } from '../core/database';
import { player, serve, type TestPlayer } from '../test-kit';
import { createRelations } from './relations';

let server: Awaited<ReturnType<typeof serve>>;
let ana: TestPlayer;
let leo: TestPlayer;

beforeEach(async () => {
  server = await serve();
  [ana, leo] = await Promise.all([player(server.origin, 'Ana'), player(server.origin, 'Léo')]);
});
afterEach(() => server.close());

const act = (from: TestPlayer, action: FriendAction, to: TestPlayer) =>
  from.post<FriendList>('/v1/friends', { action, targetId: to.id });
/** What a player's lists hold, by name. */
const listsOf = async (person: TestPlayer) => {
  // Joined into one string per list, so an empty list is '' and a single friend is just the name.
  const { friends, incoming, outgoing } = (await person.get<FriendList>('/v1/friends')).data;
  const names = (list: FriendList['friends']) => list.map(({ name }) => name).join();
  return { friends: names(friends), incoming: names(incoming), outgoing: names(outgoing) };
};
/**
 * Spread into an expectation, it makes sure that the other lists are empty too.
 */
const NOBODY = { friends: '', incoming: '', outgoing: '' };

it('makes friends of two players who both want it, and parts them for both', async () => {
  await act(ana, 'request', leo);
  expect(await listsOf(leo)).toEqual({ ...NOBODY, incoming: 'Ana' });
  // Léo's crossing request neither makes them friends nor adds a second request; his answer still
  // shows Ana's as the one to accept.
  const late = await act(leo, 'request', ana);
  expect([late.data.incoming, late.data.outgoing], 'two requests that cross').toMatchObject([
    [{ name: 'Ana' }],
    [],
  ]);
  expect((await act(ana, 'accept', leo)).status, 'nobody accepts a request of their own').toBe(404);
  await act(leo, 'accept', ana);
  expect([await listsOf(ana), await listsOf(leo)]).toEqual([
    { ...NOBODY, friends: 'Léo' },
    { ...NOBODY, friends: 'Ana' },
  ]);
  await act(ana, 'remove', leo);
  expect([await listsOf(ana), await listsOf(leo)]).toEqual([NOBODY, NOBODY]);
});

it('lets a player answer a real friend, however many strangers ask', async () => {
  await act(leo, 'request', ana);
  const strangers = await Promise.all(
    Array.from({ length: 240 }, (_, index) => player(server.origin, `Eve ${index}`)),
  );
  // Uses `fetch` directly because it has to set the header that names the sender's network.
  const ask = ({ session }: TestPlayer, network: string, action = 'request') => {
    const headers = { Authorization: `Bearer ${session.token}`, 'X-Forwarded-For': network };
    const question = JSON.stringify({ action, targetId: ana.id });
    return fetch(`${server.origin}/v1/friends`, { method: 'POST', headers, body: question });
  };
  const flood = (network: string) => Promise.all(strangers.map((stranger) => ask(stranger, network)));
  await flood('192.0.2.1');
  const neighbour = await player(server.origin, 'Zoé');
  expect((await ask(neighbour, '192.0.2.1')).status).toBe(200);
  const [restless] = strangers;
  // Fifty calls from one stranger who withdraws and asks again. If each new request pushed out an
  // older one, Léo and Zoé would be gone after this.
  for (let time = 0; time < 25; time++)
    for (const action of ['decline', 'request']) await ask(restless!, '192.0.2.1', action);
  const asking = async () => (await ana.get<FriendList>('/v1/friends')).data.incoming;
  expect((await asking()).length, 'one network asks little of one player').toBeLessThan(30);
  expect((await asking()).map(({ name }) => name)).toEqual(expect.arrayContaining(['Léo', 'Zoé']));
  // Three more networks with 240 requests each: the list has a limit of its own, whatever the
  // number of networks.
  for (let network = 2; network < 5; network++) await flood(`192.0.2.${network}`);
  expect((await asking()).length).toBeLessThan(40);

  // Ana declines 210 of the 240 strangers, one after another. That must not use up what she needs
  // to accept Léo afterwards.
  for (let time = 0; time < 210; time++) await act(ana, 'decline', strangers[time]!);
  await act(leo, 'decline', ana);
  await act(leo, 'request', ana);
  expect((await act(ana, 'accept', leo)).status).toBe(200);
});

it('leaves a newcomer’s friendship and invitation alone, however many neighbours come after', async () => {
  await act(leo, 'request', ana);
  await act(ana, 'accept', leo);
  const { code } = (await leo.post('/v1/rooms')).data;
  await leo.post('/v1/game-invitations', { targetId: ana.id, roomCode: code });
  // One after the other, so that 'Eve 0' is surely the oldest of the neighbours' requests.
  for (let stranger = 0; stranger < 21; stranger++)
    await act(await player(server.origin, `Eve ${stranger}`), 'request', ana);
  const { notifications } = (await ana.get<SocialNotices>('/v1/social-notifications')).data;
  // The accepted request still has its notice, and the invitation is still active, despite 21
  // later arrivals.
  expect(notifications.filter(({ actor }) => actor.id === leo.id)).toMatchObject([
    { type: 'game-invitation', active: true },
    { type: 'friend-request' },
  ]);
  expect((await listsOf(ana)).incoming.split(','), 'the first of the neighbours gives way').not.toContain(
    'Eve 0',
  );
});

it('parts two players for good when one blocks the other, who cannot tell it from silence', async () => {
  await act(ana, 'request', leo);
  await act(leo, 'accept', ana);
  await ana.post(`/v1/players/${leo.id}/block`, { blocked: true });
  expect([await listsOf(ana), await listsOf(leo)]).toEqual([NOBODY, NOBODY]);
  // Léo gets the same 200 and sees his request as sent, while Ana's list stays empty. It is kept
  // all the same and appears when she lifts the block.
  expect((await act(leo, 'request', ana)).status).toBe(200);
  expect([await listsOf(ana), await listsOf(leo)]).toEqual([NOBODY, { ...NOBODY, outgoing: 'Ana' }]);
  expect((await ana.get('/v1/me/blocked')).data).toEqual({ players: [{ id: leo.id, name: 'Léo' }] });
  expect((await leo.get('/v1/me/blocked')).data).toEqual({ players: [] });
  await ana.post(`/v1/players/${leo.id}/block`, { blocked: false });
  expect(await listsOf(ana)).toEqual({ ...NOBODY, incoming: 'Léo' });
});

it('tells a player only what has changed', async () => {
  const { code } = (await ana.post('/v1/rooms')).data;
  const stream = await ana.listen(code);
  const block = () => leo.post(`/v1/players/${ana.id}/block`, { blocked: true });
  // Nothing joins the two yet, so Ana must hear nothing of these blocks.
  for (let time = 0; time < 3; time++) await block();
  await leo.post(`/v1/players/${ana.id}/block`, { blocked: false });
  await act(leo, 'request', ana);
  // The first of these withdraws Léo's request, which changes Ana's list; the other two change
  // nothing. With the request itself that makes two messages.
  for (let time = 0; time < 3; time++) await block();
  // Serves as an end mark: once the chat message has arrived, whatever was sent to the stream
  // before it has arrived too, and the count is final.
  await ana.post(`/v1/rooms/${code}/chat`, { text: 'Bonsoir' });
  await stream.until(({ messages }) => messages.some(({ type }) => type === 'chat'));
  const told = stream.messages.filter(({ type }) => type === 'friends-updated');
  expect(told, 'that somebody asks, and does no more').toHaveLength(2);
});

it('knows nothing of a block that could not be written', () => {
  const store = openStore(':memory:');
  store.exec("INSERT INTO players (id, name, created_at) VALUES ('ana', 'Ana', 0), ('leo', 'Léo', 0)");
  const relations = createRelations(store, { now: () => 0 });
  // The listener runs while the block is being made and already sees it. Its error then has to
  // undo the block, in memory as well as in the store.
  relations.onBlock((...pair) => {
    expect(relations.isBlocked(...pair)).toBe(true);
    throw new Error('The disk is full');
  });
  expect(() => relations.block('ana', 'leo')).toThrow('full');
  // Asked the other way round, since a block counts for both sides.
  expect(relations.isBlocked('leo', 'ana')).toBe(false);
});
