/*
 * Checks how sessions, recovery codes and profiles begin and end, mostly by HTTP requests to a
 * server from the test kit. Days and months go by on a manual clock that the test moves itself.
 * Where the server is to forget somebody on its own, two minutes pass after the jump before the
 * test looks. What has become of a player is then read from the status of a further request.
 */
import { cpSync, mkdtempSync, readdirSync, readFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, it } from 'vitest';
import { PRODUCT_IDS } from '../../shared/catalog';
import type { Me, Session } from '../../shared/protocol/session';
import { createApi } from '../core/api';
import { openStore } from '../core/database';
import { gather, manualTimers, member, PASSWORD, player, serve, type TestPlayer } from '../test-kit';
import { registerSessions } from './sessions';

const DAY = 24 * 60 * 60 * 1000;

it('keeps a guest over a restart, and stores no token', async () => {
  const data = mkdtempSync(join(tmpdir(), 'korvane-sessions-'));
  const first = await serve({ data });
  const { session } = await player(first.origin, 'Ana');
  // The first server is not closed: a killed one has no chance to tidy up either.
  const left = `${data}-left`;
  // The folder is copied whole, since the newest writes may so far stand only in the write-ahead
  // log beside the database.
  cpSync(data, left, { recursive: true });
  const second = await serve({ data: left });
  const ana = await player(second.origin, 'Ana', session);
  expect((await ana.get<Me>('/v1/me')).data).toMatchObject({ id: session.id, name: 'Ana' });

  const { recoveryToken } = session;
  // The second round shows that renewing doesn't use up the code. The attempt is part of the
  // comparison, so a failure tells which round it was.
  for (const attempt of [1, 2]) {
    const renewed = await ana.post<Session>('/v1/session/renew', { recoveryToken });
    expect([attempt, renewed.data.id]).toEqual([attempt, session.id]);
  }
  // Read as latin1, each byte becomes one character, so text can be searched for in binary files.
  const stored = ['korvane.sqlite', 'korvane.sqlite-wal'].map((file) =>
    readFileSync(join(left, file), 'latin1'),
  );
  // The id has to be found, or the search for the tokens below would prove nothing.
  expect(stored.join()).toContain(session.id);
  expect(stored.join()).not.toContain(session.token);
  expect(stored.join()).not.toContain(recoveryToken!.replace('session.', ''));
  await first.close();
  await second.close();
});

it('ends a session when its time is over, and renews it with the recovery code', async () => {
  const timers = manualTimers();
  const server = await serve({ timers });
  const ana = await player(server.origin, 'Ana');
  // By now the session's token has run out, while the recovery code still opens the same profile.
  timers.skip(91 * DAY);
  expect((await ana.get('/v1/me')).status).toBe(401);
  const { recoveryToken } = ana.session;
  const { data } = await ana.post<Session>('/v1/session/renew', { recoveryToken });
  expect((await (await player(server.origin, '', data)).get<Me>('/v1/me')).data.id).toBe(ana.id);
  await server.close();
});

it('makes every earlier code worthless when a guest asks for a new one', async () => {
  const timers = manualTimers();
  const server = await serve({ timers });
  const { code, players, streams } = await gather(server.origin, ['Ana']);
  const [ana] = players;
  const { data } = await ana.post<Session>('/v1/profile/rotate');
  // This stream belongs to the new session and listens to the same code as the former one.
  const own = await (await player(server.origin, '', data)).listen(code);
  timers.pass(60_000);
  // The former stream is awaited first. Had the change ended the new one too, looking at it
  // earlier might miss that.
  await streams[0].until(({ ended }) => ended);
  expect(own.ended).toBe(false);
  expect((await ana.get('/v1/me')).status).toBe(401);
  const { recoveryToken } = ana.session;
  expect((await ana.post('/v1/session/renew', { recoveryToken })).status).toBe(401);
  expect((await (await player(server.origin, '', data)).get('/v1/me')).status).toBe(200);
  await server.close();
});

it('deletes a profile only on the written word', async () => {
  const server = await serve();
  const ana = await player(server.origin, 'Ana');
  // The word is compared exactly, so small letters are refused, and the profile is still there for
  // the next request.
  expect((await ana.post('/v1/profile/delete', { confirm: 'supprimer' })).status).toBe(400);
  expect((await ana.post('/v1/profile/delete', { confirm: 'SUPPRIMER' })).status).toBe(200);
  expect((await ana.get('/v1/me')).status).toBe(401);
  await server.close();
});

