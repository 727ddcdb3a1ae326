/*
 * Checks that a request which comes again under the same id gets its first answer, and that its
 * work is done once. The first four tests post to a whole game server, mostly through a helper
 * whose data directory outlives a restart. There the id, path, body and token decide together
 * whether two requests are the same. The last two tests call keptAnswers alone, with a clock of
 * their own, to see what it keeps and what it lets go.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, it, onTestFinished } from 'vitest';
import type { ChatMessage, Room } from '../../shared/protocol/room';
import { REQUEST_ID, type Session } from '../../shared/protocol/session';
import { createGameServer } from '../app';
import { serve } from '../test-kit';
import { keptAnswers } from './repeats';

/** A server that can be started anew with what it has stored. */
function restartable() {
  const data = mkdtempSync(join(tmpdir(), 'korvane-repeats-'));
  let game = createGameServer({ data });
  // Reads `game` only when the test ends, and so closes the server that runs then, not the one
  // from before a restart.
  onTestFinished(() => {
    game.close();
    rmSync(data, { recursive: true });
  });
  // Without a token the header still says `Bearer`, so all guests of this helper count as one
  // asker, and only id, path and body tell their requests apart.
  const post = async <T>(path: string, body: object, id: string, token = '') => {
    const headers = { Authorization: `Bearer ${token}`, [REQUEST_ID]: id };
    const response = await game.api.request(path, { method: 'POST', headers, body: JSON.stringify(body) });
    return { status: response.status, data: (await response.json()) as T };
  };
  const restart = () => {
    game.close();
    game = createGameServer({ data });
  };
  return { post, restart };
}

it('answers what comes again as it did at first, and does it once, also after a restart', async () => {
  const { post, restart } = restartable();
  const [guest, other] = [
    await post<Session>('/v1/session', { name: 'Ana' }, '1'),
    await post<Session>('/v1/session', { name: 'Ana' }, '2'),
  ];
  expect((await post('/v1/session', { name: 'Ana' }, '1')).data).toEqual(guest.data);
  expect(other.data.id).not.toBe(guest.data.id);

  const { token } = guest.data;
  const { code } = (await post<Room>('/v1/rooms', { capacity: 8 }, '3', token)).data;
  const addRobot = (id: string) => post<Room>(`/v1/rooms/${code}/message`, { type: 'addBot' }, id, token);
  const say = (text: string, id: string) => post<ChatMessage>(`/v1/rooms/${code}/chat`, { text }, id, token);
  // The second one comes while the first still runs.
  const [first, second] = await Promise.all([addRobot('4'), addRobot('4')]);
  // The second finds the first in `running` or already among the kept answers. An answer is kept
  // before it leaves `running`, so there is no gap between the two.
  expect(second).toEqual(first);
  const { data: message } = await say('Bonsoir !', '5');
  expect((await say('Bonsoir !', '5')).data).toEqual(message);
  expect((await say('Bonne nuit !', '5')).data.id, 'another text is another message').not.toBe(message.id);

  // keptAnswers holds its answers in maps, which end with their server. What comes again from here
  // on has to be known from the data directory.
  restart();
  expect((await say('Bonsoir !', '5')).data).toEqual(message);
  const { members, messages } = (await addRobot('4')).data;
  // Robot 4 was asked for three times and came once, beside the owner. The two messages are the
  // two different texts sent under id 5.
  expect([members.length, messages!.length]).toEqual([2, 2]);
  expect((await addRobot('6')).data.members).toHaveLength(3);
});

it('knows a request again at any moment, and when the phone has changed its network meanwhile', async () => {
  const { origin, close } = await serve();
  onTestFinished(close);
  const { post } = restartable();
  for (let turns = 0; turns < 20; turns++) {
    const first = post('/v1/session', {}, `${turns}`);
    // Each round lets the first request run one step further before the second comes, from none to
    // 19, so that they meet at different stages: while the mark is made, while it runs, or once it
    // is answered.
    for (let turn = 0; turn < turns; turn++) await null;
    expect(await post('/v1/session', {}, `${turns}`)).toEqual(await first);
  }
  // Sends no Authorization, so the asker is known by the installation. The network is no part of
  // the mark either, and both calls find the same answer.
  const ask = async (network: string) => {
    const headers = { [REQUEST_ID]: '1', 'X-KV-Installation': 'phone', 'X-Forwarded-For': network };
    return (await fetch(`${origin}/v1/session`, { method: 'POST', headers })).json();
  };
  expect(await ask('192.0.2.1')).toEqual(await ask('198.51.100.1'));
});

