import { existsSync, mkdirSync } from 'node:fs';
import { createRequire } from 'node:module';
import { join } from 'node:path';
import { Worker } from 'node:worker_threads';
import Database from 'better-sqlite3';
import { STEPS } from './database-steps';
import { logError } from './log';
import { StartError } from './start-error';

export type Store = Database.Database;

const MERGE_EVERY = 10_000;
/**
 * A backup reads for minutes, and the thorough pass would wait for it with the right to write in its hand: so it begins
 * only when nothing is left to merge, and gives up at once when somebody reads.
 */
const MERGE = `
  const { workerData, parentPort } = require('node:worker_threads');
  const store = new (require(workerData.driver))(workerData.file, { timeout: 50 });
  const merge = (mode, patience) => {
    store.pragma('busy_timeout = ' + patience);
    return store.pragma('wal_checkpoint(' + mode + ')')[0];
  };
  setInterval(() => {
    try {
      const { log, checkpointed } = merge('PASSIVE', 50);
      if (log === checkpointed) merge('TRUNCATE', 0);
    } catch (error) {
      parentPort.postMessage(error.message);
    }
  }, workerData.every);`;

/**
 * Merging the log into the database waits for the disk, and all tables would wait with it: a thread of its own
 * does that. The second, thorough pass finds little left to do; without it the log would grow under a full load.
 * A pass that fails, for one because the disk is full, is made up for by the next one.
 */
function mergeLogBeside(store: Store, every: number): void {
  store.pragma('wal_autocheckpoint = 0');
  const driver = createRequire(import.meta.url).resolve('better-sqlite3');
  let worker: Worker;
  const begin = () => {
    if (!store.open) return;
    worker = new Worker(MERGE, {
      eval: true,
      execArgv: [],
      workerData: { driver, file: store.name, every },
    });
    worker.on('message', (reason) => logError(`The log of the database could not be merged: ${reason}`));
    worker.on('error', (error) => {
      logError('The thread that merges the log of the database has ended, and begins anew', error);
      setTimeout(begin, every).unref();
    });
    worker.unref();
  };
  begin();
  const close = store.close.bind(store);
  store.close = () => {
    void worker.terminate();
    // The thread may still hold the file open, and then the log would stay as long as it has become.
    store.pragma('wal_checkpoint(TRUNCATE)');
    return close();
  };
}

/**
 * A transaction that begins by reading can't wait for its turn once it comes to write: it would fail whenever the log
 * is being merged. So each one asks for the right to write first.
 */
function beginAsWrites(store: Store): void {
  const transaction = store.transaction.bind(store);
  store.transaction = ((task) => transaction(task).immediate) as Store['transaction'];
}

/** How long a write waits for its turn. */
const PATIENCE = 5000;

export function openStore(folder: string, mergeEvery = MERGE_EVERY): Store {
  if (folder !== ':memory:') mkdirSync(folder, { recursive: true });
  const file = folder === ':memory:' ? folder : storeFile(folder);
  const store = new Database(file, { timeout: PATIENCE });
  const done = versionOf(store);
  if (done > STEPS.length) {
    store.close();
    throw new StartError(
      `The data in ${folder} are those of a newer version of this program, which alone may change them. This one ` +
        'needs a backup from before: on an installed server, server/deploy/exchange.sh names those that there are.',
    );
  }
  beginAsWrites(store);
  store.pragma('journal_mode = WAL');
  // With the write-ahead log, "normal" survives a killed process; only a power cut can lose the last moment.
  store.pragma('synchronous = NORMAL');
  // What was deleted is overwritten, not only given free; with the log it is gone after the next merge.
  store.pragma('secure_delete = ON');
  if (!store.memory) mergeLogBeside(store, mergeEvery);
  store.pragma('foreign_keys = ON');
  // All or none: after a start that broke off, the former version goes on with what it knows.
  store.transaction(() => {
    for (const step of STEPS.slice(done)) store.exec(step);
    store.pragma(`user_version = ${STEPS.length}`);
  })();
  return store;
}

/** The number of steps that have been done. */
const versionOf = (store: Store) => store.pragma('user_version', { simple: true }) as number;

/** Whether this version of the program would change the database when it starts, or can't read it. */
export function fitOf(folder: string): 'same' | 'older' | 'newer' {
  const store = openExisting(folder);
  const done = versionOf(store);
  store.close();
  if (done === STEPS.length) return 'same';
  return done < STEPS.length ? 'older' : 'newer';
}

export const storeFile = (folder: string) => join(folder, 'korvane.sqlite');

/** Copies the database of a server that may be running, as it is at one moment. Nobody waits for that. */
export function saveStore(folder: string, target: string): void {
  const store = openExisting(folder);
  store.prepare('VACUUM INTO ?').run(storeFile(target));
  store.close();
}

/** Reads a copy from end to end, or throws if it isn't whole. Returns how many players it knows. */
export function checkStore(folder: string): number {
  const store = openExisting(folder);
  try {
    if (store.pragma('quick_check(1)', { simple: true }) !== 'ok')
      throw new Error(`The copy in ${folder} is damaged.`);
    return store.prepare('SELECT count(*) FROM players').pluck().get() as number;
  } finally {
    store.close();
  }
}

/** The most bytes that a copy of the database takes. */
export function sizeOfStore(folder: string): number {
  const store = openExisting(folder);
  const [pages, size] = ['page_count', 'page_size'].map((name) => store.pragma(name, { simple: true }));
  store.close();
  return Number(pages) * Number(size);
}

/** Opens the data of a server that may be running, to look into them and change nothing. */
export function readStore(folder: string): Store {
  const store = openExisting(folder);
  store.pragma('query_only = ON');
  if (versionOf(store) !== STEPS.length) {
    throw new Error(`The data in ${folder} are those of another version: start this one first.`);
  }
  return store;
}

function openExisting(folder: string): Store {
  if (!existsSync(storeFile(folder))) {
    throw new Error(`No server keeps its data in ${folder}. KORVANE_DATA names the folder of yours.`);
  }
  // Opened for reading alone it would leave files behind that may belong to somebody else than the server.
  return new Database(storeFile(folder), { fileMustExist: true, timeout: PATIENCE });
}
