/*
 * Fetches the files of prepared objects and hands them out as object URLs, previews or imported
 * runtimes. A path is first looked up in the current snapshot, then held against the file list of
 * the application; its bytes come from the browser cache or the server and must match in length
 * and digest before they get a URL. The maps of URLs, downloads and modules let later and
 * simultaneous callers share that work. The owner taken at the start is checked again after waits,
 * so a change of account or server ends the request.
 */
import type { LibraryItem, LibraryResource, ResourceFile } from '../../shared/object-registry';
import { fetchInTurn } from '../../shared/protocol/crowd';
import { fetchWatched } from '../core/watched-stream';
import { assertCurrent, bearer, currentOrigin, currentOwner, type Owner } from './library-host';
import { currentSnapshot, libraryModel } from './library-items';
import { libraryReady } from './library-refresh';
import { resourceFiles } from './publication';
import { sha256 } from './sha256';

const CACHE = 'korvane-object-resources-v1';

/** By server and digest; they live as long as the page and serve every account. */
const objectUrls = new Map<string, string>();
/**
 * Keyed with the token as well, so a request does not join a download made with another account's
 * token.
 */
const downloads = new Map<string, Promise<void>>();
const modules = new Map<string, Promise<RuntimeModule>>();

/** What a prepared object needs, by the paths under which its runtime asks for it. */
interface PreparedObject {
  urls: Record<string, string>;
  item: LibraryItem;
  version: string | undefined;
}

/** What the page itself calls of a collection's runtime; the studios know more of it. */
interface RuntimeModule {
  prepareCollectionAssets?(options: { resourceUrls: Record<string, string> }): Promise<unknown> | unknown;
  createBackTexture?(
    three: unknown,
    options: { id: string; config: unknown; resourceUrls: Record<string, string> },
  ): { image?: unknown; dispose?(): void };
}

async function matches(bytes: ArrayBuffer, file: ResourceFile): Promise<boolean> {
  // The length is compared first and spares the digest of a file that cannot match.
  return bytes.byteLength === file.bytes && (await sha256(bytes)) === file.sha256;
}

async function readCached(cache: Cache | undefined, address: string, file: ResourceFile) {
  const response = await cache?.match(address);
  if (!response) return undefined;
  const bytes = await response.arrayBuffer();
  if (await matches(bytes, file)) return bytes;
  // A damaged entry is removed, so the server's copy can take its place.
  await cache!.delete(address);
  return undefined;
}

/** What the browser says of a broken or silent line is not for players. */
async function download(
  address: string,
  { token, isCurrent }: Owner,
): Promise<{ response: Response; bytes: ArrayBuffer }> {
  try {
    const ask = () => fetchWatched(address, { headers: bearer(token) });
    const response = await fetchInTurn(ask, isCurrent);
    // Reading the body stays inside the `try`, so a line that breaks halfway gives the same
    // message.
    return { response, bytes: await response.arrayBuffer() };
  } catch {
    throw new Error('Un objet du salon n’arrive pas. Vérifiez la connexion, puis réessayez.');
  }
}

/** The file's bytes, and never any others: from the device, else from the server. */
async function verifiedBytes(file: ResourceFile, owner: Owner): Promise<ArrayBuffer> {
  const address = `${owner.origin}/v1/object-library/resources/${file.sha256}`;
  const cache = await openCache();
  // A cache that fails counts as one without the file.
  const cached = await readCached(cache, address, file).catch(() => undefined);
  if (cached) return cached;

  const { response, bytes } = await download(address, owner);
  assertCurrent(owner.isCurrent());
  if (!response.ok) throw new Error('Le téléchargement de cet objet est indisponible.');
  const announced = response.headers.get('Content-Length');
  // A missing header gives null and is let through, as the bytes are measured below anyway.
  if (announced !== null && Number(announced) !== file.bytes) {
    throw new Error('La taille du modèle reçu est invalide.');
  }
  if (!(await matches(bytes, file))) {
    throw new Error('Le fichier reçu ne correspond pas au modèle publié.');
  }
  // Computing the digest took time, in which the account may have changed.
  assertCurrent(owner.isCurrent());
  const headers = {
    'Content-Type': file.mime,
    'Cache-Control': 'public,max-age=31536000,immutable',
  };
  // The bytes are already verified, so a failed write to the cache does not fail the request.
  await cache?.put(address, new Response(bytes, { headers })).catch(() => {});
  return bytes;
}

async function openCache(): Promise<Cache | undefined> {
  try {
    return await caches.open(CACHE);
  } catch {
    return undefined;
  }
}

