import { expect, it } from 'vitest';
import { legacyObjectItems } from '../../../shared/object-library';
import type { LibraryItem } from '../../../shared/object-registry';
import { normalizeSalon } from '../../../shared/salon';
import { equippedObject, isRemovable, setObject, withoutObject } from './places';

it.each([
  ['table-signature-zen', 'stays'],
  ['cards-tier_3_epic', 'stays'],
  ['back-azur', 'stays'],
  ['mascot-mint', 'stays'],
  ['object-lamp', 'goes'],
  ['interior-walnut', 'goes'],
  ['exterior-courtyard', 'goes'],
  ['furniture-oak', 'goes'],
  ['vase-glass', 'goes'],
])('%s is found in the salon where it was put, and %s when it is taken out', (id, after) => {
  const item = legacyObjectItems().find((other) => other.id === id) as LibraryItem;
  const before = normalizeSalon({});
  const salon = setObject(before, item)!;
  expect([equippedObject(item, before), equippedObject(item, salon)]).toEqual([false, true]);
  expect(before, 'the salon that it is made of').toEqual(normalizeSalon({}));
  expect(normalizeSalon(salon), 'a sound salon').toMatchObject(salon);
  expect([isRemovable(item), equippedObject(item, withoutObject(salon, item))]).toEqual([
    after === 'goes',
    after === 'stays',
  ]);
});

it('has no place for what only a newer version knows', () => {
  const item = { id: 'aquarium-1', kind: 'aquarium', category: 'aquarium' } as LibraryItem;
  const salon = normalizeSalon({});
  expect([setObject(salon, item), equippedObject(item, salon), isRemovable(item)]).toEqual([
    undefined,
    false,
    false,
  ]);
});
