import { z } from 'zod';
import type { SupportReply } from '../../shared/protocol/support';
import { type Published, writtenMoment, writtenText } from '../core/published';

const ABOUT = `
The team's answers to players who have written to it. "npm run requests" shows what they wrote.

  "request"  the reference of the request, eight characters
  "at"       when you answer, like "2027-01-31 18:00"
  "author"   your name, as the player reads it (optional)
  "message"  a text, or a list of lines, in French
  "closes"   true when the request is settled; the player can still reopen it by answering (optional)

[
  { "request": "A1B2C3D4", "at": "2027-01-01 14:05", "author": "Awa", "message": "C’est réparé.", "closes": true }
]`;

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

export function publishedAnswers(published: Published): (ticketId: string) => SupportReply[] {
  const all = published.list('answers', { about: ABOUT, entry });
  return (ticketId) =>
    all()
      .filter(({ request }) => ticketId.startsWith(request))
      .map(({ at, author, message, closes }) => ({
        ticketId,
        sender: 'team',
        author,
        body: message,
        createdAt: at,
        closes,
      }));
}
