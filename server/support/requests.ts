/*
 * Stores requests and replies from players and puts them together with the team's answers into
 * conversations. The state of a request is not stored: it is worked out from the last line at each
 * reading, so a new reply or answer changes it without touching the request itself. Writing relies
 * on the key the page sends along, which lets a repeated letter be recognised.
 */
import { createHash, randomBytes } from 'node:crypto';
import type { SupportReply, SupportTicket } from '../../shared/protocol/support';
import type { Store } from '../core/database';

/**
 * A request as its table holds it; the two omitted fields are worked out in conversationOf.
 */
interface Request extends Omit<SupportTicket, 'status' | 'updatedAt'> {
  playerId: string;
}

/**
 * One line of a conversation from either table. The author is null on players' lines, and closes
 * is 0 or 1.
 */
interface Row extends Pick<SupportReply, 'sender' | 'body' | 'createdAt'> {
  author: string | null;
  closes: number;
}

export interface Conversation {
  playerId: string;
  ticket: SupportTicket;
  replies: SupportReply[];
}

export interface NewRequest {
  subject: string;
  category: string;
  message: string;
  clientKey: string;
}

/** A text that arrives twice is one, because its reply got lost. One that was changed before the next try is another. */
const keyOf = (clientKey: string, text: string) =>
  `${clientKey} ${createHash('sha256').update(text).digest('hex')}`;

/** What players have written to the team, together with the team's answers. */
export function createRequests(store: Store) {
  // The aliases must match the fields of Request, because rows are cast to it without conversion.
  const columns = 'id, player_id AS playerId, subject, category, body, created_at AS createdAt';
  // In replies, answers are placed by arrived_at, not by the hour the team wrote on them. When
  // both sides have a line in the same millisecond, "sender DESC" puts "team" before "player", so
  // the player has the last word and the request stays open.
  const sql = {
    add: store.prepare(
      `INSERT INTO support_requests (id, player_id, client_key, subject, category, body, created_at)
       VALUES (?, ?, ?, ?, ?, ?, ?)`,
    ),
    known: store.prepare('SELECT id, body FROM support_requests WHERE player_id = ? AND client_key = ?'),
    all: store.prepare(`SELECT ${columns} FROM support_requests`),
    ofPlayer: store.prepare(`SELECT ${columns} FROM support_requests WHERE player_id = ?`),
    belongs: store.prepare('SELECT 1 FROM support_requests WHERE id = ? AND player_id = ?').pluck(),
    addReply: store.prepare(
      'INSERT OR IGNORE INTO support_replies (request_id, client_key, body, created_at) VALUES (?, ?, ?, ?)',
    ),
    replies: store.prepare(`
      SELECT 'player' AS sender, NULL AS author, body, 0 AS closes, created_at AS createdAt, rowid AS number
      FROM support_replies WHERE request_id = @id
      UNION ALL
      SELECT 'team', author, body, closes, arrived_at, rowid FROM support_answers WHERE request_id = @id
      ORDER BY createdAt, sender DESC, number`),
  };

  /** Whoever spoke last decides how the request stands. */
  const conversationOf = ({ playerId, ...request }: Request): Conversation => {
    // Spreading null or 0 adds nothing, so author and closes are absent from a reply instead of
    // empty.
    const replies = (sql.replies.all(request) as Row[]).map(
      ({ sender, author, body, closes, createdAt }): SupportReply => ({
        ticketId: request.id,
        sender,
        ...(author && { author }),
        body,
        createdAt,
        ...(closes && { closes: true }),
      }),
    );
    const last = replies.at(-1);
    // Without any line the request is open. An answer that closes makes it "closed", any other
    // answer "waiting", and a later line from the player "open" again.
    const status = last?.closes ? 'closed' : last?.sender === 'team' ? 'waiting' : 'open';
    const updatedAt = last?.createdAt ?? request.createdAt;
    return { playerId, ticket: { ...request, status, updatedAt }, replies };
  };
  // Sorting has to follow conversationOf, since updatedAt comes from the last line.
  const latestFirst = (requests: unknown[]) =>
    (requests as Request[]).map(conversationOf).sort((a, b) => b.ticket.updatedAt - a.ticket.updatedAt);

  const reply = (id: string, message: string, clientKey: string, now: number) =>
    void sql.addReply.run(id, keyOf(clientKey, message), message, now);

  return {
    all: () => latestFirst(sql.all.all()),
    ofPlayer: (playerId: string) => latestFirst(sql.ofPlayer.all(playerId)),
    /** A request that is sent again, because its reply got lost, stays one request. */
    open(playerId: string, { subject, category, message, clientKey }: NewRequest, now: number): string {
      // Suppose "draft-1" is stored with text A. A again changes nothing, text B is added as a
      // reply, and B again is ignored because its key and hash are already there. The subject and
      // category of the first try stay.
      const known = sql.known.get(playerId, clientKey) as Pick<Request, 'id' | 'body'> | undefined;
      if (known) {
        if (known.body !== message) reply(known.id, message, clientKey, now);
        return known.id;
      }
      // Gives 32 lower-case hex digits, of which the team quotes the first eight as the reference.
      const id = randomBytes(16).toString('hex');
      sql.add.run(id, playerId, clientKey, subject, category, message, now);
      return id;
    },
    belongsTo: (id: string, playerId: string) => sql.belongs.get(id, playerId) !== undefined,
    reply,
  };
}
