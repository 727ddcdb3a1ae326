/*
 * Checks how a conversation policy is read, questioned and changed. Reading is lenient and
 * replaces bad values by defaults, whereas a change by the host is strict and throws. The cases
 * share one list of members, since ids outside it are dropped in the first case and refused in the
 * second.
 */
import { expect, it } from 'vitest';
import {
  changeConversation,
  DEFAULT_CONVERSATION,
  maySpeak,
  normalizeConversation,
  REACTIONS,
} from './conversation';

const MEMBERS = ['ana', 'bo', 'cleo'];

// Flags count only as real booleans, so the text `'false'` leaves `text` on. Muted ids keep the
// order of their first appearance.
it.each([
  ['nothing', undefined, DEFAULT_CONVERSATION],
  ['values of other types', { live: 0, text: 'false', recorded: null }, DEFAULT_CONVERSATION],
  ['a switched channel', { live: false, extra: 1 }, { ...DEFAULT_CONVERSATION, live: false }],
  [
    'strangers and repetitions',
    { mutedIds: ['bo', 'x', 3, 'ana', 'bo'] },
    { ...DEFAULT_CONVERSATION, mutedIds: ['bo', 'ana'] },
  ],
])('makes a sound policy out of %s', (_, input, policy) => {
  expect(normalizeConversation(input, MEMBERS)).toEqual(policy);
  // A shared array would let a later change to one policy alter the defaults for all.
  expect(normalizeConversation(input, MEMBERS).mutedIds).not.toBe(DEFAULT_CONVERSATION.mutedIds);
});

// An empty policy stands for the defaults, so just the one change under test can silence somebody.
it('lets a member speak when the channel, the table and the own microphone are open', () => {
  const muted = changeConversation({}, { targetId: 'bo', muted: true }, MEMBERS);
  expect(MEMBERS.map((id) => maySpeak(muted, id))).toEqual([true, false, true]);
  for (const settings of [{ live: false }, { muteAll: true }]) {
    expect(maySpeak(changeConversation({}, { settings }, MEMBERS), 'ana')).toBe(false);
  }
});

it('applies a change as a whole and moves a member blocked again to the end', () => {
  const policy = normalizeConversation({ mutedIds: ['bo', 'ana'] }, MEMBERS);
  const change = { settings: { text: false, muteAll: true }, targetId: 'bo', muted: true };
  const changed = changeConversation(policy, change, MEMBERS);
  expect(changed).toEqual({ ...policy, text: false, muteAll: true, mutedIds: ['ana', 'bo'] });
  // The policy passed in must come out untouched.
  expect(policy.mutedIds).toEqual(['bo', 'ana']);
  expect(changeConversation(changed, { targetId: 'ana', muted: false }, MEMBERS).mutedIds).toEqual(['bo']);
});

// `null` is refused too: only `undefined` means that no settings were sent. `mutedIds` is no
// switch, so it can't be slipped in among them.
it.each([
  [{ settings: [] }, 'Réglages de discussion invalides.'],
  [{ settings: null }, 'Réglages de discussion invalides.'],
  [{ settings: { mutedIds: true } }, 'Réglages de discussion invalides.'],
  [{ settings: { text: 'non' } }, 'Réglages de discussion invalides.'],
  [{ targetId: 'x', muted: true }, 'Joueur ou état de microphone invalide.'],
  [{ targetId: 'bo' }, 'Joueur ou état de microphone invalide.'],
])('refuses %j', (change, message) => {
  expect(() => changeConversation({}, change, MEMBERS)).toThrow(message);
});

// The set drops repeated emoji, so a duplicate row would bring the count below 40.
it('offers forty different reactions', () => {
  expect(new Set(REACTIONS.map(({ emoji }) => emoji)).size).toBe(40);
});
