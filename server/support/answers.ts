/*
 * Copies the answers that the team publishes into the table from which players' conversations are
 * read. Each published entry is checked and normalised first, then one transaction finds the
 * requests by their short references and saves the answers. Reading the same list again changes
 * nothing, and an answer that leaves the list stays in the table.
 */
import { z } from 'zod';
import { writtenMoment } from '../core/moments';
import { writtenText } from '../core/published';
import type { Services } from '../services';

const ABOUT = `
The team's answers to players who have written to it. "npm run requests" shows what they wrote.

  "request"  the reference of the request, eight characters
  "at"       when you answer, like "2027-01-31 18:00 Europe/Paris". Written again with the same time, an answer takes
             the place of the former one; with another time it is a further one
  "author"   your name, as the player reads it (optional)
  "message"  a text, or a list of lines, in French
  "closes"   true when the request is settled; the player can still reopen it by answering (optional)

[
  { "request": "A1B2C3D4", "at": "2027-01-01 14:05 Europe/Paris", "author": "Awa", "message": "C’est réparé.", "closes": true }
]
The server keeps what it has accepted: old lines may go.
`;

/**
 * A misspelt field is refused, not ignored. The reference may be typed in capitals, but ids are
 * stored in lower case, so "A1B2C3D4" is looked up as "a1b2c3d4".
 */
const entry = z.strictObject({
  request: z
    .string()
    .regex(/^[0-9a-f]{8}$/i, 'A reference has eight characters, 0 to 9 and A to F')
    .toLowerCase(),
  at: writtenMoment,
  author: z.string().trim().min(1).optional(),
  message: writtenText,
  closes: z.boolean().optional(),
});

/** Hands the players what the team has written to them. */
export function keepAnswers({
  store,
  published,
  timers: { now },
}: Pick<Services, 'store' | 'published' | 'timers'>): void {
  const find = store.prepare('SELECT id FROM support_requests WHERE substr(id, 1, 8) = ?').pluck();
  // An edited answer keeps its arrived_at, and so its place in the conversation. IS NOT also
  // compares a missing author correctly, where <> would give NULL, so an unchanged answer is not
  // written again.
  const save = store.prepare(`
    INSERT INTO support_answers (request_id, written_at, author, body, closes, arrived_at)
    VALUES (@id, @at, @author, @message, @closes, @arrivedAt)
    ON CONFLICT DO UPDATE SET author = @author, body = @message, closes = @closes
    WHERE (author, body, closes) IS NOT (@author, @message, @closes)`);
  // True until published.list has returned. An answer dated 13:30 and first read at 15:00 counts
  // as arrived at 13:30 during the start, but at 15:00 afterwards.
  let isStarting = true;
  const follow = store.transaction((answers: z.output<typeof entry>[]) => {
    const lost: string[] = [];
    for (const { request, at, author = null, message, closes = false } of answers) {
      const id = find.get(request);
      // What a player writes after an answer has come waits for the next one, whatever hour the answer bears. Only of
      // those that came before the start nothing better is known.
      const arrivedAt = isStarting ? Math.min(at, now()) : now();
      if (id) save.run({ id, at, author, message, closes: Number(closes), arrivedAt });
      else lost.push(request.toUpperCase());
    }
    // Returned, not thrown, because an exception would roll back the answers whose requests were
    // found.
    return lost.length ? `Of nobody who still plays here is the request ${lost.join(', ')}` : undefined;
  });
  published.list('answers', { about: ABOUT, entry, follow });
  isStarting = false;
}
