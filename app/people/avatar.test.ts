// @vitest-environment happy-dom
import { expect, it } from 'vitest';
import '../core/boot';
import { type Person, profileAvatar } from './avatar';

/**
 * The length counts the whole address, prefix included, and the padding is itself valid base64.
 * With 900_000 the photo therefore fails on its length alone, that being the first length refused.
 */
const photo = (type: string, length = 100) => `data:image/${type};base64,`.padEnd(length, 'A');
const drawn = (person: Person, identity = 'local') => profileAvatar(person, '', identity).toString();

// The atlas case follows from the index: 6 is column 2 of 0 to 3, so 2 / 3 of the way, 66.66…%.
// The expected text stops at 66.6 to stay clear of the remaining digits.
it.each<[string, Person, string]>([
  ['the first letters of two words', { name: ' awa  marie   diop ' }, '<span>AM</span>'],
  ['whole characters', { name: '🎲 léo' }, '<span>🎲L</span>'],
  ['a nameless player', { name: '' }, '<span>J</span>'],
  ['a cell of an atlas', { avatar: 'toon-6' }, 'toon-atlas" style="background-position:66.6'],
  ['an unknown portrait', { name: 'Zoé', avatar: 'toon-12' }, '<span>Z</span>'],
  ['the own photo', { avatar: 'photo', avatarPhoto: photo('jpeg') }, '<img src="data:image/jpeg'],
  ['no photo of another type', { avatar: 'photo', avatarPhoto: photo('gif') }, '<span>J</span>'],
  ['no photo that is too long', { avatar: 'photo', avatarPhoto: photo('webp', 900_000) }, '<span>J</span>'],
  ['no photo that is not chosen', { avatar: 'gold', avatarPhoto: photo('webp') }, '<span>J</span>'],
])('draws %s', (_, person, content) => {
  expect(drawn(person)).toContain(content);
});

it('lets another player’s portrait wait for a photo only when there is one', () => {
  const person = { id: 'a'.repeat(32), name: '<b>', avatar: 'photo' };
  // Without a revision there is no photo to fetch, so the portrait must not be marked as waiting.
  expect(drawn(person, 'remote')).not.toContain('data-avatar-person');
  const waiting = drawn({ ...person, avatarRevision: '7' }, 'remote');
  expect(waiting).toContain(`data-avatar-person="${person.id}" data-avatar-revision="7"`);
  // The name is markup on purpose: it has to arrive escaped in the attribute.
  expect(waiting).toContain('aria-label="Avatar de &lt;b&gt;"');
});
