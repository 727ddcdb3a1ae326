import { mkdirSync } from 'node:fs';
import { join } from 'node:path';
import Database from 'better-sqlite3';

/** A server that is started anew may come before its predecessor has ended. */
const PATIENCE = 3000;

/**
 * Makes the folder this server's own, or throws: two servers would overwrite each other's rooms. The lock is one that
 * the system takes back when a process ends, however that happens. Returns how to give the folder back.
 */
export function claimFolder(folder: string): () => void {
  if (folder === ':memory:') return () => {};
  mkdirSync(folder, { recursive: true });
  const lock = new Database(join(folder, 'server.lock'), { timeout: PATIENCE });
  try {
    // With its journal in memory the lock needs no room on the disk.
    lock.pragma('journal_mode = MEMORY');
    lock.exec('BEGIN EXCLUSIVE');
  } catch (error) {
    lock.close();
    if ((error as { code?: string }).code !== 'SQLITE_BUSY') throw error;
    throw new Error(
      `Another server is running on the data folder ${folder}. Stop it first, or set KORVANE_DATA.`,
    );
  }
  return () => void lock.close();
}
