// @vitest-environment happy-dom

import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import type { ItemPublication } from '../../shared/object-registry';
import { OBJECT_MODELS, OBJECT_RESOURCE_FILES } from '../../shared/object-registry-fixtures';
import { fullStorage, memoryCaches } from './fixtures';
import type { LibraryDependencies } from './object-library-client';

// The mock outlasts `vi.resetModules`, so every page opened below sees the fixtures as well.
vi.mock('../../shared/object-registry-data', () => import('../../shared/object-registry-fixtures'));

const SERVER = 'https://jeu.test';
const LIBRARY = `${SERVER}/v1/object-library`;
const TABLE = 'atelier-tables-01';
const CARDS = 'atelier-cards-25';

const resources = OBJECT_RESOURCE_FILES.map(({ path, sha256, bytes }) => ({
  path,
  sha256,
  bytes,
  url: `/v1/object-library/resources/${sha256}`,
}));

const publication = (items: ItemPublication[], version = 'b'.repeat(64)) => ({
  schemaVersion: 1,
  version,
  registryVersion: 2,
  generatedAt: 1,
  items,
  resources,
});
/**
 * Bare ids suffice: what an entry leaves out is taken from the definition or a default.
 */
const everything = () => [{ id: 'furniture-oak' }, ...OBJECT_MODELS.map(({ id }) => ({ id }))];

let published: unknown;
let files: Map<string, string>;
let requests: { url: string; headers: Record<string, string> }[];

/**
 * Plays the server by the variables above: without `published` the library answers 503, and any
 * other address answers 404 unless `files` has it.
 */
const server = async (url: string, { headers }: { headers: Record<string, string> }) => {
  requests.push({ url, headers });
  if (url !== LIBRARY) return new Response(files.get(url), { status: files.has(url) ? 200 : 404 });
  const version = (published as { version?: string })?.version;
  // The tag is the version in quotes, as the client has to send it back.
  if (headers['If-None-Match'] === `"${version}"`) return new Response(null, { status: 304 });
  return published ? Response.json(published) : new Response('', { status: 503 });
};

/** Loads the client anew, as a reload of the page does; the device keeps what it stored. */
async function openPage() {
  // Drops what the modules hold in memory, while localStorage and the stubbed caches keep their
  // content. The import has to follow, or the old modules would answer.
  vi.resetModules();
  const client = await import('./object-library-client');
  const state = {
    auths: { [SERVER]: { id: 'me', token: 'one' } },
    page: { route: 'home' },
    library: {},
  } as unknown as LibraryDependencies['state'];
  client.initializeObjectLibrary({
    state,
    session: async () => {},
    serverUrl: () => SERVER,
    // Alters the state object directly, so a test can read the result from `page.state`.
    change: (alter) => alter(state as never),
  });
  return { ...client, state, ids: () => client.libraryItems().map((item) => item.id) };
}

