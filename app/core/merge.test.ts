/*
 * Checks that `merge` keeps what either side did to a shared value. A table of cases without
 * conflict covers lists and records, and its callback fails the test if a clash is reported. Each
 * result is then merged again with both sides, which must leave it unchanged. A separate test
 * covers the real conflict.
 */
import { expect, it } from 'vitest';
import { merge } from './merge';

const preset = (name: string) => ({ name, rules: { cardsPerPlayer: 4 } });
/**
 * These have no `id`, so `merge` tells them apart by their whole JSON text.
 */
const [old, noel, summer] = ['Ancienne', 'Noël', 'Soir d’été'].map(preset);

// In the first row, `noel` has no neighbour before it in `mine`, so it goes to place 0 of [summer,
// old], giving [noel, summer, old].
it.each<[what: string, base: unknown, mine: unknown, theirs: unknown, merged: unknown]>([
  ['two additions at the front', [old], [noel, old], [summer, old], [noel, summer, old]],
  ['two additions at the end', [old], [old, noel], [old, summer], [old, noel, summer]],
  ['an addition and a removal', [old, noel], [noel], [summer, old, noel], [summer, noel]],
  ['the first of their kind', undefined, [noel], [summer], [noel, summer]],
  ['the same addition, made by both', [old], [noel, old], [noel, old], [noel, old]],
  ['a list that one has emptied', [old, noel], [], [summer, old, noel], [summer]],
  ['different settings', { a: 1, b: 1 }, { a: 2, b: 1 }, { b: 2, a: 1 }, { a: 2, b: 2 }],
  ['a key that one has taken away', { a: 1, b: 1 }, { b: 1 }, { a: 1, b: 2 }, { b: 2 }],
  [
    'different entries that have an id',
    [{ id: '1', text: 'a' }, { id: '2' }],
    [{ id: '1', text: 'b' }, { id: '2' }],
    [
      { id: '2', text: 'c' },
      { id: '1', text: 'a' },
    ],
    [
      { id: '2', text: 'c' },
      { id: '1', text: 'b' },
    ],
  ],
])('puts together %s', (_, base, mine, theirs, merged) => {
  const clash = () => expect.unreachable('nothing was changed on both sides');
  expect(merge(base, mine, theirs, clash)).toEqual(merged);
  // Whoever merges again with what came of it finds nothing more to do, on either side.
  expect(merge(mine, mine, merged, clash)).toEqual(merged);
  expect(merge(theirs, merged, theirs, clash)).toEqual(merged);
});

it('keeps its own where both have changed the same thing, and says so', () => {
  const clashes: string[] = [];
  const mine = { bio: 'Bonsoir', privacy: { search: 'friends' } };
  const theirs = { bio: 'Bonne nuit', privacy: { visit: 'nobody' } };
  expect(merge<object>({ bio: '' }, mine, theirs, () => clashes.push('bio'))).toEqual({
    bio: 'Bonsoir',
    privacy: { search: 'friends', visit: 'nobody' },
  });
  // `privacy` is missing from the base but is merged key by key, so only `bio` counts as a clash.
  expect(clashes).toEqual(['bio']);
});
