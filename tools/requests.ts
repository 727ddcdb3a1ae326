// Shows whoever runs the server what waits for a person: payments, letters and reports: npm run requests
import { mkdirSync, rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { openReports } from '../server/community/settled-reports';
import { readStore, type Store } from '../server/core/database';
import { readableMoment } from '../server/core/moments';
import { refusedFiles } from '../server/core/published';
import { dataFolder } from '../server/settings';
import { doubtfulOrders } from '../server/shop/doubts';
import { lostOrders } from '../server/shop/lost-orders';
import { referenceOf } from '../server/shop/orders';
import { createRequests } from '../server/support/requests';
import { SUPPORT_CATEGORIES } from '../shared/protocol/support';
import { quoting } from './quoting';

const data = dataFolder(process.env);
const PHOTOS = join(data, 'reported-photos');
const fileOf = (name: string) => join(data, 'published', `${name}.jsonc`);
const print = (parts: TemplateStringsArray, ...said: unknown[]) => console.log(quoting(parts, ...said));
const heading = (text: string) => print`\n=== ${text}\n`;

/** Name, address and id of a player. */
function peopleOf(store: Store) {
  const find = store.prepare(`
    SELECT name, email, username FROM players LEFT JOIN accounts ON player_id = id WHERE id = ?`);
  return (id: string | null): string => {
    const player = find.get(id) as { name: string; email?: string; username?: string } | undefined;
    if (!player) return `a player who has left${id ? ` (${id})` : ''}`;
    const account = player.email ? `${player.email}, signs in as ${player.username}` : 'guest';
    return `${player.name} (${account}, ${id})`;
  };
}

function showRefusedFiles(): void {
  const complaints = refusedFiles(data);
  if (!complaints.length) return;
  heading(`Files that the server does not accept: ${complaints.length}`);
  for (const complaint of complaints) print`${complaint}`;
}

function showPayments(store: Store, who: (id: string | null) => string): void {
  const orders = doubtfulOrders(store);
  if (!orders.length) return;
  heading(`Payments to decide about: ${orders.length}`);
  for (const { reference, offerName, objectNames, playerId, received, totalXaf, ...order } of orders) {
    print`${reference}  ${offerName}${objectNames.length > 1 ? `: ${objectNames.join(', ')}` : ''}`;
    print`${readableMoment(order.createdAt)}  ${who(playerId)}`;
    print`${received} FCFA have come, the price was ${totalXaf} FCFA. ${order.reason}`;
    print`{ "order": "${reference}", "received": ${received}, "outcome": "paid | refunded | failed" }\n`;
  }
  print`What you give back through the payment provider, all or a part, is noticed by itself.`;
  print`For everything else write the line into ${fileOf('payments')}.`;
}

function showLostOrders(store: Store): void {
  const orders = lostOrders(store);
  if (!orders.length) return;
  heading(`Payments for orders that this server does not know: ${orders.length}`);
  for (const { id, received, toldAt } of orders) {
    const reference = referenceOf({ id });
    print`${reference}  ${received} FCFA have come. The payment provider said so on ${readableMoment(toldAt)}`;
    print`{ "order": "${reference}", "received": ${received}, "outcome": "refunded" }\n`;
  }
  print`They were made after the backup that was restored. Give the money back through the payment provider; if it`;
  print`stays here although you have, write the line into ${fileOf('payments')}.`;
}

function showLetters(store: Store, who: (id: string) => string): void {
  const waiting = createRequests(store)
    .all()
    .filter(({ ticket }) => ticket.status === 'open');
  if (!waiting.length) {
    print`No letter waits for an answer.`;
    return;
  }
  heading(`Letters to answer: ${waiting.length}`);
  for (const { ticket, playerId, replies } of waiting.reverse()) {
    const category = SUPPORT_CATEGORIES[ticket.category as keyof typeof SUPPORT_CATEGORIES];
    print`${ticket.id.slice(0, 8).toUpperCase()}  ${ticket.subject}  (${category})`;
    print`${who(playerId)}`;
    print`\n${readableMoment(ticket.createdAt)}\n| ${ticket.body}\n`;
    for (const { author, sender, body, createdAt } of replies) {
      print`${readableMoment(createdAt)}${sender === 'team' ? ` ${author ?? 'Team'}` : ''}\n| ${body}\n`;
    }
  }
  print`Answer in ${fileOf('answers')}, with a line like this one:`;
  print`{ "request": "A1B2C3D4", "at": "${readableMoment(Date.now())}", "author": "Awa", "message": "C’est réparé." }`;
}

/** Photos of reported players, as files to look at; those of the former look go. */
function showPhoto(reference: string, photo: Buffer | undefined): void {
  if (!photo) return;
  mkdirSync(PHOTOS, { recursive: true, mode: 0o700 });
  const file = join(PHOTOS, `${reference}.webp`);
  writeFileSync(file, photo, { mode: 0o600 });
  print`Photo: ${file}`;
}

function showReports(store: Store, who: (id: string) => string): void {
  rmSync(PHOTOS, { recursive: true, force: true });
  const reports = openReports(store);
  if (!reports.length) return;
  heading(`Reports to deal with: ${reports.length}`);
  for (const { reference, reporterId, targetId, target, category, detail, ...report } of reports) {
    const { bio, languages, room } = report.seen;
    print`${reference}  ${target} (${category})\n${readableMoment(report.createdAt)}\n\n| ${detail}\n`;
    print`About ${who(targetId)}${report.others ? `, of whom there are ${report.others} other reports` : ''}`;
    print`From ${who(reporterId)}`;
    for (const [name, text] of Object.entries({ 'Tells of themselves': bio, Languages: languages }))
      if (text) print`${name}: ${text}`;
    showPhoto(reference, report.photo());
    if (room) print`In the room "${room.name}" there stood then, > marks the reported player:`;
    for (const { authorId, author, createdAt, text, durationMs = 0 } of room?.messages ?? []) {
      const said = text ?? `(a voice message of ${Math.round(durationMs / 1000)} seconds, which is not kept)`;
      print`  ${authorId === targetId ? '>' : ' '} ${readableMoment(createdAt)}  ${author}: ${said}`;
    }
    print`{ "report": "${reference}" }\n`;
  }
  print`Sanctions stand in ${fileOf('sanctions')}.`;
  print`What you have dealt with goes from here by its line in ${fileOf('reports')}.`;
}

// Whoever has seen enough closes the pager.
process.stdout.on('error', () => {});
try {
  const store = readStore(data);
  print`What players ask of the server whose data are in ${data}`;
  const who = peopleOf(store);
  showRefusedFiles();
  showPayments(store, who);
  showLostOrders(store);
  showLetters(store, who);
  showReports(store, who);
  store.close();
} catch (error) {
  console.error((error as Error).message);
  process.exitCode = 1;
}
