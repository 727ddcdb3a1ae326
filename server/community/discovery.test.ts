/*
 * Drives a running server over HTTP and room streams through the three ways to meet unknown
 * players: the search, the directory of rooms, and places asked of a host. The tests share a
 * server, a hand-driven clock and three members with accounts, all made anew before each test.
 * Time moves when a test moves it, so a page counts as gone when the test passes time without
 * letting that player ask. Order matters throughout: who searches first, who asks first, and what
 * has changed before the next ask decide the outcome. The small helpers wrap one request each,
 * while `meet` chains them to seat a group.
 */
import { afterEach, beforeEach, expect, it, onTestFinished, vi } from 'vitest';
import type {
  DirectoryPage,
  MatchmakingTicket,
  OwnRequest,
  OwnRequests,
} from '../../shared/protocol/discovery';
import type { Room } from '../../shared/protocol/room';
import { DEFAULT_SALON } from '../../shared/salon';
import { manualTimers, member, player, serve, type TestPlayer } from '../test-kit';

/**
 * Times are in milliseconds, so 31 * SECOND is 31000.
 */
const SECOND = 1000;
const MINUTE = 60 * SECOND;

let timers: ReturnType<typeof manualTimers>;
let server: Awaited<ReturnType<typeof serve>>;
let ana: TestPlayer;
let bo: TestPlayer;
let cleo: TestPlayer;
// The clock comes first because the server is built around it. Promise.all keeps the order of the
// names, so `ana` is Ana however the three sign-ups overlap.
beforeEach(async () => {
  timers = manualTimers();
  server = await serve({ timers });
  [ana, bo, cleo] = await Promise.all(['Ana', 'Bo', 'Cléo'].map((name) => member(server.origin, name)));
});
afterEach(() => server.close());

/**
 * Looks for a refusal before the status, so that a failing test shows the server's reason and not
 * just a number. The wishes are spread last and may replace the two players. A test that expects a
 * refusal has to post by itself.
 */
const search = async (one: TestPlayer, wishes: object = {}) => {
  const { status, data } = await one.post<MatchmakingTicket>('/v1/matchmaking', { players: 2, ...wishes });
  expect(data.error).toBeUndefined();
  expect(status).toBe(200);
  return data;
};
/**
 * Asking does more than read. In the test of the hidden page, Bo's search answers 'searching', and
 * Ana's next ask by itself turns the two searches into a match.
 */
const ticket = async (one: TestPlayer) => (await one.get<MatchmakingTicket>('/v1/matchmaking')).data;
/** The page of somebody who waits in a room asks this as long as it is seen. */
const look = async (one: TestPlayer, code: string) => (await one.get(`/v1/rooms/${code}/presence`)).data;
/**
 * A match gives a place, and this is the page that comes to take it: first the join, then the
 * stream. Tests that leave it out play a player who has not yet heard of the room.
 */
const enter = async (one: TestPlayer, code: string) => {
  expect((await one.post(`/v1/rooms/${code}/join`)).status).toBe(200);
  return one.listen(code);
};
/**
 * Answers just the rows. Without a query nothing is filtered.
 */
const directory = async (one: TestPlayer, query = '') =>
  (await one.get<DirectoryPage>(`/v1/room-directory?${query}`)).data.rooms;
/**
 * Reading the list also marks its news as told, as the test of the two minutes shows, so a second
 * call may answer differently.
 */
const requests = async (one: TestPlayer) =>
  (await one.get<{ requests: OwnRequest[] }>('/v1/room-admissions')).data.requests;

