import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, it, onTestFinished } from 'vitest';
import { gather, manualTimers, player, serve } from '../test-kit';

it('closes the conversation or online play to whom a sanction names, until it ends', async () => {
  const data = mkdtempSync(join(tmpdir(), 'korvane-sanctions-'));
  const timers = manualTimers(Date.parse('2027-01-01 12:00'));
  const { origin, close } = await serve({ data, timers });
  onTestFinished(async () => {
    await close();
    rmSync(data, { recursive: true });
  });
  const { code, players, streams } = await gather(origin, ['Ana', 'Bo']);
  for (const stream of streams) onTestFinished(stream.close);
  const [ana, bo] = players;
  const cy = await player(origin, 'Cy');
  const until = '2027-01-01 13:00';
  const sanctions = [
    { player: bo.id, kind: 'mute', reason: 'Insultes.', until },
    { player: cy.id, kind: 'ban', reason: 'Triche.', until },
  ];
  writeFileSync(join(data, 'published', 'sanctions.jsonc'), JSON.stringify(sanctions));
  timers.pass(2000);

  const say = (person: typeof ana) => person.post(`/v1/rooms/${code}/chat`, { text: 'Bonsoir' });
  expect((await say(ana)).status).toBe(200);
  expect(await say(bo)).toMatchObject({ status: 403, data: { error: expect.stringContaining('Insultes.') } });
  expect(await cy.post(`/v1/rooms/${code}/join`)).toMatchObject({
    status: 403,
    data: { error: expect.stringContaining('Triche.') },
  });
  expect((await cy.post('/v1/rooms', {})).status).toBe(403);

  timers.skip(3_600_000);
  expect((await say(bo)).status).toBe(200);
  expect((await cy.post(`/v1/rooms/${code}/join`)).status).toBe(200);
});
