/*
 * Runs game invitations end to end against a served instance, over HTTP and room messages. Before
 * each test a new server gets two friends, Ana and Léo, and a two-place room of Ana's whose code
 * the helpers share. The tests then change the room, the clock or the relations and check what
 * each side sees. Time moves only by hand, so expiry can be tested without waiting.
 */
import { afterEach, beforeEach, expect, it } from 'vitest';
import type { GameInvitation, SocialNotices } from '../../shared/protocol/people';
import { manualTimers, player, serve, type TestPlayer } from '../test-kit';

const MINUTE = 60_000;

let timers: ReturnType<typeof manualTimers>;
let server: Awaited<ReturnType<typeof serve>>;
let ana: TestPlayer;
let leo: TestPlayer;
let code: string;

beforeEach(async () => {
  timers = manualTimers();
  server = await serve({ timers });
  [ana, leo] = await Promise.all([player(server.origin, 'Ana'), player(server.origin, 'Léo')]);
  // The request must exist before it can be accepted. The friendship matters because an invitation
  // to a stranger is refused here with 403.
  await ana.post('/v1/friends', { action: 'request', targetId: leo.id });
  await leo.post('/v1/friends', { action: 'accept', targetId: ana.id });
  // Ana takes one of the two places, so a single other player fills the room. Tests that need more
  // people raise the capacity first.
  code = (await ana.post('/v1/rooms', { name: 'Les couche-tard', capacity: 2 })).data.code;
});
afterEach(() => server.close());

/**
 * The room is the shared one, so whoever sends must already sit in it.
 */
const invite = (from: TestPlayer, to: TestPlayer) =>
  from.post('/v1/game-invitations', { targetId: to.id, roomCode: code });
const invitationsOf = async (person: TestPlayer) =>
  (await person.get<{ invitations: GameInvitation[] }>('/v1/game-invitations')).data.invitations;
const noticesOf = async (person: TestPlayer) =>
  (await person.get<SocialNotices>('/v1/social-notifications')).data;
const respond = (person: TestPlayer, { id }: GameInvitation, action: string) =>
  person.post<{ roomCode?: string }>(`/v1/game-invitations/${id}/respond`, { action });

it('brings a friend into the room, and says so to both', async () => {
  expect((await invite(ana, leo)).status).toBe(200);
  // The first invitation is still pending, so the route answers as if it had sent this one and
  // adds no row.
  await invite(ana, leo);
  const [invitation, ...more] = await invitationsOf(leo);
  expect(more, 'a second tap').toEqual([]);
  expect(invitation).toMatchObject({
    direction: 'incoming',
    state: 'pending',
    sender: { name: 'Ana' },
    room: { name: 'Les couche-tard', members: 1, capacity: 2 },
    expiresAt: timers.now() + 5 * MINUTE,
  });
  expect((await noticesOf(leo)).notifications[0]).toMatchObject({ active: true, invitation });
  expect((await respond(ana, invitation!, 'accept')).status, 'only the invited one accepts').toBe(404);
  // The second round finds the row already accepted. The same answer passes once more and the code
  // is returned again.
  for (const attempt of ['first', 'after a lost reply'])
    expect((await respond(leo, invitation!, 'accept')).data, attempt).toEqual({ roomCode: code });
  // Accepting only hands out the code; taking the place is a separate request.
  expect((await leo.post(`/v1/rooms/${code}/join`)).status).toBe(200);
  expect((await invitationsOf(ana))[0]).toMatchObject({ direction: 'outgoing', state: 'accepted' });
});

it('goes with time, with the last place and with the room', async () => {
  await invite(ana, leo);
  const [invitation] = await invitationsOf(leo);
  const other = await player(server.origin, 'Zoé');
  // Zoé takes the second of two places, so the invitation still exists but leads to a full room.
  await other.post(`/v1/rooms/${code}/join`);
  expect((await invitationsOf(leo))[0]!.state).toBe('unavailable');
  // The acceptance is stored although there is no place, which is why the reply carries no room
  // code.
  expect((await respond(leo, invitation!, 'accept')).data, 'accepted too late').toEqual({});
  // A free place is needed before Léo can be invited again. The first row no longer counts as
  // waiting, since it was accepted.
  await other.say(code, { type: 'leave' });
  await invite(ana, leo);
  // Exactly the lifetime passes, which tests the boundary: at five minutes an invitation has
  // already expired.
  timers.pass(5 * MINUTE);
  expect((await invitationsOf(leo))[0]!.state).toBe('expired');
  expect((await respond(leo, (await invitationsOf(leo))[0]!, 'accept')).status).toBe(409);
  // The last player leaves, so no room is found and the field is missing from the reply.
  await ana.say(code, { type: 'leave' });
  expect((await invitationsOf(leo))[0]!.room).toBeUndefined();
});

it('outlasts the game that keeps the player out', async () => {
  await ana.say(code, { type: 'configureRoom', capacity: 3 });
  await invite(ana, leo);
  const [invitation] = await invitationsOf(leo);
  // The bot takes the second of three places. One stays free, so it is the running game that
  // refuses Léo, not a full table.
  await ana.say(code, { type: 'addBot' });
  await ana.say(code, { type: 'start' });
  expect((await respond(leo, invitation!, 'accept')).data).toMatchObject({ code: 'room-playing' });
  // The row was not marked as accepted, because the refusal is thrown before anything is written.
  expect(await invitationsOf(leo)).toMatchObject([{ state: 'unavailable' }]);
});

