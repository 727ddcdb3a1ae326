import { expect, it } from 'vitest';
import { chooseBotAction, type Difficulty } from '.';
import { idsIn, type Position, position } from './fixtures';

const attack = { amount: 4, hasJoker: true, lastRank: 'JOKER', sourceId: 'P4' } as const;
const queen = ['Qd 3c', '4h', '4d', '4s'];

it.each<[string, Difficulty, Position, string, object?]>([
  ['draws without a legal card', 'hard', { hands: ['9h', '4h'] }, 'draw'],
  ['plays the first legal card', 'easy', { hands: ['Kd Jh 3c 4s', '4h'], attack }, 'Kd'],
  [
    'prefers to cancel a penalty',
    'normal',
    { hands: ['Kd Jh 3c 4s', '4h'], attack },
    'Jh',
    { suit: 'diamonds' },
  ],
  ['sends a penalty back to its source', 'normal', { hands: queen, attack }, 'Qd', { targetId: 'P4' }],
  [
    'spares a finished source',
    'normal',
    { hands: queen, attack, finishedIds: ['P4', 'P2'] },
    'Qd',
    { targetId: 'P3' },
  ],
  ['doubles in a duel', 'normal', { hands: ['Ks 5h 5c', '4h'], top: '5d' }, '5h 5c'],
  ['empties the hand at once', 'normal', { hands: ['Jh 5h 5c', '5s 4h'], top: '5d' }, '5h 5c'],
  ['sees no chain of aces', 'normal', { hands: ['Ah As 5s 9d', '4h'], top: '5h' }, '5s'],
  ['chains aces', 'hard', { hands: ['Ah As 5s 9d', '4h'], top: '5h' }, 'Ah As 5s'],
  ['spends an ace at a full table', 'normal', { hands: ['5h Ac', '4h', '4d'] }, 'Ac'],
  ['spends a 7 first', 'normal', { hands: ['9c Kc 7c', '4h', '4d'] }, '7c'],
  ['keeps a wild 2', 'normal', { hands: ['2h 9c 3s 4s', '4h'], rules: { twoWild: true } }, '9c'],
  [
    'closes a chain with a 2 that lies on top',
    'hard',
    { hands: ['Ah 2h 6h Ks', '4h'], top: 'Ac', rules: { twoWild: true } },
    'Ah 2h',
  ],
  ['follows a suit it still holds', 'hard', { hands: ['5d 9d 5h 8h 3h', '4h', '4d'], top: '5s' }, '5h'],
])('%s (%s)', (_, difficulty, from, move, choice) => {
  const game = position(from);
  const expected =
    move === 'draw' ? { type: move } : { type: 'play', cardIds: idsIn(game, 'P1', move), ...choice };
  expect(chooseBotAction(game, 'P1', difficulty)).toEqual(expected);
});
