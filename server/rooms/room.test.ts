/*
 * Plays through the life of a room from outside, by HTTP requests and event streams against a
 * server that is new for each test. Requests act and return a view of the room, while streams show
 * what the others hear, so a test waits with until before it relies on something sent to them.
 * Time in the server's timers moves by timers.pass, which lets a day go by at once. A refused post
 * returns its status for inspection; a refused say rejects with an error.
 */
import { afterEach, beforeEach, expect, it, onTestFinished } from 'vitest';
import type { Room, RoomMessage } from '../../shared/protocol/room';
import { DEFAULT_SALON } from '../../shared/salon';
import { gather, manualTimers, member, player, playRound, serve, type TestPlayer } from '../test-kit';

const MINUTE = 60_000;
const DAY = 24 * 60 * MINUTE;

let timers: ReturnType<typeof manualTimers>;
let server: Awaited<ReturnType<typeof serve>>;
// The server gets the timers at its start, so both have to be made anew together: a clock moved on
// by one test would otherwise reach into the next.
beforeEach(async () => {
  timers = manualTimers();
  server = await serve({ timers });
});
afterEach(() => server.close());

const join = (one: TestPlayer, code: string) => one.post(`/v1/rooms/${code}/join`);
const look = async (one: TestPlayer, code: string) => (await one.get(`/v1/rooms/${code}/presence`)).data;
/**
 * This route also answers somebody who has left the room, where presence would refuse.
 */
const canReturn = async (one: TestPlayer, code: string) =>
  (await one.get<{ canReturn: boolean }>(`/v1/rooms/${code}/status`)).data.canReturn;

it('lets a friend in by the code, once, and knows a player in one room at a time', async () => {
  const { code, players, streams } = await gather(server.origin, ['Ana'], { name: 'La table des amis' });
  expect(code).toMatch(/^[0-9A-F]{6}$/);
  const bo = await player(server.origin, 'Bo');
  // Codes are handed out in capitals, but are accepted in small letters as well.
  const joined = await join(bo, code.toLowerCase());
  expect(joined.data).toMatchObject({ code, name: 'La table des amis', hostId: players[0].id, game: null });
  await streams[0].until(({ room }) => room.members.length === 2);
  const { messages } = streams[0];
  const heard = messages.length;
  // The time differs with each reply and is left out. Everything else must be the same, and Ana's
  // stream must stay silent: joining twice is no second arrival.
  const { serverTime: _, ...again } = (await join(bo, code)).data;
  expect(joined.data).toMatchObject(again);
  expect(messages.length).toBe(heard);

  // Opening a room of his own takes Bo out of Ana's without any message to leave it.
  const own = await bo.post('/v1/rooms');
  await streams[0].until(({ room }) => room.members.length === 1);
  expect((await bo.get(`/v1/rooms/${code}/presence`)).data).toMatchObject({ code: 'room-gone' });
  // The last one out closes the door.
  await join(bo, code);
  // Two different answers with the same status 404: 'room-gone' is for a room that still stands
  // but no longer has the player in it, 'room-missing' for one that has ended.
  expect((await join(players[0], own.data.code)).data).toMatchObject({ code: 'room-missing' });
});

it('slows down whoever tries out codes', async () => {
  const { code } = await gather(server.origin, ['Ana']);
  const guesser = await player(server.origin, 'X');
  // Ana's room may by chance have the very code that is meant to be wrong.
  const wrong = code === '000000' ? '000001' : '000000';
  const own = (await guesser.post('/v1/rooms')).data.code;
  // Ten wrong codes still get a plain 404. From then on even the right one is refused with 429, so
  // that the reply tells nothing about the code, until a minute has passed.
  for (let guess = 0; guess < 10; guess++) expect((await join(guesser, wrong)).status).toBe(404);
  expect((await join(guesser, code)).status).toBe(429);
  expect((await join(guesser, own)).status, 'a member comes back all the same').toBe(200);
  timers.pass(MINUTE);
  expect((await join(guesser, code)).status).toBe(200);
});

