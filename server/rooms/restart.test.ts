/*
 * Checks what outlives a server when another one starts on the same data directory. The first test
 * kills a process in mid-round and compares each player's view, the turn and the deadline with
 * what they were; the second spoils stored fields between two servers run in this process. In
 * both, the players come back with their old sessions, which is how the new server knows them.
 */
import { type ChildProcess, spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdtempSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, expect, it, vi } from 'vitest';
import { openStore } from '../core/database';
import { gather, type Listener, moveFor, player, serve } from '../test-kit';

const running: ChildProcess[] = [];
// Runs after a failed test too, so that no server process is left behind by an assertion that
// threw early.
afterEach(() => {
  for (const child of running) child.kill('SIGKILL');
});

/** A game server in a process of its own, which can be killed; it opens when it is told to. */
function prepare(data: string): { open(): Promise<string>; kill(): Promise<unknown> } {
  // The import is loaded before anything listens on stdin, so most of the slow start is over when
  // the newline comes. The first output is taken for the origin.
  const script = `import { serve } from ${JSON.stringify(join(import.meta.dirname, '../test-kit.ts'))};
    process.stdin.once('data', async () => console.log((await serve({ data: ${JSON.stringify(data)} })).origin));`;
  const child = spawn(process.execPath, ['--import', 'tsx', '--input-type=module', '--eval', script]);
  running.push(child);
  child.stderr.pipe(process.stderr);
  return {
    open: async () => {
      child.stdin.write('\n');
      const [origin] = await once(child.stdout, 'data');
      return String(origin).trim();
    },
    // SIGKILL can't be caught: the server gets no chance to save anything on its way out.
    kill: () => {
      child.kill('SIGKILL');
      return once(child, 'exit');
    },
  };
}

it('plays on after the server was killed in mid-round', async () => {
  const data = mkdtempSync(join(tmpdir(), 'korvane-restart-'));
  // The second process starts loading now, which keeps that time out of the measured absence.
  const [first, second] = [prepare(data), prepare(data)];
  const { code, players } = await gather(await first.open(), ['Ana', 'Bo']);
  await players[0].post(`/v1/rooms/${code}/chat`, { text: 'Bonne partie !' });
  let room = await players[0].say(code, { type: 'start' });
  room = await players[0].act(code, moveFor(room.game!, players[0].id));
  const before = await Promise.all(
    players.map(async (one) => (await one.get(`/v1/rooms/${code}/presence`)).data),
  );
  const measured = Date.now();
  const timeLeft = room.turnDeadline! - measured;
  await first.kill();
  const killed = Date.now();
  await new Promise((resolve) => setTimeout(resolve, 8000));

  const origin = await second.open();
  const away = Date.now() - killed;
  const back = await Promise.all(players.map(({ session }) => player(origin, '', session)));
  const streams: Listener[] = [];
  for (const [index, one] of back.entries()) {
    const stream = await one.listen(code);
    streams.push(stream);
    expect(stream.room.game).toEqual(before[index].game);
    expect(stream.room.messages).toMatchObject([{ text: 'Bonne partie !' }]);
    expect(stream.room.turnPlayerId).toBe(room.turnPlayerId);
  }
  // The time that the server was away is nobody's loss.
  const now = Date.now();
  const lost = timeLeft - (streams[1].room.turnDeadline! - now);
  // A slow machine may take its time for everything else.
  const given = now - measured - lost;
  expect(given).toBeGreaterThan(away / 2);
  expect(given).toBeLessThan(away * 2);

  const onTurn = back.findIndex(({ id }) => id === room.turnPlayerId);
  const view = streams[onTurn].room.game!;
  const next = await back[onTurn].act(code, moveFor(view, back[onTurn].id));
  expect(next.game!.version).toBe(view.version + 1);
  // With two players, 1 - onTurn is the one who waits, and who hears of the move by the stream.
  await streams[1 - onTurn].until(() => streams[1 - onTurn].room.game!.version === next.game!.version);
});

it('sets a damaged room aside, and starts with the others', async () => {
  const data = mkdtempSync(join(tmpdir(), 'korvane-damaged-'));
  const first = await serve({ data });
  const tables = [
    await gather(first.origin, ['Ana']),
    await gather(first.origin, ['Bo']),
    await gather(first.origin, ['Cléo']),
  ];
  await first.close();
  const store = openStore(data);
  const damage = store.prepare('UPDATE room_fields SET value = ? WHERE code = ? AND field = ?');
  // The first value isn't JSON at all; the second is valid JSON, but no list of participants. Both
  // rooms must be set aside without stopping the start.
  damage.run('{"torn', tables[0].code, 'name');
  damage.run('null', tables[1].code, 'participants');
  store.close();

  const log = vi.spyOn(console, 'error').mockImplementation(() => {});
  const second = await serve({ data });
  expect(log.mock.calls.join()).toContain(`Room ${tables[0].code} is damaged`);
  // The calls are read before this, since restoring the spy clears them.
  log.mockRestore();
  const statuses = tables.map(async ({ code, players }) => {
    const back = await player(second.origin, '', players[0].session);
    return (await back.get(`/v1/rooms/${code}/presence`)).status;
  });
  expect(await Promise.all(statuses)).toEqual([404, 404, 200]);
  await second.close();
});
