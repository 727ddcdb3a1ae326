/*
 * Tries out talk in a room over HTTP, with test players who post requests and listeners whose
 * streams show what reaches each member. Every test gets its own server and timers that are moved
 * by hand, so limits and delays don't depend on real waiting. Tests that compare events first let
 * `settle` connect everybody, then look at what arrives after that point. The relay credentials
 * are checked by calling `iceServers` directly.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { ChatMessage, StreamMessage } from '../../../shared/protocol/room';
import type { VoiceList } from '../../../shared/protocol/talk';
import { gather, type Listener, manualTimers, player, serve, type TestPlayer } from '../../test-kit';
import { iceServers } from './ice-servers';

let timers: ReturnType<typeof manualTimers>;
let server: Awaited<ReturnType<typeof serve>>;
beforeEach(async () => {
  timers = manualTimers();
  server = await serve({ timers });
});
afterEach(() => server.close());

const OPUS = 'audio/webm;codecs=opus';

/** Bytes that begin as a recording does. */
function recording(length: number): Uint8Array<ArrayBuffer> {
  // `getRandomValues` throws above 65,536 bytes, so longer recordings have to be put together
  // differently. The four bytes set next are the ones that `isRecording` looks for in this type.
  const audio = crypto.getRandomValues(new Uint8Array(length));
  audio.set([0x1a, 0x45, 0xdf, 0xa3]);
  return audio;
}

/** Sends a recording the way a page does: the bytes as they are. */
async function record(
  { session }: TestPlayer,
  code: string,
  audio: Uint8Array<ArrayBuffer>,
  { type = OPUS, duration = '2000' } = {},
) {
  const response = await fetch(`${server.origin}/v1/rooms/${code}/chat/voice`, {
    method: 'POST',
    headers: { Authorization: `Bearer ${session.token}`, 'Content-Type': type, 'X-Audio-Duration': duration },
    body: audio,
  });
  // On a refusal `message` holds whatever JSON came back, so `status` has to be looked at first.
  return { status: response.status, message: (await response.json()) as ChatMessage };
}

const play = ({ session }: TestPlayer, code: string, id: string) =>
  fetch(`${server.origin}/v1/rooms/${code}/audio/${id}`, {
    headers: { Authorization: `Bearer ${session.token}` },
  });

/** The room with everybody there, and how much each of them has heard until then. */
async function settle(names: string[]) {
  const table = await gather(server.origin, names);
  const isComplete = ({ room }: Listener) =>
    room.members.length === names.length && room.members.every(({ connected }) => connected);
  // Each stream is awaited, as one may learn later than another that all are connected. Otherwise
  // late arrivals would be counted among the events after `heard`.
  for (const stream of table.streams) await stream.until(isComplete);
  return { ...table, heard: table.streams.map(({ messages }) => messages.length) };
}

/**
 * `heard` is a count taken earlier, and so the index of the first event after it.
 */
const typesSince = ({ messages }: Listener, heard: number) => messages.slice(heard).map(({ type }) => type);

it('hands a recorded message on byte by byte, and lets go of the oldest of whoever holds most', async () => {
  const { code, players, streams, heard } = await settle(['Ana', 'Bo']);
  const [ana, bo] = players;
  const audio = recording(60_000);
  const { message } = await record(bo, code, audio);
  await streams[0].until(({ messages }) => messages.length > heard[0]);
  // The event carries the very message that the sender got as the answer.
  expect(streams[0].messages.slice(heard[0])).toEqual([{ type: 'chat', message }]);
  expect(message).toMatchObject({ kind: 'voice', authorId: bo.id, durationMs: 2000 });
  const reply = await play(ana, code, message.id);
  expect(reply.headers.get('Content-Type')).toBe(OPUS);
  expect(new Uint8Array(await reply.arrayBuffer())).toEqual(audio);

  // Each case spoils one header of a valid request. `audio/mp4` is a supported type, but the bytes
  // don't begin like one; 45001 is one millisecond too long.
  const refused: [object, number][] = [
    [{ type: 'text/html' }, 400],
    [{ type: 'audio/mp4' }, 400],
    [{ duration: '45001' }, 400],
    [{ duration: 'NaN' }, 400],
  ];
  for (const [headers, status] of refused) {
    expect([headers, (await record(bo, code, audio, headers)).status]).toEqual([headers, status]);
  }
  expect((await play(await player(server.origin, 'X'), code, message.id)).status).toBe(404);

  // Ana's recording is older than all the large ones that follow, yet must outlast some of them.
  const quiet = (await record(ana, code, audio)).message;
  // Zeros after a valid beginning are enough, since only the beginning is compared.
  const large = new Uint8Array(2_000_000);
  large.set(audio);
  const sent: string[] = [];
  for (let count = 0; count < 9; count++) {
    // A minute between recordings keeps the limits from refusing any of these nine.
    timers.skip(60_000);
    sent.push((await record(bo, code, large)).message.id);
  }
  // The clock stands still from here: with the last one of the loop, three large recordings pass
  // within the same moment and the fourth is refused.
  expect((await record(bo, code, large)).status).toBe(200);
  expect((await record(bo, code, large)).status).toBe(200);
  expect((await record(bo, code, large)).status, 'nobody speaks that fast').toBe(429);
  const found = await Promise.all(sent.map(async (id) => (await play(ana, code, id)).status));
  // Eleven large recordings were accepted and the first three are gone, which leaves eight, or
  // 16,000,000 bytes. Bo's sums are the largest, so his oldest go, while Ana's 60,000 bytes stay.
  expect(found).toEqual([404, 404, 404, ...Array(6).fill(200)]);
  expect((await play(bo, code, quiet.id)).status, 'what another has said before').toBe(200);

  await ana.say(code, { type: 'conversation', settings: { recorded: false } });
  // The host's setting is checked ahead of the limits, hence 403 and not the 429 of a moment ago.
  expect((await record(bo, code, audio)).status).toBe(403);
});