it('lets a household type wrong codes, and refuses no right one for its neighbours', async () => {
  const { code } = await gather(server.origin, ['Ana']);
  let device = 0;
  /** Each guest comes from another part of one household's network, by way of two proxies on this machine. */
  const tryCodes = async (...codes: string[]) => tryCodesAs(await player(server.origin, 'X'), ...codes);
  const tryCodesAs = async ({ session }: TestPlayer, ...codes: string[]) => {
    // The counter goes into the fourth group of the IPv6 address, so the guests have different /64
    // networks with the same first 48 bits. The nine calls in this test give 71 to 79.
    const headers = {
      Authorization: `Bearer ${session.token}`,
      'X-Forwarded-For': `10.0.0.${++device}, [2001:db8:0:7${device}::1]:4711, 127.0.0.1`,
    };
    const statuses: number[] = [];
    // One after the other, because the expected statuses depend on how many wrong codes came
    // before.
    for (const tried of codes) {
      const reply = await fetch(`${server.origin}/v1/rooms/${tried}/join`, { method: 'POST', headers });
      statuses.push(reply.status);
    }
    return statuses;
  };
  // No room can have this code, since codes consist of hexadecimal digits.
  const wrong = Array(10).fill('zzzzzz');
  const early = await player(server.origin, 'Y');
  await tryCodesAs(early, ...wrong);
  for (let guest = 0; guest < 5; guest++) expect(await tryCodes(...wrong)).not.toContain(429);
  // Sixty wrong codes have come from the household by now: ten from the early guest and ten from
  // each of the five others. The next guest gets just three more 404s and is then refused even the
  // right code. The one after that mistypes once and still gets in, so the tighter limit falls on
  // the guest and not on the neighbours.
  expect(await tryCodes(...wrong.slice(0, 4), code)).toEqual([404, 404, 404, 429, 429]);
  expect(await tryCodes(wrong[0], code)).toEqual([404, 200]);
  timers.pass(MINUTE);
  expect(await tryCodesAs(early, code), 'nor for what was mistyped before').toEqual([200]);
});

it('refuses what a message may not do, and changes nothing', async () => {
  const { code, players } = await gather(server.origin, ['Ana', 'Bo'], { capacity: 3 });
  const [ana, bo] = players;
  const before = await look(ana, code);
  // The statuses follow the reason: 403 for what this player may not do, 400 for a message that is
  // malformed or out of range, 409 for what doesn't fit the present state, such as drawing without
  // a game. The type 'constructor' is there because every plain object inherits a property of that
  // name, and a careless lookup by type would find it. The last case pairs rules with an
  // impossible capacity, and has to be refused as a whole.
  const cases: [TestPlayer, object, number][] = [
    [bo, { type: 'start' }, 403],
    [bo, { type: 'pace', pace: 'quick' }, 403],
    [bo, { type: 'kick', targetId: ana.id }, 403],
    [bo, { type: 'chooseSalon', ownerId: ana.id, revision: before.decor!.selected.revision }, 403],
    [bo, { type: 'conversation', settings: { text: false } }, 403],
    [ana, { type: 'kick', targetId: ana.id }, 403],
    [ana, { type: 'conversation', settings: { text: 'no' } }, 400],
    [ana, { type: 'configurePrivate', name: 'ab', capacity: 4 }, 400],
    [ana, { type: 'configurePrivate', name: 'Chez Ana', capacity: 21 }, 400],
    [ana, { type: 'decks', deckCount: 1.5 }, 400],
    [ana, { type: 'action', action: { type: 'draw' } }, 409],
    [ana, { type: 'reclaimTurn' }, 409],
    [ana, { type: 'joinTable' }, 409],
    [ana, { type: 'rematch-start' }, 409],
    [ana, { type: 'withdrawSalon' }, 403],
    [ana, { type: 'constructor' }, 400],
    [ana, { type: 'configureRoom', rules: { cardsPerPlayer: 10 }, capacity: 1 }, 400],
  ];
  for (const [one, message, status] of cases) {
    const reply = await one.post(`/v1/rooms/${code}/message`, message);
    // The message is compared with itself so that a failure shows which case it was.
    expect([message, reply.status]).toEqual([message, status]);
    expect(reply.data.error).toBeTruthy();
  }
  const { serverTime: _, ...after } = await look(ana, code);
  // The comparison runs backwards because serverTime was taken out of the later view: the earlier
  // one may hold more than is asked for.
  expect(before).toMatchObject(after);

  // A robot takes a place like anybody else: with Ana, Bo and this one, the capacity of 3 is
  // reached, and neither another robot nor a guest fits in.
  await ana.say(code, { type: 'addBot' });
  expect((await ana.post(`/v1/rooms/${code}/message`, { type: 'addBot' })).data).toMatchObject({
    code: 'room-full',
  });
  expect((await join(await player(server.origin, 'Cléo'), code)).data).toMatchObject({ code: 'room-full' });
});

