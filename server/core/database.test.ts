import { mkdtempSync, readdirSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { Worker } from 'node:worker_threads';
import { expect, it } from 'vitest';
import { claimFolder } from './data-folder';
import { openStore, readStore } from './database';

const newFolder = () => mkdtempSync(join(tmpdir(), 'korvane-database-'));

/** Writes from a thread of its own, and keeps the right to write for a moment. */
async function holdUp(file: string): Promise<void> {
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
  raise();
  expect(count.get()).toBe(2);
  store.close();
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
  store.close();
  expect(readdirSync(folder)).toEqual(before);
});
