import { expect, it, onTestFinished } from 'vitest';
import { gather, player, servePublishing } from '../test-kit';

it('closes the conversation or online play to whom a sanction names, until it ends', async () => {
  const { origin, timers, publish } = await servePublishing(Date.parse('2027-01-01 12:00'));
  const { code, players, streams } = await gather(origin, ['Ana', 'Bo']);
  for (const stream of streams) onTestFinished(stream.close);
  const [ana, bo] = players;
  const cy = await player(origin, 'Cy');
  const until = '2027-01-01 13:00';
  publish('sanctions', [
    { player: bo.id, kind: 'mute', reason: 'Insultes.', until },
    { player: cy.id, kind: 'ban', reason: 'Triche.', until },
  ]);

  const say = (person: typeof ana) => person.post(`/v1/rooms/${code}/chat`, { text: 'Bonsoir' });
  expect((await say(ana)).status).toBe(200);
  expect(await say(bo)).toMatchObject({ status: 403, data: { error: expect.stringContaining('Insultes.') } });
  expect(await cy.post(`/v1/rooms/${code}/join`)).toMatchObject({
    status: 403,
    data: { error: expect.stringContaining('Triche.') },
  });
  expect((await cy.post('/v1/rooms', {})).status).toBe(403);

  publish('sanctions', [{ player: bo.id, kind: 'ban', reason: 'Triche.', until }]);
  expect((await bo.post(`/v1/rooms/${code}/message`, { type: 'addBot' })).status).toBe(403);
  expect((await ana.get(`/v1/rooms/${code}/presence`)).data.members).toHaveLength(1);

  timers.skip(3_600_000);
  expect((await bo.post(`/v1/rooms/${code}/join`)).status).toBe(200);
  expect((await say(bo)).status).toBe(200);
  expect((await cy.post(`/v1/rooms/${code}/join`)).status).toBe(200);
});
