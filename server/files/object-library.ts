import { createHash } from 'node:crypto';
import { readFileSync, statSync } from 'node:fs';
import { join } from 'node:path';
import { OBJECT_REGISTRY_VERSION, objectDefinitions } from '../../shared/object-library';
import type {
  ItemPublication,
  LibraryPublication,
  ObjectDefinition,
  ResourceFile,
  ResourcePublication,
} from '../../shared/object-registry';
import { isHeld, Refusal } from '../core/http';
import type { Services } from '../services';
import { availabilityOf, type ObjectEntry } from '../shop/offers';
import { BUILD_STAMP, FILE_LIST, OBJECT_FILES } from './object-files';

const sha256 = (data: Buffer | string) => createHash('sha256').update(data).digest('hex');

/** The prepared objects' files by digest. Those of earlier builds stay, for the pages that are still open. */
function openFiles(folder: string) {
  const files = new Map<string, { data: Buffer; mime: string }>();
  let list: ResourceFile[] = [];
  let builtAt = 0;

  /** The files of the latest build, also when it was made while the server runs. */
  const latest = (): ResourceFile[] => {
    const { mtimeMs } = statSync(join(folder, BUILD_STAMP));
    if (mtimeMs === builtAt) return list;
    const built: ResourceFile[] = JSON.parse(readFileSync(join(folder, FILE_LIST), 'utf8'));
    for (const { path, mime, sha256: digest, bytes } of built) {
      const data = readFileSync(join(folder, path));
      if (data.length !== bytes || sha256(data) !== digest) {
        throw new Error(
          `${path} is not the file that the object registry describes: run npm run build:objects`,
        );
      }
      files.set(digest, { data, mime });
    }
    builtAt = mtimeMs;
    list = built;
    return list;
  };
  return { files, latest };
}

/**
 * Publishes the whole library and delivers its files. Players' pages drop every object that is missing here
 * from their salons and refuse every file that differs from the registry, so a difference stops the server.
 */
export function registerObjectLibrary(
  { api, offers }: Pick<Services, 'api' | 'offers'>,
  folder = OBJECT_FILES,
): void {
  const { files, latest } = openFiles(folder);
  let published = latest();
  let sold: ObjectEntry[] | undefined;
  let publication: LibraryPublication;

  api.get('/v1/object-library', (c) => {
    if (sold !== offers.objects() || published !== latest()) {
      sold = offers.objects();
      published = latest();
      publication = publish(sold, published);
    }
    const tag = `"${publication.version}"`;
    c.header('ETag', tag);
    c.header('Cache-Control', 'no-cache');
    return isHeld(c, tag) ? c.body(null, 304) : c.json(publication);
  });

  api.get('/v1/object-library/resources/:sha256', (c) => {
    const file = files.get(c.req.param('sha256'));
    if (!file) throw new Refusal(404, 'Cette ressource n’existe pas sur ce serveur.');
    return c.body(file.data as Uint8Array<ArrayBuffer>, 200, {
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

function publish(sold: ObjectEntry[], files: ResourceFile[]): LibraryPublication {
  const entries = new Map(sold.map((entry, index) => [entry.id, { ...entry, index }]));
  const items = objectDefinitions().map((definition): ItemPublication => {
    const entry = entries.get(definition.id);
    return {
      id: definition.id,
      availability: entry ? availabilityOf(entry) : 'free',
      ...(entry?.featured && { featured: true, sortOrder: entry.index }),
      ...(entry?.listed === false && { listed: false }),
      ...(!hasPicture(definition) && { listed: false, sortOrder: 1000 }),
    };
  });
  const resources = files.map(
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
