/*
 * Checks over HTTP what players get from two published lists: the news of versions that is open to
 * every installation, and the test versions that are open to chosen accounts. Each test starts a
 * server of its own, publishes a list, lets the server's clock move on through timers and then
 * asks again. What counts is therefore the order: the list first, then the time, then the request.
 */
import { mkdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, it, onTestFinished, vi } from 'vitest';
import type { ReleaseFeed, TestRelease } from '../../shared/protocol/releases';
import type { AccountDetails } from '../../shared/protocol/session';
import { INTERFACE_VERSION } from '../../shared/version';
import { member, servePublishing } from '../test-kit';

it('tells every installation of the new versions that concern it', async () => {
  const { origin, publish, timers, data } = await servePublishing();
  // A list that is turned down shows in console.error, so the spy's last call is the complaint
  // about the latest publish. The real function comes back even if an expectation fails.
  const log = vi.spyOn(console, 'error').mockImplementation(() => {});
  onTestFinished(() => log.mockRestore());
  const description = ['Une nouvelle table.', '', 'Et des sièges.'];
  const page = {
    id: 'page',
    kind: 'web',
    version: INTERFACE_VERSION,
    description,
    appearance: { preset: 'large' },
  };
  publish('releases', [{ ...page, version: '9.0.0' }]);
  expect(log.mock.lastCall![0]).toContain(`delivers version ${INTERFACE_VERSION}`);
  publish('releases', [{ id: 'app', kind: 'apk', version: '2.13.0', versionCode: 50, description }, page]);
  expect(log.mock.lastCall![0]).toContain('There is no korvane-latest.apk');
  // It was copied a little later.
  writeFileSync(join(data, 'published', 'korvane-latest.apk'), 'the application');
  // Nothing is published again: the list that was turned down for want of the package must be
  // taken up by itself once the time has passed.
  timers.pass(2000);
  const latest = async (query = '') =>
    (await (await fetch(`${origin}/v1/releases/latest${query}`)).json()) as ReleaseFeed;
  // An installation with code 49 lacks versionCode 50 and hears of it. With 50, the check 50 <= 50
  // drops the application and leaves the page.
  const { releases, notificationAppearance } = await latest('?nativeCode=49');
  expect(releases.map(({ kind }) => kind)).toEqual(['apk', 'web']);
  expect(releases[0]).toMatchObject({
    id: expect.stringMatching(/^[0-9a-f]{32}$/),
    description: 'Une nouvelle table.\n\nEt des sièges.',
  });
  // The application has no appearance of its own, so the feed carries that of the page, the first
  // entry that has one.
  expect(notificationAppearance?.width).toBe(680);
  expect((await latest('?nativeCode=50')).releases.map(({ kind }) => kind)).toEqual(['web']);
  expect(await (await fetch(`${origin}/downloads/korvane-latest.apk`)).text()).toBe('the application');
});

it('opens a test version to its players only, and only as long as it lasts', async () => {
  const { origin, publish, timers, data } = await servePublishing(Date.parse('2027-01-01 12:00'));
  const folder = join(data, 'published/essai');
  mkdirSync(folder);
  writeFileSync(join(folder, 'index.html'), '<title>Essai</title>');
  // Lies two folders above essai, exactly where the path with the dots below leads. Without a real
  // file there, the 404 would prove nothing.
  writeFileSync(join(data, 'secret.txt'), 'secret');
  const [ana, bo] = [await member(origin, 'Ana'), await member(origin, 'Bo')];
  const { username } = (await ana.get<AccountDetails>('/v1/account')).data;
  const unconfirmed = `${bo.id}@exemple.fr`;
  const release = { id: 'essai', kind: 'web', version: '2.13.0', description: 'La table', files: 'essai' };
  const accounts = [username, unconfirmed];
  publish('test-releases', [{ ...release, accounts, expiresAt: '2027-01-02' }]);

  const list = async (who = ana) =>
    (await who.get<{ releases: TestRelease[] }>('/v1/testing/releases')).data.releases;
  const [{ id }] = await list();
  expect(await list(bo), 'anybody can say that an address is theirs').toEqual([]);
  const session = (who = ana) => who.post<{ url: string }>('/v1/testing/session', { id });
  expect((await session(bo)).status).toBe(404);
  const { url } = (await session()).data;
  expect(url).toMatch(/^\/release-test\/[0-9a-f]{32}\/$/);
  // Setting out again reuses the key, so an address that is already open in a browser keeps
  // working.
  expect((await session()).data.url).toBe(url);
  const page = () => fetch(origin + url);
  expect(await (await page()).text()).toContain('<title>Essai</title>');
  // The encoded slashes keep fetch from resolving the dots itself, so the path reaches the server
  // as written.
  expect((await fetch(`${origin}${url}..%2f..%2fsecret.txt`)).status).toBe(404);
  expect((await fetch(`${origin}/release-test/${'0'.repeat(32)}/`)).status).toBe(404);
  // From noon on 1 January this leads past the end on 2 January. The address and the list must
  // both close, though nothing was published anew.
  timers.skip(24 * 60 * 60_000);
  expect([(await page()).status, await list()]).toEqual([404, []]);
});