it('lays out no more packs than the player has who opens the table', async () => {
  // This server has an option of its own, so it has to be closed here; afterEach closes just the
  // shared one.
  const { origin, close } = await serve({ isPaid: async () => true });
  onTestFinished(close);
  const ana = await member(origin, 'Ana');
  const locked = { status: 403, data: { error: 'Le paquet choisi doit être débloqué.' } };
  const wishes = { players: 4, decks: 8 };
  expect(await ana.post('/v1/rooms', { deckCount: 8 })).toMatchObject(locked);
  expect(await ana.post('/v1/public-rooms', { name: 'Chez Ana', ...wishes })).toMatchObject(locked);
  expect(await ana.post('/v1/matchmaking', wishes)).toMatchObject(locked);
  const { code } = (await ana.post('/v1/rooms')).data;
  // A room that opened with the default can't be changed afterwards to get round the lock, by
  // either of the two messages that set the packs. Even two are too many here.
  for (const type of ['decks', 'configureRoom'])
    expect(await ana.post(`/v1/rooms/${code}/message`, { type, deckCount: 2 })).toMatchObject(locked);
});

it('asks everybody again after each change of what they agreed on', async () => {
  const { code, players } = await gather(server.origin, ['Ana', 'Bo'], { admissionMode: 'public' });
  const [ana, bo] = players;
  // The revision is read right before it is confirmed, because a player agrees to one state of the
  // settings and not to whatever comes later.
  const confirm = async (one: TestPlayer) => {
    const { revision } = (await look(one, code)).discovery!;
    return one.say(code, { type: 'ready', ready: true, revision });
  };
  await confirm(ana);
  const { discovery } = await confirm(bo);
  expect(discovery!.ready).toEqual([ana.id, bo.id]);

  const { decor } = await bo.say(code, {
    type: 'proposeSalon',
    salon: { ...DEFAULT_SALON, lighting: 30 } as never,
  });
  // The host's own proposal comes first in the list, so Bo's is at index 1.
  const { ownerId, revision: salonRevision } = decor!.proposals[1];
  const changes: RoomMessage[] = [
    { type: 'configureRoom', capacity: 6 },
    { type: 'rules', rules: { cardsPerPlayer: 5 } as never },
    { type: 'decks', deckCount: 2 },
    { type: 'chooseSalon', ownerId, revision: salonRevision },
  ];
  // Each change must empty the list of those who are ready and give a new revision. The number
  // read before the change is then refused to both: Bo can't agree to what has been replaced, and
  // Ana can't start with it.
  for (const change of changes) {
    await confirm(bo);
    const { revision } = (await look(ana, code)).discovery!;
    const changed = await ana.say(code, change);
    expect(changed.discovery).toMatchObject({ ready: [] });
    expect(changed.discovery!.revision).not.toBe(revision);
    await expect(bo.say(code, { type: 'ready', ready: true, revision })).rejects.toThrow('409');
    await expect(ana.say(code, { type: 'start', revision })).rejects.toThrow('409');
  }
  // Ana alone is ready, so the start fails for want of Bo. His consent then makes the same
  // revision good enough: getting ready doesn't count as a change. The five cards show that the
  // rules set in the loop were kept.
  const { revision } = (await confirm(ana)).discovery!;
  await expect(ana.say(code, { type: 'start', revision })).rejects.toThrow('prêt');
  await confirm(bo);
  expect((await ana.say(code, { type: 'start', revision })).game!.hand).toHaveLength(5);
});

