/*
 * Tries the store on real SQLite files, with a fresh temporary folder for each test. Where two
 * sides compete for the database, the second is another connection to the same file, in a worker
 * thread when it must act while this thread is blocked. Other tests start the store again on the
 * same folder and look at what was kept, refused or left on disk. The last one changes the shared
 * list of steps and has to put it back.
 */
import { mkdtempSync, readdirSync, statSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { Worker } from 'node:worker_threads';
import Database from 'better-sqlite3';
import { expect, it, onTestFinished, vi } from 'vitest';
import { createApi } from './api';
import { claimFolder, throwawayFolder } from './data-folder';
import { fitOf, openStore, readStore } from './database';
import { STEPS } from './database-steps';

const newFolder = () => mkdtempSync(join(tmpdir(), 'korvane-database-'));

/** Writes from a thread of its own, and keeps the right to write for a moment. */
async function holdUp(file: string): Promise<void> {
  // The message goes out only after BEGIN IMMEDIATE has succeeded, so whoever awaits it knows that
  // the lock is held. It needs a thread of its own: better-sqlite3 blocks while it waits, and a
  // timer in the waiting thread could never fire to commit.
  const script = `
    const { workerData, parentPort } = require('node:worker_threads');
    const store = new (require('better-sqlite3'))(workerData);
    store.exec('BEGIN IMMEDIATE');
    parentPort.postMessage('');
    setTimeout(() => store.exec('COMMIT'), 200);`;
  const worker = new Worker(script, { eval: true, workerData: file });
  await new Promise((holds) => worker.once('message', holds));
}

it('lets a change that begins by reading wait for its turn', async () => {
  const store = openStore(newFolder());
  store.exec('CREATE TABLE counts (count INTEGER); INSERT INTO counts VALUES (1)');
  const count = store.prepare('SELECT count FROM counts').pluck();
  const raise = store.transaction(() => {
    const before = count.get() as number;
    store.prepare('UPDATE counts SET count = ?').run(before + 1);
  });
  await holdUp(store.name);
  // Blocks for up to 200 ms until the worker commits, well within the store's patience of 5000 ms.
  // Begun as a plain deferred transaction, it would read 1 and then fail at the UPDATE without
  // waiting.
  raise();
  expect(count.get()).toBe(2);
  store.close();
});

it('lets nobody wait while somebody reads for long, like a backup', async () => {
  const store = openStore(newFolder(), 20);
  store.exec('CREATE TABLE counts (count INTEGER)');
  // The thread that merges is at work, and finds all merged that the reader needs.
  await vi.waitFor(() => expect(statSync(`${store.name}-wal`).size).toBe(0));
  store.exec('INSERT INTO counts VALUES (0)');
  const reader = new Database(store.name);
  // BEGIN alone takes no snapshot, the SELECT does. The transaction stays open until the reader is
  // closed, so the whole loop below runs against a reader.
  reader.exec('BEGIN; SELECT * FROM counts');
  await new Promise((resolve) => setTimeout(resolve, 100));
  let longest = 0;
  // A hundred rounds with pauses of 5 ms last at least half a second. With a merge every 20 ms,
  // many passes fall between and beside the inserts, and a single stalled one shows in the
  // maximum.
  for (let count = 0; count < 100; count++) {
    const before = performance.now();
    store.prepare('INSERT INTO counts VALUES (?)').run(count);
    longest = Math.max(longest, performance.now() - before);
    await new Promise((resolve) => setTimeout(resolve, 5));
  }
  // Whoever has to wait for the reader waits five seconds and fails. A busy disk takes a while too.
  expect(longest).toBeLessThan(4000);
  reader.close();
  store.close();
});

it('asks a page to come again when the database is not free in time', async () => {
  const store = openStore(newFolder());
  // Without patience the DELETE fails at once on the other connection's lock, not after five
  // seconds.
  store.pragma('busy_timeout = 0');
  const other = new Database(store.name);
  other.exec('BEGIN IMMEDIATE');
  const api = createApi();
  api.post('/', (c) => c.json(store.prepare('DELETE FROM players').run()));
  const log = vi.spyOn(console, 'error').mockImplementation(() => {});
  const answer = await api.request('/', { method: 'POST' });
  log.mockRestore();
  expect([answer.status, await answer.json()]).toMatchObject([503, { code: 'crowded' }]);
  other.close();
  store.close();
});

it('leaves the data of a newer version alone', () => {
  const folder = newFolder();
  const store = openStore(folder);
  // An opened store stands at STEPS.length, so this is one step more than the program knows.
  const newer = (store.pragma('user_version', { simple: true }) as number) + 1;
  store.pragma(`user_version = ${newer}`);
  store.close();
  expect(() => openStore(folder)).toThrow('newer version');
  expect(fitOf(folder)).toBe('newer');
});

it('gives a data folder to one server at a time', () => {
  const folder = newFolder();
  const release = claimFolder(folder);
  expect(() => claimFolder(folder)).toThrow('Another server is running');
  release();
  claimFolder(folder)();
});

it('reads the data of a server without leaving anything behind, and makes none where there are none', () => {
  const folder = newFolder();
  expect(() => readStore(folder)).toThrow('No server keeps its data');
  expect(readdirSync(folder)).toEqual([]);
  openStore(folder).close();
  const before = readdirSync(folder);
  const store = readStore(folder);
  expect(() => store.exec("INSERT INTO players (id, name, created_at) VALUES ('a', 'Awa', 1)")).toThrow();
  // Has to come before the folder is listed: an open connection in WAL mode keeps its log and
  // shared memory files beside the database.
  store.close();
  expect(readdirSync(folder)).toEqual(before);
});

it('begins anew in development once a step was rewritten or is gone, and not when one is added', () => {
  vi.spyOn(console, 'log').mockImplementation(() => {});
  const folder = newFolder();
  const known = STEPS.length;
  // The array is shared by the whole module. Cutting it back to its former length also works when
  // an expectation fails halfway.
  onTestFinished(() => void STEPS.splice(known));
  // Plays one start of a server. The players are counted before one is added, so the next call
  // finds 1 if the data were kept and 0 if they were begun anew. The columns are an empty string
  // where there is no such table.
  const drafts = () => {
    const store = openStore(throwawayFolder(folder));
    const names = store.pragma('table_info(drafts)') as { name: string }[];
    const kept = store.prepare('SELECT count(*) FROM players').pluck().get();
    store.exec("INSERT INTO players (id, name, created_at) VALUES (hex(randomblob(8)), 'Awa', 1)");
    store.close();
    return [kept, names.map(({ name }) => name).join()];
  };
  expect(drafts()).toEqual([0, '']);
  STEPS.push('CREATE TABLE drafts (one)');
  expect(drafts()).toEqual([1, 'one']);
  // The missing bracket makes the step fail while the store opens. The next start, with the step
  // completed, must still count as rewritten and give 0 players.
  STEPS[known] = 'CREATE TABLE drafts (one, two';
  expect(drafts).toThrow('incomplete input');
  STEPS[known] += ')';
  expect(drafts()).toEqual([0, 'one,two']);
  STEPS.pop();
  expect(drafts()).toEqual([0, '']);
});
