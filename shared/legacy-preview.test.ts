/*
 * Checks which page a preview opens and which first message it sends. The table covers the three
 * views, catalog, room and orbit; the second test covers cards and the ways a lookup can fail.
 */
import { expect, test } from 'vitest';
import { legacyObjectPreview } from './legacy-preview';

test.each([
  ['table', 'table-interactive-zen', { interior: 'atelier' }, null, 'catalog'],
  ['exterior', 'courtyard', { interior: 'studio', exterior: 'courtyard', timeOfDay: 'night' }, null, 'room'],
  ['interior', 'walnut', { interior: 'walnut', timeOfDay: 'day' }, null, 'room'],
  [
    'plant',
    'basket',
    { interior: 'atelier', decorations: ['plant'], decorModels: { plant: 'basket' } },
    { category: 'plant', model: 'basket' },
    'orbit',
  ],
])('a %s of the older catalogue is shown by itself', (kind, value, decor, inspect, view) => {
  const preview = legacyObjectPreview({ kind, id: '', value });
  expect(preview!.message).toMatchObject({ decor, inspect, view });
  // Only a table brings its own collection and theme; other kinds share the signature page.
  expect(preview!.src).toBe(
    kind === 'table' ? '/studios/interactive.html?theme=zen' : '/studios/signature.html?theme=casino',
  );
});

test('cards open in their own page, and what has never had a model opens nowhere', () => {
  const cards = { kind: 'cards', id: 'cards-tier_3_epic', value: 'tier_2_standard' };
  // The id names tier_3_epic and the value tier_2_standard: the id must win.
  expect(legacyObjectPreview(cards)?.message).toMatchObject({ config: { tier: 'tier_3_epic' } });
  expect(legacyObjectPreview({ kind: 'mascot', id: 'mascot-royal' })).toBeNull();
  expect(() => legacyObjectPreview({ kind: 'cards', id: 'cards-tier_9' })).toThrow('indisponible');
  // The empty choice of a category is no model, so asking for it throws instead of giving null.
  expect(() => legacyObjectPreview({ kind: 'plant', id: 'plant-none', value: 'none' })).toThrow(
    'introuvable',
  );
});
