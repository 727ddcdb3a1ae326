// Shows whoever runs the server what players ask and report: npm run requests
import { join } from 'node:path';
import { openStore } from '../server/core/database';
import { openPublished } from '../server/core/published';
import { systemTimers } from '../server/core/timers';
import { publishedAnswers } from '../server/support/answers';
import { createRequests } from '../server/support/requests';
import { SUPPORT_CATEGORIES } from '../shared/protocol/support';

const data = process.env.KORVANE_DATA || join(import.meta.dirname, '..', 'data');
const store = openStore(data);
const published = openPublished(data, systemTimers);
const waiting = createRequests(store, publishedAnswers(published))
  .all()
  .filter(({ ticket }) => ticket.status === 'open');

const REPORTS_OF = 30 * 24 * 60 * 60_000;
const fileOf = (name: string) => join(data, 'published', `${name}.jsonc`);
const moment = (time: number) => new Date(time).toLocaleString('sv');
/** Players' texts must not steer the terminal. */
const print = (text: string) => console.log(text.replace(/[^\P{Cc}\n]/gu, ''));

for (const { ticket, replies } of waiting.reverse()) {
  const category = SUPPORT_CATEGORIES[ticket.category as keyof typeof SUPPORT_CATEGORIES];
  print(`${ticket.id.slice(0, 8).toUpperCase()}  ${ticket.subject}  (${category})`);
  print(`\n${moment(ticket.createdAt)}\n${ticket.body}\n`);
  for (const { author, sender, body, createdAt } of replies) {
    print(`${moment(createdAt)}${sender === 'team' ? ` ${author ?? 'Team'}` : ''}\n${body}\n`);
  }
}
console.log(
  waiting.length === 0
    ? 'Nobody waits for an answer.'
    : `${waiting.length} waiting. Answer in ${fileOf('answers')}.`,
);

interface Report {
  reporter: string;
  target: string;
  targetId: string;
  category: string;
  detail: string;
  createdAt: number;
}
const reports = store
  .prepare(
    `SELECT reporter_name AS reporter, target_name AS target, target_id AS targetId, category, detail,
       created_at AS createdAt FROM reports WHERE created_at > ? ORDER BY created_at`,
  )
  .all(Date.now() - REPORTS_OF) as Report[];
for (const { reporter, target, targetId, category, detail, createdAt } of reports) {
  print(`\n${moment(createdAt)}  ${reporter} reports ${target} (${category})\nPlayer ${targetId}\n${detail}`);
}
if (reports.length > 0) {
  console.log(`\nReports of the last 30 days: ${reports.length}. Sanctions stand in ${fileOf('sanctions')}.`);
}
published.close();
store.close();
