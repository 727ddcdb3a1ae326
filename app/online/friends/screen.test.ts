// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { state } from '../../core/state';
import { fill } from '../../kit/fill';
import { friendsScreen } from './screen';

/**
 * Runs of white space become one space, so the layout of the templates does not matter to the
 * expected sentences.
 */
const read = () => {
  fill(document.body, friendsScreen());
  return document.body.textContent!.replace(/\s+/g, ' ');
};

test('names of any kind, each with what can be done about the person', () => {
  // Each value tests an edge: markup in the code must appear as text, a quote in an id must
  // survive the attribute, and an empty name must still give a sign, the question mark.
  const friendsData = {
    me: { friendCode: 'K7-<b>' },
    friends: [{ id: 'a"b', name: '🦊 Léo' }],
    incoming: [{ id: 'c', name: '' }],
    outgoing: [],
  };
  Object.assign(state, { server: 'https://a', auths: {} });
  Object.assign(state.online, { friendsData });
  expect(read()).toContain('K7-<b>');
  const rows = [...document.querySelectorAll('.friend-row')].map((row) => [
    row.querySelector('.name-card b')!.textContent,
    ...[...row.querySelectorAll<HTMLElement>('button')].map(
      ({ dataset }) => `${dataset.friendAction} ${dataset.friendId}`,
    ),
  ]);
  // Requests received stand above friends on the page, hence `c` before `a"b`.
  expect(rows).toEqual([
    ['?', 'accept c', 'decline c'],
    ['🦊', 'visit a"b', 'remove a"b'],
  ]);
});

test.each([
  ['a guest', undefined, 'Connectez-vous pour retrouver vos amis. Se connecter'],
  ['a live account', { account: true }, 'Votre liste n’a pas pu être chargée. Réessayez. Réessayer'],
  ['an account that has ended', { account: true, expired: true }, 'Se connecter'],
])('without a list, %s is told the way to it', (_, session, sentence) => {
  Object.assign(state, { server: 'https://a', auths: { 'https://a': session } });
  Object.assign(state.online, { friendsData: undefined });
  // `textContent` joins neighbouring elements without a space, so "amis.Se connecter" becomes
  // "amis. Se connecter" before the comparison.
  expect(read().replace(/\.(?=\S)/g, '. ')).toContain(sentence);
});
