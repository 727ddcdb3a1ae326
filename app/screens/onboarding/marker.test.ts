/*
 * Checks the three decisions behind the first run: whether a save shows earlier play, which phase
 * a start leads to, and what happens when storage fails. Plain objects stand in for storage, so no
 * browser is needed.
 */
import { expect, test } from 'vitest';
import { hasExistingPlayerSave, onboardingDecision, readOnboarding, writeOnboarding } from './marker';

// Saves come as JSON text or as objects. Zero counters and the default name 'Joueur' prove
// nothing, whereas a settings record does, even an empty one.
test.each([
  ['', false],
  ['{', false],
  ['[{"salon":{}}]', false],
  [{ auths: {}, tutorial: 0, stats: { played: 0, rounds: 0 }, profile: { name: 'Joueur' } }, false],
  [{ auths: { 'https://jeu.test': {} } }, true],
  [{ tutorial: 1 }, true],
  [{ stats: { rounds: 1 } }, true],
  [{ profile: { name: 'Awa' } }, true],
  ['{"settings":{}}', true],
])('%j comes from somebody who has played: %s', (save, existing) => {
  expect(hasExistingPlayerSave(save)).toBe(existing);
});

test.each([
  ['complete', false, false, 'complete'],
  ['welcome', false, true, 'welcome'],
  ['entry', true, false, 'welcome'],
  ['entry', false, true, 'entry'],
  ['nonsense', true, false, 'complete'],
  ['nonsense', false, true, 'complete'],
  ['nonsense', false, false, 'entry'],
])('marked %s, signed in %s, with a save %s: starts at %s', (phase, authenticated, existing, start) => {
  // An unknown phase such as 'nonsense' makes the marker unreadable, so the sign-in and the save
  // decide instead.
  const marker = readOnboarding({ getItem: () => JSON.stringify({ schema: 1, phase }) });
  expect(onboardingDecision({ marker, authenticated, existing })).toBe(start);
});

test('a device that stores nothing, or something else, has no marker', () => {
  const refuse = () => {
    throw new Error('forbidden');
  };
  expect(writeOnboarding({ setItem: refuse }, 'welcome')).toBe(false);
  // A read that throws, an absent entry, broken JSON and another schema number must all look the
  // same to the caller.
  for (const getItem of [refuse, () => null, () => '{', () => '{"schema":2,"phase":"complete"}']) {
    expect(readOnboarding({ getItem })).toBeUndefined();
  }
});
