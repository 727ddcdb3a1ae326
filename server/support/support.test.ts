/*
 * Tests support letters through the HTTP interface of a running server, from the first letter to
 * the limits on how many are taken. The first two tests move a manual clock, and publishing a file
 * also lets two seconds pass so that the server reads it. The last one makes up many guests behind
 * one forwarded address to reach the limit they share.
 */
import { expect, it } from 'vitest';
import type { Support } from '../../shared/protocol/support';
import { player, serve, servePublishing, type TestPlayer } from '../test-kit';

it('carries a conversation between a player and the team', async () => {
  const { origin, timers, publish } = await servePublishing(Date.parse('2027-01-01 12:00'));
  const [ana, bo] = await Promise.all(['Ana', 'Bo'].map((name) => player(origin, name)));
  const request = {
    subject: 'Le micro se coupe',
    category: 'technical',
    message: 'Il se coupe à chaque tour.',
    clientKey: 'draft-1',
  };
  const { id } = (await ana.post<{ id: string }>('/v1/support', request)).data;
  // The reply got lost on its way, and the page sends the request again.
  expect((await ana.post<{ id: string }>('/v1/support', request)).data.id).toBe(id);
  const more = { ...request, message: 'Il se coupe à chaque tour, sauf le premier.' };
  // The first of these differs from the stored text and becomes a reply; the second is the same
  // text under the same key and is dropped.
  for (const _ of ['', 'again']) await ana.post('/v1/support', more);
  const support = async () => {
    const { tickets, replies, total } = (await ana.get<Support>('/v1/support')).data;
    return { total, status: tickets[0].status, said: replies.map(({ author, body }) => [author, body]) };
  };
  expect(await support(), 'what was added before the second try').toEqual({
    ...{ total: 1, status: 'open' },
    said: [[undefined, more.message]],
  });

  // The answer bears the hour of somebody who lives in Paris; the server does not.
  const answer = { request: id.slice(0, 8).toUpperCase(), at: '2027-01-01 13:30', author: 'Awa' };
  publish('answers', [{ ...answer, message: 'Quel telephone ?' }]);
  // The same request and time as the line before, so the corrected text replaces the first one
  // instead of following it.
  publish('answers', [{ ...answer, message: 'Quel téléphone ?' }]);
  expect(await support()).toMatchObject({ status: 'waiting', said: [{}, ['Awa', 'Quel téléphone ?']] });

  timers.skip(60_000);
  const reply = (person: typeof ana, clientKey: string) =>
    person.post('/v1/support/reply', { id, message: 'Un vieux modèle.', clientKey });
  // Key "a" counts once although it is sent twice, and "b" is a reply of its own despite the same
  // text. With the added text and the team's answer that makes four lines.
  for (const key of ['a', 'a', 'b']) expect((await reply(ana, key)).status).toBe(200);
  expect(await support()).toMatchObject({ status: 'open', said: { length: 4 } });

  timers.skip(60_000);
  // Old lines may go.
  publish('answers', [{ ...answer, at: '2027-01-01 11:00', message: 'C’est réparé.', closes: true }]);
  // The answer bears 11:00, earlier than everything else, yet closes the request because it
  // arrived last. It is the fifth line: the former answer has left the file but not the
  // conversation.
  expect(await support()).toMatchObject({ status: 'closed', said: { length: 5 } });
  timers.skip(60_000);
  await reply(ana, 'c');
  expect((await support()).status).toBe('open');

  // Bo knows the id, but the request belongs to Ana.
  expect((await reply(bo, 'd')).status).toBe(404);
  expect((await bo.get<Support>('/v1/support')).data.tickets).toEqual([]);
});

it('takes from nobody more than the team can read and the server can list', async () => {
  const { origin, timers } = await servePublishing();
  const [ana, bo] = await Promise.all(['Ana', 'Bo'].map((name) => player(origin, name)));
  const request = { subject: 'Encore', category: 'other', message: 'Toujours la même chose.' };
  const report = { targetId: bo.id, category: 'spam', detail: 'Toujours la même chose.' };
  const write = async (person: typeof ana, clientKey: string) => [
    (await person.post('/v1/support', { ...request, clientKey })).status,
    (await person.post('/v1/reports', report)).status,
  ];
  let sent = 0;
  // Each round uses a new key, so each letter is a request of its own. The 500 only ends the loop
  // if no limit ever answers.
  while (sent < 500 && (await write(ana, `${sent}`))[0] === 200) sent++;
  expect(sent).toBeLessThan(100);
  expect(await write(ana, 'one more')).toEqual([429, 429]);
  expect(await write(bo, 'first'), 'others still write').toEqual([200, 200]);
  // The allowance is free again after a full day.
  timers.skip(24 * 3_600_000);
  expect(await write(ana, 'tomorrow')).toEqual([200, 200]);
});

it('takes few letters from guests whom one stranger makes up, and goes on listening to everybody else', async () => {
  const server = await serve();
  const guestAt = (address: string) =>
    player(server.origin, 'Personne', undefined, { 'X-Forwarded-For': address });
  const letter = { subject: 'Encore', category: 'other', message: 'Bonjour à toute l’équipe.' };
  const write = (guest: TestPlayer, key: number) =>
    guest.post('/v1/support', { ...letter, clientKey: `${key}` });
  const answers: number[] = [];
  // Six guests with 50 letters each make the 300. The seventh is refused at once, and as the last
  // answer is then 429, the inner loop ends.
  for (let count = 0; count < 7; count++) {
    const guest = await guestAt('203.0.113.7');
    // Whoever comes again a moment after a refusal is let through.
    for (let key = 0; key < 50 && answers.at(-1) !== 429; key++)
      answers.push((await write(guest, key)).status);
  }
  expect(answers.filter((status) => status === 200)).toHaveLength(300);
  // A guest from another address is not held back by the limit the others used up.
  expect((await write(await guestAt('203.0.113.8'), 1)).status).toBe(200);
  // Unlike servePublishing, serve does not clean up after the test by itself.
  await server.close();
});
