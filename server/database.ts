import { mkdirSync } from 'node:fs';
import { join } from 'node:path';
import Database from 'better-sqlite3';

export type Store = Database.Database;

/**
 * Steps that bring a database from one version to the next, in order. A step that has shipped is never
 * changed: the number of steps done is kept in the file.
 */
const STEPS = [
  `CREATE TABLE players (
     id TEXT PRIMARY KEY,
     name TEXT NOT NULL,
     profile TEXT NOT NULL DEFAULT '{}',
     created_at INTEGER NOT NULL
   ) STRICT;
   CREATE TABLE tokens (
     digest TEXT PRIMARY KEY,
     player_id TEXT NOT NULL REFERENCES players (id) ON DELETE CASCADE,
     kind TEXT NOT NULL CHECK (kind IN ('session', 'recovery')),
     expires_at INTEGER NOT NULL
   ) STRICT;
   CREATE INDEX tokens_by_player ON tokens (player_id);`,
  `CREATE TABLE rooms (
     code TEXT PRIMARY KEY,
     record TEXT NOT NULL,
     saved_at INTEGER NOT NULL
   ) STRICT;`,
  // A move rewrites the fields that it changed, not the whole room.
  `DROP TABLE rooms;
   CREATE TABLE room_fields (
     code TEXT NOT NULL,
     field TEXT NOT NULL,
     value TEXT NOT NULL,
     PRIMARY KEY (code, field)
   ) STRICT;
   CREATE TABLE server_life (
     id INTEGER PRIMARY KEY,
     alive_at INTEGER NOT NULL
   ) STRICT;`,
  'CREATE INDEX tokens_by_end ON tokens (expires_at);',
];

export function openStore(folder: string): Store {
  if (folder !== ':memory:') mkdirSync(folder, { recursive: true });
  const store = new Database(folder === ':memory:' ? folder : join(folder, 'korvane.sqlite'));
  store.pragma('journal_mode = WAL');
  // With the write-ahead log, "normal" survives a killed process; only a power cut can lose the last moment.
  store.pragma('synchronous = NORMAL');
  store.pragma('foreign_keys = ON');
  const done = store.pragma('user_version', { simple: true }) as number;
  for (const [index, step] of STEPS.entries()) {
    if (index < done) continue;
    store.transaction(() => {
      store.exec(step);
      store.pragma(`user_version = ${index + 1}`);
    })();
  }
  return store;
}