it('seats players who want the same game, and goes on searching for the one who wants another', async () => {
  const first = await search(ana, { players: 3 });
  expect(first).toMatchObject({ status: 'searching', playersFound: 1, preferences: { players: 3 } });
  // Cléo wants three players too, but her own rules with six cards keep her from Ana's game.
  expect(
    (await search(cleo, { players: 3, rules: 'custom', customRules: { cardsPerPlayer: 6 } })).status,
  ).toBe('searching');
  // Two of three are enough for a room. Ana named no language, so Bo's choice of French becomes
  // that of the room.
  const { status, roomCode } = await search(bo, { players: 3, language: 'fr', voice: 'off' });
  // Ana's code comes from her own ticket and Bo's from his search, so this proves that both were
  // sent to the same room.
  expect([status, (await ticket(ana)).roomCode]).toEqual(['matched', roomCode]);
  const { room } = await enter(ana, roomCode!);
  await enter(bo, roomCode!);
  expect(room.hostId, 'who has waited longest').toBe(ana.id);
  expect(room.discovery).toMatchObject({ kind: 'match', capacity: 3, language: 'fr', voice: 'off' });
  expect(room.conversation!.live).toBe(false);
  // 'matched' has become 'seated' because her page has entered.
  expect(await ticket(ana)).toMatchObject({ status: 'seated', roomCode });
  expect((await ticket(cleo)).status).toBe('searching');

  // The third place fills up by itself, and an English speaker is not put beside a French one.
  expect((await search(cleo, { players: 3, language: 'en' })).status).toBe('searching');
  // A new search replaces the wishes of the old one: without a language and without rules of her
  // own, Cléo now fits.
  expect(await search(cleo, { players: 3 })).toMatchObject({ status: 'matched', roomCode });
});

it('opens rooms for strangers in the host’s own salon, and leaves a silent one for its host to open', async () => {
  for (const one of [ana, cleo]) {
    // Each host saves a background of their own beforehand, so that the room can be told from one
    // with the default salon.
    const salon = { revision: 0, value: { ...DEFAULT_SALON, background: 'background-night' } };
    expect((await one.post('/v1/sync', { changes: { salon } })).status).toBe(200);
  }
  await search(ana, { voice: 'off' });
  // The empty default only satisfies the type; `enter` below would fail if there were no match.
  const { roomCode: matched = '' } = await search(bo);
  const silent = { name: 'Sans un mot', players: 3, voice: 'off' };
  const { data: open } = await cleo.post<Room>('/v1/public-rooms', silent);
  // Two rooms that are silent for different reasons: one through Ana's wish in a search, the other
  // through the form of a public room. Both must behave alike.
  for (const [host, code] of [
    [ana, matched],
    [cleo, open.code],
  ] as const) {
    const { room } = await enter(host, code);
    expect(room.decor!.selected).toMatchObject({
      ownerId: host.id,
      salon: { background: 'background-night' },
    });
    // A function, because the same request is made twice: it is refused while the room is silent
    // and accepted once the host has opened the conversation.
    const join = () =>
      host.post(`/v1/rooms/${code}/voice/presence`, { joined: true, page: 'a', protocol: 2, muted: false });
    expect((await join()).status).toBe(403);
    // The host's one setting changes two things at once: voices are allowed, and what the room
    // shows to others goes from 'off' to 'optional'.
    const { discovery, voice } = await host.say(code, { type: 'conversation', settings: { live: true } });
    expect([discovery!.voice, voice!.allowed, (await join()).status]).toEqual(['optional', true, 200]);
  }
  // Both rooms have been opened by now, so the filter for silent rooms finds nothing.
  expect((await directory(bo, 'voice=off')).length).toBe(0);
  expect((await directory(bo, 'voice=optional'))[0].voice).toBe('optional');
});

it('gives the place of a page that never came to the next player, and finds a hidden page’s search again', async () => {
  await search(ana);
  const { roomCode } = await search(bo);
  const stream = await enter(bo, roomCode!);
  // Ana was matched but never entered. After 31 seconds her place is taken back, while Bo, who has
  // entered, stays.
  timers.pass(31 * SECOND);
  await stream.until(({ room }) => room.members.length === 1);
  // Bo's page has to show itself again after the 31 seconds, since a table where everybody is out
  // of sight gets no new players.
  await look(bo, roomCode!);
  expect(await search(cleo), 'the place is free again').toMatchObject({ status: 'matched', roomCode });
  await enter(cleo, roomCode!);

  // She did not search again: losing the place put her old search back.
  expect((await ticket(ana)).status, 'she has never heard of that room').toBe('searching');
  // Ana asks nothing for five minutes, so her search is still there but counts as hidden.
  timers.pass(5 * MINUTE);
  for (const one of [bo, cleo]) await one.say(roomCode!, { type: 'leaveSalon' });
  expect((await ticket(bo)).status).toBe('idle');
  // Bo fits Ana's wishes, and still he is not matched with her, because she might never come.
  expect((await search(bo)).status, 'nobody waits for a page that is not seen').toBe('searching');
  // Her ask makes her visible again and completes the match at once; Bo's ticket then tells the
  // same.
  expect((await ticket(ana)).status).toBe('matched');
  expect((await ticket(bo)).status).toBe('matched');
});

