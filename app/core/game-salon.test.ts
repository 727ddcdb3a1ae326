// @vitest-environment happy-dom

import { beforeEach, expect, test } from 'vitest';
import type { Room } from '../../shared/protocol/room';
import { normalizeSalon } from '../../shared/salon';
import { backProperties } from './card-looks';
import { found } from './fixtures';
import { displaySalon, gameSalon, gameSalonReady } from './game-salon';
import { state } from './state';
import { setMode } from './whereabouts';

const salon = normalizeSalon({ table: 'table-ruby' });
const room = (revision: string, tournamentId = 'first') =>
  ({ code: 'ABCDEF', tournamentId, decor: { selected: { ownerId: 'host', revision, salon } } }) as Room;

beforeEach(() => {
  Object.assign(state, { server: 'https://jeu.test', auths: {} });
  Object.assign(state.page, { mode: 'online', route: 'game' });
  Object.assign(state.online, { room: undefined });
  found.salon = normalizeSalon({});
});

test('a table keeps one unchanging salon for each choice of its room', () => {
  expect(gameSalonReady()).toBe(false);
  expect(displaySalon()).toEqual({});

  state.online.room = room('1');
  const shown = gameSalon()!;
  expect(shown).toEqual(salon);
  expect(Object.isFrozen(shown.objects)).toBe(true);
  state.online.room = room('1');
  expect(gameSalon()).toBe(shown);
  state.online.room = room('2');
  expect(gameSalon()).not.toBe(shown);

  setMode('offline');
  expect(displaySalon()).toBe(state.salon);
});

test.each([
  [
    { cardBack: 'tier_4_legendary', back: 'back-azur' },
    '#174e66',
    'studios/cards/backs/tier_4_legendary.png',
  ],
  [{ back: 'back-classic' }, '#7B3141', undefined],
  [{ cardBack: 'back-artdeco', cardTier: 'tier_2_standard' }, '#102a29', 'assets/back-artdeco.svg'],
  [{ cardTier: 'tier_2_standard' }, '#7B3141', 'studios/cards/backs/tier_2_standard.png'],
])('the back of %j', (choice, color, image) => {
  expect(backProperties(choice)).toMatchObject({ color, image });
});
