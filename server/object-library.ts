import { createHash } from 'node:crypto';
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { OBJECT_REGISTRY_VERSION, objectDefinitions } from '../shared/object-library';
import type { ItemPublication, LibraryPublication, ResourcePublication } from '../shared/object-registry';
import { OBJECT_RESOURCE_FILES } from '../shared/object-registry-data';
import { type Api, Refusal } from './http';
import { OBJECT_FILES } from './object-files';

const sha256 = (data: Buffer | string) => createHash('sha256').update(data).digest('hex');

/** What the screens recommend first: one matching set, and a deck for every temper. */
const FEATURED = new Set([
  'atelier-tables-13',
  'atelier-tables-10',
  'atelier-seats-13',
  'atelier-rooms-13',
  'atelier-rooms-11',
  'atelier-cards-04',
  'atelier-cards-13',
  'atelier-cards-27',
]);

/**
 * Publishes the whole library and delivers its files. Players' pages drop every object that is missing here
 * from their salons and refuse every file that differs from the registry, so a difference stops the server.
 */
export function registerObjectLibrary(api: Api, folder = OBJECT_FILES): void {
  const files = new Map(
    OBJECT_RESOURCE_FILES.map(({ path, mime, sha256: digest, bytes }) => {
      const data = readFileSync(join(folder, path));
      if (data.length !== bytes || sha256(data) !== digest) {
        throw new Error(
          `${path} is not the file that the object registry describes: run npm run build:objects`,
        );
      }
      return [digest, { data, mime }];
    }),
  );
  const publication = publish();
  const tag = `"${publication.version}"`;

  api.get('/v1/object-library', (c) => {
    c.header('ETag', tag);
    c.header('Cache-Control', 'no-cache');
    const known = c.req.header('If-None-Match')?.split(/\s*,\s*/) ?? [];
    return known.some((held) => held.replace(/^W\//, '') === tag) ? c.body(null, 304) : c.json(publication);
  });

  api.get('/v1/object-library/resources/:sha256', (c) => {
    const file = files.get(c.req.param('sha256'));
    if (!file) throw new Refusal(404, 'Cette ressource n’existe pas sur ce serveur.');
    return c.body(new Uint8Array(file.data), 200, {
      'Content-Type': file.mime,
      'Content-Length': String(file.data.length),
      // The page compares the announced length with the registry's, so nobody may compress on the way.
      'Cache-Control': 'public, max-age=31536000, immutable, no-transform',
    });
  });
}

function publish(): LibraryPublication {
  // Nothing can be bought on this server, so everything is given.
  const items = objectDefinitions().map(
    ({ id }): ItemPublication => ({
      id,
      availability: 'free',
      listed: true,
      ...(FEATURED.has(id) && { featured: true }),
    }),
  );
  const resources = OBJECT_RESOURCE_FILES.map(
    ({ path, sha256: digest, bytes }): ResourcePublication => ({
      path,
      sha256: digest,
      bytes,
      url: `/v1/object-library/resources/${digest}`,
    }),
  );
  const version = sha256(JSON.stringify([items, resources]));
  return {
    schemaVersion: 1,
    version,
    registryVersion: OBJECT_REGISTRY_VERSION,
    generatedAt: Date.now(),
    items,
    resources,
  };
}
