// @vitest-environment happy-dom

import { beforeEach, expect, test } from 'vitest';
import { createGame, type GameView, viewFor, withdrawPlayer } from '../../shared/game';
import type { Room } from '../../shared/protocol/room';
import { found } from '../core/fixtures';
import { initialState } from '../core/initial-state';
import { state } from '../core/state';
import { recordResults } from './results';

const players = ['you', 'robot-0', 'robot-1'].map((id) => ({ id, name: id }));
/**
 * Lays the fields under test over your view of a freshly dealt game. Nothing checks that they fit
 * together, so each test has to name every field it relies on.
 */
const view = (changes: Partial<GameView>): GameView => ({
  ...viewFor(createGame({ players, seed: 1 }), 'you'),
  ...changes,
});
const counts = () => {
  const { rounds, played, won } = state.stats;
  return { rounds, played, won };
};

// The state is one object shared by all tests and changed in place, so counters and seen keys must
// start afresh. The offline id becomes part of each key.
beforeEach(() => {
  Object.assign(state, initialState({ data: {}, recovered: false }), { offlineId: 'first' });
});

test('each round and each tournament counts once, however often its end is reported', () => {
  const first = view({ phase: 'roundOver', round: 1, finishedIds: ['you'], loserId: 'robot-0' });
  const last = view({ phase: 'tournamentOver', round: 2, finishedIds: ['you'], winnerId: 'you' });
  // The game in play is passed over. `first` stores the key `offline:first:round:1`, `last` stores
  // round 2 and the result, and the repeats find their keys already there.
  for (const game of [view({}), first, first, last, last]) recordResults(game);
  expect(counts()).toEqual({ rounds: 2, played: 1, won: 1 });
  expect(state.stats.history).toMatchObject([{ won: true, players: 3, mode: 'offline' }]);
});

test('who is thrown out has lost the tournament there and then', () => {
  // Losing a round ends the tournament for the loser, so this one report counts both a round and
  // the result, although the phase is only `roundOver`. The second report finds the result key
  // taken.
  recordResults(view({ phase: 'roundOver', round: 2, finishedIds: ['robot-0'], loserId: 'you' }));
  recordResults(view({ phase: 'tournamentOver', round: 3, eliminatedIds: ['you'], winnerId: 'robot-0' }));
  expect(counts()).toEqual({ rounds: 1, played: 1, won: 0 });
});

test('what robots play for whoever has given up is nobody’s round', () => {
  // Offline, the withdrawal is read from `state.offline` and not from the reported view, so the
  // game has to be put there.
  state.offline = withdrawPlayer(createGame({ players, seed: 1 }), 'you');
  for (const round of [1, 2, 3]) recordResults(view({ phase: 'roundOver', round, finishedIds: ['you'] }));
  expect(counts()).toEqual({ rounds: 0, played: 0, won: 0 });
});

test('who looks at the results of a tournament of others has not lost it', () => {
  const others = view({ phase: 'tournamentOver', winnerId: 'robot-0' });
  // `you` come first in the list, so cutting it off leaves only the others, and the report is
  // dropped before a key is made.
  recordResults({ ...others, players: others.players.slice(1) });
  expect(counts()).toEqual({ rounds: 0, played: 0, won: 0 });
});

test('a rematch in the same room counts as well', () => {
  Object.assign(state, { server: 'https://jeu.example' });
  Object.assign(state.page, { mode: 'online' });
  found.auths = { 'https://jeu.example': { id: 'you', token: 't' } };
  // The round number stays the same throughout, so only the tournament id in the key tells the
  // games apart: `a` and `b` count, the second `b` does not.
  for (const tournamentId of ['a', 'b', 'b']) {
    state.online.room = { code: 'ABC123', tournamentId } as Room;
    recordResults(view({ phase: 'tournamentOver', finishedIds: ['you'], winnerId: 'you' }));
  }
  expect(counts()).toEqual({ rounds: 2, played: 2, won: 2 });
});

test('only the latest results and keys are kept', () => {
  // Each game adds a round key and then a result key, 280 in all, of which the newest 250 stay.
  // The last key is therefore a result.
  for (let game = 0; game < 140; game++) {
    state.offlineId = `game-${game}`;
    recordResults(view({ phase: 'tournamentOver', finishedIds: ['you'], winnerId: 'you' }));
  }
  expect([state.stats.history.length, state.stats.seen.length]).toEqual([30, 250]);
  expect(state.stats.seen.at(-1)).toBe('offline:game-139:result');
});