it('looks for other people when somebody leaves the room for another search', async () => {
  await search(ana);
  const { roomCode } = await search(bo);
  await enter(ana, roomCode!);
  await enter(bo, roomCode!);
  await bo.say(roomCode!, { type: 'leaveSalon' });
  // The room he has just left has a free place and fits his wishes, but he is not sent straight
  // back.
  expect((await search(bo)).status).toBe('searching');
  // Cléo could be paired with Bo, who is searching too, but Ana's room already has a player in it.
  expect((await search(cleo)).roomCode, 'the room with somebody in it comes first').toBe(roomCode);
  await cleo.post(`/v1/rooms/${roomCode}/message`, { type: 'leaveSalon' });
  // Three steps of 7 seconds make 21 in all. Both ask in each step, Ana from the room and Bo from
  // his search, so neither drops out of sight, as would happen after one leap of 21 seconds.
  for (let asked = 0; asked < 3; asked++) {
    timers.pass(7 * SECOND);
    await look(ana, roomCode!);
    await ticket(bo);
  }
  // After that wait, going back to the old room is better than finding nobody.
  expect((await ticket(bo)).roomCode, 'nobody else has come').toBe(roomCode);
});

/** The named players sit in one room of a search, and their pages have come. */
const meet = async (people: TestPlayer[], wishes: object) => {
  let code = '';
  for (const one of people) code = (await search(one, wishes)).roomCode ?? '';
  const streams = await Promise.all(people.map((one) => enter(one, code)));
  return { code, streams };
};

it('counts the wait of whoever searches again from then on', async () => {
  const { code } = await meet([ana, bo], {});
  for (const one of [ana, bo]) await one.post(`/v1/rooms/${code}/message`, { type: 'leaveSalon' });
  await search(cleo, { language: 'fr' });
  // French and English do not go together, so Cléo and Bo both go on waiting and Ana, who named no
  // language, can be paired with either.
  await search(bo, { language: 'en' });
  const { roomCode = '' } = await search(ana);
  // Cléo comes first although Bo had searched before her in the earlier round: his wait began anew
  // with his second search.
  expect((await look(ana, roomCode)).members.map(({ id }) => id)).toEqual([cleo.id, ana.id]);
});

it('sends nobody to a table at which everybody is out of sight', async () => {
  const { code } = await meet([ana, bo], {});
  await bo.say(code, { type: 'leaveSalon' });
  // Ana's stream stays open during these 17 seconds, but her page does not ask for its presence,
  // and that is what counts.
  timers.pass(17 * SECOND);
  expect((await search(cleo)).status, 'her page is open, but she sees nothing of it').toBe('searching');
  // Bo is paired with Cléo and not sent to Ana. The last line proves it: Ana's room holds two, so
  // with Bo in it there would be no place for Dan.
  expect((await search(bo)).status).toBe('matched');
  // One ask is enough to put her table back among those that others are sent to.
  await look(ana, code);
  const dan = await member(server.origin, 'Dan');
  expect((await search(dan)).roomCode, 'she is back').toBe(code);
});

it('sends nobody to a table whose host lets nobody in', async () => {
  const { code } = await meet([ana, bo], { players: 4 });
  // Two of the four places are free, so the host's closed door is the one thing that keeps Cléo
  // out.
  const policy = { mode: 'private', open: false };
  expect((await ana.post(`/v1/rooms/${code}/admission-policy`, policy)).status).toBe(200);
  expect((await search(cleo, { players: 4 })).status).toBe('searching');
  const dan = await member(server.origin, 'Dan');
  // Cléo's earlier search goes on here with the same wishes, and Dan completes it in a new room.
  const others = await meet([cleo, dan], { players: 4 });
  expect(others.code).not.toBe(code);
  expect((await look(cleo, others.code)).members.length).toBe(2);
  // Two and two would fill a table for four, but the closed one is not joined with another table
  // either.
  expect((await ticket(cleo)).roomCode, 'nor two who wait together').toBe(others.code);
});

it('lets only those choose the language who are still there', async () => {
  await search(ana, { players: 3 });
  // Cléo's English becomes the language of a room in which Ana has none. The third place stays
  // free for Bo.
  const { roomCode = '' } = await search(cleo, { players: 3, language: 'en' });
  await enter(ana, roomCode);
  // She has not entered, but the match already made her a member, so she can leave.
  await cleo.say(roomCode, { type: 'leaveSalon' });
  // Ana alone remains and accepts any language, so French fits now.
  expect((await search(bo, { players: 3, language: 'fr' })).roomCode).toBe(roomCode);
});

