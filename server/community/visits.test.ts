/*
 * Walks one salon through three visits by the same player: as a stranger, as a friend, and after
 * the owner has closed it.
 */
import { expect, it } from 'vitest';
import { DEFAULT_SALON } from '../../shared/salon';
import { player, serve } from '../test-kit';

it('opens a salon to friends alone, and to nobody when its owner says so', async () => {
  const server = await serve();
  const [ana, leo] = await Promise.all([player(server.origin, 'Ana'), player(server.origin, 'Léo')]);
  const salon = { ...DEFAULT_SALON, background: 'room-tavern' };
  await ana.post('/v1/salon', { salon });
  const visit = () => leo.get<{ owner: object; salon: object }>(`/v1/friends/${ana.id}/salon`);
  expect((await visit()).status).toBe(403);
  await ana.post('/v1/friends', { action: 'request', targetId: leo.id });
  await leo.post('/v1/friends', { action: 'accept', targetId: ana.id });
  expect((await visit()).data).toMatchObject({ owner: { id: ana.id, name: 'Ana' } });
  await ana.post('/v1/profile', { avatar: 'gold', privacy: { visit: 'nobody' } });
  // The two are still friends, so this refusal comes from the privacy setting alone. The salon was
  // saved before the first visit, so neither refusal is for want of one.
  expect((await visit()).status).toBe(403);
  await server.close();
});