it('takes back what somebody has said who deletes their profile, also after they have left', async () => {
  const { code, players, streams } = await settle(['Ana', 'Bo', 'Cy']);
  const [ana, bo, cy] = players;
  // A recorded message gives an `undefined` entry here, so it still counts in the length.
  const texts = () => streams[0].room.messages?.map(({ text }) => text);
  const say = (person: TestPlayer, text: string) => person.post(`/v1/rooms/${code}/chat`, { text });
  await say(bo, 'J’habite 12 rue des Lilas');
  const { message } = await record(cy, code, recording(2000));
  await say(ana, 'Ne dites pas cela ici.');
  // Cy is no longer in the room when the profile goes, so the deletion has to reach rooms that the
  // author has left.
  await cy.say(code, { type: 'leaveSalon' });
  for (const person of [bo, cy]) await person.post('/v1/profile/delete', { confirm: 'SUPPRIMER' });
  await streams[0].until(() => texts()?.length === 1);
  expect(texts()).toEqual(['Ne dites pas cela ici.']);
  // Ana is still a member, so the 404 means that the sound itself is gone and not that she may not
  // ask.
  expect((await play(ana, code, message.id)).status).toBe(404);
});

it('connects the voices of a room without a word about anything else', async () => {
  const { code, players, streams, heard } = await settle(['Ana', 'Bo', 'Cléo']);
  const [ana, bo, cleo] = players;
  const join = (one: TestPlayer, muted: boolean) =>
    one.post<VoiceList>(`/v1/rooms/${code}/voice/presence`, {
      joined: true,
      page: one.id,
      protocol: 2,
      muted,
    });
  const signal = (from: TestPlayer, to: TestPlayer) =>
    from.post<object>(`/v1/rooms/${code}/voice/signal`, { targetId: to.id, signal: { reset: true } });
  const lastVoices = ({ messages }: Listener) =>
    messages.findLast(
      (one): one is StreamMessage & { type: 'voice-presence' } => one.type === 'voice-presence',
    )?.participants;

  await join(ana, true);
  expect((await signal(ana, bo)).status, 'Bo takes no part yet').toBe(409);
  const reply = await join(bo, false);
  const both = [
    { id: ana.id, muted: true },
    { id: bo.id, muted: false },
  ];
  // The answer names the page that holds the caller's own voice, but not Ana's page.
  expect(reply.data.participants).toEqual([both[0], { ...both[1], page: bo.id }]);
  // Joining again with the same state tells nobody anything, which is why the lists below hold two
  // presences and not three.
  await join(bo, false);
  await signal(ana, bo);
  await streams[1].until(({ messages }) => messages.at(-1)?.type === 'voice-signal');
  expect(streams[1].messages.at(-1)).toEqual({ type: 'voice-signal', from: ana.id, signal: { reset: true } });
  expect(typesSince(streams[1], heard[1])).toEqual(['voice-presence', 'voice-presence', 'voice-signal']);
  // The chat message serves as a marker: once Cléo has it, a signal sent to her by mistake would
  // have shown up before it.
  await cleo.post(`/v1/rooms/${code}/chat`, { text: 'Vous m’entendez ?' });
  await streams[2].until(({ messages }) => messages.at(-1)?.type === 'chat');
  expect(typesSince(streams[2], heard[2])).toEqual(['voice-presence', 'voice-presence', 'chat']);

  // The host blocks a microphone that its device still calls open.
  await ana.say(code, { type: 'conversation', targetId: bo.id, muted: true });
  // Ana has muted herself, so all are muted as soon as the host's block on Bo takes effect.
  await streams[2].until((stream) => lastVoices(stream)!.every(({ muted }) => muted));
  await ana.say(code, { type: 'conversation', targetId: bo.id, muted: false });
  await streams[2].until((stream) => !lastVoices(stream)![1].muted);

  // Who has lost the last stream cannot be reached, and comes back by joining anew.
  streams[1].close();
  await streams[2].until((stream) => lastVoices(stream)!.length === 1);
  // Joining needs an open stream, since signals could not reach the player otherwise.
  expect((await join(bo, false)).status).toBe(409);
  const again = await bo.listen(code);
  expect(again.room.voice!.participants).toEqual([both[0]]);
  await join(bo, false);
  await streams[2].until((stream) => lastVoices(stream)!.length === 2);

  // Signals go to the other's phone whatever they hold.
  const description = { type: 'offer', sdp: 'a'.repeat(40_000) };
  const offer = () =>
    ana.post(`/v1/rooms/${code}/voice/signal`, { targetId: bo.id, signal: { description } });
  // Fifty signals of 40,000 characters go out at once; between 11 and 14 may pass before the limit
  // holds back the rest.
  const replies = await Promise.all(Array.from({ length: 50 }, offer));
  const passed = replies.filter(({ status }) => status === 200).length;
  expect([passed > 10, passed < 15]).toEqual([true, true]);

  await ana.say(code, { type: 'start' });
  await bo.say(code, { type: 'leaveTable', withdraws: true });
  // Withdrawing from the game takes Bo out of the voices without a request of his own; Ana alone
  // is left.
  await streams[2].until((stream) => lastVoices(stream)!.length === 1);
  expect((await join(bo, true)).status, 'who has withdrawn writes').toBe(403);
  await ana.say(code, { type: 'conversation', settings: { live: false } });
  await streams[2].until((stream) => lastVoices(stream)!.length === 0);
  // With live voice switched off the answer is 403, even for a signal to somebody who takes no
  // part, which gave 409 above.
  expect([(await join(ana, true)).status, (await signal(cleo, ana)).status]).toEqual([403, 403]);
});