it('gives the place of somebody asleep to the next player, and the search back to who wakes up', async () => {
  const { code, streams } = await meet([ana, bo], {});
  // Bo says that he is ready and Ana does not, so she is the one whom the table is waiting for.
  await bo.say(code, { type: 'ready', ready: true, revision: 1 });
  // Eighteen steps of 7 seconds are 126 seconds, a little over two minutes. Bo shows himself in
  // each of them and Ana in none.
  for (let asked = 0; asked < 18; asked++) {
    timers.pass(7 * SECOND);
    await look(bo, code);
  }
  // Ana's own stream tells her that she has lost the place; her page learns it without asking.
  await streams[0]!.until(({ messages }) => messages.at(-1)!.type === 'discovery-closed');
  // She was the host, so that role has to pass to Bo, or nobody could lead the room.
  expect((await look(bo, code)).hostId).toBe(bo.id);
  expect((await search(cleo)).roomCode).toBe(code);
  // Her ask counts as waking up, and her search is there again without a new one.
  expect((await ticket(ana)).status).toBe('searching');
});

it('keeps the places of those who have played together, whose pages ask nothing during the game', async () => {
  const { code } = await meet([ana, bo], {});
  for (const one of [ana, bo]) await one.say(code, { type: 'ready', ready: true, revision: 1 });
  await ana.say(code, { type: 'start', revision: 1 });
  // Three minutes are longer than the 126 seconds that cost a sleeper the place in the test above.
  // Here a game was running, so the silence must not count.
  timers.skip(3 * MINUTE);
  // Leaving the table ends the game for a player but not the stay in the room, unlike
  // 'leaveSalon'.
  for (const one of [ana, bo]) await one.say(code, { type: 'leaveTable' });
  // Ana asks first, while Bo's page has been silent for the whole game. Her ask must not remove
  // him.
  expect((await look(ana, code)).members).toHaveLength(2);
  expect((await look(bo, code)).members).toHaveLength(2);
});

it('brings two groups together that fit at one table, and tells both', async () => {
  const dan = await member(server.origin, 'Dan');
  const { code, streams } = await meet([ana, bo], { players: 4 });
  // The two tables have two players each and would fill one for four, but this one wants no
  // voices, so they stay apart at first.
  const { code: other, streams: moving } = await meet([cleo, dan], { players: 4, voice: 'off' });
  // Cléo's look gives the server the occasion to join the tables. Dan's request then tells the
  // result: he gets 200 as long as he still belongs to the old room.
  const isApart = async () => {
    await look(cleo, other);
    return (await dan.get(`/v1/rooms/${other}/presence`)).status === 200;
  };
  const block = (blocked: boolean) => bo.post(`/v1/players/${dan.id}/block`, { blocked });
  expect(await isApart(), 'two of them want no voices').toBe(true);
  // This removes the first obstacle, so the block has to be in place before the next look, or the
  // tables would be joined there.
  await ana.say(code, { type: 'conversation', settings: { live: false } });
  await block(true);
  expect(await isApart(), 'one has blocked another').toBe(true);
  await block(false);
  expect(await isApart()).toBe(false);
  // Those who move see their old room closed, while those who stay get news of the arrivals.
  await moving[0]!.until(({ messages }) => messages.at(-1)!.type === 'discovery-closed');
  await streams[0]!.until(({ messages }) => messages.some(({ type }) => type === 'news'));
  for (const one of [cleo, dan]) {
    // 'matched' and not 'seated': Cléo and Dan have places at the other table, but their pages
    // have yet to enter it. All four are counted.
    expect(await ticket(one)).toMatchObject({ status: 'matched', roomCode: code, playersFound: 4 });
  }
});

