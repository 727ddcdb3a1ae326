/*
 * Checks `releaseApplies` row by row: each lays its changes over one valid release and names the
 * installation that asks. The rows cover version order, malformed fields and the Android package's
 * version code.
 */
import { expect, test } from 'vitest';
import type { Release } from '../../../shared/protocol/releases';
import { releaseApplies } from './release-notice-policy';

/**
 * Valid on its own: the id has 16 × 2 = 32 hexadecimal digits and the description 11 characters,
 * just above the minimum of 10.
 */
const release: Release = {
  id: '0123456789abcdef'.repeat(2),
  kind: 'web',
  version: '2.12.10',
  description: 'Dix lettres',
};
const apk = { kind: 'apk', versionCode: 50 } as const;
const browser = { version: '2.12.9' };
const shell = (nativeCode: number) => ({ ...browser, native: true, nativeCode });

// In the first row 2.12.10 must beat 2.12.9, which a comparison as text would deny.
test.each<[string, Partial<Release>, object, boolean]>([
  ['versions are numbers, not letters', {}, browser, true],
  ['the running version', {}, { version: '2.12.10' }, false],
  ['no version of three parts', { version: '3.0' }, browser, false],
  ['a version with a suffix', { version: '3.0.0-beta' }, browser, false],
  ['an id that is none', { id: 'next' }, browser, false],
  ['nothing said', { description: 'Neuf mots' }, browser, false],
  ['too much said', { description: 'x'.repeat(4001) }, browser, false],
  ['the application, for a browser', apk, browser, true],
  ['the application, newer than the installed one', apk, shell(49), true],
  ['the installed application', apk, shell(50), false],
  ['the application, where the installed one is unknown', apk, shell(0), false],
  ['an unknown kind', { kind: 'ios' as 'web' }, browser, false],
])('%s', (_, changes, installation, applies) => {
  expect(releaseApplies({ ...release, ...changes }, installation)).toBe(applies);
});