it('shuts an excluded player out with a reason', async () => {
  const { code, players, streams } = await gather(server.origin, ['Ana', 'Bo', 'Cléo']);
  await players[0].say(code, { type: 'start' });
  const room = await players[0].say(code, { type: 'kick', targetId: players[1].id });
  expect(room.members.map(({ name }) => name)).toEqual(['Ana', 'Cléo']);
  // The excluded player is gone from the members, but the seat stays in the game, marked as
  // withdrawn and played by a robot, so the others' round isn't upset.
  expect(room.game!.players[1]).toMatchObject({ withdrawn: true, bot: true });
  await streams[1].until(({ ended }) => ended);
  expect(streams[1].messages.at(-1)).toMatchObject({ type: 'discovery-closed', code });
  for (const reply of [await join(players[1], code), await players[1].get(`/v1/rooms/${code}/presence`)]) {
    expect([reply.status, reply.data.code]).toEqual([403, 'room-moderated']);
  }
  // Both leave the table first, so that a running game can't be the reason for turning the
  // stranger away.
  await players[0].say(code, { type: 'leaveTable' });
  await players[2].say(code, { type: 'leaveTable' });
  const stranger = await player(server.origin, 'Bo again');
  expect((await join(stranger, code)).status, 'the code that the excluded player knows').toBe(403);
  const { inviteCode } = await look(players[0], code);
  // The room keeps its code for the members; newcomers need the new invitation code, and find the
  // same room behind it.
  expect((await join(stranger, inviteCode!)).data).toMatchObject({ code, inviteCode });
});

it('misses a page that has fallen silent, and believes one that answers', async () => {
  const { code, players, streams } = await gather(server.origin, ['Ana', 'Bo']);
  const answer = async (index: number) => {
    // The server names the stream in a comment line of the event stream. The page sends that name
    // back, which shows that it still receives and not merely that a connection is open.
    const sign = /^: alive (\w+)$/m;
    await streams[index].until(({ text }) => sign.test(text));
    const stream = sign.exec(streams[index].text)?.[1];
    return (await players[index].post(`/v1/rooms/${code}/alive`, { stream })).status;
  };
  expect([await answer(0), await answer(1)]).toEqual([200, 200]);
  // Bo's page stops answering while its stream stays open. Ana's answers after each of the six
  // steps of 5 s, so after half a minute just one of them is missed.
  streams[1].answers = false;
  for (let time = 0; time < 6; time++) {
    timers.pass(5000);
    expect(await answer(0)).toBe(200);
  }
  await streams[0].until(({ room }) => !room.members[1].connected);
  expect(streams[0].room.members[0].connected).toBe(true);
  await streams[1].until(({ ended }) => ended);
  expect(await answer(1), 'a page that comes back hears that its stream is closed').toBe(409);
});

it('keeps strangers out of a running tournament, and lets its spectators come back', async () => {
  const table = await gather(server.origin, ['Ana', 'Bo', 'Cléo', 'Dan'], {
    rules: { cardsPerPlayer: 2 },
  });
  const { code, players } = table;
  await players[0].say(code, { type: 'start' });
  const { game } = await playRound(table);
  await players[0].act(code, { type: 'nextRound', version: game!.version });
  // The loser may be any of the four, Ana included; the quitter is somebody else who is still
  // playing. Two humans stay at the table, without whom it would be cleared and the tournament
  // with it.
  const out = players.find(({ id }) => id === game!.loserId)!;
  const quitter = players.find(({ id }) => id !== game!.loserId && id !== players[0].id)!;
  await out.say(code, { type: 'leaveSalon' });
  await quitter.say(code, { type: 'leaveSalon' });

  expect(await canReturn(out, code)).toBe(true);
  // The loser's seat is eliminated but not withdrawn, which is what canJoinTable asks for while a
  // game is running. Coming back leads to the lobby first, and to the table as a spectator.
  expect((await join(out, code)).data).toMatchObject({ inLobby: true, canJoinTable: true });
  const watching = await out.say(code, { type: 'joinTable' });
  expect(watching.game!.observedHand!.cards.length).toBeGreaterThan(0);

  // Leaving in mid-round withdrew this player's seat. That gives another refusal than the stranger
  // gets, who never had a seat in this tournament.
  expect(await canReturn(quitter, code)).toBe(false);
  expect((await join(quitter, code)).data).toMatchObject({ code: 'tournament-left' });
  const stranger = await player(server.origin, 'Eva');
  expect((await join(stranger, code)).data).toMatchObject({ code: 'room-playing' });
});

