/*
 * Checks the object library's routes by sending requests straight to an API in memory, with no
 * port opened. The tests read the files of a finished build in `OBJECT_FILES`, so that build must
 * exist first. Two of them change files and therefore work on a temporary copy. All share `sold`,
 * which one test empties for good, so later tests run with nothing on sale.
 */
import { createHash } from 'node:crypto';
import { cpSync, mkdtempSync, readFileSync, rmSync, utimesSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import { objectDefinitions } from '../../shared/object-library';
import type { LibraryPublication } from '../../shared/object-registry';
import { OBJECT_MODELS, OBJECT_RESOURCE_FILES } from '../../shared/object-registry-data';
import { createApi } from '../core/api';
import type { ObjectEntry, Offers } from '../shop/offers';
import { BUILD_STAMP, FILE_LIST, OBJECT_FILES } from './object-files';
import { registerObjectLibrary } from './object-library';

/**
 * The library compares this array by identity: assigning a new one makes it publish again, while
 * changing this one in place would go unnoticed.
 */
let sold: ObjectEntry[] = [{ id: 'atelier-seats-06', price: 6500, featured: true }];
const offers: Offers = { objects: () => sold, packs: () => [] };

/**
 * Each call reads the build anew and has its own publication, as after a restart.
 */
function library() {
  const api = createApi();
  registerObjectLibrary({ api, offers });
  return api;
}

test('publishes every object that a salon can hold, and every file that the objects need', async () => {
  const api = library();
  const reply = await api.request('/v1/object-library');
  const publication = (await reply.json()) as LibraryPublication;
  expect(publication.items.map(({ id }) => id)).toEqual(objectDefinitions().map(({ id }) => id));

  const urls = new Map(publication.resources.map(({ path, url }) => [path, url]));
  const needed = new Set(
    OBJECT_MODELS.flatMap(({ resourceRefs, thumbnail }) => [...resourceRefs, thumbnail]),
  );
  expect([...needed].filter((path) => !urls.has(path))).toEqual([]);

  for (const { path, mime, bytes, sha256 } of OBJECT_RESOURCE_FILES) {
    // Asking for gzip proves that the file still goes out unpacked, with the length that the
    // registry states.
    const file = await api.request(urls.get(path)!, { headers: { 'Accept-Encoding': 'gzip' } });
    const data = Buffer.from(await file.arrayBuffer());
    expect([path, createHash('sha256').update(data).digest('hex')]).toEqual([path, sha256]);
    expect(file.headers.get('Content-Length')).toBe(String(bytes));
    expect(file.headers.get('Content-Type')).toBe(mime);
    expect(file.headers.get('Content-Encoding')).toBeNull();
    expect(file.headers.get('Cache-Control')).toContain('max-age=31536000, immutable');
  }
});

test('spares a page that already holds the publication', async () => {
  const api = library();
  const first = await api.request('/v1/object-library');
  const { version } = (await first.json()) as LibraryPublication;
  const ask = (tag: string) => api.request('/v1/object-library', { headers: { 'If-None-Match': tag } });
  const unchanged = await ask(`"${version}"`);
  expect([unchanged.status, await unchanged.text()]).toEqual([304, '']);
  expect((await ask(`"${'0'.repeat(64)}"`)).status).toBe(200);
  // A second library gives the same tag because the version is a digest of items and resources
  // only, without `generatedAt`.
  expect((await library().request('/v1/object-library')).headers.get('ETag')).toBe(`"${version}"`);

  // With no entry left, every object falls back to 'free'. The items differ, so the old tag no
  // longer matches and a full answer comes.
  sold = [];
  const given = await ask(`"${version}"`);
  const { items } = (await given.json()) as LibraryPublication;
  expect(items.filter(({ availability }) => availability !== 'free')).toEqual([]);
});

test('delivers nothing but the files of the registry', async () => {
  const api = library();
  // Files are looked up by digest, never by path, so even names that exist in the folder get 404.
  for (const name of ['0'.repeat(64), 'stamp', '..%2Fstamp', 'previews%2Fatelier-tables-01.webp']) {
    const reply = await api.request(`/v1/object-library/resources/${name}`);
    expect([name, reply.status]).toEqual([name, 404]);
  }
});

function copiedFiles(): string {
  const folder = mkdtempSync(join(tmpdir(), 'korvane-objects-'));
  // Registered before the copying, so that the folder goes even if a later step fails.
  onTestFinished(() => rmSync(folder, { recursive: true }));
  cpSync(OBJECT_FILES, folder, { recursive: true });
  return folder;
}

test('refuses to start with a file that differs from the registry by one byte', () => {
  const folder = copiedFiles();
  const path = join(folder, 'runtime/atelier-seats.js');
  const data = readFileSync(path);
  // Flips the lowest bit, say 0x41 to 0x40. The length stays the same, so only the digest can
  // tell.
  data[100]! ^= 1;
  writeFileSync(path, data);
  expect(() => registerObjectLibrary({ api: createApi(), offers }, folder)).toThrow(
    'runtime/atelier-seats.js',
  );
});

test('delivers the pictures of a build made while it runs, and those that open pages still ask for', async () => {
  const folder = copiedFiles();
  const api = createApi();
  registerObjectLibrary({ api, offers }, folder);
  const picture = async () => {
    const { resources } = (await (await api.request('/v1/object-library')).json()) as LibraryPublication;
    return resources.find(({ path }) => path === 'previews/atelier-tables-01.webp')!;
  };
  const before = await picture();

  const data = Buffer.from('another picture');
  const file = { bytes: data.length, sha256: createHash('sha256').update(data).digest('hex') };
  const list = OBJECT_RESOURCE_FILES.map((held) => (held.path === before.path ? { ...held, ...file } : held));
  writeFileSync(join(folder, before.path), data);
  writeFileSync(join(folder, FILE_LIST), JSON.stringify(list));
  // The list is read again only when the stamp's time changes. One second ahead keeps it different
  // from the time that the copy got just now.
  utimesSync(join(folder, BUILD_STAMP), new Date(), new Date(Date.now() + 1000));

  const after = await picture();
  expect(after.sha256).toBe(file.sha256);
  expect(await (await api.request(after.url)).text()).toBe('another picture');
  // The old address holds the old digest, whose data stays in memory although its file has been
  // overwritten.
  expect((await api.request(before.url)).status).toBe(200);
});
