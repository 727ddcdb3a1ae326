import {
  accessSync,
  chmodSync,
  constants,
  existsSync,
  mkdirSync,
  readFileSync,
  rmSync,
  statSync,
  writeFileSync,
} from 'node:fs';
import { join } from 'node:path';
import Database from 'better-sqlite3';
import { openStore, storeFile } from './database';
import { STEPS } from './database-steps';
import { StartError } from './start-error';

/** A server that is started anew may come before its predecessor has ended. */
const PATIENCE = 3000;

const OWN = [
  'korvane.sqlite',
  'korvane.sqlite-wal',
  'korvane.sqlite-shm',
  'codes.key',
  'outbox',
  'published',
  'server.lock',
];

/** Whoever has started the server by hand, as root for one, has left it files that it may not touch. */
function requireAccess(path: string, owner: number, folder: string): void {
  try {
    accessSync(path, constants.R_OK | constants.W_OK);
  } catch (error) {
    // The log goes when a predecessor ends, which may be now.
    if ((error as NodeJS.ErrnoException).code === 'ENOENT') return;
    throw new StartError(
      `${path} belongs to ${owner ? `user ${owner}` : 'root'}, and this server may not write there. ` +
        `This gives it its data: chown -R ${process.getuid?.()} ${folder}`,
    );
  }
}

/**
 * Sees to it that this server may use what the folder holds, and nobody else: earlier versions left players' data open to
 * everybody who has an account on the machine.
 */
function guardAccess(folder: string): void {
  const own = OWN.map((name) => join(folder, name)).filter(existsSync);
  for (const path of own.length ? [folder, ...own] : []) {
    const found = statSync(path, { throwIfNoEntry: false });
    if (!found) continue;
    const { mode, uid } = found;
    requireAccess(path, uid, folder);
    // A folder like /tmp is everybody's, and what belongs to somebody else is theirs to close.
    const isShared = mode & 0o1000 || uid !== process.getuid?.();
    if (mode & 0o077 && !isShared) chmodSync(path, mode & 0o700);
  }
}

/**
 * Makes the folder this server's own, or throws: two servers would overwrite each other's rooms. The lock is one that
 * the system takes back when a process ends, however that happens. Returns how to give the folder back.
 */
export function claimFolder(folder: string): () => void {
  if (folder === ':memory:') return () => {};
  mkdirSync(folder, { recursive: true, mode: 0o700 });
  guardAccess(folder);
  const lock = new Database(join(folder, 'server.lock'), { timeout: PATIENCE });
  try {
    // With its journal in memory the lock needs no room on the disk.
    lock.pragma('journal_mode = MEMORY');
    lock.exec('BEGIN EXCLUSIVE');
  } catch (error) {
    lock.close();
    if ((error as { code?: string }).code !== 'SQLITE_BUSY') throw error;
    throw new StartError(
      `Another server is running on the data folder ${folder}. Stop it first, or set KORVANE_DATA.`,
    );
  }
  return () => void lock.close();
}

/**
 * Readies a folder for development, where the steps of the database's history change while they are written, and differ
 * from branch to branch: a database that has taken other ones than those that stand here now begins anew.
 */
export function throwawayFolder(folder: string): string {
  const release = claimFolder(folder);
  try {
    const file = join(folder, 'history.json');
    const taken: string[] = existsSync(file) ? JSON.parse(readFileSync(file, 'utf8')) : [];
    if (taken.some((step, index) => step !== STEPS[index])) {
      console.log(`The steps of the database have changed, and ${folder} begins anew.`);
      for (const ending of ['', '-wal', '-shm']) rmSync(storeFile(folder) + ending, { force: true });
    }
    // A step that fails isn't taken.
    openStore(folder).close();
    writeFileSync(file, JSON.stringify(STEPS));
    return folder;
  } finally {
    release();
  }
}
