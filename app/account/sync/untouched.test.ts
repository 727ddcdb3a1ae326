/*
 * Checks which saved data makes a device's state count as its player's own. Each row names a case,
 * gives a partial save and says whether it is protected; initialState turns the save into a full
 * state, so a row needs only the field it is about. The first four rows are the ones that may be
 * replaced unasked.
 */
import { beforeAll, expect, it } from 'vitest';
import { initialState } from '../../core/initial-state';
import { type SavedState, state } from '../../core/state';
import { loadLibrary } from '../../library/lazy';
import { hasProtectedLocalAccountData } from './untouched';

// Salons are compared by what the objects in them can be.
beforeAll(async () => void (await loadLibrary()));

const result = { won: false, date: 1, players: 4, mode: 'offline' as const };

it.each<[what: string, saved: object, isProtected: boolean]>([
  ['nothing', {}, false],
  ['what the page itself has saved', { profile: { name: 'Joueur', avatar: 'gold', bio: '' } }, false],
  ['the device’s own voice', { settings: { deviceVoice: 'Amélie', announcementsSystem: true } }, false],
  ['what this device shows by itself', { settings: { announcementsPopup: false } }, false],
  ['a name', { profile: { name: 'Ana', avatar: 'gold' } }, true],
  ['a felt', { salon: { feltColor: '#7b3141' } }, true],
  ['a rule', { rules: { cardsPerPlayer: 5 } }, true],
  ['a volume', { settings: { volume: 0.5 } }, true],
  ['a notice that was turned off', { settings: { notifyFriends: false } }, true],
  ['a rule preset', { rulePresets: [{ name: 'Soirée' }] }, true],
  ['a lesson', { tutorial: 2 }, true],
  ['a result', { stats: { played: 1, won: 0, rounds: 0, history: [result], seen: [] } }, true],
])('protects from being replaced unasked: %s', (_, saved, isProtected) => {
  // The rows share one state object, so each lays a complete initial state over what the row
  // before has left.
  Object.assign(state, initialState({ data: saved as Partial<SavedState>, recovered: false }), {
    server: 'https://a.example',
  });
  expect(hasProtectedLocalAccountData(state)).toBe(isProtected);
});
