/*
 * Follows reports from the moment they are filed until they are forgotten. The first test drives a
 * whole server over HTTP, steers its timers and reads its database on the side through
 * `openReports`. The second calls `keepEvidence` directly on a database in memory, to see whose
 * evidence goes when there isn't room for all.
 */
import { expect, it, onTestFinished } from 'vitest';
import { openStore, readStore } from '../core/database';
import { gather, player, servePublishing } from '../test-kit';
import { keepEvidence } from './evidence';
import { openReports } from './settled-reports';

const DAY = 24 * 3_600_000;

it('shows what a report is about as it was then, until the team has dealt with it', async () => {
  const { origin, timers, publish, data } = await servePublishing();
  const { code, players, streams } = await gather(origin, ['Ana', 'Zozo']);
  for (const stream of streams) onTestFinished(stream.close);
  const [ana, zozo] = players;
  const waiting = () => {
    const store = readStore(data);
    // `photo()` queries the database only when it is called, so it has to run before the store
    // closes.
    const reports = openReports(store).map(({ photo, ...report }) => ({ ...report, photo: photo() }));
    store.close();
    return reports;
  };
  const photo = Buffer.from(
    'UklGRjQAAABXRUJQVlA4TCgAAAAvAAAAAAEBAQEBAQEBAQEBAQEBAQEBAQEBAQEBAQEBAQEBAQEBAQ==',
    'base64',
  );
  const avatarPhoto = `data:image/webp;base64,${photo.toString('base64')}`;
  await zozo.post('/v1/profile', { name: 'Zozo', avatar: 'photo', avatarPhoto, bio: 'Je mords.' });
  await zozo.post(`/v1/rooms/${code}/chat`, { text: 'Une insulte' });
  // Whoever has had enough blocks first and reports then, and no longer sees the messages.
  await ana.post(`/v1/players/${zozo.id}/block`, { blocked: true });
  const report = { targetId: zozo.id, category: 'abuse', detail: 'Il insulte tout le monde.' };
  await ana.post('/v1/reports', { ...report, roomCode: code });
  await ana.post('/v1/reports', report);
  // Strangers learn nothing of a room, nor does the team by their reports.
  await (await player(origin, 'Dee')).post('/v1/reports', { ...report, roomCode: code });
  await zozo.post('/v1/profile', { name: 'Ange', avatar: 'gold', bio: '' });
  await zozo.post('/v1/profile/delete', { confirm: 'SUPPRIMER' });

  const [first, ...others] = waiting();
  const said = { authorId: zozo.id, author: 'Zozo', text: 'Une insulte' };
  // Three reports name Zozo, which leaves 3 - 1 = 2 others for each. Name, bio and photo are still
  // those from before the profile was changed and then deleted.
  expect(first).toMatchObject({ target: 'Zozo', others: 2, seen: { bio: 'Je mords.' }, photo });
  expect(first!.seen.room?.messages).toMatchObject([said]);
  // `toEqual` lets no further key with a value pass: neither the report without a room code nor
  // Dee's, who isn't in the room, may carry a `room`.
  for (const { seen } of others) expect(seen).toEqual({ bio: 'Je mords.', languages: null });

  // The reference is in capitals and the id in small letters; the entry's schema converts it.
  // Settling only marks the row, which stays in the table.
  publish('reports', [{ report: first!.reference }]);
  expect(waiting()).toHaveLength(2);
  const count = () => {
    const store = readStore(data);
    const rows = ['reports', 'report_evidence'].map((table) =>
      store.prepare(`SELECT count(*) FROM ${table}`).pluck().get(),
    );
    store.close();
    return rows;
  };
  // Reports age from when they were settled, or else from when they were filed. On day 181 the
  // first, settled on day 0, and the one never settled are past 180 days, while the one settled on
  // day 179 has aged only two.
  timers.skip(179 * DAY);
  publish('reports', [{ report: others[0]!.reference }]);
  timers.skip(2 * DAY);
  // The look for old reports comes once an hour, so an hour has to pass before anything is
  // deleted.
  timers.pass(3_600_000);
  expect(count(), 'the one settled last').toEqual([1, 1]);
  timers.skip(180 * DAY);
  timers.pass(3_600_000);
  expect(count()).toEqual([0, 0]);
});

it('makes room for new evidence at the cost of whoever has reported most', () => {
  const store = openStore(':memory:');
  onTestFinished(() => void store.close());
  const evidence = keepEvidence({ store, rooms: { find: () => undefined } }, 150);
  store.exec("INSERT INTO players (id, name, created_at) VALUES ('zozo', 'Zozo', 0)");
  const add = store.prepare(`INSERT INTO reports
    (id, reporter_id, reporter_name, target_id, target_name, category, detail, room_code, message_id, created_at)
    VALUES (?, ?, '', 'zozo', '', '', '', '', '', ?)`);
  const ids = ['ana 1', 'spam 2', 'spam 3', 'spam 4', 'spam 5', 'spam 6', 'spam 7'];
  for (const [at, id] of ids.entries()) {
    const [reporter] = id.split(' ');
    // The report goes in first, because its evidence refers to it. The reporters need no row in
    // `players`: `reports` has no foreign key to it.
    add.run(id, reporter, at);
    evidence.take(id, reporter!, 'zozo', '');
  }
  const kept = store.prepare('SELECT report_id FROM report_evidence ORDER BY rowid').pluck().all();
  expect(kept.length).toBeLessThan(ids.length);
  // Ana's evidence is the oldest of all and still stays, so age alone doesn't decide what goes.
  expect([kept[0], kept.at(-1)]).toEqual(['ana 1', 'spam 7']);
});
