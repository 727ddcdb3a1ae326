// @vitest-environment happy-dom

import { expect, it } from 'vitest';
import { legacyObjectItems } from '../../../shared/object-library';
import type { LibraryItem } from '../../../shared/object-registry';
import { normalizeSalon } from '../../../shared/salon';
import { found } from '../../core/fixtures';
import { initialState } from '../../core/initial-state';
import { ownSalon } from '../../core/rights';
import { state } from '../../core/state';
import { equippedObject, isRemovable, setObject, withoutObject } from './places';

// The word says what withoutObject does: tables, cards, backs and mascots can only be exchanged
// for others, so they stay.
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
  // None of these objects may belong to the default salon, or the first check below would find it
  // there already.
  const before = normalizeSalon({});
  const salon = setObject(before, item)!;
  expect([equippedObject(item, before), equippedObject(item, salon)]).toEqual([false, true]);
  // Compared with a fresh default salon, this shows that setObject changed a copy and not the
  // salon it was given.
  expect(before, 'the salon that it is made of').toEqual(normalizeSalon({}));
  // Normalizing must keep all that setObject wrote; it may add fields of its own.
  expect(normalizeSalon(salon), 'a sound salon').toMatchObject(salon);
  // 'goes' expects [true, false]: removable, and no longer found afterwards. 'stays' expects
  // [false, true].
  expect([isRemovable(item), equippedObject(item, withoutObject(salon, item))]).toEqual([
    after === 'goes',
    after === 'stays',
  ]);
});

it('has no place for what only a newer version knows', () => {
  // No place is registered for this kind, so each function has to fall back on its answer for
  // nothing.
  const item = { id: 'aquarium-1', kind: 'aquarium', category: 'aquarium' } as LibraryItem;
  const salon = normalizeSalon({});
  expect([setObject(salon, item), equippedObject(item, salon), isRemovable(item)]).toEqual([
    undefined,
    false,
    false,
  ]);
});

it('calls equipped what stands in the salon, not the table that was withdrawn from it', () => {
  // equippedObject is called without a salon further down and then reads ownSalon(), hence the
  // filled state. The saved salon names a table that the publication marks as removed, so
  // ownSalon() has to show another one.
  Object.assign(state, initialState({ data: {}, recovered: false }), { server: 'https://jeu.test' });
  const chosen = legacyObjectItems().find(({ id }) => id === 'table-signature-zen') as LibraryItem;
  found.salon = normalizeSalon({ table: chosen.id });
  const items = [{ id: chosen.id, availability: 'removed' as const }];
  found.catalogPublication = { server: state.server, userId: '', items };
  const shown = legacyObjectItems().find(({ id }) => id === ownSalon().table) as LibraryItem;
  expect([shown.id === chosen.id, equippedObject(chosen), equippedObject(shown)]).toEqual([
    false,
    false,
    true,
  ]);
});
