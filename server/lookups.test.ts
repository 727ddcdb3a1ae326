/*
 * Makes sure that the database finds rows by an index instead of reading whole tables. It starts a
 * server in an empty folder, collects the SQL sentences prepared meanwhile, and asks SQLite for
 * the plan of each one. A scan counts as a failure unless its table is small or its sentence rare.
 */
import { mkdtempSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import Database from 'better-sqlite3';
import { expect, it, vi } from 'vitest';
import { createGameServer } from './app';
import { openStore } from './core/database';

/** Few rows, whatever the players do. */
const SMALL = /SCAN (server_life|push_keys|wrong_codes|json_each|sizes|(\d+ )?CONSTANT|\d+-ROW|\()/;
/** Asked when the server starts, by whoever runs it, or now and then, and not once for each request. */
const RARE = [
  "FROM room_fields WHERE field = 'stoppedAt' ORDER BY",
  'WHERE NOT EXISTS (SELECT 1 FROM account_looks',
  'UPDATE orders SET ask_at = ? WHERE payment_url',
  'created_at AS createdAt FROM support_requests',
  'DELETE FROM recordings WHERE id IN (',
  'SELECT id FROM priced_objects',
  'JOIN report_evidence ON report_id = id',
  'SELECT sum(size) FROM report_evidence',
  'SELECT count(*) FROM lost_orders',
];

it('finds whatever a player asks for by an index', () => {
  const folder = mkdtempSync(join(tmpdir(), 'korvane-lookups-'));
  // Must be in place before the server is created; sentences prepared after that aren't examined.
  const prepare = vi.spyOn(Database.prototype, 'prepare');
  const game = createGameServer({ data: folder });
  const sentences = new Set(prepare.mock.calls.map(([sentence]) => sentence));
  prepare.mockRestore();
  game.close();

  const store = openStore(folder);
  const slow = [...sentences].flatMap((sentence) => {
    if (RARE.some((part) => sentence.includes(part))) return [];
    // The plan is asked for without values, so each placeholder becomes NULL: "id = ?" turns into
    // "id = NULL".
    const plan = store.prepare(`EXPLAIN QUERY PLAN ${sentence.replace(/[@$]\w+|\?/g, 'NULL')}`).all();
    // SQLite writes SEARCH for a lookup by key or index, and SCAN where it walks through the rows.
    const scans = (plan as { detail: string }[])
      .map(({ detail }) => detail)
      .filter((detail) => detail.startsWith('SCAN') && !SMALL.test(detail));
    return scans.length ? [{ sentence, scans }] : [];
  });
  store.close();
  expect(slow).toEqual([]);
});