it('leaves a player’s voice to the page that has opened it last, until that one goes', async () => {
  const { code, players, streams } = await settle(['Ana', 'Bo']);
  const [ana, bo] = players;
  // A second stream of the same player, under its own page name; the first one stays open.
  const laptop = await bo.listen(code, 'laptop');
  const tell = (page: string, presence: object) =>
    bo.post<VoiceList>(`/v1/rooms/${code}/voice/presence`, { page, protocol: 2, muted: false, ...presence });
  const own = (page: string) => [{ id: bo.id, muted: false, page }];
  const voices = ({ messages }: Listener) =>
    messages.flatMap((one) => (one.type === 'voice-presence' ? [one.participants] : []));

  expect((await tell('phone', { joined: true })).data.participants).toEqual(own('phone'));
  expect((await tell('laptop', { joined: true })).data.participants).toEqual(own('laptop'));
  // Three events for two joins: the takeover is told as the phone's voice leaving and the laptop's
  // arriving.
  await streams[1].until((phone) => voices(phone).length === 3);
  expect(voices(streams[1]), 'the phone hears that it has lost the voice').toEqual([
    own('phone'),
    [],
    own('laptop'),
  ]);
  // The phone no longer holds the voice, so its leaving must not end the laptop's.
  expect((await tell('phone', { joined: false })).data.participants, 'a late farewell').toEqual(
    own('laptop'),
  );
  laptop.close();
  // The fourth event is the empty list that follows when the page holding the voice closes.
  await streams[0].until((stream) => voices(stream).length === 4);
  const voice = [{ id: bo.id, muted: false }];
  expect(voices(streams[0]), 'the others hear that it is another one, and not whose page has it').toEqual([
    voice,
    [],
    voice,
    [],
  ]);
  // Bo still has his first stream, so losing the voice doesn't make him count as disconnected.
  expect((await ana.get(`/v1/rooms/${code}/presence`)).data.members.every(({ connected }) => connected)).toBe(
    true,
  );
});

