import { createHash } from 'node:crypto';
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { OBJECT_REGISTRY_VERSION, objectDefinitions } from '../shared/object-library';
import type {
  ItemPublication,
  LibraryPublication,
  ObjectDefinition,
  ResourcePublication,
} from '../shared/object-registry';
import { OBJECT_RESOURCE_FILES } from '../shared/object-registry-data';
import { type Api, Refusal } from './http';
import { OBJECT_FILES } from './object-files';
import type { ObjectEntry, Offers } from './shop/offers';

const sha256 = (data: Buffer | string) => createHash('sha256').update(data).digest('hex');

/**
 * Publishes the whole library and delivers its files. Players' pages drop every object that is missing here
 * from their salons and refuse every file that differs from the registry, so a difference stops the server.
 */
export function registerObjectLibrary(api: Api, offers: Offers, folder = OBJECT_FILES): void {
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
  let sold: ObjectEntry[] | undefined;
  let publication: LibraryPublication;

  api.get('/v1/object-library', (c) => {
    if (sold !== offers.objects()) {
      sold = offers.objects();
      publication = publish(sold);
    }
    const tag = `"${publication.version}"`;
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

const DRAWN_BY_THE_PAGE = ['back', 'mascot'];
/** The other older objects would leave holes in the shop's window. Whoever has them finds them after the rest. */
const hasPicture = ({ legacy, category, thumbnail }: ObjectDefinition) =>
  !legacy || DRAWN_BY_THE_PAGE.includes(category) || Boolean(thumbnail?.startsWith('studios/'));

function publish(sold: ObjectEntry[]): LibraryPublication {
  const entries = new Map(sold.map((entry, index) => [entry.id, { ...entry, index }]));
  const items = objectDefinitions().map((definition): ItemPublication => {
    const { price, featured, index } = entries.get(definition.id) ?? {};
    return {
      id: definition.id,
      availability: price ? 'premium' : 'free',
      ...(featured && { featured, sortOrder: index }),
      ...(!hasPicture(definition) && { listed: false, sortOrder: 1000 }),
    };
  });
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