it('forgets accounts that nobody has confirmed or played with, after a month', async () => {
  const timers = manualTimers();
  // Mail is configured but goes nowhere, so both accounts stay unconfirmed.
  const server = await serve({ timers, mail: async () => {} });
  const [ana, bo] = [await member(server.origin, 'Ana'), await member(server.origin, 'Bo')];
  // Saved choices are no round played: Ana's account is forgotten in spite of them.
  const changes = { presets: { revision: 0, value: { name: 'Nuit' } } };
  expect((await ana.post('/v1/sync', { changes })).status).toBe(200);
  timers.skip(20 * DAY);
  // This visit is the whole difference between the two: at the end Bo has been away for 20 days
  // and Ana for 40, with the limit of a month in between.
  await bo.get('/v1/me');
  timers.skip(20 * DAY);
  timers.pass(2 * 60_000);
  expect([(await ana.get('/v1/me')).status, (await bo.get('/v1/me')).status]).toEqual([401, 200]);
  await server.close();
});

it('counts the absence of an unconfirmed account from its last visit, also after signing out', async () => {
  const timers = manualTimers();
  const server = await serve({ timers, mail: async () => {} });
  const ana = await member(server.origin, 'Ana');
  // Thirteen times 29 days make 377, more than a year in all, yet no single absence reaches a
  // month.
  for (let month = 0; month < 13; month++) {
    timers.skip(29 * DAY);
    await ana.get('/v1/me');
  }
  await ana.post('/v1/account/logout');
  // Gives the server time to forget the account, which has no session left after signing out. The
  // login below works only if it has survived.
  timers.pass(2 * 60_000);
  const login = { identifier: `${ana.id}@exemple.fr`, password: PASSWORD };
  expect((await ana.post('/v1/account/login', login)).status).toBe(200);
  await server.close();
});

it('forgets a guest who has not been seen for a year, but nobody who has an account or has paid', async () => {
  const timers = manualTimers();
  // Every purchase counts as paid here, which is what keeps Dia.
  const server = await serve({ timers, isPaid: async () => true });
  const [ana, bo, cleo, dia] = [
    await player(server.origin, 'Ana'),
    await player(server.origin, 'Bo'),
    await member(server.origin, 'Cleo'),
    await player(server.origin, 'Dia'),
  ];
  const purchase = { productId: PRODUCT_IDS[0], purchaseToken: 'a receipt' };
  expect((await dia.post('/v1/purchases/verify', purchase)).status).toBe(200);
  timers.skip(200 * DAY);
  // Bo comes back on day 200, so after 180 more days he has been away for less than a year, while
  // Ana has been away for 380 days.
  const { recoveryToken } = bo.session;
  const back = await player(
    server.origin,
    '',
    (await bo.post<Session>('/v1/session/renew', { recoveryToken })).data,
  );
  await back.get('/v1/me');
  timers.skip(180 * DAY);
  timers.pass(2 * 60_000);
  // Renewing asks for no session, so it doesn't matter that Ana's client sends all three requests:
  // the code in the body decides whose profile it is. Bo's code is still his first one, because
  // renewing extends it and hands the same one back.
  const renew = ({ session }: TestPlayer) =>
    ana.post('/v1/session/renew', { recoveryToken: session.recoveryToken });
  expect([(await renew(ana)).status, (await renew(bo)).status, (await renew(dia)).status]).toEqual([
    401, 200, 200,
  ]);
  // An account gets no recovery code, so Cleo is looked for by signing in.
  const login = { identifier: `${cleo.id}@exemple.fr`, password: PASSWORD };
  expect((await ana.post('/v1/account/login', login)).status).toBe(200);
  await server.close();
});

it('forgets a guest who has signed out, and can never come back, the next day', async () => {
  const timers = manualTimers();
  const server = await serve({ timers });
  const [ana, bo] = [await player(server.origin, 'Ana'), await player(server.origin, 'Bo')];
  // Ana can no longer ask for herself, so Bo tries to block her: 200 while her profile exists, 404
  // once it is gone.
  const look = async () => {
    timers.pass(2 * 60_000);
    return (await bo.post(`/v1/players/${ana.id}/block`, { blocked: true })).status;
  };
  await ana.post('/v1/account/logout');
  expect(await look()).toBe(200);
  timers.skip(DAY);
  expect(await look()).toBe(404);
  await server.close();
});

