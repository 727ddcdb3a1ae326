/*
 * Feeds raw names to `cleanPlayerName` and compares the exact text that is left, which may be
 * empty.
 */
import { expect, it } from 'vitest';
import { cleanPlayerName } from './player-name';

// The die takes two UTF-16 units; it has to go whole, never by half.
it.each([
  ['two blank letters of Braille', '\u2800\u2800', ''],
  ['fillers and joiners', '\u3164\u200b\u200d\u2060\ufe0f', ''],
  ['a mark that turns the text around', '\u202eLéa\u2066', 'Léa'],
  ['signs that steer a terminal', 'L\u009b31méa\u0085', 'L31méa'],
  ['signs of their own', ' 👩‍🚀 <Zoé>\n7 ', '👩‍🚀 Zoé 7'],
  ['a long name that ends within a sign', `${'x'.repeat(23)}🎲`, 'x'.repeat(23)],
  ['another script', 'شهرزاد', 'شهرزاد'],
])('makes a name of %s', (_, given, name) => {
  expect(cleanPlayerName(given)).toBe(name);
});
