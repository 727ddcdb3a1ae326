/*
 * Draws the back of a card model once and keeps the picture as an object URL in memory and as a
 * PNG in the device's cache. A source is turned into a descriptor, whose key stands for the model,
 * its version, its settings and the server. `ensure` looks under that key in memory, among the
 * running tasks and on the device, and draws last. Pictures from any of these ways in, and those
 * handed to `accept`, go through `keep`, which checks them before they are stored and announced.
 * The page shares one such cache, purged when the library changes.
 */
import { normalizeModelSettings } from '../../shared/object-library-tools';
import type { LibraryItem, ModelSettings } from '../../shared/object-registry';
import { asRecord, isText } from '../../shared/values';
import { emit, on } from '../core/events';
import { checkBackPng, pngFromDataUrl } from './back-png';
import { loadBackThree } from './back-three';
import { isObjectBack } from './object-back-id';
import {
  ensureObjectResources,
  getLibraryContext,
  libraryModel,
  libraryTools,
  objectModule,
} from './object-library-client';
import { sha256 } from './sha256';

const CACHE = 'korvane-object-backs-v1';
const DIGEST_HEADER = 'X-Korvane-Back-SHA256';
/** Names the device copies where neither a server nor a page has an address; nothing ever answers there. */
const NOWHERE = 'https://dos.korvane.invalid';

/** Everything that makes one drawn back differ from another. */
export interface CardBackDescriptor {
  id: string;
  item: LibraryItem;
  config: ModelSettings;
  key: string;
  server: string;
}

/**
 * An entry owns its object URL: the picture stays in memory until `release` revokes it. `bytes`
 * and `usedAt` serve `makeRoom`.
 */
interface CardBackEntry {
  url: string;
  bytes: number;
  id: string;
  usedAt: number;
}

/** A page inside another one may not even ask for it. */
function pageCaches(): CacheStorage | undefined {
  try {
    return globalThis.caches;
  } catch {
    return undefined;
  }
}

/** The page's services; a test brings its own, and needs no graphics then. */
const PAGE_SERVICES = {
  model: libraryModel,
  tools: libraryTools,
  context: getLibraryContext as () => { server?: string },
  normalize: normalizeModelSettings,
  prepare: ensureObjectResources as (id: string) => Promise<{ urls: Record<string, string> }>,
  module: objectModule,
  three: loadBackThree as () => Promise<unknown>,
  cacheStorage: pageCaches(),
  crypto: globalThis.crypto,
  url: URL as Pick<typeof URL, 'createObjectURL' | 'revokeObjectURL'>,
  announce: (detail: { id: string; key: string; server: string; url: string }) =>
    emit('korvane-card-back-ready', detail),
  now: () => Date.now(),
  maxBytes: 16 * 1024 * 1024,
  maxEntries: 16,
};

export type BackCacheServices = typeof PAGE_SERVICES;

/** A salon record, or the id of a card model. */
type BackSource = object | string | null | undefined;

/**
 * Makes the text independent of the order of the keys: `{b: 1, a: 2}` and `{a: 2, b: 1}` both give
 * `{"a":2,"b":1}`. Only the outer level is sorted, which is why `descriptor` passes the settings
 * through here on their own first.
 */
const sortedJson = (record: Record<string, unknown>) =>
  JSON.stringify(Object.fromEntries(Object.entries(record).sort(([a], [b]) => (a < b ? -1 : 1))));

/**
 * A missing `published` counts as published; only an explicit false withdraws the item. A premium
 * item remains usable.
 */
const usable = (item: LibraryItem | null): item is LibraryItem =>
  !!item && item.published !== false && item.availability !== 'removed' && item.availability !== 'blocked';

function encodePng(image: unknown): Promise<Blob> {
  const canvas = image as Partial<HTMLCanvasElement> | undefined;
  if (typeof canvas?.toBlob !== 'function') throw new Error('La texture de ce dos est indisponible.');
  return new Promise((resolve, reject) =>
    canvas.toBlob!((png) => {
      if (png) resolve(png);
      else reject(new Error('Le dos ne peut pas être enregistré.'));
    }, 'image/png'),
  );
}

