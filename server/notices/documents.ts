import { z } from 'zod';
import type { ServiceDocument } from '../../shared/protocol/notices';
import { body, Refusal } from '../core/http';
import { publicId, writtenText } from '../core/published';
import type { Services } from '../services';

const ABOUT = `
Documents that players can read and accept: terms of use, privacy, rules of a tournament. In French.

  "id"       any word of your own
  "title"
  "version"  when it changes, the page of documents shows the text as not accepted yet, with the button to accept it;
             nobody is stopped from playing
  "body"     a text, or a list of lines

[
  { "id": "conditions", "title": "Conditions d’utilisation", "version": "1.0", "body": ["Première ligne.", "", "Suite."] }
]`;

const entry = z.strictObject({
  id: z.string().min(1),
  title: z.string().trim().min(1),
  version: z.string().trim().min(1),
  body: writtenText,
});

const acceptedDocument = z.object({ id: z.string() });

export function registerDocuments({ api, store, sessions, published, timers }: Services): void {
  const { requirePlayer } = sessions;
  const written = published.list('documents', { about: ABOUT, entry });
  // Each version has an id of its own: nobody accepts a text that has changed since they read it.
  const documents = (): ServiceDocument[] =>
    written().map((document) => ({ ...document, id: publicId(`${document.id} ${document.version}`) }));
  const sql = {
    accepted: store
      .prepare('SELECT document_id, accepted_at FROM accepted_documents WHERE player_id = ?')
      .raw(),
    accept: store.prepare(
      'INSERT OR IGNORE INTO accepted_documents (player_id, document_id, accepted_at) VALUES (?, ?, ?)',
    ),
  };

  api.get('/v1/documents', requirePlayer, (c) => {
    const accepted = new Map(sql.accepted.all(c.get('playerId')) as [string, number][]);
    return c.json({
      documents: documents().map((document) => ({ ...document, acceptedAt: accepted.get(document.id) })),
    });
  });

  api.post('/v1/documents/accept', requirePlayer, async (c) => {
    const { id } = await body(c, acceptedDocument);
    if (!documents().some((document) => document.id === id)) {
      throw new Refusal(409, 'Ce document a changé. Relisez-le avant de l’accepter.');
    }
    sql.accept.run(c.get('playerId'), id, timers.now());
    return c.json({ accepted: true });
  });
}
