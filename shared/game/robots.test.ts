/*
 * Pins down what the robots choose, and that their rounds come to an end. The first table builds a
 * position, asks for the move of P1 and compares the whole action, so a wrong suit or target fails
 * as surely as a wrong card. The second test plays whole rounds under harsh penalties, first with
 * robots alone and then with one seat that attacks whenever it can.
 */
import { expect, it } from 'vitest';
import { applyAction, chooseBotAction, createGame, type Difficulty, type GameState, legalCards } from '.';
import { idsIn, type Position, position } from './fixtures';

/**
 * The source matters to the queen: the penalty should go back to P4 while P4 is still in, and to
 * P3 once P4 and P2 have finished.
 */
const attack = { amount: 4, hasJoker: true, lastRank: 'JOKER', sourceId: 'P4' } as const;
const queen = ['Qd 3c', '4h', '4d', '4s'];

// A row holds a title, the level, the position, the cards P1 should play, and what the action has
// besides card ids. At version 2000 with dealtAt 1990 only 10 moves have gone by, well within the
// 150 + 40 × 3 = 270 of three players.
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
  [
    'attacks no more in a round that finds no end',
    'normal',
    { hands: ['9c Kc 7c', '4h', '4d'], version: 2000 },
    '9c',
  ],
  [
    'pays rather than raise a penalty without end',
    'hard',
    { hands: ['7h 3c', '4h', '4d'], attack, version: 2000 },
    'draw',
  ],
  [
    'attacks again in the next round',
    'normal',
    { hands: ['9c Kc 7c', '4h', '4d'], version: 2000, dealtAt: 1990 },
    '7c',
  ],
  ['follows a suit it still holds', 'hard', { hands: ['5d 9d 5h 8h 3h', '4h', '4d'], top: '5s' }, '5h'],
])('%s (%s)', (_, difficulty, from, move, choice) => {
  const game = position(from);
  const expected =
    move === 'draw' ? { type: move } : { type: 'play', cardIds: idsIn(game, 'P1', move), ...choice };
  expect(chooseBotAction(game, 'P1', difficulty)).toEqual(expected);
});

/** A player who attacks whenever the rules let them. */
function push(game: GameState): GameState | undefined {
  // With no attack to play this is undefined, push returns it, and the caller falls back on the
  // robot's move.
  const attack = legalCards(game, game.currentPlayerId).find(({ rank }) => rank === '7' || rank === 'JOKER');
  return attack && applyAction(game, game.currentPlayerId, { type: 'play', cardIds: [attack.id] });
}

it.each<[number, Difficulty]>([
  [4, 'easy'],
  [4, 'normal'],
  [4, 'hard'],
  [6, 'easy'],
  [6, 'normal'],
  [6, 'hard'],
])('%i players end their round when penalties bring back all cards (%s)', (count, difficulty) => {
  const players = Array.from({ length: count }, (_, index) => ({ id: `P${index}`, name: `P${index}` }));
  const rules = { sevenPenalty: 6, jokerPenalty: 10, jackBlocksJoker: false };
  for (const pusher of [undefined, 'P0']) {
    for (let seed = 1; seed <= 3; seed++) {
      let game = createGame({ players, rules, seed });
      // The cap turns a round without end into a failed expectation instead of an endless loop.
      // Six players pass their usual length after 390 moves, so there is ample time for the robots
      // to steer towards the end.
      while (game.phase === 'playing' && game.version < 1500) {
        const { currentPlayerId: id } = game;
        game = (id === pusher && push(game)) || applyAction(game, id, chooseBotAction(game, id, difficulty));
      }
      expect(game.phase).toBe('roundOver');
      const next = applyAction(game, 'P0', { type: 'nextRound' });
      // The new round notes the version just below its own first one, so its count of moves starts
      // afresh.
      expect(next.version - next.dealtAt!).toBe(1);
    }
  }
});
