/*
 * Checks the inbox and the documents over HTTP, on a server that takes published lists as an
 * editor would write them. Each test publishes, lets a player read or accept, and looks at what
 * the routes then answer.
 */
import { expect, it, vi } from 'vitest';
import type { Inbox, ServiceDocument } from '../../shared/protocol/notices';
import { player, servePublishing } from '../test-kit';

it('lists what a player has not read yet, and finds a read announcement by its id', async () => {
  const { origin, publish } = await servePublishing(Date.parse('2027-01-20 12:00'));
  const [ana, bo] = await Promise.all(['Ana', 'Bo'].map((name) => player(origin, name)));
  const announcement = (day: number, more = {}) => ({
    id: `day ${day}`,
    title: `Jour ${day}`,
    body: ['Deux', 'lignes'],
    publishedAt: `2027-01-${day} 08:00`,
    ...more,
  });
  // The clock stands at 20 January, noon: day 13 has expired and day 21 is still to come, which
  // leaves days 1 to 12.
  publish('announcements', [
    ...Array.from({ length: 12 }, (_, index) => announcement(index + 1)),
    announcement(13, { expiresAt: '2027-01-14' }),
    announcement(21),
  ]);
  publish('sanctions', [{ player: bo.id, kind: 'warning', reason: 'Restez aimable.' }]);

  const inbox = async (person: typeof ana, query = '') => {
    const { announcements, ...rest } = (await person.get<Inbox>(`/v1/inbox${query}`)).data;
    return { ...rest, announcements, titles: announcements.map(({ title }) => title) };
  };
  const [latest] = (await inbox(ana)).announcements;
  expect(latest).toMatchObject({ id: expect.stringMatching(/^[0-9a-f]{32}$/), body: 'Deux\nlignes' });
  await ana.post('/v1/inbox/read', { id: latest.id });
  // With "Jour 12" read, eleven are unread, but the list stops at ten: "Jour 11" down to "Jour 2".
  // The count still includes "Jour 1".
  const titles = Array.from({ length: 10 }, (_, index) => `Jour ${11 - index}`);
  expect(await inbox(ana)).toMatchObject({ unreadCount: 11, titles, sanctions: [] });
  // The announcement asked for comes on top of the ten, although it is read.
  const followed = await inbox(ana, `?announcement=${latest.id}`);
  expect(followed.titles).toEqual(['Jour 12', ...titles]);
  expect(followed.announcements.filter(({ isRead }) => isRead)).toHaveLength(1);
  // What Ana has read changes nothing for Bo, and his warning was absent from her inbox.
  expect(await inbox(bo)).toMatchObject({
    unreadCount: 12,
    sanctions: [{ kind: 'warning', reason: 'Restez aimable.' }],
  });
});

it('asks for a new version of a document to be accepted anew, as it was read', async () => {
  const { origin, publish } = await servePublishing();
  const ana = await player(origin, 'Ana');
  const read = async () =>
    (await ana.get<{ documents: ServiceDocument[] }>('/v1/documents')).data.documents[0];
  const terms = { id: 'terms', title: 'Conditions', body: 'Jouez franc jeu.' };
  publish('documents', [{ ...terms, version: '1' }]);
  const first = await read();
  expect(first.acceptedAt).toBeUndefined();
  await ana.post('/v1/documents/accept', { id: first.id });
  expect((await read()).acceptedAt).toBeGreaterThan(0);

  // A refused list is reported on the console and does not fail `publish`, so the message is
  // caught there.
  const errors = vi.spyOn(console, 'error').mockImplementation(() => {});
  publish('documents', [{ ...terms, body: 'Trichez.', version: '1' }]);
  // The refused list has left the earlier one in force.
  expect((await read()).body).toBe(terms.body);
  expect(errors.mock.lastCall![0]).toContain('needs another version');
  errors.mockRestore();
  publish('documents', [{ ...terms, version: '2' }]);
  expect((await read()).acceptedAt).toBeUndefined();
  // The id of version 1 is refused once version 2 is out, and the next line shows that nothing was
  // recorded.
  expect((await ana.post('/v1/documents/accept', { id: first.id })).status).toBe(409);
  expect((await read()).acceptedAt).toBeUndefined();
});