it('moves no table that its host has closed, nor two players who no longer want to sit together', async () => {
  const dan = await member(server.origin, 'Dan');
  const { code, streams } = await meet([ana, bo], { players: 4 });
  const open = (isOpen: boolean) =>
    ana.post(`/v1/rooms/${code}/admission-policy`, { mode: 'private', open: isOpen });
  // The door is closed before the others meet. Otherwise Cléo would be sent to the free places at
  // Ana's table and no second table would come about.
  await open(false);
  const { code: other } = await meet([cleo, dan], { players: 4 });
  const block = (blocked: boolean) => bo.post(`/v1/players/${ana.id}/block`, { blocked });
  const staysTogether = async () => {
    const looks = [ana, bo].map((one) => one.get<Room>(`/v1/rooms/${code}/presence`));
    // A player who was moved gets an answer without members, hence the `?.`: it then counts as not
    // together instead of breaking the test.
    return (await Promise.all(looks)).every(({ data }) => data.members?.length === 2);
  };
  expect(await staysTogether()).toBe(true);
  // Blocked first, opened second: in the other order the two tables would fit for a moment. Now
  // the block between Bo and Ana is the one thing that holds them back.
  await block(true);
  await open(true);
  expect(await staysTogether()).toBe(true);
  // The count of members alone could hide a move and a return, so Bo's stream is checked too.
  expect(streams[1]!.messages.filter(({ type }) => type === 'discovery-closed')).toEqual([]);
  await block(false);
  // With the block gone nothing stands in the way, and Ana's look moves her table to the other
  // one.
  await look(ana, code);
  expect((await ticket(bo)).roomCode).toBe(other);
});

it('lets a player search only for as long as no room is entered', async () => {
  await search(ana);
  // A room of her own takes Ana out of the search, so Bo finds nobody a line later.
  const { code } = (await ana.post('/v1/rooms')).data;
  expect((await search(bo)).status).toBe('searching');
  await ana.say(code, { type: 'leaveSalon' });
  // Leaving that room does not bring the old search back; she would have to search anew.
  expect((await ticket(ana)).status).toBe('idle');
  expect((await bo.post<MatchmakingTicket>('/v1/matchmaking/cancel')).data.status).toBe('idle');
  // Made with `player` and not `member`, so there is no account behind the name, and the search is
  // refused.
  const guest = await player(server.origin, 'Invité');
  expect((await guest.post('/v1/matchmaking', { players: 2 })).status).toBe(403);
});

it('takes nobody to a table who has given the search up before hearing of it', async () => {
  await search(ana);
  const { roomCode } = await search(bo);
  // Ana has a place by now but does not know it. Her cancel gives up the place as well as the
  // search, and Bo finds himself alone.
  expect((await ana.post<MatchmakingTicket>('/v1/matchmaking/cancel')).data).toEqual({ status: 'idle' });
  expect((await enter(bo, roomCode!)).room.members.map(({ id }) => id)).toEqual([bo.id]);
  // Once a page has entered, cancelling no longer removes the player; it just reports the seat.
  expect((await bo.post<MatchmakingTicket>('/v1/matchmaking/cancel')).data.status, 'who is there stays').toBe(
    'seated',
  );
});

it('replaces the room of a search by another search, or leaves the player where they are', async () => {
  // Needs other settings than the shared server, so it starts its own and closes it itself;
  // `afterEach` knows the shared one only. The names `ana` and `bo` hide the shared players, who
  // belong to the other server.
  const { origin, close } = await serve({ isPaid: async () => true });
  onTestFinished(close);
  const [ana, bo] = await Promise.all(['Ana', 'Bo'].map((name) => member(origin, name)));
  const { code } = await meet([ana!, bo!], {});
  expect((await search(ana)).roomCode, 'another device finds the same room').toBe(code);
  const another = { players: 2, replacedRoom: code };
  // The search is refused before the old room is given up, so a wish that cannot be met costs
  // nobody their place.
  expect((await ana.post('/v1/matchmaking', { ...another, decks: 2 })).status, 'she has one pack').toBe(403);
  expect((await look(ana, code)).members).toHaveLength(2);
  // Naming the room to be replaced makes the difference: the same search without it, above, led
  // back to that room.
  expect((await search(ana, another)).status).toBe('searching');
  expect((await look(bo, code)).members).toHaveLength(1);
});

it('keeps two players apart of whom one has blocked the other', async () => {
  // Ana does the blocking, but it is Bo who searches second and finds nobody: the block works in
  // both directions.
  await ana.post(`/v1/players/${bo.id}/block`, { blocked: true });
  await search(ana);
  expect((await search(bo)).status).toBe('searching');
  const { roomCode } = await search(cleo);
  await enter(cleo, roomCode!);
  expect((await ticket(bo)).status).toBe('searching');

  await publish(ana, { name: 'Chez Ana' });
  expect([await directory(bo), (await directory(cleo)).length]).toEqual([[], 1]);
  const [{ roomId }] = await directory(cleo);
  // Answers 404, not the 403 of a room that must be asked first, so a blocked player is not told
  // that the room exists.
  expect((await bo.post(`/v1/room-directory/${roomId}/join`)).status).toBe(404);
});

