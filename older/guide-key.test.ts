// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { state } from '../app/core/state';
import { LOCAL_PLAYER } from '../shared/game';
import { type Position, position } from '../shared/game/fixtures';
import { guideKey } from './guide-key';

/**
 * The ace-attack object lacks `hasJoker` and `lastRank`: it carries a count and a target instead,
 * and the guide has a separate hint for it.
 */
const attack = { amount: 2, hasJoker: false, lastRank: '7', sourceId: 'P2' } as const;
const aceAttack = { count: 1, targetId: LOCAL_PLAYER, sourceId: 'P2' };

// A row without fields runs with no game at all, whereas `{}` still builds one. The profile row
// therefore shows that a running game leaves the other pages alone.
test.each<[key: string, route: string, fields?: Omit<Position, 'hands'>]>([
  ['rules-2.8.15-3', 'tutorial'],
  ['hint-bank', 'setup'],
  ['hint-salon', 'shop'],
  ['welcome', 'profile', {}],
  ['welcome', 'game'],
  ['hint-over', 'game', { phase: 'roundOver' }],
  ['hint-finished', 'game', { finishedIds: [LOCAL_PLAYER], currentPlayerId: 'P2' }],
  ['hint-wait', 'game', { currentPlayerId: 'P2', attack }],
  ['hint-attack', 'game', { attack, aceAttack }],
  ['hint-ace', 'game', { aceAttack }],
  ['hint-free', 'game', { freePlay: true, requiredSuit: 'hearts' }],
  ['hint-family', 'game', { requiredSuit: 'hearts' }],
  ['hint-turn', 'game', {}],
])('%s is said on the page %s', (key, route, fields) => {
  // The fields are spread last, so a row can hand the turn to P2.
  const game = fields && position({ hands: ['6c 7d', '9s', '9d'], currentPlayerId: LOCAL_PLAYER, ...fields });
  // The local player must sit in the game under the id the rows use.
  if (game) game.players[0]!.id = LOCAL_PLAYER;
  Object.assign(state, { tutorial: 3, offline: game ?? null });
  Object.assign(state.page, { route, mode: 'offline' });
  expect(guideKey()).toBe(key);
});