async function objectUrl(resource: LibraryResource, owner: Owner): Promise<string> {
  const file = resourceFiles.get(resource.path);
  // The snapshot names the file, but the application's own list decides: path, digest and size
  // must all agree.
  if (!file || file.sha256 !== resource.sha256 || file.bytes !== resource.bytes) {
    throw new Error('Cette ressource ne correspond pas au modèle préparé.');
  }
  const key = `${owner.origin}|${file.sha256}`;
  if (!objectUrls.has(key)) {
    const ticket = `${key}|${owner.token}`;
    const download =
      downloads.get(ticket) ??
      verifiedBytes(file, owner)
        .then((bytes) => {
          assertCurrent(owner.isCurrent());
          // Downloads under two tokens can finish for the same file; the first URL stays and no
          // second is created.
          if (!objectUrls.has(key)) {
            objectUrls.set(key, URL.createObjectURL(new Blob([bytes], { type: file.mime })));
          }
        })
        .finally(() => downloads.delete(ticket));
    downloads.set(ticket, download);
    await download;
  }
  assertCurrent(owner.isCurrent());
  return objectUrls.get(key)!;
}

const available = (id: string): LibraryItem | undefined => {
  const item = libraryModel(id);
  // A missing `published` counts as published; an explicit false or a removal hides the item.
  return item && item.published !== false && item.availability !== 'removed' ? item : undefined;
};

/** The published preview of a prepared object, when the current snapshot offers it as a picture. */
function previewResource(item: LibraryItem): LibraryResource | undefined {
  const resource = currentSnapshot()?.resources.find(({ path }) => path === item.thumbnail);
  const file = resource && resourceFiles.get(resource.path);
  // Without a resource both digests are undefined and equal; the picture check then fails and
  // gives undefined.
  return file?.sha256 === resource?.sha256 && file?.mime.startsWith('image/') ? resource : undefined;
}

export function thumbnailResourceURL(id: string): string | null {
  const item = libraryModel(id);
  const resource = item && previewResource(item);
  return resource ? currentOrigin() + resource.url : null;
}

/** What can be shown at once; `prepareLibraryThumbnail` fetches the rest. */
export function libraryThumbnail(id: string): string | null {
  const item = libraryModel(id);
  if (!item) return null;
  if (item.legacy) return item.thumbnail || null;
  const digest = resourceFiles.get(item.thumbnail)?.sha256;
  return objectUrls.get(`${currentOrigin()}|${digest}`) ?? null;
}

export async function prepareLibraryThumbnail(id: string): Promise<string | null> {
  const gone = () => new Error('Cet aperçu n’est plus disponible.');
  const item = available(id);
  if (!item) throw gone();
  if (item.legacy) return item.thumbnail || null;
  const resource = previewResource(item);
  if (!resource) throw new Error('L’aperçu de ce modèle n’est pas encore disponible.');
  const url = await objectUrl(resource, currentOwner());
  // The object may have been withdrawn while the file was on its way.
  if (!available(id)) throw gone();
  return url;
}

/** Downloads and verifies everything that the object needs to be shown. */
export async function ensureObjectResources(id: string): Promise<PreparedObject> {
  // An unknown object may be new, so `libraryReady` gets a chance to fetch it before it is
  // refused.
  if (!libraryModel(id)) await libraryReady();
  const item = available(id);
  if (!item) throw new Error('Cet objet n’est pas disponible.');
  const owner = currentOwner();
  // Taken once, so all files and the returned version belong to the same snapshot.
  const snapshot = currentSnapshot();
  const urls: Record<string, string> = {};
  for (const path of item.resourceRefs) {
    const resource = snapshot?.resources.find((entry) => entry.path === path);
    if (!resource) throw new Error('Les ressources de cet objet ne sont pas encore disponibles.');
    urls[path] = await objectUrl(resource, owner);
    if (!available(id)) throw new Error('Cet objet n’est plus disponible.');
  }
  return { urls, item, version: snapshot?.version };
}

/** The runtime that draws the object, loaded from verified bytes only. */
export async function objectModule(id: string): Promise<RuntimeModule> {
  const { urls, item } = await ensureObjectResources(id);
  // The first path ending in `.js` is the runtime; without one no URL is found and the error below
  // follows.
  const url = urls[item.resourceRefs.find((path) => path.endsWith('.js')) ?? ''];
  if (!url) throw new Error('Moteur de cet objet indisponible.');
  const loading =
    modules.get(url) ??
    (import(/* @vite-ignore */ url) as Promise<RuntimeModule>).catch((cause) => {
      // Forgotten after a failure, so a later call imports again instead of receiving the same
      // rejection.
      modules.delete(url);
      throw new Error('Moteur de cet objet indisponible.', { cause });
    });
  modules.set(url, loading);
  return loading;
}