/**
 * Opens a public room and listens to it, so that its host is present there. A const further down
 * than its first use is no problem, because the tests run after the whole module has been read.
 */
const publish = async (one: TestPlayer, wishes: object) => {
  const form = { name: 'La table du soir', seats: '4', players: 4, decks: 1, ...wishes };
  const { data } = await one.post('/v1/public-rooms', form);
  expect(data.error).toBeUndefined();
  await one.listen(data.code);
  return data;
};

it('shows rooms in the directory by name and wish, and never how to get into a private one', async () => {
  const open = await publish(ana, { name: 'Les Couche-Tard', language: 'fr', players: 2 });
  const { code } = (await bo.post('/v1/rooms', { admissionMode: 'request', name: 'Chez Bo', capacity: 8 }))
    .data;
  await bo.listen(code);
  // The bot takes a place like a player: the row below counts two members, one of them a bot.
  await bo.say(code, { type: 'addBot' });
  const rows = await directory(cleo);
  expect(rows.map(({ name, mode, state }) => [name, mode, state])).toEqual([
    ['Chez Bo', 'request', 'open'],
    ['Les Couche-Tard', 'public', 'open'],
  ]);
  expect(rows[0]).toMatchObject({ members: 2, bots: 1, capacity: 8, hostName: 'Bo', language: 'any' });
  // The code alone would let its holder in, so the row carries a `roomId` instead, good only for
  // asking.
  expect(JSON.stringify(rows[0])).not.toContain(code);
  // Spaces around the words, capitals and accents make no difference, so 'COUCHÉ' finds 'Couche'.
  // A room open to any language also answers to English, while the French one does not.
  const cases: [query: string, names: string[]][] = [
    ['q=couche%20', ['Les Couche-Tard']],
    ['q=COUCHÉ', ['Les Couche-Tard']],
    ['kind=request', ['Chez Bo']],
    ['format=duel', ['Les Couche-Tard']],
    ['format=large&voice=off', []],
    ['language=en', ['Chez Bo']],
  ];
  for (const [query, names] of cases) {
    // The query stands on both sides so that a failure names its case.
    expect([query, (await directory(cleo, query)).map(({ name }) => name)]).toEqual([query, names]);
  }
  expect((await cleo.post(`/v1/room-directory/${rows[0].roomId}/join`)).status).toBe(403);
  const joined = await cleo.post(`/v1/room-directory/${rows[1].roomId}/join`);
  expect(joined.data.code).toBe(open.code);
  // The room for two holds Ana and Cléo now. It stays in the list as full.
  expect((await directory(bo)).map(({ state }) => state)).toEqual(['open', 'full']);
});

it('gives no place beside somebody who has blocked the player and has come in meanwhile', async () => {
  const { code } = (await ana.post('/v1/rooms', { admissionMode: 'request', capacity: 5 })).data;
  await ana.listen(code);
  await cleo.post(`/v1/players/${bo.id}/block`, { blocked: true });
  const [{ roomId }] = await directory(bo);
  // Each of the two asks and is accepted here, but neither enters yet: the function that is
  // returned does that later. So both promises stand before the test chooses who goes in first.
  // With five places, lack of room cannot be the cause of a refusal.
  const promised = [bo, cleo].map(async (one) => {
    const asked = await one.post<{ request: OwnRequest }>(`/v1/room-directory/${roomId}/requests`);
    await ana.post(`/v1/room-admissions/${asked.data.request.id}/respond`, { action: 'accept' });
    return () => one.post(`/v1/room-admissions/${asked.data.request.id}/join`);
  });
  const [enterBo, enterCleo] = await Promise.all(promised);
  expect((await enterCleo()).status).toBe(200);
  // The host's promise is not withdrawn but set aside as long as Cléo is there; once she leaves,
  // the same request lets Bo in.
  expect((await requests(bo))[0].state).toBe('unavailable');
  expect((await enterBo()).status).toBe(404);
  await cleo.say(code, { type: 'leaveSalon' });
  expect((await enterBo()).status).toBe(200);
});