it('passes the room on when the host leaves or stays away', async () => {
  const { code, players, streams } = await gather(server.origin, ['Ana', 'Bo', 'Cléo']);
  // Leaving hands the room on at once, to the next in the list; a host who merely loses the
  // connection gets some time to return.
  await players[0].say(code, { type: 'leaveSalon' });
  await streams[2].until(({ room }) => room.hostId === players[1].id);
  // A page of the player that knows nothing of the departure hears of it.
  timers.pass(3000);
  await streams[0].until(({ ended }) => ended);
  expect(streams[0].messages.at(-1)).toMatchObject({ type: 'discovery-closed' });

  streams[1].close();
  // Ana has left the list, so index 0 is Bo now.
  await streams[2].until(({ room }) => !room.members[0].connected);
  timers.pass(3 * MINUTE);
  await streams[2].until(({ room }) => room.hostId === players[2].id);
});

it('shares one complete salon, which the host chooses', async () => {
  // What a player sends is corrected and not refused: the seat that isn't owned becomes 'none',
  // and a lighting of 1000 is cut to 90.
  const { code, players } = await gather(server.origin, ['Ana', 'Bo'], {
    salon: {
      table: 'atelier-tables-13',
      // The seat has to be bought first, and Ana hasn't.
      furniture: 'atelier-seats-06',
      lighting: 1000,
      decorations: ['plant'],
      modelSettings: Object.fromEntries(
        ['atelier-tables-13', 'atelier-tables-14', 'plant-terracotta', 'plant-ceramic'].map((id) => [id, {}]),
      ),
    },
  });
  const [ana, bo] = players;
  const selected = async () => (await look(bo, code)).decor!.selected;
  expect(await selected()).toMatchObject({
    ownerId: ana.id,
    revision: expect.stringMatching(/./),
    salon: { table: 'atelier-tables-13', furniture: 'none', lighting: 90 },
  });
  const { modelSettings } = (await selected()).salon;
  expect(
    ['atelier-tables-13', 'atelier-tables-14', 'plant-terracotta', 'plant-ceramic'].map(
      (id) => id in modelSettings!,
    ),
    'everybody gets what stands in the salon, and not how its owner has set all the rest',
  ).toEqual([true, false, true, false]);
  const propose = (one: TestPlayer, lighting: number) =>
    one.say(code, { type: 'proposeSalon', salon: { ...DEFAULT_SALON, lighting } as never });
  // Bo's second proposal replaces his first and gets a new revision. Ana's choice names the old
  // one and is refused, so she can't end up with a salon other than the one she looked at.
  const { decor } = await propose(bo, 30);
  const { revision } = decor!.proposals[1];
  await propose(bo, 31);
  await expect(ana.say(code, { type: 'chooseSalon', ownerId: bo.id, revision })).rejects.toThrow('409');
  const current = (await look(ana, code)).decor!.proposals[1].revision;
  await ana.say(code, { type: 'chooseSalon', ownerId: bo.id, revision: current });
  expect(await selected()).toMatchObject({ ownerId: bo.id, salon: { lighting: 31 } });
  // What was chosen goes back to the host's own when its owner takes it away.
  await bo.say(code, { type: 'withdrawSalon' });
  expect(await selected()).toMatchObject({ ownerId: ana.id });
  // While the host's own salon is the chosen one, a new proposal from the host takes effect
  // without being chosen again.
  await propose(ana, 40);
  expect(await selected()).toMatchObject({ ownerId: ana.id, salon: { lighting: 40 } });

  await ana.post('/v1/profile', { name: 'Anaïs' });
  expect((await look(bo, code)).name, 'a room without a name of its own is called after its host').toBe(
    'Salon de Anaïs',
  );

  // The salon of a host who has left stays until the next host brings another one.
  await bo.post('/v1/profile', { name: 'Boris' });
  await ana.say(code, { type: 'leaveSalon' });
  expect(await selected()).toMatchObject({ ownerId: ana.id });
  await propose(bo, 50);
  expect(await selected()).toMatchObject({ ownerId: bo.id, ownerName: 'Boris', salon: { lighting: 50 } });
  // The new name shows up although the salon was selected under the old one.
  await bo.post('/v1/profile', { name: 'Bob' });
  expect(await selected()).toMatchObject({ ownerId: bo.id, ownerName: 'Bob' });

  await bo.say(code, { type: 'addBot' });
  // Once the game has started, the salon is locked, even for the host who owns it.
  expect((await bo.say(code, { type: 'start' })).decor!.locked).toBe(true);
  await expect(propose(bo, 60)).rejects.toThrow('409');
});