beforeEach(() => {
  published = publication(everything());
  // The content of each file is its own path, so the digests and lengths in the fixtures have to
  // be those of the path texts.
  files = new Map(resources.map(({ path, url }) => [SERVER + url, path]));
  requests = [];
  localStorage.clear();
  vi.stubGlobal('fetch', vi.fn(server));
  vi.stubGlobal('caches', memoryCaches());
  // The URL carries the size of the blob: a file of 25 bytes becomes `blob:25`.
  vi.spyOn(URL, 'createObjectURL').mockImplementation((blob) => `blob:${(blob as Blob).size}`);
});
afterEach(() => {
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

test('what a server published once holds on the next visit, and is there without network too', async () => {
  const first = await openPage();
  expect(first.ids()).not.toContain(TABLE);
  await first.libraryReady();
  expect(first.ids()).toEqual(['furniture-oak', ...OBJECT_MODELS.map((model) => model.id)]);
  expect(first.getLibraryContext().confirmed).toBe(true);

  const second = await openPage();
  await second.libraryReady();
  expect(second.getLibraryContext().confirmed).toBe(true);

  // From here on the server answers 503, which stands for the missing network.
  published = undefined;
  const offline = await openPage();
  // Asked before `libraryReady`, so the answer can only come from what localStorage gives at once.
  expect(offline.libraryModel(TABLE)).toMatchObject({
    tools: { exposure: { allowed: true } },
    availability: 'free',
  });
  // Resolves in spite of the 503, because a stored library is at hand; it merely stays
  // unconfirmed.
  await offline.libraryReady();
  expect(offline.getLibraryContext().confirmed).toBe(false);
  expect(requests.at(-1)!.headers['If-None-Match']).toBe(`"${'b'.repeat(64)}"`);
});

test('the response cache serves where the smaller storage was full', async () => {
  vi.stubGlobal('localStorage', fullStorage);
  await (await openPage()).libraryReady();
  published = undefined;
  const page = await openPage();
  // The response cache can only be read asynchronously, so the table is still missing until
  // `libraryReady` has finished.
  expect(page.ids()).not.toContain(TABLE);
  await page.libraryReady();
  expect(page.ids()).toContain(TABLE);
});

describe('one changed byte', () => {
  const script = SERVER + resources.find(({ path }) => path === 'runtime/atelier-tables.js')!.url;

  test('makes that object unavailable, and no other; its script is never handed to the page', async () => {
    // The changed text is as long as the right one, 25 characters, so only the digest can tell
    // them apart.
    files.set(script, 'runtime/atelier-tables.jz');
    const page = await openPage();
    await page.libraryReady();
    await expect(page.objectModule(TABLE)).rejects.toThrow(
      'Le fichier reçu ne correspond pas au modèle publié.',
    );
    // The check has to come before the URL is made; once a script has a URL, the page could run
    // it.
    expect(URL.createObjectURL).not.toHaveBeenCalled();
    const cards = await page.ensureObjectResources(CARDS);
    expect(Object.keys(cards.urls)).toEqual(['runtime/atelier-cards.js', `previews/${CARDS}.webp`]);
    expect(page.libraryThumbnail(CARDS)).toBe(cards.urls[`previews/${CARDS}.webp`]);
  });

  test('on the device has the file fetched again', async () => {
    const cache = await caches.open('korvane-object-resources-v1');
    // Puts a wrong copy where the client looks first. It has to be replaced by one download, and
    // the right file has to be in the cache afterwards.
    await cache.put(script, new Response('runtime/atelier-tables.jz'));
    const page = await openPage();
    await page.libraryReady();
    await page.ensureObjectResources(TABLE);
    expect(await (await cache.match(script))!.text()).toBe('runtime/atelier-tables.js');
    expect(requests.filter(({ url }) => url === script)).toHaveLength(1);
  });
});

// The first row is one above the limit of 1000 and is refused before any id is read, so it does
// not matter that `x` is unknown and repeated. The version in the second row has the right length
// but is in capitals.
test.each([
  ['too many items', publication(Array.from({ length: 1001 }, () => ({ id: 'x' }))), 'invalide'],
  ['no version', publication([], 'B'.repeat(64)), 'invalide'],
  ['an object twice', publication([{ id: TABLE }, { id: TABLE }]), 'dupliqué'],
  [
    'a tool beyond the model',
    publication([{ id: TABLE, tools: { exposure: { min: 0 } } }]),
    'Une limite ne peut pas dépasser celle du modèle original.',
  ],
])('a reply with %s is refused and the held library stays', async (_, reply, message) => {
  const good = published;
  published = reply;
  const page = await openPage();
  // With nothing held the error reaches the caller. Further down, after a good reply, the same
  // call resolves with the held version instead.
  await expect(page.libraryReady()).rejects.toThrow(message);
  published = good;
  await page.libraryReady({ force: true });
  published = reply;
  expect((await page.libraryReady({ force: true })).version).toBe('b'.repeat(64));
  expect(page.ids()).toContain(TABLE);
});

test('a publication is read field by field', async () => {
  // Each odd value falls back by itself: 5000 is clamped to 1000, a `listed` of 0 becomes false,
  // `gold` restricts nothing and so becomes `free`, and the unknown tool is left out.
  const odd = { id: TABLE, sortOrder: 5000, listed: 0, availability: 'gold', tools: { unknown: {} } };
  // An id without a definition is skipped. The first resource has a wrong length and the second a
  // wrong address, so only the third remains.
  published = {
    ...publication([odd as unknown as ItemPublication, { id: 'from-the-future' }]),
    resources: [{ ...resources[0], bytes: 1 }, { ...resources[1], url: '/elsewhere' }, resources[2]],
  };
  const page = await openPage();
  const snapshot = await page.libraryReady();
  expect(snapshot.resources).toEqual([expect.objectContaining(resources[2]!)]);
  expect(snapshot.items).toEqual([
    expect.objectContaining({ id: TABLE, sortOrder: 1000, listed: false, availability: 'free' }),
  ]);
  const rows = page.state.catalogPublication!.items;
  // The cards are not in this publication, yet they get a row, marked as withdrawn.
  expect(rows.find((row) => row.id === CARDS)).toMatchObject({ availability: 'removed', published: false });
});

test('restrictions that are newer than the stored library narrow it until it is fetched whole', async () => {
  await (await openPage()).libraryReady();
  const restrictions = {
    version: 'c'.repeat(64),
    cachedAt: Date.now() + 1000,
    rows: [
      { id: TABLE, published: false },
      { id: CARDS, published: true, availability: 'blocked' },
    ],
  };
  localStorage.setItem(`korvane.object-library.v1:restrictions:${SERVER}`, JSON.stringify(restrictions));
  const page = await openPage();
  // A withdrawn model is gone altogether, whereas a blocked one is still found and says that it is
  // blocked.
  expect(page.libraryModel(TABLE)).toBeNull();
  expect(page.libraryModel(CARDS)!.availability).toBe('blocked');
  await page.libraryReady();
  // With the tag the server would answer 304, as its version is still the stored one, and the
  // restrictions would never be lifted. Without it the whole library comes back.
  expect(requests.at(-1)!.headers).not.toHaveProperty('If-None-Match');
  expect(page.libraryModel(CARDS)!.availability).toBe('free');
});

test('what was asked for one account never reaches the next', async () => {
  const page = await openPage();
  vi.mocked(fetch).mockImplementationOnce(async () => {
    // The account changes after the request has left and before its reply is read.
    (page.state as { auths: object }).auths = { [SERVER]: { id: 'other', token: 'two' } };
    return Response.json(published);
  });
  const results = await Promise.allSettled([page.libraryReady(), page.libraryReady()]);
  for (const result of results) {
    expect(String((result as PromiseRejectedResult).reason)).toContain('La connexion a changé.');
  }
  // The refused reply must not have left a trace in the state, where the next account would find
  // it.
  expect(page.state.library.objectLibrary).toBeUndefined();
});
