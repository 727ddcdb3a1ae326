/*
 * Checks who may use a cosmetic item, which inventory overrides count for an account, and whether
 * a number of packs is enough for a table. Catalog rows become text tokens that share one list
 * with the bought products, and the usability check reads both from there. Overrides are first
 * reduced to a scope for one account, which is then laid over the catalog rows.
 */
import { expect, test } from 'vitest';
import { deckCapacity } from './catalog';
import { catalogTokens, cosmeticUsable } from './cosmetic-access';
import { effectiveInventoryItems, latestInventoryScope } from './inventory-policy';
import type { Availability } from './object-registry';

// A premium row without a product falls back to the third argument of the check, so owning
// korvane.own opens it. The same purchase opens nothing once the item is blocked or removed.
test.each<[Availability, string, string[], boolean]>([
  ['free', '', [], true],
  ['premium', 'korvane.table.royal', [], false],
  ['premium', 'korvane.table.royal', ['korvane.table.royal'], true],
  ['premium', '', ['korvane.own'], true],
  ['blocked', 'korvane.own', ['korvane.own'], false],
  ['removed', '', ['korvane.own'], false],
])('%s item of product "%s" with %j bought: %s', (availability, productId, bought, usable) => {
  const rights = [...bought, ...catalogTokens([{ id: 'table-royal', availability, productId }])];
  expect(cosmeticUsable('table-royal', rights, 'korvane.own')).toBe(usable);
  // No token names "table": the colon that ends the searched prefix keeps it from matching
  // "table-royal", so the item counts as free.
  expect(cosmeticUsable('table', rights)).toBe(true);
});

test('an account keeps its latest overrides, which never undo a withdrawal', () => {
  const overrides = (['lamp', 'robot', 'plant'] as const).map((objectId) => ({
    objectId,
    state: objectId === 'robot' ? 'revoked' : 'granted',
  }));
  const held = latestInventoryScope({ inventoryOverrides: overrides, inventoryRevision: 5 }, null, 'S', 'me');
  const late = { inventoryOverrides: [], inventoryRevision: 3 };
  // Revision 3 arrives after revision 5 and must not replace it, but another account starts from
  // its own answer.
  expect(latestInventoryScope(late, held, 'S', 'me')).toBe(held);
  expect(latestInventoryScope(late, held, 'S', 'other').revision).toBe(3);

  const rows: { id: string; availability: Availability }[] = [
    { id: 'lamp', availability: 'premium' },
    { id: 'robot', availability: 'free' },
    { id: 'plant', availability: 'removed' },
  ];
  // A grant turns premium into free and a revocation turns free into blocked, while a removed item
  // stays removed despite its grant.
  const effective = effectiveInventoryItems(rows, held, 'S', 'me').map((row) => row.availability);
  expect(effective).toEqual(['free', 'blocked', 'removed']);
  expect(effectiveInventoryItems(rows, held, 'S', 'other')).toBe(rows);
  const damaged = { ...held, overrides: [null] as never };
  expect(effectiveInventoryItems(rows, damaged, 'S', 'me')).toBe(rows);
});

// One card is set aside besides the hands: 54 - 4 × 7 - 1 leaves 25. With 20 × 5 the bank is 54 -
// 100 - 1 = -47, and those 101 cards need two packs.
test.each([
  [4, 7, 1, { total: 54, distributed: 28, bank: 25, minimumDecks: 1, comfortable: true }],
  [20, 5, 1, { total: 54, distributed: 100, bank: -47, minimumDecks: 2, comfortable: false }],
  [10, 4, 1, { total: 54, distributed: 40, bank: 13, minimumDecks: 1, comfortable: false }],
])('%i players with %i cards from %i packs', (players, cards, decks, capacity) => {
  expect(deckCapacity(players, cards, decks)).toEqual(capacity);
});
