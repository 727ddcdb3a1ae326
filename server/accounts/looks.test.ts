/*
 * Checks that names which a reader would confuse share a look, and that names which merely
 * resemble each other share none.
 */
import { expect, it } from 'vitest';
import { looksOf } from './looks';

/**
 * A name can have several looks; one in common is enough.
 */
const areAlike = (name: string, other: string) => looksOf(name).some((look) => looksOf(other).includes(look));

it.each([
  ['an accent and a capital', 'Élodie', 'ELODIE'],
  ['a sign that nobody sees', 'Zoé', 'Zo\u2060é\u3164'],
  ['a Cyrillic o', 'Zoé', 'Zоé'],
  ['a Greek Z', 'Zoé', 'Ζoe'],
  ['a capital I for an l', 'Alice', 'AIice'],
  ['a zero', 'Zoé', 'Z0é'],
  ['letters of mathematics', 'Zoé', '𝐙𝐨𝐞́'],
])('takes a name with %s for the same', (_, name, other) => {
  expect(areAlike(name, other)).toBe(true);
  expect(areAlike(other, name)).toBe(true);
});

// The same letters in another order, as in Ali and Ail, stay two names.
it.each([
  ['Ali', 'Ail'],
  ['Marie', 'Maria'],
  ['Léa', 'Léo'],
  ['Иван', 'Игорь'],
])('tells %s from %s', (name, other) => expect(areAlike(name, other)).toBe(false));
