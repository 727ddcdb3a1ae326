/*
 * Starts a server, deletes one account and then walks through the `/v1/` endpoints, so that a
 * stale id or token meets each handler that isn't skipped. The guest and the deleted player ask
 * about a living member, while a living member asks about the deleted one. Refusals are fine here:
 * the status just must not be 500.
 */
import { expect, it } from 'vitest';
import type { Session } from '../shared/protocol/session';
import { member, PASSWORD, player, serve } from './test-kit';

/** What pages send; each endpoint takes from it what it knows. */
const anything = (id: string) => ({
  action: 'request',
  targetId: id,
  playerId: id,
  blocked: true,
  type: 'start',
  text: 'Bonsoir',
  category: 'other',
  detail: 'Bonsoir',
  salon: {},
  changes: {},
  ids: [id],
  name: 'Bo',
  avatar: 'gold',
  emoji: '👏',
});

/**
 * Skipped in the loop, which reuses the same three sessions from the first endpoint to the last.
 */
const ENDS_SESSION = ['/v1/account/logout', '/v1/profile/rotate', '/v1/profile/delete'];

it('answers properly for a player who is no more, whoever asks about whom', async () => {
  const { origin, close, api } = await serve();
  const [guest, bo, cleo] = [
    await player(origin, 'Ana'),
    await member(origin, 'Bo'),
    await member(origin, 'Cleo'),
  ];
  const form = {
    name: 'Ana',
    email: 'ana@exemple.fr',
    password: PASSWORD,
    confirmation: PASSWORD,
    consent: true,
  };
  const ana = await player(origin, '', (await guest.post<Session>('/v1/account/register', form)).data);
  await ana.post('/v1/profile/delete', { confirm: 'SUPPRIMER', password: PASSWORD });

  // Keyed by method and path, so a pair that is listed several times is requested once.
  const routes = new Map(api.routes.map(({ method, path }) => [`${method} ${path}`, { method, path }]));
  const endpoints = [...routes.values()].filter(
    ({ method, path }) => method !== 'ALL' && path.includes('/v1/'),
  );
  // Without this floor, an empty list would let the loop pass with nothing asked.
  expect(endpoints.length).toBeGreaterThan(50);
  for (const { method, path } of endpoints) {
    if (ENDS_SESSION.includes(path)) continue;
    for (const asking of [guest, ana, cleo]) {
      const address = path.replace(/:\w+/g, asking === cleo ? ana.id : bo.id);
      // `fetch` throws on a GET with a body, so only POST gets one.
      const response = await fetch(origin + address, {
        method,
        headers: { Authorization: `Bearer ${asking.session.token}` },
        body: method === 'POST' ? JSON.stringify(anything(asking === cleo ? ana.id : bo.id)) : undefined,
        signal: AbortSignal.timeout(5000),
      });
      expect(response.status, `${method} ${address}`).not.toBe(500);
      await response.body?.cancel();
    }
  }
  await close();
});
