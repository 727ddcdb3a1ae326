/*
 * Keeps the last library of an origin on the device twice, in localStorage and in a response
 * cache, and reads either copy back. Whatever is read passes `readSnapshot` and is then narrowed
 * by the restrictions stored beside it; a failure on the way counts as nothing stored.
 * `storedSnapshot` answers at once, while `cachedSnapshot` has to be awaited.
 */
import type { LibrarySnapshot } from '../../shared/object-registry';
import { compactSnapshot, readSnapshot } from './publication';
import { compactRestrictions, type Restrictions, readRestrictions, restrict } from './restrictions';

const SNAPSHOT = 'korvane.object-library.v1:';
const RESTRICTIONS = 'korvane.object-library.v1:restrictions:';
const METADATA_CACHE = 'korvane-object-metadata-v1';

export const libraryAddress = (origin: string) => `${origin}/v1/object-library`;

// A device may refuse its storage, or have no room left; the library then lives in memory alone.
function attempt<T>(task: () => T): T | undefined {
  try {
    return task();
  } catch {
    return undefined;
  }
}

const stored = (key: string): unknown => attempt(() => JSON.parse(localStorage.getItem(key) ?? 'null'));
const store = (key: string, text: string) => attempt(() => localStorage.setItem(key, text));

/**
 * The raw text decides whether to parse again, so a write, or another origin with other
 * restrictions, replaces this by itself. A failed parse is remembered too, as undefined.
 */
let lastRead: { text: string; restrictions: Restrictions | undefined } | undefined;

/** Asked for with every question about the library while there is no snapshot, so it is parsed once. */
export function storedRestrictions(origin: string): Restrictions | undefined {
  const text = attempt(() => localStorage.getItem(RESTRICTIONS + origin)) ?? '';
  if (lastRead?.text !== text) {
    lastRead = { text, restrictions: attempt(() => readRestrictions(JSON.parse(text))) };
  }
  return lastRead.restrictions;
}

const readRestricted = (value: unknown, origin: string): LibrarySnapshot | undefined =>
  attempt(() => restrict(readSnapshot(value, origin), storedRestrictions(origin)));

export const storedSnapshot = (origin: string) => readRestricted(stored(SNAPSHOT + origin), origin);

export async function cachedSnapshot(origin: string): Promise<LibrarySnapshot | undefined> {
  try {
    const cache = await caches.open(METADATA_CACHE);
    const response = await cache.match(libraryAddress(origin));
    return response && readRestricted(await response.json(), origin);
  } catch {
    return undefined;
  }
}

export function storeSnapshot(origin: string, snapshot: LibrarySnapshot): void {
  const text = JSON.stringify(compactSnapshot(snapshot));
  // Each write fails by itself: if the snapshot no longer fits, the new restrictions still stand
  // and apply to the older snapshot.
  store(RESTRICTIONS + origin, JSON.stringify(compactRestrictions(snapshot)));
  store(SNAPSHOT + origin, text);
  // The caller does not wait for this copy, and a failure here goes unnoticed.
  void (async () => {
    const cache = await caches.open(METADATA_CACHE);
    const headers = { 'Content-Type': 'application/json' };
    await cache.put(libraryAddress(origin), new Response(text, { headers }));
  })().catch(() => {});
}
