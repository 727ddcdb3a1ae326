/*
 * Runs the backup script as a process of its own, as somebody at a shell would, and judges it by
 * the folders it leaves. `openFolder` gives each test a temporary place. One test continues a
 * saved game on a second server, the other follows which copies stay and which go.
 */
import { execFile } from 'node:child_process';
import { existsSync, mkdirSync, mkdtempSync, readdirSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { basename, join } from 'node:path';
import { promisify } from 'node:util';
import { expect, it, onTestFinished } from 'vitest';
import { checkStore, openStore, storeFile } from '../server/core/database';
import { gather, moveFor, player, serve } from '../server/test-kit';

function openFolder() {
  const folder = mkdtempSync(join(tmpdir(), 'korvane données '));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const data = join(folder, 'data');
  const env = { ...process.env, KORVANE_DATA: data };
  // The script's path is relative, so the tests must run from the project's root. A failing exit
  // rejects, with what the script printed to stderr in the message.
  const backUp = (...to: string[]) =>
    promisify(execFile)(process.execPath, ['--import', 'tsx', 'tools/backup.ts', ...to], { env });
  return { folder, data, backUp };
}

it('saves a running game, which goes on from there on another server', async () => {
  const { folder, data, backUp } = openFolder();
  const target = join(folder, 'saved');
  const server = await serve({ data });
  onTestFinished(server.close);
  const { code, players } = await gather(server.origin, ['Awa', 'Basile']);
  const { game } = await players[0]!.say(code, { type: 'start' });
  await backUp(target);

  expect(statSync(target).mode & 0o077, 'open to others').toBe(0);
  const elsewhere = await serve({ data: target });
  onTestFinished(elsewhere.close);
  const onTurn = players.find(({ id }) => id === game!.currentPlayerId)!;
  const back = await player(elsewhere.origin, '', onTurn.session);
  const { room } = await back.listen(code);
  expect(room.game!.version).toBe(game!.version);
  expect((await back.act(code, moveFor(room.game!, back.id))).game!.version).toBeGreaterThan(game!.version);
});

it('keeps the newest of a series, and as many at once as somebody starts', async () => {
  const { folder, data, backUp } = openFolder();
  openStore(data).close();
  // The script copies this folder too and fails if it is missing.
  mkdirSync(join(data, 'published'));
  const days = ['01-31', '02-01', '02-02', '02-03'].map((day) => join(folder, `saved-${day}`));

  // Those of other names are somebody's own; what broke off takes no room any longer.
  for (const name of ['saved', 'saved-01-30.unfinished']) mkdirSync(join(folder, name));
  for (const day of days.slice(0, 3)) await backUp(day, '2');
  // With two kept, the third run removes 01-31. An `.unfinished` without a process number counts
  // as abandoned, and `saved` lacks the digits of the series.
  expect(readdirSync(folder)).toEqual(['data', 'saved', 'saved-02-01', 'saved-02-02']);

  for (const day of days) rmSync(day, { recursive: true, force: true });
  // Without a number no finished copy is removed, and each run spares the unfinished folders of
  // the others, because their processes are alive.
  await Promise.all(days.map((day) => backUp(day)));
  for (const day of days) expect(checkStore(day)).toBe(0);
  expect(readdirSync(folder)).toEqual(['data', 'saved', ...days.map((day) => basename(day))]);

  // An empty file opens as a database without tables, so the run breaks off before its folder gets
  // the final name.
  writeFileSync(storeFile(data), '');
  await expect(backUp(join(folder, 'empty'))).rejects.toThrow('no such table');
  expect(existsSync(join(folder, 'empty'))).toBe(false);
});
