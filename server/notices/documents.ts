/*
 * Publishes the house's documents to players and keeps who has accepted which version. A new list
 * of entries first passes `follow`, which holds each text against the digest kept under its
 * version's id. `derived` then makes the list that is sent, with that id in place of the written
 * one. Both routes read this list, so a page can only accept an id that is in force at that
 * moment.
 */
import { z } from 'zod';
import type { ServiceDocument } from '../../shared/protocol/notices';
import { body, Refusal } from '../core/http';
import { derived, publicId, writtenText } from '../core/published';
import type { Services } from '../services';

const ABOUT = `
Documents that players can read and accept: terms of use, privacy, rules of a tournament. In French.

  "id"       any word of your own
  "title"
  "version"  each text has its own: a changed one needs another version, and is then shown as not accepted yet, with the
             button to accept it; nobody is stopped from playing
  "body"     a text, or a list of lines

[
  { "id": "conditions", "title": "Conditions d’utilisation", "version": "1.0", "body": ["Première ligne.", "", "Suite."] }
]`;

/**
 * An unknown key refuses the entry, so a misspelt one does not pass unnoticed. Title and version
 * are trimmed before they are hashed: " 1.0" and "1.0" are the same version.
 */
const entry = z.strictObject({
  id: z.string().min(1),
  title: z.string().trim().min(1),
  version: z.string().trim().min(1),
  body: writtenText,
});

type Entry = z.output<typeof entry>;

/** Each version has an id of its own: nobody accepts a text that has changed since they read it. */
const idOf = ({ id, version }: Entry) => publicId(`${id} ${version}`);

const acceptedDocument = z.object({ id: z.string() });

export function registerDocuments({ api, store, sessions, published, timers }: Services): void {
  const { requirePlayer } = sessions;
  const remember = store.prepare('INSERT OR IGNORE INTO document_texts (document_id, digest) VALUES (?, ?)');
  const known = store.prepare('SELECT digest FROM document_texts WHERE document_id = ?').pluck();
  const written = published.list('documents', {
    about: ABOUT,
    entry,
    // What players have accepted never says something else afterwards.
    follow: store.transaction((entries: Entry[]) => {
      for (const document of entries) {
        // The title counts as text too: a new title under version "1.0" is refused like a new
        // body.
        const [id, digest] = [idOf(document), publicId(`${document.title}\n${document.body}`)];
        // OR IGNORE leaves an older digest in place, so the read after it gives the first text
        // ever published under this id. Were it replaced, the comparison would always agree. The
        // throw rolls back what the entries before it have stored.
        remember.run(id, digest);
        if (known.get(id) !== digest)
          throw new Error(
            `The text of "${document.id}" has changed: it needs another version than "${document.version}".`,
          );
      }
      return undefined;
    }),
  });
  const documents = derived(written, (entries): ServiceDocument[] =>
    entries.map((document) => ({ ...document, id: idOf(document) })),
  );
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
    // Without an acceptance `acceptedAt` is undefined, and JSON leaves the field out.
    return c.json({
      documents: documents().map((document) => ({ ...document, acceptedAt: accepted.get(document.id) })),
    });
  });

  api.post('/v1/documents/accept', requirePlayer, async (c) => {
    const { id } = await body(c, acceptedDocument);
    // A page opened before the change still sends the id of the old version, which is no longer in
    // the list. Recording it would accept a text that is not in force.
    if (!documents().some((document) => document.id === id)) {
      throw new Refusal(409, 'Ce document a changé. Relisez-le avant de l’accepter.');
    }
    sql.accept.run(c.get('playerId'), id, timers.now());
    return c.json({ accepted: true });
  });
}
