/*
 * Plays whole games against a served instance, as several players at once, and checks turns,
 * missed turns, lost connections, robots, the lobby and what a player may see. A test gathers a
 * table, sends messages and moves through its players, and reads the room from the answer, from a
 * fresh look or from an open stream. Game time moves by hand through the timers that the server
 * was given, while the streams deliver in real time; so a test first passes the time and then
 * waits until a stream shows the effect.
 */
import { afterEach, beforeEach, expect, it } from 'vitest';
import type { Room } from '../../shared/protocol/room';
import { gather, manualTimers, moveFor, playRound, serve, type TestTable } from '../test-kit';

const SECOND = 1000;
/** Small hands make short rounds. */
const SHORT = { rules: { cardsPerPlayer: 2 } };

let timers: ReturnType<typeof manualTimers>;
let server: Awaited<ReturnType<typeof serve>>;
// The timers must exist before the server that is built on them. Both are new for each test, so
// time passed in one doesn't reach the next.
beforeEach(async () => {
  timers = manualTimers();
  server = await serve({ timers });
});
afterEach(() => server.close());

/**
 * Asks the server anew for the room as this player sees it. A stream may still be behind, and an
 * answer to another player shows that one's hand.
 */
const look = async ({ code, players }: TestTable, index: number) =>
  (await players[index].get(`/v1/rooms/${code}/presence`)).data;

/** The index of the player on turn, and of another one. */
const turnOf = ({ players }: TestTable, room: Room) => {
  // While a robot is on turn nobody is found: the first index is then -1 and the second 0. Whoever
  // uses this needs a room in which a person is on turn.
  const onTurn = players.findIndex(({ id }) => id === room.turnPlayerId);
  return [onTurn, (onTurn + 1) % players.length];
};

it('plays a tournament of several rounds and never tells anybody another hand', async () => {
  const table = await gather(server.origin, ['Ana', 'Bo', 'Cléo'], SHORT);
  const { code, players, streams } = table;
  await players[0].say(code, { type: 'start' });
  const first = await playRound(table);
  expect(first.game).toMatchObject({ phase: 'roundOver', round: 1 });

  // A move names the version of the game it was made for. This one is refused for another reason:
  // the next round is the host's to start until the wait below is over.
  const { version } = first.game!;
  await expect(players[1].act(code, { type: 'nextRound', version })).rejects.toThrow('403');
  expect((await look(table, 1)).canStartNextRound).toBe(false);
  // A host who is there and does nothing holds nobody up for long.
  timers.pass(2 * 60 * SECOND);
  await streams[1].until(({ room }) => room.canStartNextRound);
  await players[1].act(code, { type: 'nextRound', version });
  expect((await look(table, 1)).canStartNextRound).toBe(false);
  // Three players need two rounds here, and two players in the tests below need one.
  const last = await playRound(table);
  expect(last.game!.phase).toBe('tournamentOver');

  // "Play again together" is another tournament in the same room.
  await expect(players[1].say(code, { type: 'rematch-start' })).rejects.toThrow('403');
  const again = await players[0].say(code, { type: 'rematch-start' });
  expect(again.game).toMatchObject({ phase: 'playing', round: 1 });
  expect(again.tournamentId).not.toBe(last.tournamentId);

  const { game } = again;
  // The answer to the host can be ahead of the streams. Without this wait the frames of the new
  // deal might be missing from the comparison.
  await Promise.all(streams.map((stream) => stream.until(() => stream.room.game?.version === game!.version)));
  const frames = streams.map(({ messages }) =>
    messages.flatMap((frame) => ('room' in frame ? [frame.room] : [])),
  );
  // Both parts are needed, so that a hand of the first tournament is not compared with one of the
  // rematch that happens to have the same version.
  const position = ({ tournamentId, game }: Room) => `${tournamentId} ${game?.version}`;
  let compared = 0;
  for (const [index, own] of frames.entries()) {
    // Searches everything the stream has sent, and not just the rooms: whoever knew the seed might
    // work out the cards.
    expect(streams[index].text).not.toContain('"seed"');
    for (const room of own.filter((frame) => frame.game)) {
      // Cards stand in the own hand and in what everybody saw; who is out of the round may watch one hand.
      const {
        hand,
        legalIds: _,
        drawnCardId: __,
        top: ___,
        events: ____,
        observedHand,
        ...rest
      } = room.game!;
      // With the fields that may show cards taken out, no card id may be left anywhere in the
      // room. Text with "7-hearts-" in it, for instance, would fail.
      expect(JSON.stringify({ ...room, game: rest })).not.toMatch(/\d-(hearts|diamonds|clubs|spades|joker)-/);
      expect(observedHand === null || room.game!.canWatchHands).toBe(true);
      for (const others of frames.filter((other) => other !== own)) {
        // The other player may have no frame for this position, because a stream skips records
        // that were replaced while they waited. Such a gap is passed over and not counted.
        const same = others.find((frame) => frame.game && position(frame) === position(room));
        const shared = hand.filter(({ id }) => same?.game?.hand.some((card) => card.id === id));
        expect(shared).toEqual([]);
        if (same) compared++;
      }
    }
  }
  // Guards against a test that passes because it found nothing to compare. A pair of hands counts
  // twice, once from either side.
  expect(compared).toBeGreaterThan(20);
});