it('keeps two players apart of whom one has blocked the other', async () => {
  const { code, players, streams } = await settle(['Ana', 'Bo', 'Cléo']);
  const [ana, bo, cleo] = players;
  const write = (one: TestPlayer, text: string) => one.post(`/v1/rooms/${code}/chat`, { text });
  for (const one of players) {
    const presence = { joined: true, page: one.id, protocol: 2, muted: true };
    await one.post(`/v1/rooms/${code}/voice/presence`, presence);
  }
  await write(bo, 'Avant');
  await ana.post(`/v1/players/${bo.id}/block`, { blocked: true });
  await write(bo, 'Après');
  await write(ana, 'Moi aussi');
  await write(cleo, 'Fin');
  // Gathers three views of one player: the chat events that came by stream, the messages the
  // server now lists, and the voices it lists. `Fin` is written last, so once it has arrived the
  // earlier messages have too.
  const heardBy = async (index: number) => {
    const stream = streams[index];
    const said = () => stream.messages.flatMap((one) => (one.type === 'chat' ? one.message.text : []));
    await stream.until(() => said().includes('Fin'));
    const { messages, voice } = (await players[index].get(`/v1/rooms/${code}/presence`)).data;
    return [said(), messages!.map(({ text }) => text), voice!.participants!.map(({ id }) => id)];
  };
  // `Avant` reached Ana before the block and stays among her events, but the list she fetches now
  // leaves out all that Bo has written.
  expect(await heardBy(0)).toEqual([
    ['Avant', 'Moi aussi', 'Fin'],
    ['Moi aussi', 'Fin'],
    [ana.id, cleo.id],
  ]);
  // The block works both ways: Bo misses what Ana writes and her voice, and keeps his own
  // messages.
  expect(await heardBy(1)).toEqual([
    ['Avant', 'Après', 'Fin'],
    ['Avant', 'Après', 'Fin'],
    [bo.id, cleo.id],
  ]);
  expect((await heardBy(2))[0]).toEqual(['Avant', 'Après', 'Moi aussi', 'Fin']);

  const hears = (index: number, count: number) =>
    streams[index].until(({ room }) => room.voice!.participants!.length === count);
  // Both streams must first show two voices. Otherwise the wait for three below could be met by
  // the state from before the block.
  await Promise.all([hears(0, 2), hears(1, 2)]);
  await ana.post(`/v1/players/${bo.id}/block`, { blocked: false });
  await Promise.all([hears(0, 3), hears(1, 3)]);
  // Bo's messages come back in their old places, as the block had withheld them and not deleted
  // them.
  expect(streams[0].room.messages!.map(({ text }) => text)).toEqual(['Avant', 'Après', 'Moi aussi', 'Fin']);
});

it('logs once that voices find no way', async () => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => {});
  const { code, players } = await gather(server.origin, ['Ana', 'Ben']);
  for (const one of players) expect((await one.post(`/v1/rooms/${code}/voice/unreached`)).status).toBe(200);
  // Both players report the failure and both get 200, but the log has a single entry.
  expect(log.mock.calls).toEqual([[expect.stringContaining('KORVANE_TURN')]]);
});

it('gives each player credentials for the relay that end by themselves', () => {
  const settings = {
    stun: ['stun:a.example:3478'],
    turn: ['turn:a.example:3478?transport=udp', 'turns:a.example:5349'],
    secret: 'north',
  };
  // Noon falls exactly on a six-hour boundary, and the end lies two stretches on, at the next
  // midnight. One minute before six in the evening would give the same end, so credentials last
  // between six and twelve hours.
  const noon = Date.UTC(2027, 0, 1, 12);
  const [stun, turn] = iceServers(settings, 'ana', noon);
  expect(stun).toEqual({ urls: ['stun:a.example:3478'] });
  // The credential is computed from the whole username, so any change to the form of the end time
  // or the player id changes it too.
  expect(turn).toEqual({
    urls: ['turn:a.example:3478?transport=udp', 'turns:a.example:5349'],
    username: `${Date.UTC(2027, 0, 2) / 1000}:ana`,
    credential: 'dhTKe/7HN6ZlXxN2QWD6xCH1nSk=',
  });
});

it('tells nobody what is said after they have left, even while their page still listens', async () => {
  const { code, players, streams } = await gather(server.origin, ['Ana', 'Bo']);
  await players[1].say(code, { type: 'leave' });
  await players[0].post(`/v1/rooms/${code}/chat`, { text: 'Enfin seule !' });
  // Ana's stream proves that the message was sent out before Bo's is examined.
  await streams[0].until(({ text }) => text.includes('Enfin seule'));
  // Moves the timers on so that the server ends the stream of the player who left. Only an ended
  // stream shows for certain that nothing more will come.
  timers.pass(2000);
  await streams[1].until(({ ended }) => ended);
  expect(streams[1].text).not.toContain('Enfin seule');
});