export function createObjectBackCache(services: Partial<BackCacheServices> = {}) {
  const page: BackCacheServices = { ...PAGE_SERVICES, ...services };
  const entries = new Map<string, CardBackEntry>();
  const tasks = new Map<string, Promise<string | null>>();

  // The first filled field of `cardBack`, `cardTier` and `back` decides alone: a catalogue picture
  // in `cardBack` gives null, even if a card model stands in a later field. For a plain id the
  // settings come from the second argument, for a salon from its own `modelSettings`.
  function descriptor(source: BackSource, settings?: unknown): CardBackDescriptor | null {
    const salon = asRecord(source);
    const id = isText(source) ? source : salon.cardBack || salon.cardTier || salon.back;
    if (!isObjectBack(id)) return null;
    const item = page.model(id);
    if (!usable(item)) return null;
    const input = isText(source) ? settings : asRecord(salon.modelSettings)[id];
    // Normalizing comes before the key is made, so different inputs that end in the same settings
    // share one picture.
    const config = page.normalize(item, input, page.tools(id, 'player'));
    const server = page.context().server || '';
    // Part of the key, so a newly published version of the model is not served the old picture.
    const version = item.objectVersion || item.sourceHash || '';
    return { id, item, config, server, key: sortedJson({ config: sortedJson(config), id, server, version }) };
  }

  function recall(key: string): string | null {
    const entry = entries.get(key);
    if (!entry) return null;
    entry.usedAt = page.now();
    return entry.url;
  }

  function release(key: string, entry: CardBackEntry): void {
    page.url.revokeObjectURL(entry.url);
    entries.delete(key);
  }

  // Drops the entries unused for longest until both limits hold. With `maxEntries` 2 and entries
  // used at 1, 2 and 3, the one used at 1 goes. The newest is left out of the candidates, since
  // `publish` is about to hand out its URL; it stays even when it exceeds `maxBytes` alone.
  function makeRoom(newest: string): void {
    const oldest = [...entries].filter(([key]) => key !== newest).sort(([, a], [, b]) => a.usedAt - b.usedAt);
    let bytes = [...entries.values()].reduce((sum, entry) => sum + entry.bytes, 0);
    for (const [key, entry] of oldest) {
      if (entries.size <= page.maxEntries && bytes <= page.maxBytes) return;
      bytes -= entry.bytes;
      release(key, entry);
    }
  }

  function publish({ id, key, server }: CardBackDescriptor, png: Blob): string {
    // If the key already has a URL, that one is kept and the new blob is not used; a second URL
    // would leave the first without an owner to revoke it.
    const held = recall(key);
    const url = held ?? page.url.createObjectURL(png);
    if (!held) entries.set(key, { url, bytes: png.size, id, usedAt: page.now() });
    makeRoom(key);
    page.announce({ id, key, server, url });
    return url;
  }

  async function deviceCopy({ key, server }: CardBackDescriptor) {
    const cache = await page.cacheStorage?.open(CACHE);
    if (!cache) return undefined;
    const origin = server || globalThis.location?.origin || NOWHERE;
    // The key is a long JSON text; its digest gives a short name that fits in an address.
    const name = await sha256(new TextEncoder().encode(key), page.crypto);
    return { cache, address: `${origin}/__object-backs/${name}.png` };
  }

  async function readDevice(back: CardBackDescriptor): Promise<Blob | undefined> {
    const copy = await deviceCopy(back);
    const response = await copy?.cache.match(copy.address);
    if (!response) return undefined;
    const png = await response.blob();
    // A picture that fails the check yields no digest and is treated like one whose digest
    // differs: the copy is deleted and the caller draws again.
    const digest = await checkBackPng(png).then(
      (bytes) => sha256(bytes, page.crypto),
      () => undefined,
    );
    if (digest && digest === response.headers.get(DIGEST_HEADER)) return png;
    await copy!.cache.delete(copy!.address);
    return undefined;
  }

  async function writeDevice(back: CardBackDescriptor, png: Blob, bytes: ArrayBuffer): Promise<void> {
    const copy = await deviceCopy(back);
    const headers = { 'Content-Type': 'image/png', [DIGEST_HEADER]: await sha256(bytes, page.crypto) };
    await copy?.cache.put(copy.address, new Response(png, { headers }));
  }

  /** The runtime paints the back on a canvas; no scene and no renderer are needed for that. */
  async function draw({ id, config }: CardBackDescriptor): Promise<Blob> {
    const { urls: resourceUrls } = await page.prepare(id);
    const runtime = await page.module(id);
    const three = await page.three();
    // Optional in a runtime, but where it exists it has to finish before the texture is created.
    await runtime.prepareCollectionAssets?.({ resourceUrls });
    const texture = runtime.createBackTexture?.(three, { id, config, resourceUrls });
    try {
      // The `await` matters: without it `finally` would dispose of the texture while the canvas is
      // still being encoded. A runtime without `createBackTexture` ends here too, with the error
      // of `encodePng`.
      return await encodePng(texture?.image);
    } finally {
      texture?.dispose?.();
    }
  }

  /** A back that is no longer the one asked for is neither stored nor shown. */
  async function keep(back: CardBackDescriptor, png: Blob, wanted: () => boolean): Promise<string | null> {
    const bytes = await checkBackPng(png);
    if (!wanted()) return null;
    // A device that refuses the copy costs only a new drawing after the next reload; the back is
    // still shown.
    await writeDevice(back, png, bytes).catch(() => {});
    // Asked a second time because the write takes time, and the source may have changed meanwhile.
    return wanted() ? publish(back, png) : null;
  }

  const peek = (source: BackSource, settings?: unknown): string | null => {
    const back = descriptor(source, settings);
    return back && recall(back.key);
  };

  async function ensure(source: BackSource, settings?: unknown): Promise<string | null> {
    const back = descriptor(source, settings);
    if (!back) return null;
    const { key } = back;
    // Either a URL or the promise of a running task; sharing the latter keeps simultaneous callers
    // from drawing twice.
    const ready = recall(key) ?? tasks.get(key);
    if (ready) return ready;
    const produce = async () => {
      // A device that cannot be read counts as having no copy, whereas an error in drawing reaches
      // the caller.
      const png = (await readDevice(back).catch(() => undefined)) ?? (await draw(back));
      // The source is read afresh, so a salon altered in place, a new version or a withdrawn model
      // all make the key differ.
      return keep(back, png, () => descriptor(source, settings)?.key === key);
    };
    // Runs after a failure as well, so the next call can try again. The callback comes no earlier
    // than a microtask later, when `tasks.set` below has already happened.
    const task = produce().finally(() => tasks.delete(key));
    tasks.set(key, task);
    return task;
  }

  // Takes a picture made elsewhere. It gets null for an unusable model and rejects for a picture
  // that fails the check.
  async function accept(id: string, config: unknown, png: Blob | string): Promise<string | null> {
    const back = descriptor(id, config);
    if (!back) return null;
    const picture = isText(png) ? pngFromDataUrl(png) : png;
    return keep(back, picture, () => descriptor(id, config)?.key === back.key);
  }

  /** Forgets the backs that the server has withdrawn. */
  function purge(): void {
    // A Map allows entries to be deleted while it is being walked.
    for (const [key, entry] of entries) if (!usable(page.model(entry.id))) release(key, entry);
  }

  function dispose(): void {
    for (const [key, entry] of entries) release(key, entry);
  }

  return { peek, ensure, accept, purge, dispose, descriptor };
}

const backs = createObjectBackCache();

export const peekObjectBack = (salon: object): string | null => backs.peek(salon);
export const ensureObjectBack = (salon: object): Promise<string | null> => backs.ensure(salon);
export const acceptObjectBack = (id: string, config: unknown, png: Blob | string): Promise<string | null> =>
  backs.accept(id, config, png);

// Without a window there is nothing to subscribe to. `purge` does not use `this`, so it can be
// passed as it is.
if (globalThis.window) on('korvane-library-changed', backs.purge);
