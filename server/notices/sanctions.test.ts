/*
 * Plays through what a sanction does to players who are already in a room: muting, banning,
 * pardon, friend requests and the inbox. Sanctions come in by publishing the whole list anew, so
 * whoever is missing from the next list is pardoned. The tests then watch the players' open
 * streams for what the server says unasked, and send requests to see what it refuses. The clock
 * starts at a fixed moment, which makes the sentences with a remaining time predictable.
 */
import { expect, it, onTestFinished } from 'vitest';
import type { FriendList } from '../../shared/protocol/friends';
import type { Inbox } from '../../shared/protocol/notices';
import { gather, player, servePublishing, type TestPlayer } from '../test-kit';

/**
 * The Z matters: without it the start would depend on the time zone of the machine, and the hour
 * up to UNTIL would not be an hour.
 */
const START = Date.parse('2027-01-01 12:00Z');
const UNTIL = '2027-01-01 13:00 UTC';

async function gathered(names: string[]) {
  const server = await servePublishing(START);
  const table = await gather(server.origin, names);
  for (const stream of table.streams) onTestFinished(stream.close);
  const say = (person: TestPlayer) => person.post(`/v1/rooms/${table.code}/chat`, { text: 'Bonsoir' });
  // The shape of the Refusal that the sanctions throw; the sentence in it is the same one that the
  // player reads elsewhere.
  const refused = (sentence: string) => ({ status: 403, data: { code: 'sanctioned', error: sentence } });
  return { ...server, ...table, say, refused };
}

it('silences whoever may not talk at once and until the end, and says why', async () => {
  const { timers, publish, code, players, streams, say, refused } = await gathered(['Ana', 'Bo']);
  const [ana, bo] = players;
  const join = { joined: true, page: 'bo', protocol: 2, muted: false };
  await bo.post(`/v1/rooms/${code}/voice/presence`, join);
  // Seen from Ana's stream: Bo has to vanish from the voice participants while voice stays allowed
  // for her.
  const hears = (count: number) =>
    streams[0].until(({ room }) => room.voice?.participants?.length === count && room.voice.allowed);
  publish('sanctions', [{ player: bo.id, kind: 'mute', reason: 'Insultes.', until: UNTIL }]);
  await hears(0);
  // Exactly 60 minutes remain. That is no longer under 60, so the sentence changes to hours, and a
  // count of 1 takes no plural s.
  const sentence = 'Vos discussions sont suspendues pendant encore 1 heure. Motif : Insultes.';
  await streams[1].until(({ messages }) =>
    messages.some((message) => message.type === 'sanction' && message.sentence === sentence),
  );
  await streams[1].until(({ room }) => room.voice?.allowed === false);
  expect(await say(bo)).toMatchObject(refused(sentence));
  expect((await say(ana)).status).toBe(200);

  // Brings the clock to 13:00 sharp. A sanction holds only while its end is later than now, so it
  // is over at that very moment.
  timers.pass(3_600_000);
  await streams[1].until(({ room }) => room.voice?.allowed);
  expect((await say(bo)).status).toBe(200);
});

it('sends whoever is banned away with the reason, and keeps a seat for whoever was banned by mistake', async () => {
  const { origin, timers, publish, code, players, streams, refused } = await gathered(['Ana', 'Bo', 'Cy']);
  const [ana, bo, cy] = players;
  await ana.say(code, { type: 'start' });
  // Without "until" the ban has no end, and the sentence names no remaining time.
  const ban = ({ id }: TestPlayer) => ({ player: id, kind: 'ban', reason: 'Triche.' });
  publish('sanctions', [ban(bo), ban(cy)]);
  const reason = 'Votre compte est suspendu. Motif : Triche.';
  for (const stream of streams.slice(1)) {
    await stream.until(({ ended }) => ended);
    expect(stream.messages.at(-1)).toMatchObject({ type: 'discovery-closed', reason, keepsSeat: true });
  }
  expect(await bo.post(`/v1/rooms/${code}/join`)).toMatchObject(refused(reason));
  expect(await bo.post('/v1/rooms', {})).toMatchObject(refused(reason));
  // Ana's game goes on: bots sit in for both of the banned players.
  await streams[0].until(({ room }) => room.temporaryBotIds?.length === 2);

  // Only Bo is pardoned before the two minutes pass. Cy is still banned during them, which makes
  // the difference between the seat that is kept and the one that is lost.
  publish('sanctions', [ban(cy)]);
  timers.pass(120_000);
  await bo.post(`/v1/rooms/${code}/join`);
  // The ban ended Bo's first stream, so he needs a new one.
  onTestFinished((await bo.listen(code)).close);
  expect((await bo.say(code, { type: 'reclaimTurn' })).game?.players[1]).not.toHaveProperty(
    'withdrawn',
    true,
  );
  // Cy's ban has to go first; otherwise the answer would be the refusal for the sanction and say
  // nothing about the seat.
  publish('sanctions', []);
  expect((await cy.post(`/v1/rooms/${code}/join`)).data).toMatchObject({ code: 'tournament-left' });

  // Where no seat is at stake, nobody waits.
  const dee = await player(origin, 'Dee');
  const waiting = (await dee.post('/v1/rooms', {})).data.code;
  await cy.post(`/v1/rooms/${waiting}/join`);
  publish('sanctions', [ban(cy)]);
  expect((await dee.get(`/v1/rooms/${waiting}/presence`)).data.members).toHaveLength(1);
  // Somebody without any sanction tries the old code: it has stopped working for everyone, since
  // the banned player knows it.
  const cyAgain = await player(origin, 'Cy again');
  expect((await cyAgain.post(`/v1/rooms/${waiting}/join`)).data).toMatchObject({ code: 'code-replaced' });
});

it('lets nobody who is banned ask for a friendship, nor show a new name in an earlier request', async () => {
  const { publish, players } = await gathered(['Ana', 'Bo']);
  const [ana, bo] = players;
  const request = () => bo.post('/v1/friends', { action: 'request', targetId: ana.id });
  const incoming = async () => (await ana.get<FriendList>('/v1/friends')).data.incoming;
  await request();
  expect(await incoming()).toHaveLength(1);
  publish('sanctions', [{ player: bo.id, kind: 'ban', reason: 'Insultes.' }]);
  // The request was made before the ban and still disappears from Ana's list.
  expect(await incoming()).toEqual([]);
  expect((await request()).status).toBe(403);
});

it('is new to the player until a page has told of it', async () => {
  const { publish, players } = await gathered(['Ana']);
  const [ana] = players;
  publish('sanctions', [{ player: ana.id, kind: 'warning', reason: 'Restez aimable.' }]);
  const inbox = async () => (await ana.get<Inbox>('/v1/inbox')).data.sanctions;
  const [warning] = await inbox();
  expect(warning).toMatchObject({
    isNew: true,
    sentence: 'L’équipe vous adresse un avertissement. Motif : Restez aimable.',
  });
  // Reading changes only the mark: the warning has no end and stays in the inbox.
  await ana.post('/v1/inbox/read', { id: warning!.id });
  expect(await inbox()).toMatchObject([{ isNew: false }]);
});
