// @vitest-environment happy-dom
import { beforeEach, expect, test } from 'vitest';
import { REACTIONS } from '../../../shared/conversation';
import {
  CHAT_EMOJI_GROUPS,
  CHAT_EMOJIS,
  emojiPreferences,
  rememberEmoji,
  searchEmojis,
  toggleEmojiFavorite,
} from './emojis';

beforeEach(() => localStorage.clear());

test('every emoji stands once, the reactions among them', () => {
  expect(new Set(CHAT_EMOJIS).size).toBe(150);
  expect(REACTIONS.filter(({ emoji }) => !CHAT_EMOJIS.includes(emoji))).toEqual([]);
});

// "ETE " finds "Fête" and "Déterminé"; "cœur" finds its whole group of 25 and one card suit, but
// "coeur" nothing, as folding leaves the ligature alone.
test.each([
  ['emotions', 25],
  ['ETE ', 2],
  ['coeur', 0],
  ['cœur', 26],
  ['🎲', 1],
])('a search for "%s" finds %i', (query, count) => {
  expect(searchEmojis(CHAT_EMOJI_GROUPS, query)).toHaveLength(count);
});

test('habits are kept in order, without repeats and within their limits', () => {
  // The 25th emoji pushes out the first; the one at index 3 then moves to the front instead of
  // being added again, and "x" is not listed, so it changes nothing.
  for (const emoji of [...CHAT_EMOJIS.slice(0, 25), CHAT_EMOJIS[3]!, 'x']) rememberEmoji(emoji);
  const { recent } = emojiPreferences();
  expect([recent.length, recent[0], recent[1], recent.at(-1)]).toEqual([
    24,
    CHAT_EMOJIS[3],
    CHAT_EMOJIS[24],
    CHAT_EMOJIS[1],
  ]);
  expect(searchEmojis(CHAT_EMOJI_GROUPS, '', 'recent').map(({ emoji }) => emoji)).toEqual(recent);

  // The 61st favourite pushes out index 0, and the second toggle of index 1 removes it, which
  // leaves 2 to 60.
  for (const emoji of CHAT_EMOJIS.slice(0, 61)) toggleEmojiFavorite(emoji);
  toggleEmojiFavorite(CHAT_EMOJIS[1]!);
  expect(emojiPreferences().favorites).toEqual(CHAT_EMOJIS.slice(2, 61));
});

// Only the last record holds an "x", so only there is a favourite expected.
test.each(['no record', '[]', '{"recent":"👍","favorites":[1,"x","👍"]}'])('reads %s', (stored) => {
  localStorage.setItem('korvane.emoji-preferences.v1', stored);
  expect(emojiPreferences()).toEqual({ recent: [], favorites: stored.includes('x') ? ['👍'] : [] });
});