it('reserves the place that the host has given, for two minutes', async () => {
  // Two places, one of them Ana's, so there is exactly one to give away.
  const settings = { admissionMode: 'request', name: 'Chez Ana', capacity: 2 };
  const { code } = (await ana.post('/v1/rooms', settings)).data;
  const host = await ana.listen(code);
  const [{ roomId }] = await directory(bo);
  const ask = (one: TestPlayer) => one.post<{ request: OwnRequest }>(`/v1/room-directory/${roomId}/requests`);
  const answer = (id: string, action: string) => ana.post(`/v1/room-admissions/${id}/respond`, { action });
  const waiting = (room: Room) => room.admission!.requests.map(({ user, state }) => `${user.name} ${state}`);

  const { request } = (await ask(bo)).data;
  expect(request).toMatchObject({
    state: 'pending',
    otherSession: false,
    expiresAt: timers.now() + 2 * MINUTE,
  });
  // Asking twice gives the same request and no second entry in the host's list.
  expect((await ask(bo)).data.request.id, 'a second tap').toBe(request.id);
  await host.until(({ room }) => waiting(room).join() === 'Bo pending');
  expect((await answer(request.id, 'decline')).status).toBe(200);
  // Has to be called twice: the first answer brings the refusal, and the second says that it has
  // been told.
  const heard = async () => (await bo.get<OwnRequests>('/v1/room-admissions')).data;
  expect(await heard()).toMatchObject({ requests: [{ state: 'declined' }] });
  expect((await heard()).isTold, 'the next page need not say it again').toBe(true);

  const again = (await ask(bo)).data.request;
  const other = (await ask(cleo)).data.request;
  expect((await bo.post(`/v1/room-admissions/${again.id}/join`)).status, 'nobody lets himself in').toBe(409);
  expect((await bo.post(`/v1/room-admissions/${again.id}/respond`, { action: 'accept' })).status).toBe(404);
  await answer(again.id, 'accept');
  // Ana and the place kept for Bo make two of two. The same count turns away a bot and a player
  // who has the code.
  expect((await answer(other.id, 'accept')).status, 'the last place is promised').toBe(409);
  expect((await ana.post(`/v1/rooms/${code}/message`, { type: 'addBot' })).status).toBe(409);
  expect((await cleo.post(`/v1/rooms/${code}/join`)).status).toBe(409);
  // Closing the door after the promise must not undo it.
  await ana.post(`/v1/rooms/${code}/admission-policy`, { mode: 'request', open: false });
  expect((await bo.post(`/v1/room-admissions/${again.id}/join`)).data.code, 'a promise holds').toBe(code);
  // Entering uses the request up.
  expect(await requests(bo)).toEqual([]);

  await bo.say(code, { type: 'leaveSalon' });
  await ana.post(`/v1/rooms/${code}/admission-policy`, { mode: 'request', open: true });
  // Cléo's request was never answered. No time has passed in this test until now, so these two
  // minutes are its whole life.
  timers.pass(2 * MINUTE);
  await host.until(({ room }) => waiting(room).length === 0);
  expect((await requests(cleo))[0].state).toBe('expired');
});

it('keeps a place no longer than promised, also while the host is away, and says why it is gone', async () => {
  const settings = { admissionMode: 'request', name: 'Chez Ana', capacity: 2 };
  const { code } = (await ana.post('/v1/rooms', settings)).data;
  const host = await ana.listen(code);
  const [{ roomId }] = await directory(bo);
  const { request } = (await bo.post<{ request: OwnRequest }>(`/v1/room-directory/${roomId}/requests`)).data;
  await ana.post(`/v1/room-admissions/${request.id}/respond`, { action: 'accept' });
  host.close();
  // Ana's place and the one kept for Bo fill the room, so it shows as full and not as 'host-away'.
  await vi.waitFor(async () => expect((await directory(cleo))[0].state).toBe('full'));
  // Exactly the time promised: at two minutes the place is already free.
  timers.skip(2 * MINUTE);
  expect(await directory(cleo)).toMatchObject([{ state: 'host-away', reserved: 0 }]);
  expect((await requests(bo))[0]).toMatchObject({
    state: 'expired',
    reason: 'La place n’a pas été prise à temps.',
  });
  // The freed place can be taken with the code, without a request, although the host is away.
  expect((await cleo.post(`/v1/rooms/${code}/join`)).status).toBe(200);
});
