/*
 * Checks `matchingHelp` against a table of queries and categories, comparing the ids in the order
 * of `HELP_FAQ`.
 */
import { expect, test } from 'vitest';
import { type HelpCategory, matchingHelp } from './questions';

// A query matches as one unbroken piece of text, so `passe mot` finds nothing.
test.each<[query: string, category: HelpCategory, found: string[]]>([
  ['micro', 'all', ['microphone']],
  ['code', 'all', ['code', 'password']],
  ['salon', 'all', ['resume', 'rules', 'objects', 'microphone']],
  ['reglages', 'all', ['objects', 'microphone']],
  [' MOT DE PASSE ', 'all', ['password']],
  ['passe mot', 'all', []],
  ['', 'updates', ['notices', 'versions']],
  ['salon', 'audio', ['microphone']],
])('"%s" in %s finds %j', (query, category, found) => {
  expect(matchingHelp(query, category).map(({ id }) => id)).toEqual(found);
});
