import { execFile } from 'node:child_process';
import { mkdirSync, mkdtempSync, readdirSync, rmSync, statSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { promisify } from 'node:util';
import { expect, it, onTestFinished } from 'vitest';
import { gather, moveFor, player, serve } from '../server/test-kit';

it('saves a running game, which goes on from there on another server', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'korvane-backup-'));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const [data, target] = [join(folder, 'data'), join(folder, 'saved')];
  const server = await serve({ data });
  onTestFinished(server.close);
  const { code, players } = await gather(server.origin, ['Awa', 'Basile']);
  const { game } = await players[0]!.say(code, { type: 'start' });

  const env = { ...process.env, KORVANE_DATA: data };
  const backUp = (...to: string[]) =>
    promisify(execFile)(process.execPath, ['--import', 'tsx', 'tools/backup.ts', ...to], { env });
  await backUp(target);

  expect(statSync(target).mode & 0o077, 'open to others').toBe(0);
  const elsewhere = await serve({ data: target });
  onTestFinished(elsewhere.close);
  const onTurn = players.find(({ id }) => id === game!.currentPlayerId)!;
  const back = await player(elsewhere.origin, '', onTurn.session);
  const { room } = await back.listen(code);
  expect(room.game!.version).toBe(game!.version);
  expect((await back.act(code, moveFor(room.game!, back.id))).game!.version).toBeGreaterThan(game!.version);

  // Those of other names are somebody's own; what broke off takes no room any longer.
  mkdirSync(join(folder, 'saved-01-30.unfinished'));
  for (const day of ['01-31', '02-01', '02-02']) await backUp(join(folder, `saved-${day}`), '2');
  expect(readdirSync(folder)).toEqual(['data', 'saved', 'saved-02-01', 'saved-02-02']);
});
