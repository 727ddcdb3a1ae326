/*
 * Checks how the catalogue groups, hides, searches, names and labels objects. The cases run on the
 * real shared definitions, turned into published free items, so they also depend on the ids, names
 * and categories in that library. Each test overrides just the fields it is about.
 */
import { expect, it } from 'vitest';
import { objectDefinitions } from '../../../shared/object-library';
import type { LibraryItem } from '../../../shared/object-registry';
import {
  collectionForItem,
  effectiveSettings,
  filterLibrary,
  libraryFilterChoices,
  objectStatus,
  publicObject,
} from './catalog';

/**
 * The definitions lack what a server would add, so every object starts out published and free.
 */
const library = objectDefinitions().map(
  (definition) =>
    ({ ...definition, published: true, publicationStatus: 'published', availability: 'free' }) as LibraryItem,
);
/**
 * The changes come last and win. An id that isn't in the library raises no error here: the result
 * would hold nothing but the changes.
 */
const item = (id: string, change: Partial<LibraryItem> = {}): LibraryItem => ({
  ...library.find((other) => other.id === id)!,
  ...change,
});

// The two `atelier-horizons` objects land in different collections, so the beginning of an id
// doesn't decide.
it.each([
  ['atelier-horizons-23', 'Salons'],
  ['atelier-horizons-05', 'Sièges'],
  ['atelier-seats-06', 'Sièges'],
  ['table-signature-zen', 'Tables'],
  ['back-azur', 'Cartes & coffrets'],
])('finds %s among the %s', (id, collection) => {
  expect(collectionForItem(item(id)).name).toBe(collection);
});

// The last two columns are the expected answers without and with `inventory`. Only the unlisted
// object differs between them: being unlisted hides it from the shop, not from its owner.
it.each<[string, string, Partial<LibraryItem>, shop: boolean, inventory: boolean]>([
  ['a prepared object', 'atelier-seats-06', {}, true, true],
  ['an unlisted one', 'atelier-seats-06', { listed: false }, false, true],
  ['a withdrawn one', 'atelier-seats-06', { availability: 'removed' }, false, false],
  ['a draft', 'atelier-seats-06', { publicationStatus: 'draft' }, false, false],
  ['a chair of the former catalogue', 'chair-club', {}, false, false],
  ['a table of the former catalogue', 'table-ruby', {}, false, false],
  ['a table with a scene of its own', 'table-signature-zen', {}, true, true],
  ['an older card back', 'back-azur', {}, true, true],
])('shows %s where it belongs', (_, id, change, shop, inventory) => {
  expect(publicObject(item(id, change))).toBe(shop);
  expect(publicObject(item(id, change), { inventory: true })).toBe(inventory);
});

it('searches every word anywhere, and puts what is featured first', () => {
  // The chair is also given a `sortOrder` of 9, so that being featured has to outrank the order.
  const [chair, table] = ['atelier-seats-13', 'atelier-tables-13'];
  const items = library.map((other) =>
    other.id === chair ? { ...other, featured: true, sortOrder: 9 } : other,
  );
  // Compares ids in order, which checks the sorting along with the matches.
  const found = (query: string) => filterLibrary(items, { query }).map(({ id }) => id);
  expect(found('  SELLIER  indigo ')).toEqual([chair, table]);
  expect(found('épure')).toEqual(found('ÉPURE'));
  expect(found("l'archimage")).toContain('atelier-tables-02');
  expect(found('sellier introuvable')).toEqual([]);
});

it('keeps blocked objects among the own ones, and drops what was never bought', () => {
  const blocked = item('atelier-seats-01', { availability: 'blocked' });
  const items = [blocked, item('atelier-seats-02', { availability: 'premium' }), item('atelier-seats-03')];
  // Stands in for ownership: neither the premium nor the blocked object passes, yet the blocked
  // one has to stay in the list. It comes second because availability plays no part in the
  // sorting.
  const usable = ({ availability }: LibraryItem) => availability === 'free';
  expect(filterLibrary(items, { inventory: true, usable }).map(({ id }) => id)).toEqual([
    'atelier-seats-03',
    'atelier-seats-01',
  ]);
  // Blocked wins even for an object that is equipped.
  expect(objectStatus(blocked, false, true)).toBe('Bloqué');
});

// "Classique" is the value that items are filtered by and "Riche" the label shown for it. The
// category must not be added a second time from the items themselves.
it('offers the categories under the names that their makers gave, each once', () => {
  const choices = libraryFilterChoices(library, 'atelier-tables');
  expect(choices).toContainEqual({ value: 'Classique', label: 'Riche' });
  expect(choices.filter(({ value }) => value === 'Classique')).toHaveLength(1);
  expect(choices.map(({ value }) => value)).not.toContain('all');
});

it('shows the default of a tool that the server has locked', () => {
  // One tool in three situations: `free` takes the stored 2, `locked` ignores its stored 2 for the
  // default 1, and `unset` takes the item's own default 3 before the tool's 1.
  const tool = { type: 'number', label: '', scope: 'object', default: 1 } as const;
  const tools = { free: tool, locked: { ...tool, allowed: false }, unset: tool };
  expect(effectiveSettings({ defaults: { unset: 3 } }, tools, { free: 2, locked: 2 })).toEqual({
    ...{ free: 2, locked: 1, unset: 3 },
  });
});