it('sends a chat message and a reaction on their own', async () => {
  const { code, players, streams } = await gather(server.origin, ['Ana', 'Bo']);
  const [ana, bo] = players;
  const react = (emoji: string) => bo.post<object>(`/v1/rooms/${code}/reaction`, { emoji });
  expect((await react('👍')).status).toBe(409);
  await ana.say(code, { type: 'start' });
  // The start must have arrived before the messages are counted, or it would be taken for one of
  // the two expected below.
  await streams[0].until(({ room }) => room.game);
  const heard = streams[0].messages.length;
  // Blanks at both ends are cut off, while the line break inside the text stays.
  const sent = await bo.post<{ id: string }>(`/v1/rooms/${code}/chat`, { text: '  Salut !\nÇa va ? ' });
  const long = await bo.post(`/v1/rooms/${code}/chat`, { text: 'x'.repeat(501) });
  expect(long.data.error).toBe('Le message est limité à 500 caractères.');
  expect((await react('👍')).status).toBe(200);
  expect((await react('🚗')).status).toBe(400);
  // Four attempts make two messages: the chat that is too long and the emoji that isn't allowed
  // reach nobody.
  await streams[0].until(({ messages }) => messages.length === heard + 2);
  expect(streams[0].messages.slice(heard)).toMatchObject([
    {
      type: 'chat',
      message: { id: sent.data.id, kind: 'text', authorId: bo.id, author: 'Bo', text: 'Salut !\nÇa va ?' },
    },
    { type: 'reaction', reaction: { playerId: bo.id, emoji: '👍' } },
  ]);
  // The chat is kept with the room; the reaction is passed on and leaves nothing there.
  expect((await look(ana, code)).messages).toHaveLength(1);

  await ana.say(code, { type: 'conversation', settings: { text: false, reactions: false } });
  await streams[1].until(({ messages }) => messages.some(({ type }) => type === 'conversation-policy'));
  // The status is 403 now, where the reaction before the game got 409: the host has forbidden it,
  // and it isn't a matter of the moment.
  expect((await bo.post(`/v1/rooms/${code}/chat`, { text: 'Oh' })).status).toBe(403);
  expect((await react('👍')).status).toBe(403);
});

it('keeps a stream open with comments, and ends a room that nobody used for a day', async () => {
  const { code, streams } = await gather(server.origin, ['Ana']);
  const second = await player(server.origin, '', undefined);
  expect((await second.get<Room>(`/v1/rooms/${code}/presence`)).status).toBe(404);
  const { length } = streams[0].text;
  timers.pass(14_000);
  // The pattern is tied to both ends of what came since, so exactly one sign of life and nothing
  // else may have arrived.
  await streams[0].until(({ text }) => /^: alive \w+\n\n$/.test(text.slice(length)));
  timers.pass(DAY - MINUTE);
  expect(streams[0].ended).toBe(false);
  // So far 23 h 59 min 14 s have passed, which is less than a day. Twenty minutes more go beyond
  // it, and the room ends although Ana's stream is open: listening alone doesn't count as use.
  timers.pass(20 * MINUTE);
  await streams[0].until(({ ended }) => ended);
  expect(streams[0].messages.at(-1)).toMatchObject({ type: 'discovery-closed', code });
});
