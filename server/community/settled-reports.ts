import { z } from 'zod';
import type { Store } from '../core/database';
import { logError } from '../core/log';
import type { Services } from '../services';
import type { Seen } from './evidence';

const ABOUT = `
Reports that you have dealt with: "npm run requests" shows them no longer. Each line stands there, ready to be copied.

  "report"  the number of the report, eight characters
  "note"    whatever you want to remember (optional); players don't see it

[
  { "report": "A1B2C3D4", "note": "Muted until Sunday." }
]
What you decide about the player stands in sanctions.jsonc. From then on the line may stay or go.
`;

const entry = z.strictObject({
  report: z
    .string()
    .regex(/^[0-9a-f]{8}$/i, 'The number of a report has eight characters, 0 to 9 and A to F')
    .toLowerCase(),
  note: z.string().optional(),
});

const HOUR = 60 * 60_000;
/** What players are told of their data says so. */
const KEPT_FOR = 180 * 24 * HOUR;

/** Takes note of what the team has dealt with, and forgets each report half a year later, or when nobody ever has. */
export function settleReports({
  store,
  published,
  timers: { now, after },
}: Pick<Services, 'store' | 'published' | 'timers'>): void {
  const settle = store.prepare(
    'UPDATE reports SET settled_at = coalesce(settled_at, ?) WHERE substr(id, 1, 8) = ?',
  );
  const forget = store.prepare('DELETE FROM reports WHERE coalesce(settled_at, created_at) < ?');

  const follow = store.transaction((settled: z.output<typeof entry>[]) => {
    const unknown = settled.filter(({ report }) => !settle.run(now(), report).changes);
    const numbers = unknown.map(({ report }) => report.toUpperCase()).join(', ');
    return numbers ? `No report has the number ${numbers}, or no longer` : undefined;
  });
  published.list('reports', { about: ABOUT, entry, follow });

  const look = () => {
    if (!store.open) return;
    after(HOUR, look);
    try {
      forget.run(now() - KEPT_FOR);
    } catch (error) {
      logError('Old reports could not be forgotten', error);
    }
  };
  after(HOUR, look);
}

export interface OpenReport {
  /** What the team calls it. */
  reference: string;
  reporterId: string;
  targetId: string;
  /** The name that the others saw then. */
  target: string;
  /** How many others there are about the same player. */
  others: number;
  category: string;
  detail: string;
  createdAt: number;
  seen: Seen;
  photo(): Buffer | undefined;
}

/** The reports that nobody has dealt with yet, the oldest first. */
export function openReports(store: Store): OpenReport[] {
  const rows = store.prepare(`
    SELECT id, reporter_id AS reporterId, target_id AS targetId, target_name AS target, category, detail,
      created_at AS createdAt, coalesce(seen, '{}') AS seen, total - 1 AS others
    FROM reports LEFT JOIN report_evidence ON report_id = id
      JOIN (SELECT target_id, count(*) AS total FROM reports GROUP BY target_id) USING (target_id)
    WHERE settled_at IS NULL ORDER BY created_at`);
  const photo = store
    .prepare('SELECT photo FROM report_evidence WHERE report_id = ? AND photo IS NOT NULL')
    .pluck();
  return (rows.all() as (OpenReport & { id: string; seen: string })[]).map(({ id, ...row }) => ({
    ...row,
    reference: id.slice(0, 8).toUpperCase(),
    seen: JSON.parse(row.seen),
    photo: () => photo.get(id) as Buffer | undefined,
  }));
}