it('gives a turn its time, and the seat to a robot after two missed turns', async () => {
  const table = await gather(server.origin, ['Ana', 'Bo'], { rules: { turnSeconds: 30 } });
  const { code, players } = table;
  let room = await players[0].say(code, { type: 'start' });
  const ana = players[0].id;
  expect(room.turnPlayerId).toBe(ana);
  expect(room.turnDeadline! - room.turnStartedAt!).toBe(30 * SECOND);
  // The cards are still being dealt on the players' tables.
  expect(room.turnStartedAt!).toBeGreaterThan(room.serverTime);

  for (const missed of [1, 2]) {
    const { game, turnDeadline } = await look(table, 0);
    // Goes exactly to the deadline, where the turn still stands; the second after it is what ends
    // the turn.
    timers.pass(turnDeadline! - timers.now());
    expect((await look(table, 0)).game!.version).toBe(game!.version);
    timers.pass(SECOND);
    room = await look(table, 0);
    expect(room.game!.version).toBeGreaterThan(game!.version);
    // The number of the missed turn is in the comparison so that a failure tells which of the two
    // it was. One missed turn leaves the seat with its player, the second gives it away.
    expect([missed, room.canReclaim]).toEqual([missed, missed === 2]);
    if (missed === 1) {
      // Bo may need more than one move before Ana is on turn again, such as a draw and then a
      // pass. His own look supplies the hand from which his move is chosen.
      while (room.turnPlayerId !== ana) {
        const { game: own } = await look(table, 1);
        room = await players[1].act(code, moveFor(own!, players[1].id));
      }
    }
  }
  expect(room.temporaryBotIds).toEqual([ana]);
  const { version } = room.game!;
  // The seat is still Ana's, but she can't move for it until she has taken it back. The message is
  // matched in the language in which the server answers.
  await expect(players[0].act(code, { type: 'draw', version })).rejects.toThrow('Reprenez votre main');
  const { hand } = room.game!;
  room = await players[0].say(code, { type: 'reclaimTurn' });
  expect(room).toMatchObject({ canReclaim: false, temporaryBotIds: [] });
  expect(room.game!.hand).toEqual(hand);
});

it('lets robots play at their pace', async () => {
  const table = await gather(server.origin, ['Ana'], { pace: 'quick', capacity: 5 });
  const { code, players } = table;
  for (let robot = 0; robot < 4; robot++) await players[0].say(code, { type: 'addBot' });
  let room = await players[0].say(code, { type: 'start' });
  expect(room.members.slice(1).every(({ id, bot }) => /^bot-.*\d$/.test(id) && bot)).toBe(true);
  room = await players[0].act(code, moveFor(room.game!, players[0].id));
  // The move may have been a draw, which leaves the turn with the player. Without the pass no
  // robot would be on turn, and the checks below would wait in vain.
  if (room.game!.currentPlayerId === players[0].id) {
    room = await players[0].act(code, { type: 'pass', version: room.game!.version });
  }
  // A robot's turn shows neither a player on turn nor a deadline; who is to move stands in the
  // game's currentPlayerId.
  expect(room).toMatchObject({ turnPlayerId: null, turnDeadline: null });
  // The two steps enclose the robot's pace: after one second it still thinks, and within the next
  // minute it has moved.
  timers.pass(SECOND);
  expect((await look(table, 0)).game!.version).toBe(room.game!.version);
  timers.pass(60 * SECOND);
  expect((await look(table, 0)).game!.version).toBeGreaterThan(room.game!.version);
});