it('leaves nothing of a deleted profile in the files', async () => {
  const data = mkdtempSync(join(tmpdir(), 'korvane-deleted-'));
  const server = await serve({ data });
  const bio = 'Une phrase que personne ne doit retrouver. '.repeat(3).trim();
  const ana = await player(server.origin, 'Ana');
  await ana.post('/v1/profile', { avatar: 'gold', bio });
  // Looks through the raw bytes of the database and of the files beside it, so text left behind in
  // a freed page would be found as well.
  const holds = () =>
    readdirSync(data)
      .filter((file) => file.startsWith('korvane.sqlite'))
      .some((file) => readFileSync(join(data, file)).includes(bio));
  // Shows that the phrase can be found at all, without which its absence later would mean nothing.
  expect(holds()).toBe(true);
  await ana.post('/v1/profile/delete', { confirm: 'SUPPRIMER' });
  // Closed before the second look, so that the files are in their final state.
  await server.close();
  expect(holds()).toBe(false);
});

it('disconnects one device for good and leaves the others alone', async () => {
  const api = createApi();
  // Built without a server, so that the test can call the sessions directly and listen for those
  // that end.
  const sessions = registerSessions({ api, store: openStore(':memory:'), timers: manualTimers() });
  // Stands in for signing in on another device. As it requires a player, its status also tells
  // whether a token still counts.
  api.post('/second', sessions.requirePlayer, (c) => c.json(sessions.open(c, c.get('playerId'))));
  const ask = async <T>(method: string, path: string, headers: Record<string, string>, content?: object) => {
    const reply = await api.request(path, { method, headers, body: content && JSON.stringify(content) });
    return { status: reply.status, data: (await reply.json()) as T };
  };
  const phone = {
    'X-KV-Platform': 'android',
    'User-Agent': 'Mozilla/5.0 (Linux; Android 14; Pixel 7 Build/UQ1A; wv)',
  };
  // Without the platform header a device counts as web, and its name comes from the browser and
  // system in the user agent.
  const browser = {
    'User-Agent': 'Mozilla/5.0 (Windows NT 10.0; Win64; x64; rv:140.0) Gecko/20100101 Firefox/140.0',
  };
  const first = (await ask<Session>('POST', '/v1/session', phone, { name: 'Ana' })).data;
  const bearer = ({ token }: Session) => ({ Authorization: `Bearer ${token}` });
  const second = (await ask<Session>('POST', '/second', { ...browser, ...bearer(first) })).data;

  const ended: string[] = [];
  sessions.onRevoke((ids) => ended.push(...ids));
  const devices = sessions.sessionsOf(first.id);
  // Sorted, because the order of the two devices is not what is tested here.
  expect(devices.map(({ platform, device }) => `${platform} ${device}`).sort()).toEqual([
    'android Pixel 7',
    'web Firefox sur Windows',
  ]);
  const lost = devices.find(({ platform }) => platform === 'android')!;
  sessions.revoke([lost.id]);
  expect(ended).toEqual([lost.id]);
  expect((await ask('POST', '/second', bearer(first))).status).toBe(401);
  // The recovery code belonged to the lost session and ends with it; otherwise the phone could
  // simply let itself in again.
  const { recoveryToken } = first;
  expect((await ask('POST', '/v1/session/renew', {}, { recoveryToken })).status).toBe(401);
  expect((await ask('POST', '/second', bearer(second))).status).toBe(200);

  // Two sessions are open before the loop and 60 are added, so 12 of the 62 have to go. Each
  // request uses the token just received, so ending the newest session instead of the oldest would
  // break the chain.
  let latest = second;
  for (let count = 0; count < 60; count++)
    latest = (await ask<Session>('POST', '/second', bearer(latest))).data;
  expect(sessions.sessionsOf(first.id).length, 'who signs in for ever fills no database').toBe(50);
  expect((await ask('POST', '/second', bearer(latest))).status).toBe(200);
});