it('leads to those who are still in the room when its sender has gone', async () => {
  await ana.say(code, { type: 'configureRoom', capacity: 3 });
  const zoe = await player(server.origin, 'Zoé');
  await zoe.post(`/v1/rooms/${code}/join`);
  await invite(ana, leo);
  // Ana is gone but not excluded, so her invitation still holds, and Zoé is the one member left.
  await ana.say(code, { type: 'leaveSalon' });
  const [invitation] = await invitationsOf(leo);
  expect(invitation).toMatchObject({ state: 'pending', room: { members: 1 } });
  expect((await respond(leo, invitation!, 'accept')).data).toEqual({ roomCode: code });
});

it('leads nobody in once its sender has been thrown out', async () => {
  await ana.say(code, { type: 'configureRoom', capacity: 4 });
  await leo.post(`/v1/rooms/${code}/join`);
  const accomplices = await Promise.all(['Max', 'Zoé'].map((name) => player(server.origin, name)));
  // Each friendship has to be complete before Léo invites, and Léo sits in the room already.
  for (const friend of accomplices) {
    await friend.post('/v1/friends', { action: 'request', targetId: leo.id });
    await leo.post('/v1/friends', { action: 'accept', targetId: friend.id });
    await invite(leo, friend);
  }
  const [early, late] = await Promise.all(accomplices.map(invitationsOf));
  expect((await respond(accomplices[0]!, early![0]!, 'accept')).data).toEqual({ roomCode: code });
  // The kick falls between two uses of the same invitation: the first accomplice has accepted and
  // the second has not, so both a stored answer and a pending row are tested.
  await ana.say(code, { type: 'kick', targetId: leo.id });
  expect((await respond(accomplices[0]!, early![0]!, 'accept')).data, 'asked again').toEqual({});
  expect(await invitationsOf(accomplices[1]!)).toMatchObject([{ state: 'unavailable' }]);
  expect((await respond(accomplices[1]!, late![0]!, 'accept')).data).toEqual({});
});

it('seats nobody beside somebody who has blocked them, whoever invites, and doesn’t say why', async () => {
  // Four places rule out a full room as the reason for the refusals below.
  await ana.say(code, { type: 'configureRoom', capacity: 4 });
  const zoe = await player(server.origin, 'Zoé');
  await zoe.post(`/v1/rooms/${code}/join`);
  await zoe.post(`/v1/players/${leo.id}/block`, { blocked: true });
  // Inviting and joining must give the same refusal, which names neither the block nor the person
  // behind it.
  const closed = { status: 403, data: { code: 'room-closed' } };
  expect(await invite(ana, leo)).toMatchObject(closed);
  expect(await leo.post(`/v1/rooms/${code}/join`)).toMatchObject(closed);
  await zoe.say(code, { type: 'leaveSalon' });
  expect((await leo.post(`/v1/rooms/${code}/join`)).status).toBe(200);
  // The block works in both directions: with Léo seated, Zoé, who set it, is kept out too.
  expect((await zoe.post(`/v1/rooms/${code}/join`)).status, 'who sits there isn’t disturbed either').toBe(
    403,
  );
});

it('is gone on both sides after a block, which looks like a choice of privacy', async () => {
  await invite(ana, leo);
  const stranger = await player(server.origin, 'Zoé');
  // Kept for comparison: after the block, Ana must get exactly the body that she gets for a
  // stranger.
  const refusal = await invite(ana, stranger);
  expect(refusal.status, 'friends alone may invite').toBe(403);
  await leo.post(`/v1/players/${ana.id}/block`, { blocked: true });
  expect([await invitationsOf(ana), await invitationsOf(leo)]).toEqual([[], []]);
  expect((await noticesOf(leo)).notifications).toEqual([]);
  expect((await noticesOf(ana)).notifications).toEqual([]);
  expect((await invite(ana, leo)).data).toEqual(refusal.data);
});

it('counts the notices that somebody can still do something about, and puts them first', async () => {
  const [zoe, max] = await Promise.all([player(server.origin, 'Zoé'), player(server.origin, 'Max')]);
  await zoe.post('/v1/friends', { action: 'request', targetId: leo.id });
  // The minute makes Max's notice newer than Zoé's. Zoé's standing first therefore shows that an
  // open request goes before a recent one.
  timers.skip(MINUTE);
  await max.post('/v1/friends', { action: 'request', targetId: leo.id });
  await leo.post('/v1/friends', { action: 'decline', targetId: max.id });
  const { unreadCount, notifications } = await noticesOf(leo);
  const shown = notifications.map(({ actor, active }) => `${actor.name} ${active}`);
  // Ana's notice comes from the request accepted in the setup. It and the declined one are
  // settled, so only Zoé's counts.
  expect([unreadCount, ...shown]).toEqual([1, 'Zoé true', 'Max false', 'Ana false']);
  const read = await leo.post<SocialNotices>('/v1/social-notifications', { id: notifications[0]!.id });
  expect(read.data.unreadCount).toBe(0);
});