it('keeps the seat of a lost connection for a while, then a robot takes it', async () => {
  const table = await gather(server.origin, ['Ana', 'Bo']);
  const { code, players, streams } = table;
  const started = await players[0].say(code, { type: 'start' });
  const [lost, other] = turnOf(table, started);
  // Goes past the deal and ten seconds into the turn, so that the connection is lost while the
  // turn's time is running.
  timers.pass(started.turnStartedAt! - timers.now() + 10 * SECOND);

  streams[lost].close();
  // A function and not a value, because the stream's room is replaced with each record and the
  // member must be looked up again.
  const memberLost = () => streams[other].room.members.find(({ id }) => id === players[lost].id)!;
  await streams[other].until(() => !memberLost().connected);
  expect(memberLost().reconnectUntil! - streams[other].room.serverTime).toBeGreaterThan(20 * SECOND);

  // Back in time: the same hand, and the time of the turn that was lost comes back.
  timers.pass(5 * SECOND);
  streams[lost] = await players[lost].listen(code);
  const { room } = streams[lost];
  expect(room.game!.hand.length).toBe(started.rules.cardsPerPlayer);
  // The player who was lost is the one on turn, so the five seconds away are added to the
  // deadline. For another player this would prove nothing.
  expect(room.turnDeadline).toBe(started.turnDeadline! + 5 * SECOND);
  await streams[other].until(() => memberLost().connected);
  expect(memberLost().reconnectUntil).toBeUndefined();

  streams[lost].close();
  await streams[other].until(() => !memberLost().connected);
  // Longer than the seat is kept. The earlier absence of five seconds doesn't shorten this one.
  timers.pass(31 * SECOND);
  await streams[other].until(() => memberLost().temporaryBot);
  streams[lost] = await players[lost].listen(code);
  expect(streams[lost].room.canReclaim).toBe(true);
});

it('stands still while nobody is there', async () => {
  const table = await gather(server.origin, ['Ana'], { pace: 'quick' });
  const { code, players, streams } = table;
  await players[0].say(code, { type: 'addBot' });
  const started = await players[0].say(code, { type: 'start' });
  timers.pass(started.turnStartedAt! - timers.now() + 10 * SECOND);
  streams[0].close();
  // The server notices the closed stream a moment later.
  await expect.poll(async () => (await look(table, 0)).members[0].connected).toBe(false);
  timers.pass(3600 * SECOND);
  const back = await players[0].listen(code);
  expect(back.room.game!.version).toBe(started.game!.version);
  // Ten seconds of the turn were used before the stream closed, and the hour since then costs
  // nothing: of a turn of 30 seconds, 20 would be left.
  expect(back.room.turnDeadline! - timers.now()).toBe(started.rules.turnSeconds * SECOND - 10 * SECOND);
  expect(back.room.canReclaim).toBe(false);
});

it('goes back to waiting when the last human has left the table', async () => {
  const table = await gather(server.origin, ['Ana', 'Bo']);
  const { code, players } = table;
  await players[0].say(code, { type: 'start' });
  const left = await players[0].say(code, { type: 'leaveTable' });
  expect(left).toMatchObject({ inLobby: true, canJoinTable: false });
  expect(left.game!.players[0]).toMatchObject({ withdrawn: true, bot: true });
  // Leaving in the middle of a round gives the seat up for this tournament: a robot plays it on,
  // and there is no way back to it.
  await expect(players[0].say(code, { type: 'joinTable' })).rejects.toThrow('409');
  // With the last human gone the game is dropped, and so nobody is in the lobby beside a table any
  // more. Both can then be dealt in again, also the one who had withdrawn.
  expect(await players[1].say(code, { type: 'leaveTable' })).toMatchObject({ game: null, inLobby: false });
  expect((await players[0].say(code, { type: 'start' })).game!.players).toHaveLength(2);
});

it('waits for nobody who has closed the page with the results', async () => {
  const table = await gather(server.origin, ['Ana', 'Bo'], SHORT);
  const { code, players, streams } = table;
  await players[0].say(code, { type: 'start' });
  expect((await playRound(table)).game!.phase).toBe('tournamentOver');
  streams[1].close();
  await streams[0].until(({ room }) => !room.members[1].connected);
  // Bo is away but his seat is still kept, so the results stay for him. Once that time is over,
  // nobody is left to wait for and the game goes.
  expect((await players[0].say(code, { type: 'return-lobby' })).game).not.toBeNull();
  timers.pass(31 * SECOND);
  await streams[0].until(({ room }) => room.game === null);
});