it('tries a refused request again, and gives nobody an answer to somebody else', async () => {
  const { post } = restartable();
  const { token } = (await post<Session>('/v1/session', { name: 'Ana' }, '1')).data;
  const { code } = (await post<Room>('/v1/rooms', { capacity: 2 }, '2', token)).data;
  const message = (type: string, id: string, holder = token) =>
    post<Room>(`/v1/rooms/${code}/message`, { type }, id, holder);
  await message('addBot', '3');
  // Owner and robot fill both places. Only answers that are ok are kept, so id 4 really runs again
  // below, once there is a third place.
  expect((await message('addBot', '4')).status).toBe(409);
  await post(`/v1/rooms/${code}/message`, { type: 'configureRoom', capacity: 3 }, '5', token);
  expect((await message('addBot', '4')).status).toBe(200);
  const stranger = (await post<Session>('/v1/session', { name: 'Bo' }, '1')).data;
  // Same id, path and body, but another token: that makes another asker and another mark, so the
  // 200 kept just before isn't found.
  expect((await message('addBot', '4', stranger.token)).status).toBe(404);
});

it('repeats to a session that has ended how it ended, and nothing else', async () => {
  const { post } = restartable();
  const { token } = (await post<Session>('/v1/session', {}, '1')).data;
  const open = () => post<Room>('/v1/rooms', {}, '2', token);
  const endAll = () => post<Session>('/v1/profile/rotate', {}, '3', token);
  const room = await open();
  expect(await open()).toEqual(room);
  const successor = await endAll();
  expect(await endAll()).toEqual(successor);
  // After the rotation the old token has no holder. The answer to `open` was kept as private and
  // is withheld, so the request runs again and gets 401. The rotation's own answer was made when
  // the holder was already gone, so it isn't private and can be repeated.
  expect([successor.status, (await open()).status]).toEqual([200, 401]);
});

it('gives a first answer for some minutes, and then does again what is asked for again', () => {
  let now = 0;
  const kept = keptAnswers({ now: () => now });
  const answer = (content: string) => ({ isPrivate: true, status: 200 as const, type: '', content });
  const found = (...marks: string[]) => marks.map((mark) => kept.find('Ana', mark)?.content);
  kept.add('Ana', 'friend', answer('asked'));
  now += 6 * 60_000;
  kept.add('Ana', 'robot', answer('added'));
  expect(found('friend', 'robot')).toEqual(['asked', 'added']);
  now += 6 * 60_000;
  // Twelve minutes have passed for the first answer and six for the second; ten is the limit.
  expect(found('friend', 'robot')).toEqual([undefined, 'added']);
  kept.add('Ana', 'friend', answer('asked anew'));
  expect(found('friend', 'robot')).toEqual(['asked anew', 'added']);
});

it('lets neither ever new names nor a large answer push out what others still ask for', () => {
  const kept = keptAnswers({ now: () => 0 });
  const answer = (content: string) => ({ isPrivate: true, status: 200 as const, type: '', content });
  kept.add('Ana', 'order', answer('{}'));
  // An answer above SIZES.answerBytes isn't kept at all: making room for it would first drop the
  // small one.
  kept.add('Ana', 'photo', answer('x'.repeat(900_000)));
  expect(kept.find('Ana', 'order')).toBeDefined();

  const askers = Array.from({ length: 100_000 }, (_, index) => `stranger ${index}`);
  for (const asker of askers) kept.add(asker, 'mark', answer('{}'));
  const found = askers.filter((asker) => kept.find(asker, 'mark'));
  // Each answer counts 1024 + 2 = 1026 bytes, 102.6 million for all. The clock stands still, so
  // only SIZES.allAnswerBytes pushes askers out, those who came first before the others.
  expect(found.length).toBeLessThan(70_000);
  expect(found.at(-1)).toBe(askers.at(-1));
});