it('keeps a tournament whose players wait in the lobby for the next round', async () => {
  const table = await gather(server.origin, ['Ana', 'Bo', 'Cléo'], SHORT);
  const { code, players } = table;
  await players[0].say(code, { type: 'start' });
  await playRound(table);
  // Between two rounds leaving the table gives nothing up, unlike during a round: everybody may
  // still join, and the host can begin the next round from the lobby.
  for (const person of players) await person.say(code, { type: 'leaveTable' });
  const room = await look(table, 0);
  expect(room).toMatchObject({ inLobby: true, canStartNextRound: true, canJoinTable: true });
  const next = await players[0].act(code, { type: 'nextRound', version: room.game!.version });
  expect(next).toMatchObject({ inLobby: false, game: { round: 2 } });
  // Whoever went to the lobby at the same moment was overtaken, and has given nothing up.
  const dealtIn = players.find(({ id }) => !next.game!.eliminatedIds.includes(id))!;
  // With withdraws set to false the page asks for the lobby without giving up. A round is running
  // by now, so the request is refused instead of being taken as a withdrawal.
  await expect(dealtIn.say(code, { type: 'leaveTable', withdraws: false })).rejects.toThrow('409');
  expect((await look(table, 0)).game!.players.some(({ withdrawn }) => withdrawn)).toBe(false);
  // The others who are still in the tournament sit down with the host; who is out stays in the lobby.
  for (const index of [1, 2]) {
    const { inLobby, game } = await look(table, index);
    expect(inLobby).toBe(game!.eliminatedIds.includes(players[index].id));
  }
});

/** The people who are on turn play, and the robots think, until the round is over. */
async function playWithRobots(table: TestTable): Promise<Room> {
  const { code, players } = table;
  for (;;) {
    const room = await look(table, 0);
    if (room.game!.phase !== 'playing') return room;
    // The first player's view tells whose turn it is, but a move needs the hand of the one on
    // turn, hence the second look. An index of -1 means that a robot is to move, and then time has
    // to pass.
    const onTurn = players.findIndex(({ id }) => id === room.turnPlayerId);
    if (onTurn < 0) timers.pass(5 * SECOND);
    else await players[onTurn].act(code, moveFor((await look(table, onTurn)).game!, players[onTurn].id));
  }
}

it('leaves a host who gave the tournament up in the lobby when the next round begins', async () => {
  const table = await gather(server.origin, ['Ana', 'Bo', 'Cléo', 'Dan'], SHORT);
  const { code, players } = table;
  await players[0].say(code, { type: 'start' });
  await players[0].say(code, { type: 'leaveTable' });
  const { version } = (await playWithRobots(table)).game!;
  // Giving the tournament up doesn't take the host's right to start the next round. It does keep
  // the host from being seated by it, as happens to one who merely waited in the lobby.
  const room = await players[0].act(code, { type: 'nextRound', version });
  expect(room).toMatchObject({ inLobby: true, game: { round: 2 } });
});

it('takes nobody for a robot who only sees the results', async () => {
  const table = await gather(server.origin, ['Ana', 'Bo'], SHORT);
  const { code, players, streams } = table;
  await players[0].say(code, { type: 'start' });
  streams[1].close();
  await streams[0].until(({ room }) => !room.members[1].connected);
  timers.pass(31 * SECOND);
  await streams[0].until(({ room }) => room.members[1].temporaryBot);
  expect((await playWithRobots(table)).game!.phase).toBe('tournamentOver');
  await players[1].listen(code);
  const { temporaryBotIds, members } = await look(table, 0);
  // The game still lists the seat as played by a robot, but once it is over and Bo is back, the
  // members show him as himself.
  expect(temporaryBotIds).toEqual([players[1].id]);
  expect([members[1].bot, members[1].temporaryBot]).toEqual([undefined, undefined]);
});

it('tells a page that listens by its stream alone what a move has changed', async () => {
  const table = await gather(server.origin, ['Ana', 'Bo']);
  const { code, players, streams } = table;
  await players[0].say(code, { type: 'start' });
  for (const stream of streams) await stream.until(({ room }) => room.game);
  // The table has just been shown, and rests for a moment before it is shown again.
  await new Promise((rested) => setTimeout(rested, 150));
  const { turnPlayerId, game } = await look(table, 0);
  const onTurn = players.findIndex(({ id }) => id === turnPlayerId);
  // The page says which of a player's pages sends the move; here the player's id stands for the
  // one that listens.
  const move = (page: string) =>
    players[onTurn].post(`/v1/rooms/${code}/message`, {
      type: 'action',
      action: moveFor(streams[onTurn].room.game!, turnPlayerId!),
      page,
    });
  const { data } = await move(players[onTurn].id);
  // The answer carries no room, since the stream brings it. Its serverTime tells from which record
  // on the move is included.
  expect(data).toEqual({ code, serverTime: expect.any(Number), isOnItsWay: true });
  await streams[onTurn].until(({ room }) => room.serverTime >= data.serverTime);
  expect(streams[onTurn].room.game!.version).toBe(game!.version + 1);
  expect((await move('another page')).data).not.toHaveProperty('isOnItsWay');
  for (const { id: page, post } of players)
    expect((await post(`/v1/rooms/${code}/message`, { type: 'leave', page })).status).toBe(200);
});
